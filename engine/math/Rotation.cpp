/*
 * Builds quaternions from angles, axes and directions and takes them apart again. Directions are
 * first brought to length 1, and one too short for that yields the rotation that turns nothing.
 * RotateTowards measures the way with AngleBetween and hands Blend the matching share.
 */
#include "engine/math/Rotation.h"

#include "engine/math/Numbers.h"

namespace Engine
{
namespace
{
// Any direction at a right angle to a direction of length 1.
Vector3 Perpendicular(const Vector3& direction)
{
    const Vector3 other = std::abs(direction.x) < 0.7f ? Vector3(1, 0, 0) : Vector3(0, 1, 0);
    return glm::normalize(glm::cross(direction, other));
}
}

Quaternion FromEuler(float x, float y, float z)
{
    const Vector3 half = glm::radians(Vector3(x, y, z)) * 0.5f;
    const Quaternion aboutX(std::cos(half.x), std::sin(half.x), 0, 0);
    const Quaternion aboutY(std::cos(half.y), 0, std::sin(half.y), 0);
    const Quaternion aboutZ(std::cos(half.z), 0, 0, std::sin(half.z));
    return aboutY * aboutX * aboutZ;
}

Vector3 ToEuler(const Quaternion& rotation)
{
    const glm::mat3 axes = glm::mat3_cast(glm::normalize(rotation));
    // The third column is where +z ends up; its length over the ground is the cosine of the pitch.
    const float level = std::hypot(axes[2].x, axes[2].z);
    Vector3 radians(std::atan2(-axes[2].y, level), 0, 0);
    if (level > 1e-4f)
    {
        radians.y = std::atan2(axes[2].x, axes[2].z);
        radians.z = std::atan2(axes[0].y, axes[1].y);
    }
    else
    {
        // Straight up or down, yaw and roll turn about the same axis; yaw takes all of it.
        radians.y = std::atan2(-axes[0].z, axes[0].x);
    }
    const Vector3 degrees = glm::degrees(radians);
    return {Remainder(degrees.x, 360), Remainder(degrees.y, 360), Remainder(degrees.z, 360)};
}

Quaternion FromAxisAngle(const Vector3& axis, float degrees)
{
    const float half = glm::radians(degrees) * 0.5f;
    const Vector3 direction = Normalized(axis);
    if (direction == Vector3(0)) return Quaternion(1, 0, 0, 0);
    return Quaternion(std::cos(half), direction * std::sin(half));
}

Quaternion LookRotation(const Vector3& forward, const Vector3& up)
{
    const Vector3 z = Normalized(forward);
    if (z == Vector3(0)) return Quaternion(1, 0, 0, 0);

    const Vector3 x = Normalized(glm::cross(up, z));
    // Looking straight along up leaves the roll open, so the shortest turn decides it.
    if (x == Vector3(0)) return FromTo(Vector3(0, 0, 1), z);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quaternion FromTo(const Vector3& from, const Vector3& to)
{
    const Vector3 a = Normalized(from), b = Normalized(to);
    if (a == Vector3(0) || b == Vector3(0)) return Quaternion(1, 0, 0, 0);

    const float cosine = glm::dot(a, b);
    // For opposite directions the cross product vanishes, so half a turn about a perpendicular
    // serves.
    if (cosine < -0.999999f) return Quaternion(0, Perpendicular(a));
    // 1 + cosine and the cross product stand in the ratio of the half angle's cosine and sine, so
    // scaling to length 1 halves the angle without trigonometry.
    return glm::normalize(Quaternion(1 + cosine, glm::cross(a, b)));
}

Quaternion Blend(const Quaternion& from, const Quaternion& to, float share)
{
    const float t = Clamp01(share);
    const float dot = glm::dot(from, to);
    // A quaternion and its negative are the same rotation; the sign that lies nearer gives the
    // short way.
    const Quaternion near = dot < 0 ? -to : to;
    const float cosine = std::min(std::abs(dot), 1.0f);
    // So close together that the arc is a straight line.
    if (cosine > 0.9995f) return glm::normalize(from * (1 - t) + near * t);

    const float angle = std::acos(cosine);
    return (from * std::sin((1 - t) * angle) + near * std::sin(t * angle)) / std::sin(angle);
}

float AngleBetween(const Quaternion& a, const Quaternion& b)
{
    // The dot product is the cosine of half the angle, hence the 2 below; above 1, from rounding,
    // acos would give no number.
    const float cosine = std::min(std::abs(glm::dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0 : glm::degrees(2 * std::acos(cosine));
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float degrees)
{
    const float angle = AngleBetween(from, to);
    // With 90 degrees between them and 30 allowed, the share is a third.
    return angle <= degrees ? to : Blend(from, to, degrees / angle);
}
}
