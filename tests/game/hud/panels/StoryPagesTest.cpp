#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerState.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "tests/support/PlayedPages.h"
#include "tests/support/StillAnimals.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

// The pages of what the colony's story brings: decisions, scouts and daily wishes, and the button that leads to them.
namespace Vantreth
{
namespace
{
struct StoryPagesTest : testing::Test, PlayedPages
{
    StoryPagesTest()
    {
        Record.Food = 3;
        // Nothing comes that a test has not asked for.
        Record.NextColonyEventUnix = Record.NextVisitorUnix = Clock.UtcSeconds() + 100'000;
    }

    VantrethHud& OpenHud()
    {
        Settle();
        Welcome("Mira", {28, 30});
        return PlayedPages::OpenHud();
    }
    void Wait(int seconds)
    {
        Clock.SkipUtc(seconds);
        Play(1);
    }
};

TEST_F(StoryPagesTest, ADecisionWaitsAndLetsTheScoutComeFirst)
{
    Record.ActiveColonyEvent = 1;
    VantrethHud& hud = OpenHud();
    std::string message;
    ASSERT_TRUE(Game->Expeditions->TryStart(0, &Resident(0), message)) << message;
    Wait(20);
    Touch("COLONY DECISION\nA Hungry Flock");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ColonyEvent));
    EXPECT_TRUE(Sees("COLONY DECISION  -  BOUNDARY WATCH"));
    EXPECT_TRUE(Sees("NEEDS 4 FOOD"));
    EXPECT_THROW(Press("NEEDS 4 FOOD"), std::exception) << "it can't be chosen";
    SetStock(ResourceKind::Food, 4);
    Play(0.3);
    EXPECT_FALSE(Sees("NEEDS 4 FOOD")) << "the page is live";

    Touch("DECIDE LATER");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    Touch("EXPEDITION RETURNED\nAda - report ready");
    EXPECT_TRUE(Sees("Ada waits with a report from Sunken Orchard, and comes home once it is collected."));
    Touch("COLLECT REPORT");
    EXPECT_EQ(said, "Ada mapped the Sunken Orchard: +14 food, +10 wood, +4 insight.");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_FALSE(Resident(0).IsOnExpedition());

    Touch("COLONY DECISION\nA Hungry Flock");
    Touch("CHOOSE THIS PATH", 2);
    EXPECT_EQ(Game->ColonyEvents->ResolvedCount(), 1);
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_TRUE(Sees("TRAIL WATCH\n"));

    // The next one is new to the player, so it is the first news again.
    VantrethSaveData next;
    next.ActiveColonyEvent = 4;
    next.ColonyEventsResolved = 1;
    Game->ColonyEvents->Configure(*Game, next);
    ASSERT_TRUE(Game->Expeditions->TryStart(0, &Resident(0), message)) << message;
    Wait(20);
    EXPECT_TRUE(Sees("COLONY DECISION\nThe Sealed Cache"));
}

TEST_F(StoryPagesTest, WhoeverIsSelectedIsProposedAsTheScout)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(2));
    Play(0.3);
    Touch("TRAIL WATCH\n");
    Touch("SCOUT EXPEDITIONS");
    EXPECT_TRUE(Sees("SCOUT: MIRA\n"));
    Touch("SEND SCOUT");
    EXPECT_TRUE(Resident(2).IsOnExpedition());
}

TEST_F(StoryPagesTest, APostponedDecisionAndTheSurvivorTakeTurns)
{
    Record.ActiveColonyEvent = 1;
    Record.HasActiveVisitor = true;
    Record.VisitorName = "Sable Reed";
    Record.VisitorExpiresUnix = Clock.UtcSeconds() + 86'400;
    VantrethHud& hud = OpenHud();
    const std::function<void()> waysOut[] = {
        [&] { Touch("CLOSE"); },
        [&] { PressKey(Key::Escape); },
        [&] {
            Touch("SCOUT EXPEDITIONS");
            Touch("CLOSE");
        },
    };
    for (const auto& close : waysOut)
    {
        Touch("COLONY DECISION\n");
        Touch("DECIDE LATER");
        Touch("SURVIVOR AT GATE\n");
        Touch("TALK");
        Touch("SURVIVOR AT GATE\n");
        close();
        EXPECT_FALSE(hud.IsAnyPageOpen());
        Play(0.3);
        EXPECT_TRUE(Sees("COLONY DECISION\n"));
    }

    Touch("COLONY DECISION\n");
    Touch("DECIDE LATER");
    Touch("SURVIVOR AT GATE\n");
    Touch("SEND AWAY");
    EXPECT_TRUE(Sees("COLONY DECISION\n")) << "nobody is left to go first";
}

TEST_F(StoryPagesTest, ADecisionWaitsForTheEndOfAnAttack)
{
    Record.NextColonyEventUnix = Clock.UtcSeconds() + 5000;
    OpenHud();
    WildlifeAgent& tiger = PutAnimal(*Game, WildlifeKind::Tiger, Game->World->GetStandingPosition({36, 36}));
    Wait(5000);
    EXPECT_FALSE(Game->ColonyEvents->HasActiveEvent());
    tiger.Object().Destroy();
    Play(2);
    EXPECT_TRUE(Game->ColonyEvents->HasActiveEvent());
}

TEST_F(StoryPagesTest, InAnAttackTheScoutIsCalledHomeFirst)
{
    Settle();
    PlayedPages::OpenHud();
    std::string message;
    ASSERT_TRUE(Game->Expeditions->TryStart(0, &Resident(0), message)) << message;
    // The only other one is no match for a tiger.
    Resident(1).Record.Health = 10;
    Resident(1).SetUpdating(false);
    WildlifeAgent& tiger = PutAnimal(*Game, WildlifeKind::Tiger, Game->World->GetStandingPosition({36, 36}));
    Play(1);
    EXPECT_TRUE(Sees("FRONTIER ATTACK\n1 predator inside"));
    Wait(20);
    EXPECT_FALSE(Sees("FRONTIER ATTACK"));
    EXPECT_TRUE(std::ranges::any_of(Game->Alerts->Alerts(),
                                    [](const ColonyAlertEntry& alert) { return alert.Key == "frontier_active"; }));
    Touch("EXPEDITION RETURNED\nAda - report ready");
    Touch("COLLECT REPORT");
    Touch("FRONTIER ATTACK\n1 predator inside");
    Touch("RALLY RESIDENTS");
    EXPECT_TRUE(Until([&] { return tiger.IsDefeated || tiger.HealthPercent() < 1; }, 60)) << said;
}

TEST_F(StoryPagesTest, AScoutIsChosenAndSent)
{
    VantrethHud& hud = OpenHud();
    Resident(1).Record.Health = 40;
    hud.SelectSettler(&Resident(1));
    Touch("TRAIL WATCH\n");
    EXPECT_TRUE(Sees("THE TRAIL IS QUIET"));
    hud.SelectSettler(&Resident(1));
    Touch("SCOUT EXPEDITIONS");
    EXPECT_FALSE(hud.IsOpen(HudOverlay::Visitor));
    EXPECT_FALSE(hud.SelectedSettler());
    EXPECT_TRUE(Sees("SCOUT: ROWAN\n"));
    EXPECT_TRUE(Sees("ROWAN NEEDS AT LEAST 45% HEALTH."));
    EXPECT_FALSE(Sees("COLLECT REPORT"));

    // Whoever is away is passed over.
    Resident(2).SetOnExpedition(true);
    Touch("SCOUT: ROWAN");
    EXPECT_TRUE(Sees("SCOUT: ADA\n"));
    Resident(2).SetOnExpedition(false);
    Touch("SCOUT: ADA");
    Touch("SCOUT: ROWAN");
    Touch("SEND SCOUT", 2);
    EXPECT_EQ(said, "Mira departed for Stonebreak Ridge. The report will be ready in 28s.");
    EXPECT_FALSE(hud.IsAnyPageOpen());

    Touch("SCOUT EXPEDITION\nMira - ");
    EXPECT_TRUE(Sees("Mira is exploring Stonebreak Ridge. Returns in 00:2"));
    EXPECT_TRUE(Sees("SCOUT: MIRA\nAway from colony"));
    EXPECT_TRUE(Sees("SCOUT UNAVAILABLE"));
    EXPECT_TRUE(Sees("EXPEDITION UNDERWAY"));
    Wait(30);
    EXPECT_TRUE(Sees("REPORT READY"));
    EXPECT_TRUE(Sees("COLLECT REPORT"));
}

TEST_F(StoryPagesTest, ASurvivorIsWonOverAndStays)
{
    Record.HasActiveVisitor = true;
    Record.VisitorName = "Sable Reed";
    Record.VisitorTrust = 39.9f;
    Record.VisitorArrivedUnix = Clock.UtcSeconds();
    Record.VisitorExpiresUnix = Clock.UtcSeconds() + 86'400;
    VantrethHud& hud = OpenHud();
    Touch("SURVIVOR AT GATE\nSable Reed - Trust 39%");
    EXPECT_TRUE(Sees("SABLE REED - FORESTER"));
    EXPECT_TRUE(Sees("WELCOME TRUST  39 / 60"));
    EXPECT_TRUE(Sees("Needs 60 trust"));
    Touch("TALK");
    EXPECT_FALSE(hud.IsAnyPageOpen()) << "one talk a visit";

    Touch("SURVIVOR AT GATE");
    Touch("OFFER FOOD");
    EXPECT_EQ(Stock(ResourceKind::Food), 2);
    Touch("SURVIVOR AT GATE");
    SetStock(ResourceKind::Food, 1);
    Play(0.3);
    EXPECT_TRUE(Sees("Ready - costs 2 food"));
    EXPECT_THROW(Press("INVITE TO COLONY"), std::exception) << "there is too little food";
    SetStock(ResourceKind::Food, 2);
    Play(0.3);
    Touch("INVITE TO COLONY");
    EXPECT_EQ(Game->Settlers().size(), 4u) << said;
    EXPECT_TRUE(Sees("TRAIL WATCH\nNext survivor "));
}

TEST_F(StoryPagesTest, RewardsOfTheDayAreCollectedFromTheBoard)
{
    Record.WoodGatheredLifetime = 50;
    Record.RequestCycleNumber = 4;
    Record.RequestCycleStartedUnix = Clock.UtcSeconds();
    Record.ColonyRequests = {{ColonyRequestKind::GatherWood, 12, 30, false},
                             {ColonyRequestKind::GatherWood, 40, 40, false},
                             {ColonyRequestKind::GatherWood, 12, 30, true}};
    VantrethHud& hud = OpenHud();
    Touch("REQUESTS\n1 reward ready");
    EXPECT_TRUE(Sees("12 / 12"));
    EXPECT_TRUE(Sees("10 / 40"));
    EXPECT_TRUE(Sees("IN PROGRESS"));
    EXPECT_TRUE(Sees("COLLECTED"));
    Touch("CLAIM REWARD");
    EXPECT_EQ(said, "Request complete. Collected 4 food + 2 embers.");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    Touch("REQUESTS\n1 remaining");
    EXPECT_FALSE(Sees("CLAIM REWARD"));

    // The next day begins under the open page.
    Wait(ColonyRequestSystem::RotationSeconds);
    EXPECT_FALSE(Sees("COLLECTED"));
    EXPECT_FALSE(Sees("10 / 40"));
    EXPECT_TRUE(Sees("REQUESTS\n3 remaining"));
}
}
}
