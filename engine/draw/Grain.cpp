/*
 * Works out a square, seamless picture of soft noise and sends it to the device. Specks holds a
 * grid of pseudo-random values and blends between them, MakePicture mixes two such grids into
 * bytes, and Send uploads the result when the device has none. Send must come before Bind.
 */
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

// Soft specks of one size, so many of them along either side of the picture.
class Specks
{
public:
    // The count is also the seed, so each run gives the same specks.
    explicit Specks(int count) : count(count)
    {
        std::uint32_t state = static_cast<std::uint32_t>(count);
        for (int i = 0; i < count * count; ++i)
        {
            state = state * 1664525u + 1013904223u;
            // The shift leaves 24 bits, 0 to 16777215; dividing gives 0 to 2, and taking 1 away
            // gives -1 to 1.
            shares.push_back(static_cast<float>(state >> 8) / 8388607.5f - 1);
        }
    }

    // -1..1; the place counts from 0 to 1 and repeats.
    float At(float x, float y) const
    {
        x *= static_cast<float>(count), y *= static_cast<float>(count);
        const float column = std::floor(x), row = std::floor(y);
        // Flat at both ends, so no creases show along the grid lines: a share of 0.25 becomes
        // 0.15625.
        const auto ease = [](float share) { return share * share * (3 - 2 * share); };
        const float across = ease(x - column), up = ease(y - row);
        // With a count of 35, x = 0.99 lies at 34.65, between columns 34 and 0, which closes the
        // seam.
        const int left = Wrapped(column), right = Wrapped(column + 1);
        const auto line = [&](int first) {
            return shares[first + left] + (shares[first + right] - shares[first + left]) * across;
        };
        const float low = line(Wrapped(row) * count);
        return low + (line(Wrapped(row + 1) * count) - low) * up;
    }

private:
    // The remainder keeps the sign, hence the second step: with a count of 68, -3 becomes 65 and
    // 70 becomes 2.
    int Wrapped(float place) const { return (static_cast<int>(place) % count + count) % count; }

    int count;
    std::vector<float> shares;
};

std::vector<std::uint8_t> MakePicture()
{
    // Coarse ones, and finer ones that lie askew.
    const Specks coarse(35), fine(68);
    std::vector<std::uint8_t> texels;
    texels.reserve(Side * Side);
    for (int row = 0; row < Side; ++row)
        for (int column = 0; column < Side; ++column)
        {
            const float x = static_cast<float>(column) / Side, y = static_cast<float>(row) / Side;
            // A whole step in x or y moves both askew places by whole numbers, so the mix still
            // repeats. Dividing by 1 + 0.6 keeps it within -1 to 1.
            const float specks = (coarse.At(x, y) + 0.6f * fine.At(x - y, x + y)) / 1.6f;
            texels.push_back(static_cast<std::uint8_t>(std::lround((specks * 0.5f + 0.5f) * 255)));
        }
    return texels;
}
}

void Grain::Send()
{
    if (!texture.IsLost()) return;
    // Worked out at the first call and kept, so a later device only costs the sending.
    static const std::vector<std::uint8_t> picture = MakePicture();
    texture.Create(Side, Side, TexelFormat::R8, false);
    texture.SendPart(0, 0, Side, Side, picture.data());
}
}
