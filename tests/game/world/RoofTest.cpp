#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"
#include "tests/support/ShownWorld.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Vantreth;

namespace
{
std::vector<GridPosition> Around(GridPosition from, GridPosition to)
{
    std::vector<GridPosition> ring;
    for (int z = from.Z - 1; z <= to.Z + 1; ++z)
        for (int x = from.X - 1; x <= to.X + 1; ++x)
            if ((x < from.X || x > to.X) != (z < from.Z || z > to.Z)) ring.push_back({x, z});
    return ring;
}

int ShownPlanks(const SceneObject& site)
{
    int count = 0;
    for (const SceneObject* part : site.Children())
        if (part->Name().starts_with("Planned Roof Plank") && part->IsActive()) ++count;
    return count;
}
}

TEST(Roofs, FourWalledTilesAreARoomAndASingleGapOpensIt)
{
    VantrethSaveData record;
    record.Seed = 12345;
    for (const GridPosition tile : {GridPosition{30, 30}, {31, 30}, {30, 31}, {31, 31}, {30, 36}})
        record.RoofZoneIds.push_back(WorldGrid::ToTileId(tile));
    for (const GridPosition tile : Around({30, 30}, {31, 31}))
    {
        record.Buildings.push_back(std::make_shared<BuildingSaveData>());
        record.Buildings.back()->Kind = BuildingKind::WoodenWall;
        record.Buildings.back()->X = tile.X;
        record.Buildings.back()->Z = tile.Z;
    }
    ShownWorld world(record);
    VantrethGame& game = world.Game();
    game.Buildings = &SceneObject::Create("Town", &game.Object()).Add<BuildingSystem>();
    game.Buildings->Configure(game, record);
    ASSERT_EQ(game.Buildings->CountBuildings(BuildingKind::WoodenWall), 8);
    game.RoofRooms = &SceneObject::Create("Roofs", &game.Object()).Add<RoofRoomSystem>();
    game.RoofRooms->Configure(game);

    const auto cover = [&](int x, int z) {
        return game.RoofRooms->CoverageAt(world.World().GetStandingPosition({x, z}));
    };
    EXPECT_EQ(cover(31, 31), RoofCoverageKind::Enclosed);
    EXPECT_EQ(game.RoofRooms->EnclosedRoomCount(), 1);
    EXPECT_EQ(cover(30, 36), RoofCoverageKind::Open);
    EXPECT_EQ(cover(30, 33), RoofCoverageKind::None);
    EXPECT_TRUE(game.RoofRooms->IsRainShelteredAt(world.World().GetStandingPosition({30, 36})));

    game.Buildings->PlacedBuildings().back()->Object().Destroy();
    game.RoofRooms->Invalidate();
    EXPECT_EQ(cover(31, 31), RoofCoverageKind::Supported);
    EXPECT_FLOAT_EQ(game.RoofRooms->ColdExposureMultiplierAt(world.World().GetStandingPosition({31, 31})), 0.28f);
}

TEST(Roofs, ThreeTilesAreNoRoom)
{
    const auto isWall = [](GridPosition) { return true; };
    EXPECT_FALSE(RoofRoomSystem::IsFullyEnclosed({{0, 0}, {1, 0}, {2, 0}}, isWall));
    EXPECT_TRUE(RoofRoomSystem::IsFullyEnclosed({{0, 0}, {1, 0}, {2, 0}, {3, 0}}, isWall));
}

TEST(Roofs, APlanGrowsPlankByPlank)
{
    struct Case
    {
        float Work;
        int Planks;
    };
    for (const Case& c : {Case{0, 1}, {0.5f, 3}, {0.8f, 5}, {1.4f, 5}})
    {
        VantrethSaveData record;
        record.Seed = 12345;
        record.RoofPlans.push_back({WorldGrid::ToTileId({31, 31}), c.Work, ""});
        const ShownWorld world(record);
        const SceneObject* site = world.World().Object().Child("RoofPlan_1891");
        ASSERT_TRUE(site);
        EXPECT_EQ(ShownPlanks(*site), c.Planks);
    }
}
