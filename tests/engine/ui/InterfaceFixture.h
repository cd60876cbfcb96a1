#pragma once

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

#include <gtest/gtest.h>

// Plays an interface without graphics: real frames on a clock of its own, touches fed where the platform's events come
// in. Points count from the top left, in pixels.
namespace Engine
{
class InterfaceFixture : public testing::Test
{
protected:
    InterfaceFixture()
    {
        Time::Restart(&clock);
        Input::Reset();
        Screen::SetSize(1280, 720);
    }
    ~InterfaceFixture() override
    {
        Scene::Current().Clear();
        Input::Reset();
        Screen::SetSize(1280, 720);
        Time::Restart();
        for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.Text;
    }

    void Frame(double seconds = 1.0 / 60)
    {
        clock.Advance(seconds);
        Application::RunFrame();
    }

    void Feed(InputKind kind, float x, float y, int finger = 1)
    {
        InputEvent event;
        event.Kind = kind;
        event.Finger = finger;
        event.Position = {x, static_cast<float>(Screen::Height()) - y};
        Input::Feed(event);
        Frame();
    }
    void Tap(float x, float y)
    {
        Feed(InputKind::Press, x, y);
        Feed(InputKind::Release, x, y);
    }
    void Drag(const Vector2& from, const Vector2& to, bool rests = true)
    {
        Feed(InputKind::Press, from.x, from.y);
        for (int step = 1; step <= 4; ++step)
        {
            const Vector2 point = from + (to - from) * (static_cast<float>(step) / 4);
            Feed(InputKind::Move, point.x, point.y);
        }
        // A finger that rests before it is lifted: the list stays where it is.
        if (rests) Frame(0.1);
        Feed(InputKind::Release, to.x, to.y);
    }
    void Type(const std::string& text)
    {
        InputEvent event;
        event.Kind = InputKind::Text;
        event.Text = text;
        Input::Feed(event);
        Frame();
    }
    void Press(Key key, bool control = false, bool shift = false)
    {
        InputEvent event;
        event.Key = key;
        event.Control = control;
        event.Shift = shift;
        for (const InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
        {
            event.Kind = kind;
            Input::Feed(event);
            Frame();
        }
    }

    ManualClock clock;
    LogCapture log;
};
}
