#pragma once

#include <cstdint>
#include <string>

// Chance that no save depends on: pitches, pauses, the way a stroll takes. Tests can seed it.
namespace Engine
{
class Random
{
public:
    // Both ends included.
    static float Range(float from, float to);
    // The end is excluded; begin if there is nothing to choose from.
    static int Range(int begin, int end);

    static void Seed(std::uint64_t seed);
};

// 32 lower-case hex digits that nobody can guess.
std::string NewGuid();
}
