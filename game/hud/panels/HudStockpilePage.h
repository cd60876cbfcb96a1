#pragma once

#include "engine/core/Handle.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>

// The page of one finished stockpile: what lies in it, its level, how early it is filled, and which goods it takes. It
// stays with the stockpile for which it was opened, whatever is selected meanwhile, and ends a close-up with itself.
namespace Vantreth
{
class PlacedBuilding;
struct BuildingSaveData;

class HudStockpilePage final : public HudPage
{
public:
    explicit HudStockpilePage(VantrethHud& hud) : HudPage(hud, HudOverlay::Stockpile) {}

    void Build(Element& root) override;
    // For the selected building; nothing happens unless it is a finished stockpile.
    void Open() override;
    void Refresh() override;

private:
    void OnClosed() override;
    void RefreshUpgrade(const BuildingSaveData& record);
    void Upgrade();
    // Changes the record as the button says, and shows it at once.
    template <class Act>
    void Change(Act act);

    Label* summary = nullptr;
    Label* stored = nullptr;
    Label* deliveries = nullptr;
    StableButton* upgrade = nullptr;
    StableButton* priority = nullptr;
    // One for each kind of goods that can be stored.
    std::array<StableButton*, 6> filters{};

    Handle<PlacedBuilding> managed;
};
}
