/*
 * Plays a whole colony through touches, mouse, wheel and keys, and reads the result from the
 * camera frame, the sound level and the world. Start boots a game from whatever is saved, so a
 * test can destroy the running game and call it again to see what outlived the restart. Between
 * the last change and that end, some seconds must be played for the colony to save itself.
 */
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/save/VantrethSaveService.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct RunningColonyTest : testing::Test, PlayedGame
{
    VantrethGame& Start()
    {
        VantrethGame& game = SmallColony::CreateRoot();
        SmallColony::Boot(game);
        // The interface settles in its first seconds.
        Play(6);
        return game;
    }
    // The frame is read through without a check, so this may be called only once the game has been
    // started.
    static CameraFrame FrameOf(const VantrethGame& game) { return *game.CameraController->CaptureWorldFrame(); }
};
}

TEST_F(RunningColonyTest, TheViewAndTheSoundAreAsTheyWereAfterARestart)
{
    VantrethGame* game = &Start();
    const CameraFrame first = FrameOf(*game);
    const Vector2 middle(640, 360);
    Touch(middle);
    Move(middle + Vector2(60, 0));
    Move(middle + Vector2(160, 40));
    Lift(middle + Vector2(160, 40));
    EXPECT_NE(FrameOf(*game).FocusX, first.FocusX);
    // Two fingers begin 100 apart. The second ends 140 across and 60 up or down from the first,
    // about 152 away and at a slant, so one gesture changes both zoom and yaw. Spreading them
    // makes the zoom value smaller.
    Touch(middle, 1);
    Touch(middle + Vector2(100, 0), 2);
    Move(middle + Vector2(140, 60), 2);
    Lift(middle + Vector2(140, 60), 2);
    Lift(middle, 1);
    EXPECT_LT(FrameOf(*game).Zoom, first.Zoom);
    EXPECT_NE(FrameOf(*game).Yaw, first.Yaw);

    const CameraFrame touched = FrameOf(*game);
    Touch(middle, InputEvent::Mouse);
    Move(middle - Vector2(0, 60), InputEvent::Mouse);
    Lift(middle - Vector2(0, 60), InputEvent::Mouse);
    EXPECT_NE(FrameOf(*game).FocusZ, touched.FocusZ);
    Wheel(-2, middle);
    // Turning the wheel by -2 moves the view away, by 0.9 for each step.
    EXPECT_NEAR(FrameOf(*game).Zoom, touched.Zoom + 1.8f, 0.001);
    HoldKey(Key::Q, 0.5);
    EXPECT_NEAR(FrameOf(*game).Yaw, touched.Yaw - 25, 1);
    game->Audio->CycleEffectsLevel();

    // The colony is saved by itself soon afterwards.
    const CameraFrame left = FrameOf(*game);
    Play(3);
    game->Object().Destroy();
    Frame();
    game = &Start();
    // These are compared exactly: saving and loading must not round the view.
    EXPECT_EQ(FrameOf(*game).FocusX, left.FocusX);
    EXPECT_EQ(FrameOf(*game).FocusZ, left.FocusZ);
    EXPECT_EQ(FrameOf(*game).Zoom, left.Zoom);
    EXPECT_EQ(FrameOf(*game).Yaw, left.Yaw);
    EXPECT_EQ(game->Audio->EffectsLevel(), 0);
}

TEST_F(RunningColonyTest, WhatBeginsOnTheInterfaceDoesNotMoveTheWorld)
{
    VantrethGame& game = Start();
    const Vector2 stockBar(100, 45), ground(640, 360);
    // Touches and the interface count the height from opposite edges of a screen 720 high, hence
    // the subtraction.
    ASSERT_TRUE(game.Hud->IsPointerOverUi(stockBar.x, 720 - stockBar.y));
    ASSERT_FALSE(game.Hud->IsPointerOverUi(ground.x, 720 - ground.y));
    const CameraFrame before = FrameOf(game);

    // Where a finger goes down decides whom it belongs to. This one stays with the interface even
    // when it is dragged across open ground.
    Touch(stockBar);
    Move(ground);
    Move(ground + Vector2(80, 0));
    Lift(ground + Vector2(80, 0));
    Touch(ground, 1);
    // A finger that began on the stock bar is no partner for the one on the ground, so the two
    // neither zoom nor turn the view.
    Touch(stockBar, 2);
    Move(stockBar + Vector2(0, 200), 2);
    Lift(stockBar + Vector2(0, 200), 2);
    Lift(ground, 1);
    Wheel(2, stockBar);
    EXPECT_EQ(FrameOf(game).FocusX, before.FocusX);
    EXPECT_EQ(FrameOf(game).Zoom, before.Zoom);
    EXPECT_EQ(FrameOf(game).Yaw, before.Yaw);
}

TEST_F(RunningColonyTest, ASavedRoofPlanIsBuiltAndStays)
{
    const int id = WorldGrid::ToTileId({30, 30});
    {
        VantrethSaveData record;
        record.Seed = 12345;
        record.TutorialStage = BeginnerTutorialSystem::CompleteStage;
        record.RoofPlans.push_back({id, 0.25f, "somebody"});
        ASSERT_TRUE(VantrethSaveService::Save(record));
    }
    VantrethGame* game = &Start();
    // The founders see to it themselves.
    EXPECT_TRUE(Until([&] { return game->World->HasBuiltRoof(id); }, 60));
    Play(3);
    game->Object().Destroy();
    Frame();
    game = &Start();
    EXPECT_TRUE(game->World->HasBuiltRoof(id));
    // Once built, the roof is saved as a roof and no longer as a plan. Otherwise the restart would
    // leave it to be built again.
    EXPECT_EQ(game->World->PendingRoofCount(), 0);
}
