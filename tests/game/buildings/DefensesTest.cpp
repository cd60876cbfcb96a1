/*
 * Covers what defenses do once they stand: towers and traps strike animals, their condition feeds
 * a score, attacks wear them down or break them, and repairs cost wood and stone. Most tests set
 * the condition directly through Raise or SetCondition and then compare exact numbers, so a
 * changed rate, limit or rounding shows up here.
 */
#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/support/StillAnimals.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct DefensesTest : testing::Test, SmallTown
{
    PlacedBuilding& Raise(BuildingKind kind, GridPosition tile, float condition)
    {
        PlacedBuilding& building = Build(kind, tile);
        building.SetCondition(condition);
        return building;
    }
    // Replaces the whole stock instead of adding to it; everything but wood and stone becomes
    // zero.
    void SetStock(int wood, int stone) { Game.Inventory->Restore(wood, stone, 0, 0, 0, 0, 0, 0); }

    std::string message;
};
}

TEST_F(DefensesTest, TowersAndTrapsStrikeOneHostileAnimalEachSecond)
{
    const PlacedBuilding& tower = Build(BuildingKind::GuardTower, {32, 30});
    const PlacedBuilding& trap = Build(BuildingKind::SpikeTrap, {42, 30});
    const Vector3 atTower = tower.Object().Position(), atTrap = trap.Object().Position();
    const WildlifeAgent& first = PutAnimal(Game, WildlifeKind::Tiger, atTower + Vector3(5, 0, 0));
    const WildlifeAgent& last = PutAnimal(Game, WildlifeKind::Tiger, atTower + Vector3(0, 0, 5));
    // Nearer to the tower than either tiger, yet it must stay unhurt because it is not hostile.
    const WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, atTower + Vector3(1, 0, 0));
    const WildlifeAgent& caught = PutAnimal(Game, WildlifeKind::Boar, atTrap + Vector3(0.8f, 0, 0));
    const WildlifeAgent& beside = PutAnimal(Game, WildlifeKind::Boar, atTrap + Vector3(0, 0, 1));

    Play(3.5);
    const auto suffered = [](const WildlifeAgent& animal) { return animal.MaxHealth() - animal.Health(); };
    // The tigers are equally far away and just the one put down later is hit. Over the three full
    // seconds played, 30 makes 10 a second for the tower and 72 makes 24 for the trap.
    EXPECT_EQ(suffered(last), 30);
    EXPECT_EQ(suffered(caught), 72);
    EXPECT_EQ(suffered(first) + suffered(deer) + suffered(beside), 0);
}

TEST_F(DefensesTest, TheScoreCountsConditionAndOnlySoManyWalls)
{
    EXPECT_EQ(Town.AverageDefenseCondition(), 0);
    Plan(BuildingKind::GuardTower, {24, 24}).SetCondition(40);
    EXPECT_EQ(Town.DamagedDefenseCount(), 0);
    PlacedBuilding& tower = Raise(BuildingKind::GuardTower, {32, 30}, 58);
    // A whole tower is worth 25 points. At 58 that makes 14.5 and at 62 it makes 15.5; the
    // expected 14 and 16 show that halves go to the even number.
    EXPECT_EQ(Town.DefenseEffectivenessScore(), 14);
    tower.SetCondition(62);
    EXPECT_EQ(Town.DefenseEffectivenessScore(), 16);
    EXPECT_EQ(Town.DamagedDefenseCount(), 1);
    tower.SetCondition(100);
    for (int x = 24; x < 39; ++x) Raise(BuildingKind::WoodenWall, {x, 33}, 100);
    // The fifteen walls add no more than 20 to the 25 of the tower.
    EXPECT_EQ(Town.DefenseEffectivenessScore(), 45);
    EXPECT_EQ(Town.AverageDefenseCondition(), 100);
    // The mean is now 1598 / 16 = 99.875, which must be cut to 99 and not rounded up to 100.
    tower.SetCondition(98);
    EXPECT_EQ(Town.AverageDefenseCondition(), 99) << "never whole beside a damaged one";
}

TEST_F(DefensesTest, ABlowBreaksAWallThatFallsToTen)
{
    PlacedBuilding* target = nullptr;
    bool destroyed = false;
    PlacedBuilding& wall = Raise(BuildingKind::WoodenWall, {32, 30}, 31);
    PlacedBuilding& gate = Raise(BuildingKind::WoodenGate, {33, 30}, 100);
    const Vector3 place = gate.Object().Position();
    // The gate blocks up to half a unit from its middle, and the height of 3 makes no difference.
    EXPECT_TRUE(Town.TryFindGateBlockingStep(place + Vector3(0.5f, 3, 0), target));
    EXPECT_EQ(target, &gate);
    EXPECT_FALSE(Town.TryFindGateBlockingStep(place + Vector3(0.55f, 0, 0), target));
    EXPECT_TRUE(Town.TryFindNearestBreachableWall(wall.Object().Position() - Vector3(9, 0, 0), target));
    EXPECT_EQ(target, &wall);

    EXPECT_TRUE(Town.ApplyHostileBreachDamage(&wall, 20, destroyed));
    EXPECT_FALSE(destroyed);
    EXPECT_EQ(wall.Condition(), 11);
    // The wall goes from 11 to 10, and at 10 it is removed rather than left standing badly worn.
    EXPECT_TRUE(Town.ApplyHostileBreachDamage(&wall, 1, destroyed));
    EXPECT_TRUE(destroyed);
    EXPECT_EQ(Toast(), "BREACH: attackers destroyed a wooden wall.");
    EXPECT_EQ(Town.Buildings().size(), 1u);
    EXPECT_TRUE(Game.World->GetTile({32, 30})->IsWalkable());
    PlacedBuilding& tower = Build(BuildingKind::GuardTower, {36, 30});
    EXPECT_FALSE(Town.ApplyHostileBreachDamage(&tower, 20, destroyed));
}

TEST_F(DefensesTest, AFrontierAttackWearsWallsTrapsAndTowersInTurn)
{
    Build(BuildingKind::WoodenGate, {36, 30});
    // The gate is the sole defense so far, and this kind of attack does not wear gates.
    EXPECT_EQ(Town.ApplyFrontierDamage(2, 3), 0);
    const PlacedBuilding& tower = Build(BuildingKind::GuardTower, {32, 30});
    const PlacedBuilding& wall = Build(BuildingKind::WoodenWall, {34, 30});
    // Four blows land, two on each: the wall loses 18 a time and ends at 64, the tower loses 15 a
    // time and ends at 70.
    EXPECT_EQ(Town.ApplyFrontierDamage(2, 3), 4);
    EXPECT_EQ(wall.Condition(), 100 - 2 * 18);
    EXPECT_EQ(tower.Condition(), 100 - 2 * 15);
    // At that rate three attacks take 108 from the wall and 90 from the tower, so after these
    // nothing is left to wear.
    for (int i = 0; i < 6; ++i) Town.ApplyFrontierDamage(2, 3);
    EXPECT_EQ(Town.ApplyFrontierDamage(2, 3), 0);
}

TEST_F(DefensesTest, RepairsArePaidWholeOrNotAtAll)
{
    struct Case
    {
        BuildingKind Kind;
        float Condition;
        int Wood, Stone;
    };
    int x = 24;
    for (const Case& c : {Case{BuildingKind::WoodenWall, 45, 3, 0},
                          {BuildingKind::GuardTower, 98.5f, 3, 2},
                          {BuildingKind::SpikeTrap, 10, 10, 5},
                          {BuildingKind::WoodenGate, 99, 0, 0}})
    {
        int wood = 0, stone = 0;
        // The tile moves on by two before each use, so the four stand at x 26, 28, 30 and 32.
        BuildingSystem::GetRepairCost(&Raise(c.Kind, {x += 2, 30}, c.Condition), wood, stone);
        EXPECT_EQ(wood, c.Wood);
        EXPECT_EQ(stone, c.Stone);
    }

    PlacedBuilding* tower = Town.FinishedBuildings(BuildingKind::GuardTower).front();
    SetStock(4, 1);
    // The wood would be enough but the stone is one short, and then neither may be taken.
    EXPECT_FALSE(Town.TryRepair(tower, message));
    EXPECT_EQ(message, "Repairs need 3 wood and 2 stone.");
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Wood), 4);
    EXPECT_TRUE(Town.TryRepair(Town.FinishedBuildings(BuildingKind::WoodenWall).front(), message));
    EXPECT_EQ(message, "Wooden Wall restored to full condition.");
    EXPECT_FALSE(Town.TryRepair(Town.FinishedBuildings(BuildingKind::WoodenGate).front(), message));
    EXPECT_EQ(message, "Wooden Gate is already at full condition.");

    EXPECT_FALSE(Town.TryRepairAllDefenses(message));
    // The wall is whole again and the gate at 99 counts as whole, which leaves the tower with 3
    // and 2 and the trap with 10 and 5.
    EXPECT_EQ(message, "Full perimeter repairs need 13 wood and 7 stone.");
    SetStock(20, 20);
    EXPECT_TRUE(Town.TryRepairAllDefenses(message));
    EXPECT_EQ(message, "2 defenses restored for 13 wood and 7 stone.");
    EXPECT_FALSE(Town.TryRepairAllDefenses(message));
    EXPECT_EQ(message, "Every perimeter defense is already at full condition.");
}
