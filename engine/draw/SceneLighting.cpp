#include "engine/draw/SceneLighting.h"

#include "engine/draw/ActiveList.h"
#include "engine/draw/Light.h"
#include "engine/draw/Quality.h"
#include "engine/draw/SunView.h"
#include "engine/math/Numbers.h"

#include <algorithm>

namespace Engine
{
namespace
{
// Sky and sun together light a level ground at noon to about its own colour.
constexpr float AmbientShare = 0.74f;
constexpr float SunShare = 0.72f;

// Fires are there to be seen at night; by day they only warm the ground.
constexpr float SmallLightShare = 0.36f;
}

SceneLighting::SceneLighting(const View& view) : Ambient(ToLight(Surroundings::AmbientLight, AmbientShare))
{
    bool hasSun = false;
    std::array<float, MostLights> strengths{};
    for (const Light* light : ActiveList<Light>::All())
    {
        if (!light->IsActive() || light->Intensity <= 0) continue;
        const Affine& world = light->Object().World();
        if (light->Kind == LightKind::Sun)
        {
            if (hasSun) continue;
            hasSun = true;
            ToSun = -glm::normalize(world.Z);
            Sun = ToLight(light->Color, light->Intensity * SunShare);
            HasShadows = light->CastsShadows && Quality::ShowsSunShadows() && ToSun.y > 0.1f;
            if (HasShadows) SunView = SunViewFor(view, ToSun, Quality::ShadowResolution);
            continue;
        }
        if (Quality::PixelLights < 2 || light->Range <= 0 || !view.Meets(world.Position, light->Range)) continue;
        // Where a view holds more than fit, the strongest stay.
        std::size_t place = Count;
        if (Count < static_cast<int>(MostLights)) ++Count;
        else
        {
            place = std::min_element(strengths.begin(), strengths.end()) - strengths.begin();
            if (strengths[place] >= light->Intensity * light->Range) continue;
        }
        strengths[place] = light->Intensity * light->Range;
        Places[place] = Vector4(world.Position, light->Range);
        Colors[place] = Vector4(ToLight(light->Color, light->Intensity * SmallLightShare), 0);
    }
}

Vector3 SceneLighting::SunOnSurfaces() const
{
    // A warm sun counts more than it weighs: morning and evening are golden.
    const float warmth = Clamp01((Sun.x - Sun.z) * 6);
    const Vector3 gray(glm::dot(Sun, Vector3(0.3f, 0.59f, 0.11f)));
    return (gray + (Sun - gray) * (1 + 0.95f * warmth)) * 1.12f;
}
}
