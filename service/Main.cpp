#include "service/Service.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <httplib.h>
#include <memory>
#include <netinet/in.h>
#include <optional>
#include <sys/socket.h>
#include <sys/stat.h>
#include <thread>

using namespace Online;

namespace
{

constexpr const char* Host = "127.0.0.1";
constexpr int DefaultPort = 8320;
constexpr int SilentSeconds = 5;
// A save of 16 MB in which every character had to be written as an escape.
constexpr size_t LongestRequest = (96 << 20) + (64 << 10);

constexpr const char* Usage = R"(Usage: vantreth-service --data FOLDER [--port N] [--verify-email] [--test]

  --data FOLDER    where everything is kept; created at the first start
  --port N         8320 when absent; 0 takes any free port
  --verify-email   new accounts must open the link in their e-mail first
  --test           answer the test hooks under /test/
)";

struct StartOptions : Service::Options
{
    int Port = DefaultPort;
};

std::optional<StartOptions> ReadOptions(int count, char** texts)
{
    StartOptions options;
    for (int i = 1; i < count; ++i)
    {
        const std::string name = texts[i];
        const std::string value = i + 1 < count ? texts[i + 1] : "";
        if (name == "--verify-email") options.VerifyEmail = true;
        else if (name == "--test") options.Test = true;
        else if (name == "--data" && !value.empty()) options.Data = texts[++i];
        else if (name == "--port" && !value.empty())
        {
            const char* const end = value.data() + value.size();
            const auto [stop, fault] = std::from_chars(value.data(), end, options.Port);
            if (fault != std::errc() || stop != end || options.Port < 0 || options.Port > 65535) return std::nullopt;
            ++i;
        }
        else return std::nullopt;
    }
    if (options.Data.empty()) return std::nullopt;
    return options;
}

// Each connection occupies a thread, also when nobody speaks. With a fixed number of threads, silent ones would keep
// everybody else out.
struct ThreadOfEach : httplib::TaskQueue
{
    void enqueue(std::function<void()> connection) override
    {
        // The system may allow no more threads until some of them have ended.
        while (!Begin(connection)) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // The program's end ends them all.
    void shutdown() override {}

private:
    static bool Begin(const std::function<void()>& connection)
    {
        try
        {
            std::thread(connection).detach();
            return true;
        }
        catch (const std::system_error&)
        {
            return false;
        }
    }
};

// The library cannot leave a request without an answer, so the connection is found by its other end and shut.
void Shut(int remotePort)
{
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd"))
    {
        const int descriptor = std::atoi(entry.path().filename().c_str());
        sockaddr_in peer{};
        socklen_t size = sizeof peer;
        if (getpeername(descriptor, reinterpret_cast<sockaddr*>(&peer), &size) == 0 &&
            ntohs(peer.sin_port) == remotePort)
            shutdown(descriptor, SHUT_RDWR);
    }
}

Call Read(const httplib::Request& request)
{
    Call call;
    call.Method = request.method;
    call.Target = request.target;
    call.Platform = request.get_header_value("X-Vantreth-Platform");
    call.Version = request.get_header_value("X-Vantreth-Version-Code");
    call.DeviceId = request.get_header_value("X-Vantreth-Device-Id");
    const std::string authorization = request.get_header_value("Authorization");
    if (authorization.starts_with("Bearer ")) call.Token = authorization.substr(7);
    return call;
}

void Serve(Service& service, const httplib::Request& request, httplib::Response& response, Call call)
{
    const auto start = std::chrono::steady_clock::now();
    const Answer answer = service.Serve(call);
    response.status = answer.Status;
    response.set_content(answer.Body, answer.Type);
    if (answer.IsLost) Shut(request.remote_port);

    const std::chrono::duration<double, std::milli> elapsed = std::chrono::steady_clock::now() - start;
    std::ranges::replace_if(
        call.Path, [](unsigned char c) { return c < ' ' || c == 127; }, '?');
    std::fprintf(stderr, "%s %s %d %.1f ms\n", call.Method.c_str(), call.Path.c_str(),
                 answer.IsLost ? 0 : answer.Status, elapsed.count());
}

bool HasBody(const httplib::Request& request)
{
    return request.has_header("Transfer-Encoding") || request.get_header_value("Content-Length", 0) > std::string("0");
}

void Connect(httplib::Server& server, Service& service)
{
    // Requests without a body never reach the handlers below, where the library would wait for one.
    server.set_pre_routing_handler([&](const httplib::Request& request, httplib::Response& response) {
        if (request.method != "GET" && HasBody(request)) return httplib::Server::HandlerResponse::Unhandled;
        Serve(service, request, response, Read(request));
        return httplib::Server::HandlerResponse::Handled;
    });

    const auto serveBody = [&](const httplib::Request& request, httplib::Response& response,
                               const httplib::ContentReader& read) {
        Call call = Read(request);
        std::string& body = call.RawBody;
        size_t longest = Service::LongestBody;
        // What is too long is read to its end all the same: else the answer would not arrive.
        const auto keep = [&](const char* bytes, size_t count) {
            if (body.size() > longest) return true;
            const bool isTooLong = body.size() + count > longest;
            if (isTooLong && longest < LongestRequest && service.MayBeLong(call)) longest = LongestRequest;
            body.append(bytes, count);
            return true;
        };
        const bool isWhole = request.is_multipart_form_data()
                                 ? read([](const httplib::MultipartFormData&) { return true; }, keep)
                                 : read(keep);
        // What came of it may look like a whole request. The library has set the status.
        if (isWhole) Serve(service, request, response, std::move(call));
    };
    const char* const anything = "[^]*";
    server.Post(anything, serveBody);
    server.Put(anything, serveBody);
    server.Patch(anything, serveBody);
    server.Delete(anything, serveBody);

    server.set_error_handler([](const httplib::Request&, httplib::Response& response) {
        if (!response.body.empty()) return;
        const Answer answer = Refusal{response.status, "The request could not be read."};
        response.set_content(answer.Body, answer.Type);
    });
}

}

int main(int count, char** texts)
{
    const std::optional<StartOptions> options = ReadOptions(count, texts);
    if (!options)
    {
        std::fputs(Usage, stderr);
        return 2;
    }

    // Everything that it creates belongs to its owner alone.
    umask(077);
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    // Whoever starts it with nohup wants it to outlive the terminal.
    struct sigaction ofTerminal;
    sigaction(SIGHUP, nullptr, &ofTerminal);
    if (ofTerminal.sa_handler != SIG_IGN) sigaddset(&endings, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    httplib::Server server;
    server.new_task_queue = [] { return new ThreadOfEach; };
    server.set_tcp_nodelay(true);
    server.set_keep_alive_max_count(std::numeric_limits<int>::max());
    server.set_keep_alive_timeout(SilentSeconds);
    server.set_payload_max_length(LongestRequest);
    // The library's own options would let a second service listen on the same port and take half of the requests.
    socket_t door = INVALID_SOCKET;
    server.set_socket_options([&](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        door = socket;
    });
    const int port = options->Port == 0                         ? server.bind_to_any_port(Host)
                     : server.bind_to_port(Host, options->Port) ? options->Port
                                                                : -1;
    if (port <= 0)
    {
        std::fprintf(stderr,
                     "Port %d is in use or forbidden. Stop the other program or choose another port with --port.\n",
                     options->Port);
        return 1;
    }

    // The library lets five callers wait. The next one would have to come again a second later.
    listen(door, SOMAXCONN);

    const std::string address = std::string("http://") + Host + ":" + std::to_string(port);
    std::unique_ptr<Service> service;
    try
    {
        service = std::make_unique<Service>(*options, address);
    }
    catch (const std::exception& fault)
    {
        std::fprintf(stderr, "%s\n", fault.what());
        return 1;
    }
    Connect(server, *service);
    std::thread([&] { server.listen_after_bind(); }).detach();
    std::printf("%s\n", address.c_str());
    std::fflush(stdout);

    int ending = 0;
    sigwait(&endings, &ending);
    service->Close();
    // Kept connections would hold up an orderly end for seconds, and there is nothing left to keep.
    std::_Exit(0);
}
