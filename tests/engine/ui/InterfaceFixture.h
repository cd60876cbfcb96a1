#pragma once

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

// Plays an interface without graphics and expects a log without a line.
namespace Engine
{
class InterfaceFixture : public testing::Test, public PlayedProgram, public Player
{
protected:
    InterfaceFixture() : Player(static_cast<PlayedProgram&>(*this)) {}
    ~InterfaceFixture() override
    {
        End();
        for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.Text;
    }

    void Drag(const Vector2& from, const Vector2& to, bool rests = true)
    {
        Touch(from);
        for (int step = 1; step <= 4; ++step) Move(from + (to - from) * (static_cast<float>(step) / 4));
        // A finger that rests before it is lifted: the list stays where it is.
        if (rests) RunFrame(0.1);
        Lift(to);
    }
    // Whether or not anybody listens.
    void Type(const std::string& text)
    {
        InputEvent event;
        event.Kind = InputKind::Text;
        event.Text = text;
        Input::Feed(event);
        Frame();
    }

    LogCapture log;
};
}
