#pragma once

#include "game/hud/shell/VantrethHud.h"

// The two orders of the interface: in which its parts are built, which is also how they lie above each other, and in
// which they are refreshed every frame. A row without a function waits for its part; it is filled, never moved.
namespace Vantreth
{
struct HudOrder
{
    static void CreateInterface(VantrethHud& hud, Element& root);
    // From the panels on; the counters and the disclosure have run.
    static void RefreshPanels(VantrethHud& hud);
};
}
