#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/society/visitors/RingWalk.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/DrawnTown.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Vantreth;

namespace
{
constexpr GridPosition Middle{30, 30}, Outside{30, 20};

// Whatever but walls has no way that leads to it, and places from which none leads out.
int CountUnreached(const WorldGrid& world, const BuildingSystem& town)
{
    int shut = 0;
    for (int z = Middle.Z - 4; z <= Middle.Z + 4; ++z)
        for (int x = Middle.X - 4; x <= Middle.X + 4; ++x)
            shut += !world.Map().Has({x, z}, TileMap::Closed) && !world.Map().HasWay(Outside, {x, z}, TileMap::Closed);
    return shut + static_cast<int>(std::ranges::count_if(town.PlacedBuildings(), [&](const PlacedBuilding* building) {
               return !BuildingSystem::IsWallLineKind(building->Kind()) &&
                      !world.Map().HasWayBeside(Outside, building->Tile->Grid(), TileMap::Closed);
           }));
}
}

TEST(FieldsAndBeds, NobodyIsKeptFromTheOnesInTheMiddle)
{
    constexpr const char* field[] = {"FFFFF", "FFFFF", "FFFFF", "FFFFF", "FFFFF"};
    constexpr const char* room[] = {"#####", "#BBB#", "#BBB#", "##G##"};
    constexpr const char* yard[] = {"#######", "#FFFFF.", "#FFFFF.", "#######"};
    constexpr const char* store[] = {"BBB.", "B..B", "BPB.", "..B."};
    constexpr const char* ring[] = {"FFFFFF", "FFFFFF", "FF..FF", "FFFFFF", "FFFFFF"};
    for (const TownRows rows : {TownRows(field), TownRows(room), TownRows(yard), TownRows(store), TownRows(ring)})
    {
        SmallColony colony;
        EXPECT_EQ(CountUnreached(*colony.Game.World, RaiseTown(colony.Game, Middle, rows)), 0) << rows[1];
    }
}

TEST(FieldsAndBeds, PeopleGoAroundThemWhereTheyCan)
{
    constexpr const char* rows[] = {"FFF.BB", "FFF.BB"};
    SmallColony colony;
    BuildingSystem& town = RaiseTown(colony.Game, Middle, rows);
    const auto countClosed = [&] {
        return std::ranges::count_if(town.PlacedBuildings(),
                                     [](const PlacedBuilding* b) { return b->Tile->Occupied(); });
    };
    EXPECT_EQ(countClosed(), 10);

    // A third row shuts in the middle of the field, and only until it is gone.
    const GridPosition corner = town.PlacedBuildings().front()->Tile->Grid();
    std::vector<PlacedBuilding*> row;
    for (int x = 0; x < 3; ++x) row.push_back(&Plan(town, BuildingKind::Farm, {corner.X + x, corner.Z + 1}));
    EXPECT_EQ(countClosed(), 4);
    std::string message;
    ASSERT_TRUE(town.Demolish(row.back(), message)) << message;
    EXPECT_EQ(countClosed(), 10);
}

TEST(FieldsAndBeds, NobodyWaitsOnWhatPeopleOnlyCross)
{
    constexpr const char* field[] = {"FFF", "FFF", "FFF"};
    constexpr const char* beds[] = {"BBB", "BBB", "BBB"};
    constexpr const char* trap[] = {"^"};
    for (const TownRows rows : {TownRows(field), TownRows(beds), TownRows(trap)})
    {
        SmallColony colony;
        const WorldGrid& world = *colony.Game.World;
        const BuildingSystem& town = RaiseTown(colony.Game, Middle, rows);
        EXPECT_TRUE(world.GetTile(Middle)->IsWalkable());
        const GridPosition place = FindWaitingTile(world, Middle, 0, 6, 0);
        EXPECT_TRUE(std::ranges::none_of(town.PlacedBuildings(), [&](const PlacedBuilding* building) {
            return building->Tile->Grid() == place;
        })) << rows[0];
    }
}
