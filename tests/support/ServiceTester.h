#pragma once

#include <concepts>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

namespace Online
{
class Device;

// A JSON record, written as {{"account", "rowan"}, {"gold", 500}}, for tests that need no more than this of the
// service's libraries.
class TestRecord
{
public:
    struct Value
    {
        Value(const char* text) : Value(std::string(text)) {}
        Value(const std::string& text);
        Value(bool value) : Json(value ? "true" : "false") {}
        template <std::integral Number>
        Value(Number number) : Json(std::to_string(number))
        {}
        Value(const TestRecord& record) : Json(record.Json) {}

        std::string Json;
    };
    struct Field
    {
        const char* Name;
        Value Content;
    };

    TestRecord(std::initializer_list<Field> fields);

    std::string Json;
};

// Of every account that a test makes.
constexpr const char* TestPassword = "Winter is 1 long road";

// Tells a service that was started for tests what happens there, and asks what it saw.
class ServiceTester
{
public:
    explicit ServiceTester(const std::string& address);
    ~ServiceTester();

    void Post(const std::string& path, const TestRecord& record);
    void Delete(const std::string& path);
    // Somebody else's account.
    void Register(const std::string& name);

    // Lines like "GET /v1/me", one after the other, since the last call.
    std::vector<std::string> Requests();
    // The next request of this kind ends so.
    void Answer(const std::string& method, const std::string& path, int status, const std::string& message = "",
                int times = 1);
    // From now on it finds no answer, until all is well again.
    void Drop(const std::string& method, const std::string& path);
    void AnswerAgain() { Delete("/test/answer"); }

private:
    std::unique_ptr<Device> device;
};
}
