#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/ParticleSystem.h"
#include "game/buildings/BuildingSystem.h"
#include "tests/support/FullColony.h"
#include "tests/support/ShownWorld.h"

// What the models of a town cost in the widest view.
namespace Vantreth
{
namespace
{
void TownInTheWidestView(benchmark::State& state)
{
    AtMost(state, 1.1ms);
    Display::Open(DisplayMode::Counting, 1280, 720);
    const VantrethSaveData colony = FullColony();
    ShownWorld shown(colony);
    shown.LookAt(0.5f, 0.5f, 17);
    for (int i = 0; i < 30; ++i) shown.RunFrame(0.1);
    const int callsWithout = Display::Counts().Calls;

    BuildingSystem& town = SceneObject::Create("Buildings", &shown.Game().Object()).Add<BuildingSystem>();
    town.Configure(shown.Game(), colony);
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
