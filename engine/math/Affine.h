#pragma once

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

// A placement in space: three axes and a position. Products keep every stretch and shear that uneven scales down a tree
// of objects give. In a * b, b acts first.
namespace Engine
{
struct Affine
{
    Vector3 X{1, 0, 0};
    Vector3 Y{0, 1, 0};
    Vector3 Z{0, 0, 1};
    Vector3 Position{0, 0, 0};

    static Affine From(const Vector3& position, const Quaternion& rotation, const Vector3& scale)
    {
        const float x2 = rotation.x + rotation.x, y2 = rotation.y + rotation.y, z2 = rotation.z + rotation.z;
        const float xx = rotation.x * x2, yy = rotation.y * y2, zz = rotation.z * z2;
        const float xy = rotation.x * y2, xz = rotation.x * z2, yz = rotation.y * z2;
        const float wx = rotation.w * x2, wy = rotation.w * y2, wz = rotation.w * z2;
        return {Vector3(1 - (yy + zz), xy + wz, xz - wy) * scale.x, Vector3(xy - wz, 1 - (xx + zz), yz + wx) * scale.y,
                Vector3(xz + wy, yz - wx, 1 - (xx + yy)) * scale.z, position};
    }

    Vector3 Direction(const Vector3& v) const { return X * v.x + Y * v.y + Z * v.z; }
    Vector3 Point(const Vector3& v) const { return Direction(v) + Position; }

    Affine operator*(const Affine& b) const
    {
        return {Direction(b.X), Direction(b.Y), Direction(b.Z), Point(b.Position)};
    }

    // A flattened placement has no inverse; what it has lost comes back as 0.
    Affine Inverse() const
    {
        const Vector3 yz = glm::cross(Y, Z), zx = glm::cross(Z, X), xy = glm::cross(X, Y);
        const float determinant = glm::dot(X, yz);
        const float factor = determinant == 0 ? 0 : 1 / determinant;
        Affine inverse{Vector3(yz.x, zx.x, xy.x) * factor, Vector3(yz.y, zx.y, xy.y) * factor,
                       Vector3(yz.z, zx.z, xy.z) * factor, Vector3(0)};
        inverse.Position = -inverse.Direction(Position);
        return inverse;
    }
};
}
