#pragma once

#include <array>
#include <cstdint>

// The one generator behind everything that a seed decides: worlds, looks, weather, names. Saves keep only the seed, so
// its sequence must never change. Whoever starts a sequence owns it. Stands alone: it needs nothing of the engine.
//
// Draws that belong together go into named variables first; the order of arguments is not fixed.
namespace Engine
{
class SeededRandom
{
public:
    explicit SeededRandom(std::int32_t seed);

    // 0 .. 2147483646.
    std::int32_t Next();
    // 0 .. end - 1; 0 if there is nothing to choose from. A negative end is an error.
    std::int32_t Next(std::int32_t end);
    // begin .. end - 1; begin if both are equal. An end below the beginning is an error.
    std::int32_t Next(std::int32_t begin, std::int32_t end);
    // 0 included, 1 excluded.
    double NextDouble();
    // One draw between two numbers.
    float Range(float from, float to);

private:
    std::array<std::int32_t, 56> state{};
    int first = 0;
    int second = 21;
};
}
