#pragma once

#include "tools/pictures/Shapes.h"

#include <functional>

// Ground, woods and grass for a painted scene: finer near the middle of the picture, coarser towards the horizon.
namespace Pictures
{
struct Land
{
    std::function<float(float x, float z)> Height;
    // Flat ground has steepness 0, a wall 1.
    std::function<Vector3(const Vector3& point, float steepness)> Color;

    Vector3 At(float x, float z) const { return {x, Height(x, z), z}; }
};

// Rolling shapes of several sizes, 0..1.
float Rolling(float x, float z, int sizes);
// The same with sharp crests.
float Ridges(float x, float z, int sizes);

void AddGround(Shapes& shapes, const Land& land, const Vector3& middle, SeededRandom& random);

// Blades about a place, denser towards it, but none right before the eye.
void AddGrass(Shapes& shapes, const Land& land, const Vector3& from, const Vector3& eye, float reach, int count,
              float height, const Vector3& color, SeededRandom& random);
}
