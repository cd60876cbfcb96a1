#include "service/Call.h"

#include <limits>

namespace Online
{

namespace
{

[[noreturn]] void RefuseKind(const std::string& name, const char* kind)
{
    throw Refusal{400, "The field \"" + name + "\" must be " + kind + "."};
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

Fields::Fields(const std::string& text, const char* names)
{
    record = Json::parse(text, nullptr, false);
    if (!record.is_object()) throw Refusal{400, "The request could not be read."};

    const std::string known = std::string(" ") + names + " ";
    for (const auto& [name, value] : record.items())
        if (name.find(' ') != name.npos || known.find(" " + name + " ") == known.npos)
            throw Refusal{400, "The request has the unknown field \"" + name + "\"."};
}

bool Fields::Has(const char* name) const
{
    const auto field = record.find(name);
    return field != record.end() && !field->is_null();
}

const std::string& Fields::Text(const char* name) const
{
    static const std::string none;
    if (!Has(name)) return none;
    if (!record[name].is_string()) RefuseKind(name, "a text");
    return record[name].get_ref<const std::string&>();
}

long long Fields::Long(const char* name) const
{
    if (!Has(name)) return 0;
    const Json& value = record[name];
    const bool fits = value.is_number_unsigned()
                          ? value.get<unsigned long long>() <= std::numeric_limits<long long>::max()
                          : value.is_number_integer();
    if (!fits) RefuseKind(name, "a whole number");
    return value.get<long long>();
}

int Fields::Integer(const char* name) const
{
    const long long value = Long(name);
    if (value != static_cast<int>(value)) RefuseKind(name, "a smaller number");
    return static_cast<int>(value);
}

bool Fields::Flag(const char* name) const
{
    if (!Has(name)) return false;
    if (!record[name].is_boolean()) RefuseKind(name, "true or false");
    return record[name].get<bool>();
}

Json Fields::Value(const char* name) const { return Has(name) ? record[name] : Json(); }

Answer::Answer(const Json& record) : Body(record.dump(-1, ' ', false, Json::error_handler_t::replace)) {}

Answer::Answer(const Refusal& refusal)
    : Answer(Json{{"error", {{"code", Code(refusal.Status)}, {"message", refusal.Sentence}}}})
{
    Status = refusal.Status;
}

}
