#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>

// The alert center: up to eight cards with what the colony needs now, the most urgent first. The button of each leads
// to the remedy and closes the page.
namespace Vantreth
{
class HudAlertPage final : public HudPage
{
public:
    explicit HudAlertPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Alerts) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;
    void Reshape() override;

    // Leads to the remedy of an alert, by its place in the list.
    void Act(std::size_t number);

private:
    struct Card
    {
        Element* Root;
        Label* Severity;
        Label* Title;
        Label* Detail;
        StableButton* Action;
    };
    Card CreateCard(Element& column, std::size_t number);

    Label* summary = nullptr;
    std::array<Card, 8> cards{};
};
}
