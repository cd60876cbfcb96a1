#pragma once

#include "service/Json.h"

#include <map>
#include <string>

namespace Online
{

// Thrown wherever a request cannot be done; nothing of it has been stored then. The player reads the sentence.
struct Refusal
{
    int Status;
    std::string Sentence;
};

// The kinds of a record's fields: s text, i and l whole numbers of 32 and 64 bits, b boolean, t list of texts, r
// record. null is of every kind.
void RequireKind(const std::string& name, const Json& value, char kind);

// No record of the game comes near so many levels, and a deeper text could use up the memory or the stack.
constexpr int DeepestRecord = 32;
// Discarded when the text cannot be read or is deeper.
Json ParseRecord(const std::string& text);

// The record that came as a request's body. A missing field means 0, false or no text; a misspelt one, or one of
// another kind, is refused, so that a mistake in the game's records shows at the first request.
class Fields
{
public:
    Fields() = default;
    // The declaration names each field with its kind, such as "payload:s sequence:l".
    Fields(const std::string& text, const std::string& declaration);

    bool Has(const char* name) const;
    const std::string& Text(const char* name) const;
    int Integer(const char* name) const;
    long long Long(const char* name) const;
    bool Flag(const char* name) const;
    Json Record(const char* name) const;

private:
    Json record = Json::object();
};

// One request on its way through the service.
struct Call
{
    // As received: the target with its query, three of the headers, the body.
    std::string Method, Target, Platform, Version, DeviceId, RawBody;
    std::string Token;
    int RemotePort = 0;

    std::string Path;
    std::map<std::string, std::string> Query;

    // The query's limit where it names a smaller one.
    int Limit(int most) const;

    // Known once the request has passed the checks before its own rules.
    std::string Account;
    std::string Id;
    Fields Body;
};

struct Answer
{
    Answer() = default;
    Answer(const Json& record);
    Answer(const Refusal& refusal);

    int Status = 200;
    std::string Type = "application/json";
    std::string Body = "{}";
    // The connection ends without a word.
    bool IsLost = false;
};

}
