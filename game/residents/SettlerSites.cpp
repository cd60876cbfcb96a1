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

// The worker's side of farms, workshop, research table, kitchen, camps, quarries and wells. All are worked alike: walk
// there, stay near, and do one frame's work until the unit is done. The table says in what they differ.
namespace Vantreth
{
namespace
{
constexpr double FirstPathSeconds = 1.1;
constexpr double PathSeconds = 0.8;
constexpr float SiteReach = 1.7f;
constexpr double NextJobSeconds = 0.25;

bool IsReady(const PlacedBuilding& plot) { return plot.Data->FarmStage == FarmPlotStage::ReadyToHarvest; }

// ---- Workshop, research and kitchen have one claim for the whole colony, fields, camps and wells one for each
// building. The parameter is the root's reference to the system.

template <auto System>
WorkSite Claim(const VantrethGame& game, SettlerAgent& worker)
{
    auto* system = (game.*System).Get();
    WorkSite found;
    std::string refusal;
    if (system) system->TryClaimWork(&worker, found.Building, found.Approach, refusal);
    return found;
}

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

// ---- Lumber camp and quarry differ in goods and words

template <ResourceKind Goods>
WorkSite ClaimExtraction(const VantrethGame& game, SettlerAgent& worker)
{
    WorkSite found;
    std::string refusal;
    if (game.Extraction) game.Extraction->TryClaimWork(&worker, Goods, found.Building, found.Approach, refusal);
    return found;
}

int ExtractionPercent(const VantrethGame& game, const PlacedBuilding& site)
{
    return WorkSites::Percent(game.Extraction->ProgressOf(&site));
}

bool ContributeToExtraction(const VantrethGame& game, PlacedBuilding& site, SettlerAgent& worker, float seconds,
                            LabourSite::Output& output)
{
    ResourceKind goods{};
    return game.Extraction->ContributeWork(&site, &worker, seconds, output.IsCompleted, goods, output.Amount,
                                           output.Result);
}

// ---- Leaving

void LeaveSite(SettlerWorkplace workplace)
{
    workplace.ReleaseWorkplaces();
    workplace.state.Way.Stop();
}

void LeaveSite(SettlerWorkplace workplace, const Saying& activity)
{
    LeaveSite(workplace);
    workplace.state.Does(activity);
}

void TakeLoad(SettlerLoads loads, ResourceKind kind, int amount)
{
    loads.record.CarriedResourceKind = kind;
    loads.record.CarriedResourceAmount = std::clamp(amount, 1, loads.resident.ResourceCarryCapacity());
    loads.BeginResourceDelivery();
    loads.game.RequestSave();
}

// Nothing, if it has only planted.
void TakeCrop(SettlerLoads loads, const PlacedBuilding& plot, const LabourSite::Output& output)
{
    if (output.Amount > 0 && plot.Data->FarmHarvests == 1)
        loads.resident.RecordMemory("First Tended Harvest",
                                    "Resident labor turned planted rows into food for the colony.", 7);
    loads.BeginFarmHarvestDelivery(output.Amount, output.CropName);
}
}

// ---- The table

const LabourSite FarmSite{
    .Work = Doing::Farming,
    .NoRoute = "No safe route to farm",
    .Unreachable = "Farm plot became unreachable",
    .HappinessPerSecond = -0.15f,
    .Goods = ResourceKind::Food,
    .IsLeftInPeace = true,
    .Claim = [](const VantrethGame& game, SettlerAgent& worker) -> WorkSite {
        WorkSite plot;
        if (game.Agriculture) game.Agriculture->TryClaimWork(&worker, plot.Building, plot.Approach);
        return plot;
    },
    .IsClaimValid = IsClaimValid<&VantrethGame::Agriculture>,
    .Release = Release<&VantrethGame::Agriculture>,
    .FindApproach = WorkSites::FindApproach,
    .Assignment = [](const VantrethGame&, const PlacedBuilding& plot) -> std::string {
        return plot.Data && IsReady(plot) ? "Assigned to harvest a mature farm plot" : "Assigned to plant a farm plot";
    },
    .TravelText = [](const VantrethGame&, const PlacedBuilding& plot) -> std::string {
        return IsReady(plot) ? "Walking to mature crops" : "Walking to the seed rows";
    },
    .FirstText =
        [](const PlacedBuilding& plot) {
            return IsReady(plot) ? "Walking to harvest crops" : "Walking to plant crops";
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
    .Experience = [](const PlacedBuilding& plot) { return IsReady(plot) ? 5 : 3; },
};

const LabourSite WorkshopSite{
    .Work = Doing::Crafting,
    .NoRoute = "No safe route to Workshop",
    .Unreachable = "Workshop became unreachable",
    .HappinessPerSecond = -0.16f,
    .IsAlwaysTold = true,
    .Claim = Claim<&VantrethGame::Production>,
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
    .Work = Doing::Researching,
    .NoRoute = "No safe route to Research Table",
    .Unreachable = "Research Table became unreachable",
    .HappinessPerSecond = -0.11f,
    .IsAlwaysTold = true,
    .Claim = Claim<&VantrethGame::Research>,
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
    .Experience = [](const PlacedBuilding&) { return 7; },
};

const LabourSite KitchenSite{
    .Work = Doing::Cooking,
    .NoRoute = "No safe route to Kitchen",
    .Unreachable = "Kitchen became unreachable",
    .HappinessPerSecond = -0.11f,
    .EnergyPerSecond = -0.025f,
    .Claim = Claim<&VantrethGame::Cooking>,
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

const LabourSite LumberCampSite{
    .Work = Doing::Chopping,
    .NoRoute = "No safe route to extraction site",
    .Unreachable = "Extraction site became unreachable",
    .HappinessPerSecond = -0.2f,
    .EnergyPerSecond = -0.05f,
    .Goods = ResourceKind::Wood,
    .Claim = ClaimExtraction<ResourceKind::Wood>,
    .IsClaimValid = IsClaimValid<&VantrethGame::Extraction>,
    .Release = Release<&VantrethGame::Extraction>,
    .FindApproach = WorkSites::FindApproach,
    .Assignment = [](const VantrethGame&, const PlacedBuilding&) -> std::string {
        return "Assigned to a Lumber Camp shift";
    },
    .TravelText = [](const VantrethGame&, const PlacedBuilding&) -> std::string {
        return "Walking to the Lumber Camp";
    },
    .Percent = ExtractionPercent,
    .WorkText = [](std::string& text, const VantrethGame&, const PlacedBuilding&,
                   int percent) { Refill(text, "Chopping timber at camp {0}%", percent); },
    .Contribute = ContributeToExtraction,
};

const LabourSite QuarrySite{
    .Work = Doing::Mining,
    .NoRoute = "No safe route to extraction site",
    .Unreachable = "Extraction site became unreachable",
    .HappinessPerSecond = -0.2f,
    .EnergyPerSecond = -0.05f,
    .Goods = ResourceKind::Stone,
    .Claim = ClaimExtraction<ResourceKind::Stone>,
    .IsClaimValid = IsClaimValid<&VantrethGame::Extraction>,
    .Release = Release<&VantrethGame::Extraction>,
    .FindApproach = WorkSites::FindApproach,
    .Assignment = [](const VantrethGame&, const PlacedBuilding&) -> std::string {
        return "Assigned to a Stone Quarry shift";
    },
    .TravelText = [](const VantrethGame&, const PlacedBuilding&) -> std::string {
        return "Walking to the Stone Quarry";
    },
    .Percent = ExtractionPercent,
    .WorkText = [](std::string& text, const VantrethGame&, const PlacedBuilding&,
                   int percent) { Refill(text, "Mining stone at quarry {0}%", percent); },
    .Contribute = ContributeToExtraction,
};

const LabourSite WellSite{
    .Work = Doing::DrawingWater,
    .NoRoute = "No safe route to Water Well",
    .Unreachable = "Water Well became unreachable",
    .HappinessPerSecond = -0.12f,
    .EnergyPerSecond = -0.035f,
    .Goods = ResourceKind::Water,
    .IsLeftInPeace = true,
    .Claim = Claim<&VantrethGame::Hydration>,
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
            return game.Hydration->ContributeWork(&well, &worker, seconds, output.IsCompleted, output.Amount,
                                                  output.Result);
        },
};

SettlerWorkplace::SettlerWorkplace(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), game(*state.Game)
{}

// ---- Beginning: the claim is held already; whoever claimed gives it back if this fails

bool SettlerWorkplace::BeginSiteWork(const LabourSite& site, const WorkSite& place)
{
    if (!SettlerWalk(resident).TakeWayTo(place.Approach->Grid())) return false;
    ReleaseAllWork();
    WorkplaceClaim& claim = state.Workplace;
    claim.Begin(Time::Scaled() + FirstPathSeconds);
    claim.Site = &site;
    claim.Building = place.Building;
    claim.TravelText = site.TravelText(game, *place.Building);
    state.GoesTo(site.Work, site.FirstText ? site.FirstText(*place.Building) : claim.TravelText);
    return true;
}

// ---- One frame

void SettlerWorkplace::UpdateSiteWork()
{
    WorkplaceClaim& claim = state.Workplace;
    const LabourSite& site = *claim.Site;
    PlacedBuilding* building = claim.Building;
    if (!site.IsClaimValid(game, *building, resident)) return LeaveSite(*this, {});
    if (state.Way.IsUnderWay()) return SettlerWalk(resident).MoveAlongPath(site.Work, claim.TravelText);

    const Vector3 way = building->Object().Position() - resident.Object().Position();
    if (glm::length(way) > SiteReach && Time::Scaled() >= claim.NextPathTime)
    {
        claim.NextPathTime = Time::Scaled() + PathSeconds;
        const WorldTile* approach = site.FindApproach(game, *building, resident);
        if (!approach) LeaveSite(*this, {Doing::Other, site.Unreachable});
        else if (!SettlerWalk(resident).TakeWayTo(approach->Grid())) LeaveSite(*this, {Doing::Other, site.NoRoute});
        return;
    }

    const float seconds = static_cast<float>(Time::ScaledStep());
    SettlerWalk(resident).TurnTo(building->Object().Position());
    const int percent = site.Percent(game, *building);
    state.Does(site.Work,
               claim.WorkText.For(percent, [&](std::string& text) { site.WorkText(text, game, *building, percent); }));
    resident.AddHappiness(site.HappinessPerSecond * seconds);
    resident.AddEnergy(site.EnergyPerSecond * seconds);

    const int experience = site.Experience(*building);
    LabourSite::Output output;
    if (!site.Contribute(game, *building, resident, seconds * resident.GetWorkPace(), output)) return LeaveSite(*this);
    if (!output.IsCompleted) return;

    resident.AddExperience(experience);
    LeaveSite(*this, {Doing::Other, output.Result});
    if (!site.IsAlwaysTold) game.Report(output.Result);
    // A Workshop finishes one piece after the other while the player reads a page.
    else if (site.Work == Doing::Crafting) game.SayBetweenPages(output.Result);
    else game.Say(output.Result);
    // From field to field there is no pause.
    if (site.Goods == ResourceKind::Food) return TakeCrop(SettlerLoads(resident), *building, output);
    state.NextJobCheck = Time::Scaled() + NextJobSeconds;
    if (site.Goods) TakeLoad(SettlerLoads(resident), *site.Goods, output.Amount);
}
}
