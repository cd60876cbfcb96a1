#include "tests/game/residents/IdleWatch.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/FarmPlotStage.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/ResidentRoutine.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace Vantreth
{
namespace
{
constexpr double StandstillSeconds = 120;
constexpr double TurnSeconds = 60;
constexpr double UndoneSeconds = 120;
constexpr double UnbuiltSeconds = 60;
constexpr double SingleLoadSeconds = 40;
constexpr float LowNeed = 15;
constexpr int LargestLoad = 14;
constexpr double SlowestTurnSeconds = 10;
// Steps aside, for somebody who passes.
constexpr int SmallStep = 1;

enum NeedRow
{
    Hungry,
    Thirsty,
    Cold,
    Exhausted,
    Weak,
    Ill,
    NeedCount
};
struct Need
{
    const char* Name;
    // Whoever lacks something as long as that has been left alone with it.
    double Seconds;
    // None for weakness and illness, which have limits of their own.
    float SettlerSaveData::*Value = nullptr;
};
constexpr Need Needs[NeedCount] = {{"hungry", 300, &SettlerSaveData::Hunger},
                                   {"thirsty", 300, &SettlerSaveData::Thirst},
                                   {"cold", 300, &SettlerSaveData::Warmth},
                                   {"exhausted", 300, &SettlerSaveData::Energy},
                                   {"too weak to work", 300},
                                   {"severely ill outdoors", 60}};

enum ReportRow
{
    Standstill = NeedCount,
    Turns,
    Relapse
};

int Distance(GridPosition a, GridPosition b) { return std::max(std::abs(a.X - b.X), std::abs(a.Z - b.Z)); }
GridPosition TileOf(const SettlerAgent& resident) { return WorldGrid::WorldToGrid(resident.Object().Position()); }
bool IsUnclaimed(const std::string& claim, const SettlerAgent& resident)
{
    return IsBlank(claim) || claim == resident.SettlerId();
}

bool IsSeverelyIll(const SettlerAgent& resident)
{
    return !SettlerAgent::CanSafelyPerformRoutineWork(100, resident.IsIll(), resident.IllnessSeverity());
}

ResourceKind CarriedKind(const SettlerAgent& resident)
{
    return resident.CarriedGameFood() > 0 ? ResourceKind::Food : resident.CarriedResourceKind();
}

const void* WorkplaceOf(const SettlerAgent& resident)
{
    const SettlerState& state = SettlerState::Of(resident);
    if (state.CurrentJob) return state.CurrentJob.Get();
    return state.Workplace.Building.Get();
}

// The label shows the old ones a little longer.
bool IsChangingItsWords(const SettlerAgent& resident)
{
    return resident.PresentedActivity() != resident.CurrentActivity();
}

// Progress in it is no other activity.
std::string WithoutNumbers(std::string text)
{
    std::erase_if(text, [](unsigned char letter) { return std::isdigit(letter); });
    return text;
}
}

// ---- What there is to do

bool IdleWatch::CanReach(const SettlerAgent& resident, GridPosition tile) const
{
    return game.World->Map().HasWayBeside(TileOf(resident), tile, TileMap::Closed);
}

// Nobody stands in a tree while it works at another one.
bool IdleWatch::CanReach(const SettlerAgent& resident, const ResourceNode& node) const
{
    const GridPosition middle = node.Tile()->Grid();
    return std::ranges::any_of(WorldGrid::ResourceWorkOffsets, [&](GridPosition offset) {
        const GridPosition tile{middle.X + offset.X, middle.Z + offset.Z};
        return !game.World->Map().Has(tile, TileMap::ClosedToWorkers) &&
               game.World->HasWay(resident.Object().Position(), tile);
    });
}

template <class Test>
const PlacedBuilding* IdleWatch::FindReachable(const SettlerAgent& resident, BuildingKind kind, Test test) const
{
    for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
        if (building && building->Kind() == kind && building->IsComplete() && test(*building->Data) &&
            CanReach(resident, building->Tile->Grid()))
            return building;
    return nullptr;
}

const PlacedBuilding* IdleWatch::FindReachable(const SettlerAgent& resident, BuildingKind kind) const
{
    return FindReachable(resident, kind, [](const BuildingSaveData&) { return true; });
}

const PlacedBuilding* IdleWatch::FindRipeField(const SettlerAgent& resident) const
{
    return FindReachable(resident, BuildingKind::Farm, [&](const BuildingSaveData& field) {
        return field.FarmStage == FarmPlotStage::ReadyToHarvest && IsUnclaimed(field.AssignedFarmerId, resident) &&
               game.Logistics->HasRoomForHarvest(game.Agriculture->HarvestYield(field.FarmCrop));
    });
}

const PlacedBuilding* IdleWatch::FindReadyWell(const SettlerAgent& resident) const
{
    return FindReachable(resident, BuildingKind::Well, [&](const BuildingSaveData& well) {
        return !well.WellPaused && well.WellCooldownEndsUnix <= Time::Utc() &&
               IsUnclaimed(well.AssignedWaterWorkerId, resident);
    });
}

bool IdleWatch::CanBringHome(const SettlerAgent& resident, ResourceKind kind) const
{
    return game.Logistics->CanStore(kind) && FindReachable(resident, BuildingKind::Stockpile);
}

bool IdleWatch::CanGather(const SettlerAgent& resident, ResourceKind kind) const
{
    if (!CanBringHome(resident, kind)) return false;
    return std::ranges::any_of(game.World->ActiveResourceNodes(), [&](const auto& entry) {
        const ResourceNode& node = *entry.second;
        return node.Kind() == kind && !node.IsQueued() && !node.IsDepleted() && !node.Tile()->Locked() &&
               CanReach(resident, node);
    });
}

std::string IdleWatch::FindSiteWork(const SettlerAgent& resident) const
{
    const SettlerWorkFocus duty = resident.WorkFocus();
    const bool isUndeliverable = CarriesLoad(resident);
    // Until there is work in its duty. Only trees and stones never run out.
    const bool hasPriorities = duty != SettlerWorkFocus::Wood && duty != SettlerWorkFocus::Stone;
    const auto wants = [&](SettlerWorkFocus wanted, ResidentJobKind job) {
        return duty == wanted || (hasPriorities && resident.GetJobPriority(job) > 0);
    };
    const auto isFree = [&](const std::string& worker) { return IsUnclaimed(worker, resident); };

    if (wants(SettlerWorkFocus::Cooking, ResidentJobKind::Cooking) && game.Cooking->HasAvailableWork() &&
        isFree(game.Cooking->ActiveCookId()) &&
        (game.Cooking->HasActiveBatch() || game.Inventory->Get(ResourceKind::Food) >= 8) &&
        FindReachable(resident, BuildingKind::Kitchen))
        return "the Kitchen waits for a cook";
    if (wants(SettlerWorkFocus::Industry, ResidentJobKind::Crafting))
    {
        if (game.Research->HasAvailableWork() && IsBlank(game.Research->ActiveWorkerId()) &&
            FindReachable(resident, BuildingKind::ResearchTable))
            return "a discovery waits at the Research Table";
        if (game.Production->HasAvailableWork() && IsBlank(game.Production->ActiveWorkerId()) &&
            FindReachable(resident, BuildingKind::Workshop))
            return "a project waits in the Workshop";
    }
    // Nothing more fits into full hands.
    if (isUndeliverable) return {};

    if (wants(SettlerWorkFocus::Farming, ResidentJobKind::Farming))
    {
        if (CanBringHome(resident, ResourceKind::Food) && FindRipeField(resident)) return "a field is ripe";
        if (FindReachable(resident, BuildingKind::Farm, [&](const BuildingSaveData& field) {
                return field.FarmStage == FarmPlotStage::AwaitingPlanting && isFree(field.AssignedFarmerId);
            }))
            return "a field waits for its seed";
    }
    if (wants(SettlerWorkFocus::Water, ResidentJobKind::Water) && CanBringHome(resident, ResourceKind::Water) &&
        FindReadyWell(resident))
        return "a Water Well is ready";
    if (wants(SettlerWorkFocus::Wood, ResidentJobKind::Wood) && CanGather(resident, ResourceKind::Wood))
        return "trees stand within reach";
    if (wants(SettlerWorkFocus::Stone, ResidentJobKind::Stone) && CanGather(resident, ResourceKind::Stone))
        return "stones lie within reach";
    return {};
}

std::string IdleWatch::FindWork(const SettlerAgent& resident) const
{
    const bool builds =
        resident.WorkFocus() != SettlerWorkFocus::None || resident.GetJobPriority(ResidentJobKind::Construction) > 0;
    if (builds)
    {
        for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
            if (building && building->IsBlueprint() && IsUnclaimed(building->Data->AssignedBuilderId, resident) &&
                CanReach(resident, building->Tile->Grid()))
                return Fill("a {0} is planned", BuildingSystem::DisplayName(building->Kind()));
        for (const RoofPlanSaveData& roof : game.World->CaptureRoofPlans())
            if (IsUnclaimed(roof.AssignedBuilderId, resident) && CanReach(resident, WorldGrid::FromTileId(roof.Id)))
                return "a roof is planned";
    }
    if (!CarriesLoad(resident))
        for (const auto& job : game.JobBoard->Jobs())
            if (job->Target && !job->ClaimedBy && CanBringHome(resident, job->Target->Kind()) &&
                CanReach(resident, *job->Target))
                return job->Target->Kind() == ResourceKind::Wood ? "a tree is marked" : "a stone is marked";
    return FindSiteWork(resident);
}

bool IdleWatch::HasFreeBed(const SettlerAgent& resident) const
{
    return std::ranges::any_of(game.Housing->Slots(), [&](const ResidentHousingSlot& bed) {
        return (!bed.Occupant || bed.Occupant == &resident) &&
               CanReach(resident, GridPosition{bed.Building->X, bed.Building->Z});
    });
}

std::string IdleWatch::FindHelp(const SettlerAgent& resident, int need) const
{
    // Rest helps against weakness, and food and water let it.
    const bool isWellEnough = need == Weak || resident.CanAcceptRoutineWorkOrder();
    const auto isStored = [&](ResourceKind kind) { return game.Inventory->Get(kind) > 0; };
    if (need == Hungry || need == Weak)
    {
        if (isStored(ResourceKind::Food)) return "food is stored";
        if (game.Cooking->TotalPreparedServings() > 0) return "a meal is ready";
        if (isWellEnough && FindRipeField(resident)) return "a field is ripe";
    }
    if (need == Thirsty || need == Weak)
    {
        if (isStored(ResourceKind::Water)) return "water is stored";
        if (isWellEnough && FindReadyWell(resident)) return "a Water Well is ready";
    }
    if (need == Cold && game.Warmth->IsFueled() && FindReachable(resident, BuildingKind::Hearth)) return "a fire burns";
    if ((need == Exhausted || need == Ill) && HasFreeBed(resident)) return "a bed is free";
    return {};
}

// ---- What somebody is about

double IdleWatch::WorkDoneAt(const PlacedBuilding& building) const
{
    const BuildingSaveData& record = *building.Data;
    double done = record.DeliveryWork + record.ConstructionWork + record.ConstructionProgress +
                  record.FarmWorkProgress + record.ResourceSiteWork + record.WellWork;
    if (record.Kind == BuildingKind::Workshop) done += game.Production->ActiveProgress();
    if (record.Kind == BuildingKind::ResearchTable) done += game.Research->ActiveProgress();
    if (record.Kind == BuildingKind::Kitchen)
        done += game.Cooking->ActiveProgressPercent() + game.Cooking->BatchesCompleted();
    return done;
}

double IdleWatch::WorkDoneBy(const SettlerAgent& resident) const
{
    const SettlerState& state = SettlerState::Of(resident);
    double done = resident.CarriedGameFood() + resident.CarriedResourceAmount() + state.GatherTimer +
                  state.LastNaturalHarvestImpactAt + state.NextAttackTime;
    if (const PlacedBuilding* workplace = state.Workplace.Building) done += WorkDoneAt(*workplace);
    if (state.Workplace.RoofPlanId)
        if (const RoofPlanSaveData* roof = game.World->FindRoofPlan(*state.Workplace.RoofPlanId)) done += roof->Work;
    if (const WildlifeCarcass* carcass = state.HarvestTarget) done += carcass->HarvestProgress();
    return done;
}

bool IdleWatch::IsAtRest(const SettlerAgent& resident) const
{
    const SettlerState& state = SettlerState::Of(resident);
    return resident.IsOnExpedition() || resident.CurrentScheduleMode() == ResidentScheduleMode::Recreation ||
           state.IsAtRest();
}

bool IdleWatch::IsWorkingHour(const SettlerAgent& resident) const
{
    const ResidentScheduleMode mode = resident.CurrentScheduleMode();
    return mode == ResidentScheduleMode::Work || mode == ResidentScheduleMode::Unrestricted;
}

bool IdleWatch::IsFree(const SettlerAgent& resident) const
{
    const SettlerState& state = SettlerState::Of(resident);
    return !IsAtRest(resident) && IsWorkingHour(resident) && resident.CanAcceptRoutineWorkOrder() &&
           !state.Workplace.IsHeld() && !state.CurrentJob && !resident.HasCombatTarget() && !state.HarvestTarget &&
           !CarriesDeliverableLoad(resident) && !state.Way.IsWalk();
}

// ---- The verdicts

bool IdleWatch::IsExcused(const SettlerAgent& resident, std::string& missed) const
{
    if (!resident.CanAcceptRoutineWorkOrder()) missed = "it needs rest";
    else if (IsWorkingHour(resident)) missed = FindWork(resident);
    else if (HasFreeBed(resident)) missed = "a bed is free";
    if (!missed.empty()) return false;

    // What it says must be true, too.
    const std::string sentence = resident.PresentedActivity();
    const auto says = [&](const char* part) { return sentence.find(part) != std::string::npos; };
    const auto has = [&](BuildingKind kind) { return game.Buildings->HasBuilding(kind); };
    if (says("Seeking")) missed = "there is nothing to seek";
    else if (says("Waiting for a Water Well") && has(BuildingKind::Well)) missed = "there is one";
    else if (says("Waiting for a Kitchen") && has(BuildingKind::Kitchen)) missed = "there is one";
    else if (says("Waiting for a Research Table") && has(BuildingKind::ResearchTable)) missed = "there is one";
    else if (says("Waiting for a Workshop") && has(BuildingKind::Workshop)) missed = "there is one";
    else if (says("Waiting for a farm plot") && has(BuildingKind::Farm)) missed = "there is one";
    else if ((says("active Research Table worker") && IsBlank(game.Research->ActiveWorkerId())) ||
             (says("active Workshop worker") && IsBlank(game.Production->ActiveWorkerId())) ||
             (says("active Kitchen cook") && IsBlank(game.Cooking->ActiveCookId())))
        missed = "nobody works there";
    else if (says("Build a Stockpile") && has(BuildingKind::Stockpile)) missed = "there is one";
    else if (says("No way to the Stockpile") &&
             FindReachable(resident, BuildingKind::Stockpile, [&](const BuildingSaveData& stockpile) {
                 return ColonyLogisticsSystem::RemainingCapacity(stockpile) > 0 &&
                        ColonyLogisticsSystem::Accepts(stockpile, CarriedKind(resident));
             }))
        missed = "there is a way";
    else if (says("Exhausted") && resident.Energy() > TiringEnergy + 1) missed = "it is not";
    else if (says("Storage is full") && game.Logistics->TotalStored() + LargestLoad <= game.Logistics->TotalCapacity())
        missed = "there is room";
    return missed.empty();
}

std::string IdleWatch::Tell(const SettlerAgent& resident) const
{
    const GridPosition tile = TileOf(resident);
    const int minutes = static_cast<int>(game.Atmosphere->TimeOfDay() * 24 * 60);
    return Fill("Tile ({0}, {1}), day {2}, {3:00}:{4:00}. \"{5}\"", tile.X, tile.Z, game.Atmosphere->DayNumber(),
                minutes / 60, minutes % 60, resident.PresentedActivity());
}

void IdleWatch::Report(const SettlerAgent& resident, const std::string& what)
{
    findings.push_back(Fill("{0} {1}. {2}", resident.DisplayName(), what, Tell(resident)));
}

std::string IdleWatch::TellAll() const
{
    std::string text = Fill("Food {0}, water {1}\n", game.Inventory->Get(ResourceKind::Food),
                            game.Inventory->Get(ResourceKind::Water));
    for (const SettlerAgent* resident : game.Settlers())
    {
        if (!resident) continue;
        const SettlerSaveData& record = resident->Record;
        text +=
            Fill("    {0}: health {1:0}, illness {2:0}, hunger {3:0}, thirst {4:0}, energy {5:0}, warmth {6:0}, "
                 "load {7}. {8}\n",
                 record.DisplayName, record.Health, record.IllnessSeverity, record.Hunger, record.Thirst, record.Energy,
                 record.Warmth, record.CarriedResourceAmount + record.CarriedGameFood, Tell(*resident));
    }
    return text;
}

void IdleWatch::LookForStandstill(SettlerAgent& resident, Watched& watched)
{
    const double now = Time::Scaled();
    const GridPosition tile = TileOf(resident);
    const double workDone = WorkDoneBy(resident);
    const void* workplace = WorkplaceOf(resident);
    // Whoever only comes to another workplace has done nothing yet.
    const bool hasWorked = workDone != watched.WorkDone && workplace == watched.Workplace;
    const bool isBusy = Distance(tile, watched.Anchor) > SmallStep || hasWorked;
    watched.WorkDone = workDone;
    watched.Workplace = workplace;
    // Work and breaks in turn are no flipping.
    if (hasWorked || IsAtRest(resident)) watched.InTurnSince = now, watched.Turns = 0;
    if (isBusy) watched.Anchor = tile;
    std::string missed;
    if (isBusy) watched.StillSince = now;
    // A rest in between changes nothing, nor does what can still be read of it for a moment.
    else if (IsAtRest(resident)) watched.StillSince += LookSeconds;
    else if (IsExcused(resident, missed))
        watched.StillSince = IsChangingItsWords(resident) ? watched.StillSince + LookSeconds : now;
    if (missed.empty()) return;
    if (now - watched.StillSince < StandstillSeconds || std::exchange(watched.IsReported[Standstill], true)) return;
    Report(resident, "stands still, though " + missed);
}

bool IdleWatch::Lacks(const SettlerAgent& resident, int need) const
{
    if (resident.IsOnExpedition()) return false;
    if (const auto value = Needs[need].Value) return resident.Record.*value < LowNeed;
    // Whoever rests grows stronger, but not on an empty stomach.
    if (need == Weak)
        return !SettlerAgent::CanSafelyPerformRoutineWork(resident.Health(), false, 0) &&
               (!IsAtRest(resident) || std::min(resident.Hunger(), resident.Thirst()) < LowNeed);
    // Whoever lies in bed or by the fire has what it needs. A load that can be delivered goes before that.
    const ResidentPause& pause = SettlerState::Of(resident).Pause;
    return IsSeverelyIll(resident) && !CarriesDeliverableLoad(resident) && !resident.IsSleeping() &&
           !(pause.Is == ResidentPause::Kind::Warmth && pause.IsOn());
}

void IdleWatch::LookForNeeds(SettlerAgent& resident, Watched& watched)
{
    const double now = Time::Scaled();
    for (int need = 0; need < NeedCount; ++need)
    {
        const std::string help = Lacks(resident, need) ? FindHelp(resident, need) : "";
        if (help.empty()) watched.LowSince[need] = now;
        if (now - watched.LowSince[need] < Needs[need].Seconds || std::exchange(watched.IsReported[need], true))
            continue;
        Report(resident, Fill("stays {0}, though {1}", Needs[need].Name, help));
    }

    const bool isSevere = IsSeverelyIll(resident);
    if (!resident.IsIll()) watched.Relapses = 0;
    else if (isSevere && !watched.IsSeverelyIll) ++watched.Relapses;
    watched.IsSeverelyIll = isSevere;
    // A single load, or a fight, cannot always wait.
    const bool isAtWork = SettlerState::Of(resident).CurrentJob || SettlerState::Of(resident).Workplace.IsHeld();
    watched.WorkedIllSeconds = watched.Relapses > 0 ? watched.WorkedIllSeconds + isAtWork * LookSeconds : 0;
    if (watched.Relapses > 1 && watched.WorkedIllSeconds > SingleLoadSeconds &&
        !std::exchange(watched.IsReported[Relapse], true))
        Report(resident, "got up before it was well, and is severely ill again");
}

void IdleWatch::LookForTurns(SettlerAgent& resident, Watched& watched)
{
    const double now = Time::Scaled();
    const std::string activity = WithoutNumbers(resident.PresentedActivity());
    if (activity != watched.Activity)
    {
        // Only the same two, one after the other.
        if (activity != watched.ActivityBefore)
        {
            watched.InTurnSince = now;
            watched.Turns = 0;
        }
        ++watched.Turns;
        watched.ActivityBefore = std::exchange(watched.Activity, activity);
    }
    const double length = now - watched.InTurnSince;
    if (length < TurnSeconds || watched.Turns * SlowestTurnSeconds < length ||
        std::exchange(watched.IsReported[Turns], true))
        return;
    Report(resident, Fill("flips between \"{0}\" and \"{1}\"", watched.ActivityBefore, watched.Activity));
}

bool IdleWatch::CanBuildItsHome(const SettlerAgent& resident) const
{
    return !game.Housing->IsHoused(resident) && resident.CanAcceptRoutineWorkOrder() && !resident.HasCombatTarget() &&
           !CarriesDeliverableLoad(resident) && !resident.IsOnExpedition();
}

template <class Test>
void IdleWatch::LookForUndone(const std::string& name, GridPosition tile, double workDone, bool isTouched, Test canCome)
{
    const double now = Time::Scaled();
    Undone& plan = plans[Fill("{0} at ({1}, {2})", name, tile.X, tile.Z)];
    const SettlerAgent* idler = nullptr;
    for (const SettlerAgent* resident : game.Settlers())
        if (!idler && resident && CanReach(*resident, tile) && canCome(*resident)) idler = resident;
    if (isTouched || workDone != plan.WorkDone) plan.Since = now;
    // Only the time counts in which somebody could have come.
    else if (!idler) plan.Since += LookSeconds;
    plan.WorkDone = workDone;
    // One of a kind is enough.
    if (!idler || now - plan.Since < UndoneSeconds || !reported.insert(name).second) return;
    Report(*idler, Fill("could come, and nobody touches {0} at ({1}, {2})", name, tile.X, tile.Z));
}

void IdleWatch::LookForUndone()
{
    const auto isOnItsWay = [&](const std::string& id) {
        return std::ranges::any_of(game.Settlers(), [&](const SettlerAgent* resident) {
            return resident && resident->SettlerId() == id && !IsAtRest(*resident) && resident->IsTraversingPath();
        });
    };
    for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
        if (building && building->IsBlueprint())
            LookForUndone("the planned " + BuildingSystem::DisplayName(building->Kind()), building->Tile->Grid(),
                          WorkDoneAt(*building), isOnItsWay(building->Data->AssignedBuilderId),
                          [&](const SettlerAgent& resident) {
                              return IsFree(resident) ||
                                     (building->Kind() == BuildingKind::Shelter && CanBuildItsHome(resident));
                          });
    for (const auto& job : game.JobBoard->Jobs())
        if (job->Target)
            LookForUndone(job->Target->Kind() == ResourceKind::Wood ? "the marked tree" : "the marked stone",
                          job->Target->Tile()->Grid(), job->Target->Remaining(), job->ClaimedBy,
                          [&](const SettlerAgent& resident) {
                              return IsFree(resident) && !CarriesLoad(resident) && CanReach(resident, *job->Target) &&
                                     CanBringHome(resident, job->Target->Kind());
                          });
}

// Nobody has to come: it is sown again as soon as there is seed.
void IdleWatch::LookForFallowFields()
{
    const int spared = static_cast<int>(people.size());
    const bool hasSeed = game.Inventory->Get(ResourceKind::Food) >= AgricultureSystem::SeedFoodCost + spared &&
                         game.Inventory->Get(ResourceKind::Water) >= AgricultureSystem::PlantingWaterCost + spared;
    const bool isFallow = hasSeed && game.Agriculture->AutoReplant() && game.Agriculture->FallowCount() > 0;
    if (!isFallow) fallowSince = Time::Scaled();
    if (Time::Scaled() - fallowSince < UndoneSeconds || !reported.insert("fallow").second) return;
    findings.push_back(
        Fill("{0} fields lie fallow, though there is seed, and AUTO-REPLANT is on", game.Agriculture->FallowCount()));
}

bool IdleWatch::IsBuilding(const SettlerAgent& resident) const
{
    const WorkplaceClaim& claim = SettlerState::Of(resident).Workplace;
    return (claim.Blueprint() || claim.RoofPlanId) && !resident.HasCombatTarget();
}

bool IdleWatch::CouldBuild(const SettlerAgent& resident) const
{
    const SettlerState& state = SettlerState::Of(resident);
    const bool gathers = state.CurrentJob && !IsAtRest(resident) && IsWorkingHour(resident) &&
                         resident.CanAcceptRoutineWorkOrder() && !resident.HasCombatTarget();
    const auto isForOthers = [](const SettlerAgent* other) {
        return other && other->WorkFocus() == SettlerWorkFocus::None;
    };
    const bool isGatherer =
        resident.WorkFocus() == SettlerWorkFocus::Wood || resident.WorkFocus() == SettlerWorkFocus::Stone;
    const bool isAsked = resident.WorkFocus() == SettlerWorkFocus::None ||
                         (isGatherer && std::ranges::none_of(game.Settlers(), isForOthers));
    return isAsked && resident.GetJobPriority(ResidentJobKind::Construction) > 0 && (gathers || IsFree(resident));
}

// However many trees are marked, what has been paid for is begun soon.
void IdleWatch::LookForBuilders()
{
    std::vector<GridPosition> plans;
    for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
        if (building && building->IsBlueprint()) plans.push_back(building->Tile->Grid());
    for (const RoofPlanSaveData& roof : game.World->CaptureRoofPlans()) plans.push_back(WorldGrid::FromTileId(roof.Id));

    const SettlerAgent* idler = nullptr;
    bool isBuilding = plans.empty();
    for (const SettlerAgent* resident : game.Settlers())
    {
        if (!resident) continue;
        isBuilding = isBuilding || IsBuilding(*resident);
        const auto isInReach = [&](GridPosition plan) { return CanReach(*resident, plan); };
        if (!idler && CouldBuild(*resident) && std::ranges::any_of(plans, isInReach)) idler = resident;
    }
    if (isBuilding) unbuiltSeconds = 0;
    else if (idler) unbuiltSeconds += LookSeconds;
    if (!idler || unbuiltSeconds < UnbuiltSeconds || !reported.insert("unbuilt").second) return;
    Report(*idler, Fill("could build, and nobody does, though there are {0} plans", plans.size()));
}

void IdleWatch::Look()
{
    for (SettlerAgent* resident : game.Settlers())
    {
        if (!resident) continue;
        const auto [found, isNew] = people.try_emplace(resident->SettlerId());
        Watched& watched = found->second;
        if (isNew)
        {
            watched.StillSince = watched.InTurnSince = Time::Scaled();
            std::ranges::fill(watched.LowSince, Time::Scaled());
        }
        LookForStandstill(*resident, watched);
        LookForNeeds(*resident, watched);
        LookForTurns(*resident, watched);
    }
    LookForUndone();
    LookForFallowFields();
    LookForBuilders();
}
}
