#pragma once

#include "tools/pictures/Canvas.h"
#include "tools/pictures/Shapes.h"

#include <functional>
#include <optional>

// Paints shapes as a camera in the landscape sees them: sun with soft shadows, light from the sky, haze with beams of
// light in it, still water that mirrors everything, smoke and small lamps.
namespace Pictures
{
struct View
{
    Vector3 Eye;
    Vector3 Target;
    float FieldOfViewDegrees;
};

struct Lamp
{
    Vector3 Place;
    Vector3 Light;
};

// A soft ball of smoke or mist.
struct Puff
{
    Vector3 Center;
    float Radius;
    Vector3 Color;
    float Density;
};

struct Air
{
    Vector3 ToSun;
    Vector3 Sun;
    // What falls from above and comes back from below.
    Vector3 FromSky;
    Vector3 FromGround;
    // The sky's light in any direction.
    std::function<Vector3(const Vector3& direction)> Sky;

    // Haze: its share a metre at height 0, and the height over which it falls to a third.
    float Haze;
    float HazeHeight;
    Vector3 HazeColor;
    // Sunlight that the haze scatters; it leaves dark beams behind what stands in the way.
    Vector3 Beams;

    std::optional<float> WaterLevel;
    Vector3 WaterColor{0.01f, 0.02f, 0.022f};
    float Ripples = 1;

    std::vector<Lamp> Lamps;
    std::vector<Puff> Puffs;
};

Canvas Paint(const Shapes& shapes, const View& view, const Air& air, int width, int height);
}
