#include "engine/core/Application.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/sound/VantrethAudio.h"
#include "tests/game/save/DiskRecorder.h"
#include "tests/support/BootedColony.h"

#include <gtest/gtest.h>

#include <chrono>
#include <future>
#include <thread>

// Saving beside a colony in which people go on living. Gold tells the states apart, since nobody gathers it.
namespace Vantreth
{
struct SaveInPlayTest : testing::Test, BootedColony
{
    SaveInPlayTest() { Play(3); }

    void Earn(int gold) { game.Inventory->Add(ResourceKind::Gold, gold, true); }
    int Gold() const { return game.Inventory->Get(ResourceKind::Gold); }

    VantrethGame& game = Open();
};

TEST_F(SaveInPlayTest, PlayGoesOnWhileTheDeviceTakesItsTime)
{
    // Nobody waits for the thread here.
    WaitsForFiles = false;
    const std::int64_t sequence = Saved()->SaveSequence;
    std::promise<void> device;
    Files::SetWatcher(
        [answer = device.get_future().share()](Files::Change change, const std::string&, const std::string&) {
            if (change == Files::Change::Sync) answer.wait();
        });
    int warnings = 0;
    game.Hud->Said.Subscribe(game, [&](const std::string& line) {
        warnings += line == "Your colony is not being saved. The device does not answer.";
    });
    Earn(1);
    Play(2.1);
    const int captured = Gold();
    Earn(100);
    Play(29);
    EXPECT_EQ(warnings, 0) << "it may only be slow";
    Play(31);
    EXPECT_EQ(warnings, 1);
    Play(270);
    EXPECT_EQ(warnings, 2) << "like after any failure";
    EXPECT_EQ(Saved()->SaveSequence, sequence);

    device.set_value();
    FileThread::WaitForAll();
    EXPECT_EQ(Saved()->SaveSequence, sequence + 1) << "one save at a time";
    EXPECT_EQ(Saved()->Gold, captured) << "the state of its beginning";
    Frame();
    FileThread::WaitForAll();
    EXPECT_EQ(Saved()->SaveSequence, sequence + 2);
    EXPECT_EQ(Saved()->Gold, captured + 100) << "what was asked for meanwhile is not forgotten";
    WaitsForFiles = true;
    Play(301);
    EXPECT_EQ(warnings, 2) << "all is well again";
}

TEST_F(SaveInPlayTest, WhoeverMayEndTheProgramFindsTheNewestStateOnTheDevice)
{
    WaitsForFiles = false;
    Files::SetWatcher([](Files::Change, const std::string&, const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    const std::int64_t sequence = Saved()->SaveSequence;
    Earn(1);
    Play(2.1);
    Earn(1);
    Application::SetFocused(false);
    EXPECT_EQ(Saved()->Gold, Gold());
    EXPECT_EQ(Saved()->SaveSequence, sequence + 2) << "the running save came to its end first";
    Application::SetFocused(true);
}

TEST_F(SaveInPlayTest, EveryMomentLeavesTheNewestOrThePreviousState)
{
    const int before = Gold();
    DiskRecorder recorder;
    Earn(1);
    game.Audio->CycleEffectsLevel();
    Play(2.1);
    std::set<DiskRecorder::State> atEnd;
    const std::set<DiskRecorder::State> states = recorder.TakeStates(&atEnd);
    End();

    std::set<int> seen;
    for (const DiskRecorder::State& state : states)
    {
        DiskRecorder::Restore(state, Folder.Path + "/again");
        Files::SetFolder(Folder.Path + "/again");
        Enter("ada");
        const auto loaded = Service::Load();
        ASSERT_TRUE(loaded);
        seen.insert(loaded->Gold);
        EXPECT_TRUE(loaded->Gold == before + 1 || !atEnd.contains(state));
        Files::SetFolder(Folder.Path);
    }
    EXPECT_EQ(seen, std::set({before, before + 1}));
}
}
