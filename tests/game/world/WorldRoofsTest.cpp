#include "engine/draw/Renderer.h"
#include "game/camera/ResidentInspection.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Vantreth;

namespace
{
constexpr int Id(int x, int z) { return WorldGrid::ToTileId({x, z}); }

struct WorldRoofsTest : testing::Test, SmallColony
{
    // A world whose save holds these plans and roofs, in place of the first one.
    WorldGrid& Load(const std::vector<RoofPlanSaveData>& plans, const std::vector<int>& roofs = {})
    {
        Game.World->Object().Destroy();
        VantrethSaveData record;
        record.Seed = 12345;
        record.RoofPlans = plans;
        record.RoofZoneIds = roofs;
        WorldGrid& world = Add<WorldGrid>(Game.World);
        world.Configure(Game, record);
        return world;
    }
};
}

TEST_F(WorldRoofsTest, ASaveKeepsOnlyRoofsThatCanStand)
{
    const std::vector<RoofPlanSaveData> plans = {{Id(30, 30), 1.4f, "ada"},
                                                 {Id(31, 30), 0.3f, {}},
                                                 {Id(31, 30), 0.9f, {}},
                                                 {Id(29, 30), 0, {}},
                                                 {Id(33, 30), 0, {}},
                                                 {Id(0, 5), 0, {}},
                                                 {-7, 0, {}},
                                                 {9999, 0, {}}};
    WorldGrid& world = Load(plans, {Id(29, 30), Id(29, 30), Id(0, 0), -1, 99999});
    EXPECT_EQ(world.RoofZoneIds().Count(), 1u);
    EXPECT_TRUE(world.IsRoofedAt(world.GetStandingPosition({29, 30})));
    const std::vector<RoofPlanSaveData> captured = world.CaptureRoofPlans();
    ASSERT_EQ(captured.size(), 2u);
    EXPECT_EQ(captured[0].Work, 1);
    EXPECT_EQ(captured[0].AssignedBuilderId, "");
    EXPECT_EQ(captured[1].Work, 0.3f);
}

TEST_F(WorldRoofsTest, ARoofMakesWayForWhoeverIsLookedAt)
{
    WorldGrid& world = Load({}, {Id(30, 30), Id(31, 30)});
    SettlerAgent& ada = AddResident("Ada", world.GetStandingPosition({30, 30}));
    const auto isSeen = [&](const char* part) {
        const auto pieces = world.Object().GetAll<Renderer>(true);
        return std::ranges::any_of(
            pieces, [&](const Renderer* piece) { return piece->Object().Name() == part && piece->IsDrawn(); });
    };
    Play(0.5);
    EXPECT_TRUE(isSeen("Roof Beam") && isSeen("Roof Plank"));
    Game.Inspection->FocusCameraOn(&ada);
    Play(1);
    EXPECT_FALSE(isSeen("Roof Beam") || isSeen("Roof Plank"));
    // Planks that were open before her close when she goes, but not in the picture.
    ada.Object().SetPosition(world.GetStandingPosition({29, 30}));
    Play(1);
    EXPECT_FALSE(isSeen("Roof Beam") || isSeen("Roof Plank"));
    Game.Inspection->ExitFocusedInspectionToWorld();
    Play(0.5);
    EXPECT_TRUE(isSeen("Roof Beam") && isSeen("Roof Plank"));
}

TEST_F(WorldRoofsTest, OneResidentBuildsAndItsWorkStaysWhenItLeaves)
{
    WorldGrid& world = Load({{Id(30, 30), 0, {}}});
    WorldTile* tile = world.GetTile({30, 30});
    SettlerAgent& ada = AddResident("Ada", world.GetStandingPosition({28, 28}));
    SettlerAgent& rowan = AddResident("Rowan", world.GetStandingPosition({31, 31}));
    std::string message;
    bool completed = false;
    EXPECT_FALSE(world.TryAssignRoofPlan(tile, nullptr, message));
    EXPECT_EQ(message, "Select a resident first.");
    EXPECT_FALSE(world.TryAssignRoofPlan(world.GetTile({31, 30}), &ada, message));
    EXPECT_EQ(message, "Tap a planned roof tile.");
    EXPECT_FALSE(WantsSave());
    EXPECT_TRUE(world.TryAssignRoofPlan(tile, &ada, message));
    EXPECT_EQ(message, "Ada will carry the reserved timber and build the roof.");
    EXPECT_TRUE(WantsSave());

    int plan = 0;
    WorldTile* approach = nullptr;
    EXPECT_FALSE(world.TryClaimClosestRoofPlan(&rowan, plan, approach));
    EXPECT_EQ(plan, -1);
    EXPECT_FALSE(world.ContributeRoofWork(Id(30, 30), &rowan, 1, completed));
    EXPECT_TRUE(world.ContributeRoofWork(Id(30, 30), &ada, 2.2f, completed));
    EXPECT_FALSE(completed);
    WantsSave();
    EXPECT_TRUE(world.ContributeRoofWork(Id(30, 30), &ada, 0.01f, completed));
    EXPECT_FALSE(WantsSave());

    world.ReleaseRoofPlan(Id(30, 30), &ada);
    EXPECT_TRUE(world.TryClaimClosestRoofPlan(&rowan, plan, approach));
    EXPECT_EQ(approach, tile);
    EXPECT_TRUE(world.ContributeRoofWork(plan, &rowan, 1.8f, completed));
    EXPECT_TRUE(completed);
    EXPECT_TRUE(world.HasBuiltRoof(plan));
    EXPECT_EQ(world.PendingRoofCount(), 0);
    EXPECT_EQ(Toast(), "Rowan completed a roof tile.");
    EXPECT_FALSE(world.ContributeRoofWork(plan, &rowan, 1, completed));
}

TEST_F(WorldRoofsTest, TheChronicleTellsOfTheFirstRoofAndEveryFourth)
{
    std::vector<RoofPlanSaveData> plans;
    for (int x = 28; x < 33; ++x) plans.push_back({Id(x, 28), 0.9f, {}});
    WorldGrid& world = Load(plans);
    const ColonyChronicleSystem& journal = Add<ColonyChronicleSystem>(Game.Chronicle);
    SettlerAgent& ada = AddResident("Ada", world.GetStandingPosition({30, 30}));
    int plan = 0;
    WorldTile* approach = nullptr;
    bool completed = false;
    while (world.TryClaimClosestRoofPlan(&ada, plan, approach)) world.ContributeRoofWork(plan, &ada, 4, completed);
    EXPECT_EQ(world.RoofZoneIds().Count(), 5u);
    ASSERT_EQ(journal.Entries().size(), 2u);
    EXPECT_EQ(journal.Entries()[0].Detail, "Ada completed weather cover for 1 colony tile.");
    EXPECT_EQ(journal.Entries()[1].Detail, "Ada completed weather cover for 4 colony tiles.");
}

TEST_F(WorldRoofsTest, AnOccupiedPlanIsWorkedFromBesideItWhateverTheSeed)
{
    WorldGrid& world = Load({{Id(30, 30), 0, {}}});
    world.GetTile({30, 30})->SetOccupied(true);
    SettlerAgent& ada = AddResident("Ada", world.GetStandingPosition({28, 28}));
    WorldTile* approach = nullptr;
    const int seeds[] = {0, 3, -5000, std::numeric_limits<int>::max(), std::numeric_limits<int>::min()};
    for (const int seed : seeds)
    {
        ada.Record.AppearanceSeed = seed;
        ASSERT_TRUE(world.TryFindRoofApproach(Id(30, 30), &ada, approach));
        const std::int64_t sum = std::int64_t{Id(30, 30)} + seed;
        const GridPosition offset = WorldGrid::ResourceWorkOffsets[std::abs(sum) % 8];
        EXPECT_EQ(approach->Grid(), (GridPosition{30 + offset.X, 30 + offset.Z})) << seed;
    }

    // Walled in, only the tile under the own feet can be worked from.
    for (int x = 29; x <= 31; ++x)
        for (int z = 29; z <= 31; ++z) world.GetTile({x, z})->SetOccupied(true);
    EXPECT_FALSE(world.TryFindRoofApproach(Id(30, 30), &ada, approach));
    std::string message;
    EXPECT_FALSE(world.TryAssignRoofPlan(world.GetTile({30, 30}), &ada, message));
    EXPECT_EQ(message, "Ada cannot reach that roof plan.");
    world.GetTile({30, 30})->SetOccupied(false);
    ada.Object().SetPosition(world.GetStandingPosition({30, 30}));
    EXPECT_TRUE(world.TryFindRoofApproach(Id(30, 30), &ada, approach));
    EXPECT_TRUE(world.IsReachableFor(&ada, world.GetTile({30, 30})));
    EXPECT_FALSE(world.IsReachableFor(&ada, world.GetTile({35, 30})));
}
