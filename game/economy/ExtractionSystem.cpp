#include "game/economy/ExtractionSystem.h"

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
constexpr float WorkSecondsPerShift = 8;

// What differs between the two kinds of site.
struct SiteKind
{
    BuildingKind Building;
    ResourceKind Output;
    const char* Name;
    const char* Goods;
    const char* Duty;
    const char* Memory;
};
constexpr SiteKind LumberCamp{BuildingKind::LumberCamp, ResourceKind::Wood, "Lumber Camp", "wood", "Wood",
                              "Timberline Shift"};
constexpr SiteKind Quarry{BuildingKind::Quarry, ResourceKind::Stone, "Stone Quarry", "stone", "Stone",
                          "Stonewright Shift"};

const SiteKind& KindOf(const PlacedBuilding& site)
{
    return site.Kind() == BuildingKind::LumberCamp ? LumberCamp : Quarry;
}

std::int64_t SecondsToRecover(const BuildingSaveData& site)
{
    return WorkSites::SecondsToRecover(site.ResourceSiteCooldownEndsUnix);
}
bool CanBeWorked(const BuildingSaveData& site) { return !site.ResourceSitePaused && SecondsToRecover(site) == 0; }

constexpr WorkMilestones Shifts{ChronicleCategory::Building,
                                "Work at the Frontier",
                                " completed the colony's first resident-worked extraction shift.",
                                10,
                                "The Working Frontier",
                                "Ten timber and stone shifts have been completed by named colony residents."};
}

void ExtractionSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    laborActionsCompleted = std::max(0, loaded.ResourceSiteLaborActions);
    lumberCampCycles = std::max(0, loaded.LumberCampCycles);
    quarryCycles = std::max(0, loaded.QuarryCycles);
    if (!game->Buildings) return;
    for (const auto& site : game->Buildings->Buildings())
    {
        if (!IsExtractionKind(site->Kind)) continue;
        site->AssignedResourceWorkerId.clear();
        site->ResourceSiteWork = Clamp01(site->ResourceSiteWork);
        site->ResourceSiteCooldownEndsUnix = std::max<std::int64_t>(0, site->ResourceSiteCooldownEndsUnix);
        site->ResourceSiteCycles = std::max(0, site->ResourceSiteCycles);
    }
}

void ExtractionSystem::Capture(VantrethSaveData& record) const
{
    record.ResourceSiteLaborActions = laborActionsCompleted;
    record.LumberCampCycles = lumberCampCycles;
    record.QuarryCycles = quarryCycles;
}

// ---- The sites

bool ExtractionSystem::IsExtractionKind(BuildingKind kind)
{
    return kind == BuildingKind::LumberCamp || kind == BuildingKind::Quarry;
}

bool ExtractionSystem::IsExtractionSite(const PlacedBuilding* building)
{
    return building && building->IsComplete() && IsExtractionKind(building->Kind());
}

int ExtractionSystem::AssignedCount() const
{
    if (!game || !game->Buildings) return 0;
    const auto& sites = game->Buildings->PlacedBuildings();
    return static_cast<int>(std::count_if(sites.begin(), sites.end(), [](const PlacedBuilding* site) {
        return IsExtractionSite(site) && !IsBlank(site->Data->AssignedResourceWorkerId);
    }));
}

float ExtractionSystem::ProgressOf(const PlacedBuilding* site) const
{
    return IsExtractionSite(site) ? Clamp01(site->Data->ResourceSiteWork) : 0;
}

std::string ExtractionSystem::SiteStatus(const PlacedBuilding* site) const
{
    if (!IsExtractionSite(site)) return "This is not a completed extraction site.";
    const BuildingSaveData& record = *site->Data;
    const SiteKind& kind = KindOf(*site);
    const int percent = WorkSites::Percent(record.ResourceSiteWork);

    std::string state;
    if (record.ResourceSitePaused && record.ResourceSiteWork > 0)
        state = Fill("PAUSED at {0}% - saved until resumed", percent);
    else if (record.ResourceSitePaused) state = "PAUSED - no resident will claim this site";
    else if (SecondsToRecover(record) > 0)
        state = "Resource face recovering - ready in " + WorkSites::Countdown(SecondsToRecover(record));
    else if (!IsBlank(record.AssignedResourceWorkerId))
        state = Fill("{0} working - {1}%",
                     WorkSites::WorkerName(game, record.AssignedResourceWorkerId, "Assigned resident"), percent);
    else if (record.ResourceSiteWork > 0) state = Fill("Shift saved at {0}% - awaiting a resident", percent);
    else state = Fill("Ready for {0} Duty or job priority", kind.Duty);
    return Fill("{0}\n{1} completed shift{1:|s} - each resident carries their own {2} load", state,
                record.ResourceSiteCycles, kind.Goods);
}

bool ExtractionSystem::ToggleSite(PlacedBuilding* site, std::string& message)
{
    if (!IsExtractionSite(site)) return Refuse(message, "Select a completed Lumber Camp or Stone Quarry.");

    BuildingSaveData& record = *site->Data;
    record.ResourceSitePaused = !record.ResourceSitePaused;
    if (record.ResourceSitePaused) record.AssignedResourceWorkerId.clear();
    message = Fill("{0} {1}", KindOf(*site).Name,
                   record.ResourceSitePaused ? "paused. Residents will use natural resource orders instead."
                                             : "resumed. Wood or Stone Duty residents may work here.");
    game->RequestSave();
    return true;
}

// ---- The worker's side

bool ExtractionSystem::TryFindApproach(const PlacedBuilding* site, const SettlerAgent* worker,
                                       WorldTile*& approach) const
{
    approach = game && worker && IsExtractionSite(site) ? WorkSites::FindApproach(*game, *site, *worker) : nullptr;
    return approach != nullptr;
}

bool ExtractionSystem::TryClaimWork(SettlerAgent* worker, ResourceKind kind, PlacedBuilding*& site,
                                    WorldTile*& approach, std::string& message)
{
    site = nullptr;
    approach = nullptr;
    if (!game || !worker || (kind != ResourceKind::Wood && kind != ResourceKind::Stone))
        return Refuse(message, "No extraction work is available.");
    const SiteKind& wanted = kind == ResourceKind::Wood ? LumberCamp : Quarry;
    const WorkSite found = WorkSites::FindNearest(*game, *worker, [&](const PlacedBuilding& building) {
        return building.Kind() == wanted.Building && CanBeWorked(*building.Data) &&
               WorkSites::IsFreeFor(building.Data->AssignedResourceWorkerId, *worker);
    });
    if (!found.Building) return Refuse(message, "No ready {0} is available.", wanted.Name);

    site = found.Building;
    approach = found.Approach;
    site->Data->AssignedResourceWorkerId = worker->SettlerId();
    game->RequestSave();
    message = Fill("{0} claimed the {1} at {2}%.", worker->DisplayName(), wanted.Name,
                   WorkSites::Percent(site->Data->ResourceSiteWork));
    return true;
}

bool ExtractionSystem::IsClaimValid(const PlacedBuilding* site, const SettlerAgent* worker) const
{
    return worker && IsExtractionSite(site) && CanBeWorked(*site->Data) &&
           site->Data->AssignedResourceWorkerId == worker->SettlerId();
}

bool ExtractionSystem::ContributeWork(PlacedBuilding* site, SettlerAgent* worker, float workSeconds, bool& completed,
                                      ResourceKind& outputKind, int& outputAmount, std::string& result)
{
    completed = false;
    outputKind = ResourceKind::Wood;
    outputAmount = 0;
    result.clear();
    if (!IsClaimValid(site, worker)) return false;

    BuildingSaveData& record = *site->Data;
    const float speed = game->Research ? game->Research->IndustryYieldMultiplier() : 1;
    record.ResourceSiteWork =
        Clamp01(record.ResourceSiteWork + std::max(workSeconds, 0.0f) * speed / WorkSecondsPerShift);
    if (record.ResourceSiteWork < 1) return true;

    const SiteKind& kind = KindOf(*site);
    const std::string& name = worker->DisplayName();
    completed = true;
    outputKind = kind.Output;
    outputAmount = std::max(1, worker->ResourceCarryCapacity());
    record.AssignedResourceWorkerId.clear();
    record.ResourceSiteWork = 0;
    record.ResourceSiteCooldownEndsUnix = Time::Utc() + WorkSites::RecoverySeconds;
    record.ResourceSiteCycles = CappedSum(record.ResourceSiteCycles, 1);
    laborActionsCompleted = CappedSum(laborActionsCompleted, 1);
    int& cycles = kind.Building == BuildingKind::LumberCamp ? lumberCampCycles : quarryCycles;
    cycles = CappedSum(cycles, 1);

    result = Fill("{0} finished a {1} shift and loaded {2} {3}.", name, kind.Name, outputAmount, kind.Goods);
    worker->RecordMemory(
        kind.Memory, Fill("{0} worked a full extraction shift and carried the result back to colony storage.", name),
        4);
    WorkSites::RecordMilestone(*game, Shifts, laborActionsCompleted, *worker);
    if (game->Research) game->Research->RecordActivity(3);
    if (game->Quests) game->Quests->NotifyResourceSiteLabor();
    if (game->Audio) game->Audio->PlayResource(kind.Output);
    game->RequestSave();
    return true;
}

void ExtractionSystem::ReleaseWork(PlacedBuilding* site, const SettlerAgent* worker)
{
    if (game && site && site->Data) WorkSites::Release(*game, site->Data->AssignedResourceWorkerId, worker);
}
}
