#include "engine/core/Time.h"
#include "game/residents/SettlerBody.h"
#include "game/world/GroundDistance.h"
#include "tests/game/residents/PeopleAtWork.h"

using namespace Vantreth;

namespace
{
struct Walking : PeopleAtWork
{};
}

TEST_F(Walking, SomebodySentBehindItselfTurnsAndThenGoesThere)
{
    Step = 1 / 60.0;
    Ada.Object().SetRotation(Quaternion(1, 0, 0, 0));
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(30, 25), Message)) << Message;
    EXPECT_EQ(Message, "Ada is moving there.");
    const Vector3 start = Ada.Object().Position();
    Play(0.15);
    EXPECT_EQ(Ada.CurrentActivity(), "Moving by command");
    EXPECT_LT(GroundDistance(Ada.Object().Position(), start), 0.01f);
    EXPECT_TRUE(Until([&] { return Ada.CurrentActivity() == "Waiting"; }, 4));
    EXPECT_EQ(TileOf(Ada), (GridPosition{30, 25}));
    EXPECT_LT(Ada.Object().Forward().z, -0.99f);
}

// Ten frames a second at double speed: a step is longer than the ground around a waypoint that counts as reached.
TEST_F(Walking, OnASlowDeviceNobodyRunsPastItsWaypoints)
{
    Step = 0.1;
    Time::SetScale(2);
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(36, 30), Message)) << Message;
    float farthest = 0;
    EXPECT_TRUE(Until(
        [&] {
            farthest = std::max(farthest, Ada.Object().Position().x);
            return Ada.CurrentActivity() == "Waiting";
        },
        5));
    EXPECT_EQ(TileOf(Ada), (GridPosition{36, 30}));
    EXPECT_LT(farthest, World.GetStandingPosition({36, 30}).x + 0.01f);
}

TEST_F(Walking, WhoeverStandsOnOneSpotMakesRoomButNotIntoATree)
{
    Place(Rowan, Middle);
    Play(2);
    EXPECT_GT(GroundDistance(Ada.Object().Position(), Rowan.Object().Position()), 0.35f);

    // Between two trees and beside the water's edge of a tile there is no room to give.
    for (int z = 29; z <= 31; ++z)
        for (int x = 29; x <= 31; ++x)
            if (x != 30 || z != 30) Grow(ResourceKind::Wood, {x, z});
    Place(Ada, Middle);
    Place(Rowan, Middle);
    Play(3);
    EXPECT_EQ(TileOf(Ada), Middle);
    EXPECT_EQ(TileOf(Rowan), Middle);

    // Among trees they still don't stand in one body, nor in the middle of a field.
    for (int z = 29; z <= 31; ++z)
        for (int x = 34; x <= 36; ++x) Tile(x, z)->SetLow(true);
    for (const GridPosition among : {GridPosition{30, 31}, GridPosition{35, 30}})
    {
        Place(Ada, among);
        Place(Rowan, among);
        Play(2);
        EXPECT_GT(GroundDistance(Ada.Object().Position(), Rowan.Object().Position()), 0.35f);
    }
}

TEST_F(Walking, TheWeakGetPastWhoeverStandsAtTheEdgeOfAWood)
{
    for (int x = 34; x <= 35; ++x)
        for (int z = 26; z <= 34; ++z) Grow(ResourceKind::Wood, {x, z});
    Rowan.Object().SetPosition(World.GetStandingPosition({33, 30}) + Vector3(0.45f, 0, 0));
    for (const ResourceKind kind : {ResourceKind::Food, ResourceKind::Water}) Game.Inventory->SpendUpTo(kind, 1000);
    Ada.Record.Thirst = Ada.Record.Hunger = Ada.Record.Happiness = 5;
    Ada.Record.Energy = 25;
    ASSERT_TRUE(Ada.StartIllness(IllnessKind::Fever, 70, false));
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(36, 30), Message)) << Message;
    EXPECT_TRUE(Until([&] { return TileOf(Ada).X > 33; }, 30)) << Ada.Object().Position().x;
}

TEST_F(Walking, PeoplePassBesideRocksAndTrunks)
{
    std::vector<const ResourceNode*> nodes;
    for (int z = 24; z <= 36; ++z)
        for (int x = 32; x <= 36; ++x)
            if (x != 34) nodes.push_back(&Grow(x == 33 ? ResourceKind::Wood : ResourceKind::Stone, {x, z}));
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(39, 32), Message)) << Message;
    float room = 100;
    EXPECT_TRUE(Until(
        [&] {
            for (const ResourceNode* node : nodes)
                room = std::min(room, GroundDistance(Ada.Object().Position(), node->DrawnPosition()) -
                                          (node->Kind() == ResourceKind::Wood ? 0.15f : 0.42f));
            return Ada.CurrentActivity() == "Waiting";
        },
        12));
    EXPECT_EQ(TileOf(Ada), (GridPosition{39, 32}));
    // A shoe may touch the edge of a rock.
    EXPECT_GT(room, -0.1f);
}

TEST_F(Walking, NobodyIsWalledInByABuildingThatRisesAroundIt)
{
    Build(BuildingKind::Well, Middle);
    ASSERT_EQ(TileOf(Ada), Middle);
    Play(2);
    EXPECT_GT(GroundDistance(Ada.Object().Position(), World.GetStandingPosition(Middle)), 0.9f);
    EXPECT_TRUE(World.GetTile(TileOf(Ada))->IsWalkable());
}

// The player puts a house down in the wood, where somebody tired has sat down.
TEST_F(Walking, NobodyGoesOnRestingInAWall)
{
    PlacedBuilding& house = Build(BuildingKind::Shelter, {24, 24});
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        Grow(ResourceKind::Wood, {Middle.X + offset.X, Middle.Z + offset.Z});
    Place(Ada, Middle);
    Ada.Record.Energy = 25;
    SettlerBody(Ada).StartBreak(ResidentPause::Kind::Break);

    Game.Buildings->BeginMove(&house);
    WorldTile* tile = Tile(Middle.X, Middle.Z);
    Vector3 position = tile->Object().Position();
    ASSERT_TRUE(Game.Buildings->TryMoveSelectedFlexible(tile, position, tile, position, Message)) << Message;
    ASSERT_EQ(tile->Grid(), Middle) << Message;
    Play(3);
    EXPECT_TRUE(World.GetTile(TileOf(Ada))->IsWalkable()) << Ada.CurrentActivity();
}

// In a wall that was finished around it, in a gap, and at the end of a lane between two rows of houses. A longer one
// has to have a gate where a wall can take one and no house stands behind it. The badly hurt take break after break.
TEST_F(Walking, NobodyStaysShutInBetweenHouses)
{
    constexpr GridPosition End{36, 36};
    struct Lane
    {
        int Length;
        float Health = 100;
        bool HasWall = false, HasHouseBehind = false;
    };
    for (const auto& [length, health, hasWall, hasHouseBehind] :
         {Lane{0}, {1}, {1, 12}, {6, 100, true}, {7, 100, true}, {7, 100, true, true}, {10}})
    {
        Ada.Record.Health = health;
        for (int x = -1; x <= 10; ++x)
            for (int z = -1; z <= 1; ++z) Tile(End.X + x, End.Z + z)->SetOccupied(z != 0 || x < 0 || x >= length);
        if (hasWall) Tile(End.X, End.Z + 1)->SetOccupied(true, true);
        Tile(End.X, End.Z + 2)->SetOccupied(hasHouseBehind);
        Place(Ada, End);
        const auto isOut = [&] {
            return Ada.CurrentActivity() != "Moving aside" && World.HasWay(Ada.Object().Position(), Middle);
        };
        const bool needsGate = hasWall && !hasHouseBehind && length > 6;
        EXPECT_EQ(Until(isOut, 8), !needsGate) << length << ": " << Ada.CurrentActivity();
    }
}

// The yard between houses lies nearer than the open meadow, and would shut her in as well, however large it is.
TEST_F(Walking, TheWayOutOfAGapLeadsIntoNoClosedYard)
{
    for (int x = 34; x <= 46; ++x)
        for (int z = 30; z <= 42; ++z) Tile(x, z)->SetOccupied(x == 34 || x == 46 || z == 30 || z == 42);
    Enclose({33, 36});
    Tile(31, 36)->SetOccupied(true);
    Place(Ada, {33, 36});
    EXPECT_TRUE(Until([&] { return World.HasWay(Ada.Object().Position(), Middle); }, 10)) << Ada.CurrentActivity();
}

// Its walls only wait for their gate. The land behind them is larger, but her bed is here.
TEST_F(Walking, TheWayOutOfAGapLeadsIntoTheTownAroundIt)
{
    for (int x = 34; x <= 46; ++x)
        for (int z = 30; z <= 42; ++z)
            if (x == 34 || x == 46 || z == 30 || z == 42) Tile(x, z)->SetOccupied(true, true);
    Place(Ada, {37, 33});
    Enclose({37, 33});
    const auto isThere = [&] {
        return Ada.CurrentActivity() != "Moving aside" && World.HasWay(Ada.Object().Position(), {40, 36});
    };
    EXPECT_TRUE(Until(isThere, 10)) << Ada.CurrentActivity();
}

TEST_F(Walking, NobodyLeavesAVillageBetweenHousesForALandWithoutFoodAndWater)
{
    for (int x = 34; x <= 42; ++x)
        for (int z = 30; z <= 38; ++z) Tile(x, z)->SetOccupied(x == 34 || x == 42 || z == 30 || z == 38);
    Build(BuildingKind::Stockpile, {36, 32});
    Build(BuildingKind::Well, {39, 32});
    Build(BuildingKind::Farm, {39, 35});
    Place(Ada, {36, 35});
    SettlerBody(Ada).StartBreak(ResidentPause::Kind::Break);
    const auto isOut = [&] { return World.HasWay(Ada.Object().Position(), Middle); };
    EXPECT_FALSE(Until(isOut, 6)) << Ada.CurrentActivity();
    Build(BuildingKind::Well, {30, 34});
    EXPECT_TRUE(Until(isOut, 6)) << Ada.CurrentActivity();
}

// Nobody else could.
TEST_F(Walking, WhoeverIsShutInBesideAPlanBuildsItFirst)
{
    const PlacedBuilding& plan = Plan(BuildingKind::Workshop, {36, 36});
    Place(Ada, {35, 36});
    Enclose({35, 36}, {{36, 36}});
    Enclose({36, 36}, {{35, 36}});
    // Also after a break.
    SettlerState::Of(Ada).NextRequiredBreak = 0;
    EXPECT_TRUE(Until([&] { return plan.IsComplete(); }, 60)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return World.HasWay(Ada.Object().Position(), Middle); }, 10)) << Ada.CurrentActivity();
}

// Neither idle nor on a break, however many traps lie together.
TEST_F(Walking, NobodyStaysOnATrap)
{
    for (const GridPosition offset : {GridPosition{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}})
        Build(BuildingKind::SpikeTrap, {Middle.X + offset.X, Middle.Z + offset.Z});
    const auto isOnTrap = [&] {
        return std::ranges::any_of(Game.Buildings->FinishedBuildings(BuildingKind::SpikeTrap),
                                   [&](const PlacedBuilding* trap) { return trap->Tile->Grid() == TileOf(Ada); });
    };
    Place(Ada, Middle);
    Play(4);
    EXPECT_FALSE(isOnTrap()) << Ada.CurrentActivity();
    Place(Ada, Middle);
    SettlerBody(Ada).StartBreak(ResidentPause::Kind::Break);
    Play(4);
    EXPECT_FALSE(isOnTrap()) << Ada.CurrentActivity();
}

TEST_F(Walking, WhoeverIsRescuedDoesNotGoOnWhereItWasTaken)
{
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(36, 30), Message)) << Message;
    Play(0.5);
    Ada.SetCaptured("AshVeil", 1);
    const Vector3 home = World.GetStandingPosition({24, 24});
    Ada.ReleaseFromCapture(home, "Ash Veil");
    Play(12);
    EXPECT_LT(GroundDistance(Ada.Object().Position(), home), 0.01f);
}

TEST_F(Walking, FeetFollowTheGround)
{
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(24, 26), Message)) << Message;
    while (Ada.CurrentActivity() != "Waiting")
    {
        Frame();
        const Vector3 position = Ada.Object().Position();
        ASSERT_NEAR(position.y, World.GetTerrainSurfaceHeight(position) + 0.067f, 0.05f);
    }
}

TEST_F(Walking, WhoeverStandsWhereABuildingIsFinishedStepsAside)
{
    Place(Ada, {36, 30});
    Build(BuildingKind::Shelter, {36, 30});
    Play(0.3);
    EXPECT_EQ(Ada.CurrentActivity(), "Moving aside");
    EXPECT_TRUE(Until([&] { return TileOf(Ada) != GridPosition{36, 30}; }, 4));
}
