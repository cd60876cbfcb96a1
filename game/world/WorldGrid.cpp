#include "game/world/WorldGrid.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/pick/Collider.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/GroundSurface.h"
#include "game/surface/WaterSurface.h"
#include "game/world/Heights.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr auto TerrainNames =
    NamesOf<TerrainKind>({"Grass", "Fertile", "Forest", "Rock", "ShallowWater", "DeepWater", "Ruins"});

constexpr double FirstRegrowthAfterLoad = 8;

Vector3 TileCenter(GridPosition grid, float height)
{
    constexpr float half = (WorldGrid::DefaultSize - 1) * 0.5f;
    return {static_cast<float>(grid.X) - half, height, static_cast<float>(grid.Z) - half};
}
}

WorldGrid::WorldGrid() = default;
WorldGrid::~WorldGrid() = default;

void WorldGrid::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    if (tiles.empty()) LayTiles(owner, loaded);
    if (!ground) LayGround();
    CreateSurface();
    RestoreRoofs(loaded);
}

void WorldGrid::LayTiles(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    seed = loaded.Seed;
    unlockRadius = std::clamp(loaded.UnlockRadius, MinimumUnlockRadius, MaxUnlockRadius);
    tileRoot = &SceneObject::Create("Terrain", &Object());
    resourceRoot = &SceneObject::Create("Resources", &Object());
    for (const int id : loaded.DepletedResourceIds) depletedResourceIds.Add(id);

    hasBaseCenter = true;
    baseCenter = loaded.HasBaseCenter ? GridPosition{loaded.BaseX, loaded.BaseZ}
                                      : GridPosition{DefaultSize / 2, DefaultSize / 2};
    baseRadius = std::clamp(loaded.BaseRadius, 4, 10);
    gatherRadius = std::clamp(loaded.GatherRadius, 2, 8);
    pendingWoodRegrowth = std::max(0, loaded.PendingWoodRegrowth);
    pendingStoneRegrowth = std::max(0, loaded.PendingStoneRegrowth);
    if (pendingWoodRegrowth > 0 || pendingStoneRegrowth > 0) nextRegrowthTime = Time::Scaled() + FirstRegrowthAfterLoad;

    CreateTiles(SeededWorld::Generate(seed));
    RestoreDynamicResources(loaded.DynamicResources);
}

void WorldGrid::CreateTiles(const SeededWorld::Terrain& terrain)
{
    // What grows keeps away from water, also of tiles that come later.
    for (int id = 0; id < SeededWorld::TileCount; ++id)
        map.Set(FromTileId(id), TileMap::Water, IsWaterTerrain(terrain[id]));
    tiles.reserve(terrain.size());
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const GridPosition grid = FromTileId(id);
        const TerrainKind kind = terrain[id];
        SceneObject& object =
            SceneObject::Create(Fill("Tile_{0}_{1}_{2}", grid.X, grid.Z, TerrainNames.Name(kind)), tileRoot);
        object.SetLocalPosition(TileCenter(grid, SeededWorld::TileSurfaceHeight(seed, grid.X, grid.Z, kind)));
        object.Add<BoxCollider>().Set({0, -0.09f, 0}, {1.02f, 0.22f, 1.02f});
        WorldTile& tile = object.Add<WorldTile>();
        tile.Configure(map, grid, kind);
        tile.SetLocked(GridDistanceFromCenter(grid) > unlockRadius);
        tiles.push_back(&tile);

        if (depletedResourceIds.Contains(id)) continue;
        if (const auto resource = SeededWorld::ResourceAt(seed, grid.X, grid.Z, kind))
            CreateResourceNode(id, resource->Kind, resource->Amount, tile, false);
    }
}

void WorldGrid::Capture(VantrethSaveData& record) const
{
    record.WorldSize = DefaultSize;
    record.UnlockRadius = unlockRadius;
    record.HasBaseCenter = hasBaseCenter;
    record.BaseX = baseCenter.X;
    record.BaseZ = baseCenter.Z;
    record.BaseRadius = baseRadius;
    record.HasGatherArea = HasGatherArea();
    record.GatherX = GatherCenter().X;
    record.GatherZ = GatherCenter().Z;
    record.GatherRadius = gatherRadius;
    record.PendingWoodRegrowth = pendingWoodRegrowth;
    record.PendingStoneRegrowth = pendingStoneRegrowth;
    record.DepletedResourceIds.assign(depletedResourceIds.begin(), depletedResourceIds.end());
    record.DynamicResources = CaptureDynamicResources();
    record.RoofZoneIds.assign(roofZoneIds.begin(), roofZoneIds.end());
    record.RoofPlans = CaptureRoofPlans();
}

WorldTile* WorldGrid::GetTile(GridPosition grid) const
{
    return TileMap::Contains(grid) && !tiles.empty() ? tiles[ToTileId(grid)] : nullptr;
}

GridPosition WorldGrid::WorldToGrid(const Vector3& point)
{
    constexpr float farthest = 1e9f;
    constexpr float half = (DefaultSize - 1) * 0.5f;
    if (!(std::abs(point.x) < farthest && std::abs(point.z) < farthest)) return {-1, -1};
    return {RoundToInt(point.x + half), RoundToInt(point.z + half)};
}

int WorldGrid::GridDistanceFromCenter(GridPosition grid)
{
    return std::max(std::abs(grid.X - DefaultSize / 2), std::abs(grid.Z - DefaultSize / 2));
}

Vector3 WorldGrid::GetStandingPosition(GridPosition grid) const
{
    const WorldTile* tile = GetTile(grid);
    return (tile ? tile->Object().Position() : TileCenter(grid, 0)) + Vector3(0, Heights::Standing, 0);
}
}
