#pragma once

#include "game/economy/ResourceKind.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"

#include <array>

// The strip at the top left: what the colony has in stock, and how full its stockpiles are. The storage readout is a
// control, too: a tap leads to the stockpile, to its plan, or to building one.
namespace Vantreth
{
struct HudResourceBar
{
    explicit HudResourceBar(VantrethHud& hud) : hud(hud) {}

    void CreateTopResources(Element& root);
    // Every frame.
    void RefreshCounters();
    void RefreshStorageCapacityReadout();

    Element* topResourceBar = nullptr;
    Label* woodLabel = nullptr;
    Label* stoneLabel = nullptr;
    Label* foodLabel = nullptr;
    Label* metalLabel = nullptr;
    Label* emberLabel = nullptr;
    Label* goldLabel = nullptr;
    Element* storageCapacityRoot = nullptr;

private:
    Label* CreateResourceLabel(float width);
    void CreateStorageCapacityReadout();
    void HandleStorageCapacityPressed();

    VantrethHud& hud;
    Label* storageCapacityLabel = nullptr;
    Element* storageCapacityFill = nullptr;

    // What the counters were composed from; they are composed anew only when one of these has changed.
    struct Shown
    {
        int Total = -1;
        int Gain = -1;
        bool operator==(const Shown&) const = default;
    };
    std::array<Shown, ResourceKindCount> shown;
    int shownStockpiles = -1;
    int shownStored = -1;
    int shownCapacity = -1;
};
}
