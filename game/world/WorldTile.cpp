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

bool WorldTile::IsAtShore(int x, int z) const
{
    for (int dx = -1; dx <= 1; ++dx)
        for (int dz = -1; dz <= 1; ++dz)
            if ((x == 0 || x == dx) && (z == 0 || z == dz) && map->Has({grid.X + dx, grid.Z + dz}, TileMap::NoLand))
                return true;
    return false;
}

ResourceNode* WorldTile::Resource() const { return resource; }

void WorldTile::SetResource(ResourceNode* node)
{
    resource = node;
    map->Set(grid, TileMap::Resource, node != nullptr);
}
}
