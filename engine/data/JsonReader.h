#pragma once

#include <charconv>
#include <concepts>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Engine
{
// The text as a whole is unreadable; the message says why and where.
class JsonError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

enum class JsonKind
{
    Object,
    List,
    Text,
    Number,
    Bool,
    Null
};

// Walks once through a JSON text. Every value is looked at, wanted or not, so that broken text never passes for a
// record. A value of another kind than asked for is passed over: the asker keeps what it had.
//
// The text must outlive the reader.
class JsonReader
{
public:
    static constexpr int DeepestLevel = 64;

    explicit JsonReader(std::string_view text);

    JsonKind Kind();
    void Skip();
    // Nothing but white space may follow the last value.
    void ExpectEnd();

    // The visitor reads or skips the value of each key, exactly one.
    template <class Visitor>
    void ReadObject(Visitor&& visitKey)
    {
        Enter('{');
        for (bool isFirst = true; HasNext('}', isFirst); isFirst = false)
        {
            const std::string_view key = ReadKey();
            visitKey(key);
        }
        --depth;
    }

    template <class Visitor>
    void ReadList(Visitor&& visitElement)
    {
        Enter('[');
        for (bool isFirst = true; HasNext(']', isFirst); isFirst = false) visitElement();
        --depth;
    }

    bool Read(bool& value);
    bool Read(std::string& value);
    // A number out of the range of its type counts as one of another kind.
    template <std::integral Number>
    bool Read(Number& value)
    {
        if (Kind() != JsonKind::Number) return Pass();
        const std::string_view digits = ReadNumber();
        Number number{};
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        if (error != std::errc() || end != digits.data() + digits.size()) return false;
        value = number;
        return true;
    }
    // Too large becomes infinity, so that a later check can refuse it; too small becomes 0.
    bool Read(float& value);
    bool Read(double& value);

private:
    char Peek() const { return at < end ? *at : '\0'; }
    void SkipBlanks()
    {
        while (at < end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) ++at;
    }
    void Enter(char bracket);
    bool HasNext(char closingBracket, bool isFirst);
    std::string_view ReadKey();
    // Gives the text as it stands if it holds no escapes, else unescaped in the buffer.
    std::string_view ReadString(std::string& buffer);
    void ReadEscape(std::string& buffer);
    unsigned ReadHex();
    std::string_view ReadNumber();
    void ReadDigits();
    void ReadWord(std::string_view word);
    template <class Number>
    bool ReadFloat(Number& value);
    bool Pass()
    {
        Skip();
        return false;
    }
    [[noreturn]] void Fail(const char* reason) const;

    const char* const start;
    const char* const end;
    const char* at;
    int depth = 0;
    std::string keyBuffer;
    std::string skipped;
};
}
