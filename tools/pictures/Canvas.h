#pragma once

#include "engine/math/Vector.h"

#include <functional>
#include <string>
#include <vector>

// A picture in linear light, and what a camera would do to it.
namespace Pictures
{
using Engine::Vector2;
using Engine::Vector3;

class Canvas
{
public:
    Canvas(int width, int height) : Width(width), Height(height), pixels(static_cast<std::size_t>(width) * height) {}

    const int Width;
    const int Height;

    Vector3& At(int x, int y) { return pixels[static_cast<std::size_t>(y) * Width + x]; }
    const Vector3& At(int x, int y) const { return pixels[static_cast<std::size_t>(y) * Width + x]; }
    // Between pixels, 0..1 from the top left corner; the edge goes on outside.
    Vector3 Sample(float x, float y) const;

    Canvas Smaller(int factor) const;
    Canvas Blurred(int radius) const;
    // Bright places glow into their surroundings.
    void AddGlow(float strength);

    // Develops the light to display colours and writes a JPEG file; false when that fails.
    bool Save(const std::string& path, float exposure) const;

private:
    std::vector<Vector3> pixels;
};

// Always the same number for the same place, 0..1, unlike that of its neighbours.
float Chance(int x, int y, int which = 0);

// Calls the work for every row, several at a time.
void ForRows(int rows, const std::function<void(int row)>& work);
}
