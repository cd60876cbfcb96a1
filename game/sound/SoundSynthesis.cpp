#include "game/sound/SoundSynthesis.h"

#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/Engine.h"

namespace Vantreth
{
namespace
{
constexpr float Pi = 3.1415927f;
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

std::vector<float> SoundSynthesis::Wind()
{
    SeededRandom random(WindSeed);
    std::vector<float> samples(WindSeconds * SampleRate);
    float noise = 0;
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        const float time = static_cast<float>(i) / SampleRate;
        noise += (static_cast<float>(2 * random.NextDouble() - 1) - noise) * 0.018f;
        const float hum = std::sin(2 * Pi * 63 * time) * 0.016f + std::sin(2 * Pi * 91 * time) * 0.009f;
        const float swell = 0.82f + 0.18f * std::sin(Pi * time / 2);
        samples[i] = swell * (hum + 0.24f * noise);
    }
    return samples;
}
}
