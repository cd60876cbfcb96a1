#pragma once

#include "game/Engine.h"

#include <functional>

namespace Engine
{
class Element;
}

namespace Vantreth
{
class VantrethHud;

// A part of the interface in play: something that always stands on the screen, or, as a HudPage, a card that opens
// above everything else. It has a pair of files of its own and one row in HudOrder.cpp, from which the HUD makes it.
//
// Through the HUD a part finds game, selection, toast and the other parts. It writes to nobody's elements but its own,
// keeps no list of what the colony has, and gives the player's orders to the system that owns the rule.
class HudPanel
{
public:
    explicit HudPanel(VantrethHud& hud) : hud(hud) {}
    virtual ~HudPanel() = default;
    HudPanel(const HudPanel&) = delete;
    HudPanel& operator=(const HudPanel&) = delete;

    // Once, below the elements of all later rows. The other parts exist by then, but may not have been built.
    virtual void Build(Element& /*root*/) {}

    // Every frame; a page only while it is open, and as it opens. Writes only what has changed, with the setters of
    // HudWidgets.
    virtual void Refresh() {}

    // For the HUD: what it calls every frame.
    virtual void Update() { Refresh(); }

protected:
    // For the handler of a tap that opens, closes or begins something, or gives its own place another meaning: whoever
    // taps twice means it once. What counts or steps on, like the speed of time, takes each tap and goes without.
    std::function<void()> Once(std::function<void()> handler);

    VantrethHud& hud;
};
}
