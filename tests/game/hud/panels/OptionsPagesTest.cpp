#include "engine/core/Application.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Quality.h"
#include "engine/input/Device.h"
#include "game/hud/panels/HudSettingsPage.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyAlertSystem.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

// What the player chooses for this device.
namespace Vantreth
{
namespace
{
struct OptionsPagesTest : testing::Test, PlayedPages
{
    OptionsPagesTest() { Preferences::SetInteger(HudSettingsPage::CriticalPausePreference, 1); }
    ~OptionsPagesTest() override { Device::Pretend(device); }

    Device device = Device::Current();
};

TEST_F(OptionsPagesTest, DefaultsFollowTheDevice)
{
    const struct
    {
        Device Machine;
        int Performance;
        int Graphics;
    } cases[] = {
        {{4096, 8, true}, 1, 1}, {{4095, 8, true}, 0, 0},  {{8192, 4, true}, 0, 0},
        {{0, 0, true}, 1, 1},    {{2048, 2, false}, 2, 1},
    };
    for (const auto& [machine, performance, graphics] : cases)
    {
        const auto& [memory, processors, isMobile] = machine;
        EXPECT_EQ(HudSettingsPage::ResolveDefaultPerformanceMode(isMobile, memory, processors), performance) << memory;
        EXPECT_EQ(HudSettingsPage::ResolveDefaultGraphicsMode(isMobile, memory, processors), graphics) << memory;
    }
}

TEST_F(OptionsPagesTest, EveryChoiceCountsAtOnceAndAfterARestart)
{
    Device::Pretend({2048, 8, true});
    OpenHud();
    EXPECT_EQ(Quality::FrameRate, 30) << "before the page has ever been opened";
    EXPECT_FALSE(Quality::HasShadows);
    EXPECT_FALSE(Preferences::Has(HudSettingsPage::PerformancePreference));

    Touch("OPTIONS");
    EXPECT_FALSE(Sees("QUIT GAME")) << "a phone has its own way out";
    Touch("BATTERY  30 FPS");
    EXPECT_EQ(Quality::FrameRate, 45);
    Touch("BALANCED  45 FPS");
    EXPECT_EQ(Quality::FrameRate, 60);
    Touch("ECO  LESS DETAIL");
    Touch("BALANCED DETAIL");
    EXPECT_TRUE(Quality::ShowsSunShadows());
    EXPECT_TRUE(Quality::LetsDeviceSleep);
    Touch("OFF");
    EXPECT_FALSE(Quality::LetsDeviceSleep);
    Touch("ON", 2);
    EXPECT_FALSE(Game->Hud->Find<HudSettingsPage>()->PausesOnCriticalAlert());
    Touch("CLOSE");
    EXPECT_FALSE(Game->Hud->IsAnyPageOpen());

    Game = &Reopen();
    Play(5);
    EXPECT_EQ(Quality::FrameRate, 60);
    EXPECT_TRUE(Quality::ShowsSunShadows());
    EXPECT_FALSE(Quality::LetsDeviceSleep);
    EXPECT_FALSE(Game->Hud->Find<HudSettingsPage>()->PausesOnCriticalAlert());

    Preferences::SetInteger(HudSettingsPage::PerformancePreference, 7);
    Game = &Reopen();
    Play(5);
    Touch("OPTIONS");
    Touch("SMOOTH  60 FPS");
    EXPECT_EQ(Preferences::GetInteger(HudSettingsPage::PerformancePreference, -1), 0);
}

TEST_F(OptionsPagesTest, AtADeskTheGameShowsTheWayOut)
{
    OpenHud();
    Touch("OPTIONS");
    Touch("QUIT GAME");
    EXPECT_TRUE(Application::IsQuitRequested());
}

TEST_F(OptionsPagesTest, ANewCriticalAlertStopsTheTimeOnceUnlessThePlayerDoesNotWantIt)
{
    for (const bool pauses : {true, false})
    {
        Preferences::SetInteger(HudSettingsPage::CriticalPausePreference, pauses);
        VantrethHud& hud = OpenHud();
        HudTimeControl& time = *hud.Find<HudTimeControl>();
        ASSERT_EQ(time.Speed(), 1);
        Resident(0).Record.Health = 15;
        Game->Alerts->RefreshNow();
        ASSERT_EQ(Game->Alerts->CriticalCount(), 1);
        Play(0.3);
        EXPECT_EQ(time.Speed(), pauses ? 0 : 1);
        EXPECT_EQ(Sees("Critical colony alert. Time paused so you can respond."), pauses);

        time.SetSpeed(1);
        Play(0.3);
        EXPECT_EQ(time.Speed(), 1) << "the same alert again";
        const auto waver = [&](float seconds) {
            for (const float health : {60.0f, 15.0f})
            {
                Resident(0).Record.Health = health;
                Game->Alerts->RefreshNow();
                Play(health > 50 ? seconds : 0.3f);
            }
        };
        waver(5);
        EXPECT_EQ(time.Speed(), 1) << "it was better only for a moment";
        Resident(1).Record.Health = 15;
        Game->Alerts->RefreshNow();
        Play(0.3);
        EXPECT_EQ(time.Speed(), pauses ? 0 : 1) << "somebody else";
        End();
    }
}

TEST_F(OptionsPagesTest, AShortageStopsTheTimeOnceHoweverManySufferFromIt)
{
    HudTimeControl& time = *OpenHud().Find<HudTimeControl>();
    // Whether the time stops when one more is in need. Then it runs again.
    const auto stops = [&](SettlerAgent& resident, float SettlerSaveData::*need) {
        resident.Record.*need = 10;
        Game->Alerts->RefreshNow();
        Play(0.3);
        return time.Speed() == 0 && (time.SetSpeed(1), true);
    };
    EXPECT_TRUE(stops(Resident(0), &SettlerSaveData::Thirst));
    EXPECT_FALSE(stops(Resident(1), &SettlerSaveData::Thirst)) << "the same well is dry";
    EXPECT_TRUE(stops(Resident(0), &SettlerSaveData::Warmth)) << "another trouble";
    EXPECT_FALSE(stops(Resident(1), &SettlerSaveData::Warmth));
}

TEST_F(OptionsPagesTest, WhatBringsTheAlertCanStillBeRead)
{
    VantrethHud& hud = OpenHud();
    const std::string pause = "Critical colony alert. Time paused so you can respond.";
    const auto alarm = [&](SettlerAgent& resident) {
        resident.Record.Health = 15;
        Game->Alerts->RefreshNow();
        Play(0.3);
    };
    hud.ShowToast("Frontier attack! 4 tigers crossed the boundary.");
    alarm(Resident(0));
    EXPECT_TRUE(Sees("Frontier attack! 4 tigers crossed the boundary.\n" + pause));
    EXPECT_EQ(said, pause);
    Play(3.3);
    EXPECT_TRUE(Sees(pause)) << "there are two sentences to read";

    Touch("TIME\nPAUSED");
    ASSERT_TRUE(Sees("Colony simulation running at 1x."));
    alarm(Resident(1));
    EXPECT_TRUE(Sees(pause));
    EXPECT_FALSE(Sees("running at 1x"));

    // A warning stays by itself, above whatever comes.
    Touch("TIME\nPAUSED");
    hud.Find<HudVoices>()->ShowWarning("Ada was captured.");
    alarm(Welcome("Mira", {28, 30}));
    EXPECT_EQ(Find("Ada was captured.")->Text, "Ada was captured.\n" + pause);
    hud.ShowToast("Done.");
    Play(0.3);
    EXPECT_EQ(Find("Ada was captured.")->Text, "Ada was captured.\nDone.");
}

TEST_F(OptionsPagesTest, OnlyWhoeverHasJustBeenTakenStopsTheTimeNotTheNextCaptiveAfterARescue)
{
    Record.FrontierNextIncursionUnix = Record.RaiderNextEventUnix = Clock.UtcSeconds() + 100'000;
    VantrethHud& hud = OpenHud();
    HudTimeControl& time = *hud.Find<HudTimeControl>();
    while (Time::Scale() > 0) time.CycleSimulationSpeed();
    EXPECT_EQ(said, "Colony simulation paused. The hearth, the seasons, and online timers continue.");
    time.CycleSimulationSpeed();
    // The alerts name the first in the list.
    Resident(1).SetCaptured("AshVeil", Clock.UtcSeconds());
    Play(1);
    EXPECT_EQ(time.Speed(), 0);
    // While it stands still, nobody gets hungry.
    Play(130);
    time.SetSpeed(1);
    Resident(0).SetCaptured("AshVeil", Clock.UtcSeconds());
    Play(1);
    EXPECT_EQ(time.Speed(), 0);
    Play(300);
    time.SetSpeed(1);
    Resident(0).ReleaseFromCapture({0.5f, 0, 0.5f}, "Ash Veil");
    Play(1);
    EXPECT_EQ(Game->Alerts->CriticalCount(), 1);
    EXPECT_EQ(time.Speed(), 1);
}

TEST_F(OptionsPagesTest, NobodyWhoArrivesTakesItsPlaceEither)
{
    Record.NextVisitorUnix = Record.NextColonyEventUnix = Record.CaravanNextRefreshUnix = Clock.UtcSeconds() + 100;
    Record.FrontierNextIncursionUnix = Record.RaiderNextEventUnix = Clock.UtcSeconds() + 100'000;
    VantrethHud& hud = OpenHud();
    std::string heard;
    hud.Said.Subscribe(hud, [&](const std::string& sentence) { heard += sentence + "\n"; });
    const char* const warning = "Tracks at the new border warn of a dangerous predator.";
    hud.ShowToast(warning);
    Clock.SkipUtc(200);
    Play(2);
    EXPECT_TRUE(Sees(warning));
    // On their own line, one after the other.
    Play(8);
    for (const char* const news :
         {"Colony decision: ", " is waiting at the colony gate.", " has arrived with fresh gold offers"})
        EXPECT_NE(heard.find(news), std::string::npos) << heard;
}
}
}
