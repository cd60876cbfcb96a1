#pragma once

#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"

#include <array>
#include <string_view>

// Every panel that is not always on the screen: a dimmed layer over the whole interface with one card on it. Here stand
// the frame that all of them share and the common steps to open and to close. While one is open the world takes no
// taps; a tap on the dimmed area closes nothing.
namespace Vantreth
{
// In the order in which they are built, so that a later one lies above an earlier one; only the stockpile's is built
// before all others.
enum class HudOverlay
{
    BuildingMenu,
    Store,
    Requests,
    Beacon,
    Trade,
    GuildAid,
    Visitor,
    Frontier,
    Research,
    Production,
    Agriculture,
    Family,
    Welfare,
    Services,
    ColonyEvent,
    Expedition,
    ResidentRoster,
    Housing,
    ResidentPlanner,
    ResidentProfile,
    NameEditor,
    Chronicle,
    ReturnReport,
    Settings,
    Online,
    Alerts,
    Stockpile,
    Count
};

struct HudOverlays
{
    explicit HudOverlays(VantrethHud& hud) : hud(hud) {}

    // Below all overlays: darkens what lies beside the notch while one of them is open.
    void CreateMarginShade(Element& root);
    void FitMarginShade(const HudLayout::Insets& insets);
    // The layer and its empty card, hidden. The builder of the panel fills the card.
    Element& CreateFrame(HudOverlay kind, Element& root);
    // At the card's upper right corner.
    StableButton& AddCloseButton(Element& card, std::string_view caption, float width, float right, float top,
                                 std::function<void()> close);
    // After all builders: nothing of a card's content draws outside of it.
    void ContainOverlayChildren();

    // False when the panel does not exist. The caller clears away first what it would hide, and fills it afterwards.
    bool Show(HudOverlay kind);
    void Close(HudOverlay kind);
    // For a button that ends the purpose of its panel. Only panels that need no steps of their own to close answer.
    void RefreshOverlayGeometry(HudOverlay kind);

    bool IsOpen(HudOverlay kind) const { return states[static_cast<std::size_t>(kind)].IsOpen; }
    bool IsAnyOpen() const;
    Element* Layer(HudOverlay kind) const { return states[static_cast<std::size_t>(kind)].Layer; }

private:
    struct State
    {
        Element* Layer = nullptr;
        bool IsOpen = false;
    };

    void RefreshMarginShade();

    VantrethHud& hud;
    Element* marginShade = nullptr;
    std::array<State, static_cast<std::size_t>(HudOverlay::Count)> states;
};
}
