/*
 * Feeds raw events into Input and checks what the game reads frame by frame. Events wait in a
 * queue until a frame runs, and the helpers that return text run one frame per call, so
 * consecutive expectations describe consecutive frames. The tests cover spreading quick events
 * over frames, events used by the interface, text focus and the loss of the window.
 */
#include "engine/input/Input.h"
#include "engine/core/Application.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
class InputTest : public testing::Test
{
protected:
    // Input and Application are global, so whatever a test leaves queued, held or focused would
    // otherwise leak into the next.
    ~InputTest() override
    {
        Input::Reset();
        Application::End();
    }

    static void Finger(int finger, InputKind kind, float x = 0, float y = 0)
    {
        InputEvent event;
        event.Kind = kind;
        event.Finger = finger;
        event.Position = Vector2(x, y);
        Input::Feed(event);
    }
    static void Mouse(InputKind kind, float x = 0, float y = 0) { Finger(InputEvent::Mouse, kind, x, y); }
    static void Press(Key key, InputKind kind)
    {
        InputEvent event;
        event.Kind = kind;
        event.Key = key;
        Input::Feed(event);
    }

    // One letter for each finger's phase: began, moved, stationary, ended, cancelled.
    static std::string Phases()
    {
        Application::RunFrame();
        std::string text;
        // The number of the phase picks the letter, so the string depends on the order of the
        // values in TouchPhase.
        for (const Touch& touch : Input::Touches()) text += "bmsec"[static_cast<int>(touch.Phase)];
        return text;
    }
    // Runs a frame, then names the states of the left button in it, followed by the mouse's x.
    static std::string LeftButton()
    {
        Application::RunFrame();
        std::string text;
        if (Input::IsPressed(MouseButton::Left)) text += "pressed ";
        if (Input::IsHeld(MouseButton::Left)) text += "held ";
        if (Input::IsReleased(MouseButton::Left)) text += "released ";
        return text + std::to_string(static_cast<int>(Input::MousePosition().x));
    }
};
}

TEST_F(InputTest, WhatAFingerDoesAtOnceIsSpreadOverFramesAndNothingIsLost)
{
    Finger(0, InputKind::Press, 10);
    Finger(0, InputKind::Move, 40);
    Finger(0, InputKind::Move, 90);
    Finger(0, InputKind::Release, 90);
    Finger(0, InputKind::Press, 5);
    // One change of phase per frame: the press at 10, then both moves together at 90, then the
    // release. The second press has to wait for the fourth frame.
    EXPECT_EQ(Phases(), "b");
    EXPECT_EQ(Input::Touches()[0].Position.x, 10);
    EXPECT_EQ(Phases(), "m");
    EXPECT_EQ(Input::Touches()[0].Position.x, 90);
    EXPECT_EQ(Phases(), "e");
    EXPECT_EQ(Phases(), "b");
    EXPECT_EQ(Phases(), "s");

    // Two fingers do not wait for each other.
    Finger(1, InputKind::Press);
    Finger(0, InputKind::Move, 7);
    EXPECT_EQ(Phases(), "mb");
}

TEST_F(InputTest, TheMousePressesWhereItStoodAndMovesAfterwards)
{
    Mouse(InputKind::Move, 10);
    Mouse(InputKind::Press, 10);
    Mouse(InputKind::Move, 50);
    Mouse(InputKind::Release, 50);
    // The move to 50 waits a frame, otherwise the press would seem to happen at 50 and hit
    // something else. The release waits for one more.
    EXPECT_EQ(LeftButton(), "pressed held 10");
    EXPECT_EQ(LeftButton(), "held 50");
    EXPECT_EQ(LeftButton(), "released 50");
    EXPECT_EQ(LeftButton(), "50");
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, AnInterfaceKeepsWhatItUsesFromTheWorld)
{
    // Static, so that the lambda reads it without a capture and it outlives this function. It is
    // assigned separately because an initializer would run only once if the test is repeated.
    static bool uses;
    uses = true;
    Application::AddStep(FrameStep::UiEvents, [] {
        if (uses)
            for (InputEvent& event : Input::Events()) Input::Use(event);
    });
    InputEvent wheel;
    wheel.Kind = InputKind::Wheel;
    wheel.Wheel = 2;

    Input::Feed(wheel);
    Mouse(InputKind::Press);
    Finger(3, InputKind::Press);
    Press(Key::Escape, InputKind::KeyDown);
    EXPECT_EQ(LeftButton(), "0");
    EXPECT_EQ(Input::Wheel(), 0);
    EXPECT_FALSE(Input::IsPressed(Key::Escape));
    ASSERT_EQ(Input::Touches().size(), 1u);
    // A used finger stays in the list, only marked, while the used button, wheel and key are
    // hidden altogether.
    EXPECT_TRUE(Input::Touches()[0].BeganOverUi);

    uses = false;
    Input::Feed(wheel);
    Finger(4, InputKind::Press);
    Mouse(InputKind::Release);
    // The press was used, so its release is kept from the game too, although nobody uses that
    // event.
    EXPECT_EQ(LeftButton(), "0");
    EXPECT_EQ(Input::Wheel(), 2);
    // The mark is set when the finger goes down and stays with it, whatever the interface does
    // later.
    EXPECT_TRUE(Input::Touches()[0].BeganOverUi);
    EXPECT_FALSE(Input::Touches()[1].BeganOverUi);

    // The key is still held and sent again.
    InputEvent held;
    held.Kind = InputKind::KeyDown;
    held.Key = Key::Escape;
    held.IsRepeat = true;
    Input::Feed(held);
    Application::RunFrame();
    // A repeat is not a new press, so the key that closed something in the interface does not act
    // in the world as well.
    EXPECT_FALSE(Input::IsPressed(Key::Escape));
}

TEST_F(InputTest, KeysReadAsUpWhileSomebodyTypes)
{
    // Only the addresses matter: they tell which field holds the focus.
    const int field = 0, next = 0;
    Input::FocusText(&field);
    Press(Key::Q, InputKind::KeyDown);
    Application::RunFrame();
    EXPECT_FALSE(Input::IsPressed(Key::Q));
    // The event itself still arrives, since the field has to read it.
    EXPECT_EQ(Input::Events().size(), 1u);

    // The field that lost the focus to the next one must not end that one's typing.
    Input::FocusText(&next);
    Input::BlurText(&field);
    EXPECT_TRUE(Input::IsTyping());
    Input::BlurText(&next);
    // The key was never released, so it reads as held as soon as the typing ends.
    EXPECT_TRUE(Input::IsHeld(Key::Q));
}

TEST_F(InputTest, LosingTheWindowCancelsPointersWithoutAClick)
{
    Finger(0, InputKind::Press);
    Mouse(InputKind::Press);
    Press(Key::E, InputKind::KeyDown);
    Input::ReleaseAll();
    // The queued press is still delivered. In the next frame the button is up without ever having
    // been "released", which would count as a click.
    EXPECT_EQ(LeftButton(), "pressed held 0");
    EXPECT_EQ(LeftButton(), "0");
    EXPECT_FALSE(Input::IsHeld(Key::E));
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Cancelled);
    // What the platform tells about the lost finger afterwards means nothing.
    Finger(0, InputKind::Release);
    EXPECT_EQ(Phases(), "");
}
