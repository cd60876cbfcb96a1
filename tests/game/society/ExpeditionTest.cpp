#include "game/society/ExpeditionSystem.h"

#include "game/society/ColonyChronicleSystem.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ExpeditionTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {});
    SettlerAgent& rowan = AddResident("Rowan", {});
    ColonyChronicleSystem& journal = Add<ColonyChronicleSystem>(Game.Chronicle);
    ExpeditionSystem& scouts = Add<ExpeditionSystem>(Game.Expeditions);
    std::string message;

    ExpeditionTest()
    {
        scouts.Configure(Game, {});
        CompleteBoot();
    }
};
}

TEST_F(ExpeditionTest, AScoutComesHomeWithItsReport)
{
    ada.Record.Health = 44;
    EXPECT_FALSE(scouts.TryStart(1, &ada, message));
    EXPECT_EQ(message, "Ada needs at least 45% health.");
    ada.Record.Health = 90;
    EXPECT_FALSE(scouts.TryStart(3, &ada, message));
    EXPECT_EQ(message, "That route is not mapped yet.");
    EXPECT_TRUE(scouts.TryStart(1, &ada, message));
    EXPECT_EQ(message, "Ada departed for Stonebreak Ridge. The report will be ready in 28s.");
    EXPECT_TRUE(ada.IsOnExpedition());
    EXPECT_FALSE(scouts.TryStart(0, &rowan, message));
    EXPECT_EQ(message, "Only one scout expedition can travel at a time.");
    Clock.SkipUtc(10);
    EXPECT_FALSE(scouts.TryClaim(message));
    EXPECT_EQ(message, "Ada returns in 00:18.");

    // The game was closed on the way.
    VantrethSaveData record;
    scouts.Capture(record);
    ada.SetOnExpedition(false);
    scouts.Configure(Game, record);
    EXPECT_TRUE(ada.IsOnExpedition());
    Clock.SkipUtc(3600);
    Play(0.6);
    EXPECT_EQ(Toast(), "Ada waits with a report from Stonebreak Ridge, and comes home once it is collected.");

    const int stone = Game.Inventory->Get(ResourceKind::Stone);
    EXPECT_TRUE(scouts.TryClaim(message));
    EXPECT_EQ(message, "Ada crossed Stonebreak Ridge: +18 stone, +3 ore, +7 insight, minor wounds.");
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Stone), stone + 18);
    EXPECT_LT(ada.Health(), 90);
    EXPECT_FALSE(ada.IsOnExpedition());
    EXPECT_EQ(scouts.CompletedCount(), 1);
    EXPECT_EQ(journal.Entries().back().Title, "Stonebreak Ridge Mapped");
    EXPECT_FALSE(scouts.TryClaim(message));
}

TEST_F(ExpeditionTest, AClockThatWasPutBackKeepsNobodyAway)
{
    ASSERT_TRUE(scouts.TryStart(0, &ada, message)) << message;
    Clock.SkipUtc(-86400);
    EXPECT_TRUE(scouts.TryClaim(message)) << message;
    EXPECT_FALSE(ada.IsOnExpedition());
}

TEST_F(ExpeditionTest, WhoeverIsGoneBringsNoReport)
{
    VantrethSaveData record;
    record.ActiveExpeditionDestination = 2;
    record.ExpeditionSettlerId = "nobody";
    record.ExpeditionsCompleted = 5;
    scouts.Configure(Game, record);
    EXPECT_FALSE(scouts.HasActiveExpedition());
    EXPECT_EQ(scouts.CompletedCount(), 5);
    EXPECT_EQ(scouts.Countdown(), "No expedition underway");
}
}
