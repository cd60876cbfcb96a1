#pragma once

#include "engine/math/Affine.h"

#include <limits>

// A box along the axes. It starts empty and grows around what is included.
namespace Engine
{
struct Bounds
{
    Vector3 Least{std::numeric_limits<float>::max()};
    Vector3 Greatest{std::numeric_limits<float>::lowest()};

    static Bounds Around(const Vector3& center, const Vector3& extents) { return {center - extents, center + extents}; }

    bool IsEmpty() const { return Least.x > Greatest.x; }
    Vector3 Center() const { return (Least + Greatest) * 0.5f; }
    // Half the size.
    Vector3 Extents() const { return (Greatest - Least) * 0.5f; }

    void Include(const Vector3& point)
    {
        Least = glm::min(Least, point);
        Greatest = glm::max(Greatest, point);
    }
    void Include(const Bounds& other)
    {
        Least = glm::min(Least, other.Least);
        Greatest = glm::max(Greatest, other.Greatest);
    }

    // The box around this box in another space.
    Bounds In(const Affine& placement) const
    {
        if (IsEmpty()) return *this;
        const Vector3 half = Extents();
        return Around(placement.Point(Center()),
                      glm::abs(placement.X * half.x) + glm::abs(placement.Y * half.y) + glm::abs(placement.Z * half.z));
    }
};
}
