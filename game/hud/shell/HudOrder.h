#pragma once

#include "game/hud/shell/VantrethHud.h"

#include <optional>
#include <span>

// The two orders of the interface: in which its parts are built, which is also how they lie above each other, and in
// which they are refreshed every frame. A row without a function waits for its part; it is filled, never moved.
namespace Vantreth
{
enum class HudOverlay;

struct HudOrder
{
    struct Refresher
    {
        const char* Part;
        void (*Refresh)(VantrethHud&) = nullptr;
        // Opening this panel refreshes it, so that the row need not run while it is closed.
        std::optional<HudOverlay> OnlyWhileOpen = {};
    };

    static void CreateInterface(VantrethHud& hud, Element& root);
    static std::span<const Refresher> Refreshers();
    // Every frame.
    static void Refresh(VantrethHud& hud);
};
}
