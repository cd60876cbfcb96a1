#include "engine/draw/Grain.h"

#include <cmath>
#include <cstdint>
#include <vector>

namespace Engine
{
namespace
{
// The shaders know the size, too.
constexpr int Side = 512;

// Some share for each whole place; the same again after a period in either direction.
float Chance(int x, int y, int period)
{
    const auto wrapped = [&](int place) { return static_cast<std::uint32_t>((place % period + period) % period); };
    std::uint32_t mixed = wrapped(x) * 0x9E3779B1u ^ wrapped(y) * 0x85EBCA77u ^ static_cast<std::uint32_t>(period);
    mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
    mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
    return static_cast<float>((mixed ^ (mixed >> 15)) >> 8) / 16777216.0f;
}

// -1..1.
float Specks(float x, float y, int period)
{
    const float column = std::floor(x), row = std::floor(y);
    const int left = static_cast<int>(column), low = static_cast<int>(row);
    const auto ease = [](float share) { return share * share * (3 - 2 * share); };
    const float across = ease(x - column), up = ease(y - row);
    const auto line = [&](int at) {
        const float from = Chance(left, at, period);
        return from + (Chance(left + 1, at, period) - from) * across;
    };
    const float from = line(low);
    return (from + (line(low + 1) - from) * up) * 2 - 1;
}
}

void Grain::Send()
{
    if (!texture.IsLost()) return;
    // Coarse ones, and finer ones that lie askew.
    constexpr int Coarse = 35, Fine = 68;
    std::vector<std::uint8_t> texels;
    texels.reserve(Side * Side);
    for (int row = 0; row < Side; ++row)
        for (int column = 0; column < Side; ++column)
        {
            const float x = static_cast<float>(column) / Side, y = static_cast<float>(row) / Side;
            const float specks =
                Specks(x * Coarse, y * Coarse, Coarse) + 0.6f * Specks((x - y) * Fine, (x + y) * Fine, Fine);
            texels.push_back(static_cast<std::uint8_t>(std::lround((specks / 1.6f * 0.5f + 0.5f) * 255)));
        }
    texture.Create(Side, Side, TexelFormat::R8, false);
    texture.SendPart(0, 0, Side, Side, texels.data());
}
}
