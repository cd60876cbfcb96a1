#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace Engine
{
// Answers on a free port of this machine, one connection after the other, with whatever the test makes of the request.
class TinyHttpServer
{
public:
    using Answerer = std::function<std::string(const std::string& request)>;

    explicit TinyHttpServer(Answerer answer);
    ~TinyHttpServer();

    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }
    std::vector<std::string> Requests();

    static std::string Answer(const std::string& status, const std::string& body, const std::string& headers = {});

private:
    void Run();
    void Serve(int connection);

    Answerer answer;
    int listener;
    int port = 0;
    std::mutex mutex;
    std::vector<std::string> requests;
    std::thread thread;
};
}
