#pragma once

#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"

#include <cstdint>
#include <string_view>

// The bar along the foot of the screen and the single buttons in its corners: the fixed places from which the player
// starts everything. So far it holds the speed of time, the season line and the way to the account.
namespace Vantreth
{
struct HudBottomBar
{
    explicit HudBottomBar(VantrethHud& hud) : hud(hud) {}

    void CreateBottomBar(Element& root);
    void CreateNetworkButton(Element& root);

    // Season, time of day and weather; every frame.
    void RefreshHelpLine();
    // Account button, trail watch and ambient line, as far as they are built.
    void PlaceCornerButtons(float resourceBarWidth);

    Element* bottomToolbar = nullptr;
    StableButton* buildMenuButton = nullptr;
    StableButton* timeSpeedButton = nullptr;
    Label* helpLabel = nullptr;
    StableButton* networkButton = nullptr;
    // None until their parts are built.
    StableButton* visitorWatchButton = nullptr;
    Element* questPanel = nullptr;

private:
    VantrethHud& hud;
    // What the season line was composed from.
    std::int64_t shownSecond = -1;
    std::string_view shownPeriod;
    std::string_view shownSky;
};
}
