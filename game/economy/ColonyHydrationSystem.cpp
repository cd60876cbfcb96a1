#include "game/economy/ColonyHydrationSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
// Of one resident at normal pace.
constexpr float WorkSecondsPerDraw = 7;

bool IsWell(const PlacedBuilding* building)
{
    return building && building->IsComplete() && building->Kind() == BuildingKind::Well;
}

std::int64_t SecondsToRecover(const BuildingSaveData& well)
{
    return WorkSites::SecondsToRecover(well.WellCooldownEndsUnix);
}
bool CanBeWorked(const BuildingSaveData& well) { return !well.WellPaused && SecondsToRecover(well) == 0; }

constexpr WorkMilestones Draws{ChronicleCategory::Community,
                               "The First Bucket",
                               " completed the colony's first resident-drawn water shift.",
                               10,
                               "A Well-Worn Path",
                               "Ten buckets of clean water have been raised by named colony residents."};
}

void ColonyHydrationSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    waterProduced = std::max(0, loaded.WellWaterProduced);

    int draws = 0;
    if (game->Buildings)
        for (const auto& well : game->Buildings->Buildings())
        {
            if (well->Kind != BuildingKind::Well) continue;
            well->AssignedWaterWorkerId.clear();
            well->WellWork = Clamp01(well->WellWork);
            well->WellCooldownEndsUnix = std::max<std::int64_t>(0, well->WellCooldownEndsUnix);
            well->WellDraws = std::max(0, well->WellDraws);
            draws = CappedSum(draws, well->WellDraws);
        }
    drawsCompleted = std::max(loaded.WellDrawsCompleted, draws);
    laborActionsCompleted = std::max(loaded.WellWaterLaborActions, drawsCompleted);
}

void ColonyHydrationSystem::Capture(VantrethSaveData& record) const
{
    record.WellWaterProduced = waterProduced;
    record.WellNextProductionUnix = 0;
    record.WellNextManualDrawUnix = 0;
    record.WellWaterLaborActions = laborActionsCompleted;
    record.WellDrawsCompleted = drawsCompleted;
}

// ---- The wells

int ColonyHydrationSystem::WellCount() const
{
    return game && game->Buildings ? game->Buildings->CountBuildings(BuildingKind::Well) : 0;
}

bool ColonyHydrationSystem::AreAllWellsPaused() const
{
    if (WellCount() == 0) return false;
    return std::ranges::all_of(game->Buildings->FinishedBuildings(BuildingKind::Well),
                               [](const PlacedBuilding* well) { return !well || well->Data->WellPaused; });
}

float ColonyHydrationSystem::ProgressOf(const PlacedBuilding* well) const
{
    return IsWell(well) ? Clamp01(well->Data->WellWork) : 0;
}

std::string ColonyHydrationSystem::SiteStatus(const PlacedBuilding* well) const
{
    if (!IsWell(well)) return "This is not a completed Water Well.";
    const BuildingSaveData& record = *well->Data;
    const int percent = WorkSites::Percent(record.WellWork);

    std::string state;
    if (record.WellPaused && record.WellWork > 0) state = Fill("PAUSED at {0}% - saved until resumed", percent);
    else if (record.WellPaused) state = "PAUSED - no resident will draw water";
    else if (SecondsToRecover(record) > 0)
        state = "Water level recovering - ready in " + WorkSites::Countdown(SecondsToRecover(record));
    else if (!IsBlank(record.AssignedWaterWorkerId))
        state = Fill("{0} drawing water - {1}%",
                     WorkSites::WorkerName(game, record.AssignedWaterWorkerId, "Assigned resident"), percent);
    else if (record.WellWork > 0) state = Fill("Bucket saved at {0}% - awaiting a resident", percent);
    else state = "Ready for Water Duty or Water job priority";
    return Fill("{0}\n{1} completed draw{1:|s} - water enters inventory only after delivery", state, record.WellDraws);
}

bool ColonyHydrationSystem::ToggleWell(PlacedBuilding* well, std::string& message)
{
    if (!IsWell(well)) return Refuse(message, "Select a completed Water Well.");

    BuildingSaveData& record = *well->Data;
    record.WellPaused = !record.WellPaused;
    if (record.WellPaused) record.AssignedWaterWorkerId.clear();
    message = record.WellPaused ? "Water Well paused. Partial drawing progress is saved."
                                : "Water Well resumed. Water Duty residents may claim it.";
    game->RequestSave();
    return true;
}

// ---- The worker's side

bool ColonyHydrationSystem::HasAvailableWork() const
{
    if (!game || !game->Buildings) return false;
    const auto& buildings = game->Buildings->PlacedBuildings();
    return std::any_of(buildings.begin(), buildings.end(), [](const PlacedBuilding* building) {
        return IsWell(building) && CanBeWorked(*building->Data) && IsBlank(building->Data->AssignedWaterWorkerId);
    });
}

bool ColonyHydrationSystem::TryFindApproach(const PlacedBuilding* well, const SettlerAgent* worker,
                                            WorldTile*& approach) const
{
    approach = game && worker && IsWell(well) ? WorkSites::FindApproach(*game, *well, *worker) : nullptr;
    return approach != nullptr;
}

bool ColonyHydrationSystem::TryClaimWork(SettlerAgent* worker, PlacedBuilding*& well, WorldTile*& approach,
                                         std::string& message)
{
    well = nullptr;
    approach = nullptr;
    if (!worker || !game || !game->Buildings) return Refuse(message, "No Water Well work is available.");
    const WorkSite found = WorkSites::FindNearest(*game, *worker, [&](const PlacedBuilding& building) {
        return building.Kind() == BuildingKind::Well && CanBeWorked(*building.Data) &&
               WorkSites::IsFreeFor(building.Data->AssignedWaterWorkerId, *worker);
    });
    if (!found.Building && WellCount() == 0) return Refuse(message, "Build a Water Well first.");
    if (!found.Building) return Refuse(message, "No ready Water Well is available.");

    well = found.Building;
    approach = found.Approach;
    well->Data->AssignedWaterWorkerId = worker->SettlerId();
    game->RequestSave();
    message =
        Fill("{0} claimed the Water Well at {1}%.", worker->DisplayName(), WorkSites::Percent(well->Data->WellWork));
    return true;
}

bool ColonyHydrationSystem::IsClaimValid(const PlacedBuilding* well, const SettlerAgent* worker) const
{
    return worker && IsWell(well) && CanBeWorked(*well->Data) &&
           well->Data->AssignedWaterWorkerId == worker->SettlerId();
}

bool ColonyHydrationSystem::ContributeWork(PlacedBuilding* well, SettlerAgent* worker, float workSeconds,
                                           bool& completed, int& outputAmount, std::string& result)
{
    completed = false;
    outputAmount = 0;
    result.clear();
    if (!IsClaimValid(well, worker)) return false;

    BuildingSaveData& record = *well->Data;
    record.WellWork = Clamp01(record.WellWork + std::max(workSeconds, 0.0f) / WorkSecondsPerDraw);
    if (record.WellWork < 1) return true;

    const std::string& name = worker->DisplayName();
    completed = true;
    outputAmount = std::max(1, std::min(worker->ResourceCarryCapacity(), worker->Record.IndustryRank / 2 + 6));
    record.WellWork = 0;
    record.AssignedWaterWorkerId.clear();
    record.WellCooldownEndsUnix = Time::Utc() + WorkSites::RecoverySeconds;
    record.WellDraws = CappedSum(record.WellDraws, 1);
    drawsCompleted = CappedSum(drawsCompleted, 1);
    waterProduced = CappedSum(waterProduced, outputAmount);
    laborActionsCompleted = CappedSum(laborActionsCompleted, 1);

    result = Fill("{0} drew {1} clean water and lifted the bucket for delivery.", name, outputAmount);
    worker->RecordMemory("Water from the Deep",
                         Fill("{0} worked the well and carried clean water back to colony storage.", name), 5);
    WorkSites::RecordMilestone(*game, Draws, laborActionsCompleted, *worker);
    if (game->Research) game->Research->RecordActivity(3);
    if (game->Quests) game->Quests->NotifyWaterLabor();
    if (game->Audio) game->Audio->PlayResource(ResourceKind::Water);
    game->RequestSave();
    return true;
}

void ColonyHydrationSystem::ReleaseWork(PlacedBuilding* well, const SettlerAgent* worker)
{
    if (game && well && well->Data) WorkSites::Release(*game, well->Data->AssignedWaterWorkerId, worker);
}
}
