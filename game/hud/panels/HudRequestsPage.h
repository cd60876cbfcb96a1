#pragma once

#include "game/hud/shell/HudPage.h"

#include <array>

// The board with the three wishes of the day: how far each has come, and its reward to collect. It also writes on the
// button that leads here how many are left.
namespace Vantreth
{
class HudRequestsPage final : public HudPage
{
public:
    explicit HudRequestsPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Requests) {}

    void Build(Element& root) override;
    void Open() override;
    void Watch() override;
    void Refresh() override;

private:
    struct Card
    {
        Label* Title;
        Label* Description;
        Label* Progress;
        Element* Bar;
        Label* Reward;
        StableButton* Action;
    };
    void BuildCard(Element& row, int index);
    void RefreshCard(int index);
    void Claim(int index);

    Label* rotation = nullptr;
    // By their place on the board, whatever is asked there today.
    std::array<Card, 3> cards{};
    HudShown<int, int> shownCounts;
};
}
