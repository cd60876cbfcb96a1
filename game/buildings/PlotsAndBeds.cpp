/*
 * Decides which finished farms and bedrolls people must walk around. It marks what stands on each
 * tile, closes the tiles of all these low buildings, and then opens again those that would cut
 * something off. The test relies on all of them being closed first.
 */
#include "game/buildings/PlotsAndBeds.h"

#include "game/buildings/PlacedBuilding.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <optional>

namespace Vantreth
{
namespace
{
template <class Act>
void ForEachWithin(int distance, GridPosition middle, const Act& act)
{
    for (int z = -distance; z <= distance; ++z)
        for (int x = -distance; x <= distance; ++x) act(GridPosition{middle.X + x, middle.Z + z});
}
}

void OpenPlotsAndBeds(const std::vector<Handle<PlacedBuilding>>& buildings, const WorldGrid& world)
{
    // Taken includes blueprints, but gates are skipped altogether. Firm means a finished building
    // that is not low.
    enum : std::uint8_t
    {
        Taken = 1,
        Wall = 2,
        Firm = 4
    };
    const TileMap& map = world.Map();
    std::vector<std::uint8_t> marks(static_cast<std::size_t>(world.Size() * world.Size()));
    const auto marksAt = [&](GridPosition tile) -> std::uint8_t& {
        return marks[static_cast<std::size_t>(tile.Z * world.Size() + tile.X)];
    };
    std::vector<WorldTile*> low;
    for (const PlacedBuilding* building : buildings)
    {
        if (!building || !building->Tile || building->Kind() == BuildingKind::WoodenGate) continue;
        const bool isLow = building->Kind() == BuildingKind::Farm || building->Kind() == BuildingKind::Bedroll;
        std::uint8_t& found = marksAt(building->Tile->Grid());
        found |= building->Kind() == BuildingKind::WoodenWall ? Taken | Wall : Taken;
        if (!building->IsComplete()) continue;
        if (isLow) low.push_back(building->Tile);
        else found |= Firm;
    }
    // A tile that also holds a firm building is left alone, or opening it would let people through
    // that one.
    std::erase_if(low, [&](const WorldTile* tile) { return marksAt(tile->Grid()) & Firm; });
    const auto close = [](WorldTile& tile, bool isClosed) {
        tile.SetOccupied(isClosed);
        tile.SetLow(!isClosed);
    };
    for (WorldTile* tile : low) close(*tile, true);

    const auto isTaken = [&](GridPosition tile) { return map.Has(tile, TileMap::NoLand) || marksAt(tile) & Taken; };
    const auto isSurrounded = [&](GridPosition tile) {
        // The land test comes first, as marksAt checks no bounds.
        if (map.Has(tile, TileMap::NoLand) || marksAt(tile) & Wall) return false;
        int count = 0;
        ForEachWithin(1, tile, [&](GridPosition near) { count += near != tile && isTaken(near); });
        return count == 8;
    };
    const auto isInTheWay = [&](const WorldTile* tile) {
        bool isInTheWay = false;
        // In a lone field of 3 by 3 plots the middle one has eight taken neighbours, and each of
        // the nine lies within one tile of it, so all are opened.
        ForEachWithin(1, tile->Grid(), [&](GridPosition near) { isInTheWay |= isSurrounded(near); });
        // Two rows may part what lies on both sides.
        std::optional<GridPosition> side;
        ForEachWithin(2, tile->Grid(), [&](GridPosition near) {
            if (isInTheWay || map.Has(near, TileMap::Closed)) return;
            if (!side) side = near;
            isInTheWay = !map.HasWay(*side, near, TileMap::Closed);
        });
        return isInTheWay;
    };
    // All are judged before the first is opened, so the order of the list does not matter.
    std::erase_if(low, [&](const WorldTile* tile) { return !isInTheWay(tile); });
    for (WorldTile* tile : low) close(*tile, false);
}
}
