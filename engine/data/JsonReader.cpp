/*
 * Reads JSON straight from the caller's characters by moving one pointer, at, forward, without
 * building a tree. Kind looks at the next value without consuming it; the Read overloads then take
 * it or let Skip pass over it, which calls itself through ReadObject and ReadList for whatever is
 * nested. Broken grammar ends in Fail, which throws, while a value of the wrong kind merely gives
 * false. UTF-8 is checked once, in the constructor.
 */
#include "engine/data/JsonReader.h"

#include "engine/text/Text.h"

#include <algorithm>
#include <limits>
#include <simdjson.h>

namespace Engine
{
namespace
{
bool IsDigit(char character) { return character >= '0' && character <= '9'; }

// The power of ten of the number's first digit that is not 0.
long long Magnitude(std::string_view number)
{
    if (number.front() == '-') number.remove_prefix(1);
    const std::size_t mark = std::min(number.find_first_of("eE"), number.size());
    const std::string_view digits = number.substr(0, mark);
    const auto point = static_cast<long long>(std::min(digits.find('.'), digits.size()));
    const auto first = static_cast<long long>(digits.find_first_of("123456789"));
    // Places left of the point count from 0, those right of it from -1: 123.4 has point 3 and
    // first 0, which gives 2, while 0.05 has point 1 and first 3, which gives -2.
    const long long place = first < point ? point - first - 1 : point - first;
    if (mark == number.size()) return place;

    std::string_view exponentText = number.substr(mark + 1);
    if (exponentText.front() == '+') exponentText.remove_prefix(1);
    long long exponent = 0;
    const auto [end, error] = std::from_chars(exponentText.data(), exponentText.data() + exponentText.size(), exponent);
    // The clamp keeps the sum from overflowing. An exponent that does not even fit a long long is
    // judged by its sign alone.
    if (error == std::errc()) return std::clamp(exponent, -1'000'000'000'000LL, 1'000'000'000'000LL) + place;
    return exponentText.front() == '-' ? -1 : 1;
}
}

JsonReader::JsonReader(std::string_view text) : start(text.data()), end(start + text.size()), at(start)
{
    SkipBlanks();
    if (at == end) throw JsonError("The text is empty.");
    if (!simdjson::validate_utf8(text)) throw JsonError("The text is not valid UTF-8.");
}

// Leaves at on the value's first character, where Skip and the Read functions expect it.
JsonKind JsonReader::Kind()
{
    SkipBlanks();
    switch (Peek())
    {
    case '{': return JsonKind::Object;
    case '[': return JsonKind::List;
    case '"': return JsonKind::Text;
    case 't':
    case 'f': return JsonKind::Bool;
    case 'n': return JsonKind::Null;
    default:
        if (Peek() == '-' || IsDigit(Peek())) return JsonKind::Number;
        Fail(at == end ? "The text ends too early" : "A value was expected");
    }
}

void JsonReader::Skip()
{
    switch (Kind())
    {
    case JsonKind::Object: ReadObject([this](std::string_view) { Skip(); }); break;
    case JsonKind::List: ReadList([this] { Skip(); }); break;
    case JsonKind::Text: ReadString(skipped); break;
    case JsonKind::Number: ReadNumber(); break;
    case JsonKind::Bool: ReadWord(Peek() == 't' ? "true" : "false"); break;
    case JsonKind::Null: ReadWord("null"); break;
    }
}

void JsonReader::ExpectEnd()
{
    SkipBlanks();
    if (at != end) Fail("Nothing more was expected");
}

void JsonReader::Enter(char bracket)
{
    SkipBlanks();
    if (Peek() != bracket) Fail("A bracket was expected");
    ++at;
    // Level 64 still passes and the 65th open bracket fails, which also bounds the recursion of
    // Skip.
    if (++depth > DeepestLevel) Fail("The text is nested too deeply");
}

bool JsonReader::HasNext(char closingBracket, bool isFirst)
{
    SkipBlanks();
    if (Peek() == closingBracket)
    {
        ++at;
        return false;
    }
    // No comma is due before the first element. A comma right before the closing bracket is caught
    // one step later: in [1,] the next Kind meets the bracket and fails.
    if (isFirst) return true;
    if (Peek() != ',') Fail(at == end ? "The text ends too early" : "A comma was expected");
    ++at;
    return true;
}

// The key may lie in keyBuffer, which the keys of a nested object can overwrite, so a visitor must
// be done with it before reading the value.
std::string_view JsonReader::ReadKey()
{
    SkipBlanks();
    if (Peek() != '"') Fail(at == end ? "The text ends too early" : "A key was expected");
    const std::string_view key = ReadString(keyBuffer);
    SkipBlanks();
    if (Peek() != ':') Fail("A colon was expected");
    ++at;
    return key;
}

std::string_view JsonReader::ReadString(std::string& buffer)
{
    const auto isPlain = [](char character) {
        return static_cast<unsigned char>(character) >= 0x20 && character != '"' && character != '\\';
    };

    const char* piece = ++at;
    at = std::find_if_not(at, end, isPlain);
    // Without escapes the result is a view into the text itself, and nothing is copied.
    if (Peek() == '"') return {piece, static_cast<std::size_t>(at++ - piece)};

    buffer.clear();
    while (true)
    {
        buffer.append(piece, at);
        // The end has to be ruled out before *at is looked at.
        if (at == end) Fail("A string has no end");
        if (*at == '"') break;
        if (*at != '\\') Fail("A string holds a control character");
        ++at;
        ReadEscape(buffer);
        piece = at;
        at = std::find_if_not(at, end, isPlain);
    }
    ++at;
    return buffer;
}

void JsonReader::ReadEscape(std::string& buffer)
{
    const char mark = Peek();
    ++at;
    switch (mark)
    {
    case '"':
    case '\\':
    case '/': buffer += mark; return;
    case 'b': buffer += '\b'; return;
    case 'f': buffer += '\f'; return;
    case 'n': buffer += '\n'; return;
    case 'r': buffer += '\r'; return;
    case 't': buffer += '\t'; return;
    case 'u': break;
    default: --at; Fail("An escape is unknown");
    }

    char32_t character = ReadHex();
    const bool isFirstHalf = character >= 0xD800 && character < 0xDC00;
    if (isFirstHalf && end - at >= 6 && at[0] == '\\' && at[1] == 'u')
    {
        const char* const afterFirst = at;
        at += 2;
        const char32_t second = ReadHex();
        if (second >= 0xDC00 && second < 0xE000) character = 0x10000 + ((character - 0xD800) << 10) + (second - 0xDC00);
        else at = afterFirst;
    }
    const bool isLoneHalf = character >= 0xD800 && character < 0xE000;
    AppendCharacter(buffer, isLoneHalf ? 0xFFFD : character);
}

unsigned JsonReader::ReadHex()
{
    unsigned value = 0;
    if (end - at < 4) Fail("An escape is cut off");
    const auto [stop, error] = std::from_chars(at, at + 4, value, 16);
    // from_chars stops without an error at the first character that is no hexadecimal digit, as in
    // 12G4, so the stop is compared too.
    if (error != std::errc() || stop != at + 4) Fail("An escape is no number");
    at += 4;
    return value;
}

std::string_view JsonReader::ReadNumber()
{
    const char* const first = at;
    if (Peek() == '-') ++at;
    // After a leading 0 no further digit is taken: of 012 only the 0 is read, and the 1 then fails
    // where a comma, a bracket or the end is due.
    if (Peek() == '0') ++at;
    else ReadDigits();
    if (Peek() == '.')
    {
        ++at;
        ReadDigits();
    }
    if (Peek() == 'e' || Peek() == 'E')
    {
        ++at;
        if (Peek() == '+' || Peek() == '-') ++at;
        ReadDigits();
    }
    return {first, static_cast<std::size_t>(at - first)};
}

void JsonReader::ReadDigits()
{
    if (!IsDigit(Peek())) Fail("A digit was expected");
    while (IsDigit(Peek())) ++at;
}

void JsonReader::ReadWord(std::string_view word)
{
    if (!std::string_view(at, end).starts_with(word)) Fail("A value was expected");
    at += word.size();
}

bool JsonReader::Read(bool& value)
{
    if (Kind() != JsonKind::Bool) return Pass();
    value = Peek() == 't';
    Skip();
    return true;
}

bool JsonReader::Read(std::string& value)
{
    if (Kind() != JsonKind::Text) return Pass();
    // A string with escapes is put together in skipped, so value changes only once the whole
    // string has proved readable.
    const std::string_view text = ReadString(skipped);
    value.assign(text);
    return true;
}

template <class Number>
bool JsonReader::ReadFloat(Number& value)
{
    if (Kind() != JsonKind::Number) return Pass();
    const std::string_view digits = ReadNumber();
    Number number{};
    // Too large and too small are reported alike, and the number is then left unchanged.
    if (std::from_chars(digits.data(), digits.data() + digits.size(), number).ec == std::errc::result_out_of_range)
    {
        // 1e400 has magnitude 400 and becomes infinity, 1e-400 has -400 and becomes 0. Magnitude
        // ignores the sign, so it is put back afterwards.
        number = Magnitude(digits) > 0 ? std::numeric_limits<Number>::infinity() : Number(0);
        if (digits.front() == '-') number = -number;
    }
    value = number;
    return true;
}

bool JsonReader::Read(float& value) { return ReadFloat(value); }
bool JsonReader::Read(double& value) { return ReadFloat(value); }

void JsonReader::Fail(const char* reason) const
{
    // Counts bytes from 1, so a character outside ASCII counts more than once.
    throw JsonError(std::string(reason) + " at character " + std::to_string(at - start + 1) + ".");
}
}
