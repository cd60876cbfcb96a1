#include "engine/data/Hash.h"
#include "engine/data/Json.h"
#include "game/Engine.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"
#include "tests/engine/data/PrivateFolder.h"

#include <benchmark/benchmark.h>
#include <filesystem>

namespace Vantreth
{
namespace
{
// A town as it is after weeks: every record has its texts, times and fractions.
VantrethSaveData Town(int buildings)
{
    VantrethSaveData town;
    town.Seed = 4711;
    for (int i = 0; i < buildings; ++i)
    {
        const auto building = std::make_shared<BuildingSaveData>();
        building->BuildingId = "building-" + std::to_string(100000 + i);
        building->X = i % 60;
        building->Z = i / 60;
        building->PositionOffsetX = 0.137f * static_cast<float>(i % 7);
        building->Condition = 97.31f;
        building->ConstructionStartedUnix = 1'700'000'000 + i;
        building->LastDeliveryResident = "Rowan";
        town.Buildings.push_back(building);
    }
    for (int i = 0; i < 6 + buildings / 8; ++i)
    {
        const auto resident = std::make_shared<SettlerSaveData>();
        resident->Id = "resident-" + std::to_string(i);
        resident->DisplayName = "Rowan";
        resident->X = 3.7123f * static_cast<float>(i);
        resident->Hunger = 71.2349f;
        resident->ScheduleBlocks = {3, 1, 1, 1, 2, 2, 3, 3};
        resident->JobPriorities = {1, 2, 3, 3, 2, 1, 0, 2, 1};
        for (int memory = 0; memory < 12; ++memory)
            resident->Memories.push_back({1'700'000'000 + memory, "Shared a meal", "The stew was warm and good.", 4});
        town.Settlers.push_back(resident);
    }
    for (int i = 0; i < 100 + buildings; ++i)
    {
        town.DepletedResourceIds.push_back(i * 7);
        town.DynamicResources.push_back({i * 9, ResourceKind::Wood, 5});
    }
    for (int i = 0; i < buildings; ++i)
    {
        town.ResidentRelationships.push_back({"resident-1", "resident-2", 41.5f, 3.25f, 10, 4, 2, 1, 1, 0, 0, false, 0,
                                              "They talked by the fire.", 2, 1'700'000'000});
    }
    return town;
}

void ReportSize(benchmark::State& state, std::size_t size)
{
    state.counters["KB"] = static_cast<double>(size) / 1000;
    state.SetBytesProcessed(static_cast<std::int64_t>(size) * state.iterations());
}
}

// The work that one save is made of when nothing is known yet: both forms written, four readings with the hash check.
void SaveTextTwiceAndReadFourTimes(benchmark::State& state)
{
    VantrethSaveData town = Town(static_cast<int>(state.range(0)));
    std::size_t size = 0;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(WriteJson(town));
        const std::string text = WriteSaveText(town);
        size = text.size();
        for (int i = 0; i < 4; ++i)
            if (!ReadSaveText(text).Record) state.SkipWithError("The text is not valid.");
    }
    ReportSize(state, size);
}
BENCHMARK(SaveTextTwiceAndReadFourTimes)->Arg(75)->Arg(250)->Unit(benchmark::kMillisecond);

void ReadAndVerifySaveText(benchmark::State& state)
{
    VantrethSaveData town = Town(static_cast<int>(state.range(0)));
    const std::string text = WriteSaveText(town);
    for (auto _ : state) benchmark::DoNotOptimize(ReadSaveText(text).Record);
    ReportSize(state, text.size());
}
BENCHMARK(ReadAndVerifySaveText)->Arg(75)->Arg(250)->Unit(benchmark::kMillisecond);

void HashSaveText(benchmark::State& state)
{
    VantrethSaveData town = Town(250);
    const std::string text = WriteSaveText(town);
    for (auto _ : state) benchmark::DoNotOptimize(Sha256::Of(text));
    ReportSize(state, text.size());
}
BENCHMARK(HashSaveText)->Unit(benchmark::kMillisecond);

// The whole operation with its files.
void SaveColony(benchmark::State& state)
{
    const PrivateFolder folder(PrivateFolder::InMemory);
    VantrethSaveService::SetAccountScope("bench" + std::to_string(state.range(0)));
    VantrethSaveData town = Town(static_cast<int>(state.range(0)));
    for (auto _ : state)
        if (!VantrethSaveService::Save(town)) state.SkipWithError("The colony was not saved.");
    ReportSize(state, std::filesystem::file_size(VantrethSaveService::SavePath()));
}
BENCHMARK(SaveColony)->Arg(75)->Arg(250)->Unit(benchmark::kMillisecond);
}
