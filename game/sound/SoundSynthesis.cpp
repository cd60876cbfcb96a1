#include "game/sound/SoundSynthesis.h"

#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/Engine.h"

namespace Vantreth
{
namespace
{
constexpr float Pi = 3.1415927f;

// Noise that goes on for a quarter of a second beyond its length. That rest fades into the beginning, so that a loop
// runs on without a step.
std::vector<float> LoopedNoise(std::size_t length)
{
    constexpr std::size_t Overlap = SoundSynthesis::SampleRate / 4;
    SeededRandom random(SoundSynthesis::WindSeed);
    std::vector<float> samples(length + Overlap);
    float noise = 0;
    for (float& sample : samples)
    {
        noise += (static_cast<float>(2 * random.NextDouble() - 1) - noise) * 0.018f;
        sample = noise;
    }
    for (std::size_t i = 0; i < Overlap; ++i)
    {
        // Squares that add up to one keep the loudness.
        const float turn = Pi / 2 * static_cast<float>(i) / Overlap;
        samples[i] = samples[length + i] * std::cos(turn) + samples[i] * std::sin(turn);
    }
    samples.resize(length);
    return samples;
}
}

std::vector<float> SoundSynthesis::Tone(float frequency, float seconds, float decay, float overtone)
{
    const int count = CeilToInt(seconds * SampleRate);
    const float exponent = decay < 0 ? 1.4f : 1.4f + 3.1f * std::min(decay, 1.0f);
    const float last = static_cast<float>(std::max(count, 2) - 1);

    std::vector<float> samples(count);
    for (int i = 0; i < count; ++i)
    {
        const float turn = 2 * Pi * (static_cast<float>(i) / SampleRate * frequency);
        const float wave = std::sin(turn) + overtone * std::sin(2.03f * turn);
        samples[i] = wave * std::pow(1 - static_cast<float>(i) / last, exponent) * 0.42f;
    }
    return samples;
}

void SoundSynthesis::AddKnock(std::vector<float>& samples, float frequency, float loudness)
{
    const float last = static_cast<float>(std::max<std::size_t>(samples.size(), 2) - 1);
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        // As a struck board rings: its higher tones are no multiples of the first.
        const float turn = 2 * Pi * (static_cast<float>(i) / SampleRate * frequency);
        const float wave = std::sin(turn) + 0.5f * std::sin(1.59f * turn) + 0.25f * std::sin(2.7f * turn);
        samples[i] += wave * std::pow(1 - static_cast<float>(i) / last, 6.0f) * loudness;
    }
}

std::vector<float> SoundSynthesis::Wind()
{
    std::vector<float> samples = LoopedNoise(WindSeconds * SampleRate);
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        const float time = static_cast<float>(i) / SampleRate;
        const float hum = std::sin(2 * Pi * 63 * time) * 0.016f + std::sin(2 * Pi * 91 * time) * 0.009f;
        const float swell = 0.82f + 0.18f * std::sin(Pi * time / 2);
        samples[i] = swell * (hum + 0.24f * samples[i]);
    }
    return samples;
}
}
