#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/text/Format.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/FarmPlotStage.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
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
constexpr double NextJobSeconds = 0.25;
constexpr int PlantingExperience = 3;

bool IsReady(const PlacedBuilding& plot) { return plot.Data->FarmStage == FarmPlotStage::ReadyToHarvest; }
bool IsCamp(const PlacedBuilding& site) { return site.Kind() == BuildingKind::LumberCamp; }

// ---- Workshop, research and kitchen have one claim for the whole colony, fields, camps and wells one for each
// building. The parameter is the root's reference to the system.

template <auto System>
bool IsColonyClaimValid(const VantrethGame& game, const PlacedBuilding&, const SettlerAgent& worker)
{
    const auto* system = (game.*System).Get();
    return system && system->IsClaimValid(&worker);
}

template <auto System>
void ReleaseColonyClaim(const VantrethGame& game, PlacedBuilding*, const SettlerAgent& worker)
{
    if (auto* system = (game.*System).Get()) system->ReleaseWork(&worker);
}

template <auto System>
bool ContributeToColony(const VantrethGame& game, PlacedBuilding&, SettlerAgent& worker, float seconds,
                        LabourSite::Output& output)
{
    return (game.*System)->ContributeWork(&worker, seconds, output.IsCompleted, output.Result);
}

template <auto System>
bool IsClaimValid(const VantrethGame& game, const PlacedBuilding& site, const SettlerAgent& worker)
{
    const auto* system = (game.*System).Get();
    return system && system->IsClaimValid(&site, &worker);
}

template <auto System>
void Release(const VantrethGame& game, PlacedBuilding* site, const SettlerAgent& worker)
{
    if (auto* system = (game.*System).Get(); system && site) system->ReleaseWork(site, &worker);
}

void LeaveSite(SettlerWorkplace workplace, const char* activity)
{
    workplace.ReleaseWorkplaces();
    workplace.state.Way.Stop();
    if (activity) workplace.state.CurrentActivity = activity;
}

void TakeLoad(SettlerLoads loads, ResourceKind kind, int amount)
{
    loads.record.CarriedResourceKind = kind;
    loads.record.CarriedResourceAmount = std::clamp(amount, 1, loads.resident.ResourceCarryCapacity());
    loads.BeginResourceDelivery();
    loads.game.RequestSave();
}
}

// ---- The table

const LabourSite FarmSite{
    .NoRoute = "No safe route to farm",
    .Unreachable = "Farm plot became unreachable",
    .HappinessPerSecond = -0.15f,
    .IsClaimValid = IsClaimValid<&VantrethGame::Agriculture>,
    .Release = Release<&VantrethGame::Agriculture>,
    .FindApproach = WorkSites::FindApproach,
    .Assignment = [](const VantrethGame&, const PlacedBuilding& plot) -> std::string {
        return plot.Data && IsReady(plot) ? "Assigned to harvest a mature farm plot" : "Assigned to plant a farm plot";
    },
    .TravelText = [](const VantrethGame&, const PlacedBuilding& plot) -> std::string {
        return IsReady(plot) ? "Walking to mature crops" : "Walking to the seed rows";
    },
    .Percent = [](const VantrethGame&, const PlacedBuilding& plot) -> int { return IsReady(plot); },
    .WorkText = [](std::string& text, const VantrethGame&, const PlacedBuilding& plot,
                   int) { text = IsReady(plot) ? "Harvesting crops" : "Planting seed rows"; },
    .Contribute =
        [](const VantrethGame& game, PlacedBuilding& plot, SettlerAgent& worker, float seconds,
           LabourSite::Output& output) {
            CropKind crop{};
            const bool isValid = game.Agriculture->ContributeWork(&plot, &worker, seconds, output.IsCompleted,
                                                                  output.Result, output.Amount, crop);
            if (output.Amount > 0) output.CropName = AgricultureSystem::DefinitionFor(crop).Name;
            return isValid;
        },
};

const LabourSite WorkshopSite{
    .NoRoute = "No safe route to Workshop",
    .Unreachable = "Workshop became unreachable",
    .HappinessPerSecond = -0.16f,
    .IsClaimValid = IsColonyClaimValid<&VantrethGame::Production>,
    .Release = ReleaseColonyClaim<&VantrethGame::Production>,
    .FindApproach = WorkSites::FindApproachFromFront,
    .Assignment = [](const VantrethGame& game, const PlacedBuilding&) -> std::string {
        return game.Production ? "Assigned to Workshop: " + game.Production->ActiveRecipeName()
                               : "Assigned to Workshop crafting";
    },
    .TravelText = [](const VantrethGame& game,
                     const PlacedBuilding&) { return "Walking to craft " + game.Production->ActiveRecipeName(); },
    .Percent = [](const VantrethGame& game,
                  const PlacedBuilding&) { return WorkSites::Percent(game.Production->ActiveProgress()); },
    .WorkText = [](std::string& text, const VantrethGame& game, const PlacedBuilding&,
                   int percent) { Refill(text, "Crafting {0} {1}%", game.Production->ActiveRecipeName(), percent); },
    .Contribute = ContributeToColony<&VantrethGame::Production>,
};

const LabourSite ResearchSite{
    .NoRoute = "No safe route to Research Table",
    .Unreachable = "Research Table became unreachable",
    .HappinessPerSecond = -0.11f,
    .Experience = 7,
    .IsClaimValid = IsColonyClaimValid<&VantrethGame::Research>,
    .Release = ReleaseColonyClaim<&VantrethGame::Research>,
    .FindApproach = WorkSites::FindApproachFromFront,
    .Assignment = [](const VantrethGame& game, const PlacedBuilding&) -> std::string {
        return game.Research ? "Researching " + game.Research->ActiveProjectName() : "Assigned to the Research Table";
    },
    .TravelText = [](const VantrethGame& game,
                     const PlacedBuilding&) { return "Walking to research " + game.Research->ActiveProjectName(); },
    .Percent = [](const VantrethGame& game,
                  const PlacedBuilding&) { return WorkSites::Percent(game.Research->ActiveProgress()); },
    .WorkText = [](std::string& text, const VantrethGame& game, const PlacedBuilding&,
                   int percent) { Refill(text, "Researching {0} {1}%", game.Research->ActiveProjectName(), percent); },
    .Contribute = ContributeToColony<&VantrethGame::Research>,
};

const LabourSite KitchenSite{
    .NoRoute = "No safe route to Kitchen",
    .Unreachable = "Kitchen became unreachable",
    .HappinessPerSecond = -0.11f,
    .EnergyPerSecond = -0.025f,
    .IsClaimValid = IsColonyClaimValid<&VantrethGame::Cooking>,
    .Release = ReleaseColonyClaim<&VantrethGame::Cooking>,
    .FindApproach = WorkSites::FindApproachFromFront,
    .Assignment = [](const VantrethGame& game, const PlacedBuilding&) -> std::string {
        return game.Cooking ? "Assigned to Kitchen: " + game.Cooking->ActiveMenuName() : "Assigned to Kitchen cooking";
    },
    .TravelText = [](const VantrethGame& game,
                     const PlacedBuilding&) { return "Walking to cook " + game.Cooking->ActiveMenuName(); },
    .Percent = [](const VantrethGame& game, const PlacedBuilding&) { return game.Cooking->ActiveProgressPercent(); },
    .WorkText = [](std::string& text, const VantrethGame& game, const PlacedBuilding&,
                   int percent) { Refill(text, "Cooking {0} {1}%", game.Cooking->ActiveMenuName(), percent); },
    .Contribute = ContributeToColony<&VantrethGame::Cooking>,
};

const LabourSite ExtractionSite{
    .NoRoute = "No safe route to extraction site",
    .Unreachable = "Extraction site became unreachable",
    .HappinessPerSecond = -0.2f,
    .EnergyPerSecond = -0.05f,
    .IsClaimValid = IsClaimValid<&VantrethGame::Extraction>,
    .Release = Release<&VantrethGame::Extraction>,
    .FindApproach = WorkSites::FindApproach,
    .Assignment = [](const VantrethGame&, const PlacedBuilding& site) -> std::string {
        return IsCamp(site) ? "Assigned to a Lumber Camp shift" : "Assigned to a Stone Quarry shift";
    },
    .TravelText = [](const VantrethGame&, const PlacedBuilding& site) -> std::string {
        return IsCamp(site) ? "Walking to the Lumber Camp" : "Walking to the Stone Quarry";
    },
    .Percent = [](const VantrethGame& game,
                  const PlacedBuilding& site) { return WorkSites::Percent(game.Extraction->ProgressOf(&site)); },
    .WorkText =
        [](std::string& text, const VantrethGame&, const PlacedBuilding& site, int percent) {
            Refill(text,
                   IsCamp(site) ? Pattern("Chopping timber at camp {0}%") : Pattern("Mining stone at quarry {0}%"),
                   percent);
        },
    .Contribute =
        [](const VantrethGame& game, PlacedBuilding& site, SettlerAgent& worker, float seconds,
           LabourSite::Output& output) {
            return game.Extraction->ContributeWork(&site, &worker, seconds, output.IsCompleted, output.Kind,
                                                   output.Amount, output.Result);
        },
};

const LabourSite WellSite{
    .NoRoute = "No safe route to Water Well",
    .Unreachable = "Water Well became unreachable",
    .HappinessPerSecond = -0.12f,
    .EnergyPerSecond = -0.035f,
    .IsClaimValid = IsClaimValid<&VantrethGame::Hydration>,
    .Release = Release<&VantrethGame::Hydration>,
    .FindApproach = WorkSites::FindApproach,
    .Assignment = [](const VantrethGame&, const PlacedBuilding&) -> std::string {
        return "Assigned to draw and deliver clean water";
    },
    .TravelText = [](const VantrethGame&, const PlacedBuilding&) -> std::string { return "Walking to the Water Well"; },
    .Percent = [](const VantrethGame& game,
                  const PlacedBuilding& well) { return WorkSites::Percent(game.Hydration->ProgressOf(&well)); },
    .WorkText = [](std::string& text, const VantrethGame&, const PlacedBuilding&,
                   int percent) { Refill(text, "Drawing water {0}%", percent); },
    .Contribute =
        [](const VantrethGame& game, PlacedBuilding& well, SettlerAgent& worker, float seconds,
           LabourSite::Output& output) {
            output.Kind = ResourceKind::Water;
            return game.Hydration->ContributeWork(&well, &worker, seconds, output.IsCompleted, output.Amount,
                                                  output.Result);
        },
};

SettlerWorkplace::SettlerWorkplace(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), game(*state.Game)
{}

// ---- Beginning: the claim is held already; whoever claimed gives it back if this fails

bool SettlerWorkplace::BeginSiteWork(const LabourSite& site, PlacedBuilding* building, WorldTile* approach)
{
    if (!building || !approach || !site.IsClaimValid(game, *building, resident) ||
        !SettlerWalk(resident).TakeWayTo(approach->Grid()))
        return false;
    ReleaseAllWork();
    WorkplaceClaim& claim = state.Workplace;
    claim.Begin(Time::Scaled() + FirstPathSeconds);
    claim.Site = &site;
    claim.Building = building;
    claim.TravelText = site.TravelText(game, *building);
    state.CurrentActivity = claim.TravelText;
    return true;
}

bool SettlerWorkplace::BeginFarmWork(PlacedBuilding* plot, WorldTile* approach)
{
    if (!BeginSiteWork(FarmSite, plot, approach)) return false;
    state.CurrentActivity = IsReady(*plot) ? "Walking to harvest crops" : "Walking to plant crops";
    return true;
}

// ---- One frame

void SettlerWorkplace::UpdateSiteWork()
{
    WorkplaceClaim& claim = state.Workplace;
    const LabourSite& site = *claim.Site;
    PlacedBuilding* building = claim.Building;
    if (!site.IsClaimValid(game, *building, resident)) return LeaveSite(*this, "Waiting");
    if (state.Way.IsUnderWay()) return SettlerWalk(resident).MoveAlongPath(claim.TravelText.c_str());

    const Vector3 way = building->Object().Position() - resident.Object().Position();
    if (glm::length(way) > SiteReach && Time::Scaled() >= claim.NextPathTime)
    {
        claim.NextPathTime = Time::Scaled() + PathSeconds;
        const WorldTile* approach = site.FindApproach(game, *building, resident);
        if (!approach) LeaveSite(*this, site.Unreachable);
        else if (!SettlerWalk(resident).TakeWayTo(approach->Grid())) LeaveSite(*this, site.NoRoute);
        return;
    }

    const float seconds = static_cast<float>(Time::ScaledStep());
    SettlerWalk(resident).TurnTo(building->Object().Position());
    const int percent = site.Percent(game, *building);
    state.CurrentActivity =
        claim.WorkText.For(percent, [&](std::string& text) { site.WorkText(text, game, *building, percent); });
    resident.AddHappiness(site.HappinessPerSecond * seconds);
    resident.AddEnergy(site.EnergyPerSecond * seconds);

    const bool isHarvest = &site == &FarmSite && IsReady(*building);
    LabourSite::Output output;
    if (!site.Contribute(game, *building, resident, seconds * resident.GetWorkPace(), output))
        return LeaveSite(*this, nullptr);
    if (!output.IsCompleted) return;

    resident.AddExperience(&site == &FarmSite && !isHarvest ? PlantingExperience : site.Experience);
    if (isHarvest && building->Data->FarmHarvests == 1)
        resident.RecordMemory("First Tended Harvest", "Resident labor turned planted rows into food for the colony.",
                              7);
    LeaveSite(*this, output.Result.c_str());
    // What the player has ordered is always told.
    if (&site == &WorkshopSite || &site == &ResearchSite) game.Say(output.Result);
    else game.Report(output.Result);
    if (&site == &FarmSite) return SettlerLoads(resident).BeginFarmHarvestDelivery(output.Amount, output.CropName);
    state.NextJobCheck = Time::Scaled() + NextJobSeconds;
    if (&site == &ExtractionSite || &site == &WellSite) TakeLoad(SettlerLoads(resident), output.Kind, output.Amount);
}
}
