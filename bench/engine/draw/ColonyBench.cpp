/*
 * Measures whole frames of a synthetic colony with an interface on top, and then single jobs of
 * drawing: switching renderers off and on, creating and destroying objects, and merging meshes.
 * RunFrames carries the three views: it builds the scene, lets it settle, and then takes time,
 * allocations and draw calls over one and the same frame function. The views differ in display
 * mode, camera size and time limit.
 */
#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "bench/engine/draw/SyntheticColony.h"
#include "bench/engine/ui/SyntheticInterface.h"
#include "engine/core/Time.h"
#include "tests/support/PlayedProgram.h"

namespace Engine
{
namespace
{
// Whatever the number of objects, they are drawn with few calls.
constexpr int MostCalls = 210;

void RunFrames(benchmark::State& state, DisplayMode mode, float size)
{
    PlayedProgram program;
    SyntheticInterface hud;
    SyntheticColony colony;
    // The interface has already opened a counting display in its constructor, so the mode asked
    // for must be opened after it; otherwise ColonyWithoutGraphics would measure a counting
    // display too.
    Display::Open(mode, 1280, 720);
    colony.Camera->Size = size;
    const auto frame = [&] {
        hud.ComposeAsBefore();
        program.Frame();
    };
    // The first frames do what is done only once, such as copying the texts in ComposeAsBefore.
    // That must be over before allocations are counted, as their limit is 0.
    for (int i = 0; i < 60; ++i) frame();

    const std::size_t before = AllocationCount();
    for (auto _ : state) frame();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    state.counters["objects"] = Scene::ObjectCount();
    AtMost(state, "calls", Display::Counts().Calls, MostCalls);
    state.counters["instances"] = Display::Counts().Instances;
    state.counters["bytes"] = static_cast<double>(Display::Counts().BytesSent);
}

void ColonyWidestView(benchmark::State& state)
{
    AtMost(state, 4ms);
    RunFrames(state, DisplayMode::Counting, 40);
}
BENCHMARK(ColonyWidestView)->Unit(benchmark::kMillisecond);

void ColonyCloseView(benchmark::State& state)
{
    AtMost(state, 2.5ms);
    RunFrames(state, DisplayMode::Counting, 10);
}
BENCHMARK(ColonyCloseView)->Unit(benchmark::kMillisecond);

void ColonyWithoutGraphics(benchmark::State& state)
{
    AtMost(state, 1.5ms);
    RunFrames(state, DisplayMode::None, 17);
}
BENCHMARK(ColonyWithoutGraphics)->Unit(benchmark::kMillisecond);

// The view is cleared for a close-up and comes back, all within a frame.
void ColonySuppressAndRelease(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    // The same figures in the same places in every run.
    PlayedProgram program;
    Display::Open(DisplayMode::Counting, 1280, 720);
    SyntheticColony colony;
    colony.Camera->Size = 40;
    for (int i = 0; i < 3; ++i) Application::RunFrame(), Display::Present();
    std::int64_t sent = 0;
    for (auto _ : state)
    {
        // Static holds 16,000 renderers, 16 of each thing in turn, so the first 11,000 belong to
        // 687 things and half of the next. All are suppressed before the first is released; in the
        // end each switch is back where it was, which is why not one byte may be sent.
        for (int i = 0; i < 11000; ++i) colony.Static[static_cast<std::size_t>(i)]->SetSuppressed(true);
        for (int i = 0; i < 11000; ++i) colony.Static[static_cast<std::size_t>(i)]->SetSuppressed(false);
        // Looking at the switches is part of the cost; the figures stand still meanwhile.
        Display::Read();
        Display::Present();
        sent += Display::Counts().BytesSent;
    }
    AtMost(state, "bytes", static_cast<double>(sent), 0);
}
BENCHMARK(ColonySuppressAndRelease)->Unit(benchmark::kMicrosecond);

void ObjectsCreatedAndDestroyed(benchmark::State& state)
{
    Display::Open(DisplayMode::Counting, 1280, 720);
    Material material("Paint");
    double created = 0, destroyed = 0;
    for (auto _ : state)
    {
        const double start = Time::Real();
        SceneObject& root = SceneObject::Create("Root");
        for (int i = 0; i < 20000; ++i) MeshRenderer::Create("Part", &root, Mesh::Cube(), material);
        // The frame is timed together with the creation, so work that is put off until the next
        // frame is still paid for here.
        Application::RunFrame();
        const double middle = Time::Real();
        root.Destroy();
        Application::RunFrame();
        created += middle - start;
        destroyed += Time::Real() - middle;
    }
    AtMost(state, "ms to create", created * 1000 / static_cast<double>(state.iterations()), 40);
    AtMost(state, "ms to destroy", destroyed * 1000 / static_cast<double>(state.iterations()), 20);
}
BENCHMARK(ObjectsCreatedAndDestroyed)->Unit(benchmark::kMillisecond);

void PartsMerged(benchmark::State& state)
{
    AtMost(state, 10ms);
    std::vector<std::vector<MeshPart>> groups(24);
    // Dealing 3,700 parts round 24 groups gives four groups of 155 and twenty of 154.
    for (int i = 0; i < 3700; ++i)
        groups[static_cast<std::size_t>(i % 24)].push_back(
            {i % 3 ? &Mesh::Cube() : &Mesh::Sphere(),
             Affine::From(Vector3(i % 60, 0, i / 60), glm::quat(1, 0, 0, 0), Vector3(0.1f))});
    for (auto _ : state)
        for (const auto& parts : groups) benchmark::DoNotOptimize(Mesh::Combine("Ground cover", parts));
}
BENCHMARK(PartsMerged)->Unit(benchmark::kMillisecond);
}
}
