#pragma once

#include "engine/data/Http.h"

#include <atomic>
#include <chrono>
#include <curl/curl.h>

// What happens to one request between its caller and the transport's thread. Only that thread touches it until it is
// over; afterwards it belongs to the caller.
namespace Engine
{
class HttpTransfer
{
public:
    explicit HttpTransfer(HttpRequest request) : request(std::move(request)) {}
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    // False when the request is refused.
    bool Prepare();
    CURL* Connection() const { return connection; }
    // False when a redirect has to be followed: the connection is then ready for its next request.
    bool Finish(CURLcode result);
    // The last thing that the thread does: from here on the answer belongs to the caller.
    void Close();

    HttpAnswer Answer;
    std::atomic<bool> IsOver = false;
    std::atomic<bool> IsAbandoned = false;

private:
    static std::size_t Receive(const char* data, std::size_t size, std::size_t count, void* transfer);

    void Fail(std::string reason);
    const char* RefusalOf() const;
    void SetAddress(const std::string& address);
    void SetMethod(const std::string& method);
    bool FollowRedirect();
    std::string DescribeFailure(CURLcode result) const;

    HttpRequest request;
    std::string address;
    CURL* connection = nullptr;
    curl_slist* headers = nullptr;
    char errorText[CURL_ERROR_SIZE] = {};
    std::chrono::steady_clock::time_point start;
    int redirects = 0;
    bool isTooLong = false;
};
}
