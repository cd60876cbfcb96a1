#pragma once

#include <functional>
#include <string>

namespace Engine
{
// What OpenWebPage would hand on.
bool IsWebAddress(const std::string& address, bool allowPlainHttp = false);

// Shows a page in the player's browser. Only absolute https addresses are opened, and plain http ones where the caller
// allows it; the address goes to the platform as one argument and never through a shell. False when it was refused or
// the platform could not open it.
bool OpenWebPage(const std::string& address, bool allowPlainHttp = false);

// For tests and runs without a screen: takes the place of the browser. None gives it back.
void SetWebPageOpener(std::function<bool(const std::string& address)> opener);
}
