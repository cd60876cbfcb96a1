#include "game/hud/panels/HudHomesPage.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color TakenColor = Hex("6E8E83");
constexpr Color FreeColor = Hex("8A806C");
}

// ---- Building

void HudHomesPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 22, 26, 18});
    card.Add(CreateLabel("HOMES & SLEEPING PLACES", 27, VantrethPalette::Cream, true));
    summary = &card.Add(CreateLabel("Assign each resident a real place to sleep.", 14, HudColors::MutedText, false));
    summary->SetHeight(22);
    resident = &card.Add(CreateLabel("Selected resident", 14, VantrethPalette::Gold, true));
    resident->SetHeight(26).SetMargin(Side::Top, 2);

    AddCloseButton(card, "CLOSE", 120, 26, 20);
    StableButton& next = card.Add(CreateButton("NEXT RESIDENT", 155, 44));
    next.SetAbsolute().SetRight(156).SetTop(20);
    next.Clicked.Subscribe(hud, [this] { ChooseNext(); });

    list = &card.Add<ScrollView>();
    list->SetHeight(420).SetMargin(Side::Top, 5).SetShrink(0).SetClips();
    list->Content().SetRow().SetWrap();

    Label& footnote = card.Add(
        CreateLabel("Shelters provide two beds. Bedrolls provide one bed only under a roof. Moving a Shelter keeps "
                    "assignments; whoever loses a bed gets the next free place.",
                    14, HudColors::MutedText, false));
    footnote.SetShrinksToFit();
    footnote.SetAbsolute().SetLeft(26).SetRight(26).SetBottom(11);
}

void HudHomesPage::Reshape()
{
    // Below the buttons, and above the lines at the foot.
    summary->SetMargin(Side::Top, IsNarrow() ? 14 : 4);
    list->SetHeight(IsNarrow() ? 870 : 420).SetMargin(Side::Bottom, IsNarrow() ? 38 : 0);
}

void HudHomesPage::BuildCards()
{
    list->Content().Clear();
    cards.clear();
    const auto& places = hud.Game()->Housing->Slots();
    if (places.empty())
    {
        Label& empty = list->Content().Add(CreateLabel("NO SLEEPING PLACES\n\nBuild a Shelter for two protected beds, "
                                                       "or place a Bedroll under a roof.",
                                                       18, VantrethPalette::Cream, true));
        empty.SetSize(960, 170).SetMargin(Side::Top, 55).SetTextAlignment(TextAlignment::MiddleCenter);
        StackUpright(list->Content());
        return;
    }

    cards.reserve(places.size());
    for (const ResidentHousingSlot& place : places)
    {
        Element& root = ApplyCardStyle(list->Content().Add<Element>());
        root.SetSize(475, 118).SetPaddings({16, 12, 16, 0}).SetShrink(0);
        root.SetMargin(Side::Right, cards.size() % 2 == 0 ? 16 : 0).SetMargin(Side::Bottom, 12);
        root.SetBorder(Side::Left, 6);

        Label& title = root.Add(CreateLabel("", 16, VantrethPalette::Cream, true));
        title.SetWidth(280);
        Label& details = root.Add(CreateLabel("", 14, HudColors::MutedText, false));
        details.SetShrinksToFit();
        details.SetSize(280, 60).SetMargin(Side::Top, 5);
        StableButton& action = root.Add(CreateButton("ASSIGN", 155, 62));
        action.SetAbsolute().SetRight(12).SetTop(32);

        const Card& card =
            cards.emplace_back(place.Building->BuildingId, place.SlotIndex, &root, &title, &details, &action);
        action.Clicked.Subscribe(hud, [this, id = card.BuildingId, slot = card.SlotIndex] { Act(id, slot); });
    }
    StackUpright(list->Content());
}

// ---- Showing

void HudHomesPage::Open()
{
    ResidentHousingSystem* housing = hud.Game()->Housing;
    if (!housing || !Mover()) return;
    for (const HudOverlay before : {HudOverlay::ResidentRoster, HudOverlay::ResidentProfile})
        hud.Find<HudPageStack>()->Find(before)->Hide();
    housing->ReconcileAssignments(true);
    BuildCards();
    Show(HudClears::Placement);
    RevealPlace();
}

void HudHomesPage::RevealPlace()
{
    const auto rank = [house = hud.SelectedBuilding(), mover = Mover()](const ResidentHousingSlot& place) {
        if (house) return place.Building == house->Data ? 1 : 0;
        if (place.Occupant == mover) return place.IsShelter ? 3 : 1;
        return place.IsShelter && !place.Occupant ? 2 : 0;
    };
    const auto& places = hud.Game()->Housing->Slots();
    const auto sought = std::ranges::max_element(places, {}, rank);
    // Where the new cards lie is known only then.
    UiDocument::LayOutAll();
    for (auto place = sought; place != places.end() && place->Building == sought->Building; ++place)
        list->Reveal(*cards[static_cast<std::size_t>(place - places.begin())].Root);
}

void HudHomesPage::OpenFor(SettlerAgent& resident)
{
    lodger = &resident;
    Open();
}

bool HudHomesPage::HasCardsForAllPlaces() const
{
    return std::ranges::equal(cards, hud.Game()->Housing->Slots(), [](const Card& card, const auto& place) {
        return card.SlotIndex == place.SlotIndex && card.BuildingId == place.Building->BuildingId;
    });
}

void HudHomesPage::Refresh()
{
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    if (!housing || !hud.IsTimeForTexts()) return;
    if (!HasCardsForAllPlaces())
    {
        // A tap that has begun keeps its card; whatever has become of the place, the housing answers.
        if (VantrethHud::IsFingerDown()) return;
        BuildCards();
    }

    SetTextIfChanged(summary, Fill("{0}  -  {1} total bed{1:|s}  -  {2} resident{2:|s} still need{2:s|} a home",
                                   housing->Summary(), housing->Capacity(), housing->UnhousedCount()));
    const SettlerAgent* mover = Mover();
    SetTextIfChanged(resident,
                     mover ? Fill("ASSIGNING {0}  -  {1}", ToUpper(mover->DisplayName()), housing->HomeSummary(*mover))
                           : "Select a resident before assigning a sleeping place.");
    for (std::size_t i = 0; i < cards.size(); ++i) RefreshCard(cards[i], housing->Slots()[i]);
}

void HudHomesPage::RefreshCard(const Card& card, const ResidentHousingSlot& place)
{
    const SettlerAgent* mover = Mover();
    const SettlerAgent* occupant = place.Occupant;
    const bool isOwn = occupant && occupant == mover;
    SetTextIfChanged(card.Title, hud.Game()->Housing->SlotLabel(place));
    SetTextIfChanged(card.Details, Fill("At {0}, {1}\n{2}\nResident: {3}", place.Building->X, place.Building->Z,
                                        place.IsShelter ? "Weather-protected shelter" : "Roof-protected bedroll",
                                        occupant ? occupant->DisplayName() : "Open"));

    if (isOwn) SetTextIfChanged(card.Action, "VIEW HOME");
    else if (occupant) SetTextIfChanged(card.Action, "SWAP WITH\n" + ToUpper(occupant->DisplayName()));
    else if (mover) SetTextIfChanged(card.Action, "ASSIGN\n" + ToUpper(mover->DisplayName()));
    else SetTextIfChanged(card.Action, "SELECT RESIDENT");
    SetEnabledIfChanged(card.Action, mover != nullptr);
    SetButtonColors(card.Action, isOwn ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isOwn ? VantrethPalette::Ink : VantrethPalette::Cream);
    card.Root->SetBorderColor(Side::Left, isOwn ? VantrethPalette::Gold : occupant ? TakenColor : FreeColor);
}

// ---- What the player does with a place

SettlerAgent* HudHomesPage::Mover() const { return lodger ? lodger.Get() : hud.SelectedSettler(); }

void HudHomesPage::ChooseNext()
{
    if (lodger) lodger = hud.ResidentAfter(lodger);
    // Without the prompt for orders, which nobody can give here.
    else hud.CycleResidentSelection(false);
    Refresh();
}

void HudHomesPage::Act(const std::string& buildingId, int slotIndex)
{
    ResidentHousingSystem* housing = hud.Game()->Housing;
    SettlerAgent* mover = Mover();
    if (!housing || !mover) return;
    if (housing->FindOccupant(buildingId, slotIndex) == mover) return ViewHome(buildingId);

    std::string message;
    housing->TryAssign(mover, buildingId, slotIndex, message);
    hud.ShowToast(message);
    // The button now leads to the new home, which a second quick tap doesn't mean.
    hud.GuardTappedSpot();
    hud.AskForTexts();
    Refresh();
}

void HudHomesPage::ViewHome(const std::string& buildingId)
{
    VantrethGame& game = *hud.Game();
    PlacedBuilding* home = game.Buildings ? game.Buildings->FindPlacedBuilding(buildingId) : nullptr;
    if (!home) return hud.ShowToast("That sleeping place is no longer available.");
    const std::string name = Mover()->DisplayName();
    Close();
    hud.SelectBuilding(home);
    game.Inspection->FocusCameraOn(&home->Object(), BuildingSystem::DisplayName(home->Kind()));
    hud.ShowToast(name + "'s home is selected.");
}
}
