#include "game/hud/shell/HudPanel.h"

#include "game/hud/shell/VantrethHud.h"

#include <utility>

namespace Vantreth
{
std::function<void()> HudPanel::Once(std::function<void()> handler)
{
    return [this, handler = std::move(handler)] {
        handler();
        hud.GuardTappedSpot();
    };
}
}
