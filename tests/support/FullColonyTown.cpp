#include "engine/text/Format.h"
#include "game/world/WorldGrid.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>
#include <span>

// A town with a house on every second tile, so that a street runs along each, a square wall around it, and the wild
// beyond. Main streets lead from the centre to the four gates.
namespace Vantreth
{
struct KindInTown
{
    BuildingKind Kind;
    int Wood;
    int Stone;
    int Count;
    // The last ones are still under construction.
    int Unfinished;
};

namespace
{
constexpr int Center = SeededWorld::Center;
constexpr int StandingTreesAndStones = 900;

// District by district, from the centre to the wall.
constexpr KindInTown Square[] = {
    {BuildingKind::ClanTownHall, 48, 32, 1, 0},
    {BuildingKind::Hearth, 12, 10, 2, 0},
    {BuildingKind::Kitchen, 24, 14, 2, 0},
    {BuildingKind::DiningTable, 7, 0, 3, 0},
};
constexpr KindInTown Houses[] = {
    {BuildingKind::Shelter, 12, 0, 15, 0},   {BuildingKind::Bedroll, 3, 0, 4, 0},
    {BuildingKind::Stockpile, 8, 8, 20, 0},  {BuildingKind::Farm, 6, 0, 20, 0},
    {BuildingKind::Well, 20, 16, 4, 0},      {BuildingKind::Clinic, 34, 22, 2, 0},
    {BuildingKind::Workshop, 28, 18, 3, 1},  {BuildingKind::ResearchTable, 20, 10, 2, 0},
    {BuildingKind::LumberCamp, 18, 4, 3, 0}, {BuildingKind::Quarry, 14, 8, 3, 0},
};
constexpr KindInTown Defenses[] = {
    {BuildingKind::GuardTower, 24, 12, 6, 1},
    {BuildingKind::SpikeTrap, 9, 2, 6, 0},
};
constexpr std::span<const KindInTown> Districts[] = {Square, Houses, Defenses};
constexpr KindInTown Gate = {BuildingKind::WoodenGate, 9, 2, 4, 0};
constexpr KindInTown Wall = {BuildingKind::WoodenWall, 5, 0, 100, 4};

bool IsWallPiece(BuildingKind kind) { return kind == BuildingKind::WoodenWall || kind == BuildingKind::WoodenGate; }

int DistanceSquared(GridPosition a, GridPosition b) { return (a.X - b.X) * (a.X - b.X) + (a.Z - b.Z) * (a.Z - b.Z); }

// Clockwise, from one corner.
std::vector<GridPosition> Ring(int radius)
{
    std::vector<GridPosition> tiles;
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center + i, Center + radius});
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center + radius, Center - i});
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center - i, Center - radius});
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center - radius, Center + i});
    return tiles;
}

template <class Act>
void ForEachAround(GridPosition tile, Act act)
{
    for (int z = tile.Z - 1; z <= tile.Z + 1; ++z)
        for (int x = tile.X - 1; x <= tile.X + 1; ++x) act(GridPosition{x, z});
}
}

void FullColonyMaker::BuildTown()
{
    SeededRandom random = Numbers(1);
    Record.HasBaseCenter = true;
    Record.BaseX = Record.BaseZ = Center;
    Record.BaseRadius = 10;
    Record.GatherX = Record.GatherZ = Center;
    Record.UnlockRadius = SecuredRadius;

    std::vector<GridPosition> lots;
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const GridPosition tile = WorldGrid::FromTileId(id);
        const int distance = WorldGrid::GridDistanceFromCenter(tile);
        if ((tile.X - Center) % 2 == 0 || (tile.Z - Center) % 2 == 0) continue;
        if (distance == WallRadius || distance >= SecuredRadius) continue;
        bool isDry = true;
        ForEachAround(tile, [&](GridPosition near) { isDry &= !IsWaterTerrain(TerrainAt(near)); });
        if (isDry) lots.push_back(tile);
    }
    // Beyond the wall only where lakes take the room within it.
    std::ranges::stable_sort(lots, {}, [](GridPosition tile) {
        const bool isOutside = WorldGrid::GridDistanceFromCenter(tile) > WallRadius;
        return std::pair(isOutside, DistanceSquared(tile, {Center, Center}));
    });

    auto next = lots.begin();
    for (const std::span<const KindInTown> district : Districts)
    {
        int size = 0;
        for (const KindInTown& kind : district) size += kind.Count;
        std::vector<GridPosition> free(next, next + size);
        next += size;
        for (const KindInTown& kind : district)
            for (int i = 0; i < kind.Count; ++i)
                Place(kind, Draw(free, random), i < kind.Count - kind.Unfinished, random);
    }
    BuildWall(random);
    std::ranges::stable_sort(Record.Buildings, {},
                             [](const auto& building) { return building->ConstructionStartedUnix; });
}

void FullColonyMaker::BuildWall(SeededRandom& random)
{
    const auto dryRing = [this](int radius) {
        std::vector<GridPosition> ring = Ring(radius);
        std::erase_if(ring, [this](GridPosition tile) { return IsWaterTerrain(TerrainAt(tile)); });
        return ring;
    };
    std::vector<GridPosition> line = dryRing(WallRadius);
    std::vector<GridPosition> gates;
    for (int side = 0; side < Gate.Count; ++side)
    {
        const GridPosition middle = Ring(WallRadius)[WallRadius * (2 * side + 1)];
        const auto place =
            std::ranges::min_element(line, {}, [&](GridPosition t) { return DistanceSquared(t, middle); });
        gates.push_back(*place);
        line.erase(place);
    }
    // What lakes leave over becomes a second line, away from the gates.
    for (const int radius : {WallRadius - 1, SecuredRadius})
        for (const GridPosition tile : dryRing(radius))
            if (std::ranges::none_of(gates, [&](GridPosition gate) { return DistanceSquared(gate, tile) <= 2; }))
                line.push_back(tile);

    for (const GridPosition tile : gates) Place(Gate, tile, true, random);
    for (int i = 0; i < Wall.Count; ++i) Place(Wall, line[i], i < Wall.Count - Wall.Unfinished, random);
}

void FullColonyMaker::Place(const KindInTown& kind, GridPosition tile, bool isFinished, SeededRandom& random)
{
    const auto building = std::make_shared<BuildingSaveData>();
    const int id[] = {random.Next(), random.Next(), random.Next(), random.Next()};
    building->BuildingId = Fill("building_{0:x8}{1:x8}{2:x8}{3:x8}", id[0], id[1], id[2], id[3]);
    building->Kind = kind.Kind;
    building->X = tile.X;
    building->Z = tile.Z;
    building->UsesFreePosition = true;
    // A wall runs along its line; everything else faces the centre.
    const int dx = Center - tile.X, dz = Center - tile.Z;
    if (IsWallPiece(kind.Kind)) building->FacingQuarterTurns = std::abs(dx) > std::abs(dz);
    else
    {
        building->PositionOffsetX = random.Range(-0.2f, 0.2f);
        building->PositionOffsetZ = random.Range(-0.2f, 0.2f);
        building->FacingQuarterTurns = std::abs(dx) > std::abs(dz) ? (dx > 0 ? 3 : 1) : (dz > 0 ? 2 : 0);
    }
    building->Condition = isFinished && random.Next(3) == 0 ? random.Range(55, 100) : 100;

    const float duration = std::clamp(5 + 0.24f * static_cast<float>(kind.Wood + kind.Stone), 7.0f, 20.0f);
    building->ReservedWood = building->DeliveredWood = kind.Wood;
    building->ReservedStone = building->DeliveredStone = kind.Stone;
    building->ConstructionComplete = isFinished;
    building->ConstructionStartedUnix = Utc - (isFinished ? random.Next(86'400, 100 * 86'400) : random.Next(60, 900));
    building->ConstructionWork = isFinished ? duration : random.Range(0.1f, 0.9f) * duration;
    building->ConstructionProgress = isFinished ? 1 : 0.18f + 0.82f * building->ConstructionWork / duration;
    building->StockpileLevel = kind.Kind == BuildingKind::Stockpile ? random.Next(1, 6) : 0;

    hasBuilding[WorldGrid::ToTileId(tile)] = true;
    Record.Buildings.push_back(building);
}

// Beds and tables stand under roofs, which reach over the street around them.
void FullColonyMaker::BuildRoofs()
{
    std::vector<BuildingSaveData*> furniture = BuildingsOf(BuildingKind::Bedroll);
    for (BuildingSaveData* table : BuildingsOf(BuildingKind::DiningTable)) furniture.push_back(table);
    for (const BuildingSaveData* piece : furniture)
        ForEachAround({piece->X, piece->Z}, [&](GridPosition tile) {
            const int id = WorldGrid::ToTileId(tile);
            if (!std::ranges::count(Record.RoofZoneIds, id)) Record.RoofZoneIds.push_back(id);
        });
    // The latest ones are still planned.
    for (const float work : {0.7f, 0.25f, 0.0f, 0.0f})
    {
        Record.RoofPlans.insert(Record.RoofPlans.begin(), {Record.RoofZoneIds.back(), work, {}});
        Record.RoofZoneIds.pop_back();
    }
}

// Whatever stood in the way of a house was cut down. For most of it something has grown back, between the town and the
// border.
void FullColonyMaker::ClearAndRegrow()
{
    SeededRandom random = Numbers(2);
    std::array<bool, SeededWorld::TileCount> isCleared = hasBuilding;
    for (const auto& building : Record.Buildings)
        if (!IsWallPiece(building->Kind))
            ForEachAround({building->X, building->Z},
                          [&](GridPosition tile) { isCleared[WorldGrid::ToTileId(tile)] = true; });

    std::vector<ResourceKind> owed;
    int standing = 0;
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const GridPosition tile = WorldGrid::FromTileId(id);
        const auto wild = SeededWorld::ResourceAt(Record.Seed, tile.X, tile.Z, terrain[id]);
        if (!wild) continue;
        hasWildNode[id] = !isCleared[id];
        standing += hasWildNode[id];
        if (isCleared[id])
        {
            owed.push_back(wild->Kind);
            Record.DepletedResourceIds.push_back(id);
        }
    }

    std::vector<GridPosition> free = OpenTiles(ProtectedRadius + 1, SecuredRadius);
    while (!free.empty() && !owed.empty() && standing < StandingTreesAndStones)
    {
        const GridPosition tile = Draw(free, random);
        const int id = WorldGrid::ToTileId(tile);
        const bool isStony = terrain[id] == TerrainKind::Rock || terrain[id] == TerrainKind::Ruins;
        const auto kind = std::ranges::find(owed, isStony ? ResourceKind::Stone : ResourceKind::Wood);
        if (isCleared[id] || kind == owed.end()) continue;
        Record.DynamicResources.push_back({id, *kind, random.Next(3, 22)});
        if (!std::ranges::count(Record.DepletedResourceIds, id)) Record.DepletedResourceIds.push_back(id);
        hasWildNode[id] = true;
        owed.erase(kind);
        ++standing;
    }
    Record.PendingWoodRegrowth = static_cast<int>(std::ranges::count(owed, ResourceKind::Wood));
    Record.PendingStoneRegrowth = static_cast<int>(std::ranges::count(owed, ResourceKind::Stone));
}
}
