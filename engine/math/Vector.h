#pragma once

#include <glm/common.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// The plain number types of the whole program. The space is left-handed: x right, y up, z forward; angles are degrees.
namespace Engine
{
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix = glm::mat4;

// A rectangle contains its left and top (or bottom) edges, not the opposite ones.
struct Rect
{
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    float Right() const { return X + Width; }
    float Bottom() const { return Y + Height; }
    bool Contains(Vector2 point) const
    {
        return point.x >= X && point.x < Right() && point.y >= Y && point.y < Bottom();
    }
    bool operator==(const Rect&) const = default;
};

// Without width or height where they do not meet.
inline Rect Intersection(const Rect& a, const Rect& b)
{
    const float left = glm::max(a.X, b.X), top = glm::max(a.Y, b.Y);
    return {left, top, glm::max(glm::min(a.Right(), b.Right()) - left, 0.0f),
            glm::max(glm::min(a.Bottom(), b.Bottom()) - top, 0.0f)};
}
}
