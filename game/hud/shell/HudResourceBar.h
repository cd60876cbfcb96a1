#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

namespace Vantreth
{
// The strip at the top left: what the colony has in stock, and how full its stockpiles are. The storage readout is a
// control, too: a tap leads to the stockpile, to its plan, or to building one.
class HudResourceBar final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

    // The page of discoveries keeps its caption.
    StableButton* ResearchButton() const { return research; }

private:
    Label* CreateResourceLabel(float width);
    Element& CreateStorageCapacityReadout();
    void RefreshCounters();
    void RefreshStorageCapacityReadout();
    void HandleStorageCapacityPressed();

    Element* topResourceBar = nullptr;
    Label* woodLabel = nullptr;
    Label* stoneLabel = nullptr;
    Label* foodLabel = nullptr;
    Label* metalLabel = nullptr;
    Label* emberLabel = nullptr;
    Label* goldLabel = nullptr;
    Label* storageCapacityLabel = nullptr;
    Element* storageCapacityFill = nullptr;
    StableButton* research = nullptr;

    // Total and recent gain, of each kind in the label.
    HudShown<int, int> shownWood;
    HudShown<int, int> shownStone;
    HudShown<int, int, int, int> shownFood;
    HudShown<int, int, int, int> shownMetal;
    HudShown<int, int> shownEmbers;
    HudShown<int, int> shownGold;
    // Stockpiles, what they hold, and what they could hold.
    HudShown<int, int, int> shownStorage;
};
}
