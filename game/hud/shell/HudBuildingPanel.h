#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>

// The card of the selected building: what it is, how it does, and what can be done with it. Removing takes two taps.
namespace Vantreth
{
class PlacedBuilding;

class HudBuildingPanel final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    static constexpr double DemolitionConfirmationSeconds = 5;

    void Build(Element& root) override;
    void Refresh() override;

    // The lines below its name.
    std::string Details(const PlacedBuilding& building) const;

private:
    // The wide button: what it says, and whether it can be pressed.
    struct Action
    {
        std::string Caption;
        bool IsPossible = false;
        // What to do next. A site that works needs nothing.
        bool IsGolden = true;
    };
    Action ActionOf(const PlacedBuilding& building) const;
    bool HasPendingDemolition(const PlacedBuilding* building);
    void RefreshDemolition(const PlacedBuilding& building);

    void HandleMove();
    void HandleDemolish();
    void HandleAction();

    Element* panel = nullptr;
    Label* name = nullptr;
    Label* details = nullptr;
    StableButton* move = nullptr;
    StableButton* demolish = nullptr;
    StableButton* action = nullptr;

    // On the unscaled clock.
    Handle<PlacedBuilding> pendingDemolition;
    double pendingDemolitionExpiresAt = 0;
};
}
