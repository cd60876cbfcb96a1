/*
 * Fills places 1 to 55 of a table from the seed, then makes each number by subtracting one place
 * from another and writing the result back. The two indices run round the table, so a draw depends
 * on how many came before it. The other draws go through Next(), and a range wider than 2147483647
 * takes two numbers where the rest take one.
 */
#include "engine/math/SeededRandom.h"

#include <stdexcept>

namespace Engine
{
namespace
{
constexpr std::int32_t Modulus = 2147483647;

// Wraps around instead of overflowing.
std::int32_t Difference(std::int32_t a, std::int32_t b)
{
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
}

std::int32_t DifferenceInRange(std::int32_t a, std::int32_t b)
{
    const std::int32_t difference = Difference(a, b);
    return difference < 0 ? difference + Modulus : difference;
}
}

SeededRandom::SeededRandom(std::int32_t seed)
{
    // The smallest int has no positive twin. A seed and its negative give the same sequence.
    const std::int32_t size = seed == INT32_MIN ? Modulus : seed < 0 ? -seed : seed;
    std::int32_t last = Difference(161803398, size);
    std::int32_t value = 1;
    state[55] = last;
    for (int i = 1; i < 55; ++i)
    {
        // 21 and 55 share no factor, so places 1 to 54 are each met once: 21, 42, 8 and so on.
        std::int32_t& place = state[21 * i % 55];
        place = value;
        value = DifferenceInRange(last, value);
        last = place;
    }
    for (int pass = 0; pass < 4; ++pass)
        for (int i = 1; i < 56; ++i) state[i] = DifferenceInRange(state[i], state[1 + (i + 30) % 55]);
}

std::int32_t SeededRandom::Next()
{
    first = first == 55 ? 1 : first + 1;
    second = second == 55 ? 1 : second + 1;
    std::int32_t value = Difference(state[first], state[second]);
    // The modulus itself is kept out so that NextDouble stays below 1.
    if (value == Modulus) --value;
    if (value < 0) value += Modulus;
    return state[first] = value;
}

// Multiplied, not divided: the last bit differs.
double SeededRandom::NextDouble() { return Next() * (1.0 / Modulus); }

float SeededRandom::Range(float from, float to) { return from + (to - from) * static_cast<float>(NextDouble()); }

std::int32_t SeededRandom::Next(std::int32_t end)
{
    if (end < 0) throw std::invalid_argument("SeededRandom: the end is negative.");
    return static_cast<std::int32_t>(NextDouble() * end);
}

std::int32_t SeededRandom::Next(std::int32_t begin, std::int32_t end)
{
    if (begin > end) throw std::invalid_argument("SeededRandom: the end lies below the beginning.");

    const std::int64_t range = static_cast<std::int64_t>(end) - begin;
    if (range <= Modulus) return static_cast<std::int32_t>(static_cast<std::int64_t>(NextDouble() * range) + begin);

    // One draw has too few values for so wide a range; a second one gives it a sign.
    std::int32_t wide = Next();
    if (Next() % 2 == 0) wide = -wide;
    // Moves -2147483646..2147483646 up to 0..4294967292; the divisor is one more, so the share
    // stays below 1.
    const double share = (wide + 2147483646.0) / 4294967293.0;
    return static_cast<std::int32_t>(static_cast<std::int64_t>(share * range) + begin);
}
}
