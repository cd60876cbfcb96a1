/*
 * Lets an address through to the browser, or to the opener set in its place, only after
 * IsWebAddress has accepted it.
 */
#include "engine/data/WebPage.h"

#include "engine/text/Text.h"

#include <SDL.h>
#include <algorithm>
#include <string_view>

namespace Engine
{
namespace
{
std::function<bool(const std::string&)> replacement;

// The characters that an address may consist of; all others have to be escaped in it.
bool BelongsInAddress(char character)
{
    // Bytes from 0x80 on fail one of the two bounds, whether char is signed or not.
    return character > ' ' && character < 0x7F && std::string_view("\"<>\\^`{|}").find(character) == std::string::npos;
}

bool HasHostAfter(std::string_view scheme, const std::string& address)
{
    return address.size() > scheme.size() && EqualIgnoringCase(address.substr(0, scheme.size()), scheme) &&
           IsLetterOrDigit(static_cast<unsigned char>(address[scheme.size()]));
}
}

bool IsWebAddress(const std::string& address, bool allowPlainHttp)
{
    const bool isAllowed = HasHostAfter("https://", address) || (allowPlainHttp && HasHostAfter("http://", address));
    return isAllowed && std::all_of(address.begin(), address.end(), BelongsInAddress);
}

bool OpenWebPage(const std::string& address, bool allowPlainHttp)
{
    if (!IsWebAddress(address, allowPlainHttp)) return false;
    // SDL_OpenURL returns 0 on success.
    return replacement ? replacement(address) : SDL_OpenURL(address.c_str()) == 0;
}

void SetWebPageOpener(std::function<bool(const std::string&)> opener) { replacement = std::move(opener); }
}
