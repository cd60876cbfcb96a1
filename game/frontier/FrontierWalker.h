#pragma once

#include "engine/core/Handle.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <span>
#include <vector>

// How animals and raiders get about: along their waypoints, straight at a wall, never through a gate of the colony.
// Whoever walks owns one, with the numbers of its kind. Heights never count and never change on the way.
namespace Engine
{
class SceneObject;
}

namespace Vantreth
{
class PlacedBuilding;
class TileMap;
class VantrethGame;
class WorldGrid;
class WorldTile;

struct WalkerRules
{
    // So near a waypoint counts as reached.
    float WaypointReachSquared;
    // How much of the turn to where it goes is made in a second.
    float TurnsPerSecond;
    // An attacker looks for a new way this often.
    double SecondsBetweenWays;
    // From here it strikes a wall or a gate.
    float BarrierReachSquared;
};

class FrontierWalker
{
public:
    explicit FrontierWalker(const WalkerRules& rules) : rules(&rules) {}

    // ---- Ways
    bool IsWalking() const { return next < way.size(); }
    std::span<const Vector3> Ahead() const { return std::span(way).subspan(next); }
    void Stop();
    // Whether there is a way, and some of it to go.
    bool TakeWay(const WorldGrid& world, const SceneObject& body, GridPosition goal);
    // The same for something broad: where there is room, the way keeps one tile off buildings.
    bool TakeWideWay(const WorldGrid& world, const SceneObject& body, GridPosition goal);
    // The same for whoever opens nothing: wherever there is one, the way leads through no gate.
    bool TakeWayWithoutGates(const VantrethGame& game, const SceneObject& body, GridPosition goal);
    // Whether a finished gate stands on the way.
    bool HasGateAhead(const VantrethGame& game) const;
    // One frame along the way.
    void Follow(SceneObject& body, float speed);
    // One frame without any way.
    void GoStraight(SceneObject& body, const Vector3& point, float speed);
    // Turns to the point at once.
    static void Face(SceneObject& body, const Vector3& point);

    // ---- Attackers
    // From time to time a new way to the free tile nearest to the point. If only walls bar it, the first of them
    // becomes the barrier. True when it looked and stands on that tile already: there is no nearer one.
    bool Seek(const VantrethGame& game, const SceneObject& body, const Vector3& point);
    // A gate on the next step becomes the barrier.
    bool IsStoppedByGate(const VantrethGame& game);
    // Breaks its way through a wall or a gate, and does nothing else meanwhile.
    bool HasBarrier() const { return hasBarrier; }
    // Whether it stands before the barrier now; it walks there otherwise. A barrier that is gone from there is
    // forgotten.
    bool ReachBarrier(const VantrethGame& game, SceneObject& body, float speed);
    void StrikeBarrier(const VantrethGame& game, float damage);
    // Forgets the barrier and looks for a new way at once.
    void LeaveBarrier();

private:
    void TakeWayToBarrier(const VantrethGame& game, const SceneObject& body, GridPosition goal);
    void Bar(PlacedBuilding& wall);
    // Whether the barrier still bars the way, and nothing else has been put there meanwhile.
    bool IsBarred(const WorldGrid& world) const;
    void StepTo(SceneObject& body, const Vector3& point, float speed) const;

    const WalkerRules* rules;
    std::vector<Vector3> way;
    std::size_t next = 0;
    // Game time.
    double nextWayTime = 0;
    Handle<PlacedBuilding> barrier;
    GridPosition barrierTile;
    bool hasBarrier = false;
};

// Attackers who come the same way stand on the same spot in the end. Each is drawn a little aside, by its number.
Vector3 PlaceInPack(int number, float distance);

// The free tile nearest to the point of all that can be reached over open ones. Its own tile always can, so there is
// one.
GridPosition NearestTileInReach(const WorldGrid& world, const Vector3& from, const Vector3& point, std::uint8_t closed);
// The tile that attackers head for and that every animal must be able to reach.
GridPosition ColonyCenterOf(const WorldGrid& world);
// Whether land leads from the tile to the colony, whatever is built on it.
bool IsJoinedToColony(const WorldGrid& world, GridPosition tile);
// Whether an attack can begin on the tile.
bool CanComeFrom(const WorldGrid& world, GridPosition tile);
// The free land farthest from the colony; none only on a map without any.
const WorldTile* FindFarthestLand(const WorldGrid& world);
// The land as whoever opens nothing finds it.
TileMap WithGatesShut(const VantrethGame& game);
}
