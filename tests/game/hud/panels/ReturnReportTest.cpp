#include "game/hud/panels/HudReturnReport.h"

#include "engine/core/Application.h"
#include "engine/text/Text.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/surface/SeasonSystem.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ReturnReportTest : testing::Test, PlayedPages
{
    bool IsGreeted() const { return Game->Hud->IsOpen(HudOverlay::ReturnReport); }
};

TEST_F(ReturnReportTest, WhoeverWasAwayIsGreetedOnce)
{
    Record.LastSaveUnix = Clock.UtcSeconds() - 3750;
    OpenHud();
    ASSERT_TRUE(IsGreeted());
    EXPECT_TRUE(Sees("The colony kept the light burning for 1h 02m."));
    EXPECT_TRUE(Sees("No expedition underway"));
    Touch("RETURN TO THE COLONY");
    EXPECT_FALSE(Game->Hud->IsAnyPageOpen());

    Game = &Reopen();
    Play(5);
    EXPECT_FALSE(IsGreeted()) << "the player has just been here";
    End();
    Clock.SkipUtc(600);
    Game = &Open();
    Play(5);
    EXPECT_TRUE(IsGreeted()) << "the time of the last save counts";
}

TEST_F(ReturnReportTest, TheSameHoldsForAProgramThatWasOnlyPutAside)
{
    OpenHud();
    const auto putAside = [&](int seconds) {
        Application::SetPaused(true);
        Clock.SkipUtc(seconds);
        Application::SetPaused(false);
        Play(1);
    };
    putAside(250);
    EXPECT_FALSE(IsGreeted());
    putAside(3750);
    ASSERT_TRUE(IsGreeted());
    EXPECT_TRUE(Sees("The colony kept the light burning for 1h 02m."));
    EXPECT_TRUE(Sees(ToLower(Game->Seasons->DisplayName()) + " season")) << "that of now";
    Touch("RETURN TO THE COLONY");
    putAside(5);
    EXPECT_FALSE(IsGreeted());
}

TEST_F(ReturnReportTest, HomesAreCountedAnewWhileThePageIsOpen)
{
    Record.LastSaveUnix = Clock.UtcSeconds() - 3750;
    OpenHud();
    ASSERT_TRUE(Sees("0/2 residents housed"));
    Welcome("Mira", {28, 30});
    Play(0.3);
    EXPECT_TRUE(Sees("0/3 residents housed"));
}

TEST_F(ReturnReportTest, EnterConfirmsNoNameThatStandsHalfTypedBelow)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::NameEditor);
    Play(0.3);
    Type("Fi");
    Application::SetPaused(true);
    Clock.SkipUtc(3750);
    Application::SetPaused(false);
    Play(1);
    ASSERT_TRUE(IsGreeted());
    PressKey(Key::Return);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
    EXPECT_NE(Resident(0).DisplayName(), "Fi");
}

TEST_F(ReturnReportTest, NobodyElseIsGreeted)
{
    Record.LastSaveUnix = Clock.UtcSeconds() - 250;
    OpenHud();
    EXPECT_FALSE(IsGreeted()) << "a few minutes are no absence";
    End();
    // The clock of this device may be wrong.
    Record.LastSaveUnix = Clock.UtcSeconds() + 5000;
    OpenHud();
    EXPECT_FALSE(IsGreeted());
    End();
    Record.LastSaveUnix = Clock.UtcSeconds() - 5000;
    Record.TutorialStage = 3;
    Record.QuestStage = 2;
    Record.UnlockRadius = 5;
    OpenHud();
    EXPECT_FALSE(IsGreeted()) << "beginners go on where they were";
}

TEST_F(ReturnReportTest, TheScoutHasALineOfItsOwn)
{
    EXPECT_EQ(HudReturnReport::ReturnReportExpeditionText(true, true, "1m"), "Expedition return is ready to claim");
    EXPECT_EQ(HudReturnReport::ReturnReportExpeditionText(true, false, "  "), "Expedition remains underway");
    EXPECT_EQ(HudReturnReport::ReturnReportExpeditionText(true, false, " 2m 05s "), "Expedition returns in 2m 05s");
}
}
}
