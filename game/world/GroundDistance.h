#pragma once

#include "engine/math/Vector.h"

namespace Vantreth
{
// How far apart two points lie on the map. Heights do not count.
inline float GroundDistance(const Engine::Vector3& a, const Engine::Vector3& b)
{
    return glm::length(Engine::Vector2(a.x - b.x, a.z - b.z));
}
}
