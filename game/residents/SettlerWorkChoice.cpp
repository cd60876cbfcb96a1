#include "game/residents/SettlerWorkChoice.h"

#include "engine/core/Time.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerCombat.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerState.h"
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

// From this one on residents gather and hunt by themselves.
constexpr Lesson FirstFreeWork = Lesson::TimeControl;

// Hunting goes on up to so much food in stock, for each priority.
constexpr int HuntingFoodLimits[] = {0, 170, 320, std::numeric_limits<int>::max()};

constexpr const char* Seeking[] = {"Waiting",          "Seeking wood",    "Seeking stone", "Seeking farming",
                                   "Seeking industry", "Seeking cooking", "Seeking water"};

const char* GuidedWorldOrderActivity(Lesson lesson)
{
    return lesson != Lesson::Welcome && lesson <= Lesson::Shelter ? SettlerBody::OpeningIdleActivity(lesson)
                                                                  : "Waiting for your world order";
}

// ---- Workplaces: claim, then begin

bool WaitAfterFailedBegin(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    state.NextJobCheck = Time::Scaled() + FailedBeginSeconds;
    return false;
}

bool TryStartFarmWork(SettlerAgent& resident, const VantrethGame& game)
{
    AgricultureSystem* farms = game.Agriculture;
    PlacedBuilding* plot = nullptr;
    WorldTile* approach = nullptr;
    if (!farms || !farms->TryClaimWork(&resident, plot, approach)) return false;
    if (SettlerWorkplace(resident).BeginFarmWork(plot, approach)) return true;
    farms->ReleaseWork(plot, &resident);
    return WaitAfterFailedBegin(resident);
}

bool TryStartWorkshopWork(SettlerAgent& resident, const VantrethGame& game)
{
    ProductionSystem* production = game.Production;
    PlacedBuilding* workshop = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!production || !production->TryClaimWork(&resident, workshop, approach, refusal)) return false;
    if (SettlerWorkplace(resident).BeginSiteWork(WorkshopSite, workshop, approach)) return true;
    production->ReleaseWork(&resident);
    return WaitAfterFailedBegin(resident);
}

bool TryStartResearchWork(SettlerAgent& resident, const VantrethGame& game)
{
    ResearchSystem* research = game.Research;
    PlacedBuilding* table = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!research || !research->TryClaimWork(&resident, table, approach, refusal)) return false;
    if (SettlerWorkplace(resident).BeginSiteWork(ResearchSite, table, approach)) return true;
    research->ReleaseWork(&resident);
    return WaitAfterFailedBegin(resident);
}

bool TryStartKitchenWork(SettlerAgent& resident, const VantrethGame& game)
{
    CookingSystem* cooking = game.Cooking;
    PlacedBuilding* kitchen = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!cooking || !cooking->TryClaimWork(&resident, kitchen, approach, refusal)) return false;
    if (SettlerWorkplace(resident).BeginSiteWork(KitchenSite, kitchen, approach)) return true;
    cooking->ReleaseWork(&resident);
    return WaitAfterFailedBegin(resident);
}

bool TryStartWellWork(SettlerAgent& resident, const VantrethGame& game)
{
    ColonyHydrationSystem* hydration = game.Hydration;
    PlacedBuilding* well = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!SettlerGathering(resident).CanBeginStoredResourceWork(ResourceKind::Water, refusal) || !hydration ||
        !hydration->TryClaimWork(&resident, well, approach, refusal))
        return false;
    if (SettlerWorkplace(resident).BeginSiteWork(WellSite, well, approach)) return true;
    hydration->ReleaseWork(well, &resident);
    return WaitAfterFailedBegin(resident);
}

bool TryStartExtractionWork(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    ExtractionSystem* extraction = game.Extraction;
    PlacedBuilding* site = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!SettlerGathering(resident).CanBeginStoredResourceWork(kind, refusal) || !extraction ||
        !extraction->TryClaimWork(&resident, kind, site, approach, refusal))
        return false;
    if (SettlerWorkplace(resident).BeginSiteWork(ExtractionSite, site, approach)) return true;
    extraction->ReleaseWork(site, &resident);
    return WaitAfterFailedBegin(resident);
}

// ---- Trees, stones and animals

bool TryGather(SettlerAgent& resident, const VantrethGame& game, ResourceNode& node, double& wait)
{
    GatherJobBoard& board = *game.JobBoard;
    std::string answer;
    GatherJob* job = board.Assign(&node, &resident, answer);
    if (job && SettlerGathering(resident).BeginJob(job)) return true;
    wait = job ? 2 : 1;
    board.Release(job, true);
    return false;
}

bool TryStartPriorityResource(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    SettlerState& state = SettlerState::Of(resident);
    if (!SettlerGathering(resident).CanBeginStoredResourceWork(kind, state.Refusal)) return false;
    if (TryStartExtractionWork(resident, game, kind)) return true;
    ResourceNode* node = game.World->FindClosestAvailableResource(kind, resident.Object().Position());
    double wait = 0;
    return node && TryGather(resident, game, *node, wait);
}

// A break leaves the tree marked on the board, where others may take it; nobody on duty looks there, though. So
// whoever has worked it goes back to it.
bool TryResumeInterruptedJob(SettlerAgent& resident, const VantrethGame& game)
{
    SettlerState& state = SettlerState::Of(resident);
    GatherJob* job = state.InterruptedJob;
    state.InterruptedJob = nullptr;
    if (!job || (job->ClaimedBy && job->ClaimedBy != &resident)) return false;
    job->ClaimedBy = &resident;
    if (SettlerGathering(resident).BeginJob(job)) return true;
    game.JobBoard->Release(job, true);
    return false;
}

void TryStartGatherDuty(SettlerAgent& resident, const VantrethGame& game, ResourceKind kind)
{
    SettlerState& state = SettlerState::Of(resident);
    double wait = 2;
    if (!SettlerGathering(resident).CanBeginStoredResourceWork(kind, state.Refusal))
    {
        state.CurrentActivity = state.Refusal;
        wait = 1.5;
    }
    else
    {
        if (TryStartExtractionWork(resident, game, kind) || TryResumeInterruptedJob(resident, game)) return;
        ResourceNode* node = game.World->FindClosestAvailableResource(kind, resident.Object().Position());
        if (!node) state.CurrentActivity = kind == ResourceKind::Wood ? "Waiting for wood" : "Waiting for stone";
        else if (TryGather(resident, game, *node, wait)) return;
    }
    state.NextJobCheck = Time::Scaled() + wait;
}

bool TryStartPriorityHunt(SettlerAgent& resident, const VantrethGame& game, int priority)
{
    SettlerState& state = SettlerState::Of(resident);
    if (!game.Wildlife || !CanBeginNonHostileHunt(resident, state.Refusal) ||
        game.Inventory->Get(ResourceKind::Food) >= HuntingFoodLimits[std::clamp(priority, 0, 3)])
        return false;
    WorldTile* approach = nullptr;
    WildlifeAgent* prey = game.Wildlife->FindNearestReachableHuntable(&resident, approach);
    std::string answer;
    if (!prey || !resident.TryHunt(prey, answer)) return false;
    state.CurrentActivity = "Priority hunt: " + ToLower(prey->DisplayName);
    return true;
}
}

SettlerWorkChoice::SettlerWorkChoice(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), game(*state.Game)
{}

// ---- What it says while it waits

const char* SettlerWorkChoice::GetIdleActivity() const
{
    switch (resident.WorkFocus())
    {
    case SettlerWorkFocus::None:
        if (game.CurrentLesson() <= Lesson::Shelter) return SettlerBody::OpeningIdleActivity(game.CurrentLesson());
        return resident.ShouldPresentFullStorageIdle() ? "Storage full - tap STORAGE" : "Waiting";
    case SettlerWorkFocus::Water:
        if (!game.Hydration || game.Hydration->WellCount() == 0) return "Waiting for a Water Well";
        return game.Hydration->HasAvailableWork() ? "Seeking water duty" : "Waiting for a ready Water Well";
    case SettlerWorkFocus::Cooking: {
        const CookingSystem* cooking = game.Cooking;
        if (!cooking) break;
        if (!cooking->HasKitchen()) return "Waiting for a Kitchen";
        if (cooking->Paused()) return "Waiting — Kitchen cooking is paused";
        if (cooking->HasActiveBatch())
        {
            const std::string& cook = cooking->ActiveCookId();
            if (!IsBlank(cook) && cook != resident.SettlerId()) return "Waiting for the active Kitchen cook";
        }
        else if (cooking->TotalPreparedServings() >= cooking->TargetServings()) return "Pantry target reached";
        break;
    }
    default: break;
    }
    return RowOf(Seeking, resident.WorkFocus());
}

// ---- Claim, then begin

bool SettlerWorkChoice::TryStartConstruction()
{
    BuildingSystem* buildings = game.Buildings;
    PlacedBuilding* blueprint = nullptr;
    if (!buildings || !buildings->TryClaimClosestConstruction(&resident, blueprint)) return false;
    if (SettlerWorkplace(resident).BeginConstruction(blueprint)) return true;
    buildings->ReleaseConstruction(blueprint, &resident);
    return WaitAfterFailedBegin(resident);
}

bool SettlerWorkChoice::TryStartRoofConstruction()
{
    WorldGrid& world = *game.World;
    int plan = -1;
    WorldTile* approach = nullptr;
    if (!world.TryClaimClosestRoofPlan(&resident, plan, approach)) return false;
    if (SettlerWorkplace(resident).BeginRoofConstruction(plan)) return true;
    world.ReleaseRoofPlan(plan, &resident);
    return WaitAfterFailedBegin(resident);
}

bool SettlerWorkChoice::TryStartCarcassHarvest()
{
    WildlifeSystem* wildlife = game.Wildlife;
    WildlifeCarcass* carcass = nullptr;
    if (!wildlife || !wildlife->TryClaimClosestCarcass(&resident, carcass)) return false;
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
        state.CurrentActivity = state.Refusal;
    else if (SettlerGathering(resident).BeginJob(job)) return true;
    board.Release(job, false);
    return WaitAfterFailedBegin(resident);
}

// ---- The day's plan

bool SettlerWorkChoice::TryStartPlannedWork()
{
    // What the player has marked is done whatever the priorities say.
    if (TryClaimJob()) return true;

    const Lesson lesson = game.CurrentLesson();
    const bool isGuided = lesson < FirstFreeWork && resident.WorkFocus() == SettlerWorkFocus::None;
    const ResourceInventory& stock = *game.Inventory;
    const bool stoneFirst = stock.Get(ResourceKind::Stone) < stock.Get(ResourceKind::Wood);

    const auto tryGather = [this](int level, ResourceKind kind) {
        const auto job = kind == ResourceKind::Stone ? ResidentJobKind::Stone : ResidentJobKind::Wood;
        return resident.GetJobPriority(job) == level && TryStartPriorityResource(resident, game, kind);
    };
    for (int level = static_cast<int>(ResidentPriorityLevel::High); level > 0; --level)
    {
        const auto wants = [this, level](ResidentJobKind job) { return resident.GetJobPriority(job) == level; };
        if (wants(ResidentJobKind::Construction) && (TryStartConstruction() || TryStartRoofConstruction())) return true;
        if (wants(ResidentJobKind::Hauling) && TryStartCarcassHarvest()) return true;
        if (wants(ResidentJobKind::Farming) && TryStartFarmWork(resident, game)) return true;
        if (wants(ResidentJobKind::Cooking) && TryStartKitchenWork(resident, game)) return true;
        if (wants(ResidentJobKind::Crafting) &&
            (TryStartResearchWork(resident, game) || TryStartWorkshopWork(resident, game)))
            return true;
        if (wants(ResidentJobKind::Water) && TryStartWellWork(resident, game)) return true;
        if (isGuided) continue;
        if (tryGather(level, stoneFirst ? ResourceKind::Stone : ResourceKind::Wood)) return true;
        if (tryGather(level, stoneFirst ? ResourceKind::Wood : ResourceKind::Stone)) return true;
        if (wants(ResidentJobKind::Hunting) && TryStartPriorityHunt(resident, game, level)) return true;
    }

    state.CurrentActivity = isGuided                                  ? GuidedWorldOrderActivity(lesson)
                            : resident.ShouldPresentFullStorageIdle() ? "Storage full - tap STORAGE"
                                                                      : "No priority work available";
    return false;
}

// ---- The duty

void SettlerWorkChoice::TryStartFocusedJob()
{
    if (game.CurrentLesson() == Lesson::Shelter && resident.WorkFocus() != SettlerWorkFocus::None &&
        TryStartGuidedShelterConstruction())
        return;

    const auto wait = [this](double seconds, const char* activity) {
        state.CurrentActivity = activity;
        state.NextJobCheck = Time::Scaled() + seconds;
    };
    switch (resident.WorkFocus())
    {
    case SettlerWorkFocus::Farming:
        if (!TryStartFarmWork(resident, game))
            wait(2, game.Agriculture && game.Agriculture->FarmCount() > 0 ? "Waiting for farm work"
                                                                          : "Waiting for a farm plot");
        break;
    case SettlerWorkFocus::Industry:
        if (!TryStartResearchWork(resident, game) && !TryStartWorkshopWork(resident, game))
            wait(1.5,
                 game.Research && game.Research->HasActiveProject() ? "Waiting for the active Research Table worker"
                 : game.Production && game.Production->HasAvailableWork() ? "Waiting for the active Workshop worker"
                                                                          : "Waiting for an Industry project");
        break;
    case SettlerWorkFocus::Cooking:
        if (!TryStartKitchenWork(resident, game))
            wait(1.5, game.Cooking && game.Cooking->HasAvailableWork() ? "Waiting for the active Kitchen cook"
                      : game.Cooking && game.Cooking->Paused()         ? "Waiting — Kitchen cooking is paused"
                                                                       : "Waiting for Kitchen work");
        break;
    case SettlerWorkFocus::Water:
        if (!TryStartWellWork(resident, game))
            wait(1.5, game.Hydration && game.Hydration->WellCount() > 0 ? "Waiting for a ready Water Well"
                                                                        : "Waiting for a Water Well");
        break;
    case SettlerWorkFocus::Wood: TryStartGatherDuty(resident, game, ResourceKind::Wood); break;
    case SettlerWorkFocus::Stone: TryStartGatherDuty(resident, game, ResourceKind::Stone); break;
    default: break;
    }
}

}
