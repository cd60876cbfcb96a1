/*
 * Paints three square pictures by asking a function for the shade at the middle of each texel.
 * ShingleAt, BoardAt and CanvasAt work alike: they find the piece in which a place lies and how
 * far across it, then vary the shade by chance, grain and edges. The first three channels multiply
 * a colour, and the fourth tells how well snow holds. Chance keeps no state, so the pictures come
 * out the same in each run. Each is painted at the first call and kept until the program ends.
 */
#include "game/buildings/models/BuildingPatterns.h"

#include "engine/draw/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vector.h"

#include <cmath>
#include <memory>
#include <numbers>
#include <vector>

namespace Vantreth
{
namespace
{
constexpr int Size = 256;

// 0..1, always the same for the same place; the last number keeps different questions apart.
float Chance(int x, int y, int question)
{
    // Unsigned numbers, so that the products may wrap and a negative place is allowed too.
    std::uint32_t bits = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u +
                         static_cast<std::uint32_t>(question) * 2246822519u;
    bits = (bits ^ (bits >> 13)) * 1274126177u;
    return static_cast<float>((bits ^ (bits >> 16)) & 0xffff) / 65535.0f;
}

// Streaks along y, as in wood and cloth.
float Grain(float x, float y, float length)
{
    // A streak is one texel wide and changes over the given length in texels. Each column starts
    // at its own offset, so the changes do not line up across the picture. The result lies between
    // -0.5 and 0.5, to be added to a shade.
    const int column = FloorToInt(x * Size);
    const float along = y * Size / length + Chance(column, 0, 90) * 7;
    const int step = FloorToInt(along);
    return Blend(Chance(column, step, 91), Chance(column, step + 1, 91), along - static_cast<float>(step)) - 0.5f;
}

// Warmer or colder by so much; and how well snow holds there.
Vector4 Tinted(float shade, float warmth, float snow = 1)
{
    // A shade of 0.8 with a warmth of 0.03 becomes 0.824, 0.8 and 0.776: red gains what blue
    // loses.
    return {shade * (1 + warmth), shade, shade * (1 - warmth), snow};
}

// Each is split by hand: their butts are ragged, their widths differ, and each lies in the shade of the next row.
Vector4 ShingleAt(float x, float y)
{
    constexpr float rows = 7, columns = 10;
    const int row = FloorToInt(y * rows);
    const float up = y * rows - static_cast<float>(row);
    // Every other row moves by half a shingle, and each row by up to 0.24 more, so that the gaps
    // do not run on from row to row.
    const float place = x * columns + (row % 2 == 0 ? 0 : 0.5f) + 0.24f * Chance(row, 0, 1);
    const int column = FloorToInt(place);
    const float across = place - static_cast<float>(column);
    const float left = 0.05f + 0.08f * Chance(column, row, 2);
    const float butt = 0.09f + 0.12f * Chance(column, row, 3);

    // It slides off the butts first, and the wind takes some of it.
    const float wind = std::sin(x * 9 + 2 * std::sin(y * 5)) * std::sin(y * 7 + 1);
    const float snow = Clamp01((up < butt + 0.1f ? 0.5f : 0.96f) - 0.2f * SmoothStep(wind));
    // Below the ragged butt lies the dark gap between two rows, which holds little snow. Nothing
    // further applies to it.
    if (up < butt) return Tinted(0.5f, -0.02f, 0.3f);
    float shade = 0.8f + 0.17f * Chance(column, row, 4) + 0.05f * Grain(x, y, 24);
    if (up < butt + 0.14f) shade += 0.1f;
    // From about two thirds up, the shade falls by as much as 30 percent towards the row above.
    shade *= 1 - 0.3f * SmoothStep((up - 0.66f) / 0.34f);
    if (across < left) shade *= 0.66f;
    return Tinted(shade, 0.06f * (Chance(column, row, 5) - 0.5f), across < left ? 0.75f * snow : snow);
}

Vector4 BoardAt(float x, float y)
{
    constexpr float boards = 7;
    const int board = FloorToInt(x * boards);
    const float across = x * boards - static_cast<float>(board);
    if (across < 0.07f) return Tinted(0.46f, 0);
    float shade = 0.82f + 0.14f * Chance(board, 0, 11) + 0.12f * Grain(x, y, 40);
    // The edge that the light meets.
    if (across < 0.16f) shade += 0.08f;
    if (across > 0.93f) shade *= 0.82f;
    // Where two pieces meet, and their nails.
    const float joint = 0.2f + 0.6f * Chance(board, 0, 12);
    // In texels, so that joint and nails keep their size whatever the number of boards.
    const float fromJoint = std::abs(y - joint) * Size;
    if (fromJoint < 1.5f) shade *= 0.6f;
    // Nails sit 8 texels above and below the joint and at 0.32 and 0.76 across the board, which
    // makes four for each joint.
    const float toNail = std::abs(fromJoint - 8), aside = std::abs(std::abs(across - 0.54f) - 0.22f) * Size / boards;
    if (toNail < 1.6f && aside < 1.6f) shade *= 0.55f;
    return Tinted(shade, 0.07f * (Chance(board, 0, 13) - 0.5f));
}

Vector4 CanvasAt(float x, float y)
{
    constexpr float lengths = 5;
    const int length = FloorToInt(x * lengths);
    const float across = x * lengths - static_cast<float>(length);
    // Sagging between its seams, and stained by rain.
    float shade = 0.9f + 0.07f * std::sin(across * std::numbers::pi_v<float>) + 0.05f * Grain(x, y, 60) +
                  0.03f * std::sin(y * 11 + 4 * Chance(length, 0, 21));
    if (across < 0.05f) shade *= 0.74f;
    else if (across < 0.1f) shade *= 1.03f;
    return Tinted(shade, 0.03f * (Chance(length, 0, 22) - 0.5f), across < 0.1f ? 0.6f : 0.92f);
}

std::unique_ptr<Texture> Paint(Vector4 (*shadeAt)(float x, float y))
{
    std::vector<std::uint8_t> pixels;
    pixels.reserve(static_cast<std::size_t>(Size) * Size * 4);
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x)
        {
            const Vector4 shade = shadeAt((static_cast<float>(x) + 0.5f) / Size, (static_cast<float>(y) + 0.5f) / Size);
            // Shades above one are cut off at 255, so a picture can darken a part's colour but not
            // brighten it. The added half rounds to the nearest step: 0.5 becomes 128.
            for (int part = 0; part < 4; ++part)
                pixels.push_back(static_cast<std::uint8_t>(Clamp01(shade[part]) * 255 + 0.5f));
        }
    auto painted = std::make_unique<Texture>(Size, Size, TextureFormat::Rgba, TextureFilter::Pattern);
    painted->TexelsPerUnit = Size;
    painted->Update(pixels.data());
    return painted;
}
}

const Engine::Texture& BuildingPatterns::Shingles()
{
    static const std::unique_ptr<Texture> picture = Paint(ShingleAt);
    return *picture;
}

const Engine::Texture& BuildingPatterns::Boards()
{
    static const std::unique_ptr<Texture> picture = Paint(BoardAt);
    return *picture;
}

const Engine::Texture& BuildingPatterns::Canvas()
{
    static const std::unique_ptr<Texture> picture = Paint(CanvasAt);
    return *picture;
}
}
