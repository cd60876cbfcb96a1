#pragma once

#include "game/hud/shell/HudPage.h"

#include <array>

// The decision that waits for the player: its story and two ways on, each with what it brings. It may wait as long as
// it likes.
namespace Vantreth
{
class HudEventPage final : public HudPage
{
public:
    explicit HudEventPage(VantrethHud& hud) : HudPage(hud, HudOverlay::ColonyEvent) {}

    void Build(Element& root) override;
    // Without a decision this leads to the gate.
    void Open() override;
    void Refresh() override;

    // The player has seen the decision that waits, and left it for later.
    bool IsPostponed() const;
    // It has its turn again.
    void Recall() { postponedAfter = -1; }

private:
    void OnClosed() override;
    void Choose(int choice);

    struct Choice
    {
        Label* Name;
        Label* Description;
        Label* Outcome;
        StableButton* Action;
    };
    Label* title = nullptr;
    Label* source = nullptr;
    Label* story = nullptr;
    Label* record = nullptr;
    std::array<Choice, 2> choices{};
    // How many were decided before the postponed one.
    int postponedAfter = -1;
};
}
