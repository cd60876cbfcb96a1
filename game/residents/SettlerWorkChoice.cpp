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
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"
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

// Lessons of the tutorial: those with an idle sentence of their own, the one in which everybody builds the first
// Shelter, and the first one after which residents gather and hunt by themselves.
constexpr int OpeningStages = 5;
constexpr int FirstShelterStage = 4;
constexpr int FreeWorkStage = 6;

// Hunting goes on up to so much food in stock, for each priority.
constexpr int HuntingFoodLimits[] = {0, 170, 320, std::numeric_limits<int>::max()};

constexpr const char* Seeking[] = {"Waiting",          "Seeking wood",    "Seeking stone", "Seeking farming",
                                   "Seeking industry", "Seeking cooking", "Seeking water"};
}

// ---- What it says while it waits

const char* SettlerAgent::GuidedWorldOrderActivity(int stage)
{
    return stage >= 1 && stage < OpeningStages ? SettlerBody::OpeningIdleActivity(stage)
                                               : "Waiting for your world order";
}

const char* SettlerAgent::GetIdleActivity() const
{
    const VantrethGame& game = *state->Game;
    switch (WorkFocus())
    {
    case SettlerWorkFocus::None:
        if (game.Tutorial && TutorialStage() < OpeningStages) return SettlerBody::OpeningIdleActivity(TutorialStage());
        return ShouldPresentFullStorageIdle() ? "Storage full - tap STORAGE" : "Waiting";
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
            if (!IsBlank(cook) && cook != SettlerId()) return "Waiting for the active Kitchen cook";
        }
        else if (cooking->TotalPreparedServings() >= cooking->TargetServings()) return "Pantry target reached";
        break;
    }
    default: break;
    }
    return RowOf(Seeking, WorkFocus());
}

// ---- Claim, then begin

bool SettlerAgent::WaitAfterFailedBegin()
{
    state->NextJobCheck = Time::Scaled() + FailedBeginSeconds;
    return false;
}

bool SettlerAgent::TryStartConstruction()
{
    BuildingSystem* buildings = state->Game->Buildings;
    PlacedBuilding* blueprint = nullptr;
    if (!buildings || !buildings->TryClaimClosestConstruction(this, blueprint)) return false;
    if (SettlerWorkplace(*this).BeginConstruction(blueprint)) return true;
    buildings->ReleaseConstruction(blueprint, this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartRoofConstruction()
{
    WorldGrid& world = *state->Game->World;
    int plan = -1;
    WorldTile* approach = nullptr;
    if (!world.TryClaimClosestRoofPlan(this, plan, approach)) return false;
    if (SettlerWorkplace(*this).BeginRoofConstruction(plan)) return true;
    world.ReleaseRoofPlan(plan, this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartCarcassHarvest()
{
    WildlifeSystem* wildlife = state->Game->Wildlife;
    WildlifeCarcass* carcass = nullptr;
    if (!wildlife || !wildlife->TryClaimClosestCarcass(this, carcass)) return false;
    if (BeginCarcassHarvest(carcass)) return true;
    carcass->Release(this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartFarmWork()
{
    AgricultureSystem* farms = state->Game->Agriculture;
    PlacedBuilding* plot = nullptr;
    WorldTile* approach = nullptr;
    if (!farms || !farms->TryClaimWork(this, plot, approach)) return false;
    if (SettlerWorkplace(*this).BeginFarmWork(plot, approach)) return true;
    farms->ReleaseWork(plot, this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartWorkshopWork()
{
    ProductionSystem* production = state->Game->Production;
    PlacedBuilding* workshop = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!production || !production->TryClaimWork(this, workshop, approach, refusal)) return false;
    if (SettlerWorkplace(*this).BeginSiteWork(WorkshopSite, workshop, approach)) return true;
    production->ReleaseWork(this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartResearchWork()
{
    ResearchSystem* research = state->Game->Research;
    PlacedBuilding* table = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!research || !research->TryClaimWork(this, table, approach, refusal)) return false;
    if (SettlerWorkplace(*this).BeginSiteWork(ResearchSite, table, approach)) return true;
    research->ReleaseWork(this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartKitchenWork()
{
    CookingSystem* cooking = state->Game->Cooking;
    PlacedBuilding* kitchen = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!cooking || !cooking->TryClaimWork(this, kitchen, approach, refusal)) return false;
    if (SettlerWorkplace(*this).BeginSiteWork(KitchenSite, kitchen, approach)) return true;
    cooking->ReleaseWork(this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartWellWork()
{
    ColonyHydrationSystem* hydration = state->Game->Hydration;
    PlacedBuilding* well = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!SettlerGathering(*this).CanBeginStoredResourceWork(ResourceKind::Water, refusal) || !hydration ||
        !hydration->TryClaimWork(this, well, approach, refusal))
        return false;
    if (SettlerWorkplace(*this).BeginSiteWork(WellSite, well, approach)) return true;
    hydration->ReleaseWork(well, this);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryStartExtractionWork(ResourceKind kind)
{
    ExtractionSystem* extraction = state->Game->Extraction;
    PlacedBuilding* site = nullptr;
    WorldTile* approach = nullptr;
    std::string refusal;
    if (!SettlerGathering(*this).CanBeginStoredResourceWork(kind, refusal) || !extraction ||
        !extraction->TryClaimWork(this, kind, site, approach, refusal))
        return false;
    if (SettlerWorkplace(*this).BeginSiteWork(ExtractionSite, site, approach)) return true;
    extraction->ReleaseWork(site, this);
    return WaitAfterFailedBegin();
}

// ---- Trees and stones

bool SettlerAgent::CanBeginGathering(const ResourceNode& node) const
{
    const VantrethGame* game = state->Game;
    return game && game->World && (!game->Logistics || game->Logistics->CanStore(node.Kind())) &&
           game->World->HasWayToWork(Object().Position(), node);
}

bool SettlerAgent::TryClaimJob()
{
    GatherJobBoard& board = *state->Game->JobBoard;
    GatherJob* job = board.ClaimClosest(*this);
    if (!job) return false;

    if (!SettlerGathering(*this).CanBeginStoredResourceWork(job->Target->Kind(), state->Refusal))
        state->CurrentActivity = state->Refusal;
    else if (SettlerGathering(*this).BeginJob(job)) return true;
    board.Release(job, false);
    return WaitAfterFailedBegin();
}

bool SettlerAgent::TryGather(ResourceNode& node, double& wait)
{
    GatherJobBoard& board = *state->Game->JobBoard;
    std::string answer;
    GatherJob* job = board.Assign(&node, this, answer);
    if (job && SettlerGathering(*this).BeginJob(job)) return true;
    wait = job ? 2 : 1;
    board.Release(job, true);
    return false;
}

bool SettlerAgent::TryStartPriorityResource(ResourceKind kind)
{
    if (!SettlerGathering(*this).CanBeginStoredResourceWork(kind, state->Refusal)) return false;
    if (TryStartExtractionWork(kind)) return true;
    ResourceNode* node = state->Game->World->FindClosestAvailableResource(kind, Object().Position());
    double wait = 0;
    return node && TryGather(*node, wait);
}

// A break leaves the tree marked on the board, where others may take it; nobody on duty looks there, though. So
// whoever has worked it goes back to it.
bool SettlerAgent::TryResumeInterruptedJob()
{
    GatherJob* job = state->InterruptedJob;
    state->InterruptedJob = nullptr;
    if (!job || (job->ClaimedBy && job->ClaimedBy != this)) return false;
    job->ClaimedBy = this;
    if (SettlerGathering(*this).BeginJob(job)) return true;
    state->Game->JobBoard->Release(job, true);
    return false;
}

// ---- Hunting

bool SettlerAgent::TryStartPriorityHunt(int priority)
{
    VantrethGame& game = *state->Game;
    if (!game.Wildlife || !CanBeginNonHostileHunt(state->Refusal) ||
        game.Inventory->Get(ResourceKind::Food) >= HuntingFoodLimits[std::clamp(priority, 0, 3)])
        return false;
    WorldTile* approach = nullptr;
    WildlifeAgent* prey = game.Wildlife->FindNearestReachableHuntable(this, approach);
    std::string answer;
    if (!prey || !TryHunt(prey, answer)) return false;
    state->CurrentActivity = "Priority hunt: " + ToLower(prey->DisplayName);
    return true;
}

// ---- The day's plan

bool SettlerAgent::TryStartPlannedWork()
{
    // What the player has marked is done whatever the priorities say.
    if (TryClaimJob()) return true;

    const int stage = TutorialStage();
    const bool isGuided = stage < FreeWorkStage && WorkFocus() == SettlerWorkFocus::None;
    const ResourceInventory& stock = *state->Game->Inventory;
    const bool stoneFirst = stock.Get(ResourceKind::Stone) < stock.Get(ResourceKind::Wood);

    const auto tryGather = [this](int level, ResourceKind kind) {
        const auto job = kind == ResourceKind::Stone ? ResidentJobKind::Stone : ResidentJobKind::Wood;
        return GetJobPriority(job) == level && TryStartPriorityResource(kind);
    };
    for (int level = static_cast<int>(ResidentPriorityLevel::High); level > 0; --level)
    {
        const auto wants = [this, level](ResidentJobKind job) { return GetJobPriority(job) == level; };
        if (wants(ResidentJobKind::Construction) && (TryStartConstruction() || TryStartRoofConstruction())) return true;
        if (wants(ResidentJobKind::Hauling) && TryStartCarcassHarvest()) return true;
        if (wants(ResidentJobKind::Farming) && TryStartFarmWork()) return true;
        if (wants(ResidentJobKind::Cooking) && TryStartKitchenWork()) return true;
        if (wants(ResidentJobKind::Crafting) && (TryStartResearchWork() || TryStartWorkshopWork())) return true;
        if (wants(ResidentJobKind::Water) && TryStartWellWork()) return true;
        if (isGuided) continue;
        if (tryGather(level, stoneFirst ? ResourceKind::Stone : ResourceKind::Wood)) return true;
        if (tryGather(level, stoneFirst ? ResourceKind::Wood : ResourceKind::Stone)) return true;
        if (wants(ResidentJobKind::Hunting) && TryStartPriorityHunt(level)) return true;
    }

    state->CurrentActivity = isGuided                         ? GuidedWorldOrderActivity(stage)
                             : ShouldPresentFullStorageIdle() ? "Storage full - tap STORAGE"
                                                              : "No priority work available";
    return false;
}

// ---- The duty

void SettlerAgent::TryStartFocusedJob()
{
    const VantrethGame& game = *state->Game;
    if (TutorialStage() == FirstShelterStage && WorkFocus() != SettlerWorkFocus::None &&
        TryStartGuidedShelterConstruction())
        return;

    const auto wait = [this](double seconds, const char* activity) {
        state->CurrentActivity = activity;
        state->NextJobCheck = Time::Scaled() + seconds;
    };
    switch (WorkFocus())
    {
    case SettlerWorkFocus::Farming:
        if (!TryStartFarmWork())
            wait(2, game.Agriculture && game.Agriculture->FarmCount() > 0 ? "Waiting for farm work"
                                                                          : "Waiting for a farm plot");
        break;
    case SettlerWorkFocus::Industry:
        if (!TryStartResearchWork() && !TryStartWorkshopWork())
            wait(1.5,
                 game.Research && game.Research->HasActiveProject() ? "Waiting for the active Research Table worker"
                 : game.Production && game.Production->HasAvailableWork() ? "Waiting for the active Workshop worker"
                                                                          : "Waiting for an Industry project");
        break;
    case SettlerWorkFocus::Cooking:
        if (!TryStartKitchenWork())
            wait(1.5, game.Cooking && game.Cooking->HasAvailableWork() ? "Waiting for the active Kitchen cook"
                      : game.Cooking && game.Cooking->Paused()         ? "Waiting — Kitchen cooking is paused"
                                                                       : "Waiting for Kitchen work");
        break;
    case SettlerWorkFocus::Water:
        if (!TryStartWellWork())
            wait(1.5, game.Hydration && game.Hydration->WellCount() > 0 ? "Waiting for a ready Water Well"
                                                                        : "Waiting for a Water Well");
        break;
    case SettlerWorkFocus::Wood: TryStartGatherDuty(ResourceKind::Wood); break;
    case SettlerWorkFocus::Stone: TryStartGatherDuty(ResourceKind::Stone); break;
    default: break;
    }
}

void SettlerAgent::TryStartGatherDuty(ResourceKind kind)
{
    double wait = 2;
    if (!SettlerGathering(*this).CanBeginStoredResourceWork(kind, state->Refusal))
    {
        state->CurrentActivity = state->Refusal;
        wait = 1.5;
    }
    else
    {
        if (TryStartExtractionWork(kind) || TryResumeInterruptedJob()) return;
        ResourceNode* node = state->Game->World->FindClosestAvailableResource(kind, Object().Position());
        if (!node) state->CurrentActivity = kind == ResourceKind::Wood ? "Waiting for wood" : "Waiting for stone";
        else if (TryGather(*node, wait)) return;
    }
    state->NextJobCheck = Time::Scaled() + wait;
}
}
