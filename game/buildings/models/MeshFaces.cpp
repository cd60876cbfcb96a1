#include "game/buildings/models/MeshFaces.h"

#include "engine/math/Numbers.h"

#include <cmath>
#include <numbers>

namespace Vantreth
{
void AddFace(MeshShape& shape, const std::array<MeshCorner, 4>& corners)
{
    const auto first = static_cast<std::uint32_t>(shape.Positions.size());
    const Vector3 outward =
        Normalized(glm::cross(corners[2].Place - corners[0].Place + corners[3].Place - corners[1].Place,
                              corners[1].Place - corners[0].Place + corners[3].Place - corners[2].Place));
    for (const MeshCorner& corner : corners)
    {
        shape.Positions.push_back(corner.Place);
        shape.Normals.push_back(outward);
        shape.Uvs.push_back(corner.Uv);
        shape.Colors.push_back(corner.Shade);
    }
    shape.Triangles.insert(shape.Triangles.end(), {first, first + 2, first + 3, first, first + 3, first + 1});
}

// Both upper corners are one.
void AddTriangle(MeshShape& shape, const MeshCorner& left, const MeshCorner& right, const MeshCorner& tip)
{
    AddFace(shape, {left, right, tip, tip});
    shape.Triangles.resize(shape.Triangles.size() - 3);
    const auto first = static_cast<std::uint32_t>(shape.Positions.size()) - 4;
    shape.Triangles[shape.Triangles.size() - 3] = first;
    shape.Triangles[shape.Triangles.size() - 2] = first + 2;
    shape.Triangles[shape.Triangles.size() - 1] = first + 1;
}

void AddLevel(MeshShape& shape, float y, bool isUpward, const Color& shade, const Vector2& uv)
{
    const float side = isUpward ? 0.5f : -0.5f;
    AddFace(shape, {{{{-0.5f, y, -side}, uv, shade},
                     {{0.5f, y, -side}, uv, shade},
                     {{-0.5f, y, side}, uv, shade},
                     {{0.5f, y, side}, uv, shade}}});
}

Vector3 OnCircle(int corner, int corners, float radius)
{
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(corner) / static_cast<float>(corners);
    return {radius * std::sin(angle), 0, radius * std::cos(angle)};
}
}
