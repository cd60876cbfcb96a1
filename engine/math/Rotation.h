#pragma once

#include "engine/math/Vector.h"

#include <glm/gtc/quaternion.hpp>

// Rotations in the left-handed space, angles in degrees. An Euler triple turns about z first, then x, then y; positive
// pitch looks down, +90 degrees of yaw take +z to +x. In a * b, b acts first.
namespace Engine
{
using Quaternion = glm::quat;

Quaternion FromEuler(float x, float y, float z);
inline Quaternion FromEuler(const Vector3& degrees) { return FromEuler(degrees.x, degrees.y, degrees.z); }
// Each angle 0..360.
Vector3 ToEuler(const Quaternion& rotation);

Quaternion FromAxisAngle(const Vector3& axis, float degrees);

// Turns +z to forward and +y as near to up as that allows. Without a direction nothing is turned.
Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3(0, 1, 0));

// The shortest turn that takes one direction to the other.
Quaternion FromTo(const Vector3& from, const Vector3& to);

// Along the sphere, the short way; the share is cut to 0..1.
Quaternion Blend(const Quaternion& from, const Quaternion& to, float share);

float AngleBetween(const Quaternion& a, const Quaternion& b);

// By at most so many degrees, never past the target.
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float degrees);
}
