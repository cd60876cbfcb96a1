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
constexpr float SunShare = 1;

// Fires are there to be seen at night; by day they only warm the ground. The brighter the sky, the smaller their share.
float SmallLightShare(float skyBrightness)
{
    constexpr float AtNight = 0.9f, AtNoon = 0.1f;
    constexpr float NightSky = 0.6f, NoonSky = 1.35f;
    return Blend(AtNight, AtNoon, ShareBetween(NightSky, NoonSky, skyBrightness));
}

float Brightness(const Vector3& light) { return glm::dot(light, Vector3(0.3f, 0.59f, 0.11f)); }

// A warm sun that has lost its strength is low: it sets the land aglow, however flat its rays, and leaves the shade to
// a violet sky. That comes and goes slowly, since a day takes only minutes. The moon is brighter to the eye than it is.
void Grade(float intensity, float height, Vector3& sun, Vector3& ambient)
{
    const float warmth = (sun.x - sun.z) / std::max(sun.x, 1e-3f);
    const float golden = SmoothStep((warmth + 0.4f) / 0.85f) * Clamp01((0.9f - intensity) * 5.5f);
    const float cool = Clamp01(-4 * warmth) * Clamp01((0.6f - intensity) * 5);
    const Vector3 day = Blend(Vector3(1.2f, 1.17f, 1.04f), Vector3(1.25f, 1.25f, 1.35f), cool);
    sun *= Blend(day, Vector3(2.45f, 1.98f, 1.16f) * (0.95f / std::max(height, 0.5f)), golden);
    ambient *= Blend(Vector3(1, 1, 1.08f), Vector3(1.05f, 0.96f, 1.55f), golden) * (1 + 0.42f * cool);
}

// Air that is thicker than on a clear night holds the sun back and spreads its light: everything turns gray and flat,
// and pale in dense fog.
void Veil(Vector3& sun, Vector3& ambient)
{
    constexpr float ClearestVeil = 0.0075f, DensestVeil = 0.0135f;
    const float veil = Surroundings::HasFog ? ShareBetween(ClearestVeil, DensestVeil, Surroundings::FogDensity) : 0;
    const auto gray = [](const Vector3& light) { return Vector3(Brightness(light)); };
    sun = Blend(sun, gray(sun), 0.8f * veil) * (1 - 0.62f * veil);
    ambient = Blend(ambient, gray(ambient) * Vector3(0.96f, 1, 1.1f), veil) * (1 + 0.5f * veil * veil);
}
}

SceneLighting::SceneLighting(const View& view) : Ambient(ToLight(Surroundings::AmbientLight, AmbientShare))
{
    bool hasSun = false;
    float skyBrightness = Brightness(ToLight(Surroundings::AmbientLight, 1));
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
            skyBrightness += Brightness(Sun);
            Grade(light->Intensity, ToSun.y, Sun, Ambient);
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
        Colors[place] = Vector4(ToLight(light->Color, light->Intensity), 0);
    }
    const float share = SmallLightShare(skyBrightness);
    for (int i = 0; i < Count; ++i) Colors[i] *= share;
    Veil(Sun, Ambient);
}

float SceneLighting::OnSmoke() const
{
    constexpr float Noon = 1.45f;
    return std::min(Brightness(Ambient + Sun) / Noon, 1.0f);
}

// True shadows need no help. A sun in the zenith draws too little to be seen, and a very low one too far.
Vector2 SceneLighting::SunDraws() const
{
    if (HasShadows) return Vector2(0);
    constexpr float Emphasis = 2, Farthest = 0.8f;
    const Vector2 drawn = Vector2(ToSun.x, ToSun.z) * (-Emphasis / std::max(ToSun.y, 0.1f));
    return drawn * std::min(1.0f, Farthest / std::max(glm::length(drawn), 1e-4f));
}
}
