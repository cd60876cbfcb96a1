#pragma once

#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Vantreth
{
// The bar along the foot of the screen and the single buttons in its corners: the fixed places from which the player
// starts everything.
class HudBottomBar final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

    // Told in each frame: why the last save failed, empty when it has not. The account button shows it, and a tap on it
    // warns again.
    void ShowSaveFailure(std::string_view reason) { saveFailure = reason; }
    void WarnOfFailingSave();

private:
    StableButton* AddCornerButton(Element& root, const char* name, const char* caption, float width, float right,
                                  HudOverlay page);
    void HandleTerritoryPressed();
    // Of all that are shown, with the bar's edges.
    float WidthOfButtons() const;
    // What the next land costs, or what comes from beyond it.
    void RefreshTerritoryButton();
    // Season, time of day and weather.
    void RefreshHelpLine();

    Element* bottomToolbar = nullptr;
    Label* helpLabel = nullptr;
    StableButton* expansionButton = nullptr;
    StableButton* storeButton = nullptr;
    StableButton* settingsButton = nullptr;
    StableButton* networkButton = nullptr;
    std::string saveFailure;
    // Its price, the predators inside, and when others come.
    HudShown<int, int, int, std::string> shownTerritory;
    HudShown<std::int64_t, std::string_view, std::string_view> shownHelp;
};
}
