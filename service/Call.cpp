#include "service/Call.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace Online
{

namespace
{

// Says what the value must be instead; empty when it is of the declared kind.
std::string KindFault(const Json& value, char kind)
{
    if (value.is_null()) return "";
    const bool isWhole =
        value.is_number_integer() &&
        (!value.is_number_unsigned() || value.get<unsigned long long>() <= std::numeric_limits<long long>::max());
    switch (kind)
    {
    case 's': return value.is_string() ? "" : "a text";
    case 'b': return value.is_boolean() ? "" : "true or false";
    case 'l': return isWhole ? "" : "a whole number";
    case 'i':
        return isWhole && value.get<long long>() == static_cast<int>(value.get<long long>())
                   ? ""
                   : "a whole number of 32 bits";
    case 't':
        for (const Json& text : value)
            if (!value.is_array() || !text.is_string()) return "a list of texts";
        return value.is_array() ? "" : "a list of texts";
    default: return value.is_object() ? "" : "a record";
    }
}

const char* Code(int status)
{
    switch (status)
    {
    case 400: return "bad_request";
    case 401: return "unauthorized";
    case 403: return "forbidden";
    case 404: return "not_found";
    case 409: return "conflict";
    case 410: return "gone";
    case 413: return "too_long";
    case 426: return "update_required";
    default: return "failed";
    }
}

}

void RequireKind(const std::string& name, const Json& value, char kind)
{
    const std::string fault = KindFault(value, kind);
    if (!fault.empty()) throw Refusal{400, "The field \"" + name + "\" must be " + fault + "."};
}

Json ParseRecord(const std::string& text)
{
    struct TooDeep
    {};
    const auto watch = [](int depth, Json::parse_event_t, const Json&) {
        if (depth >= DeepestRecord) throw TooDeep();
        return true;
    };
    try
    {
        return Json::parse(text, watch, false);
    }
    catch (const TooDeep&)
    {
        return Json::value_t::discarded;
    }
}

Fields::Fields(const std::string& text, const std::string& declaration) : record(ParseRecord(text))
{
    if (!record.is_object()) throw Refusal{400, "The request could not be read."};

    for (const auto& [name, value] : record.items())
    {
        const size_t place = (" " + declaration).find(" " + name + ":");
        if (name.find_first_of(" :") != name.npos || place == declaration.npos)
            throw Refusal{400, "The request has the unknown field \"" + name + "\"."};
        RequireKind(name, value, declaration[place + name.size() + 1]);
    }
}

bool Fields::Has(const char* name) const
{
    const auto field = record.find(name);
    return field != record.end() && !field->is_null();
}

const std::string& Fields::Text(const char* name) const
{
    static const std::string none;
    return Has(name) ? record[name].get_ref<const std::string&>() : none;
}

int Fields::Integer(const char* name) const { return Has(name) ? record[name].get<int>() : 0; }
long long Fields::Long(const char* name) const { return Has(name) ? record[name].get<long long>() : 0; }
bool Fields::Flag(const char* name) const { return Has(name) && record[name].get<bool>(); }
Json Fields::Record(const char* name) const { return Has(name) ? record[name] : Json::object(); }

int Call::Limit(int most) const
{
    const auto limit = Query.find("limit");
    return limit == Query.end() ? most : std::clamp(std::atoi(limit->second.c_str()), 1, most);
}

Answer::Answer(const Json& record) : Body(record.dump(-1, ' ', false, Json::error_handler_t::replace)) {}

Answer::Answer(const Refusal& refusal)
    : Answer(Json{{"error", {{"code", Code(refusal.Status)}, {"message", refusal.Sentence}}}})
{
    Status = refusal.Status;
}

}
