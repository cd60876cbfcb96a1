#pragma once

#include "game/world/GridPosition.h"

#include <functional>
#include <optional>

// How strangers find a place around the colony: on the square of tiles at one distance from a middle, once around.
namespace Vantreth
{
class WorldGrid;

constexpr int RingLength(int radius) { return 8 * radius; }

// Place 0 is the corner with the lowest x and z. From there the ring runs along x first.
constexpr GridPosition RingTile(GridPosition middle, int radius, int place)
{
    const int side = 2 * radius;
    const int along = place % side;
    switch (place / side)
    {
    case 0: return {middle.X - radius + along, middle.Z - radius};
    case 1: return {middle.X + radius, middle.Z - radius + along};
    case 2: return {middle.X + radius - along, middle.Z + radius};
    default: return {middle.X - radius, middle.Z + radius - along};
    }
}

// The first tile from this place on that passes.
template <class Test>
std::optional<GridPosition> FindOnRing(GridPosition middle, int radius, int start, const Test& passes)
{
    for (int i = 0; i < RingLength(radius); ++i)
        if (const GridPosition tile = RingTile(middle, radius, (start + i) % RingLength(radius)); passes(tile))
            return tile;
    return std::nullopt;
}

// Whether a stranger can stand there: neither tree nor stone is in the way.
bool IsFreeForStrangers(const WorldGrid& world, GridPosition grid);
// Where strangers wait: on the nearest of these squares that has a free tile of meadow in plain sight, else on any free
// tile, meadows first. Whoever needs more room than a body tells where there is some, and waits elsewhere only if that
// is nowhere.
GridPosition FindWaitingTile(const WorldGrid& world, GridPosition middle, int nearest, int farthest, int start,
                             const std::function<bool(GridPosition)>& hasRoom = {});
}
