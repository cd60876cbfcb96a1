#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Ray.h"

#include <string_view>

// Looks along its object's +z without perspective. The picture shows what the main camera sees: the first active one
// whose object has the tag below. Without one the picture is black.
namespace Engine
{
// What a camera sees at one moment, for tests of many boxes.
struct View
{
    Vector3 Position;
    Vector3 Right;
    Vector3 Up;
    Vector3 Forward;
    float HalfWidth;
    float HalfHeight;
    float Near;
    float Far;
    float PixelsPerUnit;

    // Whether any of it can be in sight.
    bool Meets(const Bounds& box) const { return Meets(box.Center(), box.Extents()); }
    bool Meets(const Vector3& center, const Vector3& extents) const;
    bool Meets(const Vector3& center, float radius) const;
    // Whether all of it lies between the sides of the picture.
    bool Holds(const Bounds& box) const;
    // Distance along the view; 0 or less lies behind.
    float Depth(const Vector3& point) const { return glm::dot(point - Position, Forward); }
};

class Camera final : public Component
{
public:
    static constexpr std::string_view MainTag = "MainCamera";
    // None without an active one.
    static Camera* Main();

    // Half the visible height in units.
    float Size = 5;
    float Near = 0.1f;
    float Far = 120;
    Color ClearColor = Color::Black();

    Engine::View View() const;

    // 0..1 across the picture, y up; z is the depth along the view.
    Vector3 ToViewport(const Vector3& point) const;
    // Pixels from the bottom left corner; z is the depth along the view.
    Vector3 ToScreen(const Vector3& point) const;
    Ray ScreenRay(const Vector2& pixel) const;

    void OnEnabled() override;
    void OnDisabled() override;
};
}
