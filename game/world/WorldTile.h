#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/world/TileMap.h"

// One tile of the world: its ground, and what stands on it. The world grid makes all tiles and they live as long as it.
// Its object stands at the tile's centre at the height of the ground and can be tapped; the ground itself is drawn as a
// whole elsewhere.
namespace Vantreth
{
class ResourceNode;

class WorldTile final : public Component
{
public:
    // The map must outlive the tile.
    void Configure(TileMap& tiles, GridPosition position, TerrainKind kind);

    GridPosition Grid() const { return grid; }
    TerrainKind Terrain() const { return terrain; }

    // Outside the secured territory.
    bool Locked() const { return Is(TileMap::Locked); }
    void SetLocked(bool value) { map->Set(grid, TileMap::Locked, value); }

    // Kept by the building system: the anchor of a completed building, but for gates and what is low enough to cross.
    bool Occupied() const { return Is(TileMap::Occupied); }
    void SetOccupied(bool value, bool isWall = false)
    {
        map->Set(grid, TileMap::Occupied, value);
        map->Set(grid, TileMap::Solid, value && !isWall);
    }
    void SetLow(bool value) { map->Set(grid, TileMap::Low, value); }

    // The tree or stone that stands here, or none.
    ResourceNode* Resource() const;
    void SetResource(ResourceNode* node);

    bool IsWater() const { return IsWaterTerrain(terrain); }
    // Whether the land ends at one of the three tiles on this side; without a direction, whether it does at any of the
    // eight around.
    bool IsAtShore(int x = 0, int z = 0) const;
    // Locked tiles and tiles with a tree or stone can be walked on.
    bool IsWalkable() const { return !Is(TileMap::Closed); }
    bool IsBuildable() const { return !Is(TileMap::ClosedToWorkers); }

private:
    bool Is(std::uint8_t marks) const { return map->Has(grid, marks); }

    TileMap* map = nullptr;
    GridPosition grid;
    TerrainKind terrain = TerrainKind::Grass;
    Handle<ResourceNode> resource;
};
}
