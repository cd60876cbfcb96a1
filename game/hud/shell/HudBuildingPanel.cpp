#include "game/hud/shell/HudBuildingPanel.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/StockpilePriorityNames.h"
#include "game/economy/WorkSites.h"
#include "game/hud/panels/HudHomesPage.h"
#include "game/hud/shell/HudCoach.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"

#include <optional>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
std::string RepairPrice(const PlacedBuilding& building)
{
    int wood = 0, stone = 0;
    BuildingSystem::GetRepairCost(&building, wood, stone);
    return stone > 0 ? Fill("{0} wood • {1} stone", wood, stone) : Fill("{0} wood", wood);
}

// What a plan doesn't need isn't named.
std::string Supplies(const BuildingSaveData& plan)
{
    std::string text;
    const auto name = [&](int delivered, int reserved, const char* goods) {
        if (reserved > 0)
            text += Fill("{0}{1}/{2} {3}", text.empty() ? "Supplies  " : "  /  ", delivered, reserved, goods);
    };
    name(plan.DeliveredWood, plan.ReservedWood, "wood");
    name(plan.DeliveredStone, plan.ReservedStone, "stone");
    return text.empty() ? text : text + "\n";
}

// Who waits for somebody that never comes should know it.
constexpr const char* Unreachable = "Nobody can reach it now";
constexpr const char* Unwanted = "BUILD is off in everybody's routine";

std::string BuilderOf(const PlacedBuilding& plan, const VantrethGame& game)
{
    const BuildingSystem& town = *game.Buildings;
    if (town.FindAssignedBuilder(&plan)) return town.GetAssignedBuilderName(&plan);
    if (!town.CanAnybodyReach(plan)) return Unreachable;
    return town.DoesAnybodyBuild() ? town.GetAssignedBuilderName(&plan) : Unwanted;
}

// Whether somebody has to go there before it is of use.
bool IsVisited(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::Hearth:
    case BuildingKind::Clinic:
    case BuildingKind::DiningTable:
    case BuildingKind::ClanTownHall: return false;
    default: return !BuildingSystem::IsDefense(kind);
    }
}

bool HasDiscoveredAll(const VantrethGame& game)
{
    return game.Research->CompletedCount() == static_cast<int>(ResearchSystem::Definitions().size());
}

// The page behind a kind's wide button, if it leads to one.
std::optional<HudOverlay> PageOf(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::Shelter:
    case BuildingKind::Bedroll: return HudOverlay::Housing;
    case BuildingKind::Stockpile: return HudOverlay::Stockpile;
    case BuildingKind::Farm: return HudOverlay::Agriculture;
    case BuildingKind::Kitchen:
    case BuildingKind::Clinic: return HudOverlay::Services;
    case BuildingKind::ResearchTable: return HudOverlay::Research;
    case BuildingKind::Workshop: return HudOverlay::Production;
    default: return std::nullopt;
    }
}
}

void HudBuildingPanel::Build(Element& root)
{
    panel = &CreateRightPanel(root, 20, 245, 295, 255, HudColors::PanelColor);
    panel->SetPaddings({15, 12, 15, 0}).SetDisplayed(false);
    hud.Find<HudDisclosure>()->Add(HudControl::BuildingPanel, *panel);

    name = &panel->Add(CreateLabel("BUILDING", 14, VantrethPalette::Cream, true));
    name->SetShrinksToFit();
    name->SetSize(160, 18).SetSingleLine();
    details = &panel->Add(CreateLabel("", 13, HudColors::MutedText, false));
    details->SetShrinksToFit();
    // Below the button in the corner.
    details->SetHeight(64).SetMargin(Side::Top, 11);

    Element& row = panel->Add<Element>();
    row.SetRow().SetMargin(Side::Top, 8).SetPickable(false);
    move = &row.Add(CreateButton("MOVE\nChoose new tile", 125, 52));
    move->SetMargin(Side::Right, 8);
    demolish = &row.Add(CreateButton("DEMOLISH\n50% refund", 125, 52));
    action = &panel->Add(CreateButton("WORKSHOP PRODUCTION\nSelect a Workshop", 258, 45));
    action->SetMargin(Side::Top, 10);
    for (StableButton* button : {move, demolish, action})
    {
        button->Caption().SetShrinksToFit();
        button->SetFontSize(12);
    }
    StableButton& close = panel->Add(CreateButton("CLOSE", 90, 30));
    EnsurePrimaryTouchTarget(&close, 90, 30);
    close.SetAbsolute().SetRight(12).SetTop(9);

    move->Clicked.Subscribe(hud, Once([this] { HandleMove(); }));
    demolish->Clicked.Subscribe(hud, Once([this] { HandleDemolish(); }));
    action->Clicked.Subscribe(hud, [this] { HandleAction(); });
    close.Clicked.Subscribe(hud, Once([this] { hud.SelectBuilding(nullptr); }));
}

void HudBuildingPanel::Refresh()
{
    hud.Find<HudLayoutPass>()->PlaceRightCard(*panel, 245);
    const PlacedBuilding* building = hud.SelectedBuilding();
    if (pendingDemolition && pendingDemolition != building) pendingDemolition = nullptr;
    if (!building || !building->Data || !hud.IsTimeForTexts()) return;

    SetTextIfChanged(name, ToUpper(BuildingSystem::DisplayName(building->Kind())));
    const bool isLost =
        !building->IsBlueprint() && IsVisited(building->Kind()) && !hud.Game()->Buildings->CanAnybodyReach(*building);
    SetTextIfChanged(details, (isLost ? std::string(Unreachable) + "\n" : "") + Details(*building));
    const Action now = ActionOf(*building);
    SetDisplay(action, !now.Caption.empty());
    SetTextIfChanged(action, now.Caption);
    // In the lessons nothing is golden but what they need.
    SetButtonOpen(action, now.IsPossible, now.IsGolden && hud.IsTutorialComplete());
    SetTextIfChanged(move, building->IsBlueprint() ? "MOVE BLUEPRINT\nChoose new tile" : "MOVE\nChoose new tile");
    RefreshDemolition(*building);
}

// ---- What it says

std::string HudBuildingPanel::Details(const PlacedBuilding& building) const
{
    const VantrethGame& game = *hud.Game();
    const BuildingSaveData& record = *building.Data;
    const BuildingKind kind = building.Kind();
    const auto sleepers = [&] { return game.Housing ? game.Housing->OccupancySummary(record) : std::string(); };

    if (building.IsBlueprint())
        return Fill("BLUEPRINT  {0}%\n{1}{2}", WorkSites::Percent(building.ConstructionProgress()), Supplies(record),
                    BuilderOf(building, game));

    switch (kind)
    {
    case BuildingKind::Shelter:
        return Fill("2 protected sleeping places\n{0}  -  {1} without a bed\nResidents: {2}",
                    game.Residents->HousingSummary(), game.Residents->UnhousedResidentCount(), sleepers());
    case BuildingKind::Bedroll:
        if (!game.Buildings->IsFunctionalFurniture(&building)) return game.Buildings->RoofStatus(building);
        return Fill("1 protected indoor bed\n{0}\nResident: {1}", game.Residents->HousingSummary(), sleepers());
    case BuildingKind::DiningTable:
        return game.Buildings->IsFunctionalFurniture(&building)
                   ? "Indoor dining ready\nMeal comfort and social recovery improved"
                   : game.Buildings->RoofStatus(building);
    case BuildingKind::Hearth:
        if (!game.Warmth) break;
        return Fill("{0}\nAverage resident warmth  {1}%",
                    game.Warmth->IsFueled() ? "Fire burning  " + game.Warmth->FuelCountdown() : "The hearth is cold",
                    RoundToInt(game.Warmth->AverageResidentWarmth()));
    case BuildingKind::Well:
        if (!game.Hydration) break;
        return Fill("Clean water stored  {0}\n{1}", game.Inventory->Get(ResourceKind::Water),
                    game.Hydration->SiteStatus(&building));
    case BuildingKind::Kitchen:
        if (!game.Services) break;
        if (!game.Cooking) return "Kitchen system unavailable";
        return Fill("{0}\nBatches {1}  •  suppers {2}", game.Cooking->Status(), game.Cooking->BatchesCompleted(),
                    game.Services->SuppersHosted());
    case BuildingKind::Clinic:
        if (!game.Services) break;
        return Fill("Patients treated  {0}  -  ill residents  {1}\nMedicine cures illness; supported rest controls "
                    "severity.",
                    game.Services->PatientsTreated(), game.Services->IllResidentCount());
    case BuildingKind::Stockpile:
        if (!game.Logistics) break;
        return Fill("Level {0}/5  -  {1}/{2} organized  -  {3} priority\n{4}", record.StockpileLevel,
                    game.Logistics->StoredTotal(record), ColonyLogisticsSystem::CapacityFor(record),
                    StockpilePriorityNames.Name(record.StockpilePriority), game.Logistics->FilterSummary(record));
    case BuildingKind::Farm:
        if (!game.Agriculture) break;
        return game.Agriculture->PlotStatus(&building);
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
        if (!game.Extraction) break;
        return game.Extraction->SiteStatus(&building);
    case BuildingKind::Workshop:
        if (!game.Production) break;
        return Fill("{0}\nResident projects completed  {1}", game.Production->QueueSummary(),
                    game.Production->LaborActionsCompleted());
    case BuildingKind::ResearchTable:
        if (!game.Research) break;
        return game.Research->HasActiveProject()
                   ? Fill("{0}  {1}%\n{2}", game.Research->ActiveProjectName(),
                          WorkSites::Percent(game.Research->ActiveProgress()), game.Research->ActiveWorkerName())
                   : Fill("{0}\n{1} Insight available",
                          HasDiscoveredAll(game) ? "Nothing is left to discover" : "Table ready for discovery",
                          game.Research->Insight());
    case BuildingKind::ClanTownHall: return "Clan creation, chat, and cooperative goals\nTap ACCOUNT, then CLAN.";
    default: break;
    }
    if (BuildingSystem::IsDefense(kind))
        return Fill("Condition  {0}%\n{1}", RoundToInt(building.Condition()),
                    building.Condition() < PlacedBuilding::SoundCondition ? "Repair cost  " + RepairPrice(building)
                    : game.Buildings->LeadsNowhere(building)              ? "Leads nowhere. Move it along the wall."
                                                                          : "Perimeter defense ready");
    return Fill("Position  {0}, {1}\nMove it freely or demolish it for a 50% material refund.", record.X, record.Z);
}

HudBuildingPanel::Action HudBuildingPanel::ActionOf(const PlacedBuilding& building) const
{
    const VantrethGame& game = *hud.Game();
    const BuildingSaveData& record = *building.Data;
    const BuildingKind kind = building.Kind();
    if (building.IsBlueprint()) return {"CONSTRUCTION SITE\nFree residents build it"};

    switch (kind)
    {
    case BuildingKind::Workshop: return {"OPEN WORKSHOP\n" + game.Production->QueueSummary(), true};
    case BuildingKind::ResearchTable:
        return {game.Research->HasActiveProject() ? Fill("OPEN RESEARCH\n{0} {1}%", game.Research->ActiveProjectName(),
                                                         WorkSites::Percent(game.Research->ActiveProgress()))
                : HasDiscoveredAll(game)          ? "OPEN RESEARCH\nSee all discoveries"
                                                  : "OPEN RESEARCH\nChoose a discovery",
                true};
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
        return {record.ResourceSitePaused
                    ? Fill("RESUME EXTRACTION\nAllow {0} Duty", kind == BuildingKind::Quarry ? "Stone" : "Wood")
                    : "PAUSE EXTRACTION\nKeep this site idle",
                true, record.ResourceSitePaused};
    case BuildingKind::Hearth: {
        if (!game.Warmth) break;
        const int wood = game.Warmth->FirewoodRequired();
        if (game.Warmth->CanStoke()) return {Fill("STOKE HEARTH\n{0} wood - +3 minutes", wood), true};
        if (game.Warmth->IsWellFueled()) return {"HEARTH WELL FUELLED\n" + game.Warmth->FuelCountdown()};
        return {Fill("STOKE HEARTH\nNeed {0} wood", wood)};
    }
    case BuildingKind::Well:
        return {record.WellPaused ? "RESUME WATER WELL\nAllow Water Duty" : "PAUSE WATER WELL\nKeep partial progress",
                game.Hydration != nullptr, record.WellPaused};
    case BuildingKind::Kitchen:
        return {Fill("OPEN KITCHEN\nPantry {0} prepared", game.Cooking ? game.Cooking->TotalPreparedServings() : 0),
                true};
    case BuildingKind::Clinic: return {"OPEN COLONY SERVICES\nTreat injuries and illness", true};
    case BuildingKind::Farm:
        if (!game.Agriculture) break;
        return {std::string("MANAGE CROPS\n") + game.Agriculture->CurrentDefinition().Name, true};
    case BuildingKind::Stockpile:
        if (!game.Logistics) break;
        return {Fill("MANAGE STOCKPILE\nLevel {0}  -  {1}/{2} used", record.StockpileLevel,
                     game.Logistics->StoredTotal(record), ColonyLogisticsSystem::CapacityFor(record)),
                true};
    case BuildingKind::Bedroll:
        if (!game.Buildings->IsFunctionalFurniture(&building)) return {};
        [[fallthrough]];
    case BuildingKind::Shelter: return {"MANAGE HOMES\n" + game.Residents->HousingSummary(), true};
    default: break;
    }
    // There is nothing to do with a table or a hall.
    if (!BuildingSystem::IsDefense(kind)) return {};
    if (building.Condition() < PlacedBuilding::SoundCondition)
        return {"REPAIR DEFENSE\n" + RepairPrice(building), true};
    if (game.Buildings->LeadsNowhere(building)) return {};
    return {"DEFENSE READY\n100% condition"};
}

// ---- What the player does with it

bool HudBuildingPanel::HasPendingDemolition(const PlacedBuilding* building)
{
    const bool isPending = building && pendingDemolition == building && Time::Unscaled() < pendingDemolitionExpiresAt;
    if (!isPending) pendingDemolition = nullptr;
    return isPending;
}

void HudBuildingPanel::RefreshDemolition(const PlacedBuilding& building)
{
    const bool isPlan = building.IsBlueprint();
    const bool isPending = HasPendingDemolition(&building);
    if (isPending)
        SetTextIfChanged(demolish, isPlan ? "CONFIRM CANCEL\nTap again now" : "CONFIRM DEMOLISH\nTap again now");
    else SetTextIfChanged(demolish, isPlan ? "CANCEL PLAN\nUnused 100% / used 75%" : "DEMOLISH\n50% refund");
    SetButtonColors(demolish, isPending ? Hex("B85D52") : HudColors::ButtonColor, VantrethPalette::Cream);
}

void HudBuildingPanel::HandleMove()
{
    PlacedBuilding* building = hud.SelectedBuilding();
    if (!building) return;
    pendingDemolition = nullptr;
    hud.Game()->Buildings->BeginMove(building);
    // From near one sees hardly more than the next tile.
    hud.Game()->Inspection->ExitFocusedInspectionToWorld();
    hud.HideQuestForWorldFocus();
    // The coach speaks of the lesson's own building.
    if (hud.Find<HudCoach>()->LessonPlacement()) return;
    hud.ShowToast(
        "Tap anywhere on dry land to move it. The structure can clear a tree or stone at the exact spot, finds "
        "nearby ground for other blockers, never overlaps another build, and faces the settlement "
        "automatically.");
}

void VantrethHud::FinishBuildingMove()
{
    if (selectedBuilding) selectedBuilding->SetSelected(true);
}

void HudBuildingPanel::HandleDemolish()
{
    PlacedBuilding* building = hud.SelectedBuilding();
    if (!building) return;
    hud.AskForTexts();
    if (!HasPendingDemolition(building))
    {
        pendingDemolition = building;
        pendingDemolitionExpiresAt = Time::Unscaled() + DemolitionConfirmationSeconds;
        return hud.ShowToast(building->IsBlueprint() ? "Tap Confirm Cancel within 5 seconds to remove this plan."
                                                     : "Tap Confirm Demolish within 5 seconds. This cannot be undone.");
    }
    pendingDemolition = nullptr;
    std::string message;
    if (hud.Game()->Buildings->Demolish(building, message))
    {
        hud.SelectBuilding(nullptr);
        // There is nothing left to look at.
        hud.Game()->Inspection->ExitFocusedInspectionToWorld();
    }
    hud.ShowToast(message);
}

void HudBuildingPanel::HandleAction()
{
    PlacedBuilding* building = hud.SelectedBuilding();
    if (!building) return;
    if (building->IsBlueprint()) return hud.ShowToast("This building must be completed before it can be used.");

    VantrethGame& game = *hud.Game();
    std::string message;
    const BuildingKind kind = building->Kind();
    // Each tap puts more wood on the fire; whatever else it does is meant once.
    if (kind != BuildingKind::Hearth) hud.GuardTappedSpot();
    if (kind == BuildingKind::LumberCamp || kind == BuildingKind::Quarry)
        game.Extraction->ToggleSite(building, message);
    else if (kind == BuildingKind::Well) game.Hydration->ToggleWell(building, message);
    else if (kind == BuildingKind::Hearth) game.Warmth->TryStoke(message);
    else if (BuildingSystem::IsDefense(kind)) game.Buildings->TryRepair(building, message);
    else if (kind == BuildingKind::Stockpile) return hud.OpenStockpileManagement();
    else if (const std::optional<HudOverlay> page = PageOf(kind))
    {
        if (*page == HudOverlay::Housing)
        {
            // The page speaks of a resident: whoever sleeps here.
            SettlerAgent* sleeper = game.Housing ? game.Housing->FindOccupant(building->Data->BuildingId, 0) : nullptr;
            if (!sleeper && !game.Settlers().empty()) sleeper = game.Settlers().front();
            if (sleeper) hud.Find<HudHomesPage>()->OpenFor(*sleeper);
            return;
        }
        return hud.Open(*page);
    }
    hud.AskForTexts();
    hud.ShowToast(message);
}
}
