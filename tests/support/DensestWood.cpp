#include "tests/support/DensestWood.h"

#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

namespace Vantreth
{
namespace
{
bool HasTree(const WorldGrid& world, GridPosition place)
{
    const ResourceNode* node = world.GetTile(place)->Resource();
    return node && node->Kind() == ResourceKind::Wood;
}
}

WorldTile& DensestWood(const WorldGrid& world)
{
    GridPosition densest;
    int most = -1;
    for (int x = 8; x < 52; ++x)
        for (int z = 8; z < 52; ++z)
        {
            int trees = 0;
            for (int dx = -3; dx <= 3; ++dx)
                for (int dz = -3; dz <= 3; ++dz) trees += HasTree(world, {x + dx, z + dz});
            if (trees <= most || !HasTree(world, {x, z})) continue;
            most = trees;
            densest = {x, z};
        }
    return *world.GetTile(densest);
}

WorldTile& FarthestShore(const WorldGrid& world)
{
    for (int x = 57; x > 30; --x)
        for (int z = 2; z < 58; ++z)
            if (WorldTile* tile = world.GetTile({x, z}); tile->IsWalkable() && !tile->Resource()) return *tile;
    return *world.GetTile({30, 30});
}
}
