#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>
#include <vector>

namespace Engine
{
class ScrollView;
}

// All sleeping places with whoever has them. The selected resident moves into any of them; whoever sleeps there takes
// the other bed.
namespace Vantreth
{
struct ResidentHousingSlot;

class HudHomesPage final : public HudPage
{
public:
    explicit HudHomesPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Housing) {}

    void Build(Element& root) override;
    // For the selected resident; nothing happens without one.
    void Open() override;
    // For somebody who sleeps in the selected house, which stays selected.
    void OpenFor(SettlerAgent& resident);
    void Refresh() override;
    void Reshape() override;

protected:
    void OnClosed() override { lodger = nullptr; }

private:
    struct Card
    {
        std::string BuildingId;
        int SlotIndex;
        Element* Root;
        Label* Title;
        Label* Details;
        StableButton* Action;
    };
    void BuildCards();
    // Among a hundred nobody finds the selected house, the own bed in a Shelter, or a free one for whoever has none.
    void RevealPlace();
    bool HasCardsForAllPlaces() const;
    void RefreshCard(const Card& card, const ResidentHousingSlot& place);
    // Who gets the place that is tapped.
    SettlerAgent* Mover() const;
    void ChooseNext();
    void Act(const std::string& buildingId, int slotIndex);
    void ViewHome(const std::string& buildingId);

    // Of the house from which the page was opened.
    Handle<SettlerAgent> lodger;
    Label* summary = nullptr;
    Label* resident = nullptr;
    ScrollView* list = nullptr;
    // In the order of the sleeping places.
    std::vector<Card> cards;
};
}
