#pragma once

#include <string>

// What the interface says about a resident wherever it shows one.
namespace Vantreth
{
namespace HudResidentTexts
{
// "Ready" for whoever has nothing to do.
std::string ActivityCaption(const std::string& activity);
}
}
