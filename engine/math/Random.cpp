/*
 * Steps one 64-bit state, started from the system's random device until Seed replaces it, while
 * NewGuid draws from OpenSSL and so ignores the seed.
 */
#include "engine/math/Random.h"

#include "engine/data/Hash.h"

#include <openssl/rand.h>

#include <random>
#include <stdexcept>

namespace Engine
{
namespace
{
std::uint64_t state = (static_cast<std::uint64_t>(std::random_device{}()) << 32) | std::random_device{}();

std::uint64_t Next()
{
    state += 0x9E3779B97F4A7C15u;
    std::uint64_t mixed = (state ^ (state >> 30)) * 0xBF58476D1CE4E5B9u;
    mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
    return mixed ^ (mixed >> 31);
}
}

void Random::Seed(std::uint64_t seed) { state = seed; }

float Random::Range(float from, float to)
{
    // 24 bits fit a float exactly, and dividing by the largest such number lets the share reach 1.
    constexpr std::uint64_t Steps = (1 << 24) - 1;
    const float share = static_cast<float>(Next() >> 40) / static_cast<float>(Steps);
    return from + (to - from) * share;
}

int Random::Range(int begin, int end)
{
    if (begin >= end) return begin;
    const std::uint64_t count = static_cast<std::uint64_t>(static_cast<std::int64_t>(end) - begin);
    // Scales 32 random bits down to the count without a division: a draw of 0x80000000 with 6
    // places gives 3.
    return static_cast<int>(begin + static_cast<std::int64_t>((Next() >> 32) * count >> 32));
}

std::string NewGuid()
{
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("No secure random numbers can be had.");
    return ToHex(bytes, sizeof bytes);
}
}
