#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "game/camera/VantrethCameraController.h"
#include "tests/support/PlayedProgram.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Vantreth;

namespace
{
struct CameraControllerTest : testing::Test, PlayedProgram
{
    CameraControllerTest()
    {
        SetScreen(1000, 500);
        controller.SetWorldFrame({0, 0, 0}, 7, 0);
        controller.InspectionExited.Subscribe(controller, [this] { told += "exited "; });
        controller.WorldFrameChanged.Subscribe(controller, [this] { told += "changed "; });
    }

    std::string Told() { return std::exchange(told, ""); }
    // Where the middle of the picture meets the ground.
    Vector3 LookedAt() const
    {
        const Vector3 position = camera.Object().Position(), forward = camera.Object().Forward();
        return position - forward * (position.y / forward.y);
    }

    SceneObject& object = SceneObject::Create("Colony Camera");
    Camera& camera = object.Add<Camera>();
    VantrethCameraController& controller = object.Add<VantrethCameraController>();
    std::string told;
};
}

TEST_F(CameraControllerTest, AStartingFrameIsKeptWithinTheMap)
{
    controller.SetWorldFrame({30, 0, -40}, 20, -90);
    const std::optional<CameraFrame> frame = controller.CaptureWorldFrame();
    ASSERT_TRUE(frame);
    EXPECT_EQ(frame->FocusX, 24);
    EXPECT_EQ(frame->FocusZ, -24);
    EXPECT_EQ(frame->Zoom, 17);
    EXPECT_EQ(frame->Yaw, 270);
    EXPECT_EQ(Told(), "");

    controller.SetWorldFrame({0, 0, 0}, 7, std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(controller.CaptureWorldFrame()->Yaw, 45);
}

TEST_F(CameraControllerTest, TheGroundFollowsTheFinger)
{
    const Vector3 held = LookedAt();
    const Vector3 before = camera.ToScreen(held);
    controller.Pan(100, 50);
    const Vector3 after = camera.ToScreen(held);
    EXPECT_NEAR(after.x - before.x, 100, 0.1);
    EXPECT_NEAR(after.y - before.y, 50, 0.1);
    EXPECT_EQ(Told(), "changed ");

    for (int i = 0; i < 100; ++i) controller.Pan(-500, 10);
    EXPECT_EQ(controller.CaptureWorldFrame()->FocusX, 24);
    EXPECT_LT(controller.CaptureWorldFrame()->FocusZ, -5);
}

TEST_F(CameraControllerTest, AChainOfCloseUpsReturnsToTheFrameBeforeTheFirst)
{
    controller.Rotate(30);
    Told();
    SceneObject& walker = SceneObject::Create("Walker");
    walker.SetPosition({5, 0, 5});
    controller.FocusOn(&walker, 1.13f, 12);
    Play(3);
    EXPECT_NEAR(camera.Size, 1.13f, 0.02);
    controller.Rotate(80);
    controller.FocusOn(Vector3(-3, 0, 2), 2);
    Play(1);
    EXPECT_TRUE(controller.IsInspectionViewActive());
    // What is saved meanwhile is the world frame.
    EXPECT_EQ(controller.CaptureWorldFrame()->Zoom, 7);
    EXPECT_EQ(controller.CaptureWorldFrame()->Yaw, 30);
    EXPECT_EQ(Told(), "changed ");

    EXPECT_TRUE(controller.ExitInspectionToWorld());
    EXPECT_EQ(Told(), "exited changed ");
    Play(3);
    EXPECT_EQ(camera.Size, 7);
    EXPECT_NEAR(LookedAt().x, 0, 0.01);
    EXPECT_NEAR(LookedAt().z, 0, 0.01);
    EXPECT_FALSE(controller.ExitInspectionToWorld());
    EXPECT_EQ(Told(), "");
}

TEST_F(CameraControllerTest, ACloseUpLooksAsFarAsPeopleWalkButTheWorldDoesNot)
{
    controller.SetWorldFrame({24, 0, 0}, 7, 0);
    SceneObject& walker = SceneObject::Create("Walker");
    walker.SetPosition({27.5f, 0.62f, -29.5f});
    controller.FocusOn(&walker, 1.13f, 12);
    Play(3);
    const Vector3 body = camera.ToViewport(walker.Position());
    EXPECT_NEAR(body.x, 0.5f, 0.01f);
    EXPECT_NEAR(body.y, 0.5f, 0.01f);
    EXPECT_EQ(controller.CaptureWorldFrame()->FocusX, 24);

    controller.Pan(0, 0);
    EXPECT_EQ(controller.CaptureWorldFrame()->FocusX, 24);
    EXPECT_EQ(controller.CaptureWorldFrame()->FocusZ, -24);
}

TEST_F(CameraControllerTest, WhatLiesLowStaysInTheMiddleOfItsCloseUp)
{
    SceneObject& hearth = SceneObject::Create("Hearth");
    hearth.SetPosition({0, 0.2f, 0});
    controller.FocusOn(&hearth, 1.08f, 9, 0.2f);
    for (int i = 0; i < 3; ++i)
    {
        Play(4);
        EXPECT_NEAR(camera.ToViewport(hearth.Position()).y, 0.5f, 0.01f) << i;
    }
}

TEST_F(CameraControllerTest, ARunnerStaysInTheMiddleOfItsCloseUp)
{
    SceneObject& runner = SceneObject::Create("Runner");
    runner.SetPosition({0, 0.62f, 0});
    controller.FocusOn(&runner, 1.13f, 100);
    Play(2);
    for (int i = 0; i < 90; ++i)
    {
        runner.SetPosition(runner.Position() + Vector3(0.1f, 0, 0));
        Frame();
        const Vector3 body = camera.ToViewport(runner.Position());
        ASSERT_NEAR(body.x, 0.5f, 0.1f) << i;
        ASSERT_NEAR(body.y, 0.5f, 0.1f) << i;
    }
}

// Once a card lay over the well, whenever that stood to the right.
TEST_F(CameraControllerTest, WhoeverWorksStandsBesideTheMiddleOfItsCloseUp)
{
    constexpr float CardBegins = 0.71f;
    SceneObject& worker = SceneObject::Create("Worker");
    SceneObject& well = SceneObject::Create("Well");
    const auto across = [&](const SceneObject& thing) { return camera.ToViewport(thing.Position()).x; };
    for (const Vector3& way : {Vector3(1.2f, 0, 0), Vector3(-1.2f, 0, 0), Vector3(0, 0, 1.2f), Vector3(0, 0, -1.2f)})
    {
        SetScreen(1280, 720);
        well.SetPosition(way);
        controller.FocusOn(&worker, 1.13f, 100);
        controller.AimTowards(&well);
        Play(2);
        EXPECT_NEAR(across(worker) + across(well), 1, 0.01f);
        EXPECT_LT(across(well), CardBegins - 0.05f);
        EXPECT_NEAR(camera.Size, 1.13f, 0.01f);

        SetScreen(1080, 2400);
        Play(2);
        EXPECT_NEAR(across(worker), 0.5f, 0.12f) << "upright there is no room";
        controller.AimTowards(nullptr);
        Play(2);
        EXPECT_NEAR(across(worker), 0.5f, 0.01f);
    }
    // On its way there it is in the middle.
    well.SetPosition({4, 0, 0});
    controller.AimTowards(&well);
    Play(2);
    EXPECT_NEAR(across(worker), 0.5f, 0.01f);
}

TEST_F(CameraControllerTest, AFightStandsWhereNothingCoversItsCloseUp)
{
    const CoveredEdges edges{0.09f, 0.11f, 0.29f, 0.14f}, uprightEdges{0.05f, 0.3f, 0.05f, 0.11f};
    SceneObject& archer = SceneObject::Create("Archer");
    SceneObject& raider = SceneObject::Create("Raider");
    for (const Vector2& screen : {Vector2(1280, 720), Vector2(2340, 1080), Vector2(1080, 2400)})
        for (const Vector3& way : {Vector3(4.6f, 0, 0), Vector3(0, 0, 4.6f), Vector3(-3, 0, -3), Vector3(1, 0, 0)})
        {
            SetScreen(static_cast<int>(screen.x), static_cast<int>(screen.y));
            const CoveredEdges& covered = screen.x < screen.y ? uprightEdges : edges;
            raider.SetPosition(way);
            controller.FocusOn(&archer, 1.13f, 100, 0.5f);
            controller.ShowBeside(&raider, covered);
            Play(2);
            for (const SceneObject* fighter : {&archer, &raider})
                for (const float height : {0.0f, 0.9f})
                {
                    const Vector3 place = camera.ToViewport(fighter->Position() + Vector3(0, height, 0));
                    EXPECT_GT(place.x, covered.Left);
                    EXPECT_LT(place.x, 1 - covered.Right);
                    EXPECT_GT(place.y, covered.Bottom);
                    EXPECT_LT(place.y, 1 - covered.Top);
                }
            controller.ShowBeside(nullptr);
            Play(2);
            EXPECT_NEAR(camera.Size, 1.13f, 0.01f);
            EXPECT_NEAR(camera.ToViewport({0, 0.5f, 0}).x, 0.5f, 0.01f);
        }

    // What the player chooses counts, also when it is over.
    raider.SetPosition({4.6f, 0, 0});
    controller.ShowBeside(&raider, edges);
    Play(2);
    const float wide = camera.Size;
    controller.Zoom(0.5f);
    Play(2);
    EXPECT_NEAR(camera.Size, wide - 0.5f, 0.01f);
    controller.ShowBeside(&archer, edges);
    controller.ShowBeside(&raider, edges);
    Play(2);
    EXPECT_NEAR(camera.Size, wide - 0.5f, 0.01f) << "another opponent";
    controller.ShowBeside(nullptr);
    Play(2);
    EXPECT_NEAR(camera.Size, wide - 0.5f, 0.01f);
}

TEST_F(CameraControllerTest, ACloseUpZoomsUntilItsWorldBegins)
{
    const auto open = [&] {
        controller.FocusOn(Vector3(5, 0, 5), 1.13f);
        Play(3);
        Told();
    };
    open();
    controller.Zoom(5);
    Play(1);
    EXPECT_NEAR(camera.Size, 1.08f, 0.001f);
    controller.Zoom(-0.5f);
    Play(1);
    EXPECT_NEAR(camera.Size, 1.58f, 0.001f);
    EXPECT_TRUE(controller.IsInspectionViewActive());
    EXPECT_EQ(Told(), "") << "a close-up changes nothing that is saved";

    // One notch of the wheel leads back, upright.
    open();
    controller.Zoom(-0.9f);
    EXPECT_EQ(Told(), "exited changed ");
    Play(0.1);
    EXPECT_LT(camera.Size, 6);
    // On the way it changes only where the view arrives, and so does a finger that drags.
    controller.Zoom(-0.9f);
    EXPECT_LT(camera.Size, 6);
    Play(3);
    EXPECT_NEAR(camera.Size, 7.9f, 0.001f);
    EXPECT_NEAR(camera.Object().Forward().y, -0.788f, 0.001f);
    open();
    controller.ExitInspectionToWorld();
    Play(0.1);
    controller.Pan(10, 0);
    EXPECT_NEAR(camera.Size, 7.9f, 0.001f);

    // Nor does the next close-up take a frame on the way for the world's.
    open();
    controller.ExitInspectionToWorld();
    Play(0.1);
    open();
    controller.ExitInspectionToWorld();
    Play(3);
    EXPECT_NEAR(camera.Size, 7.9f, 0.001f);
}

TEST_F(CameraControllerTest, ADragLeavesACloseUpWithTheOldZoomWhereItIs)
{
    controller.FocusOn(Vector3(10, 0, 0), 1.13f);
    Play(3);
    controller.Pan(0, 0);
    EXPECT_EQ(camera.Size, 7);
    EXPECT_EQ(Told(), "exited changed ");
    EXPECT_NEAR(controller.CaptureWorldFrame()->FocusX, 10, 0.01);
    EXPECT_NEAR(camera.Object().Forward().y, -0.788, 0.001);
}

TEST_F(CameraControllerTest, ItFollowsForAWhileAndStaysWhenItsTargetIsGone)
{
    SceneObject& walker = SceneObject::Create("Walker");
    // It follows even while the game is paused.
    Time::SetScale(0);
    controller.FocusOn(&walker, 2, 5);
    Play(1);
    walker.SetPosition({6, 0, 0});
    Play(3);
    EXPECT_NEAR(LookedAt().x, 6, 0.05);
    walker.Destroy();
    Play(1);
    EXPECT_TRUE(controller.IsInspectionViewActive());
    EXPECT_NEAR(LookedAt().x, 6, 0.05);
    EXPECT_EQ(Told(), "");
}

TEST_F(CameraControllerTest, FramesAPairByItsDistance)
{
    SceneObject& actor = SceneObject::Create("Actor");
    SceneObject& target = SceneObject::Create("Target");
    actor.SetPosition({2, 0, 0});
    target.SetPosition({-2, 3, 0});
    controller.FrameInteraction(&actor, &target);
    EXPECT_EQ(Told(), "changed ");
    Play(3);
    EXPECT_NEAR(camera.Size, 4 * 0.38f + 4.8f, 0.001);
    controller.FrameInteraction(&actor, nullptr);
    EXPECT_EQ(Told(), "");
}

TEST_F(CameraControllerTest, APairStandsWhereNothingCoversIt)
{
    SceneObject& actor = SceneObject::Create("Actor");
    SceneObject& target = SceneObject::Create("Target");
    // Side by side, one behind the other, far apart, and at the rim of the map, where the view can't follow.
    for (const auto& [from, to] : {std::pair(Vector3(0, 0, 0), Vector3(4, 0, 0)),
                                   {{0, 0, 0}, {0, 0, -6}},
                                   {{-9, 0, 2}, {9, 0, -3}},
                                   {{25, 0, 28}, {29, 0, 24}},
                                   {{-29, 0, -29}, {-26, 0, -29}}})
    {
        actor.SetPosition(from);
        target.SetPosition(to);
        controller.FrameInteraction(&actor, &target, {0.1f, 0.1f, 0.3f, 0.15f});
        Play(3);
        for (const Vector3& foot : {from, to})
            for (const float height : {0.0f, 2.7f})
            {
                const Vector3 point = camera.ToScreen(foot + Vector3(0, height, 0));
                EXPECT_TRUE(point.x > 100 && point.x < 700 && point.y > 75 && point.y < 450)
                    << from.x << ": " << point.x << ", " << point.y;
            }
    }
}

TEST_F(CameraControllerTest, WhereAPairIsTooWideForTheScreenTheTargetIsShown)
{
    SetScreen(450, 1000);
    SceneObject& actor = SceneObject::Create("Actor");
    SceneObject& target = SceneObject::Create("Target");
    actor.SetPosition({-12, 0, 12});
    target.SetPosition({12, 0, -12});
    controller.FrameInteraction(&actor, &target);
    Play(3);
    const Vector3 point = camera.ToScreen(target.Position());
    EXPECT_TRUE(point.x > 100 && point.x < 350 && point.y > 200 && point.y < 800) << point.x << ", " << point.y;
    EXPECT_LT(camera.Size, 8);
}

TEST_F(CameraControllerTest, OnlyASoundSavedFrameIsOpened)
{
    struct Case
    {
        bool Has;
        float X, Z, Zoom, Yaw;
        bool IsValid;
    };
    const float nothing = std::numeric_limits<float>::quiet_NaN();
    const Case cases[] = {
        {true, 24.005f, 0, 7, 45, true},  {false, 0, 0, 7, 45, false},     {true, 30, 0, 7, 45, false},
        {true, 0, 0, 0.5f, 45, false},    {true, 0, 0, 17.1f, 45, false},  {true, nothing, 0, 7, 45, false},
        {true, 0, 0, nothing, 45, false}, {true, 0, 0, 7, nothing, false},
    };
    for (const Case& c : cases)
        EXPECT_EQ(VantrethCameraController::IsSavedWorldFrameValid(c.Has, c.X, c.Z, c.Zoom, c.Yaw), c.IsValid)
            << c.X << " " << c.Zoom;

    EXPECT_EQ(VantrethCameraController::StartingWorldZoomForStage(12), 6.25f);
    EXPECT_EQ(VantrethCameraController::StartingWorldZoomForStage(13), 7.15f);
    const Vector3 middle = VantrethCameraController::StartingWorldFocusForStage(12, {1, 0, 1}, {2, 5, 0}, {4, 5, 2});
    EXPECT_EQ(middle, Vector3(3, 0, 1));
}
