#pragma once

#include "game/sound/SoundSynthesis.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

// How loud samples of the game's own rate are, where nobody can listen.
namespace Vantreth
{
inline float Loudest(const std::vector<float>& samples)
{
    float loudest = 0;
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    return loudest;
}

// In decibels below full scale, of what a small speaker gives back.
inline float LevelAbove200Hertz(std::vector<float> samples)
{
    // A steep filter: two stages of second order.
    const double turn = 2 * std::numbers::pi * 200 / SoundSynthesis::SampleRate;
    for (const double quality : {0.5412, 1.3066})
    {
        const double alpha = std::sin(turn) / (2 * quality), cosine = std::cos(turn), scale = 1 + alpha;
        double in1 = samples.front(), in2 = in1, out1 = 0, out2 = 0;
        for (float& sample : samples)
        {
            const double in = sample;
            const double out =
                ((1 + cosine) / 2 * (in - 2 * in1 + in2) + 2 * cosine * out1 - (1 - alpha) * out2) / scale;
            in2 = std::exchange(in1, in);
            out2 = std::exchange(out1, out);
            sample = static_cast<float>(out);
        }
    }
    double power = 0;
    for (const float sample : samples) power += static_cast<double>(sample) * sample;
    return static_cast<float>(10 * std::log10(power / static_cast<double>(samples.size())));
}
}
