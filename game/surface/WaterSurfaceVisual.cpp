#include "game/surface/WaterSurfaceVisual.h"

#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/math/Numbers.h"
#include "game/look/VantrethPalette.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Vantreth
{
namespace
{
constexpr Color WaveCrestTint = Hex("6AA9AE");
constexpr float BoundsMargin = 0.02f;
// From the edge of the map, in tiles.
constexpr float CalmReach = 2;

// Sine and cosine of the present moment; the angle stays exact after hours of play.
struct Beat
{
    explicit Beat(double angle) : Sine(static_cast<float>(std::sin(angle))), Cosine(static_cast<float>(std::cos(angle)))
    {}

    // The sine of this beat's angle and another one together.
    float At(float sine, float cosine) const { return Sine * cosine + Cosine * sine; }

    float Sine, Cosine;
};
}

float WaterSurfaceVisual::WaveWeightForTriangleUseCount(int count)
{
    if (count <= 0) return 0;
    return count >= 6 ? 1 : 0.18f + Clamp01(static_cast<float>(count - 1) * 0.25f) * 0.47f;
}

void WaterSurfaceVisual::Configure(Engine::Mesh& targetMesh, int worldSeed)
{
    mesh = &targetMesh;
    basePositions = positions = targetMesh.Positions();
    std::vector<int> uses(positions.size());
    for (const std::uint32_t vertex : targetMesh.Triangles()) ++uses[vertex];

    // Out there lies the ocean, which does not move.
    const Vector3 edge = targetMesh.Bounds().Greatest;
    const auto calm = [&](const Vector3& position) {
        return Clamp01(std::min(edge.x - std::abs(position.x), edge.z - std::abs(position.z)) / CalmReach);
    };
    vertices.reserve(positions.size());
    for (std::size_t i = 0; i < positions.size(); ++i)
    {
        const float phase = 0.0017f * static_cast<float>(worldSeed) + 0.39f * positions[i].x + 0.31f * positions[i].z;
        vertices.push_back({std::sin(phase), std::cos(phase), std::sin(0.63f * phase), std::cos(0.63f * phase),
                            std::sin(0.83f * phase), std::cos(0.83f * phase),
                            WaveWeightForTriangleUseCount(uses[i]) * calm(positions[i])});
    }

    Bounds bounds = targetMesh.Bounds();
    bounds.Least.y -= BoundsMargin;
    bounds.Greatest.y += BoundsMargin;
    targetMesh.SetBounds(bounds);
}

void WaterSurfaceVisual::SetBaseColors(const std::vector<Color>& newColors)
{
    if (newColors.size() != basePositions.size()) return;
    baseColors = colors = newColors;
}

void WaterSurfaceVisual::OnUpdate()
{
    if (!mesh) return;
    if (Time::Unscaled() >= nextUpdate)
    {
        due = Time::Unscaled();
        nextUpdate = *due + UpdateInterval;
    }
    if (due && Display::Mode() != DisplayMode::None) ShowWave(*std::exchange(due, std::nullopt));
}

void WaterSurfaceVisual::ShowWave(double moment)
{
    const Beat slow(0.72 * moment), longer(0.36 * moment), pulse(0.48 * moment);
    for (std::size_t i = 0; i < vertices.size(); ++i)
    {
        const Vertex& vertex = vertices[i];
        const float wave = (slow.At(vertex.SlowSine, vertex.SlowCosine) * 0.0075f +
                            longer.At(vertex.LongSine, vertex.LongCosine) * 0.0045f) *
                           vertex.Weight;
        positions[i].y = basePositions[i].y + wave;
        if (baseColors.empty()) continue;

        const float brightness = 1 + MaximumColorPulse * vertex.Weight * pulse.At(vertex.PulseSine, vertex.PulseCosine);
        const float crest = Clamp01(wave / MaximumWaveHeight) * MaximumWaveCrestBlend;
        const Color& base = baseColors[i];
        colors[i] = {Blend(Clamp01(base.R * brightness), WaveCrestTint.R, crest),
                     Blend(Clamp01(base.G * brightness), WaveCrestTint.G, crest),
                     Blend(Clamp01(base.B * brightness), WaveCrestTint.B, crest), base.A};
    }
    mesh->SetPositions(positions);
    if (!baseColors.empty()) mesh->SetColors(colors);
}
}
