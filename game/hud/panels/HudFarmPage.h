#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>

// What the farm plots are doing, which crop follows, and whether it is planted again by itself.
namespace Vantreth
{
class AgricultureSystem;

class HudFarmPage final : public HudPage
{
public:
    explicit HudFarmPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Agriculture) {}

    void Build(Element& root) override;
    // Only while there is a finished plot.
    void Open() override;
    void Refresh() override;

private:
    void RefreshCrops(const AgricultureSystem& farms);
    // Gives the order, shows the answer and what has changed.
    template <class Order>
    void Give(Order order);

    Label* summary = nullptr;
    Label* cycle = nullptr;
    StableButton* replant = nullptr;
    // In the order of the crops.
    std::array<StableButton*, 3> crops{};
};
}
