#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/math/SeededRandom.h"
#include "game/camera/ResidentCutaway.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerState.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/FullColony.h"
#include "tests/support/SmallColony.h"
#include "tests/support/StillAnimals.h"
#include "tests/support/ThreadSeconds.h"

#include <algorithm>

using namespace Vantreth;

// Taps, reveals and roof work in the full colony.
namespace
{
struct GrownColony : SmallColony
{
    GrownColony()
    {
        const VantrethSaveData colony = FullColony();
        Game.World->Object().Destroy();
        Add<WorldGrid>(Game.World).Configure(Game, colony);
        Add<BuildingSystem>(Game.Buildings).Configure(Game, colony);
        for (const auto& record : colony.Settlers)
        {
            SettlerAgent& resident = AddResident(record->DisplayName, {record->X, record->Y, record->Z});
            if (Game.Settlers().size() % 3 == 0)
                SettlerState::Of(resident).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
            resident.Record.HomeBuildingId = record->HomeBuildingId;
        }
        for (const WildlifeSaveData& animal : colony.Wildlife)
            PutAnimal(Game, animal.Kind, {animal.X, animal.Y, animal.Z});
        Play(0.1);
    }

    Vector3 Place(int radius)
    {
        const double x = random.NextDouble(), z = random.NextDouble();
        return {static_cast<float>((2 * x - 1) * radius), 0.1f, static_cast<float>((2 * z - 1) * radius)};
    }
    // At the edge of the wood, where most can stand in the way.
    SettlerAgent& Walker(int step)
    {
        SettlerAgent& walker = *Game.Settlers().front();
        walker.Object().SetPosition({8 + 0.1f * static_cast<float>(step % 60), 0.1f, 6});
        return walker;
    }

    SeededRandom random{7};
};

// The longest run in microseconds, without the time that other programs took from it.
struct LongestRun
{
    template <class Act>
    void Measure(Act act)
    {
        const double before = ThreadSeconds();
        act();
        longest = std::max(longest, (ThreadSeconds() - before) * 1e6);
    }
    void Tell(benchmark::State& state) const { AtMost(state, "longest, us", longest, 1000); }

private:
    double longest = 0;
};

void TapWithAssists(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    GrownColony colony;
    colony.Game.Hud->SelectSettler(colony.Game.Settlers()[1]);
    for (auto _ : state)
    {
        state.PauseTiming();
        const Vector2 position = colony.ScreenOf(colony.Place(6));
        state.ResumeTiming();
        colony.TapNow(position);
    }
}
BENCHMARK(TapWithAssists)->Unit(benchmark::kMicrosecond);

void SelectionReveal(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    GrownColony colony;
    LongestRun longest;
    int i = 0;
    for (auto _ : state) longest.Measure([&] { colony.Game.Inspection->RevealSelectedResident(&colony.Walker(++i)); });
    longest.Tell(state);
}
BENCHMARK(SelectionReveal)->Iterations(1000)->Unit(benchmark::kMicrosecond);

void ShelterReveal(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    GrownColony colony;
    ResidentCutaway& cutaway = colony.Game.Object().Add<ResidentCutaway>();
    LongestRun longest;
    for (auto _ : state) longest.Measure([&] { cutaway.RevealShelters(colony.Game); });
    longest.Tell(state);
}
BENCHMARK(ShelterReveal)->Iterations(1000)->Unit(benchmark::kMicrosecond);

// Nothing has moved: the reveal ends as it began. Whether it asks for memory, and what the device then gets more than
// for a picture without it.
void SameReveal(benchmark::State& state)
{
    Display::Open(DisplayMode::Counting, 1280, 720);
    {
        GrownColony colony;
        // Smoke never stands still.
        for (ParticleSystem* smoke : Scene::All<ParticleSystem>(true)) smoke->SetEnabled(false);
        SettlerAgent& walker = colony.Walker(0);
        ResidentCutaway& cutaway = colony.Game.Object().Add<ResidentCutaway>();
        const auto reveal = [&] {
            if (state.range(0) == 0) cutaway.RevealSelected(colony.Game, walker);
            if (state.range(0) == 1) cutaway.RevealShelters(colony.Game);
            if (state.range(0) == 2)
                cutaway.RevealCloseUp(colony.Game, walker.Object().Position(), &walker, nullptr, walker.WorkObject());
        };
        const auto sent = [] {
            Display::Read();
            Display::Present();
            return Display::Counts().BytesSent;
        };
        // Until whatever has moved counts as standing still.
        for (int i = 0; i < 60; ++i) reveal(), sent();
        const std::int64_t usual = sent();

        std::size_t allocations = 0;
        std::int64_t bytes = 0;
        for (auto _ : state)
        {
            const std::size_t before = AllocationCount();
            reveal();
            allocations += AllocationCount() - before;
            bytes += sent() - usual;
        }
        state.counters["hides"] = cutaway.HidesAnything();
        AtMost(state, "allocations", static_cast<double>(allocations), 0);
        AtMost(state, "bytes", static_cast<double>(bytes), 0);
    }
    Display::Close();
}
BENCHMARK(SameReveal)->Arg(0)->Arg(1)->Arg(2)->Iterations(100)->Unit(benchmark::kMicrosecond);

void CloseUpCutaway(benchmark::State& state)
{
    AtMost(state, 2ms);
    GrownColony colony;
    ResidentCutaway& cutaway = colony.Game.Object().Add<ResidentCutaway>();
    colony.Game.Inspection->FocusCameraOn(&colony.Walker(0));
    colony.Play(3);
    int i = 0;
    for (auto _ : state)
    {
        SettlerAgent& walker = colony.Walker(++i);
        cutaway.RevealCloseUp(colony.Game, walker.Object().Position(), &walker, nullptr, walker.WorkObject());
    }
}
BENCHMARK(CloseUpCutaway)->Unit(benchmark::kMicrosecond);

void RoofWorkSearch(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    SmallColony colony;
    colony.Game.World->Object().Destroy();
    VantrethSaveData record;
    record.Seed = 12345;
    for (int i = 0; i < 100; ++i) record.RoofPlans.push_back({WorldGrid::ToTileId({25 + i % 10, 25 + i / 10}), 0, {}});
    WorldGrid& world = colony.Add<WorldGrid>(colony.Game.World);
    world.Configure(colony.Game, record);
    // Outside a closed wall nothing can be reached.
    const bool isInside = state.range(0);
    for (int i = 20; i <= 39; ++i)
        for (const GridPosition wall : {GridPosition{i, 20}, {i, 39}, {20, i}, {39, i}})
            world.GetTile(wall)->SetOccupied(true);
    SettlerAgent& resident =
        colony.AddResident("Ada", world.GetStandingPosition(isInside ? GridPosition{30, 30} : GridPosition{30, 42}));
    int plan = 0;
    WorldTile* approach = nullptr;
    for (auto _ : state) world.TryClaimClosestRoofPlan(&resident, plan, approach);
}
BENCHMARK(RoofWorkSearch)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void AllSounds(benchmark::State& state)
{
    AtMost(state, 20ms);
    for (auto _ : state)
    {
        SceneObject& object = SceneObject::Create("Audio");
        object.Add<VantrethAudio>();
        object.Destroy();
    }
}
BENCHMARK(AllSounds)->Unit(benchmark::kMillisecond);
}
