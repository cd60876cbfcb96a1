#include "game/world/WayPoints.h"

#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <array>

namespace Vantreth
{
namespace
{
// Half as wide as they look.
constexpr float TrunkRadius = 0.15f;
constexpr float RockRadius = 0.42f;
constexpr float BodyRadius = 0.18f;

// From the middle of a tile. Farther out, attackers would stop to break a gate on the next tile.
constexpr float FarthestAside = 0.47f;
// Where the next tile is closed, shoulders stay on this one.
constexpr float FarthestBesideClosed = 0.5f - BodyRadius;
constexpr float FarthestInTheOpen = 0.3f;

// Of two ways that are as free, the straighter one is taken.
constexpr float DetourTrouble = 0.3f;

struct Obstacle
{
    Vector2 Middle{0, 0};
    // 0 where nothing stands.
    float Radius = 0;
};

using TwoSides = std::array<Vector2, 2>;

// How one gets past a tile.
struct Passage
{
    TwoSides Sides;
    // The side of the tile before from which each is reached best.
    std::array<int, 2> From{0, 0};
};

Vector2 OnGround(const Vector3& point) { return {point.x, point.z}; }

Obstacle ObstacleOn(const WorldGrid& world, GridPosition tile)
{
    const ResourceNode* node = world.Map().Has(tile, TileMap::Resource) ? world.GetTile(tile)->Resource() : nullptr;
    if (!node) return {};
    return {OnGround(node->DrawnPosition()), node->Kind() == ResourceKind::Wood ? TrunkRadius : RockRadius};
}

// What speaks against walking straight from one point to the next. Shoulders may brush against a rock, but nobody walks
// through it where there is any other way.
float Trouble(const Vector2& from, const Vector2& to, const Obstacle& obstacle)
{
    if (obstacle.Radius == 0) return 0;
    const Vector2 way = to - from, rest = obstacle.Middle - from;
    const float share = std::clamp(glm::dot(rest, way) / std::max(glm::dot(way, way), 0.0001f), 0.0f, 1.0f);
    const float overlap = obstacle.Radius + BodyRadius - glm::length(rest - way * share);
    if (overlap <= 0) return 0;
    return 2 * overlap + (overlap > BodyRadius ? 1 + 20 * (overlap - BodyRadius) : 0);
}

// To the left and to the right of an obstacle; in a bend, on its inner and its outer side. A side without room is the
// middle of the tile.
TwoSides SidesOf(const WorldGrid& world, const Obstacle& obstacle, const Vector2& middle, GridPosition tile,
                 GridPosition before, GridPosition next)
{
    const GridPosition in{tile.X - before.X, tile.Z - before.Z}, out{next.X - tile.X, next.Z - tile.Z};
    const GridPosition aside = in == out ? GridPosition{-in.Z, in.X} : GridPosition{out.X - in.X, out.Z - in.Z};
    TwoSides sides{middle, middle};
    for (const int side : {0, 1})
    {
        const GridPosition beside = side == 0 ? aside : GridPosition{-aside.X, -aside.Z};
        const auto isClosed = [&](int x, int z) { return world.Map().Has({tile.X + x, tile.Z + z}, TileMap::Closed); };
        const bool isNarrow = isClosed(beside.X, beside.Z) || isClosed(beside.X, 0) || isClosed(0, beside.Z);
        const Vector2 corner(static_cast<float>(beside.X), static_cast<float>(beside.Z));
        const Vector2 direction = glm::normalize(corner);
        const float wanted =
            std::max(0.0f, glm::dot(obstacle.Middle - middle, direction) + obstacle.Radius + BodyRadius);
        const float room = (isNarrow ? FarthestBesideClosed : FarthestAside) * glm::length(corner);
        if (!isNarrow || wanted - BodyRadius <= room) sides[side] += direction * std::min(wanted, room);
    }
    return sides;
}

// Whoever passes a tree on one side may get past the next one better on the same side. So both sides are followed to
// the end, each from the better one before, and the points are taken from there backwards.
void ChooseSides(const WorldGrid& world, const Vector3& start, std::span<const GridPosition> tiles,
                 std::span<Vector3> points)
{
    static std::vector<Passage> passages;
    passages.clear();
    GridPosition before = WorldGrid::WorldToGrid(start);
    Obstacle last = ObstacleOn(world, before);
    TwoSides from{OnGround(start), OnGround(start)};
    std::array<float, 2> troubles{0, 0};
    for (std::size_t i = 0; i < tiles.size(); ++i)
    {
        const Vector2 middle = OnGround(points[i]);
        const Obstacle obstacle = ObstacleOn(world, tiles[i]);
        Passage& passage = passages.emplace_back(Passage{{middle, middle}});
        if (obstacle.Radius > 0 && i + 1 < tiles.size())
            passage.Sides = SidesOf(world, obstacle, middle, tiles[i], before, tiles[i + 1]);

        // In the open there is nothing to choose.
        if (obstacle.Radius > 0 || last.Radius > 0)
        {
            std::array<float, 2> sums;
            for (const int side : {0, 1})
            {
                const Vector2 to = passage.Sides[side];
                const auto troubleFrom = [&](int other) {
                    const Vector2 way = to - from[other];
                    return troubles[other] + DetourTrouble * glm::dot(way, way) + Trouble(from[other], to, last) +
                           Trouble(from[other], to, obstacle);
                };
                const float first = troubleFrom(0), second = troubleFrom(1);
                passage.From[side] = second < first;
                sums[side] = std::min(first, second);
            }
            troubles = sums;
        }
        from = passage.Sides;
        last = obstacle;
        before = tiles[i];
    }

    int side = 0;
    for (std::size_t i = points.size(); i-- > 0; side = passages[i].From[side])
    {
        points[i].x = passages[i].Sides[side].x;
        points[i].z = passages[i].Sides[side].y;
    }
}

// Or people would swerve at the last moment: the way bends on the open tile before an obstacle already, and on the one
// behind it. Near houses and water it keeps to the middle.
void BendBeforeAndBehind(const WorldGrid& world, const Vector3& start, std::span<const GridPosition> tiles,
                         std::span<Vector3> points)
{
    const auto isTaken = [&](std::size_t i) { return world.Map().Has(tiles[i], TileMap::Resource); };
    for (std::size_t i = 0; i + 1 < points.size(); ++i)
    {
        if (isTaken(i) || !(isTaken(i + 1) || (i > 0 && isTaken(i - 1)))) continue;
        if (std::ranges::any_of(WorldGrid::ResourceWorkOffsets, [&](GridPosition offset) {
                return world.Map().Has({tiles[i].X + offset.X, tiles[i].Z + offset.Z}, TileMap::Closed);
            }))
            continue;
        const Vector3 bend = ((i > 0 ? points[i - 1] : start) + points[i + 1]) * 0.5f - points[i];
        points[i].x += std::clamp(bend.x, -FarthestInTheOpen, FarthestInTheOpen);
        points[i].z += std::clamp(bend.z, -FarthestInTheOpen, FarthestInTheOpen);
    }
}
}

void PassBesideObstacles(const WorldGrid& world, const Vector3& start, std::span<const GridPosition> tiles,
                         std::span<Vector3> points)
{
    if (std::ranges::none_of(tiles, [&](GridPosition tile) { return world.Map().Has(tile, TileMap::Resource); }))
        return;
    ChooseSides(world, start, tiles, points);
    BendBeforeAndBehind(world, start, tiles, points);
}
}
