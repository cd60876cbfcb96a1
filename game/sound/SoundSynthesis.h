#pragma once

#include <cstdint>
#include <vector>

// The game ships no sound files: every sound is computed from these formulas, in 32-bit floats throughout.
namespace Vantreth
{
struct SoundSynthesis
{
    static constexpr int SampleRate = 22050;
    static constexpr int WindSeconds = 4;
    static constexpr std::int32_t WindSeed = 14927;

    // A sine with a slightly inharmonic overtone that falls from full to silence. A higher decay (0..1) falls faster.
    static std::vector<float> Tone(float frequency, float seconds, float decay, float overtone);

    // Small speakers give back nothing below 200 Hz. Of a deep tone they let this be heard: a short knock upon it.
    static void AddKnock(std::vector<float>& samples, float frequency, float loudness);
    // A low hum under filtered noise that swells and ebbs once a loop. It begins where it ends: nobody hears the seam.
    static std::vector<float> Wind();
};
}
