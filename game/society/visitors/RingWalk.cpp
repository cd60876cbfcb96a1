#include "game/society/visitors/RingWalk.h"

#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

namespace Vantreth
{
bool IsFreeForStrangers(const WorldGrid& world, GridPosition grid)
{
    const WorldTile* tile = world.GetTile(grid);
    return tile && tile->IsBuildable();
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

GridPosition FindWaitingTile(const WorldGrid& world, GridPosition middle, int nearest, int farthest, int start,
                             const std::function<bool(GridPosition)>& hasRoom)
{
    // A place without room is worse than any other.
    constexpr int Hidden = 1, NoMeadow = 2, TooNarrow = 3;
    GridPosition best = middle;
    int leastFault = NoMeadow + TooNarrow + 1;
    const auto isFaultless = [&](GridPosition grid) {
        if (!IsFreeForStrangers(world, grid)) return false;
        const TerrainKind terrain = world.GetTile(grid)->Terrain();
        const bool isMeadow = terrain == TerrainKind::Grass || terrain == TerrainKind::Fertile;
        const int fault = (!isMeadow                ? NoMeadow
                           : IsInSight(world, grid) ? 0
                                                    : Hidden) +
                          (hasRoom && !hasRoom(grid) ? TooNarrow : 0);
        if (fault < leastFault)
        {
            leastFault = fault;
            best = grid;
        }
        return fault == 0;
    };
    if (nearest == 0 && isFaultless(middle)) return middle;
    for (int radius = std::max(nearest, 1); radius <= farthest; ++radius)
        if (FindOnRing(middle, radius, start, isFaultless)) break;
    return best;
}
}
