#include "game/residents/SettlerWorkChoice.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerCombat.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/Lesson.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <limits>

// What a resident does when nobody tells it anything: jobs that the player has marked, then its duty or its priorities.
// Every start claims the work from its owner and gives it back at once if it cannot begin.
namespace Vantreth
{
namespace
{
constexpr double FailedBeginSeconds = 1.5;
constexpr double DutySearchSeconds = 1.5;
// Trees and fields are many.
constexpr double OutdoorDutySearchSeconds = 2;

// From this one on residents gather and hunt by themselves.
constexpr Lesson FirstFreeWork = Lesson::TimeControl;

// Hunting goes on up to so much food in stock, for each priority.
constexpr int HuntingFoodLimits[] = {0, 170, 320, std::numeric_limits<int>::max()};

constexpr Saying NoWayOut{Doing::Waiting, "No way out: move a house or open a gate"};

Saying GuidedWorldOrderActivity(Lesson lesson)
{
    if (lesson != Lesson::Welcome && lesson <= Lesson::Shelter) return SettlerBody::OpeningIdleActivity(lesson);
    return {Doing::Waiting, "Waiting for your world order"};
}

bool IsGatherDuty(SettlerWorkFocus duty) { return duty == SettlerWorkFocus::Wood || duty == SettlerWorkFocus::Stone; }

bool WaitAfterFailedBegin(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    state.NextJobCheck = Time::Scaled() + FailedBeginSeconds;
    return false;
}

// Only while there is room for it. The thirsty draw it with full stores, too.
bool TryStockWater(SettlerAgent& resident)
{
    Saying refusal;
    return SettlerGathering(resident).CanBeginStoredResourceWork(ResourceKind::Water, refusal) &&
           SettlerWorkChoice(resident).TryStart(WellSite);
}

bool TryStartExtraction(SettlerAgent& resident, ResourceKind kind)
{
    return SettlerWorkChoice(resident).TryStart(kind == ResourceKind::Stone ? QuarrySite : LumberCampSite);
}

// ---- Trees, stones and animals

// Only as many set out as there are free places, or everybody who has nothing to do would run for each single one.
bool CanGather(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    Saying& refusal = SettlerState::Of(resident).Refusal;
    if (!SettlerGathering(resident).CanBeginStoredResourceWork(kind, refusal)) return false;
    const auto willBringSome = [&](const SettlerAgent* other) {
        return other && other != &resident && (SettlerState::Of(*other).CurrentJob || CarriesDeliverableLoad(*other));
    };
    if (!game.Logistics || game.Logistics->IsMissingForRoom(kind) || game.Logistics->IsHeapedUp() ||
        std::ranges::count_if(game.Settlers(), willBringSome) < game.Logistics->RoomFor(kind))
        return true;
    refusal = FullStorageActivity;
    return false;
}

bool IsFree(const ResourceNode* tree) { return tree && !tree->IsDepleted() && !tree->IsQueued(); }

bool TryGather(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    const Handle<ResourceNode> left = std::exchange(SettlerState::Of(resident).LeftTree, nullptr);
    ResourceNode* node = IsFree(left) && left->Kind() == kind
                             ? left.Get()
                             : game.World->FindClosestAvailableResource(kind, resident.Object().Position());
    if (!node) return false;
    GatherJob* job = game.JobBoard->Choose(*node, resident);
    if (SettlerGathering(resident).BeginJob(job)) return true;
    game.JobBoard->Leave(job);
    return false;
}

// What it has begun to fell goes before its priorities.
bool TryGoBackToTree(SettlerAgent& resident, const VantrethGame& game)
{
    const ResourceNode* left = SettlerState::Of(resident).LeftTree;
    return IsFree(left) && CanGather(resident, game, left->Kind()) && TryGather(resident, game, left->Kind());
}

ResidentJobKind JobFor(ResourceKind kind)
{
    return kind == ResourceKind::Stone ? ResidentJobKind::Stone : ResidentJobKind::Wood;
}

// A town can always make more room, and would fell the last tree of the island to fill it. What nobody needs, people
// take no faster than it grows back, unless the player wants it before all else.
bool IsSpared(const SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    return game.World->IsRecovering() && game.Logistics && game.Logistics->HasPlenty(kind) &&
           resident.GetJobPriority(JobFor(kind)) < static_cast<int>(ResidentPriorityLevel::High);
}

bool TryStartPriorityResource(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    return CanGather(resident, game, kind) &&
           (TryStartExtraction(resident, kind) || (!IsSpared(resident, game, kind) && TryGather(resident, game, kind)));
}

// After a break it goes back to the tree to which the player has sent it, also beside a Lumber Camp.
bool TryResumeDuty(SettlerAgent& resident, const VantrethGame& game)
{
    GatherJob* job = game.JobBoard->Resume(resident);
    if (!job) return false;
    if (SettlerGathering(resident).BeginJob(job)) return true;
    game.JobBoard->EndDuty(resident);
    game.JobBoard->Leave(job);
    return false;
}

bool TryStartGatherDuty(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    return CanGather(resident, game, kind) &&
           (TryResumeDuty(resident, game) || TryStartExtraction(resident, kind) || TryGather(resident, game, kind));
}

bool TryStartPriorityHunt(SettlerAgent& resident, const VantrethGame& game, int priority)
{
    SettlerState& state = SettlerState::Of(resident);
    std::string answer;
    if (!game.Wildlife || !CanBeginNonHostileHunt(resident, answer) ||
        game.Inventory->Get(ResourceKind::Food) >= HuntingFoodLimits[std::clamp(priority, 0, 3)])
        return false;
    WorldTile* approach = nullptr;
    WildlifeAgent* prey = game.Wildlife->FindNearestReachableHuntable(&resident, approach);
    if (!prey || !SettlerCombat(resident).TryBeginHunt(prey, answer)) return false;
    state.Does(Doing::Hunting, "Priority hunt: " + ToLower(prey->DisplayName));
    return true;
}
}

SettlerWorkChoice::SettlerWorkChoice(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), game(*state.Game)
{}

double SettlerWorkChoice::NextSearch(double seconds) const
{
    constexpr int Moments = 997;
    const double own = static_cast<double>(ChosenPlace(resident.AppearanceSeed(), Moments)) / Moments;
    return (RoundToInt(Time::Scaled() / seconds - own) + 1 + own) * seconds;
}

// ---- What it says while it waits

Saying SettlerWorkChoice::GetIdleActivity() const
{
    if (game.CurrentLesson() <= Lesson::Shelter) return SettlerBody::OpeningIdleActivity(game.CurrentLesson());
    return resident.ShouldPresentFullStorageIdle() ? FullStorageActivity : Saying{};
}

Saying SettlerWorkChoice::WhatStoresRefuse() const
{
    const auto wants = [this](ResidentJobKind job) { return resident.GetJobPriority(job) > 0; };
    Saying refusal = wants(ResidentJobKind::Farming) ? HarvestActivity(game) : Saying{Doing::Waiting, ""};
    const auto ask = [&](ResidentJobKind job, ResourceKind kind) {
        if (refusal.Text.empty() && wants(job)) SettlerGathering(resident).CanBeginStoredResourceWork(kind, refusal);
    };
    ask(ResidentJobKind::Wood, ResourceKind::Wood);
    ask(ResidentJobKind::Stone, ResourceKind::Stone);
    if (game.Hydration && game.Hydration->WellCount() > 0) ask(ResidentJobKind::Water, ResourceKind::Water);
    return refusal;
}

Saying SettlerWorkChoice::WhyThereIsNoWork() const
{
    if (const Saying refusal = WhatStoresRefuse(); !refusal.Text.empty()) return refusal;
    if (IsShutIn()) return NoWayOut;
    const auto spares = [this](ResourceKind kind) {
        return resident.GetJobPriority(JobFor(kind)) > 0 && IsSpared(resident, game, kind);
    };
    if (spares(ResourceKind::Wood)) return {Doing::HavingPlenty, "Resting: plenty of wood"};
    if (spares(ResourceKind::Stone)) return {Doing::HavingPlenty, "Resting: plenty of stone"};
    return {Doing::OutOfWork, "No priority work available"};
}

// Buildings keep it from most of its land. They never cover that much themselves.
bool SettlerWorkChoice::IsShutIn() const
{
    const TileMap& map = game.World->Map();
    const GridPosition here = WorldGrid::WorldToGrid(resident.Object().Position());
    return 2 * map.CountInReach(here, TileMap::Closed) < map.CountInReach(here, TileMap::NoLand);
}

// More room costs wood and stone, and whoever is shut in brings none.
bool SettlerWorkChoice::CannotPayForRoom() const
{
    const auto lacks = [this](ResourceKind kind) { return game.Logistics && game.Logistics->IsMissingForRoom(kind); };
    return (lacks(ResourceKind::Wood) || lacks(ResourceKind::Stone)) && IsShutIn();
}

void SettlerWorkChoice::TellWhatDutyWaitsFor()
{
    using enum Doing;
    const auto canStore = [this](ResourceKind kind) {
        return SettlerGathering(resident).CanBeginStoredResourceWork(kind, state.Refusal);
    };
    const auto has = [this](BuildingKind kind) { return game.Buildings && game.Buildings->HasBuilding(kind); };
    const auto canReach = [this](BuildingKind kind) {
        const auto isOne = [kind](const PlacedBuilding& site) { return site.Kind() == kind; };
        return WorkSites::FindNearest(game, resident, isOne).Building != nullptr;
    };
    if (CannotPayForRoom()) return state.Does(NoWayOut);
    switch (resident.WorkFocus())
    {
    case SettlerWorkFocus::Wood:
        if (!CanGather(resident, game, ResourceKind::Wood)) return state.Does(state.Refusal);
        return state.Does(IsShutIn() ? NoWayOut : Saying{Waiting, "Waiting for wood"});
    case SettlerWorkFocus::Stone:
        if (!CanGather(resident, game, ResourceKind::Stone)) return state.Does(state.Refusal);
        return state.Does(IsShutIn() ? NoWayOut : Saying{Waiting, "Waiting for stone"});
    case SettlerWorkFocus::Farming:
        if (!game.Agriculture || game.Agriculture->FarmCount() == 0)
            return state.Does(Waiting, "Waiting for a farm plot");
        if (const Saying refusal = HarvestActivity(game); !refusal.Text.empty()) return state.Does(refusal);
        if (!canReach(BuildingKind::Farm)) return state.Does(Waiting, "No way to a Farm Plot: open a gate or path");
        return state.Does(WaitingSeated, "Waiting for farm work");
    case SettlerWorkFocus::Water:
        if (!game.Hydration || game.Hydration->WellCount() == 0) return state.Does(Waiting, "Waiting for a Water Well");
        if (game.Hydration->AreAllWellsPaused())
            return state.Does(WaitingSeated,
                              Fill("Waiting — the Water Well{0: is|s are} paused", game.Hydration->WellCount()));
        if (!canStore(ResourceKind::Water)) return state.Does(state.Refusal);
        if (!canReach(BuildingKind::Well)) return state.Does(Waiting, "No way to a Water Well: open a gate or path");
        return state.Does(Waiting, "Waiting for a ready Water Well");
    case SettlerWorkFocus::Industry: {
        const ResearchSystem* research = game.Research;
        const ProductionSystem* production = game.Production;
        const bool hasDiscovery = research && research->HasActiveProject();
        const bool hasProject = production && production->QueueCount() > 0;
        if (hasDiscovery && !IsBlank(research->ActiveWorkerId()))
            return state.Does(WaitingSeated, "Waiting for the active Research Table worker");
        if (hasProject && !IsBlank(production->ActiveWorkerId()))
            return state.Does(WaitingSeated, "Waiting for the active Workshop worker");
        if (hasDiscovery && !has(BuildingKind::ResearchTable))
            return state.Does(Waiting, "Waiting for a Research Table");
        if (hasProject && !has(BuildingKind::Workshop)) return state.Does(Waiting, "Waiting for a Workshop");
        if (hasDiscovery) return state.Does(Waiting, "Waiting for a way to the Research Table");
        if (hasProject) return state.Does(Waiting, "Waiting for a way to the Workshop");
        return state.Does(WaitingSeated, "Waiting for an Industry project");
    }
    case SettlerWorkFocus::Cooking: {
        const CookingSystem* cooking = game.Cooking;
        const bool isCooking = cooking && cooking->HasActiveBatch();
        if (!cooking || !cooking->HasKitchen()) return state.Does(Waiting, "Waiting for a Kitchen");
        if (cooking->Paused()) return state.Does(WaitingSeated, "Waiting — Kitchen cooking is paused");
        if (isCooking && !IsBlank(cooking->ActiveCookId()) && cooking->ActiveCookId() != resident.SettlerId())
            return state.Does(WaitingSeated, "Waiting for the active Kitchen cook");
        if (isCooking) return state.Does(Waiting, "Waiting for a way to the Kitchen");
        if (cooking->TotalPreparedServings() >= cooking->TargetServings())
            return state.Does(WaitingSeated, "Pantry target reached");
        return state.Does(Waiting, "Waiting for Kitchen work");
    }
    case SettlerWorkFocus::None: break;
    }
}

// ---- Claim, then begin

bool SettlerWorkChoice::TryStart(const LabourSite& site)
{
    const WorkSite place = site.Claim(game, resident);
    if (!place.Building) return false;
    if (SettlerWorkplace(resident).BeginSiteWork(site, place)) return true;
    site.Release(game, place.Building, resident);
    return WaitAfterFailedBegin(resident);
}

// Somebody who is hurt, ill or in a fight builds nothing, whatever it holds. Whoever takes a short break goes on soon.
bool SettlerWorkChoice::IsBuilderMissing() const
{
    const bool isPlanned =
        (game.Buildings && game.Buildings->PendingConstructionCount() > 0) || game.World->PendingRoofCount() > 0;
    const auto builds = [](const SettlerAgent* other) {
        const WorkplaceClaim* claim = other ? &SettlerState::Of(*other).Workplace : nullptr;
        return claim && (claim->Blueprint() || claim->RoofPlanId) && !other->HasCombatTarget() &&
               other->CanAcceptRoutineWorkOrder();
    };
    return isPlanned && std::ranges::none_of(game.Settlers(), builds);
}

// Whoever has a duty leaves plans to those without one. But trees and stones never run out: where only people on duty
// could build, one of those who fell or mine does.
bool SettlerWorkChoice::LeavesPlansToOthers() const
{
    const SettlerWorkFocus duty = resident.WorkFocus();
    if (duty == SettlerWorkFocus::None) return false;
    const auto builds = [](const SettlerAgent* other) {
        return other && other->WorkFocus() == SettlerWorkFocus::None && other->CanAcceptRoutineWorkOrder() &&
               !SettlerState::Of(*other).KeepsToItsBed() && other->GetJobPriority(ResidentJobKind::Construction) > 0;
    };
    return !IsGatherDuty(duty) || std::ranges::any_of(game.Settlers(), builds);
}

// With many trees everybody would gather, and what the player has paid for would wait for days.
bool SettlerWorkChoice::TryBuildWhatNobodyBuilds()
{
    return resident.GetJobPriority(ResidentJobKind::Construction) > 0 && IsBuilderMissing() && !LeavesPlansToOthers() &&
           TryBuild();
}

// Whoever starves is soon too weak to hunt.
bool SettlerWorkChoice::TryHuntForItself()
{
    const int priority = resident.GetJobPriority(ResidentJobKind::Hunting);
    return priority > 0 && !CarriesLoad(resident) && game.CurrentLesson() == Lesson::Over && IsHungryInVain() &&
           (TryStartCarcassHarvest() || TryStartPriorityHunt(resident, game, priority));
}

bool SettlerWorkChoice::TryStartWhatComesFirst() { return TryHuntForItself() || TryBuildWhatNobodyBuilds(); }

bool SettlerWorkChoice::TryBuild() { return TryMakeRoom() || TryStartConstruction() || TryStartRoofConstruction(); }

bool SettlerWorkChoice::TryMakeRoom()
{
    const ColonyLogisticsSystem* stores = game.Logistics;
    const bool needsRoom = CarriesLoad(resident) || (stores && stores->TotalStored() >= stores->TotalCapacity());
    return needsRoom && TryStartConstructionOfKind(BuildingKind::Stockpile);
}

bool SettlerWorkChoice::TryStartConstruction()
{
    PlacedBuilding* plan = nullptr;
    return game.Buildings && game.Buildings->TryClaimClosestConstruction(&resident, plan) && TryBegin(plan);
}

bool SettlerWorkChoice::TryStartConstructionOfKind(BuildingKind kind)
{
    PlacedBuilding* plan = nullptr;
    return game.Buildings && game.Buildings->TryClaimClosestConstructionOfKind(&resident, kind, plan) && TryBegin(plan);
}

bool SettlerWorkChoice::TryStartGuidedShelterConstruction()
{
    return TryStartConstructionOfKind(BuildingKind::Shelter);
}

bool SettlerWorkChoice::TryStartRoofConstruction()
{
    int plan = -1;
    WorldTile* approach = nullptr;
    return game.World->TryClaimClosestRoofPlan(&resident, plan, approach) && TryBeginRoof(plan);
}

bool SettlerWorkChoice::TryStartCarcassHarvest()
{
    WildlifeSystem* wildlife = game.Wildlife;
    WildlifeCarcass* carcass = nullptr;
    return wildlife && wildlife->TryClaimClosestCarcass(&resident, carcass) && TryDress(carcass);
}

// ---- Begin what is claimed, or give it back

bool SettlerWorkChoice::TryBegin(PlacedBuilding* plan)
{
    if (SettlerWorkplace(resident).BeginConstruction(plan)) return true;
    game.Buildings->ReleaseConstruction(plan, &resident);
    return WaitAfterFailedBegin(resident);
}

bool SettlerWorkChoice::TryBeginRoof(int plan)
{
    if (SettlerWorkplace(resident).BeginRoofConstruction(plan)) return true;
    game.World->ReleaseRoofPlan(plan, &resident);
    return WaitAfterFailedBegin(resident);
}

bool SettlerWorkChoice::TryDress(WildlifeCarcass* carcass)
{
    if (SettlerCombat(resident).BeginCarcassHarvest(carcass)) return true;
    carcass->Release(&resident);
    return WaitAfterFailedBegin(resident);
}

// ---- Trees and stones

bool SettlerAgent::CanBeginGathering(const ResourceNode& node) const
{
    const VantrethGame* game = state->Game;
    return game && game->World && (!game->Logistics || game->Logistics->CanStore(node.Kind())) &&
           game->World->HasWayToWork(Object().Position(), node);
}

bool SettlerWorkChoice::TryClaimJob()
{
    GatherJobBoard& board = *game.JobBoard;
    GatherJob* job = board.ClaimClosest(resident);
    if (!job) return false;

    if (!SettlerGathering(resident).CanBeginStoredResourceWork(job->Target->Kind(), state.Refusal))
        state.Does(state.Refusal);
    else if (SettlerGathering(resident).BeginJob(job)) return true;
    board.Leave(job);
    return WaitAfterFailedBegin(resident);
}

// ---- The order

bool SettlerWorkChoice::TryGoOnWithOrder()
{
    ResidentOrder& order = state.Order;
    switch (order.Is)
    {
    case ResidentOrder::Kind::None: return false;
    case ResidentOrder::Kind::Build: {
        PlacedBuilding* plan = order.Plan;
        if (!plan || plan->IsComplete()) break;
        return game.Buildings->TryClaimConstruction(&resident, *plan) && TryBegin(plan);
    }
    case ResidentOrder::Kind::Roof: {
        const int plan = WorldGrid::ToTileId(order.Tile);
        if (!game.World->FindRoofPlan(plan)) break;
        return game.World->TryClaimRoofPlan(&resident, plan) && TryBeginRoof(plan);
    }
    case ResidentOrder::Kind::Hunt: {
        WildlifeAgent* animal = order.Animal;
        if (!animal || animal->IsDefeated) break;
        std::string answer;
        SettlerCombat combat(resident);
        if (CarriesLoad(resident) || !combat.CanHunt(animal, answer)) return false;
        combat.BeginHunt(*animal);
        return true;
    }
    case ResidentOrder::Kind::DressGame: {
        WildlifeCarcass* carcass = order.Carcass;
        if (!carcass || carcass->FreshnessSeconds() <= 0) break;
        std::string answer;
        return !CarriesLoad(resident) && carcass->TryClaim(&resident, answer) && TryDress(carcass);
    }
    case ResidentOrder::Kind::Walk:
        if (!SettlerWalk(resident).TryWalkTo(*game.World->GetTile(order.Tile), ResidentWay::Purpose::Order)) break;
        return true;
    }
    state.EndOrder();
    return true;
}

// ---- The day's plan

bool SettlerWorkChoice::TryStartPlannedWork()
{
    if (TryStartWhatComesFirst()) return true;
    // What the player has marked is done whatever the priorities say, and so is the place where a load can be put down.
    const bool hasFreeHands = !CarriesLoad(resident);
    if (hasFreeHands ? TryClaimJob() || TryGoBackToTree(resident, game)
                     : TryStartConstructionOfKind(BuildingKind::Stockpile))
        return true;

    const Lesson lesson = game.CurrentLesson();
    const bool isGuided = lesson < FirstFreeWork && resident.WorkFocus() == SettlerWorkFocus::None;
    const ResourceInventory& stock = *game.Inventory;
    const bool stoneFirst = stock.Get(ResourceKind::Stone) < stock.Get(ResourceKind::Wood);

    const auto tryGather = [this](int level, ResourceKind kind) {
        return resident.GetJobPriority(JobFor(kind)) == level && TryStartPriorityResource(resident, game, kind);
    };
    for (int level = static_cast<int>(ResidentPriorityLevel::High); level > 0; --level)
    {
        const auto wants = [this, level](ResidentJobKind job) { return resident.GetJobPriority(job) == level; };
        if (wants(ResidentJobKind::Construction) && TryBuild()) return true;
        if (hasFreeHands && wants(ResidentJobKind::Hauling) && TryStartCarcassHarvest()) return true;
        if (hasFreeHands && wants(ResidentJobKind::Farming) && TryStart(FarmSite)) return true;
        if (wants(ResidentJobKind::Cooking) && TryStart(KitchenSite)) return true;
        if (wants(ResidentJobKind::Crafting) && (TryStart(ResearchSite) || TryStart(WorkshopSite))) return true;
        if (!hasFreeHands) continue;
        if (wants(ResidentJobKind::Water) && TryStockWater(resident)) return true;
        if (isGuided) continue;
        if (tryGather(level, stoneFirst ? ResourceKind::Stone : ResourceKind::Wood)) return true;
        if (tryGather(level, stoneFirst ? ResourceKind::Wood : ResourceKind::Stone)) return true;
        if (wants(ResidentJobKind::Hunting) && TryStartPriorityHunt(resident, game, level)) return true;
    }

    // Whoever holds a load says so already.
    if (!hasFreeHands) return false;
    const bool isFull = resident.ShouldPresentFullStorageIdle() ||
                        (!CanGather(resident, game, ResourceKind::Wood) && state.Refusal.Is == Doing::LackingRoom);
    const bool hasStockpile = !game.Logistics || game.Logistics->StockpileCount() > 0;
    state.Does(isGuided             ? GuidedWorldOrderActivity(lesson)
               : CannotPayForRoom() ? NoWayOut
               : isFull             ? FullStorageActivity
               : !hasStockpile      ? StorageActivity(DeliveryFailureKind::Build_A_Completed_Stockpile_First, {})
                                    : WhyThereIsNoWork());
    return false;
}

// ---- The duty

bool SettlerWorkChoice::TryStartFocusedJob()
{
    if (game.CurrentLesson() == Lesson::Shelter && TryStartGuidedShelterConstruction()) return true;
    if (TryStartWhatComesFirst() || TryStartDuty() || TryBuildForDuty()) return true;
    const SettlerWorkFocus duty = resident.WorkFocus();
    const bool hasFreeHands = !CarriesLoad(resident);
    // The next project, meal, seed or well may come only after days.
    if (IsGatherDuty(duty) ? hasFreeHands && (TryClaimJob() || TryFetchWhatIsShort()) : TryStartPlannedWork())
        return true;
    if (hasFreeHands) TellWhatDutyWaitsFor();
    const bool isIndoors =
        duty == SettlerWorkFocus::Industry || duty == SettlerWorkFocus::Cooking || duty == SettlerWorkFocus::Water;
    state.NextJobCheck = NextSearch(isIndoors ? DutySearchSeconds : OutdoorDutySearchSeconds);
    return false;
}

// Whoever fells or mines would sit beside full stores until the well and the ripe field were all that was left.
bool SettlerWorkChoice::TryFetchWhatIsShort()
{
    if (!game.Logistics) return false;
    const auto wants = [this](ResidentJobKind job, ResourceKind kind) {
        return resident.GetJobPriority(job) > 0 &&
               (game.Logistics->IsShortOf(kind) || game.Logistics->IsMissingForRoom(kind));
    };
    return (wants(ResidentJobKind::Water, ResourceKind::Water) && TryStart(WellSite)) ||
           (wants(ResidentJobKind::Farming, ResourceKind::Food) && TryStart(FarmSite)) ||
           (wants(ResidentJobKind::Hunting, ResourceKind::Food) &&
            TryStartPriorityHunt(resident, game, resident.GetJobPriority(ResidentJobKind::Hunting))) ||
           (wants(ResidentJobKind::Stone, ResourceKind::Stone) &&
            TryStartPriorityResource(resident, game, ResourceKind::Stone)) ||
           (wants(ResidentJobKind::Wood, ResourceKind::Wood) &&
            TryStartPriorityResource(resident, game, ResourceKind::Wood));
}

bool SettlerWorkChoice::TryStartDuty()
{
    const bool hasFreeHands = !CarriesLoad(resident);
    switch (resident.WorkFocus())
    {
    case SettlerWorkFocus::Industry: return TryStart(ResearchSite) || TryStart(WorkshopSite);
    case SettlerWorkFocus::Cooking: return TryStart(KitchenSite);
    case SettlerWorkFocus::Farming: return hasFreeHands && TryStart(FarmSite);
    case SettlerWorkFocus::Water: return hasFreeHands && TryStockWater(resident);
    case SettlerWorkFocus::Wood: return hasFreeHands && TryStartGatherDuty(resident, game, ResourceKind::Wood);
    case SettlerWorkFocus::Stone: return hasFreeHands && TryStartGatherDuty(resident, game, ResourceKind::Stone);
    case SettlerWorkFocus::None: break;
    }
    return false;
}

// First what the duty itself waits for.
bool SettlerWorkChoice::TryBuildForDuty()
{
    if (TryMakeRoom()) return true;
    const auto build = [this](BuildingKind kind) { return TryStartConstructionOfKind(kind); };
    switch (resident.WorkFocus())
    {
    case SettlerWorkFocus::Farming: return build(BuildingKind::Farm) || TryBuild();
    case SettlerWorkFocus::Water: return build(BuildingKind::Well) || TryBuild();
    case SettlerWorkFocus::Cooking: return build(BuildingKind::Kitchen) || TryBuild();
    case SettlerWorkFocus::Industry:
        return build(BuildingKind::ResearchTable) || build(BuildingKind::Workshop) || TryBuild();
    default: return TryBuild();
    }
}

// ---- What its own body waits for

bool SettlerWorkChoice::IsThirstyInVain() const
{
    return resident.Record.Thirst <= PressingThirst && game.Inventory->Get(ResourceKind::Water) == 0;
}

bool SettlerWorkChoice::IsHungryInVain() const
{
    return resident.Record.Hunger <= PressingHunger && game.Inventory->Get(ResourceKind::Food) == 0 &&
           !(game.Cooking && game.Cooking->TotalPreparedServings() > 0);
}

bool SettlerWorkChoice::LacksFoodOrWater() const
{
    // In the lessons nobody comes to harm.
    return game.CurrentLesson() == Lesson::Over && (IsThirstyInVain() || IsHungryInVain());
}

bool SettlerWorkChoice::TryFetchFoodOrWater()
{
    if (!LacksFoodOrWater()) return false;
    SettlerLoads loads(resident);
    // While that is so, each Stockpile takes every load.
    if (CarriesLoad(resident) && loads.TryBring()) return true;
    if (!(IsThirstyInVain() && TryStart(WellSite)) && !(IsHungryInVain() && TryStart(FarmSite))) return false;
    // Where none can be reached, people would dry out beside their well with wood in their hands.
    loads.LayDown();
    return true;
}
}
