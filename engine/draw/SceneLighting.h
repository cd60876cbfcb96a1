#pragma once

#include "engine/draw/Camera.h"
#include "engine/math/Color.h"

#include <array>

// For the folder engine/draw only.
namespace Engine
{
// The colour as light of some strength.
inline Vector3 ToLight(const Color& color, float strength) { return Vector3(color.R, color.G, color.B) * strength; }

// What lights one picture: the sky, the sun and the small lights in sight.
struct SceneLighting
{
    static constexpr std::size_t MostLights = 24;

    explicit SceneLighting(const View& view);

    // How far it draws a soft shadow over the ground, for each unit of height.
    Vector2 SunDraws() const;
    // As a share of a clear noon's: smoke has no side that could face the sun.
    float OnSmoke() const;

    Vector3 Ambient;
    Vector3 Sun{0, 0, 0};
    Vector3 ToSun{0, 1, 0};
    // Place and range of each small light, and its colour.
    std::array<Vector4, MostLights> Places;
    std::array<Vector4, MostLights> Colors;
    int Count = 0;

    bool HasShadows = false;
    // Only with shadows.
    View SunView;
};
}
