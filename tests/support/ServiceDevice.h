#pragma once

#include "tests/support/RunningService.h"
#include "tests/support/ServiceTester.h"

#include <httplib.h>
#include <memory>
#include <nlohmann/json.hpp>

namespace Online
{
using Json = nlohmann::json;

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
    Device(const RunningService& service, const std::string& id) : Device(service.Address(), id) {}
    Device(const std::string& address, const std::string& id);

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

    static constexpr const char* Password = TestPassword;

    std::string Token, VersionCode = "320";

private:
    std::string id;
    std::unique_ptr<httplib::Client> client;
};

// As any other program would compute it: SHA-256 in lower-case hexadecimal.
std::string Checksum(const std::string& text);
}
