#pragma once

#include "game/Engine.h"

#include <cstdint>
#include <functional>
#include <string>

// What all places have in common at which residents work for the colony: how one is chosen, where its worker stands,
// and how its progress and its rest are told. A claim is the worker's id on the site; work that is half done stays
// there for the next one.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class BuildingKind : int;
enum class ChronicleCategory : int;

struct WorkSite
{
    PlacedBuilding* Building = nullptr;
    WorldTile* Approach = nullptr;
};

// What the colony's chronicle tells of finished units: of the first one, and of a later one that makes a round number.
struct WorkMilestones
{
    ChronicleCategory Category;
    const char* FirstTitle;
    // Follows the worker's name.
    const char* FirstDetail;
    int LaterUnit;
    const char* LaterTitle;
    const char* LaterDetail;
};

namespace WorkSites
{
// The first free tile beside the site to which this worker finds a way, or none. Each worker begins on another side;
// for a site with an entrance the front comes first.
WorldTile* FindApproach(const VantrethGame& game, const PlacedBuilding& site, const SettlerAgent& worker);
WorldTile* FindApproachFromFront(const VantrethGame& game, const PlacedBuilding& site, const SettlerAgent& worker);

// The nearest finished building that is suitable and can be reached.
WorkSite FindNearest(const VantrethGame& game, const SettlerAgent& worker,
                     const std::function<bool(const PlacedBuilding&)>& isSuitable);
// The same of a kind with an entrance: its worker stands before it.
WorkSite FindNearestFromFront(const VantrethGame& game, const SettlerAgent& worker, BuildingKind kind);

// A claim is free, or this worker's already.
bool IsFreeFor(const std::string& claim, const SettlerAgent& worker);
// Nobody can give back what somebody else holds.
void Release(VantrethGame& game, std::string& claim, const SettlerAgent* worker);

void RecordMilestone(const VantrethGame& game, const WorkMilestones& milestones, int unit, const SettlerAgent& worker);

// How long wells, camps and quarries rest after each load, by the real clock, which also runs while the game is closed.
constexpr std::int64_t RecoverySeconds = 18;
// Of a rest that ends at this time. A longer one comes from a clock that was set back since, and is over.
std::int64_t SecondsToRecover(std::int64_t endsUnix);
int Percent(float progress);
// "0:07", "1:05".
std::string Countdown(std::int64_t seconds);
// The worker's name; the second text for somebody who does not live here, the third while the site is free.
std::string WorkerName(const VantrethGame* game, const std::string& residentId, const char* unknown,
                       const char* free = "Awaiting a resident");
}
}
