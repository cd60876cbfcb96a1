#include "engine/data/HttpTransfer.h"

#include "engine/core/Log.h"
#include "engine/text/Text.h"

#include <algorithm>
#include <string_view>

namespace Engine
{
namespace
{
constexpr int MostRedirects = 5;

bool HoldsLineBreak(const std::string& text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; }

// Scheme, host and port: who is being talked to.
struct Origin
{
    explicit Origin(const std::string& address)
    {
        CURLU* const url = curl_url();
        if (curl_url_set(url, CURLUPART_URL, address.c_str(), 0) == CURLUE_OK)
        {
            Scheme = Part(url, CURLUPART_SCHEME);
            Host = ToLower(Part(url, CURLUPART_HOST));
            Port = Part(url, CURLUPART_PORT);
        }
        curl_url_cleanup(url);
    }

    static std::string Part(CURLU* url, CURLUPart part)
    {
        char* text = nullptr;
        if (curl_url_get(url, part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
        std::string result = text;
        curl_free(text);
        return result;
    }

    bool IsThisMachine() const { return Host == "localhost" || Host.starts_with("127.") || Host == "[::1]"; }
    bool operator==(const Origin&) const = default;

    std::string Scheme;
    std::string Host;
    std::string Port;
};
}

void HttpTransfer::Close()
{
    curl_easy_cleanup(std::exchange(connection, nullptr));
    curl_slist_free_all(std::exchange(headers, nullptr));
    IsOver = true;
}

const char* HttpTransfer::RefusalOf() const
{
    if (request.Method != "GET" && request.Method != "POST" && request.Method != "PUT")
        return "The request's method is unknown.";
    for (const auto& [name, value] : request.Headers)
        if (name.empty() || name.find(':') != name.npos || HoldsLineBreak(name) || HoldsLineBreak(value))
            return "A header of the request is not valid.";

    const Origin origin(request.Address);
    if (HoldsLineBreak(request.Address) || origin.Host.empty()) return "The address is not valid.";
    if (origin.Scheme == "https" || (origin.Scheme == "http" && request.AllowPlainHttp)) return nullptr;
    return "Only secure addresses are allowed.";
}

bool HttpTransfer::Prepare()
{
    start = std::chrono::steady_clock::now();
    if (const char* const refusal = RefusalOf())
    {
        Fail(refusal);
        return false;
    }
    connection = curl_easy_init();
    if (!connection)
    {
        Fail("No connection can be made.");
        return false;
    }

    curl_easy_setopt(connection, CURLOPT_PRIVATE, this);
    curl_easy_setopt(connection, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(connection, CURLOPT_ERRORBUFFER, errorText);
    curl_easy_setopt(connection, CURLOPT_PROTOCOLS_STR, request.AllowPlainHttp ? "http,https" : "https");
    curl_easy_setopt(connection, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(HttpCall::LongestAnswer));
    curl_easy_setopt(connection, CURLOPT_WRITEFUNCTION, &Receive);
    curl_easy_setopt(connection, CURLOPT_WRITEDATA, this);
    if (Origin(request.Address).IsThisMachine()) curl_easy_setopt(connection, CURLOPT_PROXY, "");

    bool hasContentType = false;
    const auto addHeader = [&](const std::string& line) { headers = curl_slist_append(headers, line.c_str()); };
    for (const auto& [name, value] : request.Headers)
    {
        // A header without a value is written with a semicolon here and with a colon on the wire.
        addHeader(value.empty() ? name + ';' : name + ": " + value);
        hasContentType |= curl_strequal(name.c_str(), "Content-Type") != 0;
    }
    // What the library would add of its own accord.
    addHeader("Expect:");
    if (!hasContentType) addHeader("Content-Type:");
    curl_easy_setopt(connection, CURLOPT_HTTPHEADER, headers);

    SetMethod(request.Method);
    SetAddress(request.Address);
    return true;
}

void HttpTransfer::SetMethod(const std::string& method)
{
    request.Method = method;
    // When a kept connection has died, the library sends the request again. What changes something must not arrive
    // twice, so it gets a connection of its own.
    const long isChange = method != "GET";
    curl_easy_setopt(connection, CURLOPT_FRESH_CONNECT, isChange);
    curl_easy_setopt(connection, CURLOPT_FORBID_REUSE, isChange);
    if (method == "GET" && !request.Body)
    {
        curl_easy_setopt(connection, CURLOPT_HTTPGET, 1L);
        curl_easy_setopt(connection, CURLOPT_CUSTOMREQUEST, nullptr);
        return;
    }
    if (!request.Body) request.Body.emplace();
    curl_easy_setopt(connection, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.Body->size()));
    curl_easy_setopt(connection, CURLOPT_POSTFIELDS, request.Body->data());
    curl_easy_setopt(connection, CURLOPT_CUSTOMREQUEST, method.c_str());
}

void HttpTransfer::SetAddress(const std::string& newAddress)
{
    address = newAddress;
    curl_easy_setopt(connection, CURLOPT_URL, address.c_str());

    const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
    const double left = request.TimeoutSeconds * 1000 - spent.count();
    curl_easy_setopt(connection, CURLOPT_TIMEOUT_MS, static_cast<long>(std::max(1.0, left)));
}

std::size_t HttpTransfer::Receive(const char* data, std::size_t size, std::size_t count, void* transfer)
{
    HttpTransfer& self = *static_cast<HttpTransfer*>(transfer);
    const std::size_t length = size * count;
    if (self.Answer.Body.size() + length > HttpCall::LongestAnswer)
    {
        self.isTooLong = true;
        return 0;
    }
    self.Answer.Body.append(data, length);
    return length;
}

bool HttpTransfer::Finish(CURLcode result)
{
    if (result != CURLE_OK)
    {
        Fail(DescribeFailure(result));
        return true;
    }

    long status = 0;
    curl_easy_getinfo(connection, CURLINFO_RESPONSE_CODE, &status);
    Answer.Status = status;
    const bool isRedirect = (status >= 301 && status <= 303) || status == 307 || status == 308;
    if (isRedirect && FollowRedirect()) return false;

    Answer.Outcome = status >= 200 && status < 300 ? HttpOutcome::Success : HttpOutcome::HttpError;
    if (Answer.Outcome == HttpOutcome::HttpError)
        Answer.Error = "The server answered with the status " + std::to_string(status) + ".";
    return true;
}

bool HttpTransfer::FollowRedirect()
{
    char* target = nullptr;
    curl_easy_getinfo(connection, CURLINFO_REDIRECT_URL, &target);
    if (!target || ++redirects > MostRedirects || Origin(target) != Origin(address)) return false;

    const std::string next = target;
    const bool becomesGet = Answer.Status == 303 || (Answer.Status <= 302 && request.Method == "POST");
    if (becomesGet)
    {
        request.Body.reset();
        SetMethod("GET");
    }
    SetAddress(next);
    Answer = {};
    return true;
}

std::string HttpTransfer::DescribeFailure(CURLcode result) const
{
    if (isTooLong || result == CURLE_FILESIZE_EXCEEDED) return "The server's answer is too long.";
    if (result == CURLE_OPERATION_TIMEDOUT) return "The server did not answer in time.";
    // Players read the sentence; the reason helps whoever reads the log.
    LogInfo(std::string("A request failed: ") + (*errorText ? errorText : curl_easy_strerror(result)));
    if (result == CURLE_PEER_FAILED_VERIFICATION) return "The server could not prove who it is.";
    return "The server could not be reached.";
}

void HttpTransfer::Fail(std::string reason)
{
    Answer = {};
    Answer.Error = std::move(reason);
}
}
