#include "service/Text.h"

#include <charconv>
#include <locale.h>
#include <wctype.h>

namespace Online
{

namespace
{

constexpr char32_t LastBasicLetter = 0xFFFF;

locale_t Unicode()
{
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

std::u32string Decode(std::string_view text)
{
    std::u32string characters;
    for (size_t i = 0; i < text.size();)
    {
        const unsigned char first = text[i++];
        const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
        char32_t character = following == 0 ? first : first & (0x3F >> following);
        for (int n = 0; n < following && i < text.size(); ++n) character = character << 6 | (text[i++] & 0x3F);
        characters += character;
    }
    return characters;
}

void Append(std::string& text, char32_t character)
{
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (character < 0x80) return add(character);
    if (character < 0x800) add(0xC0 | character >> 6);
    else if (character < 0x10000)
    {
        add(0xE0 | character >> 12);
        add(0x80 | (character >> 6 & 0x3F));
    }
    else
    {
        add(0xF0 | character >> 18);
        add(0x80 | (character >> 12 & 0x3F));
        add(0x80 | (character >> 6 & 0x3F));
    }
    add(0x80 | (character & 0x3F));
}

bool IsLetterOrDigit(char32_t character) { return character <= LastBasicLetter && iswalnum_l(character, Unicode()); }

}

int Length(std::string_view text)
{
    int units = 0;
    for (const unsigned char byte : text) units += byte >= 0xF0 ? 2 : (byte & 0xC0) != 0x80 ? 1 : 0;
    return units;
}

std::string LowerCase(std::string_view text)
{
    std::string lower;
    for (const char32_t character : Decode(text)) Append(lower, towlower_l(character, Unicode()));
    return lower;
}

std::string Trim(std::string_view text)
{
    const std::u32string characters = Decode(text);
    size_t first = 0, last = characters.size();
    while (first < last && iswspace_l(characters[first], Unicode())) ++first;
    while (last > first && iswspace_l(characters[last - 1], Unicode())) --last;

    std::string trimmed;
    for (size_t i = first; i < last; ++i) Append(trimmed, characters[i]);
    return trimmed;
}

std::string OneLine(std::string_view text)
{
    const auto isPartOfLine = [](char32_t character) {
        const bool breaksOrTurns =
            (character >= 0x2028 && character <= 0x202E) || (character >= 0x2066 && character <= 0x2069);
        return !breaksOrTurns && !iswcntrl_l(character, Unicode());
    };
    std::string line;
    for (const char32_t character : Decode(text)) Append(line, isPartOfLine(character) ? character : U' ');
    return line;
}

std::string UserNameFault(std::string_view name)
{
    bool isValid = Length(name) >= 3 && Length(name) <= 24;
    for (const char32_t character : Decode(name)) isValid = isValid && (character == '_' || IsLetterOrDigit(character));
    return isValid ? "" : "A user name has 3 to 24 letters, digits or underscores.";
}

std::string DisplayNameFault(std::string_view name)
{
    const bool isValid = Length(name) >= 2 && Length(name) <= 24 && !Trim(name).empty();
    return isValid ? "" : "A display name has 2 to 24 characters.";
}

std::string EmailFault(std::string_view email)
{
    const size_t at = email.find('@'), stop = email.rfind('.');
    const bool isValid = Length(email) >= 5 && Length(email) <= 320 && at != email.npos && at > 0 &&
                         stop != email.npos && stop >= at + 2 && stop + 1 < email.size();
    return isValid ? "" : "Enter a valid e-mail address.";
}

std::string PasswordFault(std::string_view password)
{
    bool hasUpper = false, hasLower = false, hasDigit = false;
    for (const char32_t character : Decode(password))
    {
        hasUpper = hasUpper || iswupper_l(character, Unicode());
        hasLower = hasLower || iswlower_l(character, Unicode());
        hasDigit = hasDigit || iswdigit_l(character, Unicode());
    }
    const bool isValid = Length(password) >= 12 && hasUpper && hasLower && hasDigit;
    return isValid ? ""
                   : "A password has 12 or more characters with an upper-case letter, a lower-case letter and a digit.";
}

std::string DecodeUrl(std::string_view text, bool plusIsBlank)
{
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i)
    {
        int byte = 0;
        const char* const digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2)
        {
            decoded += static_cast<char>(byte);
            i += 2;
        }
        else decoded += text[i] == '+' && plusIsBlank ? ' ' : text[i];
    }
    return decoded;
}

std::map<std::string, std::string> DecodeForm(std::string_view text)
{
    std::map<std::string, std::string> fields;
    while (!text.empty())
    {
        const std::string_view pair = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(text.size(), pair.size() + 1));
        const size_t equals = std::min(pair.find('='), pair.size());
        const std::string_view value = pair.substr(std::min(equals + 1, pair.size()));
        fields[DecodeUrl(pair.substr(0, equals), true)] = DecodeUrl(value, true);
    }
    return fields;
}

std::string EscapeHtml(std::string_view text)
{
    std::string escaped;
    for (const char character : text)
    {
        switch (character)
        {
        case '&': escaped += "&amp;"; break;
        case '<': escaped += "&lt;"; break;
        case '>': escaped += "&gt;"; break;
        case '"': escaped += "&quot;"; break;
        case '\'': escaped += "&#39;"; break;
        default: escaped += character;
        }
    }
    return escaped;
}

}
