/*
 * Appends JSON to one string, with commas and line breaks following from a few flags instead of a
 * stack. The caller keeps the order: Key before each value of an object, BeginElement before each
 * one of a list.
 */
#include "engine/data/JsonWriter.h"

#include "engine/core/Log.h"
#include "engine/text/Text.h"

#include <algorithm>
#include <simdjson.h>

namespace Engine
{
namespace
{
bool IsPlain(char character)
{
    return static_cast<unsigned char>(character) >= 0x20 && character != '"' && character != '\\';
}

std::string Mended(std::string_view text)
{
    std::string mended;
    for (std::size_t position = 0; position < text.size();) AppendCharacter(mended, ReadCharacter(text, position));
    return mended;
}
}

void JsonWriter::Open(char bracket)
{
    text += bracket;
    ++depth;
    isFirst = true;
    hasLines = false;
}

void JsonWriter::Close(char bracket)
{
    // Counted down first, so that the closing bracket lines up with the line that opened it. An
    // empty object has no lines and stays {}.
    --depth;
    if (hasLines) NewLine();
    text += bracket;
    isFirst = false;
    // Whatever encloses this object or list has at least one line of its own, unless it is a list of numbers, and
    // those enclose nothing.
    hasLines = true;
}

void JsonWriter::Separate(bool newLine)
{
    if (!isFirst) text += ',';
    isFirst = false;
    if (!newLine) return;
    hasLines = true;
    NewLine();
}

void JsonWriter::NewLine()
{
    if (!indented) return;
    text += '\n';
    text.append(static_cast<std::size_t>(depth), ' ');
}

void JsonWriter::Key(std::string_view name)
{
    Separate(true);
    // Only the view is kept, for the warning in ReplaceNumber, so the name must live until its
    // value is written. It is also written unescaped.
    key = name;
    text += '"';
    text += name;
    text += "\":";
}

void JsonWriter::Text(std::string_view value)
{
    text += '"';
    if (simdjson::validate_utf8(value)) AppendEscaped(value);
    else AppendEscaped(Mended(value));
    text += '"';
}

void JsonWriter::AppendEscaped(std::string_view value)
{
    auto at = value.begin();
    while (true)
    {
        const auto special = std::find_if_not(at, value.end(), IsPlain);
        text.append(at, special);
        if (special == value.end()) return;
        at = special + 1;

        text += '\\';
        switch (*special)
        {
        case '\n': text += 'n'; break;
        case '\r': text += 'r'; break;
        case '\t': text += 't'; break;
        case '"':
        case '\\': text += *special; break;
        default:
            text += "u00";
            text += "01"[*special >> 4];
            text += "0123456789abcdef"[*special & 15];
        }
    }
}

void JsonWriter::ReplaceNumber()
{
    text += '0';
    // One warning per writer is enough, however many numbers are replaced.
    if (hasReplacedNumber) return;
    hasReplacedNumber = true;
    LogWarning("A number that is not finite was written as 0: " + std::string(key));
}
}
