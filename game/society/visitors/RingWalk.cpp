#include "game/society/visitors/RingWalk.h"

#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

namespace Vantreth
{
bool IsFreeForStrangers(const WorldGrid& world, GridPosition grid)
{
    const WorldTile* tile = world.GetTile(grid);
    return tile && tile->IsWalkable() && !tile->Resource();
}

GridPosition FindWaitingTile(const WorldGrid& world, GridPosition middle, int nearest, int farthest, int start)
{
    // Free, but no meadow.
    std::optional<GridPosition> second;
    const auto isBest = [&](GridPosition grid) {
        if (!IsFreeForStrangers(world, grid)) return false;
        const TerrainKind terrain = world.GetTile(grid)->Terrain();
        if (terrain == TerrainKind::Grass || terrain == TerrainKind::Fertile) return true;
        if (!second) second = grid;
        return false;
    };
    if (nearest == 0 && isBest(middle)) return middle;
    for (int radius = std::max(nearest, 1); radius <= farthest; ++radius)
        if (const auto tile = FindOnRing(middle, radius, start, isBest)) return *tile;
    return second.value_or(middle);
}
}
