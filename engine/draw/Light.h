#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Color.h"

// Lights of the scene, and what surrounds it. All values may change at any moment and are read when the picture is
// drawn.
namespace Engine
{
enum class LightKind
{
    // Shines along the object's +z, everywhere. The first active one is the sun; there is no second.
    Sun,
    // Shines from the object's place and fades softly to nothing at its range. Throws no shadows.
    Point
};

class Light final : public Component
{
public:
    LightKind Kind = LightKind::Point;
    Engine::Color Color = Engine::Color::White();
    float Intensity = 1;
    float Range = 10;
    bool CastsShadows = false;

    void OnEnabled() override;
    void OnDisabled() override;
};

// One flat light from everywhere, and fog that leaves e^-(density * depth)^2 of a colour.
struct Surroundings
{
    static Color AmbientLight;
    static bool HasFog;
    static Color FogColor;
    static float FogDensity;
};
}
