#pragma once

#include "game/hud/shell/HudPage.h"

#include <array>

// The counter of the merchant who camps beside the colony: who it is, and three offers, each good for one trade.
namespace Vantreth
{
class TradeCaravanSystem;

class HudTradePage final : public HudPage
{
public:
    explicit HudTradePage(VantrethHud& hud) : HudPage(hud, HudOverlay::Trade) {}

    void Build(Element& root) override;
    // Refuses as long as no merchant comes.
    void Open() override;
    void Refresh() override;
    void Reshape() override;

private:
    struct Card
    {
        Label* Name;
        Label* Story;
        Label* Exchange;
        StableButton* Action;
    };
    void BuildCard(Element& row, int index);
    void RefreshCard(const TradeCaravanSystem& caravan, int index);
    void Trade(int index);

    Label* summary = nullptr;
    Element* row = nullptr;
    // In the order of the offers.
    std::array<Card, 3> cards{};
    // The caravan whose offers they show, and since when it has replaced another one below the player's eyes.
    int shownCycle = 0;
    double replacedAt = 0;
};
}
