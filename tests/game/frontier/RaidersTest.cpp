#include "game/camera/VantrethCameraController.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ExpeditionSystem.h"
#include "tests/game/residents/PeopleAtWork.h"

using namespace Vantreth;

namespace
{
using Faction = RaiderFactionKind;

struct Raiders : PeopleAtWork
{
    Raiders() : System(*Game.Raiders)
    {
        // They stand where they are and let everything happen to them.
        Ada.SetUpdating(false);
        Rowan.SetUpdating(false);
        Place(Rowan, {45, 45});
        Game.Hud->Said.Subscribe(Game, [this](const std::string& text) { Toast = text; });
    }
    RaiderAgent& Send(Faction faction, GridPosition tile, float health = 0)
    {
        const Vector3 place = World.GetStandingPosition(tile);
        RaiderSaveData raider;
        raider.Faction = faction;
        raider.AppearanceSeed = 7;
        raider.X = place.x;
        raider.Y = place.y;
        raider.Z = place.z;
        raider.Health = health;
        return System.Spawn(raider);
    }
    PlacedBuilding& Raise(BuildingKind kind, GridPosition tile)
    {
        BuildingSaveData record;
        record.Kind = kind;
        record.X = tile.X;
        record.Z = tile.Z;
        return *Game.Buildings->Restore(record, VantrethSaveData().Version);
    }
    // A colony that is worth a raid.
    void Grow()
    {
        for (int i = 0; i < 7; ++i) Raise(BuildingKind::SpikeTrap, {24 + 2 * i, 24});
    }
    void Stock(int each)
    {
        for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food})
        {
            Game.Inventory->SpendUpTo(kind, 1000000);
            Game.Inventory->Add(kind, each, true);
        }
    }
    // Is away for most of the time until the next raid, and there when it comes.
    void AwaitRaid()
    {
        Step = 0.1;
        Play(1.1);
        Clock.SkipUtc(std::max<std::int64_t>(0, System.NextEventUnix() - Time::Utc() - 200));
        const int before = System.EventsStarted();
        ASSERT_TRUE(Until([&] { return System.EventsStarted() > before; }, 202));
    }
    float Distance(const RaiderAgent& raider) const
    {
        return glm::distance(raider.Object().Position(), Ada.Object().Position());
    }
    RaiderIncursionSystem& System;
    std::string Toast;
};
}

// ---- One raider

TEST_F(Raiders, HairDoesNotStickThroughAHood)
{
    for (const Faction faction : {Faction::AshVeil, Faction::IronDominion})
    {
        const SceneObject& raider = Send(faction, {30, 33}).Object();
        for (const char* hair : {"Hair", "HairCap"})
            EXPECT_EQ(raider.Find(hair)->IsActive(), faction != Faction::AshVeil) << hair;
    }
}

TEST_F(Raiders, AFighterComesWindsUpAndStrikes)
{
    Step = 0.01;
    RaiderAgent& wolf = Send(Faction::EmberWolves, {35, 30});
    EXPECT_EQ(wolf.MaxHealth(), 102);
    ASSERT_TRUE(Until([&] { return Distance(wolf) <= 1.15f; }, 6));
    Play(0.55);
    EXPECT_EQ(Ada.Health(), 100);
    Play(0.06);
    EXPECT_NEAR(Ada.Health(), 90.5f, 0.01f);
    Play(1.2 + 0.55);
    EXPECT_NEAR(Ada.Health(), 90.5f, 0.01f);
    Play(0.08);
    EXPECT_NEAR(Ada.Health(), 81, 0.01f);
}

TEST_F(Raiders, AThiefEmptiesTheStoresAndLeavesUnlessSomebodyStopsIt)
{
    Stock(5);
    Place(Ada, {World.BaseCenter().X + 3, World.BaseCenter().Z});
    RaiderAgent& thief = Send(Faction::DustJackals, {World.BaseCenter().X + 5, World.BaseCenter().Z});
    // It passes whoever stands in its way, but for whoever strikes it.
    ASSERT_TRUE(Until([&] { return thief.IsRetreating; }, 10));
    EXPECT_EQ(Ada.Health(), 100);
    EXPECT_EQ(System.SuppliesStolen(), 5 + 4 + 4);
    EXPECT_EQ(Toast, "Dust Jackals escaped with 13 supplies.");
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Food), 1);
    ASSERT_TRUE(Until([&] { return System.ActiveCount() == 0; }, 20));
    EXPECT_EQ(System.EventsLost(), 1);
    EXPECT_EQ(System.LastOutcome(), "Dust Jackals escaped with 13 supplies.");

    RaiderAgent& angry = Send(Faction::DustJackals, {World.BaseCenter().X + 5, World.BaseCenter().Z});
    angry.TakeDamage(10, &Ada);
    EXPECT_TRUE(Until([&] { return Ada.Health() < 100; }, 10));
    EXPECT_EQ(System.SuppliesStolen(), 13);
}

TEST_F(Raiders, WhoeverRunsAwayWithTheLootGoesAroundHousesButNotAroundWalls)
{
    const GridPosition center = World.BaseCenter();
    const int border = center.X + World.UnlockRadius();
    const auto wayOut = [&] {
        RaiderAgent& thief = Send(Faction::DustJackals, {center.X + 2, center.Z});
        thief.BeginRetreat();
        std::vector<GridPosition> way;
        const auto isGone = [&] {
            if (System.ActiveCount() == 0) return true;
            way.push_back(WorldGrid::WorldToGrid(thief.Object().Position()));
            return false;
        };
        EXPECT_TRUE(Until(isGone, 20));
        return way;
    };

    // A tower stands where it would leave, and houses before it.
    for (int z = center.Z - 3; z <= center.Z + 3; ++z)
        for (const int x : {border - 2, border}) World.GetTile({x, z})->SetOccupied(true);
    const std::vector<GridPosition> around = wayOut();
    EXPECT_TRUE(std::ranges::all_of(around, [&](GridPosition tile) { return World.GetTile(tile)->IsWalkable(); }));
    EXPECT_GE(around.back().X, border - 1);

    // Shut in by walls alone.
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        World.GetTile({center.X + 2 + offset.X, center.Z + offset.Z})->SetOccupied(true, true);
    EXPECT_GE(wayOut().back().X, border - 1);
}

TEST_F(Raiders, WhoeverRunsAwayTakesTheHoleInTheWallAndAGateOnlyWithoutOne)
{
    const GridPosition center = World.BaseCenter(), gate{center.X + 3, center.Z}, hole{center.X - 3, center.Z};
    const auto comesThrough = [&](GridPosition place) {
        RaiderAgent& thief = Send(Faction::DustJackals, {center.X + 1, center.Z});
        thief.BeginRetreat();
        bool wasThere = false;
        const auto isGone = [&] {
            if (System.ActiveCount() == 0) return true;
            wasThere |= WorldGrid::WorldToGrid(thief.Object().Position()) == place;
            return false;
        };
        EXPECT_TRUE(Until(isGone, 30));
        return wasThere;
    };

    for (int x = -3; x <= 3; ++x)
        for (int z = -3; z <= 3; ++z)
        {
            const GridPosition tile{center.X + x, center.Z + z};
            if (std::max(std::abs(x), std::abs(z)) < 3 || tile == hole) continue;
            Raise(tile == gate ? BuildingKind::WoodenGate : BuildingKind::WoodenWall, tile);
        }
    EXPECT_FALSE(comesThrough(gate));
    Raise(BuildingKind::WoodenWall, hole);
    EXPECT_TRUE(comesThrough(gate));
}

TEST_F(Raiders, ARaidThatNobodyCanStopEndsAtTheStores)
{
    Stock(20);
    Ada.Record.Health = 5;
    Rowan.Record.Health = 5;
    for (const int x : {28, 32}) Send(Faction::EmberWolves, {x, 30});
    ASSERT_TRUE(Until([&] { return Ada.Health() == 22; }, 10));
    ASSERT_TRUE(Until([&] { return System.ActiveCount() == 0; }, 60));
    EXPECT_EQ(Ada.Health(), 22);
    EXPECT_EQ(Rowan.Health(), 5);
    EXPECT_EQ(System.LastOutcome(), "Ember Wolves escaped with 21 supplies.");
}

TEST_F(Raiders, WhereNobodyCanBeReachedForHousesTheyGoForTheStores)
{
    Stock(20);
    Enclose({30, 30});
    Enclose({45, 45});
    const RaiderAgent& wolf = Send(Faction::EmberWolves, {35, 30});
    ASSERT_TRUE(Until([&] { return wolf.IsRetreating; }, 60));
    EXPECT_EQ(Ada.Health(), 100);
    EXPECT_EQ(System.LastOutcome(), "Ember Wolves escaped with 21 supplies.");
}

TEST_F(Raiders, WhoeverHasBroughtOneDownGoesForTheNextAndTheSeverelyIllStayInBed)
{
    ASSERT_TRUE(Rowan.StartIllness(IllnessKind::Fever, 80, false));
    Ada.Record.HasIronSword = true;
    for (const int x : {32, 35}) Send(Faction::DustJackals, {x, 30}, 1).SetUpdating(false);
    Ada.SetUpdating(true);
    ASSERT_TRUE(System.RallyResidents(Message)) << Message;
    EXPECT_EQ(Message, "1 resident rallied against Dust Jackals.");
    EXPECT_TRUE(Until([&] { return System.ActiveCount() == 0; }, 20)) << Ada.CurrentActivity();
}

// A building may close the colony's middle, and walls the way there.
TEST_F(Raiders, NeitherWallsNorABuildingOnTheStoresHoldARaidUpForGood)
{
    const GridPosition center = World.BaseCenter();
    for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) World.GetTile({center.X + x, center.Z + z})->SetOccupied(true);
    for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z)
            if (std::max(std::abs(x), std::abs(z)) == 4) Raise(BuildingKind::WoodenWall, {center.X + x, center.Z + z});
    const std::size_t walls = Game.Buildings->Buildings().size();
    Place(Ada, {45, 40});
    Step = 0.05;
    Stock(0);
    RaiderAgent& thief = Send(Faction::DustJackals, {center.X + 7, center.Z});
    ASSERT_TRUE(Until([&] { return thief.IsRetreating; }, 120));
    EXPECT_EQ(Game.Buildings->Buildings().size(), walls - 1);
    EXPECT_EQ(Toast, "Dust Jackals breached the stores but found little to take.");
    ASSERT_TRUE(Until([&] { return System.ActiveCount() == 0; }, 30));
    EXPECT_EQ(System.LastOutcome(), "Dust Jackals withdrew after breaching the colony.");
}

TEST_F(Raiders, NobodyRunsThroughWallsThatChangeMeanwhile)
{
    PlacedBuilding* struck = nullptr;
    for (int x = 26; x <= 34; ++x)
        for (int z = 26; z <= 34; ++z)
        {
            if (std::max(std::abs(x - 30), std::abs(z - 30)) < 4) continue;
            PlacedBuilding& wall = Raise(BuildingKind::WoodenWall, {x, z});
            if (GridPosition{x, z} == GridPosition{34, 30}) struck = &wall;
        }
    const RaiderAgent& wolf = Send(Faction::EmberWolves, {40, 30});
    const auto isInWall = [&] {
        return World.Map().Has(WorldGrid::WorldToGrid(wolf.Object().Position()), TileMap::Closed);
    };
    Step = 0.05;
    Play(0.5);
    Raise(BuildingKind::WoodenWall, {37, 30});
    ASSERT_TRUE(Until([&] { return isInWall() || struck->Condition() < 100; }, 20));
    EXPECT_FALSE(isInWall()) << "it goes through a wall that was put into its way";

    Game.Buildings->BeginMove(struck);
    const GridPosition behind{20, 30};
    WorldTile* tile = nullptr;
    Vector3 place;
    ASSERT_TRUE(Game.Buildings->TryMoveSelectedFlexible(World.GetTile(behind), World.GetStandingPosition(behind), tile,
                                                        place, Message));
    ASSERT_TRUE(Until([&] { return isInWall() || Ada.Health() < 100; }, 20));
    EXPECT_FALSE(isInWall()) << "it runs after the wall that it has struck";
}

// Names on top of each other could not be read.
TEST_F(Raiders, OfThoseWhoStandTogetherOneBearsTheName)
{
    const auto names = [&] {
        Frames(1);
        return std::ranges::count_if(System.Raiders(), [](const RaiderAgent* raider) {
            return raider->Object().Find("Faction Label")->IsActive();
        });
    };
    RaiderAgent& first = Send(Faction::EmberWolves, {36, 30});
    Send(Faction::EmberWolves, {36, 30});
    Send(Faction::EmberWolves, {36, 33});
    EXPECT_EQ(names(), 2);
    first.TakeDamage(1000, nullptr);
    EXPECT_EQ(names(), 2);
    // From afar a name covers more land.
    Game.CameraController->SetWorldFrame({0, 0, 0}, VantrethCameraController::MaximumZoom, 0);
    names();
    EXPECT_EQ(names(), 1);
}

// ---- Captives

TEST_F(Raiders, TheWoundedAreCarriedOffAndBroughtHome)
{
    Ada.Record.Health = 30;
    Ada.Record.IsCaptured = false;
    RaiderAgent& veil = Send(Faction::AshVeil, {32, 30});
    RaiderAgent& other = Send(Faction::AshVeil, {36, 33});

    // Nobody takes the last one at home.
    Rowan.SetOnExpedition(true);
    Ada.Record.Health = 20;
    EXPECT_FALSE(System.TryCaptureResident(&veil, &Ada));
    Rowan.SetOnExpedition(false);
    Rowan.SetUpdating(false);
    Place(Rowan, {45, 45});
    Ada.Record.Health = 30;
    EXPECT_FALSE(System.TryCaptureResident(&veil, &Ada));

    ASSERT_TRUE(Until([&] { return Ada.IsCaptured(); }, 10));
    EXPECT_TRUE(veil.IsRetreating && other.IsRetreating);
    EXPECT_EQ(System.StatusName(), "ASH VEIL ATTACK");
    EXPECT_FALSE(System.TryRescueCaptive(Message));
    EXPECT_EQ(Message, "Repel the attackers before launching a rescue.");
    ASSERT_TRUE(Until([&] { return System.ActiveCount() == 0; }, 30));
    EXPECT_EQ(System.EventsLost(), 1);
    EXPECT_EQ(System.StatusName(), "RESCUE NEEDED");

    Stock(7);
    EXPECT_FALSE(System.TryRescueCaptive(Message));
    EXPECT_EQ(Message, "A rescue party needs 8 food and 6 wood.");
    Stock(8);
    EXPECT_TRUE(System.TryRescueCaptive(Message)) << Message;
    EXPECT_EQ(Message, Ada.DisplayName() + " was rescued from Ash Veil.");
    EXPECT_FALSE(Ada.IsCaptured());
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Food), 0);
    EXPECT_EQ(System.Rescues(), 1);
}

// ---- The schedule

TEST_F(Raiders, RaidsComeAnnouncedToAnEstablishedColony)
{
    Play(1.1);
    EXPECT_EQ(System.Countdown(), "none before the colony has grown");
    EXPECT_EQ(System.NextEventUnix(), 0);
    Grow();
    ASSERT_TRUE(System.IsEligible());
    Play(1.1);
    EXPECT_EQ(System.Countdown(), "05m 00s");
    Play(222);
    EXPECT_EQ(System.StatusName(), "PERIMETER CALM");
    Play(5);
    EXPECT_EQ(System.StatusName(), "FACTION TRACKS FOUND");

    Clock.SkipUtc(3600);
    Play(100);
    EXPECT_EQ(System.EventsStarted(), 0) << "predators come first";

    // The factions join in one after the other.
    const Faction expected[] = {Faction::DustJackals, Faction::DustJackals,  Faction::DustJackals,
                                Faction::EmberWolves, Faction::EmberWolves,  Faction::AshVeil,
                                Faction::AshVeil,     Faction::IronDominion, Faction::DustJackals};
    int raids = 0;
    for (const Faction faction : expected)
    {
        AwaitRaid();
        ASSERT_EQ(System.EventsStarted(), ++raids);
        EXPECT_EQ(System.CurrentFaction(), faction);
        EXPECT_EQ(System.ActiveCount(), faction == Faction::IronDominion ? 2 : 1);
        const int insight = Game.Research->Insight(), embers = Game.Inventory->Get(ResourceKind::Embers);
        for (RaiderAgent* raider : std::vector<Handle<RaiderAgent>>(System.Raiders()))
        {
            const GridPosition tile = WorldGrid::WorldToGrid(raider->Object().Position()), center = World.BaseCenter();
            EXPECT_GT(std::max(std::abs(tile.X - center.X), std::abs(tile.Z - center.Z)), World.UnlockRadius() - 3);
            raider->TakeDamage(1000, nullptr);
        }
        const int number = static_cast<int>(faction);
        EXPECT_EQ(System.EventsRepelled(), raids);
        EXPECT_EQ(Game.Research->Insight(), insight + 2 * number + 6);
        EXPECT_EQ(Game.Inventory->Get(ResourceKind::Embers), embers + number + 1);
        EXPECT_GE(System.NextEventUnix(), Time::Utc() + 660);
    }
    EXPECT_EQ(Toast, "Dust Jackals repelled. +6 insight.");
}

TEST_F(Raiders, WhoeverFindsNoGroundToStartFromTriesAgainSoon)
{
    Grow();
    for (int tile = 0; tile < World.Size() * World.Size(); ++tile)
        World.GetTile({tile % World.Size(), tile / World.Size()})->SetOccupied(true);
    Step = 0.1;
    Play(1.1);
    Clock.SkipUtc(System.NextEventUnix() - Time::Utc() - 200);
    ASSERT_TRUE(Until([&] { return System.LastOutcome().ends_with(" tracks faded beyond the frontier."); }, 202));
    EXPECT_NEAR(static_cast<double>(System.NextEventUnix() - Time::Utc()), 90, 1);
}

// However often one pauses, and whatever the device does meanwhile, a raid comes after as much play as was told.
TEST_F(Raiders, APauseNeitherBringsARaidNorPutsItOff)
{
    Grow();
    Step = 0.1;
    Play(1.1);
    ASSERT_EQ(System.Countdown(), "05m 00s");
    const auto pause = [this](double seconds, std::int64_t slept) {
        const std::string countdown = System.Countdown();
        Time::SetScale(0);
        Play(seconds / 2);
        Clock.SkipUtc(slept);
        Play(seconds / 2);
        EXPECT_EQ(System.Countdown(), countdown);
        Time::SetScale(1);
    };
    // As long as it is told, and far more often than the clock strikes.
    for (int i = 0; i < 100; ++i)
    {
        Play(0.6);
        pause(0.4, 0);
    }
    for (const std::int64_t slept : {0, 86'400, -86'400})
    {
        Play(60);
        pause(400, slept);
    }
    EXPECT_EQ(System.Countdown(), "01m 00s");
    Time::SetScale(0);
    ASSERT_TRUE(Game.SaveNow());
    RaiderIncursionSystem& system = *Reopen().Raiders;
    Play(57);
    EXPECT_EQ(system.EventsStarted(), 0);
    Play(5);
    EXPECT_EQ(system.EventsStarted(), 1);
}

TEST_F(Raiders, NobodyIsRaidedOnReturningNorKeepsRaidersAwayByLeaving)
{
    Grow();
    Step = 0.1;
    Play(1.1);
    Clock.SkipUtc(299);
    Play(170);
    EXPECT_EQ(System.EventsStarted(), 0) << "in the first minutes after an absence";
    for (int naps = 0; naps < 2; ++naps)
    {
        Clock.SkipUtc(20);
        Play(25);
    }
    EXPECT_EQ(System.EventsStarted(), 1) << "after a nap each";
}

TEST_F(Raiders, WhoeverOpensTheColonyRightBeforeARaidHasTimeToLookRound)
{
    Grow();
    Play(1.1);
    ASSERT_EQ(System.Countdown(), "05m 00s");
    End();
    Clock.SkipUtc(298);
    const RaiderIncursionSystem& raiders = *Open().Raiders;
    Step = 0.1;
    Play(170);
    EXPECT_EQ(raiders.EventsStarted(), 0);
}

TEST_F(Raiders, WhoeverPreparesForARaidMeetsNoLargerOne)
{
    for (int i = 0; i < 9; ++i) Raise(BuildingKind::Shelter, {24 + 2 * i, 24});
    struct Raid
    {
        int Attackers;
        std::int64_t SecondsToNext;
        bool operator==(const Raid&) const = default;
    };
    const auto awaitRaid = [&] {
        AwaitRaid();
        const Raid raid{System.ActiveCount(), System.NextEventUnix() - Time::Utc()};
        for (RaiderAgent* raider : std::vector<Handle<RaiderAgent>>(System.Raiders()))
            raider->TakeDamage(1000, nullptr);
        return raid;
    };
    const Raid before = awaitRaid();
    EXPECT_EQ(before.Attackers, 1);
    for (int x = 20; x <= 44; ++x)
    {
        Raise(BuildingKind::WoodenWall, {x, 20});
        Raise(x % 2 == 0 ? BuildingKind::WoodenGate : BuildingKind::SpikeTrap, {x, 21});
    }
    for (int x = 20; x <= 30; x += 2) Plan(BuildingKind::GuardTower, {x, 28});
    EXPECT_EQ(awaitRaid(), before);
    // Everything else still does.
    for (int x = 20; x <= 44; x += 2) Raise(BuildingKind::Farm, {x, 36});
    EXPECT_GT(awaitRaid().Attackers, before.Attackers);
}

TEST_F(Raiders, ARaidGoesOnAfterTheColonyWasClosed)
{
    Grow();
    RaiderAgent& wolf = Send(Faction::EmberWolves, {40, 30});
    wolf.TakeDamage(101.6f, nullptr);
    Send(static_cast<Faction>(9), {40, 34}).BeginRetreat();
    const std::string id = wolf.Id;
    ASSERT_TRUE(Game.SaveNow());

    RaiderIncursionSystem& system = *Reopen().Raiders;
    ASSERT_EQ(system.ActiveCount(), 2);
    EXPECT_EQ(system.Raiders()[0]->Id, id);
    EXPECT_EQ(system.Raiders()[0]->Health(), 1);
    RaiderAgent& stranger = *system.Raiders()[1];
    EXPECT_TRUE(stranger.IsRetreating);
    EXPECT_EQ(static_cast<int>(stranger.Faction), 9);
    EXPECT_EQ(stranger.DisplayName, "Unknown Faction Raider");
    EXPECT_EQ(stranger.MaxHealth(), 78);
    // Something had been taken before.
    for (RaiderAgent* raider : std::vector<Handle<RaiderAgent>>(system.Raiders())) raider->TakeDamage(1000, nullptr);
    EXPECT_EQ(system.EventsLost(), 1);
    EXPECT_EQ(system.EventsRepelled(), 0);
}

TEST_F(Raiders, WhoeverIsCalledHomeDuringAnAttackJoinsInIfFit)
{
    ASSERT_TRUE(Game.Expeditions);
    Send(Faction::DustJackals, {40, 40});
    for (const float health : {90.0f, 30.0f})
    {
        Ada.Record.Health = 90;
        ASSERT_TRUE(Game.Expeditions->TryStart(0, &Ada, Message)) << Message;
        Clock.SkipUtc(60);
        Ada.Record.Health = health;
        ASSERT_TRUE(Game.Expeditions->TryClaim(Message)) << Message;
        EXPECT_EQ(Ada.HasCombatTarget(), health > 50) << health;
    }
}
