#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

// The small rules of arithmetic that the whole program shares, so that a half, a remainder or a blend means the same
// everywhere. Angles are degrees.
namespace Engine
{
// ---- Whole numbers. What no int can hold becomes the nearest one; "not a number" becomes 0.

inline int ToInt(double whole)
{
    if (std::isnan(whole)) return 0;
    return static_cast<int>(
        std::clamp<double>(whole, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// Halves go to the even neighbour: 0.5 is 0, 1.5 is 2, 2.5 is 2.
inline int RoundToInt(double value) { return ToInt(std::nearbyint(value)); }
inline int FloorToInt(double value) { return ToInt(std::floor(value)); }
inline int CeilToInt(double value) { return ToInt(std::ceil(value)); }

// Numbers from a file can be any: a sum with one of them stops at the ends of int instead of running over.
inline int CappedSum(std::int64_t a, std::int64_t b)
{
    return static_cast<int>(
        std::clamp<std::int64_t>(a + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// The same for times, which are so long that the sum itself could run over.
inline std::int64_t CappedTimeSum(std::int64_t a, std::int64_t b)
{
    std::int64_t sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b < 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max();
}

inline std::int64_t CappedTimeDifference(std::int64_t a, std::int64_t b)
{
    std::int64_t difference;
    if (!__builtin_sub_overflow(a, b, &difference)) return difference;
    return b > 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max();
}

// Which of so many places a seed chooses, whatever its sign: of 8 both 11 and -11 choose 3.
constexpr int ChosenPlace(std::int64_t seed, int count)
{
    const std::int64_t remainder = seed % count;
    return static_cast<int>(remainder < 0 ? -remainder : remainder);
}

// The smallest int has no positive twin of its own size.
inline std::int64_t Absolute(int value) { return std::abs(static_cast<std::int64_t>(value)); }

// ---- Ranges and blends. Every blend cuts its share to 0..1.

inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

inline float Blend(float from, float to, float share) { return from + (to - from) * Clamp01(share); }
inline Vector2 Blend(const Vector2& from, const Vector2& to, float share)
{
    return from + (to - from) * Clamp01(share);
}
inline Vector3 Blend(const Vector3& from, const Vector3& to, float share)
{
    return from + (to - from) * Clamp01(share);
}
inline Color Blend(const Color& from, const Color& to, float share)
{
    return {Blend(from.R, to.R, share), Blend(from.G, to.G, share), Blend(from.B, to.B, share),
            Blend(from.A, to.A, share)};
}

// Where value lies between the two, 0..1; 0 if they are equal.
inline float ShareBetween(float from, float to, float value)
{
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}

inline float SmoothStep(float share)
{
    const float x = Clamp01(share);
    return x * x * (3 - 2 * x);
}

// ---- Movement by at most a given amount, never past the target

inline float MoveTowards(float from, float to, float amount)
{
    return std::abs(to - from) <= amount ? to : from + std::copysign(amount, to - from);
}

inline Vector3 MoveTowards(const Vector3& from, const Vector3& to, float amount)
{
    const Vector3 way = to - from;
    const float length = glm::length(way);
    return length <= amount || length == 0 ? to : from + way * (amount / length);
}

// A direction of length 1; what is too short to have one gives zero.
constexpr float ShortestDirection = 1e-5f;

inline Vector2 Normalized(const Vector2& vector)
{
    const float length = glm::length(vector);
    return length > ShortestDirection ? vector / length : Vector2(0);
}

inline Vector3 Normalized(const Vector3& vector)
{
    const float length = glm::length(vector);
    return length > ShortestDirection ? vector / length : Vector3(0);
}

// ---- Remainders and angles

// Always 0..length, also below zero: the fraction of -0.25 is 0.75.
inline float Remainder(float value, float length)
{
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}

// Runs up from 0 to height and down again.
inline float TriangleWave(float value, float height)
{
    return height - std::abs(Remainder(value, 2 * height) - height);
}

// The short way from one angle to another, -180..180.
inline float AngleDifference(float from, float to)
{
    const float difference = Remainder(to - from, 360);
    return difference > 180 ? difference - 360 : difference;
}

inline float MoveAngleTowards(float from, float to, float amount)
{
    const float difference = AngleDifference(from, to);
    return std::abs(difference) <= amount ? to : from + std::copysign(amount, difference);
}

// ---- Comparison that overlooks what arithmetic has lost

inline bool ApproximatelyEqual(float a, float b)
{
    const float larger = std::max(std::abs(a), std::abs(b));
    return std::abs(b - a) < std::max(1e-6f * larger, 8 * std::numeric_limits<float>::denorm_min());
}
}
