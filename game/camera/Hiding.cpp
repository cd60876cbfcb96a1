#include "game/camera/Hiding.h"

#include "engine/draw/MeshRenderer.h"

#include <cmath>

namespace Vantreth
{
namespace
{
// From either side.
bool Crosses(const Vector3& start, const Vector3& way, const Vector3& a, const Vector3& b, const Vector3& c)
{
    const Vector3 first = b - a, second = c - a, across = glm::cross(way, second);
    const float volume = glm::dot(first, across);
    if (std::abs(volume) < 1e-9f) return false;
    const Vector3 from = start - a, upright = glm::cross(from, first);
    const float u = glm::dot(from, across) / volume, v = glm::dot(way, upright) / volume;
    return u >= 0 && v >= 0 && u + v <= 1 && glm::dot(second, upright) / volume > 0;
}
}

bool Hides(const Renderer& surface, const Vector3& point, const Vector3& wayToViewer)
{
    const auto* const part = dynamic_cast<const MeshRenderer*>(&surface);
    const Mesh* const mesh = part ? part->Mesh() : nullptr;
    if (!mesh) return false;

    // One point is moved into the mesh's space, not all its corners out of it.
    const Affine toMesh = part->Object().World().Inverse();
    const Vector3 start = toMesh.Point(point), way = toMesh.Direction(wayToViewer);
    const std::vector<Vector3>& positions = mesh->Positions();
    const std::vector<std::uint32_t>& corners = mesh->Triangles();
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
        if (Crosses(start, way, positions[corners[i]], positions[corners[i + 1]], positions[corners[i + 2]]))
            return true;
    return false;
}
}
