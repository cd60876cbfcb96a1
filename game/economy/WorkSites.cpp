#include "game/economy/WorkSites.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <limits>

namespace Vantreth
{
namespace
{
template <class Test>
WorkSite FindNearestBy(const VantrethGame& game, const SettlerAgent& worker, const Test& isSuitable,
                       decltype(WorkSites::FindApproach)& findApproach)
{
    WorkSite nearest;
    if (!game.Buildings) return nearest;

    float least = std::numeric_limits<float>::max();
    for (PlacedBuilding* building : game.Buildings->PlacedBuildings())
    {
        if (!building || !building->IsComplete() || !isSuitable(*building)) continue;
        const float distance = glm::distance(building->Object().Position(), worker.Object().Position());
        if (distance >= least) continue;
        if (WorldTile* approach = findApproach(game, *building, worker))
        {
            nearest = {building, approach};
            least = distance;
        }
    }
    return nearest;
}
}

WorldTile* WorkSites::FindApproach(const VantrethGame& game, const PlacedBuilding& site, const SettlerAgent& worker)
{
    if (!game.World || !site.Tile) return nullptr;
    return game.World->FindSide(site.Tile->Grid(), WorldGrid::SidesFrom(worker.AppearanceSeed()), &worker);
}

WorldTile* WorkSites::FindApproachFromFront(const VantrethGame& game, const PlacedBuilding& site,
                                            const SettlerAgent& worker)
{
    if (!game.World || !site.Tile) return nullptr;
    const auto sides = BuildingSystem::GetApproachOffsets(site.FacingQuarterTurns(), worker.AppearanceSeed());
    return game.World->FindSide(site.Tile->Grid(), sides, &worker);
}

WorkSite WorkSites::FindNearest(const VantrethGame& game, const SettlerAgent& worker,
                                const std::function<bool(const PlacedBuilding&)>& isSuitable)
{
    return FindNearestBy(game, worker, isSuitable, FindApproach);
}

WorkSite WorkSites::FindNearestFromFront(const VantrethGame& game, const SettlerAgent& worker, BuildingKind kind)
{
    return FindNearestBy(
        game, worker, [kind](const PlacedBuilding& building) { return building.Kind() == kind; },
        FindApproachFromFront);
}

bool WorkSites::IsFreeFor(const std::string& claim, const SettlerAgent& worker)
{
    return IsBlank(claim) || claim == worker.SettlerId();
}

void WorkSites::Release(VantrethGame& game, std::string& claim, const SettlerAgent* worker)
{
    if (!worker || claim.empty() || claim != worker->SettlerId()) return;
    claim.clear();
    game.RequestSave();
}

void WorkSites::RecordMilestone(const VantrethGame& game, const WorkMilestones& milestones, int unit,
                                const SettlerAgent& worker)
{
    if (!game.Chronicle) return;
    if (unit == 1)
        game.Chronicle->Record(milestones.FirstTitle, worker.DisplayName() + milestones.FirstDetail,
                               milestones.Category, true);
    if (unit == milestones.LaterUnit)
        game.Chronicle->Record(milestones.LaterTitle, milestones.LaterDetail, milestones.Category, true);
}

std::int64_t WorkSites::SecondsToRecover(std::int64_t endsUnix)
{
    const std::int64_t left = CappedTimeDifference(endsUnix, Time::Utc());
    return left > 0 && left <= RecoverySeconds ? left : 0;
}

int WorkSites::Percent(float progress) { return RoundToInt(Clamp01(progress) * 100); }

std::string WorkSites::Countdown(std::int64_t seconds)
{
    seconds = std::max<std::int64_t>(0, seconds);
    return Fill("{0}:{1:00}", seconds / 60, seconds % 60);
}

std::string WorkSites::WorkerName(const VantrethGame* game, const std::string& residentId, const char* unknown,
                                  const char* free)
{
    if (!game || IsBlank(residentId)) return free;
    for (const SettlerAgent* resident : game->Settlers())
        if (resident && resident->SettlerId() == residentId) return resident->DisplayName();
    return unknown;
}
}
