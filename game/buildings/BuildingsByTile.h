#pragma once

#include "engine/core/Handle.h"
#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <span>
#include <vector>

// Which buildings are anchored on each tile, so that a question about one place looks only at what stands around it.
// Only for the building system, which keeps it in line with its list.
namespace Vantreth
{
class PlacedBuilding;

class BuildingsByTile
{
public:
    void Add(PlacedBuilding& building, GridPosition tile);
    void Remove(const PlacedBuilding& building, GridPosition tile);
    std::span<const Handle<PlacedBuilding>> At(GridPosition tile) const;

    // Calls for each living building that is anchored at most so many tiles away on either axis.
    template <class Act>
    void ForEachNear(GridPosition tile, int distance, const Act& act) const
    {
        for (int z = tile.Z - distance; z <= tile.Z + distance; ++z)
            for (int x = tile.X - distance; x <= tile.X + distance; ++x)
                for (PlacedBuilding* building : At({x, z}))
                    if (building) act(*building);
    }

    // One of them that matches, or none; a building on the tile itself is found at once.
    template <class Matches>
    PlacedBuilding* FindNear(GridPosition tile, int distance, const Matches& matches) const
    {
        for (int reach : {0, distance})
            for (int z = tile.Z - reach; z <= tile.Z + reach; ++z)
                for (int x = tile.X - reach; x <= tile.X + reach; ++x)
                    for (PlacedBuilding* building : At({x, z}))
                        if (building && matches(*building)) return building;
        return nullptr;
    }

private:
    // By tile id; empty before the first building.
    std::vector<std::vector<Handle<PlacedBuilding>>> tiles;
};
}
