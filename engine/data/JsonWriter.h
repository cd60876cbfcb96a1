#pragma once

#include <charconv>
#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>

namespace Engine
{
enum class JsonLayout
{
    Compact,
    // One blank a level. It differs from the compact form only in white space outside strings.
    Indented
};

// Writes JSON text piece by piece. The same values always give the same bytes, whatever the locale, and the text is
// always valid: strings are mended where their UTF-8 is broken, and a number that is not finite becomes 0.
class JsonWriter
{
public:
    explicit JsonWriter(JsonLayout layout = JsonLayout::Compact) : indented(layout == JsonLayout::Indented) {}

    void BeginObject() { Open('{'); }
    void Key(std::string_view name);
    void EndObject() { Close('}'); }

    // Numbers stand side by side in a list; records get a line each.
    void BeginList() { Open('['); }
    void BeginElement(bool isRecord) { Separate(isRecord); }
    void EndList() { Close(']'); }

    void Null() { text += "null"; }
    void Bool(bool value) { text += value ? "true" : "false"; }
    void Text(std::string_view value);
    void Integer(std::integral auto value) { Digits(value); }
    // The shortest text that reads back as the same number.
    void Float(std::floating_point auto value)
    {
        if (value - value == 0) Digits(value);
        else ReplaceNumber();
    }

    std::string Take() { return std::move(text); }

private:
    void Open(char bracket);
    void Close(char bracket);
    void Separate(bool newLine);
    void NewLine();
    void AppendEscaped(std::string_view value);
    void ReplaceNumber();

    void Digits(auto value)
    {
        char digits[40];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    }

    std::string text;
    std::string_view key;
    int depth = 0;
    const bool indented;
    bool isFirst = true;
    bool hasLines = false;
    bool hasReplacedNumber = false;
};
}
