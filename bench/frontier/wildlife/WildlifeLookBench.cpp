/*
 * Measures what animals cost to look at: shaping them for the first time, drawing 75 that walk,
 * and bringing back a herd that has been there before. Herd holds the program, the camera and the
 * animals; Arrive creates them, Walk moves them on by a frame, and Leave destroys them, so that
 * Arrive can follow again.
 */
#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/math/SeededRandom.h"
#include "game/frontier/wildlife/WildlifeVisual.h"
#include "tests/support/PlayedProgram.h"
#include "tests/support/ThreadSeconds.h"

#include <vector>

using namespace Vantreth;

// What it costs to see the largest population that the frontier can have.
namespace
{
constexpr int Population = 75;

struct Herd
{
    Herd()
    {
        Display::Open(DisplayMode::Counting, 1280, 720);
        SceneObject& eye = SceneObject::Create("Camera");
        eye.SetTag(Camera::MainTag);
        eye.Add<Camera>().Size = 17;
        eye.SetLocal({-17, 26, -17}, FromEuler(52, 45, 0), Vector3(1));
    }

    void Arrive()
    {
        for (int i = 0; i < Population; ++i)
        {
            SceneObject& object = SceneObject::Create("Animal");
            object.SetPosition({static_cast<float>(i % 10) - 5, 0, static_cast<float>(i / 10) - 4});
            // The seed is the animal's number, so each arrival brings the same herd.
            SeededRandom random(i);
            animals.push_back(&object.Add<WildlifeVisual>());
            // Fourteen predators, and prey of all kinds.
            const int kind = i < 14 ? 3 + i % 2 : i % 3;
            animals.back()->Configure(nullptr, static_cast<WildlifeKind>(kind), i, random);
        }
    }
    void Walk()
    {
        for (WildlifeVisual* animal : animals)
        {
            SceneObject& object = animal->Object();
            object.SetPosition(object.Position() + Vector3(0, 0, 0.002f));
            animal->Show({.IsWalking = true, .Health = 0.5f});
        }
        program.Frame();
    }
    void Leave()
    {
        for (WildlifeVisual* animal : animals) animal->Object().Destroy();
        // The pointers are dropped before the frame runs, so none to a destroyed animal is left
        // for the next Walk.
        animals.clear();
        program.Frame();
    }

    Engine::PlayedProgram program;
    std::vector<WildlifeVisual*> animals;
};

// All kinds, once in a run: the first measured, so that nobody has made them before. The opening shapes one in each
// frame.
void ShapeAnimals(benchmark::State& state)
{
    AtMost(state, 150ms);
    Herd herd;
    double longest = 0;
    for (auto _ : state)
        for (int frame = 0; frame < 30; ++frame)
        {
            const double before = ThreadSeconds();
            ShapeNextAnimal();
            // The whole opening has 150 ms, but no single shape may take more than 30, as that
            // would be felt as a halt in its frame.
            longest = std::max(longest, ThreadSeconds() - before);
        }
    AtMost(state, "longest, ms", longest * 1e3, 30);
}
// Benchmarks run in the order in which they are registered, so this one must stay above the two
// that create animals.
BENCHMARK(ShapeAnimals)->Unit(benchmark::kMillisecond)->Iterations(1);

void DrawWalkingAnimals(benchmark::State& state)
{
    AtMost(state, 0.8ms);
    Herd herd;
    herd.Arrive();
    // Ten frames go by before the count begins, so that what is allocated only at the start does
    // not break the limit of 0.
    for (int i = 0; i < 10; ++i) herd.Walk();
    const std::size_t before = AllocationCount();
    for (auto _ : state) herd.Walk();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
}
BENCHMARK(DrawWalkingAnimals)->Unit(benchmark::kMillisecond);

void RestoreAnimals(benchmark::State& state)
{
    AtMost(state, 8ms);
    Herd herd;
    // The herd comes and goes once before the loop, so that shapes made on first use are not
    // charged to the return.
    herd.Arrive();
    herd.Leave();
    for (auto _ : state)
    {
        herd.Arrive();
        herd.program.Frame();
        // The departure is needed before the next arrival but is not part of the figure.
        state.PauseTiming();
        herd.Leave();
        state.ResumeTiming();
    }
}
BENCHMARK(RestoreAnimals)->Unit(benchmark::kMillisecond);
}
