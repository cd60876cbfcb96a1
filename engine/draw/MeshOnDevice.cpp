#include "engine/draw/MeshOnDevice.h"

#include "engine/draw/Mesh.h"

#include <cmath>
#include <cstddef>
#include <vector>

namespace Engine
{
namespace
{
// A direction in four bytes, as the device reads it.
std::uint32_t PackDirection(const Vector3& direction)
{
    const auto part = [](float value) {
        return static_cast<std::uint32_t>(static_cast<std::int32_t>(std::lround(value * 511))) & 1023u;
    };
    return part(direction.x) | part(direction.y) << 10 | part(direction.z) << 20;
}

struct SurfacePoint
{
    std::uint32_t Normal;
    Vector2 Uv;
};
}

void MeshOnDevice::SendPositions(const Mesh& mesh)
{
    positions.Send(mesh.Positions().data(), mesh.Positions().size() * sizeof(Vector3));
    PositionsChanged = false;
}

void MeshOnDevice::SendColors(const Mesh& mesh)
{
    if (mesh.Colors().empty())
    {
        const std::vector<PackedColor> plain(mesh.Positions().size(), Color::White());
        colors.Send(plain.data(), plain.size() * sizeof(PackedColor));
    }
    else colors.Send(mesh.Colors().data(), mesh.Colors().size() * sizeof(PackedColor));
    ColorsChanged = false;
}

void MeshOnDevice::SendRest(const Mesh& mesh)
{
    std::vector<SurfacePoint> points(mesh.Positions().size());
    for (std::size_t i = 0; i < points.size(); ++i)
        points[i] = {PackDirection(mesh.Normals()[i]), mesh.Uvs().empty() ? Vector2(0) : mesh.Uvs()[i]};
    surface.Send(points.data(), points.size() * sizeof(SurfacePoint));

    const std::vector<std::uint32_t>& triangles = mesh.Triangles();
    indexCount = static_cast<int>(triangles.size());
    areIndicesLarge = mesh.Positions().size() > 65535;
    if (areIndicesLarge) return indices.Send(triangles.data(), triangles.size() * sizeof(std::uint32_t));
    const std::vector<std::uint16_t> small(triangles.begin(), triangles.end());
    indices.Send(small.data(), small.size() * sizeof(std::uint16_t));
}

void MeshOnDevice::Bind(const Mesh& mesh)
{
    const bool isNew = vertices.IsLost();
    if (isNew) SendRest(mesh);
    if (isNew || PositionsChanged) SendPositions(mesh);
    if (isNew || ColorsChanged) SendColors(mesh);
    vertices.Bind();
    if (!isNew) return;

    using Kind = VertexInput::Kind;
    vertices.Feed(positions, {{0, Kind::Float, 3, 0}}, sizeof(Vector3));
    vertices.Feed(
        surface,
        {{1, Kind::Direction, 4, offsetof(SurfacePoint, Normal)}, {2, Kind::Float, 2, offsetof(SurfacePoint, Uv)}},
        sizeof(SurfacePoint));
    vertices.Feed(colors, {{3, Kind::Share, 4, 0}}, sizeof(PackedColor));
    vertices.FeedIndices(indices);
}

void MeshOnDevice::FeedRows(const DeviceBuffer& rows, int first)
{
    vertices.Feed(rows, {{4, VertexInput::Kind::Bits, 1, 0}}, sizeof(std::uint32_t), first * sizeof(std::uint32_t),
                  true);
}
}
