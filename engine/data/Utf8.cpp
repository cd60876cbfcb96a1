/*
 * Checks, mends and writes UTF-8, with U+FFFD standing in for what cannot be a character.
 */
#include "engine/data/Utf8.h"

#include <algorithm>
#include <simdjson.h>

namespace Engine
{
bool IsValidUtf8(std::string_view text) { return simdjson::validate_utf8(text); }

std::string MendUtf8(std::string_view text)
{
    std::string mended;
    mended.reserve(text.size());
    while (!text.empty())
    {
        // Looks for the shortest valid start, which is exactly one character. If none of up to 4
        // bytes is valid, one byte is replaced: E2 82 41 gives U+FFFD twice, then A.
        std::size_t length = 1;
        while (length <= std::min<std::size_t>(4, text.size()) && !IsValidUtf8(text.substr(0, length))) ++length;
        if (length <= std::min<std::size_t>(4, text.size())) mended += text.substr(0, length);
        else
        {
            AppendUtf8(mended, 0xFFFD);
            length = 1;
        }
        text.remove_prefix(length);
    }
    return mended;
}

void AppendUtf8(std::string& text, char32_t character)
{
    if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = 0xFFFD;

    // Each tail byte carries six bits: U+20AC becomes E2, then 82 from tail(6) and AC from
    // tail(0).
    const auto tail = [&](int shift) { text += static_cast<char>(0x80 | ((character >> shift) & 0x3F)); };
    if (character < 0x80) text += static_cast<char>(character);
    else if (character < 0x800)
    {
        text += static_cast<char>(0xC0 | (character >> 6));
        tail(0);
    }
    else if (character < 0x10000)
    {
        text += static_cast<char>(0xE0 | (character >> 12));
        tail(6);
        tail(0);
    }
    else
    {
        text += static_cast<char>(0xF0 | (character >> 18));
        tail(12);
        tail(6);
        tail(0);
    }
}
}
