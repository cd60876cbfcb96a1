/*
 * Times the creation and destruction of 20,000 renderers under one root, with a frame in each
 * half, and the merging of 3,700 small meshes in 24 groups.
 */
#include "bench/Limits.h"
#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/MeshRenderer.h"

namespace Engine
{
namespace
{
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
        Application::RunFrame();
        const double middle = Time::Real();
        root.Destroy();
        Application::RunFrame();
        created += middle - start;
        destroyed += Time::Real() - middle;
    }
    // Both sums are seconds over all rounds: 0.3 s in 10 rounds make 30 ms a round, within the
    // limit of 40.
    AtMost(state, "ms to create", created * 1000 / static_cast<double>(state.iterations()), 40);
    AtMost(state, "ms to destroy", destroyed * 1000 / static_cast<double>(state.iterations()), 20);
}
BENCHMARK(ObjectsCreatedAndDestroyed)->Unit(benchmark::kMillisecond);

void PartsMerged(benchmark::State& state)
{
    AtMost(state, 10ms);
    std::vector<std::vector<MeshPart>> groups(24);
    // Part 125 is a cube in group 5, at x 5 and z 2. As 24 is a multiple of 3, the group settles
    // the shape: groups 0, 3, 6 and so on hold only spheres, the others only cubes.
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
