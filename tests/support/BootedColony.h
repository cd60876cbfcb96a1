#pragma once

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "game/Engine.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/game/save/SaveFixture.h"
#include "tests/support/SmallColony.h"

namespace Vantreth
{
// The real root on a clock of its own and without a service; its account gate stays closed.
class BootedColony : public SaveFixture
{
protected:
    static constexpr double Step = 0.05;

    BootedColony()
    {
        VantrethOnlineSystem::UseService("http://127.0.0.1:1");
        Time::Restart(&clock);
    }
    ~BootedColony() override
    {
        Application::End();
        Time::Restart();
    }

    VantrethGame& Open()
    {
        VantrethLoadingScreen::SkipOpeningCinematicOnce();
        VantrethGame::CreateRuntime();
        VantrethGame& game = *VantrethGame::Instance();
        SmallColony::Boot(game);
        for (int frame = 0; frame < 20 && !game.BootstrapComplete(); ++frame) Frame();
        return game;
    }

    void Close()
    {
        Application::End();
        Time::Restart(&clock);
    }

    // As if the program had been ended and started again.
    VantrethGame& Reopen()
    {
        Close();
        return Open();
    }

    void Frame()
    {
        clock.Advance(Step);
        Display::Present();
        Application::RunFrame();
    }
    void Run(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += Step) Frame();
    }

    ManualClock clock{1'700'000'000};
};
}
