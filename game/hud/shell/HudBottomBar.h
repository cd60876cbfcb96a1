#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <cstdint>
#include <string_view>

namespace Vantreth
{
// The bar along the foot of the screen and the single buttons in its corners: the fixed places from which the player
// starts everything. So far it holds the speed of time, the season line and the way to the account.
class HudBottomBar final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

private:
    // Season, time of day and weather.
    void RefreshHelpLine();

    Element* bottomToolbar = nullptr;
    Label* helpLabel = nullptr;
    StableButton* networkButton = nullptr;
    HudShown<std::int64_t, std::string_view, std::string_view> shownHelp;
};
}
