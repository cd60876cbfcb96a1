#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/FarmPlotStage.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

// The worker's side of farms, workshop, research table, kitchen, camps, quarries and wells. All six are worked alike:
// walk there, stay near, and do one frame's work until the unit is done. The table says in what they differ.
namespace Vantreth
{
namespace
{
constexpr double FirstPathSeconds = 1.1;
constexpr double PathSeconds = 0.8;
constexpr float SiteReach = 1.7f;
constexpr float TurnPerSecond = 8;
constexpr double NextJobSeconds = 0.25;

// What one frame's work has brought.
struct Output
{
    bool IsCompleted = false;
    std::string Result;
    // To be carried home.
    ResourceKind Kind = ResourceKind::Food;
    int Amount = 0;
    std::string CropName;
};

bool IsReady(const PlacedBuilding& plot) { return plot.Data->FarmStage == FarmPlotStage::ReadyToHarvest; }
bool IsCamp(const PlacedBuilding& site) { return site.Kind() == BuildingKind::LumberCamp; }

// The building of those that have one claim for the whole colony is the nearest of its kind.
template <BuildingKind Kind>
bool FindNearest(const VantrethGame& game, const PlacedBuilding&, const SettlerAgent& worker, WorldTile*& approach)
{
    return game.Buildings &&
           game.Buildings->TryFindApproachTile(Kind, worker.Object().Position(), worker.AppearanceSeed(), approach);
}
}

struct LabourSite
{
    SiteClaim SettlerState::*Claim;
    const char* NoRoute;
    const char* Unreachable;
    bool IsFaced;
    float HappinessPerSecond;
    float EnergyPerSecond;

    bool (*IsClaimValid)(const VantrethGame&, const PlacedBuilding&, const SettlerAgent&);
    // The building may be gone.
    void (*Release)(VantrethGame&, PlacedBuilding*, const SettlerAgent&);
    bool (*FindApproach)(const VantrethGame&, const PlacedBuilding&, const SettlerAgent&, WorldTile*&);
    std::string (*BeginText)(const VantrethGame&, const PlacedBuilding&);
    int (*Percent)(const VantrethGame&, const PlacedBuilding&);
    std::string (*WorkText)(const VantrethGame&, const PlacedBuilding&, int percent);
    bool (*Contribute)(VantrethGame&, PlacedBuilding&, SettlerAgent&, float seconds, Output&);
    int Experience;
};

namespace
{
constexpr LabourSite FarmSite{
    &SettlerState::Farm, "No safe route to farm", "Farm plot became unreachable", false, -0.15f, 0,
    [](const VantrethGame& game, const PlacedBuilding& plot, const SettlerAgent& worker) {
        return game.Agriculture && game.Agriculture->IsClaimValid(&plot, &worker);
    },
    [](VantrethGame& game, PlacedBuilding* plot, const SettlerAgent& worker) {
        if (plot && game.Agriculture) game.Agriculture->ReleaseWork(plot, &worker);
    },
    [](const VantrethGame& game, const PlacedBuilding& plot, const SettlerAgent& worker, WorldTile*& approach) {
        return game.Agriculture->TryFindApproach(&plot, &worker, approach);
    },
    [](const VantrethGame&, const PlacedBuilding& plot) -> std::string {
        return IsReady(plot) ? "Walking to mature crops" : "Walking to the seed rows";
    },
    [](const VantrethGame&, const PlacedBuilding& plot) { return IsReady(plot) ? 1 : 0; },
    [](const VantrethGame&, const PlacedBuilding& plot, int) -> std::string {
        return IsReady(plot) ? "Harvesting crops" : "Planting seed rows";
    },
    [](VantrethGame& game, PlacedBuilding& plot, SettlerAgent& worker, float seconds, Output& output) {
        CropKind crop{};
        if (!game.Agriculture->ContributeWork(&plot, &worker, seconds, output.IsCompleted, output.Result, output.Amount,
                                              crop))
            return false;
        if (output.Amount > 0) output.CropName = AgricultureSystem::DefinitionFor(crop).Name;
        return true;
    },
    // For planting; a harvest gives more.
    3};

constexpr LabourSite WorkshopSite{
    &SettlerState::Workshop,
    "No safe route to Workshop",
    "Workshop became unreachable",
    true,
    -0.16f,
    0,
    [](const VantrethGame& game, const PlacedBuilding&, const SettlerAgent& worker) {
        return game.Production && game.Production->IsClaimValid(&worker);
    },
    [](VantrethGame& game, PlacedBuilding*, const SettlerAgent& worker) {
        if (game.Production) game.Production->ReleaseWork(&worker);
    },
    FindNearest<BuildingKind::Workshop>,
    [](const VantrethGame& game, const PlacedBuilding&) {
        return "Walking to craft " + game.Production->ActiveRecipeName();
    },
    [](const VantrethGame& game, const PlacedBuilding&) { return RoundToInt(game.Production->ActiveProgress() * 100); },
    [](const VantrethGame& game, const PlacedBuilding&, int percent) {
        return Fill("Crafting {0} {1}%", game.Production->ActiveRecipeName(), percent);
    },
    [](VantrethGame& game, PlacedBuilding&, SettlerAgent& worker, float seconds, Output& output) {
        return game.Production->ContributeWork(&worker, seconds, output.IsCompleted, output.Result);
    },
    5};

constexpr LabourSite ResearchSite{
    &SettlerState::Research,
    "No safe route to Research Table",
    "Research Table became unreachable",
    true,
    -0.11f,
    0,
    [](const VantrethGame& game, const PlacedBuilding&, const SettlerAgent& worker) {
        return game.Research && game.Research->IsClaimValid(&worker);
    },
    [](VantrethGame& game, PlacedBuilding*, const SettlerAgent& worker) {
        if (game.Research) game.Research->ReleaseWork(&worker);
    },
    FindNearest<BuildingKind::ResearchTable>,
    [](const VantrethGame& game, const PlacedBuilding&) {
        return "Walking to research " + game.Research->ActiveProjectName();
    },
    [](const VantrethGame& game, const PlacedBuilding&) { return RoundToInt(game.Research->ActiveProgress() * 100); },
    [](const VantrethGame& game, const PlacedBuilding&, int percent) {
        return Fill("Researching {0} {1}%", game.Research->ActiveProjectName(), percent);
    },
    [](VantrethGame& game, PlacedBuilding&, SettlerAgent& worker, float seconds, Output& output) {
        return game.Research->ContributeWork(&worker, seconds, output.IsCompleted, output.Result);
    },
    7};

constexpr LabourSite KitchenSite{
    &SettlerState::Kitchen,
    "No safe route to Kitchen",
    "Kitchen became unreachable",
    true,
    -0.11f,
    -0.025f,
    [](const VantrethGame& game, const PlacedBuilding&, const SettlerAgent& worker) {
        return game.Cooking && game.Cooking->IsClaimValid(&worker);
    },
    [](VantrethGame& game, PlacedBuilding*, const SettlerAgent& worker) {
        if (game.Cooking) game.Cooking->ReleaseWork(&worker);
    },
    FindNearest<BuildingKind::Kitchen>,
    [](const VantrethGame& game, const PlacedBuilding&) { return "Walking to cook " + game.Cooking->ActiveMenuName(); },
    [](const VantrethGame& game, const PlacedBuilding&) { return game.Cooking->ActiveProgressPercent(); },
    [](const VantrethGame& game, const PlacedBuilding&, int percent) {
        return Fill("Cooking {0} {1}%", game.Cooking->ActiveMenuName(), percent);
    },
    [](VantrethGame& game, PlacedBuilding&, SettlerAgent& worker, float seconds, Output& output) {
        return game.Cooking->ContributeWork(&worker, seconds, output.IsCompleted, output.Result);
    },
    5};

constexpr LabourSite ExtractionSite{
    &SettlerState::Extraction,
    "No safe route to extraction site",
    "Extraction site became unreachable",
    true,
    -0.2f,
    -0.05f,
    [](const VantrethGame& game, const PlacedBuilding& site, const SettlerAgent& worker) {
        return game.Extraction && game.Extraction->IsClaimValid(&site, &worker);
    },
    [](VantrethGame& game, PlacedBuilding* site, const SettlerAgent& worker) {
        if (site && game.Extraction) game.Extraction->ReleaseWork(site, &worker);
    },
    [](const VantrethGame& game, const PlacedBuilding& site, const SettlerAgent& worker, WorldTile*& approach) {
        return game.Extraction->TryFindApproach(&site, &worker, approach);
    },
    [](const VantrethGame&, const PlacedBuilding& site) -> std::string {
        return IsCamp(site) ? "Walking to the Lumber Camp" : "Walking to the Stone Quarry";
    },
    [](const VantrethGame& game, const PlacedBuilding& site) {
        return RoundToInt(game.Extraction->ProgressOf(&site) * 100);
    },
    [](const VantrethGame&, const PlacedBuilding& site, int percent) {
        return Fill(IsCamp(site) ? Pattern("Chopping timber at camp {0}%") : Pattern("Mining stone at quarry {0}%"),
                    percent);
    },
    [](VantrethGame& game, PlacedBuilding& site, SettlerAgent& worker, float seconds, Output& output) {
        return game.Extraction->ContributeWork(&site, &worker, seconds, output.IsCompleted, output.Kind, output.Amount,
                                               output.Result);
    },
    5};

constexpr LabourSite WellSite{
    &SettlerState::Well,
    "No safe route to Water Well",
    "Water Well became unreachable",
    true,
    -0.12f,
    -0.035f,
    [](const VantrethGame& game, const PlacedBuilding& well, const SettlerAgent& worker) {
        return game.Hydration && game.Hydration->IsClaimValid(&well, &worker);
    },
    [](VantrethGame& game, PlacedBuilding* well, const SettlerAgent& worker) {
        if (well && game.Hydration) game.Hydration->ReleaseWork(well, &worker);
    },
    [](const VantrethGame& game, const PlacedBuilding& well, const SettlerAgent& worker, WorldTile*& approach) {
        return game.Hydration->TryFindApproach(&well, &worker, approach);
    },
    [](const VantrethGame&, const PlacedBuilding&) -> std::string { return "Walking to the Water Well"; },
    [](const VantrethGame& game, const PlacedBuilding& well) {
        return RoundToInt(game.Hydration->ProgressOf(&well) * 100);
    },
    [](const VantrethGame&, const PlacedBuilding&, int percent) { return Fill("Drawing water {0}%", percent); },
    [](VantrethGame& game, PlacedBuilding& well, SettlerAgent& worker, float seconds, Output& output) {
        output.Kind = ResourceKind::Water;
        return game.Hydration->ContributeWork(&well, &worker, seconds, output.IsCompleted, output.Amount,
                                              output.Result);
    },
    5};
}

// ---- Beginning: the claim is held already; whoever claimed gives it back if this fails

bool SettlerAgent::BeginSiteWork(const LabourSite& site, PlacedBuilding* building, WorldTile* approach)
{
    const VantrethGame& game = *state->Game;
    if (!building || !approach || !site.IsClaimValid(game, *building, *this) || !TakeWayTo(approach->Grid()))
        return false;
    SiteClaim& claim = (*state).*site.Claim;
    claim.Target = building;
    claim.NextPathTime = Time::Scaled() + FirstPathSeconds;
    claim.TravelText = site.BeginText(game, *building);
    claim.WorkText.Forget();
    state->CurrentActivity = claim.TravelText;
    return true;
}

bool SettlerAgent::BeginFarmWork(PlacedBuilding* plot, WorldTile* approach)
{
    if (!BeginSiteWork(FarmSite, plot, approach)) return false;
    state->CurrentActivity = IsReady(*plot) ? "Walking to harvest crops" : "Walking to plant crops";
    return true;
}

bool SettlerAgent::BeginWorkshopWork(PlacedBuilding* workshop, WorldTile* approach)
{
    return BeginSiteWork(WorkshopSite, workshop, approach);
}

bool SettlerAgent::BeginResearchWork(PlacedBuilding* table, WorldTile* approach)
{
    return BeginSiteWork(ResearchSite, table, approach);
}

bool SettlerAgent::BeginKitchenWork(PlacedBuilding* kitchen, WorldTile* approach)
{
    return BeginSiteWork(KitchenSite, kitchen, approach);
}

bool SettlerAgent::BeginExtractionWork(PlacedBuilding* site, WorldTile* approach)
{
    return BeginSiteWork(ExtractionSite, site, approach);
}

bool SettlerAgent::BeginWellWork(PlacedBuilding* well, WorldTile* approach)
{
    return BeginSiteWork(WellSite, well, approach);
}

// ---- One frame

void SettlerAgent::LeaveSite(const LabourSite& site, const char* activity)
{
    SiteClaim& claim = (*state).*site.Claim;
    // This clears no claim but the resident's own.
    site.Release(*state->Game, claim.Target, *this);
    claim.Target = nullptr;
    state->Path.clear();
    if (activity) state->CurrentActivity = activity;
}

void SettlerAgent::UpdateFarmWork() { UpdateSiteWork(FarmSite); }
void SettlerAgent::UpdateWorkshopWork() { UpdateSiteWork(WorkshopSite); }
void SettlerAgent::UpdateResearchWork() { UpdateSiteWork(ResearchSite); }
void SettlerAgent::UpdateKitchenWork() { UpdateSiteWork(KitchenSite); }
void SettlerAgent::UpdateExtractionWork() { UpdateSiteWork(ExtractionSite); }
void SettlerAgent::UpdateWellWork() { UpdateSiteWork(WellSite); }

void SettlerAgent::UpdateSiteWork(const LabourSite& site)
{
    VantrethGame& game = *state->Game;
    SiteClaim& claim = (*state).*site.Claim;
    PlacedBuilding* building = claim.Target;
    if (!building || !site.IsClaimValid(game, *building, *this)) return LeaveSite(site, "Waiting");
    if (state->PathIndex < state->Path.size()) return MoveAlongPath(claim.TravelText.c_str());

    const Vector3 way = building->Object().Position() - Object().Position();
    if (glm::length(way) > SiteReach && Time::Scaled() >= claim.NextPathTime)
    {
        claim.NextPathTime = Time::Scaled() + PathSeconds;
        WorldTile* approach = nullptr;
        if (!site.FindApproach(game, *building, *this, approach)) LeaveSite(site, site.Unreachable);
        else if (!TakeWayTo(approach->Grid())) LeaveSite(site, site.NoRoute);
        return;
    }

    const float seconds = static_cast<float>(Time::ScaledStep());
    if (site.IsFaced && way.x * way.x + way.z * way.z > 0.01f)
        Object().SetRotation(Blend(Object().Rotation(), LookRotation({way.x, 0, way.z}), TurnPerSecond * seconds));
    const int percent = site.Percent(game, *building);
    state->CurrentActivity = claim.WorkText.For(percent, [&] { return site.WorkText(game, *building, percent); });
    AddHappiness(site.HappinessPerSecond * seconds);
    AddEnergy(site.EnergyPerSecond * seconds);

    const bool isHarvest = &site == &FarmSite && IsReady(*building);
    Output output;
    if (!site.Contribute(game, *building, *this, seconds * GetWorkPace(), output)) return LeaveSite(site, nullptr);
    if (!output.IsCompleted) return;

    AddExperience(isHarvest ? 5 : site.Experience);
    if (isHarvest && building->Data->FarmHarvests == 1)
        RecordMemory("First Tended Harvest", "Resident labor turned planted rows into food for the colony.", 7);
    LeaveSite(site, output.Result.c_str());
    Say(output.Result);
    if (&site == &FarmSite) return BeginFarmHarvestDelivery(output.Amount, output.CropName);
    state->NextJobCheck = Time::Scaled() + NextJobSeconds;
    if (&site == &ExtractionSite || &site == &WellSite) TakeLoad(output.Kind, output.Amount);
}

void SettlerAgent::TakeLoad(ResourceKind kind, int amount)
{
    Record.CarriedResourceKind = kind;
    Record.CarriedResourceAmount = std::clamp(amount, 1, ResourceCarryCapacity());
    BeginResourceDelivery();
    state->Game->RequestSave();
}
}
