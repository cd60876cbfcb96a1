/*
 * Moves one body over the ground, for wanderers and attackers alike. Taking a way fills a list of
 * waypoints, and each frame uses it up through a counter; the way is over when the counter reaches
 * the end. Attackers ask for ways at intervals, and where a wall or a gate bars them they hold on
 * to it as their barrier, walk up to it and strike until it is gone or no longer counts. Then the
 * barrier and the way are dropped together and the search starts afresh. The functions at the end
 * ask the tile map where a body can stand and where an attack can begin.
 */
#include "game/frontier/FrontierWalker.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/root/VantrethGame.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/GroundDistance.h"
#include "game/world/WayPoints.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <cmath>

namespace Vantreth
{
namespace
{
// Closer points give no direction to turn to.
constexpr float LeastFacingDistanceSquared = 0.01f;

// Scaled time, so steps and turns stand still with the game.
float StepSeconds() { return static_cast<float>(Time::ScaledStep()); }

// With the height left out, a slope neither shortens a step nor tilts the body.
Vector3 WayOnGround(const Vector3& from, const Vector3& to) { return {to.x - from.x, 0, to.z - from.z}; }
}

// ---- Ways

void FrontierWalker::Stop()
{
    // Both go together: an old counter would skip the first waypoints of the next way.
    way.clear();
    next = 0;
}

bool FrontierWalker::TakeWay(const WorldGrid& world, const SceneObject& body, GridPosition goal)
{
    // The old way is gone even if no new one is found.
    Stop();
    if (world.HasWay(body.Position(), goal)) world.FindPath(body.Position(), goal, way);
    return IsWalking();
}

// Plans on a copy of the map in which the tiles beside occupied ones count as occupied too. The
// map of the world stays as it is.
bool FrontierWalker::TakeWideWay(const WorldGrid& world, const SceneObject& body, GridPosition goal)
{
    // Around both ends it must pass wherever it can.
    constexpr int FreeDistance = 2;
    const GridPosition start = WorldGrid::WorldToGrid(body.Position());
    // A square of 5 by 5 tiles around an end: for (10, 10), the tile (12, 11) is near and (13, 10)
    // is not. Nothing is widened there, or a body beside a building would be shut in at once.
    const auto isNear = [](GridPosition tile, GridPosition end) {
        return std::max(std::abs(tile.X - end.X), std::abs(tile.Z - end.Z)) <= FreeDistance;
    };
    TileMap wide = world.Map();
    for (int x = 0; x < world.Size(); ++x)
        for (int z = 0; z < world.Size(); ++z)
        {
            // Asks the world's map, not the copy. Otherwise the tiles just marked would be widened
            // in their turn, and the marks would creep across the map.
            if (!world.Map().Has({x, z}, TileMap::Occupied)) continue;
            for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
                if (const GridPosition beside{x + offset.X, z + offset.Z};
                    TileMap::Contains(beside) && !isNear(beside, start) && !isNear(beside, goal))
                    wide.Set(beside, TileMap::Occupied, true);
        }
    // If widening closes the last passage, the whole way is planned on the real map: a narrow way
    // is better than none.
    const TileMap& map = wide.HasWay(start, goal, TileMap::Closed) ? wide : world.Map();

    // Beside a tree it has no room either, so it keeps to the middle.
    Stop();
    for (const GridPosition tile : map.FindPath(start, goal, TileMap::Closed))
        way.push_back(world.GetStandingPosition(tile));
    return IsWalking();
}

// The second search is made only when the ordinary way leads through a gate. The world must be
// there.
bool FrontierWalker::TakeWayWithoutGates(const VantrethGame& game, const SceneObject& body, GridPosition goal)
{
    const WorldGrid& world = *game.World;
    if (!TakeWay(world, body, goal) || !HasGateAhead(game)) return IsWalking();

    const std::vector<GridPosition> around =
        WithGatesShut(game).FindPath(WorldGrid::WorldToGrid(body.Position()), goal, TileMap::Closed);
    // No way leads around, so the first one stays, gate and all.
    if (around.empty()) return true;
    Stop();
    for (const GridPosition tile : around) way.push_back(world.GetStandingPosition(tile));
    PassBesideObstacles(world, body.Position(), around, way);
    return true;
}

// Only waypoints still to come count; a gate already passed does not.
bool FrontierWalker::HasGateAhead(const VantrethGame& game) const
{
    PlacedBuilding* gate = nullptr;
    return game.Buildings && std::ranges::any_of(Ahead(), [&](const Vector3& point) {
               return game.Buildings->TryFindGateBlockingStep(point, gate);
           });
}

void FrontierWalker::StepTo(SceneObject& body, const Vector3& point, float speed) const
{
    const Vector3 position = body.Position();
    const Vector3 way = WayOnGround(position, point);
    const float distance = glm::length(way);
    // On the very point there is no direction, and the division below would be by zero.
    if (distance == 0) return;
    const Vector3 direction = way / distance;
    // Never past the point: on a slow device a step is longer than the ground around it that counts as reached.
    body.SetPosition(position + direction * std::min(speed * StepSeconds(), distance));
    // At 4 turns per second, a step of 0.05 seconds makes 0.2 of the turn.
    body.SetRotation(Blend(body.Rotation(), LookRotation(direction), rules->TurnsPerSecond * StepSeconds()));
}

void FrontierWalker::Follow(SceneObject& body, float speed)
{
    if (!IsWalking()) return;
    const Vector3& waypoint = way[next];
    const Vector3 rest = WayOnGround(body.Position(), waypoint);
    // A frame either steps or ticks off one waypoint, never both. Ticking off puts the body
    // exactly on the waypoint, so that small misses don't add up along the way.
    if (glm::dot(rest, rest) >= rules->WaypointReachSquared) return StepTo(body, waypoint, speed);
    body.SetPosition({waypoint.x, body.Position().y, waypoint.z});
    ++next;
}

void FrontierWalker::GoStraight(SceneObject& body, const Vector3& point, float speed) { StepTo(body, point, speed); }

void FrontierWalker::Face(SceneObject& body, const Vector3& point)
{
    const Vector3 way = WayOnGround(body.Position(), point);
    // Both sides are squares: at a distance of 0.1 or less the body keeps its rotation.
    if (glm::dot(way, way) > LeastFacingDistanceSquared) body.SetRotation(LookRotation(way));
}

// ---- Attackers

bool FrontierWalker::Seek(const VantrethGame& game, const SceneObject& body, const Vector3& point)
{
    if (Time::Scaled() < nextWayTime) return false;
    // Set before the search, so that a search without success waits its turn as well.
    nextWayTime = Time::Scaled() + rules->SecondsBetweenWays;
    Stop();
    if (!game.World) return false;

    const Vector3 position = body.Position();
    // Walls count as open here, so the goal may lie behind one.
    const GridPosition goal = NearestTileInReach(*game.World, position, point, TileMap::ClosedToAttackers);
    if (goal == WorldGrid::WorldToGrid(position)) return true;
    if (!TakeWay(*game.World, body, goal)) TakeWayToBarrier(game, body, goal);
    return false;
}

// The way that counts all walls as open, as far as it can be reached. The next wall on it becomes the barrier; those
// that stand alone are walked around.
void FrontierWalker::TakeWayToBarrier(const VantrethGame& game, const SceneObject& body, GridPosition goal)
{
    const WorldGrid& world = *game.World;
    const GridPosition here = WorldGrid::WorldToGrid(body.Position());
    const std::vector<GridPosition> open = world.Map().FindPath(here, goal, TileMap::ClosedToAttackers);
    // Looks from the goal backwards for the last tile that can be reached with the walls shut.
    // Walls that can be walked around lie before it and so drop out.
    const auto reached = std::find_if(
        open.rbegin(), open.rend(), [&](GridPosition tile) { return world.Map().HasWay(here, tile, TileMap::Closed); });
    // The base of a reverse iterator is the tile after it, here the first one barred. On a way A,
    // B, C, D with the wall at C, the search stops at B and this is C. It is the end if there is
    // no way at all, or if nothing bars it.
    const auto barred = reached.base();
    PlacedBuilding* wall = nullptr;
    if (barred == open.end() || !game.Buildings ||
        !game.Buildings->TryFindNearestBreachableWall(world.GetStandingPosition(*barred), wall))
        return;
    Bar(*wall);
    if (reached != open.rend()) TakeWay(world, body, *reached);
}

bool FrontierWalker::IsStoppedByGate(const VantrethGame& game)
{
    PlacedBuilding* gate = nullptr;
    // Only the next waypoint is asked about, so a gate farther along is left alone until it is
    // reached.
    if (!IsWalking() || !game.Buildings || !game.Buildings->TryFindGateBlockingStep(way[next], gate)) return false;
    Bar(*gate);
    // Without a way, ReachBarrier goes straight at the gate.
    Stop();
    return true;
}

void FrontierWalker::Bar(PlacedBuilding& wall)
{
    barrier = &wall;
    barrierTile = wall.Tile->Grid();
    // The flag outlasts the building: the handle reads as none once that is destroyed, and the
    // flag stays until LeaveBarrier clears it.
    hasBarrier = true;
}

// The player may move what stands there, and put it anywhere.
bool FrontierWalker::IsBarred(const WorldGrid& world) const
{
    const PlacedBuilding* wall = barrier;
    if (!wall || !wall->IsComplete() || wall->Tile->Grid() != barrierTile) return false;
    // Something closed on the next tile ends the siege too, since the way to the barrier no longer
    // holds. At the end of the way there is no next tile to ask about.
    return !IsWalking() || !world.Map().Has(WorldGrid::WorldToGrid(way[next]), TileMap::Closed);
}

void FrontierWalker::LeaveBarrier()
{
    barrier = nullptr;
    hasBarrier = false;
    // The next Seek need not wait out the rest of the interval.
    nextWayTime = 0;
    Stop();
}

bool FrontierWalker::ReachBarrier(const VantrethGame& game, SceneObject& body, float speed)
{
    // Must come before the barrier is used below, as it may have been destroyed since the last
    // frame.
    if (!IsBarred(*game.World))
    {
        LeaveBarrier();
        return false;
    }
    const Vector3 place = barrier->Object().Position();
    const Vector3 rest = WayOnGround(body.Position(), place);
    // A gate met on the way takes the barrier's place, and that frame passes without a step.
    if (glm::dot(rest, rest) > rules->BarrierReachSquared)
    {
        // At its end only the last tile is left to cross.
        if (!IsWalking()) GoStraight(body, place, speed);
        else if (!IsStoppedByGate(game)) Follow(body, speed);
        return false;
    }
    Face(body, place);
    return true;
}

void FrontierWalker::StrikeBarrier(const VantrethGame& game, float damage)
{
    bool isDestroyed = false;
    if (!game.Buildings || !game.Buildings->ApplyHostileBreachDamage(barrier, damage, isDestroyed)) return;
    if (game.Audio) game.Audio->PlayCombat();
    // The way through the gap is looked for afresh.
    if (isDestroyed) LeaveBarrier();
}

// ---- Ground

GridPosition NearestTileInReach(const WorldGrid& world, const Vector3& from, const Vector3& point, std::uint8_t closed)
{
    const GridPosition middle = WorldGrid::WorldToGrid(point);
    // Its own tile is what remains if nothing better is found.
    GridPosition best = WorldGrid::WorldToGrid(from);
    float nearest = GroundDistance(from, point);
    const auto consider = [&](GridPosition tile) {
        // To stand on, a tile must be free in the full sense, whatever the way there may pass.
        if (world.Map().Has(tile, TileMap::Closed)) return;
        const float distance = GroundDistance(world.GetStandingPosition(tile), point);
        if (distance >= nearest || !world.HasWay(from, tile, closed)) return;
        nearest = distance;
        best = tile;
    };
    if (!world.Map().Has(middle, TileMap::Closed) && world.HasWay(from, middle, closed)) return middle;
    // No tile of a ring is nearer than this.
    for (int ring = 1; static_cast<float>(ring) - 0.5f < nearest && ring < world.Size(); ++ring)
        for (int along = -ring; along < ring; ++along)
        {
            // Four sides, each without its last corner, so no tile comes twice: ring 1 has 8
            // tiles, ring 2 has 16. With a tile found at 2.4, ring 3 is not searched, because 2.5
            // is not below that.
            consider({middle.X + along, middle.Z - ring});
            consider({middle.X + ring, middle.Z + along});
            consider({middle.X - along, middle.Z + ring});
            consider({middle.X - ring, middle.Z - along});
        }
    return best;
}

Vector3 PlaceInPack(int number, float distance)
{
    // Six directions, 60 degrees apart, beginning at 20: number 1 and number 7 both get 80. The
    // result is an offset, not a place.
    return FromEuler(0, 20 + 60 * static_cast<float>(number % 6), 0) * Vector3(0, 0, distance);
}

GridPosition ColonyCenterOf(const WorldGrid& world)
{
    return world.HasBaseCenter() ? world.BaseCenter() : GridPosition{world.Size() / 2, world.Size() / 2};
}

bool IsJoinedToColony(const WorldGrid& world, GridPosition tile)
{
    return world.Map().HasWay(ColonyCenterOf(world), tile, TileMap::NoLand);
}

bool CanComeFrom(const WorldGrid& world, GridPosition tile)
{
    // The tile itself must be free, but the way to the colony needs only land. Walls around the
    // colony don't keep an attack from beginning.
    return !world.Map().Has(tile, TileMap::Closed) && IsJoinedToColony(world, tile);
}

const WorldTile* FindFarthestLand(const WorldGrid& world)
{
    const GridPosition center = ColonyCenterOf(world);
    const WorldTile* farthest = nullptr;
    // Below 0, so that even the center itself can be chosen.
    int most = -1;
    for (int z = 0; z < world.Size(); ++z)
        for (int x = 0; x < world.Size(); ++x)
        {
            const int distance = std::max(std::abs(x - center.X), std::abs(z - center.Z));
            // The distance is compared first, so only tiles farther out than the best need a
            // search for a way. Of equals the first stays.
            if (distance <= most || !CanComeFrom(world, {x, z})) continue;
            most = distance;
            farthest = world.GetTile({x, z});
        }
    return farthest;
}

TileMap WithGatesShut(const VantrethGame& game)
{
    // A copy; the gates stay open for everyone else.
    TileMap land = game.World->Map();
    if (game.Buildings)
        for (const PlacedBuilding* gate : game.Buildings->FinishedBuildings(BuildingKind::WoodenGate))
            if (gate) land.Set(gate->Tile->Grid(), TileMap::Occupied, true);
    return land;
}
}
