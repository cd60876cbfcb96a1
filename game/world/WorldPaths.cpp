#include "engine/math/Numbers.h"
#include "game/world/ResourceNode.h"
#include "game/world/WayPoints.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <limits>

// Ways over the map for everybody who walks. Locked ground can be walked on.
namespace Vantreth
{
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
