/*
 * Turns a drawn plan into buildings, roofs them, and works out which trees and stones had to go.
 * BuildTown comes first: it places what fits the plan, moves the rest with FindLot, and adds
 * outposts and suburbs through Place, which marks each tile in hasBuilding. BuildRoofs reads the
 * beds and tables from it. ClearAndRegrow compares the wild growth of the seed with the buildings
 * and fills hasWildNode, so it has to follow the last building.
 */
#include "engine/text/Format.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/world/WorldGrid.h"
#include "tests/support/DrawnTown.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>
#include <cctype>
#include <string_view>

// A walled town around its square, fields before the southern gate, and camps where wood and stone are. The plan is the
// same on every land: where a lake lies in its way, houses move to the nearest lot.
namespace Vantreth
{
namespace
{
constexpr int Center = SeededWorld::Center;
// A limit for regrowth alone: if more than this was left standing, nothing is cut for it.
constexpr int StandingTreesAndStones = 900;

// The letters of DrawnTown.h; small ones and "+", a wall, are still under construction. In gardens, ",", stays what
// grows there.
constexpr std::string_view Plan[] = {
    "...........^...^...........", //
    "...........................", //
    "...##########G####++++##...", //
    "...#T.,,.,,.....,,.,,.t#...", //
    "...#.S..S..S...S..S..S.#...", //
    "...#,,.,,.,.....,.,,.,,#...", //
    "...#,...........O.....,#...", //
    "...#.S,.S..K.V.K..S.,S.#...", //
    "...#,,.,,.........,,.,,#...", //
    "...#...................#...", //
    ".^.#.S..PD.......DP..S.#.^.", //
    "...#,...PD.......DP...,#...", //
    "...G...................G...", //
    "...#,..........H......,#...", //
    ".^.#.S..PD.......W...S.#.^.", //
    "...#,.....O.....O.....,#...", //
    "...#...................#...", //
    "...#.W..R..C...C..R..w.#...", //
    "...#,,.,.,..,.,..,..,,,#...", //
    "...#..PPPBBB....PPPP...#...", //
    "...#..PPPPBB....PPPP.S.#...", //
    "...#T.........H.......T#...", //
    "...##########G##########...", //
    ".....#...............#.....", //
    ".....#.FFFFF...FFFFF.#.....", //
    ".....#.FFFFF...FFFFF.#.....", //
    ".....#...............#.....", //
    ".....########.########.....", //
};
// Taken from the first row; the others must be as long, since reading a letter checks no row's own
// length. The middle column, 13, lies on Center.
constexpr int PlanWidth = static_cast<int>(Plan[0].size());
constexpr char Garden = ',';

struct Outpost
{
    BuildingKind Kind;
    TerrainKind Ground;
    // Which way from the town.
    GridPosition Side;
};
// None lies toward {0, -1}, where the plan has the fields before the southern gate.
constexpr Outpost Outposts[] = {
    {BuildingKind::LumberCamp, TerrainKind::Forest, {-1, 0}}, {BuildingKind::LumberCamp, TerrainKind::Forest, {0, 1}},
    {BuildingKind::LumberCamp, TerrainKind::Forest, {1, 0}},  {BuildingKind::Quarry, TerrainKind::Rock, {-1, -1}},
    {BuildingKind::Quarry, TerrainKind::Rock, {1, 1}},        {BuildingKind::Quarry, TerrainKind::Rock, {1, -1}},
};

// Enough for comparing distances, so no root is taken.
int DistanceSquared(GridPosition a, GridPosition b) { return (a.X - b.X) * (a.X - b.X) + (a.Z - b.Z) * (a.Z - b.Z); }

// Clockwise, from one corner.
std::vector<GridPosition> Ring(int radius)
{
    std::vector<GridPosition> tiles;
    // Each side leaves its last corner to the next, so no tile comes twice: radius 10 gives 4 * 20
    // = 80 tiles.
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center + i, Center + radius});
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center + radius, Center - i});
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center - i, Center - radius});
    for (int i = -radius; i < radius; ++i) tiles.push_back({Center - radius, Center + i});
    return tiles;
}

// These are placed after the other buildings of the plan, because they need finished supports
// nearby.
bool NeedsRoof(BuildingKind kind) { return kind == BuildingKind::Bedroll || kind == BuildingKind::DiningTable; }

// Includes the tile itself and reaches one tile beyond it on each side, so the test must have an
// answer for those too.
template <class Test>
bool AllAround(GridPosition tile, Test test)
{
    for (int z = tile.Z - 1; z <= tile.Z + 1; ++z)
        for (int x = tile.X - 1; x <= tile.X + 1; ++x)
            if (!test(GridPosition{x, z})) return false;
    return true;
}

// Row 0 is the northern edge, so Z falls as the row rises. Row 2, column 3 is {Center - 10, Center
// + 10}, a corner of the wall, and row 12, column 13 is the centre.
GridPosition TileOfPlan(int row, int column)
{
    return {Center + column - PlanWidth / 2, Center + FullColonyMaker::WallRadius + 2 - row};
}

// The reverse of TileOfPlan. Tiles off the plan count as bare ground, so callers need not check
// the range.
char PlannedAt(GridPosition tile)
{
    const int row = Center + FullColonyMaker::WallRadius + 2 - tile.Z, column = tile.X - Center + PlanWidth / 2;
    return row >= 0 && row < static_cast<int>(std::size(Plan)) && column >= 0 && column < PlanWidth ? Plan[row][column]
                                                                                                    : '.';
}
}

void FullColonyMaker::BuildTown()
{
    Record.HasBaseCenter = true;
    Record.BaseX = Record.BaseZ = Center;
    Record.BaseRadius = 10;
    Record.GatherX = Record.GatherZ = Center;
    Record.UnlockRadius = SecuredRadius;

    SeededRandom random = Numbers(1);
    // Both wait until the whole plan has been read. A displaced house placed at once could take a
    // lot that a later letter needs.
    std::vector<std::pair<BuildingKind, GridPosition>> displaced, furniture;
    for (int row = 0; row < static_cast<int>(std::size(Plan)); ++row)
        for (int column = 0; column < PlanWidth; ++column)
        {
            const char letter = Plan[row][column];
            const bool isFinished = letter != '+' && !std::islower(letter);
            const auto kind = KindOfLetter(letter == '+' ? '#' : static_cast<char>(std::toupper(letter)));
            if (!kind) continue;
            const GridPosition tile = TileOfPlan(row, column);
            if (NeedsRoof(*kind))
            {
                furniture.emplace_back(*kind, tile);
                // Reserved already, so that no displaced building moves onto it.
                hasBuilding[WorldGrid::ToTileId(tile)] = true;
            }
            else if (IsDry(*kind, tile)) Place(*kind, tile, isFinished, random);
            else displaced.emplace_back(*kind, tile);
        }
    // Placed as finished, even if the letter was a small one.
    for (const auto& [kind, tile] : displaced) Place(kind, FindLot(kind, tile), true, random);
    // Their roofs rest on what stands beside them.
    for (const auto& [kind, tile] : furniture)
    {
        const bool canStay = IsDry(kind, tile) && CanCarryRoof(tile);
        // Gives the reserved tile back if the piece has to move; otherwise it would stay blocked
        // with nothing on it.
        hasBuilding[WorldGrid::ToTileId(tile)] = canStay;
        Place(kind, canStay ? tile : FindLot(kind, tile), true, random);
    }
    // Comes after the walls of the plan are placed, since each piece is turned by its neighbours.
    AlignWalls();
    for (const Outpost& outpost : Outposts)
    {
        // Four tiles outside the wall: {-1, 0} asks for {Center - 14, Center}, and FindLot takes
        // the nearest fitting ground.
        constexpr int way = WallRadius + 4;
        const GridPosition wanted{Center + way * outpost.Side.X, Center + way * outpost.Side.Z};
        Place(outpost.Kind, FindLot(outpost.Kind, wanted, outpost.Ground), true, random);
    }
    BuildSuburbs(random);
    // The oldest first. BuildRoofs counts on this when it takes the last beds and tables as the
    // latest.
    std::ranges::stable_sort(Record.Buildings, {},
                             [](const auto& building) { return building->ConstructionStartedUnix; });
}

// All around the wall, wherever there is room.
void FullColonyMaker::BuildSuburbs(SeededRandom& random)
{
    using enum BuildingKind;
    constexpr BuildingKind BuiltInTwoDays[] = {Shelter, Farm, GuardTower, Shelter,    Farm,     GuardTower,
                                               Shelter, Farm, GuardTower, GuardTower, Stockpile};
    const std::vector<GridPosition> around = Ring(WallRadius + 4);
    // A started pair of days counts in full: three days of growth bring two rounds of eleven
    // buildings. The three shelters of a round have room for six residents.
    for (int day = 0; day < DaysOfGrowth; day += 2)
        for (const BuildingKind kind : BuiltInTwoDays)
        {
            const GridPosition wanted = around[random.Next(static_cast<int>(around.size()))];
            // Searches up to one tile short of the secured border, as a lot needs its neighbours
            // open as well.
            Place(kind, FindLot(kind, wanted, {}, SecuredRadius - 1), true, random);
        }
}

bool FullColonyMaker::IsDry(BuildingKind kind, GridPosition tile) const
{
    const auto isLand = [this](GridPosition near) { return !IsWaterTerrain(TerrainAt(near)); };
    // A wall may run right along the shore; anything else needs land on all eight sides too.
    return BuildingSystem::IsWallLineKind(kind) ? isLand(tile) : AllAround(tile, isLand);
}

// Supports count up to two tiles away, diagonals included, and only when they are finished.
bool FullColonyMaker::CanCarryRoof(GridPosition tile) const
{
    return std::ranges::any_of(Record.Buildings, [&](const auto& building) {
        return building->ConstructionComplete && BuildingSystem::IsRoofSupportKind(building->Kind) &&
               std::max(std::abs(building->X - tile.X), std::abs(building->Z - tile.Z)) <= 2;
    });
}

// A wall continues the line around the farthest land; everything else stands by itself.
GridPosition FullColonyMaker::FindLot(BuildingKind kind, GridPosition wanted, std::optional<TerrainKind> ground,
                                      int farthest) const
{
    std::vector<GridPosition> lots;
    if (BuildingSystem::IsWallLineKind(kind))
    {
        lots = Ring(SecondWallRadius);
        std::erase_if(lots, [this](GridPosition tile) { return !IsOpen(tile); });
        // The first open tile in ring order. Place then marks it, so the next wall gets the one
        // after it and the line grows without a gap of open ground. Throws if the ring is full.
        if (kind == BuildingKind::WoodenWall) return lots.at(0);
    }
    else
    {
        lots = OpenTiles(0, farthest);
        // Keeps a free tile around each lot, so buildings placed here do not touch.
        std::erase_if(lots, [&](GridPosition tile) {
            return !AllAround(tile, [&](GridPosition near) { return IsOpen(near); }) ||
                   (ground && TerrainAt(tile) != *ground) || (NeedsRoof(kind) && !CanCarryRoof(tile));
        });
        // Rather another ground than none. The second search uses the usual reach and has no
        // ground to give up, so it cannot repeat itself.
        if (lots.empty() && ground) return FindLot(kind, wanted);
    }
    // Of lots equally near, the first one. There must be at least one, as an empty list has no
    // nearest.
    return *std::ranges::min_element(lots, {}, [&](GridPosition tile) { return DistanceSquared(tile, wanted); });
}

// Each along its line.
void FullColonyMaker::AlignWalls()
{
    const auto isWall = [this](int x, int z) {
        return std::ranges::any_of(Record.Buildings, [&](const auto& other) {
            return other->X == x && other->Z == z && BuildingSystem::IsWallLineKind(other->Kind);
        });
    };
    // One quarter turn if more neighbours lie along Z than along X, otherwise none. A corner has
    // one of each and stays unturned.
    for (const auto& piece : Record.Buildings)
        if (const int x = piece->X, z = piece->Z; BuildingSystem::IsWallLineKind(piece->Kind))
            piece->FacingQuarterTurns = isWall(x - 1, z) + isWall(x + 1, z) < isWall(x, z - 1) + isWall(x, z + 1);
}

void FullColonyMaker::Place(BuildingKind kind, GridPosition tile, bool isFinished, SeededRandom& random)
{
    const auto building = std::make_shared<BuildingSaveData>();
    // Drawn in a braced list because its values are evaluated from left to right; as arguments of
    // a call their order would be open, and the id could differ between compilers.
    const int id[] = {random.Next(), random.Next(), random.Next(), random.Next()};
    building->BuildingId = Fill("building_{0:x8}{1:x8}{2:x8}{3:x8}", id[0], id[1], id[2], id[3]);
    building->Kind = kind;
    building->X = tile.X;
    building->Z = tile.Z;
    building->UsesFreePosition = true;
    // For walls of the plan AlignWalls replaces this later.
    building->FacingQuarterTurns = BuildingSystem::FacingToward(tile, {Center, Center});
    building->Condition = isFinished && random.Next(3) == 0 ? random.Range(55, 100) : 100;

    int wood, stone;
    BuildingSystem::GetCost(kind, wood, stone);
    const float duration = BuildingSystem::GetConstructionDuration(kind);
    // A site has its full cost delivered as well, so only work is missing.
    building->ReservedWood = building->DeliveredWood = wood;
    building->ReservedStone = building->DeliveredStone = stone;
    building->ConstructionComplete = isFinished;
    // Finished buildings are at least a day old and sites at most 15 minutes, so sites come last
    // when sorted by start.
    building->ConstructionStartedUnix = Utc - (isFinished ? random.Next(86'400, 100 * 86'400) : random.Next(60, 900));
    building->ConstructionWork = isFinished ? duration : random.Range(0.1f, 0.9f) * duration;
    // Starts at 0.18 once the material is there and reaches 1 with the work: half the work gives
    // 0.18 + 0.41 = 0.59.
    building->ConstructionProgress = isFinished ? 1 : 0.18f + 0.82f * building->ConstructionWork / duration;
    building->StockpileLevel = kind == BuildingKind::Stockpile ? random.Next(1, 6) : 0;

    hasBuilding[WorldGrid::ToTileId(tile)] = true;
    Record.Buildings.push_back(building);
}

// Beds and tables have their roofs; the latest ones are still in the making.
void FullColonyMaker::BuildRoofs()
{
    for (const BuildingKind kind : {BuildingKind::Bedroll, BuildingKind::DiningTable})
    {
        const std::vector<BuildingSaveData*> furniture = BuildingsOf(kind);
        for (const BuildingSaveData* piece : furniture)
            Record.RoofZoneIds.push_back(WorldGrid::ToTileId({piece->X, piece->Z}));
        // The last piece gets a roof 0.7 done, the one before it 0.25 for a bed or 0 for a table.
        // Each moves from the finished roofs to the plans. There must be two of each kind, since
        // both share one list and a lone table would cost a bed its roof.
        for (const float work : {0.7f, kind == BuildingKind::Bedroll ? 0.25f : 0.0f})
        {
            Record.RoofPlans.push_back({Record.RoofZoneIds.back(), work, {}});
            Record.RoofZoneIds.pop_back();
        }
    }
}

bool FullColonyMaker::IsInTheWay(GridPosition tile, ResourceKind wild) const
{
    // Inside the wall the ground is kept clear except in gardens, even far from a building.
    if (WorldGrid::GridDistanceFromCenter(tile) < WallRadius && PlannedAt(tile) != Garden) return true;
    const Vector3 place(static_cast<float>(tile.X), 0, static_cast<float>(tile.Z));
    return std::ranges::any_of(Record.Buildings, [&](const auto& building) {
        const int distance = std::max(std::abs(building->X - tile.X), std::abs(building->Z - tile.Z));
        if (distance > 1) return false;
        // Outside the wall there is a way around each.
        if (!BuildingSystem::IsWallLineKind(building->Kind) && PlannedAt(tile) != Garden) return true;
        // Left for walls and gardens: growth beside the building may stay unless the two really
        // overlap.
        const Vector3 position(static_cast<float>(building->X), 0, static_cast<float>(building->Z));
        return PlacementRules::OverlapsNaturalResource(building->Kind, position, building->FacingQuarterTurns, place,
                                                       wild == ResourceKind::Stone);
    });
}

// Whatever stood in the way was cut down. For most of it something has grown back, between the town and the border.
void FullColonyMaker::ClearAndRegrow()
{
    SeededRandom random = Numbers(2);
    std::vector<ResourceKind> owed;
    int standing = 0;
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const GridPosition tile = WorldGrid::FromTileId(id);
        const auto wild = SeededWorld::ResourceAt(Record.Seed, tile.X, tile.Z, terrain[id]);
        if (!wild) continue;
        const bool isCleared = IsInTheWay(tile, wild->Kind);
        hasWildNode[id] = !isCleared;
        // Adds one for each that stays, as the growth outside the buildings' reach counts toward
        // the limit.
        standing += !isCleared;
        if (!isCleared) continue;
        owed.push_back(wild->Kind);
        Record.DepletedResourceIds.push_back(id);
    }

    // Has to follow the loop above, which records where trees and stones still stand.
    std::vector<GridPosition> free = OpenTiles(ProtectedRadius + 1, SecuredRadius);
    // Each round uses up a tile, even one that is passed over, so the loop ends at the latest when
    // none is free.
    while (!free.empty() && !owed.empty() && standing < StandingTreesAndStones)
    {
        const GridPosition tile = Draw(free, random);
        const int id = WorldGrid::ToTileId(tile);
        // Stone returns on rock and ruins, wood elsewhere. If none of that kind is owed, the tile
        // stays empty.
        const bool isStony = terrain[id] == TerrainKind::Rock || terrain[id] == TerrainKind::Ruins;
        const auto kind = std::ranges::find(owed, isStony ? ResourceKind::Stone : ResourceKind::Wood);
        if (kind == owed.end() || IsInTheWay(tile, *kind)) continue;
        Record.DynamicResources.push_back({id, *kind, random.Next(3, 22)});
        // The tile may have lost its own tree or stone before and be listed already; each id is
        // kept once.
        if (!std::ranges::count(Record.DepletedResourceIds, id)) Record.DepletedResourceIds.push_back(id);
        hasWildNode[id] = true;
        owed.erase(kind);
        ++standing;
    }
    // What has not grown back is still owed, so regrown and pending together equal what was
    // cleared, for wood and for stone.
    Record.PendingWoodRegrowth = static_cast<int>(std::ranges::count(owed, ResourceKind::Wood));
    Record.PendingStoneRegrowth = static_cast<int>(std::ranges::count(owed, ResourceKind::Stone));
}
}
