#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Mesh.h"
#include "game/Engine.h"

#include <optional>
#include <vector>

// Lets the water's surface rise, fall and shimmer six times a second, also while the colony is paused. Waves are
// weakest at the shore. While there is no display it only keeps the beat: the first picture then shows the wave that is
// due.
namespace Vantreth
{
class WaterSurfaceVisual final : public Component
{
public:
    static constexpr double UpdateInterval = 0.16;
    static constexpr float MaximumWaveHeight = 0.01f;
    static constexpr float MaximumColorPulse = 0.02f;
    static constexpr float MaximumWaveCrestBlend = 0.075f;

    void Configure(Engine::Mesh& targetMesh, int worldSeed);
    // The colours at rest; another number of them than the mesh has is ignored.
    void SetBaseColors(const std::vector<Color>& colors);

    void OnUpdate() override;

    // By how many triangle corners use a vertex.
    static float WaveWeightForTriangleUseCount(int count);

private:
    void ShowWave(double moment);

    // Sine and cosine of the vertex's place in each of the three rhythms, so that a step needs no trigonometry of its
    // own.
    struct Vertex
    {
        float SlowSine, SlowCosine;
        float LongSine, LongCosine;
        float PulseSine, PulseCosine;
        float Weight;
    };

    Handle<Engine::Mesh> mesh;
    std::vector<Vertex> vertices;
    std::vector<Vector3> basePositions, positions;
    std::vector<Color> baseColors, colors;
    double nextUpdate = 0;
    // When the wave that is due began; none while it is shown.
    std::optional<double> due;
};
}
