/*
 * Checks how hearths are fuelled, how they warm those nearby and which of them a cold resident is
 * sent to. Fuel is kept as one end time for the whole colony, so stoking moves that time and the
 * clock alone burns it down. Each test places its hearths, calls Settle() and then asks the warmth
 * system directly, without waiting for residents to act.
 */
#include "game/economy/ColonyWarmthSystem.h"
#include "tests/support/SettledColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct HearthTest : testing::Test, SettledColony
{
    ColonyWarmthSystem& Hearth() const { return *Game->Warmth; }
    std::string Stoke() const
    {
        std::string message;
        // The result is ignored because the message tells success and refusal apart.
        Hearth().TryStoke(message);
        return message;
    }
};

TEST_F(HearthTest, FirewoodBurnsDownByTheRealClock)
{
    Build(BuildingKind::Hearth, {30, 26});
    Settle();
    SetStock(ResourceKind::Wood, 9);
    ASSERT_FALSE(Hearth().IsFueled());
    // Each stoking costs 2 wood and adds 180 seconds. Three of them leave 3 of the 9 wood, and the
    // refused fourth takes nothing.
    for (const char* left : {"03m 00s", "06m 00s", "09m 00s"})
        EXPECT_EQ(Stoke(), Fill("Hearth stoked for {0}. Residents will seek it when cold.", left));
    EXPECT_EQ(Stoke(), "The hearth already has enough wood for 09m 00s.");
    EXPECT_EQ(Stock(ResourceKind::Wood), 3);
    Clock.SkipUtc(1);
    // One second later 8m 59s remain, and 3 minutes more make 11m 59s. This leaves 1 wood, too
    // little for the last attempt below.
    EXPECT_EQ(Stoke(), "Hearth stoked for 11m 59s. Residents will seek it when cold.");
    ASSERT_TRUE(Game->SaveNow());
    // Of 719 seconds 119 are left after this, so the fire still burns after the restart; the next
    // 200 put it out.
    Clock.SkipUtc(600);
    Game = &Reopen();
    EXPECT_TRUE(Hearth().IsFueled());
    Clock.SkipUtc(200);
    EXPECT_FALSE(Hearth().IsFueled());
    EXPECT_EQ(Stoke(), "Stoking the hearth needs 2 wood.");
}

TEST_F(HearthTest, WhoStandsNearABurningHearthIsWarmed)
{
    Build(BuildingKind::Hearth, {30, 26});
    Settle();
    const Vector3 fire = Building(0).Object().Position();
    WorldTile* tile = nullptr;
    EXPECT_FALSE(Hearth().TryFindWarmTile(fire, tile));
    Hearth().OnHearthCompleted();
    EXPECT_EQ(Hearth().FuelSecondsRemaining(), 180);
    // The warmth ends between 4.5 and 4.7 from the fire.
    EXPECT_FLOAT_EQ(Hearth().HeatGainAt(fire + Vector3(4.5f, 0, 0)), 1.85f);
    EXPECT_EQ(Hearth().HeatGainAt(fire + Vector3(4.7f, 0, 0)), 0);
    // From 5 away there is no warmth yet, but a tile beside the fire is found, on the side of
    // whoever asks.
    ASSERT_TRUE(Hearth().TryFindWarmTile(fire + Vector3(0, 0, 5), tile));
    EXPECT_EQ(tile->Grid(), GridPosition(30, 27));
    Close({{30, 27}});
    ASSERT_TRUE(Hearth().TryFindWarmTile(fire + Vector3(1, 0, 5), tile));
    EXPECT_EQ(tile->Grid(), GridPosition(31, 27));
}

TEST_F(HearthTest, TheColdGoToTheNearestFireThatTheyCanReach)
{
    Build(BuildingKind::Hearth, {30, 26});
    Build(BuildingKind::Hearth, {30, 36});
    Settle();
    // One call lights both hearths, as they share their fuel.
    Hearth().OnHearthCompleted();
    const Vector3 place = Game->World->GetStandingPosition({30, 29});
    WorldTile* tile = nullptr;
    // The first hearth is 3 rows away and the second 7, so only the closed ring makes the second
    // one the answer.
    CloseAround({30, 26});
    ASSERT_TRUE(Hearth().TryFindWarmTile(place, tile));
    EXPECT_EQ(tile->Grid(), GridPosition(30, 35));
    CloseAround({30, 26}, false);
    ASSERT_TRUE(Hearth().TryFindWarmTile(place, tile));
    EXPECT_EQ(tile->Grid(), GridPosition(30, 27));
}

// Before they lit themselves, hearths could stand dark from the beginning.
TEST_F(HearthTest, ADarkHearthOfAnOldColonyIsLit)
{
    Build(BuildingKind::Hearth, {30, 26});
    // An end time long past, so the hearth is dark unless loading lights it. That happens for
    // version 145 and no longer for 146.
    Record.HearthFuelEndsUnix = 1000;
    for (const int version : {145, 146})
    {
        SettleFrom(version);
        EXPECT_EQ(Hearth().IsFueled(), version == 145);
    }
}
}
}
