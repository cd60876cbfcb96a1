/*
 * Times a single ray through a scene of 4,810 colliders, 110 of which have moved since the ray
 * before, and checks that each ray has hit something.
 */
#include "bench/Limits.h"
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/pick/Collider.h"

#include <glm/geometric.hpp>

using namespace Engine;

namespace
{
Collider& Stand(float x, float z, const Vector3& size)
{
    SceneObject& object = SceneObject::Create("Thing");
    object.SetLocalPosition({x, 0, z});
    BoxCollider& box = object.Add<BoxCollider>();
    // The centre is raised by half the height, so that the box stands on the ground: a tree of 2.2
    // reaches from 0 to 2.2.
    box.Set(Vector3(0, size.y / 2, 0), size);
    return box;
}

// A grown colony: 3,600 tiles, 900 trees and stones, 200 buildings, and 110 residents and animals that all moved since
// the last ray.
void RayAcrossTheColony(benchmark::State& state)
{
    AtMost(state, 0.05ms);
    for (int i = 0; i < 3600; ++i) Stand(i % 60 - 29.5f, i / 60 - 29.5f, {1, 0.1f, 1});
    for (int i = 0; i < 900; ++i) Stand(i * 37 % 60 - 29.5f, i * 13 % 59 - 29.5f, {0.8f, 2.2f, 0.8f});
    for (int i = 0; i < 200; ++i) Stand(i * 7 % 30 - 14.5f, i * 11 % 29 - 14.5f, {2, 1.6f, 2});
    std::vector<SceneObject*> moving;
    for (int i = 0; i < 110; ++i)
    {
        SceneObject& object = SceneObject::Create("Resident");
        object.Add<CapsuleCollider>().Set(Vector3(0, 0.6f, 0), 1.2f, 0.3f);
        moving.push_back(&object);
    }

    int count = 0, hits = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        ++count;
        // The moves are made while the clock stands, but whatever CastRay has to do because of
        // them falls into the measured time.
        for (std::size_t i = 0; i < moving.size(); ++i)
            moving[i]->SetLocalPosition({(i * 17 + count) % 60 - 29.5f, 0, (i * 23 + count) % 60 - 29.5f});
        // The target is the centre of a tile and the ray starts 60 units before it, so with a
        // length of 150 it meets that tile at the latest.
        const Vector3 target(count * 29 % 60 - 29.5f, 0, count * 31 % 60 - 29.5f);
        const Vector3 direction = glm::normalize(Vector3(-0.344f, -0.788f, 0.510f));
        state.ResumeTiming();
        hits += CastRay({target - direction * 60.0f, direction}, 150).has_value();
    }
    if (hits != count) state.SkipWithError("A ray missed the ground.");
    // The library may call this function several times to find its number of rounds, and each call
    // creates all the objects again.
    Application::End();
}
}

BENCHMARK(RayAcrossTheColony)->Unit(benchmark::kMicrosecond);
