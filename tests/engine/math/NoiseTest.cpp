/*
 * Guards the noise function in two ways: checksums over fixed patches detect any change of its
 * values, and a long walk through it checks range and smoothness.
 */
#include "engine/math/Noise.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <bit>
#include <cstdint>

using Engine::Noise;

namespace
{
// A square grid of samples, given by its corner and spacing, with the checksum expected for it.
struct Patch
{
    float Left, Top, Step;
    std::uint32_t Checksum;
};

std::uint32_t Checksum(const Patch& patch)
{
    std::uint32_t sum = 2166136261u;
    for (int row = 0; row < 200; ++row)
        for (int column = 0; column < 200; ++column)
        {
            const float value = Noise(patch.Left + static_cast<float>(column) * patch.Step,
                                      patch.Top + static_cast<float>(row) * patch.Step);
            // Takes the exact bits, so even a rounding difference in the last digit shows. The
            // unsigned product wraps around by definition.
            sum = (sum ^ std::bit_cast<std::uint32_t>(value)) * 16777619u;
        }
    return sum;
}
}

// Every saved world is computed from this noise anew. If a checksum differs, the world under the player's feet does.
TEST(NoiseSamples, NeverChange)
{
    const Patch patches[] = {
        {0, 0, 0.085f, 1333053100u},
        {-17.3f, 9.1f, 0.21f, 2139859858u},
        {9000.5f, -9999.25f, 0.125f, 1729324880u},
    };
    for (const Patch& patch : patches) EXPECT_EQ(Checksum(patch), patch.Checksum) << patch.Left;
}

TEST(NoiseSamples, FillTheWholeRangeSmoothly)
{
    // Each starts at the opposite end, so that the first samples replace them.
    float least = 1, most = 0, steepest = 0;
    for (int i = -100000; i < 100000; ++i)
    {
        const float x = static_cast<float>(i) * 0.01f;
        const float value = Noise(x, x * 0.37f);
        least = std::min(least, value);
        most = std::max(most, value);
        // Less than 0.04 for a step of 0.01 in x means a slope below 4.
        steepest = std::max(steepest, std::abs(value - Noise(x + 0.01f, (x + 0.01f) * 0.37f)));
    }
    EXPECT_LT(least, 0.08f);
    EXPECT_GT(most, 0.92f);
    EXPECT_LT(steepest, 0.04f);
}
