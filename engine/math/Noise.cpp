/*
 * Lays a grid of whole numbers over the plane and blends, for a point, the slopes that belong to
 * the four corners of its cell. The shuffled table turns a column and a row into one of sixteen
 * directions, so a corner has the same slope from whichever cell it is seen. Nothing is kept
 * between calls: the result depends on the two coordinates alone.
 */
#include "engine/math/Noise.h"

#include <algorithm>
#include <cstdint>

namespace Engine
{
namespace
{
// Every byte once, shuffled.
constexpr std::uint8_t Shuffled[256] = {
    132, 224, 38,  93,  144, 212, 98,  30,  117, 137, 255, 90,  42,  64,  16,  141, 128, 240, 127, 71,  44,  181,
    197, 200, 187, 72,  151, 229, 143, 154, 175, 120, 78,  37,  80,  172, 68,  214, 82,  55,  58,  89,  48,  4,
    223, 0,   24,  124, 36,  176, 40,  104, 56,  67,  228, 170, 191, 153, 92,  209, 118, 248, 225, 102, 52,  220,
    230, 227, 22,  135, 49,  136, 14,  218, 192, 59,  21,  54,  106, 150, 182, 188, 190, 242, 246, 216, 76,  129,
    247, 107, 164, 134, 3,   239, 226, 19,  234, 70,  142, 168, 165, 94,  250, 173, 222, 6,   133, 211, 130, 8,
    115, 198, 35,  96,  213, 7,   232, 148, 194, 253, 123, 205, 138, 12,  81,  252, 95,  179, 97,  160, 39,  5,
    83,  69,  62,  235, 186, 183, 158, 20,  116, 217, 196, 178, 2,   221, 114, 88,  203, 237, 193, 73,  249, 241,
    122, 233, 47,  121, 18,  163, 185, 155, 45,  91,  238, 219, 145, 171, 60,  254, 13,  204, 46,  174, 110, 105,
    166, 167, 17,  201, 251, 206, 202, 215, 85,  66,  149, 84,  87,  146, 41,  162, 61,  103, 156, 210, 74,  125,
    119, 27,  65,  245, 243, 112, 100, 43,  236, 189, 57,  1,   113, 199, 25,  180, 29,  75,  109, 34,  63,  15,
    244, 50,  28,  152, 33,  77,  9,   101, 51,  231, 207, 11,  169, 53,  195, 184, 31,  157, 208, 161, 159, 139,
    23,  177, 32,  79,  26,  147, 99,  140, 86,  126, 10,  131, 111, 108};

// Sixteen directions of length 1, evenly around the circle.
struct Direction
{
    float X, Y;
};
// The cosines of 22.5, 45 and 67.5 degrees.
constexpr float A = 0.92387953f, B = 0.70710678f, C = 0.38268343f;
constexpr Direction Slopes[16] = {{1, 0},  {A, C},   {B, B},   {C, A},   {0, 1},  {-C, A}, {-B, B}, {-A, C},
                                  {-1, 0}, {-A, -C}, {-B, -B}, {-C, -A}, {0, -1}, {C, -A}, {B, -B}, {A, -C}};

// The true floor, below zero too.
int Floor(float value)
{
    // The cast cuts towards zero: -1.25 becomes -1, and since -1.25 lies below that, 1 is taken
    // off to give -2.
    const int cut = static_cast<int>(value);
    return cut - (value < static_cast<float>(cut));
}

// Level at both ends, so no crease shows where two cells meet; 0, 0.5 and 1 stay as they are.
float Ease(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

float Height(std::uint8_t corner, float x, float y)
{
    const Direction& slope = Slopes[corner & 15];
    return slope.X * x + slope.Y * y;
}
}

float Noise(float x, float y)
{
    const int column = Floor(x), row = Floor(y);
    const float right = x - static_cast<float>(column), up = y - static_cast<float>(row);
    // The mask makes the pattern repeat every 256 cells and keeps negative columns in the table:
    // -1 becomes 255.
    const std::uint8_t here = Shuffled[column & 255], next = Shuffled[(column + 1) & 255];

    const float a = Height(Shuffled[(here + row) & 255], right, up);
    const float b = Height(Shuffled[(next + row) & 255], right - 1, up);
    const float c = Height(Shuffled[(here + row + 1) & 255], right, up - 1);
    const float d = Height(Shuffled[(next + row + 1) & 255], right - 1, up - 1);

    const float across = Ease(right);
    const float low = a + (b - a) * across;
    const float high = c + (d - c) * across;
    // Slopes of length 1 blend to at most 0.7071 either way, so the factor gives half a unit
    // around 0.5; the clamp catches rounding.
    return std::clamp(0.5f + 0.70710678f * (low + (high - low) * Ease(up)), 0.0f, 1.0f);
}
}
