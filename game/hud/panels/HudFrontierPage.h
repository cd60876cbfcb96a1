#pragma once

#include "game/hud/shell/HudPage.h"

// How the colony stands against the predators beyond its border, with three answers: call everybody to arms, mend all
// defenses, or build more of them.
namespace Vantreth
{
class FrontierThreatSystem;

class HudFrontierPage final : public HudPage
{
public:
    explicit HudFrontierPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Frontier) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;

private:
    void BuildActions(Element& block);
    void RefreshRally(const FrontierThreatSystem& threats);
    void RefreshRepair();
    void Rally();
    void RepairAll();
    void BuildDefenses();

    Label* status = nullptr;
    Label* details = nullptr;
    Label* metrics = nullptr;
    Element* pressure = nullptr;
    StableButton* rallyButton = nullptr;
    StableButton* repairButton = nullptr;
};
}
