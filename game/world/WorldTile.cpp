#include "game/world/WorldTile.h"

#include "game/world/ResourceNode.h"

namespace Vantreth
{
void WorldTile::Configure(TileMap& tiles, GridPosition position, TerrainKind kind)
{
    map = &tiles;
    grid = position;
    terrain = kind;
    map->Set(grid, TileMap::Water, IsWater());
}

ResourceNode* WorldTile::Resource() const { return resource; }

void WorldTile::SetResource(ResourceNode* node)
{
    resource = node;
    map->Set(grid, TileMap::Resource, node != nullptr);
}
}
