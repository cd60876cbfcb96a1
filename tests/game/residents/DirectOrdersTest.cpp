#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/StillAnimals.h"

using namespace Vantreth;

namespace
{
struct DirectOrders : PeopleAtWork
{
    static SettlerState& StateOf(SettlerAgent& resident) { return SettlerState::Of(resident); }
    // One blow from its end.
    WildlifeAgent& Attacker(GridPosition tile)
    {
        WildlifeAgent& boar = PutAnimal(Game, WildlifeKind::Boar, World.GetStandingPosition(tile));
        boar.TakeDamage(boar.MaxHealth() - 1, nullptr);
        return boar;
    }
    WildlifeCarcass& Deer(GridPosition tile)
    {
        const Vector3 place = World.GetStandingPosition(tile);
        return StillWildlife(Game).SpawnCarcass({"", WildlifeKind::Deer, 7, place.x, place.y, place.z, 6, Time::Utc()});
    }
};
}

TEST_F(DirectOrders, ARefusalSaysWhyAndLeavesTheDuty)
{
    Ada.SetWorkFocus(SettlerWorkFocus::Farming);
    World.GetTile({33, 30})->SetOccupied(true);
    const auto refuses = [&](bool accepted) { return accepted ? "accepted: " + Message : Message; };

    EXPECT_EQ(refuses(Ada.TryMoveByPlayer(nullptr, Message)), "That tile cannot be reached.");
    EXPECT_EQ(refuses(Ada.TryMoveByPlayer(Tile(33, 30), Message)), "That tile cannot be reached.");
    EXPECT_EQ(refuses(Ada.TryMoveByPlayer(Tile(30, 30), Message)), "Ada is already there.");
    EXPECT_EQ(refuses(Ada.TryAssignContinuousResource(nullptr, Message)), "Tap a living tree or usable stone deposit.");
    EXPECT_EQ(refuses(Ada.TryHunt(nullptr, Message)), "That animal is no longer there.");
    EXPECT_EQ(refuses(Ada.TryHarvestCarcass(nullptr, Message)), "That carcass is no longer fresh.");
    EXPECT_EQ(refuses(Ada.TryDefendAgainst(nullptr, Message)), "That attacker is no longer a threat.");

    Ada.Record.Health = 40;
    EXPECT_EQ(refuses(Ada.TryHunt(&Attacker({31, 31}), Message)),
              "Ada needs care and at least 45% health before hunting.");
    Ada.Record.Health = 100;
    Ada.Record.CarriedResourceAmount = 2;
    StateOf(Ada).Resource.Failure = DeliveryFailureKind::Build_A_Completed_Stockpile_First;
    EXPECT_EQ(refuses(Ada.TryHarvestCarcass(&Deer({31, 30}), Message)), "Ada holds 2 wood. Build a Stockpile first.");
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Farming);

    Ada.SetCaptured("AshVeil", 1);
    EXPECT_EQ(refuses(Ada.TryMoveByPlayer(Tile(31, 30), Message)), "Ada is not in the colony.");
    EXPECT_EQ(refuses(Ada.TryAssignConstruction(&Plan(BuildingKind::Shelter, {26, 30}), Message)),
              "Ada is not in the colony.");
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Farming);
}

// With full stores everybody holds something.
TEST_F(DirectOrders, ALoadThatNobodyTakesKeepsNobodyFromFighting)
{
    WildlifeAgent& boar = Attacker({32, 30});
    Ada.Record.CarriedResourceAmount = 2;
    ASSERT_TRUE(Until([&] { return Ada.HasBlockedResourceDelivery(); }, 5)) << Ada.CurrentActivity();
    EXPECT_TRUE(Ada.TryHunt(&boar, Message)) << Message;
    EXPECT_TRUE(Until([&] { return boar.HealthPercent() < 1; }, 10)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.CarriedResourceAmount(), 2);
}

// What she does already is not given up for the same order.
TEST_F(DirectOrders, OrderedToTheCarcassThatSheDressesSheGoesOn)
{
    WildlifeCarcass& deer = Deer({31, 30});
    ASSERT_TRUE(Ada.TryHarvestCarcass(&deer, Message)) << Message;
    EXPECT_EQ(Message, "Ada will field dress the deer and return 6 food.");
    ASSERT_TRUE(Until([&] { return deer.HarvestProgress() > 0.3f; }, 10)) << Ada.CurrentActivity();
    ASSERT_TRUE(Ada.TryHarvestCarcass(&deer, Message)) << Message;
    EXPECT_GT(deer.HarvestProgress(), 0.3f);
    EXPECT_FALSE(Rowan.TryHarvestCarcass(&deer, Message));
    EXPECT_EQ(Message, "Ada is already field dressing it.");
    EXPECT_TRUE(Until([&] { return Ada.CarriedGameFood() == 6; }, 10)) << Ada.CurrentActivity();
}

TEST_F(DirectOrders, ACarcassAcrossTheCornerIsWithinReach)
{
    WildlifeCarcass& deer = Deer({31, 31});
    for (const GridPosition side : {GridPosition{31, 31}, {32, 31}, {31, 32}, {30, 31}, {31, 30}, {32, 32}, {30, 32}})
        World.GetTile(side)->SetOccupied(true);
    Ada.Object().SetPosition(World.GetStandingPosition(Middle) - Vector3(0.2f, 0, 0.2f));
    ASSERT_TRUE(Ada.TryHarvestCarcass(&deer, Message)) << Message;
    EXPECT_TRUE(Until([&] { return Ada.CarriedGameFood() == 6; }, 15)) << Ada.CurrentActivity();
}

TEST_F(DirectOrders, ASpoiledCarcassIsFreeAgain)
{
    WildlifeCarcass& deer = Deer({31, 30});
    ASSERT_TRUE(Ada.TryHarvestCarcass(&deer, Message)) << Message;
    Play(0.5);
    const Handle<WildlifeCarcass> left = &deer;
    Clock.SkipUtc(WildlifeCarcass::SpoilSeconds);
    Play(0.2);
    EXPECT_FALSE(left);
    EXPECT_FALSE(Ada.IsFieldDressing());
}

TEST_F(DirectOrders, DressingTheAttackerThatSheHasKilledKeepsHerDuty)
{
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    WildlifeAgent& boar = Attacker({31, 30});
    Ada.TakeDamage(5, &boar);
    ASSERT_TRUE(Until([&] { return Ada.IsFieldDressing(); }, 5)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Wood);
    ASSERT_TRUE(Until([&] { return Ada.CarriedGameFood() == 11; }, 10)) << Ada.CurrentActivity();

    // A hunt that the player has ordered ends the duty.
    Rowan.SetWorkFocus(SettlerWorkFocus::Wood);
    ASSERT_TRUE(Rowan.TryHunt(&Attacker({31, 33}), Message)) << Message;
    EXPECT_EQ(Message, "Rowan is fighting a boar. The wood duty is over.");
    EXPECT_EQ(Rowan.WorkFocus(), SettlerWorkFocus::None);
}
