#include "game/hud/panels/HudReturnReport.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/support/SettledColony.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ReturnReportTest : testing::Test, SettledColony
{
    ReturnReportTest() { Record.TutorialStage = BeginnerTutorialSystem::CompleteStage; }
};

TEST_F(ReturnReportTest, WhoeverWasAwayIsGreetedOnce)
{
    for (const int seconds : {299, 3720})
    {
        if (!Service::Save(Record)) FAIL() << Service::LastFailureReason();
        Game = &SmallColony::CreateRoot();
        SmallColony::Boot(*Game);
        while (!Game->Buildings) Frames(1);
        ASSERT_FALSE(Game->Hud);
        Game->OfflineElapsedSeconds = seconds;
        ASSERT_TRUE(Until([&] { return Game->BootstrapComplete(); }, 1));
        Play(5);
        EXPECT_EQ(Game->Hud->IsOpen(HudOverlay::ReturnReport), seconds >= 300);
        if (seconds >= 300)
        {
            EXPECT_TRUE(Sees("The colony kept the light burning for 1h 02m."));
            EXPECT_TRUE(Sees("No expedition underway"));
            Press("RETURN TO THE COLONY");
            Play(0.3);
            EXPECT_FALSE(Game->Hud->IsAnyPageOpen());
        }
        End();
    }
    EXPECT_EQ(HudReturnReport::ReturnReportExpeditionText(true, true, "1m"), "Expedition return is ready to claim");
    EXPECT_EQ(HudReturnReport::ReturnReportExpeditionText(true, false, "  "), "Expedition remains underway");
    EXPECT_EQ(HudReturnReport::ReturnReportExpeditionText(true, false, " 2m 05s "), "Expedition returns in 2m 05s");
}
}
}
