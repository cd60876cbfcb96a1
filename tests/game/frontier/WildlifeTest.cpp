#include "engine/text/Format.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/SettledColony.h"
#include "tests/support/StillAnimals.h"

using namespace Vantreth;

namespace
{
std::string Population(const VantrethGame& game)
{
    const auto count = [&](WildlifeKind kind) { return game.Wildlife->Count(kind); };
    return Fill("{0} chickens, {1} rabbits, {2} deer, {3} boars, {4} tigers", count(WildlifeKind::Chicken),
                count(WildlifeKind::Rabbit), count(WildlifeKind::Deer), count(WildlifeKind::Boar),
                count(WildlifeKind::Tiger));
}

struct Wildlife : PeopleAtWork
{
    Wildlife()
    {
        Game.Hud->Said.Subscribe(Game, [this](const std::string& text) { Toast = text; });
    }
    WildlifeAgent& Put(WildlifeKind kind, GridPosition tile)
    {
        return PutAnimal(Game, kind, World.GetStandingPosition(tile));
    }
    WildlifeCarcass& PutCarcass(WildlifeKind kind, GridPosition tile, int food)
    {
        const Vector3 place = World.GetStandingPosition(tile);
        return StillWildlife(Game).SpawnCarcass({"", kind, 7, place.x, place.y, place.z, food, Time::Utc()});
    }
    std::string Toast;
};

struct OldAndNewColonies : testing::Test, SettledColony
{};
}

// ---- Population

TEST_F(Wildlife, TheLandFillsSlowlyAndNobodyStandsInATree)
{
    Game.Wildlife->SetUpdating(true);
    Play(11.5);
    EXPECT_EQ(Population(Game), "0 chickens, 0 rabbits, 0 deer, 0 boars, 0 tigers");
    Play(1);
    EXPECT_EQ(Population(Game), "2 chickens, 1 rabbits, 1 deer, 0 boars, 0 tigers");
    for (int x = 0; x < World.Size(); ++x)
        for (int z = 0; z < World.Size(); z += 2)
            if (World.GetTile({x, z})->IsBuildable() && !World.GetTile({x, z})->Resource())
                Grow(ResourceKind::Wood, {x, z});
    Step = 0.1;
    Play(45 * 4);
    EXPECT_EQ(Population(Game), "6 chickens, 3 rabbits, 2 deer, 0 boars, 0 tigers");

    StillWildlife(Game);
    for (int i = 0; i < 20; ++i)
        for (const WildlifeKind kind : {WildlifeKind::Rabbit, WildlifeKind::Deer, WildlifeKind::Tiger})
            Game.Wildlife->Spawn(kind, kind == WildlifeKind::Tiger);
    const auto& animals = Game.Wildlife->Animals();
    for (std::size_t i = 11; i < animals.size(); ++i)
    {
        const GridPosition tile = WorldGrid::WorldToGrid(animals[i]->Object().Position());
        EXPECT_FALSE(World.GetTile(tile)->Resource()) << animals[i]->Id;
        EXPECT_TRUE(WildlifeSystem::IsSuitableHabitat(animals[i]->Kind, *World.GetTile(tile))) << animals[i]->Id;
        EXPECT_GE(WorldGrid::GridDistanceFromCenter(tile), 4) << animals[i]->Id;
        EXPECT_LE(WorldGrid::GridDistanceFromCenter(tile), World.UnlockRadius()) << animals[i]->Id;
    }
}

TEST_F(OldAndNewColonies, AnOldColonyIsGivenItsAnimals)
{
    EXPECT_EQ(Population(SettleFrom(40)), "8 chickens, 5 rabbits, 3 deer, 2 boars, 0 tigers");
}

// Whoever appeared there could neither come nor be driven off.
TEST_F(OldAndNewColonies, NobodyAppearsWhereWaterCutsTheLandOff)
{
    Record.Seed = 57;
    Record.UnlockRadius = 26;
    VantrethGame& game = Settle();
    StillWildlife(game).SpawnPredatorWave(200);
    EXPECT_GT(game.Wildlife->Animals().size(), 150u);
    for (const WildlifeAgent* animal : game.Wildlife->Animals())
    {
        const GridPosition tile = WorldGrid::WorldToGrid(animal->Object().Position());
        EXPECT_TRUE(game.World->Map().HasWay({30, 30}, tile, TileMap::NoLand)) << animal->Id;
    }
}

TEST_F(OldAndNewColonies, AnimalsAndCarcassesAreWhereTheyWereAfterARestart)
{
    Settle();
    EXPECT_EQ(Loses({"Wildlife", "WildlifeCarcasses"},
                    [&](VantrethGame& game) {
                        Play(20);
                        ASSERT_GE(game.Wildlife->Animals().size(), 4u);
                        game.Wildlife->Animals()[0]->TakeDamage(5, nullptr);
                        game.Wildlife->Animals()[1]->TakeDamage(500, nullptr);
                    }),
              "");
}

// Land that is secured shows first what it costs, then what comes with it.
TEST_F(Wildlife, NewLandBringsAnimalsAndAWarningThatStays)
{
    StillWildlife(Game);
    while (World.UnlockRadius() < 10)
    {
        Toast.clear();
        Game.Inventory->Add(ResourceKind::Wood, 10000, true);
        Game.Inventory->Add(ResourceKind::Stone, 10000, true);
        const int before = World.UnlockRadius();
        Game.TryExpandTerritory();
        ASSERT_GT(World.UnlockRadius(), before) << Toast;
    }
    EXPECT_EQ(Toast, "Tracks at the new border warn of a dangerous predator.");
    EXPECT_EQ(Game.Wildlife->Count(WildlifeKind::Tiger), 1);
    EXPECT_EQ(Game.Wildlife->Count(WildlifeKind::Boar), 1);
}

// ---- Hunting and dressing

TEST_F(Wildlife, NobodyHuntsTheLastOfAKindNorWhatCannotBeReached)
{
    WorldTile* approach = nullptr;
    const auto found = [&] { return Game.Wildlife->FindNearestReachableHuntable(&Ada, approach); };
    for (int i = 0; i < 3; ++i) Put(WildlifeKind::Chicken, {35, 30});
    Put(WildlifeKind::Deer, {31, 30});
    EXPECT_EQ(found(), nullptr);
    WildlifeAgent& near = Put(WildlifeKind::Chicken, {32, 28});
    EXPECT_EQ(found(), &near);
    EXPECT_EQ(approach, Tile(32, 28));
    World.GetTile({32, 28})->SetOccupied(true);
    Enclose({32, 28});
    EXPECT_NE(found(), &near);
    EXPECT_NE(found(), nullptr);
}

TEST_F(Wildlife, OneResidentAtATimeDressesACarcassWhileItIsFresh)
{
    WildlifeCarcass& carcass = PutCarcass(WildlifeKind::Chicken, {31, 30}, 3);
    int food = 0;
    std::string name;
    ASSERT_TRUE(carcass.TryClaim(&Ada, Message));
    EXPECT_EQ(Message, "Ada will field dress the chicken and return 3 food.");
    EXPECT_FALSE(carcass.TryClaim(&Rowan, Message));
    EXPECT_EQ(Message, "Ada is already field dressing it.");
    EXPECT_FALSE(carcass.ContributeHarvest(&Ada, 3.2f, food, name));
    EXPECT_FALSE(carcass.ContributeHarvest(&Rowan, 3.2f, food, name));
    // Whoever leaves loses the work.
    carcass.Release(&Rowan);
    EXPECT_GT(carcass.HarvestProgress(), 0.9f);
    carcass.Release(&Ada);
    ASSERT_TRUE(carcass.TryClaim(&Rowan, Message));
    EXPECT_FALSE(carcass.ContributeHarvest(&Rowan, 3.2f, food, name));
    EXPECT_TRUE(carcass.ContributeHarvest(&Rowan, 0.1f, food, name));
    EXPECT_EQ(food, 3);
    EXPECT_EQ(Game.Wildlife->FreshCarcassCount(), 0);

    Handle<WildlifeCarcass> old = &PutCarcass(WildlifeKind::Deer, {31, 30}, 10);
    ASSERT_TRUE(old->TryClaim(&Ada, Message));
    Clock.SkipUtc(WildlifeCarcass::SpoilSeconds - 1);
    EXPECT_EQ(old->FreshnessSeconds(), 1);
    Clock.SkipUtc(1);
    EXPECT_FALSE(old->ContributeHarvest(&Ada, 100, food, name));
    Frames(2);
    ASSERT_TRUE(old);
    old->Release(&Ada);
    Frames(2);
    EXPECT_FALSE(old);
    EXPECT_EQ(Toast, "A deer carcass spoiled before it was collected.");
}

TEST_F(Wildlife, ACarcassOutOfReachKeepsNobodyFromTheOthers)
{
    PutCarcass(WildlifeKind::Deer, {32, 30}, 10);
    WildlifeCarcass& other = PutCarcass(WildlifeKind::Rabbit, {26, 30}, 3);
    World.GetTile({32, 30})->SetOccupied(true);
    Enclose({32, 30});
    WildlifeCarcass* claimed = nullptr;
    EXPECT_TRUE(Game.Wildlife->TryClaimClosestCarcass(&Ada, claimed));
    EXPECT_EQ(claimed, &other);
}

TEST_F(Wildlife, ACarcassIsDressedOnceThereIsRoomForItsOwnFood)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {34, 34}).Data;
    Game.Inventory->Add(ResourceKind::Food, 20, true);
    stockpile.StoredStone += ColonyLogisticsSystem::RemainingCapacity(stockpile) - 5;
    PutCarcass(WildlifeKind::Deer, {32, 30}, 10);
    WildlifeCarcass* claimed = nullptr;
    EXPECT_FALSE(Game.Wildlife->TryClaimClosestCarcass(&Ada, claimed));
    WildlifeCarcass& rabbit = PutCarcass(WildlifeKind::Rabbit, {26, 30}, 3);
    EXPECT_TRUE(Game.Wildlife->TryClaimClosestCarcass(&Ada, claimed));
    EXPECT_EQ(claimed, &rabbit);
}

TEST_F(Wildlife, AKilledAnimalIsDressedAndBroughtHome)
{
    Build(BuildingKind::Stockpile, {34, 34});
    // He would be quicker.
    Rowan.SetOnExpedition(true);
    WildlifeAgent& deer = Put(WildlifeKind::Deer, {32, 30});
    Put(WildlifeKind::Deer, {40, 40});
    Put(WildlifeKind::Deer, {40, 40});
    const int before = Game.Inventory->Get(ResourceKind::Food);
    ASSERT_TRUE(Ada.TryHunt(&deer, Message)) << Message;
    ASSERT_TRUE(Until([&] { return Ada.IsFieldDressing(); }, 20)) << Ada.CurrentActivity();
    EXPECT_EQ(Toast, "Ada brought down a deer. Field dressing can recover 10 food.");
    EXPECT_EQ(Game.DeerHuntedLifetime, 1);
    EXPECT_TRUE(Until([&] { return Game.Inventory->Get(ResourceKind::Food) >= before + 9; }, 40))
        << Ada.CurrentActivity();
}
