/*
 * Runs a booted colony and checks how one settler hauls and builds, keeps its job through a pause,
 * gives it up when the claim or the route is gone, and roofs a bedroll. A job has two sides, the
 * builder id on the building and the workplace in the settler's state. Tests set up one or both,
 * let frames pass, then check what is left of them.
 */
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

#include <vector>

using namespace Vantreth;

namespace
{
// What it does one after the other until it is over, without the percentages.
std::vector<std::string> Watch(PlayedGame& play, const SettlerAgent& resident, const std::function<bool()>& isOver)
{
    std::vector<std::string> activities;
    // The result of the wait is dropped, so running out of time shows up as a list that differs
    // from the expected one.
    play.Until(
        [&] {
            std::string activity = resident.CurrentActivity();
            // Cuts at the first double space. Without one, find gives npos and the smaller value,
            // the full length, keeps the text whole.
            activity.resize(std::min(activity.size(), activity.find("  ")));
            // Only neighbours are merged, so an activity that comes back later is listed again.
            if (activities.empty() || activities.back() != activity) activities.push_back(activity);
            return isOver();
        },
        60);
    return activities;
}

struct SettlerConstructionTest : testing::Test, BootedColony
{
    // Neither the hour nor its needs call the builder away.
    SettlerConstructionTest() { state.RoutineWaitsUntil = state.NextSleepDecision = state.NextWarmthDecision = 1000; }

    // Members are initialized in this order, each from those above it, and the constructor body
    // touches state only after that.
    VantrethGame& game = Open();
    BuildingSystem& town = *game.Buildings;
    SettlerAgent& builder = *game.Settlers().front();
    SettlerState& state = SettlerState::Of(builder);
    std::string message;
};
}

TEST_F(SettlerConstructionTest, ABuilderWalksHaulsAndBuildsUntilTheBuildingStands)
{
    PlacedBuilding& shelter = Plan(town, BuildingKind::Shelter, {34, 30});
    ASSERT_TRUE(town.TryAssignConstruction(&shelter, &builder, message));
    // The town call is given the building and the builder, and the settler's own side of the job
    // is set here by hand.
    state.Workplace.Building = &shelter;
    const int experience = builder.Experience();
    EXPECT_EQ(Watch(*this, builder, [&] { return shelter.IsComplete(); }),
              (std::vector<std::string>{"Waiting", "Hauling reserved supplies", "Delivering supplies to Shelter",
                                        "Building Shelter", "Finished Shelter"}));
    EXPECT_GT(builder.Experience(), experience);
    EXPECT_FALSE(state.Workplace.Building);
    // Multiplying by (1, 0, 1) drops the height, so only the heading counts. A dot product above
    // 0.95 allows about 18 degrees of deviation.
    const Vector3 way = (shelter.Object().Position() - builder.Object().Position()) * Vector3(1, 0, 1);
    EXPECT_GT(glm::dot(glm::normalize(way), builder.Object().Forward()), 0.95f) << "it looks at what it builds";
}

TEST_F(SettlerConstructionTest, APauseTakesNobodyItsWork)
{
    PlacedBuilding& shelter = Plan(town, BuildingKind::Shelter, {34, 30});
    ASSERT_TRUE(town.TryAssignConstruction(&shelter, &builder, message));
    state.Workplace.Building = &shelter;
    ASSERT_TRUE(Until([&] { return builder.CurrentActivity() == "Building Shelter"; }, 30));
    Time::SetScale(0);
    Play(0.5);
    // The scale is static and would outlast this test, so it goes back to 1.
    Time::SetScale(1);
    EXPECT_EQ(state.Workplace.Building, &shelter);
    EXPECT_EQ(shelter.Data->AssignedBuilderId, builder.SettlerId());
}

TEST_F(SettlerConstructionTest, WhoLosesTheClaimOrTheWayStops)
{
    PlacedBuilding& shelter = Plan(town, BuildingKind::Shelter, {34, 30});
    state.Workplace.Building = &shelter;
    // The claim names somebody else while the workplace still points here. One frame clears the
    // workplace and leaves the other's claim alone.
    shelter.Data->AssignedBuilderId = "rowan";
    Frame();
    EXPECT_FALSE(state.Workplace.Building);
    EXPECT_EQ(shelter.Data->AssignedBuilderId, "rowan");

    shelter.Data->AssignedBuilderId = builder.SettlerId();
    state.Workplace.Building = &shelter;
    // Occupies the nine tiles from {33, 29} to {35, 31}, with the plan's tile in the middle. This
    // time the claim is the builder's own, so it is given back.
    for (int x = 33; x <= 35; ++x)
        for (int z = 29; z <= 31; ++z) game.World->GetTile({x, z})->SetOccupied(true);
    Frame();
    EXPECT_EQ(builder.CurrentActivity(), "Construction route blocked");
    EXPECT_TRUE(shelter.Data->AssignedBuilderId.empty());
}

TEST_F(SettlerConstructionTest, ABedrollBesideAShelterGetsARoofAndCanBeUsed)
{
    // Nobody else takes the roof.
    for (SettlerAgent* resident : game.Settlers())
        if (resident != &builder) resident->SetOnExpedition(true);
    PlacedBuilding& shelter = Plan(town, BuildingKind::Shelter, {34, 30});
    ASSERT_TRUE(builder.TryAssignConstruction(&shelter, message)) << message;
    ASSERT_TRUE(Until([&] { return shelter.IsComplete(); }, 60)) << builder.CurrentActivity();
    const PlacedBuilding& bedroll = Build(town, BuildingKind::Bedroll, {34, 32});
    const PlacedBuilding& farAway = Build(town, BuildingKind::Bedroll, {34, 36});
    // Read after both bedrolls stand, so the drop by one belongs to the roof.
    const int wood = game.Inventory->Get(ResourceKind::Wood);
    ASSERT_TRUE(Until([&] { return game.World->PendingRoofCount() == 1; }, 4));
    EXPECT_EQ(game.Inventory->Get(ResourceKind::Wood), wood - 1);
    EXPECT_FALSE(town.IsFunctionalFurniture(&bedroll));

    ASSERT_TRUE(builder.TryAssignRoofPlan(bedroll.Tile, message)) << message;
    const auto activities = Watch(*this, builder, [&] { return game.World->PendingRoofCount() == 0; });
    // Only the last three activities are compared, and whatever came before is left open.
    EXPECT_EQ(std::vector<std::string>(activities.end() - 3, activities.end()),
              (std::vector<std::string>{"Hauling reserved roof timber", "Building roof", "Finished a roof tile"}));
    EXPECT_TRUE(town.IsFunctionalFurniture(&bedroll));
    // Six tiles from the shelter instead of two, this bedroll got no roof plan and stays unusable.
    EXPECT_FALSE(town.IsFunctionalFurniture(&farAway));
}
