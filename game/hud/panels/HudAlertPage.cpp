#include "game/hud/panels/HudAlertPage.h"

#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/shell/HudAlarm.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyAlertSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
struct Tag
{
    const char* Word;
    Color Accent;
};

constexpr Color CriticalColor = Hex("D96058");

// For everybody who has none.
bool HasEnoughPlannedBeds(const VantrethGame& game)
{
    const auto shelters = std::ranges::count_if(game.Buildings->PlacedBuildings(), [](const PlacedBuilding* building) {
        return building && building->Kind() == BuildingKind::Shelter && building->IsBlueprint();
    });
    return shelters * ResidentHousingSystem::CapacityFor(BuildingKind::Shelter) >=
           game.Residents->UnhousedResidentCount();
}

// By severity.
constexpr Tag Tags[] = {{"NOTICE", Hex("77B3A0")}, {"WARNING", VantrethPalette::Gold}, {"CRITICAL", CriticalColor}};
}

void HudAlertPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 22, 25, 20});
    card.Add(CreateLabel("COLONY ALERT CENTER", 26, VantrethPalette::Cream, true));
    summary = &card.Add(CreateLabel("No urgent colony problems", 14, HudColors::MutedText, false));
    summary->SetMargin(Side::Top, 4).SetHeight(42);
    AddCloseButton(card, "CLOSE", 120, 25, 20);

    Element& columns = card.Add<Element>();
    columns.SetRow().SetHeight(458).SetMargin(Side::Top, 8).SetShrink(0);
    for (std::size_t number = 0; number < cards.size();)
    {
        Element& column = columns.Add<Element>();
        column.SetWidth(500).SetMargin(Side::Right, number == 0 ? 20 : 0);
        for (int row = 0; row < 4; ++row, ++number) cards[number] = CreateCard(column, number);
    }
    StackUpright(columns);

    Label& footnote = card.Add(CreateLabel("Alerts are derived from live colony state and clear themselves when the "
                                           "problem is resolved. Open Options to control critical auto-pause.",
                                           14, HudColors::MutedText, false));
    footnote.SetMargin(Side::Top, 7);
}

// Both columns are one list on a narrow page.
void HudAlertPage::Reshape() { cards.front().Root->Parent()->SetMargin(Side::Bottom, 0); }

HudAlertPage::Card HudAlertPage::CreateCard(Element& column, std::size_t number)
{
    Element& root = ApplyCardStyle(column.Add<Element>());
    root.SetHeight(107).SetMargin(Side::Bottom, 7).SetPaddings({11, 9, 12, 0}).SetShrink(0);
    root.SetBorder(Side::Left, 7).SetDisplayed(false);

    Label& severity = root.Add(CreateLabel("WARNING", 14, VantrethPalette::Gold, true));
    severity.SetWidth(320);
    Label& title = root.Add(CreateLabel("Colony alert", 16, VantrethPalette::Cream, true));
    title.SetShrinksToFit();
    title.SetSingleLine().SetSize(325, 20).SetMargin(Side::Top, 1);
    Label& detail = root.Add(CreateLabel("", 14, HudColors::MutedText, false));
    detail.SetShrinksToFit();
    detail.SetSize(325, 52).SetMargin(Side::Top, 2);

    StableButton& action = root.Add(CreateButton("VIEW", 132, 54));
    action.Caption().SetShrinksToFit();
    action.SetAbsolute().SetRight(11).SetTop(27);
    action.Clicked.Subscribe(hud, [this, number] { Act(number); });
    return {&root, &severity, &title, &detail, &action};
}

void HudAlertPage::Open()
{
    ColonyAlertSystem* alerts = hud.Game()->Alerts;
    if (!alerts) return;
    alerts->RefreshNow();
    Show(HudClears::Everything);
}

void HudAlertPage::Refresh()
{
    if (!hud.Game()->Alerts || !hud.IsTimeForTexts()) return;
    const auto& alerts = hud.Game()->Alerts->Alerts();
    SetTextIfChanged(summary,
                     alerts.empty() ? "The colony is stable. New problems will appear here with a direct response."
                     : alerts.size() == 1 ? hud.Game()->Alerts->Summary() + ". Showing the highest-priority problem."
                                          : Fill("{0}. Showing the {1} highest-priority problems.",
                                                 hud.Game()->Alerts->Summary(), std::min(alerts.size(), cards.size())));
    for (std::size_t i = 0; i < cards.size(); ++i)
    {
        const Card& card = cards[i];
        SetDisplay(card.Root, i < alerts.size());
        if (i >= alerts.size()) continue;

        const ColonyAlertEntry& alert = alerts[i];
        const Tag& tag = Tags[static_cast<int>(alert.Severity)];
        card.Root->SetBorderColor(Side::Left, tag.Accent);
        card.Severity->SetTextColor(tag.Accent);
        SetTextIfChanged(card.Severity, tag.Word);
        SetTextIfChanged(card.Title, alert.Title);
        SetTextIfChanged(card.Detail, alert.Detail);
        SetTextIfChanged(card.Action, alert.Action);
        const bool isCritical = alert.Severity == ColonyAlertSeverity::Critical;
        SetButtonColors(card.Action, isCritical ? CriticalColor : VantrethPalette::Gold, VantrethPalette::Ink);
    }
}

void HudAlertPage::Act(std::size_t number)
{
    VantrethGame& game = *hud.Game();
    if (!game.Alerts || number >= game.Alerts->Alerts().size()) return;
    // The list may be made anew by what follows.
    const ColonyAlertEntry alert = game.Alerts->Alerts()[number];
    Close();

    if (alert.Key == "faction_attack") return HudAlarm::RallyAgainstRaiders(hud);
    // One is enough.
    const auto placeOrShow = [&](BuildingKind kind) {
        if (!hud.TryFocusExistingBuildingPlan(kind)) hud.BeginAlertBuildingPlacement(kind);
    };
    switch (alert.Destination)
    {
    case ColonyAlertDestination::Resident:
    case ColonyAlertDestination::Homes:
        if (!alert.Resident) return;
        hud.SelectSettler(alert.Resident);
        // What helps stands among the basic actions.
        hud.showResidentJobControls = false;
        game.Inspection->FocusCameraOn(alert.Resident);
        if (alert.Destination == ColonyAlertDestination::Homes) hud.Open(HudOverlay::Housing);
        return;
    case ColonyAlertDestination::Building:
        if (!alert.Building) return;
        hud.SelectBuilding(alert.Building);
        return game.Inspection->FocusCameraOn(&alert.Building->Object(),
                                              BuildingSystem::DisplayName(alert.Building->Kind()));
    case ColonyAlertDestination::BuildShelter:
        return HasEnoughPlannedBeds(game) ? placeOrShow(BuildingKind::Shelter)
                                          : hud.BeginAlertBuildingPlacement(BuildingKind::Shelter);
    case ColonyAlertDestination::BuildHearth: return placeOrShow(BuildingKind::Hearth);
    case ColonyAlertDestination::BuildStockpile: return placeOrShow(BuildingKind::Stockpile);
    // Not to the first of the town, which could be as large as it gets.
    case ColonyAlertDestination::ManageStockpile: hud.TryOpenStorageRecovery(); return;
    case ColonyAlertDestination::Frontier: return hud.Open(HudOverlay::Frontier);
    case ColonyAlertDestination::Beacon: return hud.Open(HudOverlay::Beacon);
    case ColonyAlertDestination::Family: return hud.Open(HudOverlay::Family);
    case ColonyAlertDestination::Services: return hud.Open(HudOverlay::Services);
    case ColonyAlertDestination::None: return hud.ShowToast(alert.Detail);
    }
}
}
