#include "game/society/ColonyEventSystem.h"

#include "game/economy/ProductionSystem.h"
#include "game/root/ColonyProgression.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ColonyEventTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {});
    ColonyEventSystem& events = Add<ColonyEventSystem>(Game.ColonyEvents);
    VantrethSaveData Saved;
    std::string message;

    void Open(int event)
    {
        Teach(Lesson::Over);
        for (const char* name : {"Rowan", "Mira"}) AddResident(name, {});
        Saved.Seed = 7;
        Saved.ActiveColonyEvent = event;
        events.Configure(Game, Saved);
        CompleteBoot();
        ASSERT_GE(ColonyProgression::CurrentStage(&Game), ColonyProgression::EstablishedColonyStage);
    }
    int Stock(ResourceKind kind) const { return Game.Inventory->Get(kind); }
};
}

TEST_F(ColonyEventTest, OneDecisionFollowsTheOther)
{
    Open(-1);
    Play(1.1);
    EXPECT_FALSE(events.HasActiveEvent());
    Clock.SkipUtc(480);
    Play(1.1);
    EXPECT_EQ(Toast(), "Colony decision: A Hungry Flock. Tap COLONY DECISION to respond.");

    Game.Inventory->Restore(0, 0, 3, 0, 0, 0, 0, 0);
    EXPECT_FALSE(events.TryChoose(0, message));
    EXPECT_EQ(message, "Needs 4 food");
    ada.Record.Happiness = 50;
    EXPECT_TRUE(events.TryChoose(1, message));
    EXPECT_EQ(Stock(ResourceKind::Food), 12);
    EXPECT_EQ(ada.Happiness(), 47);
    EXPECT_FALSE(events.TryChoose(1, message));
    EXPECT_EQ(message, "This decision is no longer available.");

    VantrethSaveData captured;
    events.Capture(captured);
    EXPECT_EQ(captured.NextColonyEventUnix, Clock.UtcSeconds() + 535);
    Clock.SkipUtc(535);
    Play(1.1);
    EXPECT_STREQ(events.ActiveEvent()->Title, "The Broken Cart");
}

TEST_F(ColonyEventTest, WhatHasToBeMadeFirstIsUsedUp)
{
    ProductionSystem& shop = Add<ProductionSystem>(Game.Production);
    shop.Configure(Game, {});
    Open(2);
    EXPECT_FALSE(events.TryChoose(0, message));
    EXPECT_EQ(message, "Needs 1 timber part");
    shop.GrantCrafted(CraftRecipeId::TimberParts, 1);
    const int wood = Stock(ResourceKind::Wood);
    EXPECT_TRUE(events.TryChoose(0, message));
    EXPECT_EQ(Stock(ResourceKind::Wood), wood + 20);
    EXPECT_EQ(shop.CraftedCount(CraftRecipeId::TimberParts), 0);
}

TEST_F(ColonyEventTest, ACaptiveStaysOneWhoeverGoesHunting)
{
    ProductionSystem& shop = Add<ProductionSystem>(Game.Production);
    shop.Configure(Game, {});
    shop.GrantCrafted(CraftRecipeId::MedicinePack, 1);
    for (const float health : {20.0f, 5.0f})
    {
        Open(3);
        ada.Record.Health = health;
        ada.SetCaptured("AshVeil", 1);
        EXPECT_TRUE(events.TryChoose(0, message)) << message;
        EXPECT_EQ(ada.CurrentActivity(), "Captured by Ash Veil");
        EXPECT_EQ(shop.CraftedCount(CraftRecipeId::MedicinePack), 1) << "nobody brings it a pack";
    }
}

TEST_F(ColonyEventTest, ASmallColonyDecidesNothingYet)
{
    Saved.ActiveColonyEvent = 3;
    events.Configure(Game, Saved);
    CompleteBoot();
    EXPECT_FALSE(events.HasActiveEvent());
    Clock.SkipUtc(1000);
    Play(1.1);
    EXPECT_FALSE(events.HasActiveEvent());
}
}
