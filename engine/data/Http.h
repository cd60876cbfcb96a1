#pragma once

#include "engine/core/Routine.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine
{
struct HttpRequest
{
    // GET, POST or PUT.
    std::string Method = "GET";
    std::string Address;
    std::vector<std::pair<std::string, std::string>> Headers;
    std::optional<std::string> Body;
    // Without it only https addresses are answered.
    bool AllowPlainHttp = false;
    // From the first connection to the last byte.
    double TimeoutSeconds = 20;
};

enum class HttpOutcome
{
    Success,
    // No complete answer arrived; the status is then 0.
    ConnectionError,
    // An answer with a status outside 200 to 299.
    HttpError
};

struct HttpAnswer
{
    HttpOutcome Outcome = HttpOutcome::ConnectionError;
    std::int64_t Status = 0;
    std::string Body;
    // Empty on success and never otherwise.
    std::string Error;
};

// One request under way. It starts at once, runs beside the main thread, and is aborted when this object goes, so that
// a routine which ends early leaves nothing behind. There is no second try, and neither headers nor bodies are logged.
//
//     const HttpAnswer answer = co_await HttpCall(std::move(request));
//
// Certificates are checked. A redirect is followed only within the same scheme, host and port.
class HttpCall
{
public:
    static constexpr std::size_t LongestAnswer = 64u << 20;

    explicit HttpCall(HttpRequest request);
    ~HttpCall();
    HttpCall(const HttpCall&) = delete;
    HttpCall& operator=(const HttpCall&) = delete;

    bool IsOver() const;
    // Once, when it is over.
    HttpAnswer TakeAnswer();

    // Requests without an answer yet: while there are any, frames must not run faster than real time.
    static int CountUnderWay();

    // ---- For co_await
    bool await_ready() const { return false; }
    void await_suspend(Routine::Coroutine at)
    {
        at.promise().run->WaitUntil(at, [this] { return IsOver(); });
    }
    HttpAnswer await_resume() { return TakeAnswer(); }

private:
    // Shared with the transport's thread; whoever lets go last frees it.
    std::shared_ptr<class HttpTransfer> transfer;
};
}
