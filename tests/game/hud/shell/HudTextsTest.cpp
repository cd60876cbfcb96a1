/*
 * Pins the exact words that coach, build dock, resident cards, founder summary and quest guide
 * show for a given state. Most calls hand plain values to a text function and compare the returned
 * string, so neither a game nor an interface has to run. The first two tests walk through tables
 * of states, the others make single calls at the limits where a text is cut, rounded or replaced.
 * Line breaks, double spaces and bullets are part of what is compared.
 */
#include "game/buildings/BuildingPlacementRules.h"
#include "game/hud/shell/HudBuildDock.h"
#include "game/hud/shell/HudCoach.h"
#include "game/hud/shell/HudFounderSummary.h"
#include "game/hud/shell/HudQuestGuide.h"
#include "game/hud/shell/HudResidentTexts.h"
#include "game/residents/SettlerWorkFocus.h"

#include <gtest/gtest.h>

// What coach, dock and cards say.
namespace Vantreth
{
namespace
{
using enum PlacementPreviewState;
using Duty = SettlerWorkFocus;

TEST(HudTexts, CoachAndDockTellWhatLiesUnderTheFinger)
{
    // Missing is the reason why the building cannot be paid for or begun yet; empty means that
    // nothing is lacking. Coach and Dock hold what follows the building's name in the two places.
    const struct
    {
        PlacementPreviewState Site;
        int Obstacles;
        bool IsTouching;
        const char *Missing, *Coach, *Dock;
    } cases[] = {
        {Clear, 0, false, "", " - GREEN SITE\nTap or drag on land. Buildings never overlap.",
         "Green footprint  •  Tap or drag on land  •  Cancel"},
        {Clear, 0, true, "", " - GREEN SITE\nRelease to place. Buildings never overlap.",
         "Green footprint  •  Release to place  •  Cancel"},
        {AutoClear, 0, false, "", " - GOLD SITE CLEARS 1\nTap or drag here. Cleared resources are salvaged.",
         "Gold footprint  •  Clears 1 obstacle  •  Tap or drag"},
        {AutoClear, 2, true, "", " - GOLD SITE CLEARS 2\nRelease to place. Cleared resources are salvaged.",
         "Gold footprint  •  Clears 2 obstacles  •  Release"},
        {Nearby, 0, false, "", " - BLUE ASSISTED SITE\nTap or drag to use the nearest clear ground.",
         "Blue footprint  •  Nearest clear site  •  Tap or drag"},
        {Nearby, 0, true, "", " - BLUE ASSISTED SITE\nRelease to use the nearest clear ground.",
         "Blue footprint  •  Nearest clear site  •  Release"},
        {Blocked, 0, false, "", " - RED SITE BLOCKED\nMove away from water or another building.",
         "Red footprint  •  Move to dry clear ground  •  Cancel"},
        {Blocked, 0, true, "Needs 8 wood and 8 stone. Gather more, then place it.",
         " - MORE SUPPLIES NEEDED\nNeeds 8 wood and 8 stone. Gather more, then place it.",
         "Needs 8 wood and 8 stone  •  Cancel"},
        {Blocked, 0, false, PlacementRules::StockpileFirst,
         " - MORE SUPPLIES NEEDED\nBuild a Stockpile first, or nobody can gather much.",
         "Build a Stockpile first  •  Cancel"},
        {None, 0, false, "", "\nTap or drag onto any dry land.", "Tap or drag any dry land  •  Auto-clear  •  Cancel"},
    };
    // In the rows with a reason, that reason replaces the advice about the red site. The coach
    // shows it whole, the dock keeps its first clause: "Needs 8 wood and 8 stone. Gather more,
    // then place it." ends at the full stop, the Stockpile text at its comma. A site that clears 0
    // obstacles is still announced as clearing 1.
    for (const auto& now : cases)
    {
        EXPECT_EQ(
            HudCoach::PlacementText(BuildingKind::Stockpile, now.Site, now.Obstacles, now.IsTouching, now.Missing),
            std::string("PLACING STOCKPILE") + now.Coach);
        // Moving a building changes the first word and nothing else, so both runs share the
        // expected rest.
        for (const bool isMoving : {false, true})
            EXPECT_EQ(HudBuildDock::DockText(BuildingKind::Farm, isMoving, now.Site, now.Obstacles, now.IsTouching,
                                             now.Missing),
                      std::string(isMoving ? "MOVING" : "PLACING") + " FARM PLOT\n" + now.Dock);
    }
}

TEST(HudTexts, TheHintOfAResidentFollowsLessonAndDuty)
{
    // The lesson goes before the duty: stone duty at stage 3 still says to tap a tree, and wood
    // duty at stage 4 gives way to the shelter. Wood duty shows at stage 3, where the lesson asks
    // for wood anyway. From stage 8 the hint is about free orders.
    const struct
    {
        int Stage;
        Duty Focus;
        const char* Hint;
    } cases[] = {
        {0, Duty::None, "BEGIN THE TUTORIAL\n"},
        {1, Duty::None, "MEET YOUR RESIDENT\n"},
        {2, Duty::None, "BUILD A STOCKPILE\n"},
        {3, Duty::None, "TAP A TREE\n"},
        {3, Duty::Stone, "TAP A TREE\n"},
        {3, Duty::Wood, "WOOD DUTY ACTIVE - BREAKS AUTO\n"},
        {4, Duty::Wood, "BUILD A SHELTER\n"},
        {5, Duty::None, "TALK OR GIVE FOOD\n"},
        {6, Duty::None, "TRY THE TIME BUTTON\n"},
        {7, Duty::None, "OPEN OPTIONAL TASKS\n"},
        {8, Duty::None, "SELECTED - TAP A TARGET\n"},
        {28, Duty::Farming, "FARMING DUTY ACTIVE - BREAKS AUTO\nTap a new target or use STOP DUTY below."},
    };
    // Comparing beginnings leaves the second line of most hints free to change; the farming row
    // fixes both. The stage is printed because the rows share one assertion.
    for (const auto& now : cases)
        EXPECT_TRUE(HudResidentTexts::OrderHint(now.Stage, now.Focus, false).starts_with(now.Hint)) << now.Stage;
    EXPECT_TRUE(HudResidentTexts::OrderHint(3, Duty::None, true).starts_with("TAP THE GLOWING TREE\n"));

    // Stage 12 gets one short line, stage 13 adds needs and home. The activity is trimmed, and the
    // text for having no work turns into "Ready". Food of 41.2 is shown as 42, so needs are
    // rounded up; a blank home counts as none.
    EXPECT_EQ(HudResidentTexts::Details(12, " no priority work available ", 41.2f, 50, 60, "Shelter 1", Duty::Wood),
              "Ready  -  Wood Duty");
    EXPECT_EQ(HudResidentTexts::Details(13, "Chopping wood", 41.2f, 50, 60, " ", Duty::None),
              "Chopping wood\nFood 42%  -  Water 50%  -  Energy 60%\nHome: Needs a home  -  Free to choose work");
}

TEST(HudTexts, ActionsNameThePersonAndThePrice)
{
    using namespace HudResidentTexts;
    // Capitals must also work beyond ASCII, as for the Ł. Eleven characters fit with their space.
    // A longer name is cut to its first word, and a single long word to ten letters and two dots,
    // twelve characters in all.
    EXPECT_EQ(CompactName(" Łucja Maria "), "ŁUCJA MARIA");
    EXPECT_EQ(CompactName("Bartholomew X"), "BARTHOLOMEW") << "thirteen letters are too many for a button";
    EXPECT_EQ(CompactName("Maximilianakowalk"), "MAXIMILIAN..");
    EXPECT_EQ(CompactName(" "), "RESIDENT");
    // With no second name the player listens to the resident; with one, the button names that
    // person instead. A locked button never counts down to zero: 0 seconds left still reads "1s".
    EXPECT_EQ(Talk("Ada", "", true, 0), "LISTEN TO ADA\nFree - Build trust");
    EXPECT_EQ(Talk("Ada", "Rowan", true, 0), "TALK TO ROWAN\nFree - Build bond");
    EXPECT_EQ(Talk("Ada", "Rowan", false, 0), "TALK IN 1s\nGive them space");
    EXPECT_EQ(GiveFood("Ada", false, false), "GIVE FOOD LOCKED\nNeed 1 food");
    EXPECT_EQ(GiveFood("Ada", true, true), "GIVE ADA FOOD\nPrepared meal - Trust");
    EXPECT_EQ(JobEntry(Duty::Water), "STOP WATER DUTY\nReturn to flexible work");
    EXPECT_EQ(DeliveryHint(" "), "DELIVERY BLOCKED - TAP HERE TO FIX\nStorage needs attention");
    EXPECT_EQ(PortraitHint(""), "UNIQUE FRONTIER RESIDENT\nCLOSE OR DRAG TO RETURN - JOB CONTINUES");
    // A description that is too long loses whole words. The 47 letters stay, while "green eyes"
    // goes completely instead of ending in half a word.
    EXPECT_EQ(PortraitHint(std::string(47, 'a') + " green eyes"),
              std::string(47, 'A') + "\nCLOSE OR DRAG TO RETURN - JOB CONTINUES");

    // A first argument of 0 leaves the bond out, although 40 is passed. The bond is rounded down,
    // 57.9 to 57, and capped at 100.
    EXPECT_EQ(HudFounderSummary::HeaderText(0, 40, true), "SETTLERS  -  READY FOR YOUR FIRST STEP");
    EXPECT_EQ(HudFounderSummary::HeaderText(4, 57.9f, true), "SETTLERS  -  BOND 57%  -  TAP A NAME");
    EXPECT_EQ(HudFounderSummary::HeaderText(4, 130, true), "SETTLERS  -  BOND 100%  -  TAP A NAME");
}

TEST(HudTexts, TheGuideNamesTheOneStepThatHelps)
{
    // Full storage takes the place of the step that stage 1 would name.
    EXPECT_EQ(HudQuestGuide::Caption(0, false, false), "PLACE STOCKPILE");
    EXPECT_EQ(HudQuestGuide::Caption(11, false, true), "SHOW BUILD PLAN");
    EXPECT_EQ(HudQuestGuide::Caption(1, true, false), "STORAGE FULL  /  OPEN STOCKPILE");
    EXPECT_EQ(HudQuestGuide::Caption(13, false, false), "SHOW NEXT STEP");
}
}
}
