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

namespace
{
// Seen from where the player usually looks, a roof or a crown hides whoever stands right behind it.
bool IsInSight(const WorldGrid& world, GridPosition grid)
{
    if (world.IsRoofedAt(world.GetStandingPosition(grid))) return false;
    constexpr GridPosition Before[] = {{-1, -1}, {-1, 0}, {0, -1}};
    return std::ranges::none_of(Before, [&](const GridPosition& step) {
        const WorldTile* tile = world.GetTile({grid.X + step.X, grid.Z + step.Z});
        return tile && (tile->Occupied() || tile->Resource());
    });
}
}

GridPosition FindWaitingTile(const WorldGrid& world, GridPosition middle, int nearest, int farthest, int start)
{
    // A meadow in the shade, and what is no meadow.
    std::optional<GridPosition> second, third;
    const auto isBest = [&](GridPosition grid) {
        if (!IsFreeForStrangers(world, grid)) return false;
        const TerrainKind terrain = world.GetTile(grid)->Terrain();
        const bool isMeadow = terrain == TerrainKind::Grass || terrain == TerrainKind::Fertile;
        if (isMeadow && IsInSight(world, grid)) return true;
        std::optional<GridPosition>& other = isMeadow ? second : third;
        if (!other) other = grid;
        return false;
    };
    if (nearest == 0 && isBest(middle)) return middle;
    for (int radius = std::max(nearest, 1); radius <= farthest; ++radius)
        if (const auto tile = FindOnRing(middle, radius, start, isBest)) return *tile;
    return second.value_or(third.value_or(middle));
}
}
