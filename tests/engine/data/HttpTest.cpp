/*
 * Checks the HTTP client against small servers inside the test program, which answer as each test
 * needs and keep the requests they got. Most calls go through Await, which blocks the test's
 * thread until the answer is there. The last test awaits its calls in a routine instead and runs
 * frames meanwhile. An answer is a success, an HTTP error with the server's status, or a
 * connection error with status 0 and a text that gives the reason.
 */
#include "engine/data/Http.h"
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "tests/support/TinyHttpServer.h"

#include <atomic>
#include <chrono>
#include <gtest/gtest.h>

namespace Engine
{
namespace
{
// The body begins after the blank line that ends the headers, which the request must contain. The
// 4 skips the two line ends themselves.
std::string BodyOf(const std::string& request) { return request.substr(request.find("\r\n\r\n") + 4); }

HttpRequest Plain(std::string address)
{
    HttpRequest request;
    request.Address = std::move(address);
    // The test servers speak plain HTTP, which is refused without this.
    request.AllowPlainHttp = true;
    return request;
}

HttpAnswer Await(HttpRequest request)
{
    HttpCall call(std::move(request));
    while (!call.IsOver()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return call.TakeAnswer();
}

class Client : public Component
{
public:
    std::vector<std::string> Bodies;

    Routine Ask(HttpRequest request)
    {
        const HttpAnswer answer = co_await HttpCall(std::move(request));
        Bodies.push_back(answer.Body);
    }
};
}

TEST(HttpTest, SendsMethodHeadersAndBodyAsGiven)
{
    TinyHttpServer server([](const std::string& request) {
        return TinyHttpServer::Answer("200 OK", request.starts_with("GET") ? "{}" : BodyOf(request));
    });

    HttpRequest upload = Plain(server.Address("/save"));
    upload.Method = "PUT";
    // The header without a value has to be sent too, as "X-Device:" with nothing behind it.
    upload.Headers = {{"Content-Type", "application/json"}, {"X-Device", ""}, {"Authorization", "Bearer abc"}};
    // Large enough to need many pieces on its way. The last letter takes two bytes in UTF-8, so a
    // length counted in letters would cut the text.
    upload.Body = std::string(700'000, 'x') + "é";
    const HttpAnswer answer = Await(upload);
    EXPECT_EQ(answer.Outcome, HttpOutcome::Success);
    EXPECT_EQ(answer.Status, 200);
    EXPECT_EQ(answer.Body, *upload.Body);
    EXPECT_EQ(answer.Error, "");

    HttpRequest post = Plain(server.Address("/empty"));
    post.Method = "POST";
    EXPECT_EQ(Await(post).Body, "");
    EXPECT_EQ(Await(Plain(server.Address("/config"))).Body, "{}");

    const std::vector<std::string> requests = server.Requests();
    // Stops the test here if a request is lacking, since the lines below index into the list.
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_TRUE(requests[0].starts_with("PUT /save HTTP/1.1\r\n"));
    EXPECT_NE(requests[0].find("\r\nContent-Type: application/json\r\n"), std::string::npos);
    EXPECT_NE(requests[0].find("\r\nAuthorization: Bearer abc\r\n"), std::string::npos);
    EXPECT_NE(requests[0].find("\r\nX-Device:\r\n"), std::string::npos);
    EXPECT_TRUE(requests[1].starts_with("POST /empty HTTP/1.1\r\n"));
    EXPECT_EQ(requests[1].find("Content-Type"), std::string::npos);
    EXPECT_TRUE(requests[2].starts_with("GET /config HTTP/1.1\r\n"));
}

TEST(HttpTest, TellsFailuresApart)
{
    TinyHttpServer server([](const std::string& request) -> std::string {
        // Promises 90 bytes and closes after 4, so the half answer must not pass for a whole one.
        if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 90\r\n\r\nhalf";
        if (request.starts_with("GET /long"))
            return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(HttpCall::LongestAnswer + 1, 'x');
        // The announced length alone is too much; no body follows. The long answer above announces
        // none, so there the limit has to be noticed while reading.
        if (request.starts_with("GET /vast")) return "HTTP/1.1 200 OK\r\nContent-Length: 99999999999\r\n\r\n";
        return TinyHttpServer::Answer("409 Conflict", "{\"error\":{}}");
    });

    const HttpAnswer conflict = Await(Plain(server.Address("/")));
    EXPECT_EQ(conflict.Outcome, HttpOutcome::HttpError);
    EXPECT_EQ(conflict.Status, 409);
    EXPECT_EQ(conflict.Body, "{\"error\":{}}");
    EXPECT_EQ(conflict.Error, "The server answered with the status 409.");

    HttpRequest secureOnly = Plain(server.Address("/"));
    secureOnly.AllowPlainHttp = false;
    HttpRequest split = Plain(server.Address("/"));
    // The line break in the value would add a second header to the request, so the request is
    // refused before it is sent.
    split.Headers = {{"X-Name", "a\r\nX-Admin: yes"}};
    HttpRequest patch = Plain(server.Address("/"));
    patch.Method = "PATCH";
    const struct
    {
        HttpRequest Request;
        std::string Error;
    } cases[] = {
        {Plain(server.Address("/cut")), "could not be reached"},
        {Plain(server.Address("/long")), "too long"},
        {Plain(server.Address("/vast")), "too long"},
        {Plain("http://127.0.0.1:1/"), "could not be reached"},
        {Plain("file:///etc/hostname"), "not valid"},
        {Plain("ftp://127.0.0.1/"), "Only secure"},
        {Plain("no address"), "not valid"},
        {secureOnly, "Only secure"},
        {split, "not valid"},
        {patch, "unknown"},
    };
    for (const auto& [request, error] : cases)
    {
        const HttpAnswer answer = Await(request);
        EXPECT_EQ(answer.Outcome, HttpOutcome::ConnectionError) << request.Address;
        EXPECT_EQ(answer.Status, 0) << request.Address;
        // Holds for the cut answer as well: neither its status 200 nor its "half" is handed on.
        EXPECT_EQ(answer.Body, "") << request.Address;
        EXPECT_NE(answer.Error.find(error), std::string::npos) << request.Address << ": " << answer.Error;
    }
    // The conflict, the cut, the long and the vast answer. The other cases must fail without
    // reaching this server.
    EXPECT_EQ(server.Requests().size(), 4u);
}

TEST(HttpTest, FollowsRedirectsOnlyWithinTheServer)
{
    TinyHttpServer other([](const std::string&) { return TinyHttpServer::Answer("200 OK", "stolen"); });
    TinyHttpServer server([&](const std::string& request) {
        if (request.starts_with("GET /away"))
            return TinyHttpServer::Answer("302 Found", "", "Location: " + other.Address("/") + "\r\n");
        if (request.starts_with("GET /loop")) return TinyHttpServer::Answer("302 Found", "", "Location: /loop\r\n");
        if (request.starts_with("POST /moved")) return TinyHttpServer::Answer("307 Moved", "", "Location: /new\r\n");
        if (request.starts_with("POST /see")) return TinyHttpServer::Answer("303 See", "", "Location: /new\r\n");
        // Echoes the method and the body, so the answer shows what a redirect made of the request.
        return TinyHttpServer::Answer("200 OK", request.substr(0, request.find(' ')) + BodyOf(request));
    });

    HttpRequest away = Plain(server.Address("/away"));
    away.Headers = {{"Authorization", "Bearer abc"}};
    const HttpAnswer refused = Await(away);
    EXPECT_EQ(refused.Outcome, HttpOutcome::HttpError);
    // The redirect itself is handed back as the answer. The other server got no request, and so
    // never saw the Authorization header.
    EXPECT_EQ(refused.Status, 302);
    EXPECT_TRUE(other.Requests().empty());

    // A redirect to itself is given up at some point, and the last 302 is the answer.
    EXPECT_EQ(Await(Plain(server.Address("/loop"))).Status, 302);

    HttpRequest post = Plain(server.Address("/moved"));
    post.Method = "POST";
    post.Body = "!";
    // 307 repeats the request with its method and body, while 303 below turns it into a GET
    // without one.
    EXPECT_EQ(Await(post).Body, "POST!");
    post.Address = server.Address("/see");
    EXPECT_EQ(Await(post).Body, "GET");
}

TEST(HttpTest, GivesUpInTime)
{
    // Declared before the server, so that it outlives the handler that reads it from another
    // thread.
    std::atomic<bool> isOver = false;
    TinyHttpServer server([&](const std::string&) {
        while (!isOver) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return std::string();
    });
    HttpRequest request = Plain(server.Address("/"));
    request.TimeoutSeconds = 0.05;
    EXPECT_EQ(Await(request).Error, "The server did not answer in time.");
    // Lets the handler leave its loop, which would otherwise go on for ever.
    isOver = true;
}

TEST(HttpTest, HandsAnswersOverInARoutineAndAbortsWhatNobodyAwaits)
{
    std::atomic<bool> mayAnswer = false;
    TinyHttpServer server([&](const std::string& request) {
        while (request.starts_with("GET /slow") && !mayAnswer)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return TinyHttpServer::Answer("200 OK", "done");
    });
    const auto runUntil = [](const std::function<bool()>& isReached) {
        // Gives up after 5000 frames with at least a millisecond each, so a broken call fails the
        // test and doesn't hang it.
        for (int i = 0; i < 5000 && !isReached(); ++i)
        {
            Application::RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isReached();
    };

    Client& client = SceneObject::Create("Client").Add<Client>();
    client.StartRoutine(client.Ask(Plain(server.Address("/"))));
    EXPECT_TRUE(runUntil([&] { return client.Bodies.size() == 1; }));
    EXPECT_EQ(client.Bodies[0], "done");

    client.StartRoutine(client.Ask(Plain(server.Address("/slow"))));
    // The request must have arrived before the object is destroyed, or the abort of a call under
    // way would not be tested.
    EXPECT_TRUE(runUntil([&] { return server.Requests().size() == 2; }));
    // The first one may have been answered before anybody could count it; this one waits.
    EXPECT_EQ(HttpCall::CountUnderWay(), 1);
    client.Object().Destroy();
    // The server still holds its answer back, so the count can fall to 0 only because the call was
    // aborted with its routine.
    EXPECT_TRUE(runUntil([] { return HttpCall::CountUnderWay() == 0; }));
    mayAnswer = true;
    Application::End();
}
}
