/*
 * Checks HUD rules as plain functions: numbers and flags go in, and a scale, a position, a text or
 * a yes or no comes out, without the tests setting up a scene or a window. Screen sizes run
 * through one parameterised test, the other rules through small tables or direct calls. The tests
 * share no state, so their order does not matter. Expected values are written out as literals, so
 * whoever changes a constant in a rule has to change it here too.
 */
#include "game/Engine.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudResources.h"
#include "game/hud/shell/HudStages.h"
#include "game/residents/SettlerWorkFocus.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ScreenCase
{
    const char* Name;
    int Width;
    int Height;
    Rect SafeArea;
    float Scale;
    HudLayout::Resolution Canvas;
    // For the phone with a cut-out, 100 pixels / 1.5 make 66.67 units. Its safe area is 2300 wide
    // from x = 100, so it ends at 2400, the screen's edge, and the right inset stays 0.
    float LeftInset;
};

class HudScreenTest : public testing::TestWithParam<ScreenCase>
{};

TEST_P(HudScreenTest, TheWholeCanvasFitsIntoTheUsablePartOfTheScreen)
{
    const ScreenCase& screen = GetParam();
    // The scale may differ a little because the table rounds it to four decimals; the canvas below
    // is compared exactly, in whole units.
    EXPECT_NEAR(HudLayout::ResponsiveSafePanelScale(screen.Width, screen.Height, screen.SafeArea), screen.Scale, 1e-4f);
    const auto canvas = HudLayout::ResponsiveReferenceResolution(screen.Width, screen.Height, screen.SafeArea);
    EXPECT_EQ(canvas.Width, screen.Canvas.Width);
    EXPECT_EQ(canvas.Height, screen.Canvas.Height);
    const auto insets = HudLayout::ResponsiveSafeAreaInsets(screen.Width, screen.Height, screen.SafeArea);
    EXPECT_NEAR(insets.Left, screen.LeftInset, 0.01f);
    EXPECT_NEAR(insets.Right, 0, 0.01f);
}

INSTANTIATE_TEST_SUITE_P(
    Screens, HudScreenTest,
    testing::Values(ScreenCase{"desktop", 1920, 1080, {0, 0, 1920, 1080}, 1.5f, {1280, 720}, 0},
                    ScreenCase{"phone with a cut-out", 2400, 1080, {100, 0, 2300, 1080}, 1.5f, {1600, 720}, 66.67f},
                    ScreenCase{"tablet", 2048, 1536, {0, 0, 2048, 1536}, 1.6f, {1280, 960}, 0},
                    ScreenCase{"phone held upright", 1080, 2400, {0, 60, 1080, 2244}, 1.2558f, {860, 1911}, 0},
                    ScreenCase{"tablet held upright", 1536, 2048, {0, 0, 1536, 2048}, 1.6f, {960, 1280}, 0},
                    ScreenCase{"no safe area reported", 1280, 720, {0, 0, 0, 0}, 1, {1280, 720}, 0},
                    ScreenCase{"safe area beyond the screen", 1280, 720, {2000, 0, 500, 720}, 1, {1280, 720}, 0}),
    [](const auto& test) {
        // GoogleTest accepts letters, digits and underscores in a parameter's name, so "phone with
        // a cut-out" becomes "phone_with_a_cut_out". Two names must not become equal this way, as
        // test names have to be unique.
        std::string name = test.param.Name;
        for (char& letter : name)
            if (!std::isalnum(static_cast<unsigned char>(letter))) letter = '_';
        // The cast above matters for letters beyond ASCII: std::isalnum is undefined for a
        // negative char.
        return name;
    });

TEST(HudRules, TheLandBetweenTheFirstButtonsBelongsToTheWorld)
{
    // Probes one height, y = 640 on a 1280 x 720 canvas, so that x, the stage and the build
    // button's visibility alone decide. At stage 5 a tap at x = 500 falls between the buttons and
    // goes to the world; at stage 12 the same point belongs to the dock.
    const auto hit = [](float x, int stage, bool buildVisible) {
        return HudLayout::IsWithinFirstHourDockHit(x, 640, 1280, 720, stage, false, buildVisible);
    };
    EXPECT_TRUE(hit(500, 12, true));
    EXPECT_FALSE(hit(500, 5, true));
    EXPECT_FALSE(hit(30, 5, false)) << "a hidden button gives its place back";
    EXPECT_TRUE(hit(1000, 5, false));
    EXPECT_FALSE(hit(1000, 13, true)) << "later the bar is whole and has a rule of its own";
}

TEST(HudRules, WhatStandsBelowTheStockLeavesRoomForEachOther)
{
    struct Case
    {
        float Bar, Root;
        bool Journal, Trail;
        float AccountTop, TrailLeft, AmbientLeft, AmbientTop;
    };
    for (const Case& c :
         {Case{532, 1280, false, false, 18, 415, 410, 78}, Case{937, 1280, false, false, 88, 415, 410, 146},
          Case{937, 1405, false, false, 18, 415, 472.5f, 78}, Case{532, 1280, true, true, 18, 466, 456, 146},
          Case{532, 1560, true, false, 18, 466, 550, 78}})
    {
        // A bar of 937 on a root of 1280 pushes the account from 18 down to 88 and the ambient
        // readout from 78 to 146; a root of 1405 has room again. There the readout also moves
        // right by half of the added width: 410 + 125 / 2 = 472.5. An open journal shifts the
        // trail from 415 to 466.
        const auto places = HudLayout::PlaceBelowResourceBar(c.Bar, c.Root, c.Journal, c.Trail);
        EXPECT_EQ(places.AccountTop, c.AccountTop);
        EXPECT_EQ(places.AccountRight, c.AccountTop == 18 ? 322 : 374);
        EXPECT_EQ(places.TrailWatchLeft, c.TrailLeft);
        EXPECT_EQ(places.AmbientLeft, c.AmbientLeft);
        EXPECT_EQ(places.AmbientTop, c.AmbientTop);
    }
}

TEST(HudRules, NumbersStayShort)
{
    const std::pair<int, const char*> cases[] = {{-5, "0"},         {999, "999"},      {1000, "1.0K"},
                                                 {1234, "1.2K"},    {9999, "10.0K"},   {10000, "10K"},
                                                 {999999, "1000K"}, {1000000, "1.0M"}, {12345678, "12M"}};
    // Negative amounts show as 0. One decimal is kept below ten thousand, none from there on, and
    // rounding comes after the unit is chosen: 9999 gives "10.0K" and 999999 gives "1000K", not
    // "1.0M".
    for (const auto& [value, text] : cases) EXPECT_EQ(HudResources::CompactNumber(value), text);
    // Names are trimmed and put in capitals, and an empty name falls back to a general word.
    EXPECT_EQ(HudResources::ResourceCounterText("wood ", 1234, 3), "WOOD  1.2K  +3");
    EXPECT_EQ(HudResources::ResourceCounterText("", 8, 2), "RESOURCE  8  +2");
}

TEST(HudRules, TheStorageReadoutWarnsBeforeStorageIsFull)
{
    EXPECT_EQ(HudResources::StorageCapacityText(0, 0, 140), "STORAGE NEEDED\nTAP TO BUILD");
    EXPECT_EQ(HudResources::StorageCapacityText(1, 20, 140), "STORAGE\n20 / 140  USED");
    EXPECT_EQ(HudResources::StorageCapacityText(1, 140, 140), "STORAGE FULL\n140 / 140  USED");
    EXPECT_EQ(HudResources::StorageCapacityText(3, 1190, 1240), "STORAGE\n1190 / 1240  USED");
    // The warning starts at 85 percent: 119 / 140 is exactly 0.85, 118 / 140 is 0.843. The text is
    // a separate matter: 1190 of 1240 is 96 percent and still reads plain "STORAGE".
    EXPECT_TRUE(HudResources::IsStorageNearFull(119, 140));
    EXPECT_FALSE(HudResources::IsStorageNearFull(118, 140));
}

TEST(HudRules, ALessonThatBeginsClosesTheResidentsCardOnce)
{
    using enum Lesson;
    // The first two arguments are the lesson before and the lesson now; equal ones mean that
    // nothing has begun, so the card stays open.
    const auto clears = HudStages::ShouldClearResidentSelectionOnGuidedTransition;
    EXPECT_FALSE(clears({}, Storage, true, false, false)) << "not right after loading";
    EXPECT_TRUE(clears(Introduction, Storage, true, false, false));
    EXPECT_FALSE(clears(Storage, Storage, true, false, false));
    EXPECT_FALSE(clears(Introduction, Storage, true, true, false)) << "a close-up goes on";
    EXPECT_TRUE(clears(Trust, TimeControl, true, true, false)) << "but not into the late lessons";
    EXPECT_FALSE(clears(Trust, TimeControl, true, false, true));
}

TEST(HudRules, TheResidentsCardIsAsHighAsItsActionsNeed)
{
    const auto height = [](int stage, bool jobs, bool care, SettlerWorkFocus focus) {
        return HudStages::ResidentActionPanelHeight(stage, jobs, care, false, focus, false, false);
    };
    // Sums keep the base height and its additions apart. Stage 5 with care needs 160 + 80 = 240,
    // stage 13 starts from 240, and a running duty there raises the addition from 80 to 120. The
    // jobs page has one height of its own, 493.
    EXPECT_EQ(height(3, false, false, SettlerWorkFocus::None), 160);
    EXPECT_EQ(height(5, false, true, SettlerWorkFocus::None), 160 + 80);
    EXPECT_EQ(height(13, false, false, SettlerWorkFocus::None), 240 + 80);
    EXPECT_EQ(height(13, false, false, SettlerWorkFocus::Wood), 240 + 120) << "the duty, and all else";
    EXPECT_EQ(height(13, true, false, SettlerWorkFocus::None), 493);
    EXPECT_EQ(height(3, true, false, SettlerWorkFocus::None), 160) << "no jobs page before there are jobs";
}
}
}
