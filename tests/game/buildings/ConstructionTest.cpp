/*
 * Follows a building from plan to finished: a resident claims the site, effort first hauls its
 * wood and stone and then raises it, and completion frees the claim and blocks the tile. The tests
 * hand out effort directly through ContributeConstruction, which is refused to anyone without the
 * claim, so a site has to be assigned or claimed first. They also check which site is claimed and
 * how finished buildings are listed.
 */
#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Vantreth;

namespace
{
struct ConstructionTest : testing::Test, SmallTown
{
    SettlerAgent& ada = AddResident("Ada", Game.World->GetStandingPosition({30, 30}));
    std::string message;
    bool completed = false;
};
}

TEST_F(ConstructionTest, EffortCarriesWoodThenStoneAndThenBuilds)
{
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {32, 30});
    ASSERT_TRUE(Town.TryAssignConstruction(&shelter, &ada, message));
    EXPECT_EQ(message, "Ada will haul supplies and build the shelter.");
    // One unit costs 0.16 of effort, so 0.5 delivers three and keeps 0.5 - 0.48 = 0.02 for the
    // next. Deliveries fill the first 0.18 of the progress; 0.045 is a quarter of that.
    EXPECT_TRUE(Town.ContributeConstruction(&shelter, &ada, 0.5f, completed));
    EXPECT_EQ(shelter.Data->DeliveredWood, 3);
    EXPECT_NEAR(shelter.Data->DeliveryWork, 0.02f, 1e-5f);
    EXPECT_NEAR(shelter.ConstructionProgress(), 0.045f, 1e-5f);

    PlacedBuilding& stockpile = Plan(BuildingKind::Stockpile, {34, 30});
    ASSERT_TRUE(Town.TryAssignConstruction(&stockpile, &ada, message));
    // Enough for eight and a half units. The eight whole ones are all wood, as stone has to wait
    // until the wood is there.
    EXPECT_TRUE(Town.ContributeConstruction(&stockpile, &ada, 8.5f * 0.16f, completed));
    EXPECT_EQ(stockpile.Data->DeliveredWood, 8);
    EXPECT_EQ(stockpile.Data->DeliveredStone, 0);
    // What is left of the last delivery does not build.
    EXPECT_TRUE(Town.ContributeConstruction(&stockpile, &ada, 50, completed));
    EXPECT_EQ(stockpile.Data->DeliveredStone, 8);
    EXPECT_FLOAT_EQ(stockpile.ConstructionProgress(), 0.18f);
    EXPECT_FALSE(completed);
}

TEST_F(ConstructionTest, ProgressNeverFallsAndIsSavedAtEveryTwentieth)
{
    PlacedBuilding& wall = Plan(BuildingKind::WoodenWall, {32, 30});
    wall.Data->ConstructionProgress = 0.26f;
    // With the wood in place the effort goes straight into building instead of hauling.
    wall.Data->DeliveredWood = wall.Data->ReservedWood;
    ASSERT_TRUE(Town.TryAssignConstruction(&wall, &ada, message));
    // The answer is dropped on purpose: a save requested during the set-up must not count below.
    WantsSave();

    // 7 units of effort raise it from 0.18 to 1.
    Town.ContributeConstruction(&wall, &ada, 0.5f, completed);
    // Half a unit of effort would give 0.18 + 0.5 * 0.82 / 7, about 0.239. That is below the 0.26
    // already shown, so the higher value stays.
    EXPECT_EQ(wall.ConstructionProgress(), 0.26f);
    Town.ContributeConstruction(&wall, &ada, 0.4f, completed);
    EXPECT_NEAR(wall.ConstructionProgress(), 0.285f, 0.001f);
    EXPECT_FALSE(WantsSave());
    // The effort now adds up to 1.2, which gives about 0.32. That passes 0.30, the next twentieth,
    // whereas the step before stayed between 0.25 and 0.30.
    Town.ContributeConstruction(&wall, &ada, 0.3f, completed);
    EXPECT_TRUE(WantsSave());
}

TEST_F(ConstructionTest, OneResidentHoldsTheClaimUntilItLetsGoOrLeavesTheColony)
{
    SettlerAgent& rowan = AddResident("Rowan", Game.World->GetStandingPosition({30, 31}));
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {32, 30});
    PlacedBuilding* found = nullptr;
    EXPECT_FALSE(Town.CanAssignConstruction(&shelter, nullptr, message));
    EXPECT_EQ(message, "Select a resident first.");
    EXPECT_FALSE(Town.CanAssignConstruction(nullptr, &ada, message));
    EXPECT_EQ(message, "Tap an unfinished blueprint.");
    EXPECT_EQ(Town.GetAssignedBuilderName(&shelter), "Awaiting a builder");

    ASSERT_TRUE(Town.TryClaimClosestConstruction(&ada, found));
    EXPECT_EQ(found, &shelter);
    EXPECT_EQ(Town.GetAssignedBuilderName(&shelter), "Ada");
    EXPECT_FALSE(Town.TryClaimClosestConstruction(&rowan, found));
    EXPECT_FALSE(Town.ContributeConstruction(&shelter, &rowan, 1, completed));

    Town.ReleaseConstruction(&shelter, &rowan);
    EXPECT_EQ(Town.FindAssignedBuilder(&shelter), &ada);
    Town.ReleaseConstruction(&shelter, &ada);
    EXPECT_EQ(Town.FindAssignedBuilder(&shelter), nullptr);

    // No resident has this id, so the claim does not keep Rowan from taking the site.
    shelter.Data->AssignedBuilderId = "gone";
    EXPECT_FALSE(Town.TryClaimClosestConstructionOfKind(&rowan, BuildingKind::Farm, found));
    EXPECT_TRUE(Town.TryClaimClosestConstructionOfKind(&rowan, BuildingKind::Shelter, found));
    EXPECT_EQ(shelter.Data->AssignedBuilderId, rowan.SettlerId());
}

TEST_F(ConstructionTest, TheNearestSiteWithAWayIsClaimedAndOfTwoTheFirst)
{
    PlacedBuilding& behindWalls = Plan(BuildingKind::Bedroll, {31, 28});
    PlacedBuilding& east = Plan(BuildingKind::Bedroll, {34, 30});
    PlacedBuilding& west = Plan(BuildingKind::Bedroll, {26, 30});
    // Occupies the tile of the nearest site and the eight around it, which leaves no way in. The
    // other two are both four tiles from Ada, and the one planned first wins.
    for (int x = 30; x <= 32; ++x)
        for (int z = 27; z <= 29; ++z) Game.World->GetTile({x, z})->SetOccupied(true);
    PlacedBuilding* found = nullptr;
    ASSERT_TRUE(Town.TryClaimClosestConstruction(&ada, found));
    EXPECT_EQ(found, &east);
    ASSERT_TRUE(Town.TryClaimClosestConstruction(&ada, found));
    EXPECT_EQ(found, &east);

    // Whoever stands on the only free tile beside it needs no way.
    ada.Object().SetPosition(Game.World->GetStandingPosition({30, 28}));
    Game.World->GetTile({30, 28})->SetOccupied(false);
    // All four straight neighbours of Ada's tile are now occupied, so she cannot walk to any site,
    // but she is already beside this one.
    Game.World->GetTile({29, 28})->SetOccupied(true);
    ASSERT_TRUE(Town.TryClaimClosestConstruction(&ada, found));
    EXPECT_EQ(found, &behindWalls);
    EXPECT_TRUE(west.Data->AssignedBuilderId.empty());
}

TEST_F(ConstructionTest, AFinishedBuildingStandsAndEverybodyIsTold)
{
    PlacedBuilding& workshop = Plan(BuildingKind::Workshop, {32, 30});
    ASSERT_TRUE(Town.TryAssignConstruction(&workshop, &ada, message));
    EXPECT_EQ(Town.CompletedBuildingCount(), 0);
    EXPECT_TRUE(Game.World->GetTile({32, 30})->IsWalkable());

    int frames = 0;
    // The assertion also guards the loop: should a contribution be refused, the test ends instead
    // of running on without ever completing.
    for (; !completed; ++frames) ASSERT_TRUE(Town.ContributeConstruction(&workshop, &ada, 0.1f, completed));
    // 46 units delivered, then 16.04 of building.
    EXPECT_NEAR(static_cast<float>(frames) * 0.1f, 46 * 0.16f + 16.04f, 0.2f);
    EXPECT_TRUE(workshop.IsComplete());
    EXPECT_EQ(Town.CompletedBuildingCount(), 1);
    EXPECT_FALSE(Game.World->GetTile({32, 30})->IsWalkable());
    EXPECT_TRUE(workshop.Data->AssignedBuilderId.empty());
    EXPECT_EQ(Toast(), "Ada completed the Workshop.");
    EXPECT_FALSE(Town.ContributeConstruction(&workshop, &ada, 1, completed));
}

TEST_F(ConstructionTest, FinishedBuildingsAreListedInOrderOfPlacement)
{
    PlacedBuilding& first = Plan(BuildingKind::Bedroll, {34, 30});
    PlacedBuilding& second = Build(BuildingKind::Bedroll, {26, 30});
    using List = std::vector<const PlacedBuilding*>;
    const auto list = [this] {
        const auto& bedrolls = Town.FinishedBuildings(BuildingKind::Bedroll);
        return List(bedrolls.begin(), bedrolls.end());
    };
    EXPECT_EQ(list(), List({&second}));
    ASSERT_TRUE(Town.TryAssignConstruction(&first, &ada, message));
    while (!completed) ASSERT_TRUE(Town.ContributeConstruction(&first, &ada, 1, completed));
    // The first bedroll was finished last but planned earlier, and the plan decides its place.
    EXPECT_EQ(list(), List({&first, &second}));
    ASSERT_TRUE(Town.Demolish(&second, message)) << message;
    EXPECT_EQ(list(), List({&first}));
}
