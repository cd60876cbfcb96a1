#include "game/buildings/BuildingPlacementRules.h"

#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResourceInventory.h"
#include "game/root/VantrethGame.h"
#include "game/world/Heights.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

// Where a building can stand, for everybody who asks: the preview, placing, moving and old saves.
namespace Vantreth
{
namespace
{
// How far outside a footprint a tree or a stone still stands in its way.
constexpr float TreeFootprintClearance = 0.46f;
constexpr float StoneFootprintClearance = 0.48f;
// Corners that only touch the water's tile are dry.
constexpr float ShoreTolerance = 0.025f;

// Two buildings that overlap are anchored at most so many tiles apart: half of each of the largest footprints, and both
// off their tiles' centres. The same for a building and what grows in the middle of a tile.
constexpr int OverlapDistance = 2;
constexpr int NaturalDistance = 1;

// How far a footprint gives way to another one that it overlaps, and what then lies between them.
constexpr float MostAside = 0.25f;
constexpr float Gap = 0.001f;

constexpr GridPosition Neighbours[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

bool Overlaps(BuildingKind kind, const Vector3& position, int facing, const PlacedBuilding& other)
{
    return PlacementRules::FootprintsOverlap(kind, position, facing, other.Kind(), other.Object().Position(),
                                             other.FacingQuarterTurns());
}

// Around a tile, the nearest first; of equally near ones the southern, then the western.
const std::vector<GridPosition>& NearestOffsets()
{
    static const std::vector<GridPosition> sorted = [] {
        constexpr int radius = PlacementRules::SmartPlacementRadius;
        const auto length = [](GridPosition offset) { return offset.X * offset.X + offset.Z * offset.Z; };
        std::vector<GridPosition> offsets;
        for (int z = -radius; z <= radius; ++z)
            for (int x = -radius; x <= radius; ++x)
                if (const int squared = length({x, z}); squared > 0 && squared <= radius * radius)
                    offsets.push_back({x, z});
        std::ranges::stable_sort(offsets, {}, length);
        return offsets;
    }();
    return sorted;
}
}

// ---- What asks nothing of the colony

Vector3 PlacementRules::ResolvePosition(const Vector3& tileCenter, const Vector3& point)
{
    const auto offset = [](float wanted) { return std::clamp(wanted, -MaximumSubTileOffset, MaximumSubTileOffset); };
    return tileCenter + Vector3(offset(point.x - tileCenter.x), Heights::Building, offset(point.z - tileCenter.z));
}

Vector3 PlacementRules::ResolvePosition(BuildingKind kind, const Vector3& tileCenter, const Vector3& point)
{
    const bool fillsTile = BuildingSystem::IsWallLineKind(kind) || BuildingSystem::IsFurnitureKind(kind);
    return ResolvePosition(tileCenter, fillsTile ? tileCenter : point);
}

bool PlacementRules::FootprintsOverlap(BuildingKind firstKind, const Vector3& firstPosition, int firstFacing,
                                       BuildingKind secondKind, const Vector3& secondPosition, int secondFacing)
{
    const Vector2 reach = (BuildingSystem::GetOrientedFootprint(firstKind, firstFacing) +
                           BuildingSystem::GetOrientedFootprint(secondKind, secondFacing)) *
                          0.5f;
    return std::abs(firstPosition.x - secondPosition.x) < reach.x &&
           std::abs(firstPosition.z - secondPosition.z) < reach.y;
}

bool PlacementRules::OverlapsNaturalResource(BuildingKind kind, const Vector3& position, int facing,
                                             const Vector3& resourcePosition, bool isStone)
{
    const float clearance = isStone ? StoneFootprintClearance : TreeFootprintClearance;
    const Vector2 footprint = BuildingSystem::GetOrientedFootprint(kind, facing);
    return std::abs(position.x - resourcePosition.x) < clearance + footprint.x / 2 &&
           std::abs(position.z - resourcePosition.z) < clearance + footprint.y / 2;
}

std::vector<GridPosition> PlacementRules::StraightWallLine(GridPosition start, GridPosition end, int maximumSegments)
{
    const int spanX = std::abs(end.X - start.X), spanZ = std::abs(end.Z - start.Z);
    const bool runsAlongZ = spanX < spanZ;
    const GridPosition step =
        runsAlongZ ? GridPosition{0, end.Z < start.Z ? -1 : 1} : GridPosition{end.X < start.X ? -1 : 1, 0};
    const int count = std::min(std::max(1, maximumSegments), std::max(spanX, spanZ) + 1);

    std::vector<GridPosition> line;
    for (int i = 0; i < count; ++i) line.push_back({start.X + i * step.X, start.Z + i * step.Z});
    return line;
}

int PlacementRules::SiteClearingSalvage(int remaining)
{
    if (remaining <= 0) return 0;
    return remaining > 4 * MaximumSiteClearingSalvage ? MaximumSiteClearingSalvage : (remaining + 3) / 4;
}

std::string PlacementRules::MaterialsText(int wood, int stone)
{
    if (stone <= 0) return wood > 0 ? Fill("{0} wood", wood) : "no usable material";
    return wood > 0 ? Fill("{0} wood and {1} stone", wood, stone) : Fill("{0} stone", stone);
}

std::string PlacementRules::NaturalSiteClearingSummary(int clearedCount, int recoveredWood, int recoveredStone)
{
    return Fill("Cleared {0} natural obstacle{0:|s} across the footprint and recovered {1}.", std::max(0, clearedCount),
                MaterialsText(recoveredWood, recoveredStone));
}

// ---- Facings

int BuildingSystem::FacingTowardSettlement(GridPosition tile) const
{
    const WorldGrid* world = game ? game->World.Get() : nullptr;
    if (!world) return FacingToward(tile, tile);
    const GridPosition middle{world->Size() / 2, world->Size() / 2};
    return FacingToward(tile, world->HasBaseCenter() ? world->BaseCenter() : middle);
}

int BuildingSystem::DetermineFacing(BuildingKind kind, GridPosition tile, const PlacedBuilding* ignored) const
{
    if (!IsWallLineKind(kind)) return FacingTowardSettlement(tile);

    int alongX = 0, alongZ = 0;
    for (const GridPosition offset : Neighbours)
        for (const PlacedBuilding* other : byTile.At({tile.X + offset.X, tile.Z + offset.Z}))
            if (other && other != ignored && IsWallLineKind(other->Kind())) ++(offset.X != 0 ? alongX : alongZ);
    if (alongX + alongZ == 0) return FacingTowardSettlement(tile);
    return alongX < alongZ ? 1 : 0;
}

// ---- What stands in the way

const char* BuildingSystem::RefusalOfGround(BuildingKind kind, const Vector3& position, int facing) const
{
    const WorldGrid* world = game ? game->World.Get() : nullptr;
    if (!world) return nullptr;
    const Vector2 half = glm::max(GetOrientedFootprint(kind, facing) * 0.5f - Vector2(ShoreTolerance), Vector2(0));
    constexpr float samples[][2] = {{0, 0}, {-1, -1}, {-1, 1}, {1, -1}, {1, 1}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    for (const auto& [x, z] : samples)
    {
        const GridPosition tile = WorldGrid::WorldToGrid(position + Vector3(x * half.x, 0, z * half.y));
        if (world->Map().Has(tile, TileMap::Outside))
            return "The complete footprint must stay inside the generated map.";
        if (world->Map().Has(tile, TileMap::Water)) return "The complete footprint needs dry land.";
    }
    return nullptr;
}

bool BuildingSystem::IsTaken(BuildingKind kind, GridPosition tile, const Vector3& position, int facing,
                             const PlacedBuilding* ignored) const
{
    return byTile.FindNear(tile, OverlapDistance, [&](const PlacedBuilding& other) {
        return &other != ignored && Overlaps(kind, position, facing, other);
    });
}

std::vector<ResourceNode*> BuildingSystem::FindNaturalResources(BuildingKind kind, GridPosition tile,
                                                                const Vector3& position, int facing) const
{
    std::vector<ResourceNode*> found;
    const WorldGrid* world = game ? game->World.Get() : nullptr;
    if (!world) return found;
    for (int z = tile.Z - NaturalDistance; z <= tile.Z + NaturalDistance; ++z)
        for (int x = tile.X - NaturalDistance; x <= tile.X + NaturalDistance; ++x)
        {
            if (!world->Map().Has({x, z}, TileMap::Resource)) continue;
            ResourceNode* node = world->GetTile({x, z})->Resource();
            if (node && !node->IsDepleted() &&
                PlacementRules::OverlapsNaturalResource(kind, position, facing, node->Object().Position(),
                                                        node->Kind() == ResourceKind::Stone))
                found.push_back(node);
        }
    return found;
}

bool BuildingSystem::WouldNaturalResourceOverlapAnyBuilding(const Vector3& resourcePosition,
                                                            ResourceKind resourceKind) const
{
    bool overlaps = false;
    byTile.ForEachNear(WorldGrid::WorldToGrid(resourcePosition), OverlapDistance, [&](const PlacedBuilding& building) {
        overlaps |= PlacementRules::OverlapsNaturalResource(building.Kind(), building.Object().Position(),
                                                            building.FacingQuarterTurns(), resourcePosition,
                                                            resourceKind == ResourceKind::Stone);
    });
    return overlaps;
}

bool BuildingSystem::CanStandAt(BuildingKind kind, GridPosition tile, const Vector3& position, int facing) const
{
    return !IsTaken(kind, tile, position, facing, nullptr) && !RefusalOfGround(kind, position, facing);
}

bool BuildingSystem::CanAfford(int wood, int stone) const
{
    return game && game->Inventory && game->Inventory->CanAfford(wood, stone, 0, 0, 0);
}

bool BuildingSystem::HasStockpileOrPlan(const PlacedBuilding* ignored) const
{
    return std::ranges::any_of(placedBuildings, [ignored](const PlacedBuilding* building) {
        return building && building != ignored && building->Kind() == BuildingKind::Stockpile;
    });
}

bool BuildingSystem::MustKeepForStockpile(BuildingKind kind, int pieces) const
{
    int wood, stone;
    GetCost(kind, wood, stone);
    return kind != BuildingKind::Stockpile && MustKeepForStockpile(pieces * wood, pieces * stone);
}

bool BuildingSystem::MustKeepForStockpile(int wood, int stone) const
{
    if (HasStockpileOrPlan()) return false;
    int keptWood, keptStone;
    GetCost(BuildingKind::Stockpile, keptWood, keptStone);
    return CanAfford(keptWood, keptStone) && !CanAfford(wood + keptWood, stone + keptStone);
}

bool BuildingSystem::CanAfford(BuildingKind kind, int pieces) const
{
    int wood, stone;
    GetCost(kind, wood, stone);
    return CanAfford(pieces * wood, pieces * stone) && !MustKeepForStockpile(kind, pieces);
}

// ---- A site

BuildingSystem::Site BuildingSystem::CheckSite(BuildingKind kind, WorldTile* tile, const Vector3& point,
                                               const PlacedBuilding* ignored) const
{
    Site site;
    site.Position = point;
    if (!tile)
    {
        site.Refusal = "Choose a spot inside the generated map.";
        return site;
    }
    const GridPosition grid = tile->Grid();
    site.Tile = tile;
    site.Position = PlacementRules::ResolvePosition(kind, tile->Object().Position(), point);
    site.Facing = DetermineFacing(kind, grid, ignored);

    if (const char* refusal = RefusalOfGround(kind, site.Position, site.Facing))
    {
        site.Refusal = refusal;
        return site;
    }
    if (IsTaken(kind, grid, site.Position, site.Facing, ignored))
    {
        // Of several the one that was placed first is named.
        const PlacedBuilding* blocker = *std::ranges::find_if(placedBuildings, [&](const PlacedBuilding* other) {
            return other && other != ignored && Overlaps(kind, site.Position, site.Facing, *other);
        });
        site.Refusal = Fill("That site would overlap the {0}. Leave clear ground between structures.",
                            DisplayName(blocker->Kind()));
        return site;
    }
    site.InTheWay = FindNaturalResources(kind, grid, site.Position, site.Facing);
    site.State = site.InTheWay.empty() ? PlacementPreviewState::Clear : PlacementPreviewState::AutoClear;
    return site;
}

BuildingSystem::Site BuildingSystem::FindSite(BuildingKind kind, WorldTile* tile, const Vector3& point,
                                              const PlacedBuilding* ignored) const
{
    // A gate takes the place of a wall. Beside it, it would lead nowhere.
    const PlacedBuilding* wall = nullptr;
    if (kind == BuildingKind::WoodenGate && tile)
        wall = byTile.FindNear(tile->Grid(), 0,
                               [](const PlacedBuilding& other) { return other.Kind() == BuildingKind::WoodenWall; });
    if (wall) ignored = wall;
    Site site = CheckSite(kind, tile, point, ignored);
    if (site.State != PlacementPreviewState::Blocked || !tile) return site;
    if (Site aside = StandAside(kind, site, ignored); aside.State != PlacementPreviewState::Blocked) return aside;

    WorldTile* nearby = FindNearbyPlacement(kind, tile->Grid(), ignored);
    if (!nearby) return site;
    site.Tile = nearby;
    site.Position = PlacementRules::ResolvePosition(nearby->Object().Position(), nearby->Object().Position());
    site.Facing = DetermineFacing(kind, nearby->Grid(), ignored);
    site.State = PlacementPreviewState::Nearby;
    return site;
}

// Buildings may touch. Nobody hits the footprint that the preview shows beside another one to the pixel.
BuildingSystem::Site BuildingSystem::StandAside(BuildingKind kind, const Site& site,
                                                const PlacedBuilding* ignored) const
{
    const PlacedBuilding* other =
        byTile.FindNear(site.Tile->Grid(), OverlapDistance, [&](const PlacedBuilding& building) {
            return &building != ignored && Overlaps(kind, site.Position, site.Facing, building);
        });
    if (!other) return site;
    const Vector2 reach =
        (GetOrientedFootprint(kind, site.Facing) + GetOrientedFootprint(other->Kind(), other->FacingQuarterTurns())) *
        0.5f;
    const Vector3 way = site.Position - other->Object().Position();
    const float x = reach.x - std::abs(way.x), z = reach.y - std::abs(way.z);
    if (std::min(x, z) > MostAside) return site;
    Vector3 position = site.Position;
    if (x < z) position.x += std::copysign(x + Gap, way.x);
    else position.z += std::copysign(z + Gap, way.z);
    return CheckSite(kind, game->World->GetTile(WorldGrid::WorldToGrid(position)), position, ignored);
}

WorldTile* BuildingSystem::FindNearbyPlacement(BuildingKind kind, GridPosition requested,
                                               const PlacedBuilding* ignored) const
{
    const WorldGrid* world = game ? game->World.Get() : nullptr;
    if (!world) return nullptr;
    for (const GridPosition offset : NearestOffsets())
    {
        const GridPosition grid{requested.X + offset.X, requested.Z + offset.Z};
        // Whatever grows in the middle of a tile stands in every building's way.
        if (world->Map().Has(grid, TileMap::NoLand | TileMap::Resource)) continue;
        WorldTile* tile = world->GetTile(grid);
        const Vector3 center = tile->Object().Position();
        const Vector3 position = PlacementRules::ResolvePosition(center, center);
        const int facing = DetermineFacing(kind, grid, ignored);
        if (!IsTaken(kind, grid, position, facing, ignored) && !RefusalOfGround(kind, position, facing) &&
            FindNaturalResources(kind, grid, position, facing).empty())
            return tile;
    }
    return nullptr;
}
}
