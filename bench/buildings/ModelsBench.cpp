#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/ParticleSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"
#include "tests/support/SmallTown.h"

// What the models of a town cost: when a saved one comes back, and in the widest view.
namespace Vantreth
{
namespace
{
// All kinds in turn, on dry land around the middle, every second one a wall.
std::vector<BuildingSaveData> SavedTown(const WorldGrid& world, int count)
{
    std::vector<BuildingSaveData> town;
    for (int z = 10; z < 50; z += 2)
        for (int x = 10; x < 50; x += 2)
        {
            const int number = static_cast<int>(town.size());
            if (number == count || world.GetTile({x, z})->IsWater()) continue;
            BuildingSaveData& record = town.emplace_back();
            record.Kind =
                number % 2 == 0 ? BuildingKind::WoodenWall : static_cast<BuildingKind>(number / 2 % BuildingKindCount);
            record.X = x;
            record.Z = z;
        }
    return town;
}

void RestoringATown(benchmark::State& state)
{
    AtMost(state, 15ms);
    SmallTown colony;
    const std::vector<BuildingSaveData> saved = SavedTown(*colony.Game.World, 250);
    for (auto _ : state)
    {
        BuildingSystem& town = SceneObject::Create("Town", &colony.Game.Object()).Add<BuildingSystem>();
        VantrethSaveData record;
        for (const BuildingSaveData& building : saved)
            record.Buildings.push_back(std::make_shared<BuildingSaveData>(building));
        town.Configure(colony.Game, record);
        state.PauseTiming();
        town.Object().Destroy();
        Scene::Current().RunRemoval();
        state.ResumeTiming();
    }
}
BENCHMARK(RestoringATown)->Unit(benchmark::kMillisecond);

void TownInTheWidestView(benchmark::State& state)
{
    AtMost(state, 1.1ms);
    Display::Open(DisplayMode::Counting, 1280, 720);
    ShownWorld shown(12345);
    shown.LookAt(0.5f, 0.5f, 17);
    for (int i = 0; i < 30; ++i) shown.RunFrame(0.1);
    const int callsWithout = Display::Counts().Calls;

    BuildingSystem& town = SceneObject::Create("Buildings", &shown.Game().Object()).Add<BuildingSystem>();
    town.Configure(shown.Game(), {});
    for (const BuildingSaveData& building : SavedTown(shown.World(), 200))
        town.Restore(building, VantrethSaveData().Version);
    // Smoke never stands still.
    for (ParticleSystem* smoke : town.Object().GetAll<ParticleSystem>(true)) smoke->SetEnabled(false);
    for (int i = 0; i < 30; ++i) shown.RunFrame(0.1);
    Time::SetScale(0);
    for (int i = 0; i < 5; ++i) shown.RunFrame(0.001);
    const std::size_t before = AllocationCount();
    for (auto _ : state) shown.RunFrame(0);
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    AtMost(state, "more calls", Display::Counts().Calls - callsWithout, 25);
    // The smoke of the chimneys moves on; all else stands still.
    AtMost(state, "bytes", static_cast<double>(Display::Counts().BytesSent), 20'000);
    Display::Close();
}
BENCHMARK(TownInTheWidestView)->Unit(benchmark::kMillisecond);
}
}
