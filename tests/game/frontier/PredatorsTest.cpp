#include "game/economy/ResearchSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/story/Lesson.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/Lessons.h"
#include "tests/support/StillAnimals.h"

using namespace Vantreth;

namespace
{
struct Predators : PeopleAtWork
{
    Predators()
    {
        // They stand where they are and let everything happen to them.
        Ada.SetUpdating(false);
        Rowan.SetUpdating(false);
        Place(Rowan, {45, 45});
        Game.Hud->Said.Subscribe(Game, [this](const std::string& text) { Toast = text; });
    }
    WildlifeAgent& Release(WildlifeKind kind, const Vector3& position)
    {
        WildlifeAgent& animal = PutAnimal(Game, kind, position);
        animal.SetUpdating(true);
        return animal;
    }
    WildlifeAgent& Release(WildlifeKind kind, GridPosition tile)
    {
        return Release(kind, World.GetStandingPosition(tile));
    }
    float Distance(const WildlifeAgent& animal) const
    {
        return glm::distance(animal.Object().Position(), Ada.Object().Position());
    }
    // A closed ring of this size around the middle of the map.
    void Fence(int radius, BuildingKind corner = BuildingKind::WoodenWall)
    {
        for (int x = -radius; x <= radius; ++x)
            for (int z = -radius; z <= radius; ++z)
                if (std::max(std::abs(x), std::abs(z)) == radius)
                    Raise(x == radius && z == 0 ? corner : BuildingKind::WoodenWall, {30 + x, 30 + z});
    }
    PlacedBuilding& Raise(BuildingKind kind, GridPosition tile)
    {
        BuildingSaveData record;
        record.Kind = kind;
        record.X = tile.X;
        record.Z = tile.Z;
        return *Game.Buildings->Restore(record, VantrethSaveData().Version);
    }
    std::size_t Buildings() const { return Game.Buildings->Buildings().size(); }
    std::string Toast;
};
}

TEST_F(Predators, ATigerNoticesComesWindsUpAndStrikes)
{
    WildlifeAgent& far = Release(WildlifeKind::Boar, {36, 30});
    Play(0.5);
    EXPECT_GT(Distance(far), 4.4f);
    EXPECT_EQ(Ada.Health(), 100);
    far.Object().Destroy();

    Step = 0.01;
    WildlifeAgent& tiger = Release(WildlifeKind::Tiger, {36, 30});
    ASSERT_TRUE(Until([&] { return Distance(tiger) <= 1.2f; }, 5));
    Play(0.55);
    EXPECT_EQ(Ada.Health(), 100);
    Play(0.06);
    const float loss = 100 - Ada.Health();
    EXPECT_GT(loss, 5);
    Play(1.35 + 0.55);
    EXPECT_NEAR(Ada.Health(), 100 - loss, 0.01f);
    Play(0.08);
    EXPECT_NEAR(Ada.Health(), 100 - 2 * loss, 0.01f);

    // Nobody strikes somebody who is not there.
    Ada.SetCaptured("AshVeil", 1);
    Play(4);
    EXPECT_NEAR(Ada.Health(), 100 - 2 * loss, 0.01f);
}

TEST_F(Predators, WhoeverIsDownGetsTimeToGetUp)
{
    Ada.Record.Health = 5;
    // Also from the rest of the pack.
    for (const GridPosition tile : {GridPosition{31, 30}, {29, 30}, {30, 33}}) Release(WildlifeKind::Tiger, tile);
    ASSERT_TRUE(Until([&] { return Ada.Health() == 25; }, 10));
    EXPECT_FALSE(Until([&] { return Ada.Health() < 25; }, 50));
}

TEST_F(Predators, WhoeverStillLearnsIsLeftInPeace)
{
    Teach(Game, Lesson::Wood);
    WildlifeAgent& tiger = Release(WildlifeKind::Tiger, {31, 30});
    Play(8);
    EXPECT_EQ(Ada.Health(), 100);
    const GridPosition tile = WorldGrid::WorldToGrid(tiger.Object().Position());
    const GridPosition center = World.BaseCenter();
    EXPECT_GT(std::max(std::abs(tile.X - center.X), std::abs(tile.Z - center.Z)), 4);
}

// On a slow device at double speed a step is longer than the ground that counts as reached.
TEST_F(Predators, ATigerArrivesHoweverLongItsStepsAre)
{
    Step = 0.1;
    Time::SetScale(2);
    Release(WildlifeKind::Tiger, {35, 33});
    EXPECT_TRUE(Until([&] { return Ada.Health() < 100; }, 6));
    Time::SetScale(1);
}

// However many others stand nearer. The way to it leads around houses, too.
TEST_F(Predators, ShutOutTheyBreakTheWallThatBarsTheirWayAndComeThrough)
{
    Fence(2);
    for (int z = 28; z <= 32; ++z) World.GetTile({33, z})->SetOccupied(true);
    for (const GridPosition alone : {GridPosition{35, 29}, {35, 31}, {34, 30}, {36, 32}})
        Raise(BuildingKind::WoodenWall, alone);
    const std::size_t walls = Buildings();
    WildlifeAgent& tiger = Release(WildlifeKind::Tiger, {35, 30});
    Step = 0.05;
    ASSERT_TRUE(Until(
        [&] {
            EXPECT_FALSE(World.Map().Has(WorldGrid::WorldToGrid(tiger.Object().Position()), TileMap::Closed));
            return Ada.Health() < 100;
        },
        60));
    EXPECT_EQ(Buildings(), walls - 1);
    EXPECT_LT(Distance(tiger), 1.3f);
}

TEST_F(Predators, WhereHousesAloneShutThemOutTheyGiveUpAndComeAgainLater)
{
    Enclose(Middle);
    WildlifeAgent& tiger = Release(WildlifeKind::Tiger, {34, 30});
    ASSERT_TRUE(Until([&] { return Distance(tiger) < 2.1f; }, 10));
    ASSERT_TRUE(Until([&] { return Distance(tiger) > 3; }, 30)) << "it stands there for good";
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        World.GetTile({Middle.X + offset.X, Middle.Z + offset.Z})->SetOccupied(false);
    tiger.Object().SetPosition(World.GetStandingPosition({33, 30}));
    Play(20);
    EXPECT_EQ(Ada.Health(), 100);
    tiger.Object().SetPosition(World.GetStandingPosition({33, 30}));
    EXPECT_TRUE(Until([&] { return Ada.Health() < 100; }, 60));
}

TEST_F(Predators, WhoeverRoamsStaysOnItsSideOfAGate)
{
    Fence(3, BuildingKind::WoodenGate);
    Place(Ada, {15, 15});
    const Handle<WildlifeAgent> inside[] = {&Release(WildlifeKind::Tiger, {30, 30}),
                                            &Release(WildlifeKind::Boar, {31, 31})};
    const std::size_t pieces = Buildings();
    Step = 0.1;
    Play(200);
    for (const WildlifeAgent* animal : inside)
    {
        const GridPosition tile = WorldGrid::WorldToGrid(animal->Object().Position());
        EXPECT_LT(std::max(std::abs(tile.X - 30), std::abs(tile.Z - 30)), 3) << animal->DisplayName;
    }
    EXPECT_EQ(Buildings(), pieces);
}

TEST_F(Predators, AGateOnTheWayIsBrokenToo)
{
    Fence(2, BuildingKind::WoodenGate);
    const std::size_t walls = Buildings();
    Release(WildlifeKind::Tiger, {35, 30});
    Step = 0.05;
    ASSERT_TRUE(Until([&] { return Ada.Health() < 100; }, 60));
    EXPECT_EQ(Buildings(), walls - 1);
    EXPECT_EQ(Game.Buildings->CountBuildings(BuildingKind::WoodenGate), 0);
}

TEST_F(Predators, WhoeverComesBesideItIsStruckBeforeTheWall)
{
    Fence(2, BuildingKind::WoodenGate);
    Release(WildlifeKind::Boar, {34, 30});
    Step = 0.05;
    ASSERT_TRUE(Until([&] { return Game.Buildings->DamagedDefenseCount() > 0; }, 30));
    Place(Ada, {33, 30});
    EXPECT_TRUE(Until([&] { return Ada.Health() < 100; }, 5));
    EXPECT_EQ(Game.Buildings->CountBuildings(BuildingKind::WoodenGate), 1);
}

TEST_F(Predators, ATrapInTheGapLetsEverybodyThroughAndStrikesThem)
{
    Fence(3, BuildingKind::SpikeTrap);
    EXPECT_TRUE(World.HasWay(Ada.Object().Position(), {36, 30}));
    const std::size_t walls = Buildings();
    // It strikes once a second. One alone may run across in between.
    const WildlifeAgent& first = Release(WildlifeKind::Tiger, {35, 30});
    const WildlifeAgent& second = Release(WildlifeKind::Tiger, {36, 30});
    Step = 0.05;
    ASSERT_TRUE(Until([&] { return Distance(first) < 1.2f && Distance(second) < 1.2f; }, 10));
    EXPECT_EQ(Buildings(), walls);
    EXPECT_LT(first.Health() + second.Health(), 2 * first.MaxHealth());
}

TEST_F(Predators, WhoeverBreaksInIsDrivenOffByTowersAndResidents)
{
    Fence(3);
    Raise(BuildingKind::GuardTower, {31, 29});
    const std::size_t all = Buildings();
    for (const int z : {28, 30, 32}) Release(WildlifeKind::Tiger, GridPosition{36, z});
    Place(Rowan, {29, 31});
    Step = 0.05;
    ASSERT_TRUE(Until([&] { return Buildings() < all; }, 60));
    const int inside = Game.Threats->HostileCount();
    EXPECT_GT(inside, 0);
    Ada.SetUpdating(true);
    Rowan.SetUpdating(true);
    ASSERT_TRUE(Game.Threats->RallyResidents(Message)) << Message;
    EXPECT_TRUE(Until([&] { return !Game.Threats->HasActiveThreat(); }, 60));
    // Other news may come first.
    EXPECT_TRUE(Until([&] { return Toast.starts_with("The frontier is secure again."); }, 10)) << Toast;
}

TEST_F(Predators, WhoeverIsCalledGoesFromOneToTheNextUnlessItGetsAnotherOrder)
{
    const auto put = [&](WildlifeKind kind, GridPosition tile) -> Handle<WildlifeAgent> {
        return &PutAnimal(Game, kind, World.GetStandingPosition(tile));
    };
    const Handle<WildlifeAgent> boar = put(WildlifeKind::Boar, {32, 30}), first = put(WildlifeKind::Tiger, {36, 30});
    const Handle<WildlifeAgent> walledIn = put(WildlifeKind::Tiger, {30, 34});
    Enclose({30, 34});
    Ada.SetUpdating(true);
    Ada.SetWorkFocus(SettlerWorkFocus::Water);
    Place(Rowan, {45, 45});
    Step = 0.05;
    ASSERT_TRUE(Game.Threats->RallyResidents(Message)) << Message;
    EXPECT_TRUE(Until([&] { return !boar; }, 30));
    EXPECT_TRUE(Until([&] { return !first; }, 30)) << Ada.CurrentActivity();
    // Nobody gets at the last one. Meanwhile there is game to dress.
    EXPECT_TRUE(Until([&] { return Ada.IsFieldDressing(); }, 5)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Water) << "one alarm would end all duties of a town";
    World.GetTile({30, 33})->SetOccupied(false);
    EXPECT_TRUE(Until([&] { return Ada.HasCombatTarget(); }, 40)) << Ada.CurrentActivity();
    ASSERT_TRUE(Ada.TryMoveByPlayer(World.GetTile({26, 26}), Message)) << Message;
    Play(8);
    EXPECT_FALSE(Ada.HasCombatTarget());
    EXPECT_TRUE(walledIn);
}

TEST_F(Predators, ACallThatNobodyFollowsTellsWhy)
{
    Fence(3);
    Place(Rowan, {29, 31});
    PutAnimal(Game, WildlifeKind::Tiger, World.GetStandingPosition({45, 30}));
    EXPECT_FALSE(Game.Threats->RallyResidents(Message));
    EXPECT_EQ(Message, "No way to the predators: open a gate or path.");
    for (SettlerAgent* resident : {&Ada, &Rowan}) resident->Record.Health = 10;
    EXPECT_FALSE(Game.Threats->RallyResidents(Message));
    EXPECT_EQ(Message, "No healthy residents are available to rally.");
}

// Only a wall that bars the way is worth a blow.
TEST_F(Predators, SomebodyInAHouseCostsNoWalls)
{
    Raise(BuildingKind::WoodenWall, {33, 27});
    World.GetTile({30, 30})->SetOccupied(true);
    PlacedBuilding& wall = *Game.Buildings->PlacedBuildings().back();
    Release(WildlifeKind::Tiger, {35, 30});
    EXPECT_TRUE(Until([&] { return Ada.Health() < 100; }, 20));
    Play(5);
    EXPECT_EQ(wall.Condition(), 100);
}

TEST_F(Predators, PreyRunsFromWhoeverHurtsItLegAfterLeg)
{
    WildlifeAgent& deer = Release(WildlifeKind::Deer, {32, 30});
    deer.TakeDamage(10, nullptr);
    deer.TakeDamage(10, &Ada);
    Play(5);
    EXPECT_GT(Distance(deer), 7);
    EXPECT_EQ(deer.Health(), 42);
}

// ---- Waves

// Whether the walls stand inside the secured land or around all of it.
TEST_F(Predators, WhoeverCrossesTheBorderAppearsOutsideClosedWalls)
{
    for (const int ring : {6, 8})
    {
        Fence(ring, BuildingKind::WoodenGate);
        const std::size_t before = StillWildlife(Game).Animals().size();
        EXPECT_EQ(Game.Wildlife->SpawnPredatorWave(30), 30);
        for (std::size_t i = before; i < Game.Wildlife->Animals().size(); ++i)
            EXPECT_GT(WorldGrid::GridDistanceFromCenter(
                          WorldGrid::WorldToGrid(Game.Wildlife->Animals()[i]->Object().Position())),
                      ring);
    }
}

TEST_F(Predators, TigersComeInWavesOnceTheLandIsLargeEnough)
{
    FrontierThreatSystem& threats = *Game.Threats;
    StillWildlife(Game);
    EXPECT_EQ(threats.RiskName(), "SHELTERED");
    EXPECT_EQ(threats.Countdown(), "none before you secure land");
    while (World.UnlockRadius() < 13)
    {
        Game.Inventory->Add(ResourceKind::Wood, 10000, true);
        Game.Inventory->Add(ResourceKind::Stone, 10000, true);
        Game.TryExpandTerritory();
    }
    // The tigers of the new border come first.
    EXPECT_EQ(threats.RiskName(), "PREDATORS INSIDE");
    EXPECT_EQ(threats.Countdown(), "2 predators remain");
    EXPECT_EQ(threats.Pressure(), 48);
    const auto freeze = [&] {
        for (WildlifeAgent* animal : Game.Wildlife->Animals()) animal->SetUpdating(false);
    };
    freeze();
    Play(200);
    EXPECT_EQ(threats.IncursionsStarted(), 0);

    const int insight = Game.Research->Insight();
    const auto slay = [&] {
        for (WildlifeAgent* animal : std::vector<Handle<WildlifeAgent>>(Game.Wildlife->Animals()))
            if (animal && animal->Kind == WildlifeKind::Tiger) return animal->TakeDamage(1000, nullptr);
    };
    slay();
    EXPECT_EQ(threats.Pressure(), 18);
    slay();
    EXPECT_GE(Game.Research->Insight(), insight + 6);
    EXPECT_EQ(threats.RiskName(), "EXPOSED");
    EXPECT_EQ(threats.Countdown(), "10m 00s");
    // Other news may be read first.
    EXPECT_TRUE(Until([&] { return Toast.starts_with("The frontier is secure again."); }, 5)) << Toast;

    Step = 0.1;
    Play(541);
    EXPECT_EQ(threats.RiskName(), "FRESH TRACKS");
    Clock.SkipUtc(3600);
    Play(80);
    EXPECT_EQ(threats.IncursionsStarted(), 0) << "nobody is attacked at the moment of coming back";
    Time::SetScale(0);
    Play(100);
    Time::SetScale(1);
    Play(1.1);
    EXPECT_EQ(threats.IncursionsStarted(), 0) << "nor at the end of a pause";
    Play(10);
    EXPECT_EQ(threats.IncursionsStarted(), 1);
    EXPECT_EQ(Toast, "Frontier attack! 2 tigers crossed the boundary.");
    EXPECT_EQ(threats.Pressure(), 100);
    freeze();
    EXPECT_TRUE(threats.RallyResidents(Message)) << Message;
    EXPECT_EQ(Message, "2 residents rallied to defend the colony.");
}

TEST_F(Predators, WhoeverOpensTheColonyRightBeforeAnAttackHasTimeToLookRound)
{
    VantrethSaveData colony;
    colony.Seed = 12345;
    colony.TutorialStage = 8;
    colony.UnlockRadius = 13;
    colony.FrontierNextIncursionUnix = Clock.UtcSeconds() + 298;
    End();
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();
    Clock.SkipUtc(300);
    const FrontierThreatSystem& threats = *Open().Threats;
    Step = 0.1;
    Play(80);
    EXPECT_EQ(threats.IncursionsStarted(), 0);
    Play(12);
    EXPECT_EQ(threats.IncursionsStarted(), 1);
}
