/*
 * Keeps a mesh's data in device buffers and draws from them. Bind compares what the device holds
 * with the mesh: lost vertices bring everything over again, otherwise only positions or colours
 * flagged as changed are sent. SendRest also fills the index count, the index width and the
 * pieces, so Draw and DrawPieces need a Bind before them. Large meshes have their triangles sorted
 * into a grid of pieces, from which DrawPieces picks those in view.
 */
#include "engine/draw/MeshOnDevice.h"

#include "engine/draw/Mesh.h"

#include <cmath>
#include <cstddef>
#include <vector>

namespace Engine
{
namespace
{
// Counts indices, three a triangle, so a mesh of fewer than 1000 triangles is left in one piece.
constexpr std::size_t FewestIndicesForPieces = 3000;
constexpr int PiecesPerSide = 12;
// In indices, like Piece::First: a run that ends at 3000 still takes in a piece that starts at
// 4998, while one at 5001 begins a new call.
constexpr int LargestGap = 2000;

// A direction in four bytes, as the device reads it.
std::uint32_t PackDirection(const Vector3& direction)
{
    // Ten bits for each axis in two's complement: 1 becomes 511 and -1 becomes 513. The mask cuts
    // off the sign bits that would otherwise spill into the next axis.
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

// Triangles go to a cell by the x and z of their first corner; height plays no part. Only the
// order of triangles changes, never the corner numbers, so the other buffers still fit.
std::vector<std::uint32_t> MeshOnDevice::SortIntoPieces(const Mesh& mesh)
{
    // Must come before the early return: a mesh that is sent again with few triangles may not keep
    // old pieces.
    pieces.clear();
    const std::vector<std::uint32_t>& triangles = mesh.Triangles();
    if (triangles.size() < FewestIndicesForPieces) return triangles;

    const Bounds& all = mesh.Bounds();
    // The lower limit keeps a mesh that is flat along an axis from dividing by zero.
    const Vector3 step = glm::max((all.Greatest - all.Least) / static_cast<float>(PiecesPerSide), Vector3(1e-6f));
    const auto cellAt = [&](const Vector3& point) {
        // A point on the greatest edge gives 12 and is brought back to 11, the last cell. Place x
        // 3, z 2 is cell 2 * 12 + 3 = 27.
        const Vector3 place = glm::clamp((point - all.Least) / step, Vector3(0), Vector3(PiecesPerSide - 1));
        return static_cast<std::size_t>(place.z) * PiecesPerSide + static_cast<std::size_t>(place.x);
    };
    std::vector<std::vector<std::uint32_t>> cells(PiecesPerSide * PiecesPerSide);
    for (std::size_t i = 0; i < triangles.size(); i += 3)
    {
        std::vector<std::uint32_t>& cell = cells[cellAt(mesh.Positions()[triangles[i]])];
        cell.insert(cell.end(), {triangles[i], triangles[i + 1], triangles[i + 2]});
    }

    std::vector<std::uint32_t> sorted;
    sorted.reserve(triangles.size());
    for (const std::vector<std::uint32_t>& cell : cells)
    {
        if (cell.empty()) continue;
        Piece& piece = pieces.emplace_back();
        piece.First = static_cast<int>(sorted.size());
        piece.Count = static_cast<int>(cell.size());
        // All three corners count, so the box also covers triangles that reach beyond their cell.
        for (std::uint32_t corner : cell) piece.Box.Include(mesh.Positions()[corner]);
        // Waves may move the corners later.
        piece.Box = Bounds::Around(piece.Box.Center(), piece.Box.Extents() + Vector3(0.1f));
        sorted.insert(sorted.end(), cell.begin(), cell.end());
    }
    return sorted;
}

// Pieces lie in the list in rising order, so those in view are gathered into runs from first to
// end, and each run is one call. Pieces out of view inside a small gap are drawn along.
void MeshOnDevice::DrawPieces(const View& view, const Affine& placement) const
{
    int first = 0, end = 0;
    const auto draw = [&] { DeviceProgram::DrawIndexed(first, end - first, areIndicesLarge, 1); };
    for (const Piece& piece : pieces)
    {
        if (!view.Meets(piece.Box.In(placement))) continue;
        // A few triangles out of sight cost less than another call.
        if (end > first && piece.First - end > LargestGap)
        {
            draw();
            first = piece.First;
        }
        else if (end == first) first = piece.First;
        end = piece.First + piece.Count;
    }
    // The last run is still open here; with nothing in view its count is 0.
    draw();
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
        // The colour input is fed for every mesh, so one without colours gets white for each
        // corner.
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

    const std::vector<std::uint32_t> triangles = SortIntoPieces(mesh);
    indexCount = static_cast<int>(triangles.size());
    // With 65535 corners the highest number is 65534 and still fits 16 bits.
    areIndicesLarge = mesh.Positions().size() > 65535;
    if (areIndicesLarge) return indices.Send(triangles.data(), triangles.size() * sizeof(std::uint32_t));
    const std::vector<std::uint16_t> small(triangles.begin(), triangles.end());
    indices.Send(small.data(), small.size() * sizeof(std::uint16_t));
}

void MeshOnDevice::Bind(const Mesh& mesh)
{
    // Read once, before anything is sent, since the same answer decides both the sending and the
    // feeding below.
    const bool isNew = vertices.IsLost();
    if (isNew) SendRest(mesh);
    if (isNew || PositionsChanged) SendPositions(mesh);
    if (isNew || ColorsChanged) SendColors(mesh);
    vertices.Bind();
    // The inputs stay tied to their buffers, so later changes need only new contents.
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
