/*
 * Steps the engine by hand: a frame advances the manual clock, runs the application once and then,
 * unless told not to, waits for the file thread. Its picture is presented only when the next frame
 * begins. Clock, input and screen are shared by the whole process, so construction and destruction
 * both reset them.
 */
#include "tests/support/PlayedProgram.h"

#include "engine/core/Application.h"
#include "engine/data/FileCall.h"
#include "engine/data/Http.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/math/Random.h"

#include <chrono>
#include <thread>
#include <utility>

namespace Engine
{
namespace
{
// Whoever draws has chosen a size.
void RestoreScreen()
{
    if (Display::Mode() == DisplayMode::None) PlayedProgram::SetScreen(1280, 720);
}
}

PlayedProgram::PlayedProgram(std::int64_t utc) : Clock(utc)
{
    Time::Restart(&Clock);
    // A test that fails once fails each time.
    Random::Seed(1);
    Input::Reset();
    RestoreScreen();
}

PlayedProgram::~PlayedProgram()
{
    // The end comes before the wait, so that file work started by ending is waited for too.
    Application::End();
    FileThread::WaitForAll();
    Input::Reset();
    RestoreScreen();
    Time::Restart();
}

void PlayedProgram::Frame()
{
    const bool waits = HttpCall::CountUnderWay() > 0;
    // The answer needs real time to arrive, although the clock gets none.
    if (waits) std::this_thread::sleep_for(std::chrono::microseconds(300));
    RunFrame(waits ? 0 : Step);
}

void PlayedProgram::Frames(int count)
{
    for (; count > 0; --count) Frame();
}

void PlayedProgram::Play(double seconds)
{
    PlayedProgram::Until([] { return false; }, seconds);
}

// Tests the condition before the first frame, so one that already holds costs none. With steps of
// 1/60, 0.1 seconds end after the sixth frame, even if the sum falls a little short.
bool PlayedProgram::Until(const std::function<bool()>& condition, double seconds)
{
    // Sums of steps are not exact.
    const double end = Clock.RealSeconds() + seconds - Step / 2;
    while (!condition())
    {
        if (Clock.RealSeconds() >= end) return false;
        Frame();
    }
    return true;
}

void PlayedProgram::SetScreen(int width, int height, const Vector4& insets)
{
    Display::Resize(width, height);
    Screen::SetSize(width, height);
    Screen::SetSafeInsets(insets.x, insets.y, insets.z, insets.w);
}

void PlayedProgram::End()
{
    Application::End();
    FileThread::WaitForAll();
    Time::Restart(&Clock);
}

void PlayedProgram::Present()
{
    // A pause leaves it as it is.
    if (!hasPicture || Application::IsPaused()) return;
    Display::Present();
    hasPicture = false;
}

void PlayedProgram::RunFrame(double seconds)
{
    Present();
    Clock.Advance(seconds);
    Application::RunFrame();
    if (WaitsForFiles) FileThread::WaitForAll();
    hasPicture = true;
}
}
