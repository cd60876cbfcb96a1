/*
 * Checks that an animator chooses its state from a parameter, blends into it and writes the turn
 * of the bone below its object. The fixture hangs a tail under a dog, puts a clock moved by hand
 * in place of the real one and reads the tail's sideways angle after a frame. Time moves on in
 * AngleAfter alone, so its arguments add up to the time that has passed.
 */
#include "engine/animate/Animator.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
// A tail that wags from side to side once a second, and hangs while its owner stands.
struct AnimatorTest : testing::Test
{
    AnimatorTest() : Tail(SceneObject::Create("Tail", &SceneObject::Create("Dog"))), Dog(Tail.Parent()->Add<Animator>())
    {
        Time::Restart(&clock);
        Tail.SetLocalPosition({0, 1, 0});
        auto wag = std::make_shared<AnimationClip>();
        wag->Tracks = {{"Tail", {{0, FromEuler(0, -40, 0)}, {0.5f, FromEuler(0, 40, 0)}, {1, FromEuler(0, -40, 0)}}},
                       {"Second Tail", {{0, FromEuler(0, 90, 0)}}}};
        auto controller = std::make_shared<AnimatorController>();
        controller->States = {{"Walk", wag, {{"Moving", 1}}}, {"Idle", nullptr, {}}};
        Dog.Configure(nullptr, controller);
    }
    ~AnimatorTest() override
    {
        Scene::Current().Clear();
        Time::SetScale(1);
        // Time holds a pointer to the member clock, which dies after this body, so it is restarted
        // without it here.
        Time::Restart();
    }

    float AngleAfter(double seconds)
    {
        clock.Advance(seconds);
        Application::RunFrame();
        const float angle = ToEuler(Tail.LocalRotation()).y;
        // Brings 320 degrees back to -40, so that both sides of the swing compare by sign.
        return angle > 180 ? angle - 360 : angle;
    }

    ManualClock clock;
    SceneObject& Tail;
    Animator& Dog;
};
}

TEST_F(AnimatorTest, GoesFromStateToStateWithoutAJump)
{
    EXPECT_NEAR(AngleAfter(0.05), 0, 0.01f);
    EXPECT_EQ(Dog.StateName(), "Idle");
    Dog.Set("Moving", 1);
    // After 0.05 s the clip alone stands at -32, a tenth of the way from -40 to 40. The smaller
    // angle expected here shows the blend from the hanging tail.
    const float first = AngleAfter(0.05);
    EXPECT_EQ(Dog.StateName(), "Walk");
    EXPECT_TRUE(first < -5 && first > -20) << first;
    for (int i = 0; i < 9; ++i) AngleAfter(0.05);
    EXPECT_NEAR(AngleAfter(0.0), 40, 1);
    for (int i = 0; i < 10; ++i) AngleAfter(0.05);
    EXPECT_NEAR(AngleAfter(0.0), -40, 1) << "it begins anew";
    Dog.Speed = 2;
    // Five steps of 0.05 at double speed make 0.5 s of the clip, which is its other end at 40.
    for (int i = 0; i < 5; ++i) AngleAfter(0.05);
    EXPECT_NEAR(AngleAfter(0.0), 40, 1);
}

TEST_F(AnimatorTest, WritesItsBonesAnewEvenInAPause)
{
    Dog.Set("Moving", 1);
    const float angle = AngleAfter(0.1);
    Time::SetScale(0);
    Tail.SetLocal({0, 5, 0}, FromEuler(70, 0, 0), Vector3(2));
    EXPECT_NEAR(AngleAfter(0.1), angle, 0.01f);
    EXPECT_EQ(Tail.LocalPosition(), Vector3(0, 1, 0));
    EXPECT_EQ(Tail.LocalScale(), Vector3(2)) << "only place and turn are its own";
    EXPECT_FALSE(Dog.IsHuman());
}
