#include "engine/draw/SunView.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
// The scene stands on the ground; nothing that receives a shadow is higher or lower.
constexpr float Lowest = -0.5f;
constexpr float Highest = 3;
// What throws a shadow may stand outside the view, on the way to the sun.
constexpr float Reach = 40;
}

View SunViewFor(const View& camera, const Vector3& toSun, int mapSize)
{
    View sun;
    sun.Forward = -toSun;
    const Vector3 side = std::abs(toSun.y) > 0.99f ? Vector3(1, 0, 0) : Vector3(0, 1, 0);
    sun.Right = glm::normalize(glm::cross(side, sun.Forward));
    sun.Up = glm::cross(sun.Forward, sun.Right);

    // Where the edges of the view pass through the scene.
    Bounds seen;
    const float fall = std::min(camera.Forward.y, -0.05f);
    for (float x : {-1.0f, 1.0f})
        for (float y : {-1.0f, 1.0f})
            for (float height : {Lowest, Highest})
            {
                const Vector3 corner =
                    camera.Position + camera.Right * (x * camera.HalfWidth) + camera.Up * (y * camera.HalfHeight);
                const Vector3 point =
                    corner + camera.Forward * std::clamp((height - corner.y) / fall, 0.0f, camera.Far);
                seen.Include(
                    Vector3(glm::dot(point, sun.Right), glm::dot(point, sun.Up), glm::dot(point, sun.Forward)));
            }

    // A square of a size that only changes with the zoom.
    const Vector3 half = seen.Extents();
    sun.HalfWidth = sun.HalfHeight = std::ceil(std::max(half.x, half.y) * 4 + 0.5f) / 4;
    const float pixel = 2 * sun.HalfWidth / static_cast<float>(mapSize);
    sun.PixelsPerUnit = 1 / pixel;
    const Vector3 middle = seen.Center();
    sun.Position = sun.Right * (std::round(middle.x / pixel) * pixel) +
                   sun.Up * (std::round(middle.y / pixel) * pixel) + sun.Forward * (seen.Least.z - Reach);
    sun.Near = 0;
    sun.Far = Reach + 2 * half.z;
    return sun;
}
}
