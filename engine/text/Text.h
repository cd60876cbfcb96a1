#pragma once

#include "engine/math/Color.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Texts are UTF-8. Wherever a length is counted or a text is cut, the units are those of UTF-16: most characters count
// one, those beyond U+FFFF two. Case and kinds of letters never depend on the language of the device.
namespace Engine
{
// Reads the character at the position and moves on behind it. Broken bytes read as U+FFFD.
char32_t ReadCharacter(std::string_view text, std::size_t& position);
void AppendCharacter(std::string& text, char32_t character);

constexpr int UnitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }
int LengthOf(std::string_view text);
// At most so many units; never splits a character.
std::string CutToLength(std::string_view text, int units);

// Letters and digits of any script. Characters beyond U+FFFF are neither.
bool IsLetter(char32_t character);
bool IsDigit(char32_t character);
bool IsLetterOrDigit(char32_t character);
bool IsUpper(char32_t character);
bool IsLower(char32_t character);
bool IsWhiteSpace(char32_t character);

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);

// Empty or only white space.
bool IsBlank(std::string_view text);
std::string Trim(std::string_view text);
// Character by character; the languages' own ideas of equality play no part.
bool EqualIgnoringCase(std::string_view a, std::string_view b);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

// A whole number with an optional sign and white space around it; none if it is anything else or does not fit.
std::optional<std::int32_t> ParseInt(std::string_view text);

// "D96058" gives that colour; anything but six hex digits gives transparent black.
constexpr Color ColorFromHex(std::string_view digits)
{
    if (digits.size() != 6) return {};
    float parts[3]{};
    for (std::size_t i = 0; i < 6; ++i)
    {
        const char c = digits[i];
        const int digit = c >= '0' && c <= '9'   ? c - '0'
                          : c >= 'a' && c <= 'f' ? c - 'a' + 10
                          : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                                 : -1;
        if (digit < 0) return {};
        parts[i / 2] = parts[i / 2] * 16 + static_cast<float>(digit);
    }
    return {parts[0] / 255, parts[1] / 255, parts[2] / 255, 1};
}

// Local time, as in "Mar 7  08:05".
std::string DateText(std::int64_t utcSeconds);
}
