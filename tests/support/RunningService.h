#pragma once

#include <chrono>
#include <filesystem>
#include <httplib.h>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

namespace Online
{

using Json = nlohmann::json;

// The started program with a data folder of its own. Both end with the test.
class RunningService
{
public:
    explicit RunningService(const std::vector<std::string>& options = {"--test"});
    RunningService(const RunningService&) = delete;
    RunningService& operator=(const RunningService&) = delete;
    ~RunningService();

    // It lies beside the program that asks.
    static std::string Program();

    const std::string& Address() const { return address; }
    const std::filesystem::path& Data() const { return data; }
    std::string Log() const;

    // Sends the signal, waits for the end and returns how long it took.
    std::chrono::milliseconds End(int signal);
    void Restart(const std::vector<std::string>& options = {"--test"});

private:
    std::filesystem::path folder, data;
    std::string address;
    int process = 0;
};

struct Reply
{
    int Status = 0;
    Json Record;
    std::string Text;

    std::string Message() const { return Record["error"]["message"]; }
};

// One device with one kept connection, speaking as the game does.
class Device
{
public:
    Device(const RunningService& service, const std::string& id);

    Reply Get(const std::string& path) { return Send("GET", path, ""); }
    Reply Post(const std::string& path, const Json& record = Json::object())
    {
        return Send("POST", path, record.dump());
    }
    Reply Put(const std::string& path, const Json& record) { return Send("PUT", path, record.dump()); }
    Reply Delete(const std::string& path) { return Send("DELETE", path, ""); }
    Reply Send(const std::string& method, const std::string& path, const std::string& body);

    // Both keep the token for all later requests.
    Reply Register(const std::string& name);
    Reply SignIn(const std::string& name, const std::string& password = Password);
    Reply Upload(const std::string& payload, int expectedRevision, long long sequence = 1);

    static constexpr const char* Password = "Winter is 1 long road";

    std::string Token, VersionCode = "320";

private:
    std::string id;
    std::unique_ptr<httplib::Client> client;
};

std::string ReadFile(const std::filesystem::path& file);

// As any other program would compute it: SHA-256 in lower-case hexadecimal.
std::string Checksum(const std::string& text);

}
