#pragma once

#include "game/hud/shell/HudPage.h"

#include <array>

// From here a scout leaves for one of three routes beyond the map, and here the player takes the report.
namespace Vantreth
{
class ExpeditionSystem;
class SettlerAgent;

class HudExpeditionPage final : public HudPage
{
public:
    explicit HudExpeditionPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Expedition) {}

    void Build(Element& root) override;
    // A selected resident who is at home becomes the scout.
    void Open() override;
    // Before it opens: the page that leads here ends the selection.
    void Propose(const SettlerAgent* scout);
    void Refresh() override;
    void Reshape() override;

private:
    struct Route
    {
        Label* Status;
        StableButton* Action;
    };
    void BuildRoute(Element& row, int index);

    // Who is away, else who would go; none in an empty colony.
    SettlerAgent* Scout();
    void ChooseNextScout();
    void RefreshScout(const ExpeditionSystem& expeditions, const SettlerAgent* scout);
    void RefreshRoute(const ExpeditionSystem& expeditions, const SettlerAgent* scout, int index);
    void Send(int route);
    void CollectReport();

    Element* controls = nullptr;
    Label* status = nullptr;
    StableButton* scoutButton = nullptr;
    StableButton* reportButton = nullptr;
    std::array<Route, 3> routes{};
    // Among all residents.
    int scoutIndex = 0;
};
}
