#pragma once

#include <string>
#include <string_view>

// Outside text is checked here before anything relies on its encoding.
namespace Engine
{
bool IsValidUtf8(std::string_view text);

// The same text with U+FFFD in place of each byte that belongs to no character.
std::string MendUtf8(std::string_view text);

// A lone half of a surrogate pair, or anything beyond the last character, becomes U+FFFD.
void AppendUtf8(std::string& text, char32_t character);
}
