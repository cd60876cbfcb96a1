#include "engine/draw/WorldText.h"
#include "engine/math/Rotation.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/visitors/RingWalk.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/DrawnTown.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>
#include <set>

namespace Vantreth
{
namespace
{
struct VisitorTest : testing::Test, SmallColony
{
    VisitorSystem& visitors = Add<VisitorSystem>(Game.Visitors);
    ColonyChronicleSystem& journal = Add<ColonyChronicleSystem>(Game.Chronicle);
    std::string message;

    // Three residents and no lessons: a colony that has grown enough.
    void Grow()
    {
        for (const char* name : {"Ada", "Rowan", "Lyra"}) AddResident(name, {});
        Teach(Lesson::Over);
    }
    void Open(const VantrethSaveData& record = {})
    {
        visitors.Configure(Game, record);
        CompleteBoot();
    }
    VantrethSaveData Saved() const
    {
        VantrethSaveData record;
        visitors.Capture(record);
        return record;
    }
    void SetFood(int amount) { Game.Inventory->Restore(0, 0, amount, 0, 0, 0, 0, 0); }
    int Food() const { return Game.Inventory->Get(ResourceKind::Food); }
};
}

TEST_F(VisitorTest, ASurvivorIsWonOverByAndBy)
{
    Grow();
    // A Hardy one, so that a talk gives what it usually does.
    VantrethSaveData record;
    record.HasActiveVisitor = true;
    record.VisitorSequence = 3;
    record.VisitorName = "Orin";
    record.VisitorAppearanceSeed = 4;
    record.VisitorSpecialty = VisitorSpecialty::Hardy;
    record.VisitorTrust = 8;
    record.VisitorExpiresUnix = Time::Utc() + 3 * 3600 + 125;
    Open(record);
    ASSERT_TRUE(visitors.ActiveAgent());
    EXPECT_EQ(visitors.TimeRemaining(), "03h 02m");

    SetFood(0);
    EXPECT_FALSE(visitors.TryOfferFood(message));
    EXPECT_EQ(message, "A welcome meal needs 1 food.");
    SetFood(3);
    EXPECT_TRUE(visitors.TryOfferFood(message));
    EXPECT_EQ(message, "Orin accepts a warm meal. Trust +28.");
    EXPECT_TRUE(visitors.TryTalk(message));
    EXPECT_EQ(message, "You listened to Orin's story. Trust +20. Invite at 60%.");
    EXPECT_FALSE(visitors.TryTalk(message));
    EXPECT_EQ(message, "Orin needs a moment. Talk again in 6s.");
    EXPECT_FALSE(visitors.TryInvite(message));
    EXPECT_EQ(message, "Orin needs more trust before joining (56 / 60).");
    Play(6.1);
    EXPECT_TRUE(visitors.TryTalk(message));

    SetFood(1);
    EXPECT_FALSE(visitors.TryInvite(message));
    EXPECT_EQ(message, "Set aside 2 food to welcome a new resident.");
    SetFood(2);
    const Vector3 place = visitors.ActiveAgent()->Object().Position();
    EXPECT_TRUE(visitors.TryInvite(message)) << message;
    EXPECT_EQ(message, "Orin the Hardy joined the colony. Tap them to assign work.");
    EXPECT_EQ(Food(), 0);
    const SettlerAgent& orin = *Game.Settlers().back();
    EXPECT_EQ(orin.DisplayName(), "Orin");
    EXPECT_EQ(orin.Record.Trust, 76);
    EXPECT_LT(GroundDistance(orin.Object().Position(), place), 0.1f);
    EXPECT_EQ(journal.Entries().back().Title, "Orin Joined");

    EXPECT_FALSE(visitors.ActiveAgent());
    EXPECT_FALSE(visitors.TryTalk(message));
    EXPECT_EQ(message, "No survivor is waiting at the gate. Next trail report in 08h 00m.");
    Toast();
    Clock.SkipUtc(VisitorSystem::ArrivalIntervalSeconds);
    Play(1.1);
    EXPECT_EQ(Toast(), visitors.VisitorName() + " the " + visitors.TraitName() + " is waiting at the colony gate.");
    EXPECT_EQ(Saved().VisitorSequence, 4);
}

TEST_F(VisitorTest, WhoeverIsNotWelcomedMovesOn)
{
    Grow();
    Open();
    EXPECT_TRUE(visitors.HasActiveVisitor()) << "somebody waits already when the colony is opened";
    EXPECT_EQ(Toast(), "");
    const std::string first = visitors.VisitorName();
    Clock.SkipUtc(VisitorSystem::VisitorStaySeconds);
    Play(1.1);
    EXPECT_EQ(Toast(), first + " left when the welcome window ended.");
    EXPECT_EQ(visitors.ArrivalCountdown(), "01h 59m");
    EXPECT_FALSE(visitors.SendAway(message));
    EXPECT_EQ(message, "The trail is quiet.");

    Clock.SkipUtc(VisitorSystem::EarlyReturnSeconds);
    Play(1.1);
    const std::string second = visitors.VisitorName();
    EXPECT_TRUE(visitors.SendAway(message));
    EXPECT_EQ(message, second + " continues down the trail. Another survivor may arrive later.");
    EXPECT_FALSE(visitors.HasActiveVisitor());
}

TEST_F(VisitorTest, WhoeverIsClosedInWhileItWaitsJoinsOutside)
{
    Grow();
    Open();
    SetFood(9);
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(visitors.TryOfferFood(message));
    const GridPosition here = WorldGrid::WorldToGrid(visitors.ActiveAgent()->Object().Position());
    for (const GridPosition side : WorldGrid::ResourceWorkOffsets)
        Game.World->GetTile({here.X + side.X, here.Z + side.Z})->SetOccupied(true);
    EXPECT_TRUE(visitors.TryInvite(message)) << message;
    EXPECT_TRUE(Game.World->HasWay(Game.Settlers().front()->Object().Position(),
                                   WorldGrid::WorldToGrid(Game.Settlers().back()->Object().Position())));
}

TEST_F(VisitorTest, NobodyJoinsUnderANameThatIsTaken)
{
    Grow();
    Open();
    const VantrethSaveData before = Saved();
    AddResident(before.VisitorName, {});
    SetFood(9);
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(visitors.TryOfferFood(message));
    EXPECT_FALSE(visitors.TryInvite(message));
    EXPECT_EQ(message, before.VisitorName + " is already part of this colony.");
    EXPECT_EQ(Food(), 7);
    EXPECT_EQ(visitors.Trust(), 64);
}

TEST_F(VisitorTest, AColonyMeetsAllNamesBeforeAnyTwice)
{
    Grow();
    Open();
    std::set<std::string> met;
    for (const std::string number : {"", " 2", " 3"})
        for (int i = 0; i < 18; ++i)
        {
            const std::string name = visitors.VisitorName();
            EXPECT_EQ(name.substr(std::min(name.find(' '), name.size())), number) << name;
            EXPECT_TRUE(met.insert(name).second) << name;
            AddResident(name, {});
            VantrethSaveData next = Saved();
            next.HasActiveVisitor = false;
            visitors.Configure(Game, next);
        }
}

TEST_F(VisitorTest, ASmallColonyIsLeftAlone)
{
    AddResident("Ada", {});
    Teach(Lesson::Welcome);
    VantrethSaveData record;
    record.HasActiveVisitor = true;
    record.VisitorName = "Orin";
    record.VisitorExpiresUnix = Time::Utc() + 900;
    Open(record);
    EXPECT_FALSE(visitors.HasActiveVisitor());
    EXPECT_EQ(visitors.ArrivalCountdown(), "00h 10m");
    Clock.SkipUtc(3600);
    Play(1.1);
    EXPECT_FALSE(visitors.HasActiveVisitor());
    Grow();
    Play(1.1);
    EXPECT_TRUE(visitors.HasActiveVisitor());
}

TEST_F(VisitorTest, ASurvivorWalksIntoSight)
{
    Grow();
    Open();
    const VisitorAgent& mira = *visitors.ActiveAgent();
    const GridPosition gate = WorldGrid::WorldToGrid(mira.Object().Position());
    EXPECT_EQ(WorldGrid::GridDistanceFromCenter(gate), 4);
    Play(0.5);
    EXPECT_FALSE(mira.HasArrived());
    EXPECT_NE(mira.Object().Position(), Game.World->GetStandingPosition(gate));
    Play(12);
    EXPECT_TRUE(mira.HasArrived());
    const WorldTile& place = *Game.World->GetTile(WorldGrid::WorldToGrid(mira.Object().Position()));
    EXPECT_LE(WorldGrid::GridDistanceFromCenter(place.Grid()), 1);
    EXPECT_TRUE(place.IsWalkable());
    EXPECT_EQ(mira.Object().Child("VISITOR Label")->Get<WorldText>()->Text, visitors.VisitorName() + "\nVISITOR");
    EXPECT_FALSE(mira.Object().Find("Pulled Supply Cart"));
}

TEST_F(VisitorTest, ASurvivorWaitsWhereNoRoofHidesItAndMakesWayForBuilders)
{
    Grow();
    const WorldGrid& world = *Game.World;
    const GridPosition middle = ColonyCenterOf(world);
    world.GetTile({middle.X - 1, middle.Z - 1})->SetOccupied(true);
    Open();
    Play(12);
    const SceneObject& survivor = visitors.ActiveAgent()->Object();
    const GridPosition place = WorldGrid::WorldToGrid(survivor.Position());
    EXPECT_NE(place, middle);

    world.GetTile(place)->SetOccupied(true);
    Play(3);
    const GridPosition next = WorldGrid::WorldToGrid(survivor.Position());
    EXPECT_TRUE(world.GetTile(next)->IsWalkable());
    EXPECT_LE(std::max(std::abs(next.X - place.X), std::abs(next.Z - place.Z)), 2);
}

TEST_F(VisitorTest, ATradersWheelsTurnAsFarAsItWalks)
{
    SceneObject& object = SceneObject::Create("Trader");
    object.SetPosition(Game.World->GetStandingPosition({30, 30}));
    VisitorAgent& trader = object.Add<VisitorAgent>();
    trader.Configure(Game, "Kestrel Exchange", 5, Game.World->GetStandingPosition({32, 30}), VisitorAgent::TraderRole);
    EXPECT_EQ(object.Name(), "TRADER_Kestrel Exchange");
    const SceneObject& wheel = *object.Find("Left Cart Wheel 1");

    const Quaternion still = wheel.LocalRotation();
    const Vector3 start = object.Position();
    Play(0.2);
    const float way = GroundDistance(start, object.Position());
    EXPECT_GT(way, 0.1f);
    EXPECT_NEAR(AngleBetween(still, wheel.LocalRotation()), glm::degrees(way / 0.22f), 1);
    Play(5);
    EXPECT_TRUE(trader.HasArrived());
    const Quaternion arrived = wheel.LocalRotation();
    Play(1);
    EXPECT_EQ(wheel.LocalRotation(), arrived);
}

TEST_F(VisitorTest, ATradersCartKeepsOffTheCornersOfHouses)
{
    const PlacedBuilding& house = AddBuilding(BuildingKind::Shelter, Game.World->GetStandingPosition({30, 30}));
    SceneObject& object = SceneObject::Create("Trader");
    object.SetPosition(Game.World->GetStandingPosition({30, 26}));
    VisitorAgent& trader = object.Add<VisitorAgent>();
    trader.Configure(Game, "Kestrel Exchange", 5, Game.World->GetStandingPosition({30, 34}), VisitorAgent::TraderRole);
    float nearest = 100;
    for (int i = 0; i < 300 && !trader.HasArrived(); ++i)
    {
        Play(0.05);
        const Vector3 apart = glm::abs(object.Position() - house.Object().Position());
        nearest = std::min(nearest, std::max(apart.x, apart.z));
    }
    EXPECT_TRUE(trader.HasArrived());
    EXPECT_GT(nearest, 1.9f);
}

// It is too wide to pass beside a trunk, also where it must go through a gap between houses.
TEST_F(VisitorTest, ATradersCartKeepsToTheMiddleBetweenTrees)
{
    WorldGrid& world = *Game.World;
    for (int x = 0; x < world.Size(); ++x)
        for (const int z : {28, 31})
            if (WorldTile& tile = *world.GetTile({x, z}); tile.IsBuildable())
                world.CreateResourceNode(WorldGrid::ToTileId(tile.Grid()), ResourceKind::Wood, 3, tile, true);
    for (const bool hasHouses : {false, true})
    {
        SCOPED_TRACE(hasHouses);
        for (int x = 0; x < world.Size(); ++x) world.GetTile({x, 30})->SetOccupied(hasHouses && x != 30);
        SceneObject& object = SceneObject::Create("Trader");
        object.SetPosition(world.GetStandingPosition({30, 25}));
        VisitorAgent& trader = object.Add<VisitorAgent>();
        trader.Configure(Game, "Kestrel Exchange", 5, world.GetStandingPosition({30, 35}), VisitorAgent::TraderRole);
        for (int i = 0; i < 300 && !trader.HasArrived(); ++i)
        {
            Play(0.05);
            const Vector3 place = object.Position();
            const Vector3 middle = world.GetStandingPosition(WorldGrid::WorldToGrid(place));
            ASSERT_LT(std::min(std::abs(place.x - middle.x), std::abs(place.z - middle.z)), 0.01f);
        }
        EXPECT_TRUE(trader.HasArrived());
        object.Destroy();
    }
}

TEST_F(VisitorTest, ATradersCartStandsBesideWhatIsBuiltBehindIt)
{
    SceneObject& object = SceneObject::Create("Trader");
    object.SetPosition(Game.World->GetStandingPosition({33, 30}));
    object.Add<VisitorAgent>().Configure(Game, "Kestrel Exchange", 5, object.Position(), VisitorAgent::TraderRole);
    const SceneObject& cart = *object.Find("Cart Chassis");
    Play(2);
    const Vector3 before = cart.Position();
    const PlacedBuilding& well = AddBuilding(BuildingKind::Well, {before.x, 0, before.z});
    Play(3);
    const Vector2 reach = PlacedBuilding::GetFootprint(BuildingKind::Well) / 2.0f;
    const Vector3 apart = glm::abs(cart.Position() - well.Object().Position());
    EXPECT_TRUE(apart.x > reach.x || apart.z > reach.y) << apart.x << ' ' << apart.z;
}

TEST_F(VisitorTest, NobodyWaitsInAGateway)
{
    const GridPosition gateway{33, 30};
    const Vector3 place = Game.World->GetStandingPosition(gateway);
    AddBuilding(BuildingKind::WoodenGate, place);
    for (const char* role : {VisitorAgent::TraderRole, VisitorAgent::VisitorRole})
    {
        SceneObject& object = SceneObject::Create("Visitor");
        object.SetPosition(place);
        object.Add<VisitorAgent>().Configure(Game, "Kestrel", 5, place, role);
        Play(5);
        EXPECT_NE(WorldGrid::WorldToGrid(object.Position()), gateway) << role;
    }
}

// Everywhere else there is only room for its trader.
TEST_F(VisitorTest, ATraderCampsWhereItsCartHasRoom)
{
    const GridPosition alley{33, 33};
    for (int x = 20; x <= 40; ++x)
        for (int z = 20; z <= 40; ++z)
        {
            const bool isAlley = z == alley.Z && (x == alley.X || x == alley.X + 1);
            if (!isAlley && (x % 2 == 0 || z % 2 == 0)) Game.World->GetTile({x, z})->SetOccupied(true);
        }
    const GridPosition camp = VisitorAgent::FindPlace(Game, true, {30, 30}, 1, 5, 0);
    EXPECT_TRUE(camp.Z == alley.Z && (camp.X == alley.X || camp.X == alley.X + 1)) << camp.X << ' ' << camp.Z;
}

// Houses in the middle leave both the same few places from which one sees them.
TEST_F(VisitorTest, TraderAndSurvivorKeepATileBetweenThem)
{
    constexpr const char* Houses[] = {"SSSSSS", "SSSSSS", "SSSSSS", "SSSSSS", "SSSSSS", "SSSSSS"};
    Grow();
    RaiseTown(Game, ColonyCenterOf(*Game.World), Houses);
    TradeCaravanSystem& caravan = Add<TradeCaravanSystem>(Game.Trade);
    CompleteBoot();
    const auto tilesBetween = [](const SceneObject& one, const SceneObject& other) {
        const GridPosition a = WorldGrid::WorldToGrid(one.Position()), b = WorldGrid::WorldToGrid(other.Position());
        return std::max(std::abs(a.X - b.X), std::abs(a.Z - b.Z)) - 1;
    };
    for (int visit = 0; visit < 8; ++visit)
    {
        VantrethSaveData record;
        record.VisitorSequence = record.CaravanCycle = visit;
        record.CaravanNextRefreshUnix = Clock.UtcSeconds() + 300;
        // Either may come first.
        if (visit % 2 == 0) visitors.Configure(Game, record);
        caravan.Configure(Game, record);
        if (visit % 2 != 0) visitors.Configure(Game, record);
        const SceneObject& survivor = visitors.ActiveAgent()->Object();
        SceneObject& trader = caravan.Trader()->Object();
        Play(20);
        EXPECT_GT(tilesBetween(survivor, trader), 0) << visit;
        EXPECT_GT(tilesBetween(survivor, *trader.Find("Cart Chassis")), 0) << visit;

        // One of them makes way, not both in turn.
        const Vector3 place = survivor.Position();
        trader.SetPosition(place);
        Play(10);
        EXPECT_GT(tilesBetween(survivor, trader), 0) << visit;
        EXPECT_NE(survivor.Position() == place, trader.Position() == place) << visit;
    }
}

TEST_F(VisitorTest, ATradersCartKeepsOffTrunksBesideIt)
{
    constexpr GridPosition beside{33, 34};
    const ResourceNode& tree = Game.World->CreateResourceNode(WorldGrid::ToTileId(beside), ResourceKind::Wood, 5,
                                                              *Game.World->GetTile(beside), true);
    SceneObject& object = SceneObject::Create("Trader");
    object.SetPosition(Game.World->GetStandingPosition({32, 33}));
    object.Add<VisitorAgent>().Configure(Game, "Kestrel Exchange", 5, object.Position(), VisitorAgent::TraderRole);
    Play(3);
    EXPECT_GT(GroundDistance(object.Find("Cart Chassis")->Position(), tree.DrawnPosition()), 0.75f);
}

TEST(RingWalkTest, ItGoesOnceAroundFromAnyPlace)
{
    constexpr GridPosition middle{10, 20};
    EXPECT_EQ(RingTile(middle, 2, 0), (GridPosition{8, 18}));
    EXPECT_EQ(RingTile(middle, 2, 5), (GridPosition{12, 19}));
    EXPECT_EQ(RingTile(middle, 2, 8), (GridPosition{12, 22}));
    EXPECT_EQ(RingTile(middle, 2, 15), (GridPosition{8, 19}));
    std::set<std::pair<int, int>> seen;
    EXPECT_FALSE(FindOnRing(middle, 3, 17, [&](GridPosition tile) {
        EXPECT_EQ(std::max(std::abs(tile.X - 10), std::abs(tile.Z - 20)), 3);
        seen.emplace(tile.X, tile.Z);
        return false;
    }));
    EXPECT_EQ(seen.size(), 24u);
}

struct VisitorAcrossRestarts : testing::Test, BootedColony
{};

TEST_F(VisitorAcrossRestarts, ASurvivorGoesOnWaiting)
{
    VantrethSaveData colony = Colony(20);
    colony.TutorialStage = BeginnerTutorialSystem::CompleteStage;
    colony.UnlockRadius = 9;
    colony.NextVisitorUnix = Clock.UtcSeconds() + 60;
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();
    EXPECT_EQ(Loses({"VisitorSequence", "HasActiveVisitor", "VisitorName", "VisitorAppearanceSeed", "VisitorTrust",
                     "VisitorArrivedUnix", "VisitorExpiresUnix", "NextVisitorUnix"},
                    [this](VantrethGame& game) {
                        Clock.SkipUtc(60);
                        Play(1.1);
                        std::string message;
                        EXPECT_TRUE(game.Visitors->TryTalk(message)) << message;
                    }),
              "");
}
}
