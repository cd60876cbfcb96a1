#pragma once

#include "engine/math/Vector.h"

// A half-line in world space. The direction has length 1.
namespace Engine
{
struct Ray
{
    Vector3 Origin{0, 0, 0};
    Vector3 Direction{0, 0, 1};

    Vector3 At(float distance) const { return Origin + Direction * distance; }
};
}
