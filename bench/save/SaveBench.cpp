#include "bench/Limits.h"
#include "engine/data/Hash.h"
#include "engine/data/Json.h"
#include "game/Engine.h"
#include "game/frontier/wildlife/WildlifeBody.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveService.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"
#include "tests/support/ThreadSeconds.h"

#include <filesystem>
#include <sys/resource.h>
#include <thread>

// The full colony on its way to the device and back. It is saved about every two seconds, beside the frames.
namespace Vantreth
{
namespace
{
constexpr double MegabytesReadInASecond = 100;
}

// The work that one save is made of when nothing is known yet: both forms written, four readings with the hash check.
void SaveTextTwiceAndReadFourTimes(benchmark::State& state)
{
    VantrethSaveData colony = FullColony();
    AtMost(state, TimeFor(WriteSaveText(colony).size(), 40));
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(WriteJson(colony));
        const std::string text = WriteSaveText(colony);
        for (int i = 0; i < 4; ++i)
            if (!ReadSaveText(text).Record) state.SkipWithError("The text is not valid.");
    }
}
BENCHMARK(SaveTextTwiceAndReadFourTimes)->Unit(benchmark::kMillisecond);

void ReadAndVerifySaveText(benchmark::State& state)
{
    VantrethSaveData colony = FullColony();
    const std::string text = WriteSaveText(colony);
    AtMost(state, TimeFor(text.size(), MegabytesReadInASecond));
    for (auto _ : state) benchmark::DoNotOptimize(ReadSaveText(text).Record);
}
BENCHMARK(ReadAndVerifySaveText)->Unit(benchmark::kMillisecond);

void HashSaveText(benchmark::State& state)
{
    VantrethSaveData colony = FullColony();
    const std::string text = WriteSaveText(colony);
    AtMost(state, TimeFor(text.size(), MegabytesReadInASecond));
    for (auto _ : state) benchmark::DoNotOptimize(Sha256::Of(text));
}
BENCHMARK(HashSaveText)->Unit(benchmark::kMillisecond);

// Both operations as the game calls them, with their files.
void SaveColony(benchmark::State& state)
{
    AtMost(state, 15ms);
    const PrivateFolder folder(PrivateFolder::InMemory);
    VantrethSaveService::SetAccountScope("bench-save");
    VantrethSaveData colony = FullColony();
    for (auto _ : state)
        if (!VantrethSaveService::Save(colony)) state.SkipWithError("The colony was not saved.");
    state.counters["KB"] = static_cast<double>(std::filesystem::file_size(VantrethSaveService::SavePath())) / 1000;
}
BENCHMARK(SaveColony)->Unit(benchmark::kMillisecond);

void LoadColony(benchmark::State& state)
{
    AtMost(state, 6ms);
    const PrivateFolder folder(PrivateFolder::InMemory);
    VantrethSaveService::SetAccountScope("bench-load");
    VantrethSaveData colony = FullColony();
    VantrethSaveService::Save(colony);
    for (auto _ : state)
        if (!VantrethSaveService::Load()) state.SkipWithError("The colony was not loaded.");
}
BENCHMARK(LoadColony)->Unit(benchmark::kMillisecond);

// How often this thread has let others work because it had to wait for something.
long CountWaits()
{
    rusage usage{};
    getrusage(RUSAGE_THREAD, &usage);
    return usage.ru_nvcsw;
}

// The frame in which an autosave begins, on a device that takes so many milliseconds for each sync. Whoever plays
// notices neither the save nor the device.
void AutosaveInPlay(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    // The game does so while it opens.
    for (int i = 0; i < 20; ++i) ShapeNextAnimal();
    colony.Step = 1 / 60.0;
    colony.Play(3);

    Files::SetWatcher([delay = std::chrono::milliseconds(state.range(0))](Files::Change change, const std::string&,
                                                                          const std::string&) {
        if (change == Files::Change::Sync) std::this_thread::sleep_for(delay);
    });
    colony.WaitsForFiles = false;
    const std::int64_t sequence = Service::Load()->SaveSequence;
    double longest = 0;
    long waits = 0;
    const auto playOn = [&](int frames) {
        for (; frames > 0; --frames)
        {
            const double start = ThreadSeconds();
            colony.Frame();
            longest = std::max(longest, ThreadSeconds() - start);
        }
    };
    for (auto _ : state)
    {
        playOn(30);
        game.RequestSave();
        colony.Clock.Advance(VantrethGame::AutosaveDelay);
        Time::BeginFrame();
        const long waitsBefore = CountWaits();
        const double start = ThreadSeconds();
        game.OnUpdate();
        state.SetIterationTime(ThreadSeconds() - start);
        playOn(30);
        waits += CountWaits() - waitsBefore;
        FileThread::WaitForAll();
    }
    Files::SetWatcher({});
    if (Service::Load()->SaveSequence < sequence + state.iterations()) state.SkipWithError("Not everything was saved.");
    AtMost(state, "longest frame, ms", longest * 1000, 8);
    AtMost(state, "waits in a save", static_cast<double>(waits) / static_cast<double>(state.iterations()), 0.5);
}
BENCHMARK(AutosaveInPlay)->Arg(0)->Arg(200)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);
}
