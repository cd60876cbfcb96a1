#include "engine/math/Numbers.h"
#include "game/world/ResourceNode.h"
#include "game/world/WayPoints.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <bitset>
#include <limits>

// Ways over the map for everybody who walks. Locked ground can be walked on.
namespace Vantreth
{
namespace
{
// The land around a tile, whatever stands on it: itself first, then the nearest.
std::vector<GridPosition> FindLandAround(const TileMap& map, GridPosition start)
{
    constexpr GridPosition Sides[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    std::bitset<SeededWorld::TileCount> isKnown;
    std::vector<GridPosition> tiles;
    const auto reach = [&](GridPosition tile) {
        const auto id = static_cast<std::size_t>(WorldGrid::ToTileId(tile));
        if (!isKnown[id]) tiles.push_back(tile);
        isKnown.set(id);
    };
    reach(start);
    for (std::size_t i = 0; i < tiles.size(); ++i)
        for (const GridPosition side : Sides)
            if (const GridPosition beside{tiles[i].X + side.X, tiles[i].Z + side.Z}; !map.Has(beside, TileMap::NoLand))
                reach(beside);
    return tiles;
}
}

std::vector<Vector3> WorldGrid::StandingPositions(const std::vector<GridPosition>& way) const
{
    std::vector<Vector3> positions;
    positions.reserve(way.size());
    for (const GridPosition grid : way) positions.push_back(GetStandingPosition(grid));
    return positions;
}

std::vector<Vector3> WorldGrid::FindPath(const Vector3& start, GridPosition goal, bool avoidResourceTiles) const
{
    const std::uint8_t closed = avoidResourceTiles ? TileMap::ClosedToWorkers : TileMap::Closed;
    const std::vector<GridPosition> tilesOfWay = map.FindPath(WorldToGrid(start), goal, closed);
    std::vector<Vector3> way = StandingPositions(tilesOfWay);
    PassBesideObstacles(*this, start, tilesOfWay, way);
    return way;
}

void WorldGrid::FindPath(const Vector3& start, GridPosition goal, std::vector<Vector3>& way) const
{
    static std::vector<GridPosition> tilesOfWay;
    map.FindPath(WorldToGrid(start), goal, TileMap::Closed, tilesOfWay);
    way.clear();
    for (const GridPosition grid : tilesOfWay) way.push_back(GetStandingPosition(grid));
    PassBesideObstacles(*this, start, tilesOfWay, way);
}

std::vector<Vector3> WorldGrid::FindWayOutOfGap(const Vector3& start) const
{
    const GridPosition here = WorldToGrid(start);
    if (!TileMap::Contains(here)) return {};

    // In tiles. A larger place has to have a gate, if one can lead out: in place of a wall, which attackers break, too.
    constexpr int LargestGap = 6, LargestSquare = 100;
    if (map.CountInReach(here, TileMap::Closed) > LargestGap &&
        map.CountInReach(here, TileMap::ClosedToAttackers) > LargestSquare)
        return {};

    // In the next yard it would be shut in as well. But a town behind walls only waits for its gate, and is as good as
    // the land around it.
    constexpr int SmallestTown = 60;
    const auto roomAround = [&](GridPosition tile) {
        return std::pair(std::min(map.CountInReach(tile, TileMap::Closed), SmallestTown),
                         map.CountInReach(tile, TileMap::ClosedToAttackers));
    };
    GridPosition outside = here;
    for (const GridPosition tile : FindLandAround(map, here))
        if (!map.Has(tile, TileMap::ClosedToWorkers) && roomAround(tile) > roomAround(outside)) outside = tile;
    return StandingPositions(map.FindPath(here, outside, TileMap::NoLand));
}

WorldTile* WorldGrid::FindSide(GridPosition place, std::span<const GridPosition> sides,
                               const SettlerAgent* resident) const
{
    for (const std::uint8_t closed : {TileMap::ClosedToWorkers, TileMap::Closed})
        for (const GridPosition side : sides)
        {
            const GridPosition beside{place.X + side.X, place.Z + side.Z};
            if (WorldTile* tile = GetTile(beside); !map.Has(beside, closed) && IsReachableFor(resident, tile))
                return tile;
        }
    return nullptr;
}

std::array<GridPosition, 8> WorldGrid::SidesFrom(std::int64_t number)
{
    std::array<GridPosition, 8> sides = ResourceWorkOffsets;
    std::ranges::rotate(sides, sides.begin() + ChosenPlace(number, static_cast<int>(sides.size())));
    return sides;
}

bool WorldGrid::HasWayToWork(const Vector3& start, const ResourceNode& resource) const
{
    if (!resource.Tile()) return false;
    const GridPosition from = WorldToGrid(start), center = resource.Tile()->Grid();
    return std::ranges::any_of(ResourceWorkOffsets, [&](GridPosition offset) {
        const GridPosition beside{center.X + offset.X, center.Z + offset.Z};
        return !map.Has(beside, TileMap::ClosedToWorkers) && map.HasWay(from, beside, TileMap::Closed);
    });
}

bool WorldGrid::TryFindResourceWorkPath(const Vector3& start, const ResourceNode* resource, int workerVariant,
                                        GridPosition& workGrid, std::vector<Vector3>& route) const
{
    route.clear();
    workGrid = {0, 0};
    if (!resource || !resource->Tile() || resource->IsDepleted()) return false;

    // Each worker begins with a side of its own; among equally long walks the first side wins.
    constexpr int sides = static_cast<int>(ResourceWorkOffsets.size());
    const GridPosition center = resource->Tile()->Grid();
    std::array<GridPosition, sides> candidates;
    for (int i = 0; i < sides; ++i)
    {
        const GridPosition offset = ResourceWorkOffsets[((workerVariant & 0x7FFFFFFF) % sides + i) % sides];
        candidates[i] = {center.X + offset.X, center.Z + offset.Z};
    }

    const GridPosition from = WorldToGrid(start);
    int fewest = std::numeric_limits<int>::max();
    std::uint8_t avoided = 0;
    for (const std::uint8_t closed : {TileMap::ClosedToWorkers, TileMap::Closed})
    {
        std::array<int, sides> steps;
        map.Measure(from, candidates, closed, steps);
        int best = -1;
        for (int i = 0; i < sides; ++i)
        {
            if (steps[i] == TileMap::Unreachable || map.Has(candidates[i], TileMap::ClosedToWorkers)) continue;
            if (best < 0 || i + 16 * steps[i] < best + 16 * steps[best]) best = i;
        }
        if (best < 0 || 2 * steps[best] >= fewest) continue;
        fewest = steps[best];
        avoided = closed;
        workGrid = candidates[best];
    }
    if (!avoided) return false;
    const std::vector<GridPosition> tilesOfWay = map.FindPath(from, workGrid, avoided);
    route = StandingPositions(tilesOfWay);
    PassBesideObstacles(*this, start, tilesOfWay, route);
    return true;
}
}
