#pragma once

#include "engine/draw/QuadList.h"

#include <cstdint>
#include <string>
#include <vector>

// What was on the display: four bytes a pixel, rows from top to bottom.
namespace Engine
{
struct Picture
{
    int Width = 0;
    int Height = 0;
    std::vector<std::uint8_t> Pixels;

    bool IsEmpty() const { return Pixels.empty(); }
    // Outside the picture: all 0.
    PackedColor At(int x, int y) const;
    // Writes a PNG file; false when that fails.
    bool Save(const std::string& path) const;
};
}
