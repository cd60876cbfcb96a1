/*
 * Reads and changes UTF-8 text character by character. ReadCharacter is the base of nearly
 * everything here: it moves the caller's position on by at least one byte, so the loops over a
 * text come to an end even on broken bytes. Case, trimming and comparison build on it and on the
 * Unicode categories, while Replace and the number parser work on bytes.
 */
#include "engine/text/Text.h"

#include "engine/text/Format.h"

#include <utf8proc.h>

#include <charconv>
#include <ctime>

namespace Engine
{
namespace
{
constexpr char32_t Unreadable = 0xFFFD;

utf8proc_category_t CategoryOf(char32_t character)
{
    return utf8proc_category(static_cast<utf8proc_int32_t>(character));
}

// The result may differ from the text in bytes, as a character and its mapped form can take
// different lengths. Broken bytes come out as the Unreadable character.
template <class Map>
std::string Mapped(std::string_view text, const Map& map)
{
    std::string mapped;
    mapped.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) AppendCharacter(mapped, map(ReadCharacter(text, position)));
    return mapped;
}

char32_t Lower(char32_t character)
{
    if (character < 128) return character >= 'A' && character <= 'Z' ? character + 32 : character;
    return static_cast<char32_t>(utf8proc_tolower(static_cast<utf8proc_int32_t>(character)));
}

char32_t Upper(char32_t character)
{
    if (character < 128) return character >= 'a' && character <= 'z' ? character - 32 : character;
    // The sharp s has a capital that hardly any face or reader knows.
    if (character == 0xDF) return character;
    return static_cast<char32_t>(utf8proc_toupper(static_cast<utf8proc_int32_t>(character)));
}

std::string_view Trimmed(std::string_view text)
{
    // Starts with an impossible range, which stays so if there is nothing but white space.
    // Otherwise it spans the first to the last other character: for " a b " that is 1 to 4, with
    // the inner blank kept.
    std::size_t begin = text.size(), end = 0;
    for (std::size_t position = 0; position < text.size();)
    {
        const std::size_t start = position;
        if (IsWhiteSpace(ReadCharacter(text, position))) continue;
        begin = std::min(begin, start);
        end = position;
    }
    return begin < end ? text.substr(begin, end - begin) : std::string_view();
}
}

// The position must lie inside the text, as its byte is read unchecked.
char32_t ReadCharacter(std::string_view text, std::size_t& position)
{
    const unsigned char first = static_cast<unsigned char>(text[position]);
    if (first < 0x80)
    {
        ++position;
        return first;
    }
    utf8proc_int32_t character = -1;
    const auto length = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + position,
                                         static_cast<utf8proc_ssize_t>(text.size() - position), &character);
    if (length <= 0)
    {
        // Only one byte is skipped, so a good character right behind a broken one is still found.
        ++position;
        return Unreadable;
    }
    position += static_cast<std::size_t>(length);
    return static_cast<char32_t>(character);
}

void AppendCharacter(std::string& text, char32_t character)
{
    utf8proc_uint8_t bytes[4];
    const auto length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes);
    // Ends after one more call, since Unreadable itself can be encoded.
    if (length > 0) text.append(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(length));
    else AppendCharacter(text, Unreadable);
}

int LengthOf(std::string_view text)
{
    int units = 0;
    for (std::size_t position = 0; position < text.size();) units += UnitsOf(ReadCharacter(text, position));
    return units;
}

// Stops before the first character that would exceed the units, so none is cut in half. The kept
// bytes are copied as they are, broken ones included.
std::string CutToLength(std::string_view text, int units)
{
    std::size_t end = 0;
    while (end < text.size())
    {
        std::size_t next = end;
        units -= UnitsOf(ReadCharacter(text, next));
        if (units < 0) break;
        end = next;
    }
    return std::string(text.substr(0, end));
}

bool IsLetter(char32_t character)
{
    // Letters beyond the first 65536 places do not count as letters here, and the same limit holds
    // for digits and case below.
    if (character > 0xFFFF) return false;
    const auto category = CategoryOf(character);
    return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_LO;
}

bool IsDigit(char32_t character) { return character <= 0xFFFF && CategoryOf(character) == UTF8PROC_CATEGORY_ND; }
bool IsLetterOrDigit(char32_t character) { return IsLetter(character) || IsDigit(character); }
bool IsUpper(char32_t character) { return character <= 0xFFFF && CategoryOf(character) == UTF8PROC_CATEGORY_LU; }
bool IsLower(char32_t character) { return character <= 0xFFFF && CategoryOf(character) == UTF8PROC_CATEGORY_LL; }

bool IsWhiteSpace(char32_t character)
{
    if (character < 128) return character == ' ' || (character >= '\t' && character <= '\r');
    const auto category = CategoryOf(character);
    // 0x85, the next-line mark, is a control character by category and must be named. The range
    // takes in blanks, line and paragraph separators, so a no-break space counts too.
    return character == 0x85 || (category >= UTF8PROC_CATEGORY_ZS && category <= UTF8PROC_CATEGORY_ZP);
}

std::string ToLower(std::string_view text) { return Mapped(text, Lower); }
std::string ToUpper(std::string_view text) { return Mapped(text, Upper); }

bool IsBlank(std::string_view text) { return Trimmed(text).empty(); }
std::string Trim(std::string_view text) { return std::string(Trimmed(text)); }

// Sizes in bytes are not compared first, since two cases of a letter may differ in length. Both
// texts must be used up at the end, so "ab" is not equal to "abc".
bool EqualIgnoringCase(std::string_view a, std::string_view b)
{
    std::size_t inA = 0, inB = 0;
    while (inA < a.size() && inB < b.size())
        if (Upper(ReadCharacter(a, inA)) != Upper(ReadCharacter(b, inB))) return false;
    return inA == a.size() && inB == b.size();
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with)
{
    std::string replaced;
    for (;;)
    {
        // An empty search text would be found at the same place forever. What was put in is not
        // searched again: "aaa" with "aa" replaced by "b" is "ba".
        const std::size_t found = what.empty() ? std::string_view::npos : text.find(what);
        replaced += text.substr(0, found);
        if (found == std::string_view::npos) return replaced;
        replaced += with;
        text.remove_prefix(found + what.size());
    }
}

std::optional<std::int32_t> ParseInt(std::string_view text)
{
    text = Trimmed(text);
    // A second sign after the plus stays and is refused below.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    std::int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Nothing may be left over: "12a", an empty text and numbers too large for 32 bits are all
    // refused, while " +7 " is 7.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::string DateText(std::int64_t utcSeconds)
{
    static constexpr const char* Months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                             "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    const std::time_t time = static_cast<std::time_t>(utcSeconds);
    std::tm local{};
    // Uses the time zone of the machine and fills its own structure instead of one shared by the
    // whole program.
    if (!localtime_r(&time, &local)) return {};
    return Fill("{0} {1}  {2:00}:{3:00}", Months[local.tm_mon], local.tm_mday, local.tm_hour, local.tm_min);
}
}
