#include "game/buildings/BuildingsByTile.h"

#include "game/buildings/PlacedBuilding.h"
#include "game/world/TileMap.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
void BuildingsByTile::Add(PlacedBuilding& building, GridPosition tile)
{
    if (!TileMap::Contains(tile)) return;
    if (tiles.empty()) tiles.resize(WorldGrid::DefaultSize * WorldGrid::DefaultSize);
    tiles[WorldGrid::ToTileId(tile)].push_back(&building);
}

void BuildingsByTile::Remove(const PlacedBuilding& building, GridPosition tile)
{
    if (tiles.empty() || !TileMap::Contains(tile)) return;
    std::erase_if(tiles[WorldGrid::ToTileId(tile)],
                  [&](const Handle<PlacedBuilding>& other) { return !other || other == &building; });
}

std::span<const Handle<PlacedBuilding>> BuildingsByTile::At(GridPosition tile) const
{
    if (tiles.empty() || !TileMap::Contains(tile)) return {};
    return tiles[WorldGrid::ToTileId(tile)];
}
}
