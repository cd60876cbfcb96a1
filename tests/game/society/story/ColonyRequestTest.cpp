#include "game/society/story/ColonyRequestSystem.h"

#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ColonyRequestTest : testing::Test, SmallColony
{
    ColonyRequestSystem& board = Add<ColonyRequestSystem>(Game.Requests);
    VantrethSaveData Saved;
    std::string message;

    ColonyRequestTest()
    {
        Game.WoodGatheredLifetime = 50;
        Saved.RequestCycleNumber = 4;
        Saved.RequestCycleStartedUnix = Clock.UtcSeconds();
        Saved.ColonyRequests = {{ColonyRequestKind::GatherWood, 12, 30, false},
                                {ColonyRequestKind::GrowFounderBond, 6, 97, false},
                                {static_cast<ColonyRequestKind>(9), 3, 0, false}};
        board.Configure(Game, Saved);
    }
};
}

TEST_F(ColonyRequestTest, RewardsAreCollectedOnce)
{
    EXPECT_EQ(board.CycleNumber(), 4);
    EXPECT_EQ(board.Progress(0), 12);
    EXPECT_EQ(board.ReadyToClaimCount(), 1);
    const int food = Game.Inventory->Get(ResourceKind::Food);
    EXPECT_TRUE(board.Claim(0, message));
    EXPECT_EQ(message, "Request complete. Collected 4 food + 2 embers.");
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Food), food + 4);
    EXPECT_FALSE(board.Claim(0, message));
    EXPECT_EQ(message, "This reward has already been collected.");
    EXPECT_FALSE(board.Claim(1, message));
    EXPECT_EQ(message, "Finish the request before collecting its reward.");
    EXPECT_EQ(board.Description(1), "Earn 6 new bond between the founders through talks and shared meals.");
    // Who is as close as can be has earned it.
    FounderBond() = 100;
    EXPECT_TRUE(board.Claim(1, message));
    EXPECT_EQ(board.Title(2), "Colony Request");
    EXPECT_FALSE(board.Claim(3, message));
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Food), food + 8);
}

TEST_F(ColonyRequestTest, EachDayHasItsOwnRequests)
{
    Clock.SkipUtc(86'399);
    Play(0.1);
    EXPECT_EQ(board.CycleNumber(), 4);
    EXPECT_EQ(board.RotationCountdown(), "00h 00m");
    Play(3);
    EXPECT_EQ(board.CycleNumber(), 5);
    ASSERT_EQ(board.Requests().size(), 3u);
    // Its board can't be opened yet.
    EXPECT_EQ(Toast(), "");

    VantrethSaveData captured;
    board.Capture(captured);
    Saved.ColonyRequests.pop_back();
    board.Configure(Game, Saved);
    EXPECT_EQ(board.CycleNumber(), 5);
    for (std::size_t i = 0; i < 3; ++i)
    {
        EXPECT_EQ(board.Requests()[i].Kind, captured.ColonyRequests[i].Kind);
        EXPECT_EQ(board.Requests()[i].Target, captured.ColonyRequests[i].Target);
    }
    Clock.SkipUtc(-90'000);
    Play(1.1);
    EXPECT_EQ(board.CycleNumber(), 6);
}
}
