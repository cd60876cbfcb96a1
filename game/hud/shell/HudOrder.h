#pragma once

#include <memory>
#include <span>

// All parts of the interface in one table. The order is that in which they are made, built and refreshed, and so also
// how those that always stand on the screen lie above each other.
namespace Vantreth
{
class HudPanel;
class VantrethHud;

struct HudOrder
{
    using Maker = std::unique_ptr<HudPanel> (*)(VantrethHud&);
    static std::span<const Maker> Makers();
};
}
