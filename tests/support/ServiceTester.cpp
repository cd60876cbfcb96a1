/*
 * Steers a running service over its test routes, through one Device of its own. Bodies are put
 * together as plain text by TestRecord. Post throws when the service refuses, while Delete and
 * Register ignore the reply. Answer and Drop write to the same route that AnswerAgain clears.
 */
#include "tests/support/ServiceTester.h"

#include "tests/support/ServiceDevice.h"

#include <stdexcept>

namespace Online
{
// The library adds the quotes and escapes what is inside, so that a quote or line break in the
// text cannot end the string early.
TestRecord::Value::Value(const std::string& text) : Json(Online::Json(text).dump()) {}

TestRecord::TestRecord(std::initializer_list<Field> fields)
{
    // Json is empty only before the first field, which therefore opens the brace: gold 500 and
    // wood 2 become {"gold":500, then ,"wood":2, then the closing brace.
    for (const Field& field : fields)
        Json += (Json.empty() ? "{\"" : ",\"") + std::string(field.Name) + "\":" + field.Content.Json;
    Json += Json.empty() ? "{}" : "}";
}

ServiceTester::ServiceTester(const std::string& address) : device(std::make_unique<Device>(address, "tester"))
{
    // No update is ever due for it.
    device->VersionCode = "999";
}

// Defined here because the header only declares Device, and unique_ptr needs the whole type to
// delete it.
ServiceTester::~ServiceTester() = default;

void ServiceTester::Post(const std::string& path, const TestRecord& record)
{
    const Reply reply = device->Send("POST", path, record.Json);
    if (reply.Status != 200) throw std::runtime_error("The service refuses " + path + " " + record.Json);
}

void ServiceTester::Delete(const std::string& path) { device->Delete(path); }
void ServiceTester::Register(const std::string& name) { device->Register(name); }

std::vector<std::string> ServiceTester::Requests()
{
    std::vector<std::string> lines;
    const Reply seen = device->Get("/test/requests");
    for (const Online::Json& request : seen.Record["requests"])
        lines.push_back(request["method"].get<std::string>() + " " + request["path"].get<std::string>());
    Delete("/test/requests");
    return lines;
}

void ServiceTester::Answer(const std::string& method, const std::string& path, int status, const std::string& message,
                           int times)
{
    Post("/test/answer",
         {{"method", method}, {"path", path}, {"status", status}, {"message", message}, {"times", times}});
}

void ServiceTester::Drop(const std::string& method, const std::string& path)
{
    Post("/test/answer", {{"method", method}, {"path", path}, {"times", 0}, {"drop", true}});
}
}
