#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <vector>

// All discoveries, and what each of them still needs. Starting one closes the page, since now a resident is at work.
// The button that leads here tells from afar how it stands.
namespace Vantreth
{
class ResearchSystem;

class HudResearchPage final : public HudPage
{
public:
    explicit HudResearchPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Research) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;
    void Reshape() override;
    void Watch() override;

private:
    struct Card
    {
        Label* Status;
        StableButton* Start;
    };
    void AddCard(Element& list, int index);
    void RefreshCard(const ResearchSystem& research, int index);
    void Start(int index);

    Label* summary = nullptr;
    Element* frame = nullptr;
    // In the order of the discoveries.
    std::vector<Card> cards;
    // The active project or -1, its percent, the insight, and whether a discovery can be started right now.
    HudShown<int, int, int, bool> shownButton;
};
}
