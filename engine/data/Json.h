#pragma once

#include "engine/data/JsonReader.h"
#include "engine/data/JsonWriter.h"

#include <algorithm>
#include <cstddef>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Records as JSON. A record is a plain struct whose members carry their defaults; one list names its fields in the
// order in which they are written, and the writer and the reader both follow it:
//
//     struct Ferry
//     {
//         std::string Name;
//         int Seats = 12;
//         std::vector<Passenger> Aboard;
//
//         JSON_FIELDS(Ferry, Name, Seats, Aboard)
//     };
//
//     std::string text = WriteJson(ferry);
//     Ferry ferry;
//     if (!ReadJson(text, ferry)) …
//
// Fields may be bool, integers, floats, enumerations (written as integers), texts, records, lists of these, and records
// that may be missing (std::optional, std::shared_ptr), which are written as null.
namespace Engine
{
struct JsonField
{
    std::string_view Name;
    std::size_t Offset;
    void (*Write)(JsonWriter& writer, const void* value);
    void (*Read)(JsonReader& reader, void* value);
    std::size_t Size, Alignment;
};

// Whether a record takes so many values in its braces, and so has at least as many members. Whatever stands in for a
// value is only named, never made.
struct AnyValue
{
    template <class Member>
    operator Member() const;
};
template <class Record, std::size_t... Places>
constexpr bool HasMembers(std::index_sequence<Places...>)
{
    return requires { Record{(static_cast<void>(Places), AnyValue())...}; };
}

// Whether nothing lies between the fields but what their alignment takes: a member that was left out of the list would
// never be saved.
constexpr bool FollowEachOther(std::span<const JsonField> fields, std::size_t size, std::size_t alignment)
{
    const auto next = [](std::size_t end, std::size_t multiple) { return (end + multiple - 1) / multiple * multiple; };
    std::size_t end = 0;
    for (const JsonField& field : fields)
    {
        if (field.Offset != next(end, field.Alignment)) return false;
        end = field.Offset + field.Size;
    }
    return next(end, alignment) == size;
}

template <class Value>
concept JsonRecord = requires
{
    Value::JsonFields();
};

void WriteJsonFields(JsonWriter& writer, std::span<const JsonField> fields, const void* record);
void ReadJsonFields(JsonReader& reader, std::span<const JsonField> fields, void* record);

template <class Value>
constexpr bool IsJsonList = false;
template <class Element>
constexpr bool IsJsonList<std::vector<Element>> = true;

// What may hold a record or nothing.
template <class Value>
constexpr bool IsJsonHolder = false;
template <class Record>
constexpr bool IsJsonHolder<std::optional<Record>> = true;
template <class Record>
constexpr bool IsJsonHolder<std::shared_ptr<Record>> = true;

template <class Record>
void MakeHeld(std::optional<Record>& holder)
{
    holder.emplace();
}
template <class Record>
void MakeHeld(std::shared_ptr<Record>& holder)
{
    holder = std::make_shared<Record>();
}

template <class Value>
void WriteJsonValue(JsonWriter& writer, const Value& value)
{
    if constexpr (std::is_same_v<Value, bool>) writer.Bool(value);
    else if constexpr (std::is_enum_v<Value>) writer.Integer(static_cast<std::underlying_type_t<Value>>(value));
    else if constexpr (std::is_integral_v<Value>) writer.Integer(value);
    else if constexpr (std::is_floating_point_v<Value>) writer.Float(value);
    else if constexpr (std::is_same_v<Value, std::string>) writer.Text(value);
    else if constexpr (JsonRecord<Value>) WriteJsonFields(writer, Value::JsonFields(), &value);
    else if constexpr (IsJsonHolder<Value>)
    {
        if (value) WriteJsonValue(writer, *value);
        else writer.Null();
    }
    else
    {
        static_assert(IsJsonList<Value>, "This type has no JSON form.");
        using Element = typename Value::value_type;
        writer.BeginList();
        for (const Element& element : value)
        {
            writer.BeginElement(JsonRecord<Element> || IsJsonHolder<Element>);
            WriteJsonValue(writer, element);
        }
        writer.EndList();
    }
}

// False when the text held no such value; the given one is then unchanged.
template <class Value>
bool ReadJsonValue(JsonReader& reader, Value& value)
{
    if constexpr (std::is_enum_v<Value>)
    {
        std::underlying_type_t<Value> number;
        if (!reader.Read(number)) return false;
        value = static_cast<Value>(number);
        return true;
    }
    else if constexpr (std::is_arithmetic_v<Value> || std::is_same_v<Value, std::string>) return reader.Read(value);
    else
    {
        constexpr JsonKind kind = IsJsonList<Value> ? JsonKind::List : JsonKind::Object;
        if (reader.Kind() != kind)
        {
            reader.Skip();
            return false;
        }
        if constexpr (JsonRecord<Value>) ReadJsonFields(reader, Value::JsonFields(), &value);
        else if constexpr (IsJsonHolder<Value>)
        {
            MakeHeld(value);
            ReadJsonValue(reader, *value);
        }
        else
        {
            static_assert(IsJsonList<Value>, "This type has no JSON form.");
            using Element = typename Value::value_type;
            value.clear();
            reader.ReadList([&] {
                Element element{};
                const bool isRead = ReadJsonValue(reader, element);
                // Numbers and texts keep their place in the list; a record that is none can only be left out.
                if (isRead || !JsonRecord<Element>) value.push_back(std::move(element));
            });
        }
        return true;
    }
}

template <class Value>
constexpr JsonField MakeJsonField(std::string_view name, std::size_t offset)
{
    return {name,
            offset,
            [](JsonWriter& writer, const void* value) { WriteJsonValue(writer, *static_cast<const Value*>(value)); },
            [](JsonReader& reader, void* value) { ReadJsonValue(reader, *static_cast<Value*>(value)); },
            sizeof(Value),
            alignof(Value)};
}

template <JsonRecord Record>
std::string WriteJson(const Record& record, JsonLayout layout = JsonLayout::Compact)
{
    JsonWriter writer(layout);
    WriteJsonValue(writer, record);
    return writer.Take();
}

struct JsonOutcome
{
    // Empty, broken, cut off, too deep or not UTF-8: then Error says why.
    bool IsReadable = false;
    // A readable text whose top level is no object holds no record.
    bool HasRecord = false;
    std::string Error;

    explicit operator bool() const { return HasRecord; }
};

// Fills the record, which keeps what it holds wherever the text has no key, null or a value of another kind. Unknown
// keys are ignored, and of equal keys the last wins. Without a record in the text nothing is changed.
template <JsonRecord Record>
JsonOutcome ReadJson(std::string_view text, Record& record)
{
    try
    {
        JsonReader reader(text);
        Record result = record;
        const bool hasRecord = ReadJsonValue(reader, result);
        reader.ExpectEnd();
        if (hasRecord) record = std::move(result);
        return {true, hasRecord, {}};
    }
    catch (const JsonError& error)
    {
        return {false, false, error.what()};
    }
}
}

// ---- The list of a record's fields, up to 340 of them, in the order of the members

#define JSON_FIELDS(Record, ...) static std::span<const Engine::JsonField> JsonFields() JSON_TABLE(Record, __VA_ARGS__)

// For a record whose header only declares JsonFields, so that its users need not read this one.
#define JSON_FIELDS_OF(Record, ...)                                                                                    \
    std::span<const Engine::JsonField> Record::JsonFields() JSON_TABLE(Record, __VA_ARGS__)

#define JSON_TABLE(Record, ...)                                                                                        \
    {                                                                                                                  \
        static_assert(std::is_standard_layout_v<Record>, "A record has no base and only public members.");             \
        static constexpr Engine::JsonField fields[] = {JSON_EXPAND(JSON_EACH(Record, __VA_ARGS__))};                   \
        static_assert(Engine::FollowEachOther(fields, sizeof(Record), alignof(Record)) &&                              \
                          !Engine::HasMembers<Record>(std::make_index_sequence<std::size(fields) + 1>()),              \
                      "A member is not in the list.");                                                                 \
        return fields;                                                                                                 \
    }

#define JSON_EACH(Record, Name, ...)                                                                                   \
    Engine::MakeJsonField<decltype(Record::Name)>(#Name, offsetof(Record, Name)),                                      \
        __VA_OPT__(JSON_NEXT JSON_PARENTHESES(Record, __VA_ARGS__))
#define JSON_NEXT() JSON_EACH
#define JSON_PARENTHESES ()

#define JSON_EXPAND(...) JSON_EXPAND4(JSON_EXPAND4(JSON_EXPAND4(JSON_EXPAND4(__VA_ARGS__))))
#define JSON_EXPAND4(...) JSON_EXPAND3(JSON_EXPAND3(JSON_EXPAND3(JSON_EXPAND3(__VA_ARGS__))))
#define JSON_EXPAND3(...) JSON_EXPAND2(JSON_EXPAND2(JSON_EXPAND2(JSON_EXPAND2(__VA_ARGS__))))
#define JSON_EXPAND2(...) JSON_EXPAND1(JSON_EXPAND1(JSON_EXPAND1(JSON_EXPAND1(__VA_ARGS__))))
#define JSON_EXPAND1(...) __VA_ARGS__
