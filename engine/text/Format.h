#pragma once

#include "engine/math/Color.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

// Composes texts, the same in every language setting:
//
//     Fill("{0} carries {1} {2}.", name, amount, resource)
//
// {0} is the first value, in any order and as often as needed; {0:00} has at least two digits, {0:N0} commas between
// thousands, {0:x8} eight hex digits, {0:0.0} one decimal; {0:y|ies} is "y" for 1 and "ies" for all others. A colour
// reads as RGBA(0.604, 0.420, 0.278, 1.000).
namespace Engine
{
// Only a literal in the code can be a pattern, so what players and servers write is always a value and never read for
// marks. Choose between two patterns with `isNight ? Pattern("...") : Pattern("...")`; tables hold them as Pattern.
class Pattern
{
public:
    template <std::size_t Size>
    consteval Pattern(const char (&literal)[Size]) : text(literal, Size - 1)
    {
        Check(text);
    }

    constexpr std::string_view Text() const { return text; }

private:
    static constexpr void Check(std::string_view text)
    {
        for (std::size_t i = 0; i < text.size(); ++i)
        {
            if (text[i] == '}') throw "A pattern has a closing bracket without an opening one.";
            if (text[i] != '{') continue;
            const std::size_t end = text.find('}', i);
            if (end == std::string_view::npos || end < i + 2) throw "A pattern has a place without a number.";
            if (text[i + 1] < '0' || text[i + 1] > '9') throw "A place in a pattern begins with its number.";
            if (end > i + 2 && text[i + 2] != ':') throw "A place's number is followed by a colon or the end.";
            i = end;
        }
    }

    std::string_view text;
};

// A value on its way into a text; lives only for the call.
class FormatValue
{
public:
    FormatValue(std::string_view value) : kind(Kind::Text), text(value) {}
    FormatValue(const std::string& value) : kind(Kind::Text), text(value) {}
    FormatValue(const char* value) : kind(Kind::Text), text(value ? value : "") {}
    FormatValue(const Color& value) : kind(Kind::Color), color(value) {}
    FormatValue(std::floating_point auto value) : kind(Kind::Real), real(value), isSingle(sizeof value == sizeof(float))
    {}
    template <std::integral Whole>
    requires(!std::same_as<Whole, bool> && !std::same_as<Whole, char>) FormatValue(Whole value)
        : kind(Kind::Whole), isNegative(value < 0), bytes(sizeof value), whole(static_cast<std::uint64_t>(value))
    {}

    void AppendTo(std::string& result, std::string_view format) const;

private:
    enum class Kind
    {
        Text,
        Whole,
        Real,
        Color
    };

    void AppendWhole(std::string& result, std::string_view format) const;
    void AppendReal(std::string& result, std::string_view format) const;

    Kind kind;
    bool isNegative = false;
    std::size_t bytes = 0;
    std::uint64_t whole = 0;
    std::string_view text;
    double real = 0;
    bool isSingle = false;
    Color color;
};

void AppendFrom(std::string& result, std::string_view pattern, const FormatValue* values, std::size_t count);

// In place of what the text says; its memory is used again. For what changes many times in a second. No value may be a
// part of the text.
template <class... Values>
void Refill(std::string& text, Pattern pattern, const Values&... values)
{
    const FormatValue all[] = {FormatValue(values)..., FormatValue("")};
    text.clear();
    AppendFrom(text, pattern.Text(), all, sizeof...(values));
}

template <class... Values>
std::string Fill(Pattern pattern, const Values&... values)
{
    std::string text;
    Refill(text, pattern, values...);
    return text;
}

// Says why something was not done, and answers false: `if (!IsMoored()) return Refuse(message, "...");`
template <class... Values>
bool Refuse(std::string& message, Pattern pattern, const Values&... values)
{
    message = Fill(pattern, values...);
    return false;
}

// So many decimals, exact halves away from zero: 0.25 with one is "0.3". Always with a point.
std::string Decimals(double value, int count);
}
