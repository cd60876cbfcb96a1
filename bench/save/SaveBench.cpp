#include "bench/Limits.h"
#include "engine/data/Hash.h"
#include "engine/data/Json.h"
#include "game/Engine.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveService.h"
#include "tests/support/FullColony.h"
#include "tests/support/PrivateFolder.h"

#include <filesystem>

// The full colony on its way to the device and back. It is saved about every two seconds, between two frames.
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
}
