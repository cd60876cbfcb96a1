/*
 * Holds a mesh's vertices and triangles, swaps in simpler shapes where little would be seen of the
 * full one, and joins placed parts into one mesh. The constructor makes the input fit together,
 * and the other methods rely on that: triangle indices are in range, and colours and uvs are
 * either empty or one per vertex. New positions or colours drop the simpler shapes and mark the
 * device's copy as out of date, while SetBounds and the destructor report to SceneInstances.
 */
#include "engine/draw/Mesh.h"

#include "engine/draw/CoarseMesh.h"
#include "engine/draw/MeshOnDevice.h"
#include "engine/draw/SceneInstances.h"
#include "engine/math/Numbers.h"

#include <algorithm>
#include <utility>

namespace Engine
{
namespace
{
std::vector<Vector3> SumNormals(const std::vector<Vector3>& positions, const std::vector<std::uint32_t>& triangles)
{
    std::vector<Vector3> normals(positions.size(), Vector3(0));
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
    {
        const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        // The cross product is as long as twice the triangle's area, so large triangles weigh more
        // in the sum.
        const Vector3 outward = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
        normals[a] += outward;
        normals[b] += outward;
        normals[c] += outward;
    }
    // Small parts have tiny triangles, whose sums are still directions.
    for (Vector3& normal : normals)
    {
        const float length = glm::length(normal);
        normal = length > 0 ? normal / length : Vector3(0, 1, 0);
    }
    return normals;
}
}

Mesh::Mesh(std::string_view name, MeshShape shape)
    : name(name), positions(std::move(shape.Positions)), normals(std::move(shape.Normals)), uvs(std::move(shape.Uvs)),
      triangles(std::move(shape.Triangles))
{
    const std::uint32_t end = static_cast<std::uint32_t>(positions.size());
    // One bad index drops all triangles. This must come before SumNormals, which uses the indices
    // unchecked.
    if (triangles.size() % 3 != 0 || std::any_of(triangles.begin(), triangles.end(), [&](auto i) { return i >= end; }))
        triangles.clear();
    if (normals.size() != positions.size()) normals = SumNormals(positions, triangles);
    if (uvs.size() != positions.size()) uvs.clear();
    if (shape.Colors.size() == positions.size()) colors.assign(shape.Colors.begin(), shape.Colors.end());
    for (const Vector3& position : positions) bounds.Include(position);
    if (positions.empty()) bounds = Bounds::Around(Vector3(0), Vector3(0));
}

Mesh::~Mesh()
{
    Expire();
    SceneInstances::Current().MeshChanged(*this);
}

MeshOnDevice& Mesh::OnDevice()
{
    if (!onDevice) onDevice = std::make_unique<MeshOnDevice>();
    return *onDevice;
}

Mesh& Mesh::ForRadius(float pixels)
{
    // Large meshes are the land itself, unless they bring simpler ones; those of a few triangles are simple enough.
    constexpr int Fewest = 20, Most = 1000;
    constexpr std::array<float, 3> Radii{40, 20, 9};
    constexpr std::array<int, 3> Cells{5, 3, 2};
    if (TriangleCount() < Fewest || (TriangleCount() > Most && !hasOwnSimpler)) return *this;
    // From coarsest to finest: at 15 pixels level 2 is passed over, as 15 >= 9, and level 1 with 3
    // cells is taken. Where a level has no shape, the next finer one is tried.
    for (std::size_t level = Radii.size(); level-- > 0;)
    {
        if (pixels >= Radii[level]) continue;
        Coarse& simpler = coarse[level];
        if (!simpler.IsMade) simpler.Shape = MakeCoarse(*this, Cells[level]);
        // Also set when MakeCoarse gave nothing, so that a failed try is not repeated at the next
        // call.
        simpler.IsMade = true;
        if (simpler.Shape) return *simpler.Shape;
    }
    return *this;
}

void Mesh::SetSimpler(std::array<std::unique_ptr<Mesh>, 3> simpler)
{
    // Marked as made even when null, so ForRadius goes on to a finer level and makes none of its
    // own.
    for (std::size_t level = 0; level < simpler.size(); ++level) coarse[level] = {std::move(simpler[level]), true};
    hasOwnSimpler = true;
}

// What is merged is seen at every zoom, so only what is small even in a close-up is made simpler.
const Mesh& Mesh::ForPart(const Affine& placement) const
{
    const float radius = glm::length(bounds.In(placement).Extents());
    const std::size_t level = radius < 0.06f ? 1 : 0;
    return radius < 0.2f && hasOwnSimpler && coarse[level].Shape ? *coarse[level].Shape : *this;
}

bool Mesh::SetPositions(const std::vector<Vector3>& newPositions)
{
    if (newPositions.size() != positions.size()) return false;
    positions = newPositions;
    // These still show the old positions. Whoever holds a simpler mesh from ForRadius must let go
    // of it before, for it is destroyed here. Normals and bounds stay as they were.
    coarse = {};
    hasOwnSimpler = false;
    OnDevice().PositionsChanged = true;
    return true;
}

bool Mesh::SetColors(const std::vector<Color>& newColors)
{
    if (newColors.size() != positions.size()) return false;
    colors.assign(newColors.begin(), newColors.end());
    coarse = {};
    hasOwnSimpler = false;
    OnDevice().ColorsChanged = true;
    return true;
}

void Mesh::SetBounds(const Engine::Bounds& value)
{
    bounds = value;
    SceneInstances::Current().MeshChanged(*this);
}

std::unique_ptr<Mesh> Mesh::Combine(std::string_view name, const std::vector<MeshPart>& parts, const Affine& root,
                                    std::vector<int>* firstCorners)
{
    std::size_t vertices = 0, indices = 0;
    bool hasColors = false, hasUvs = false;
    // Colours and uvs are decided over all parts first, since one part that has them makes the
    // others need fillers.
    for (const MeshPart& part : parts)
    {
        const Mesh& mesh = part.Mesh->ForPart(part.Placement);
        vertices += mesh.positions.size();
        indices += mesh.triangles.size();
        hasColors |= !mesh.colors.empty();
        hasUvs |= !mesh.uvs.empty();
    }

    auto combined = std::make_unique<Mesh>(name, MeshShape());
    Mesh& all = *combined;
    all.positions.reserve(vertices);
    all.normals.reserve(vertices);
    all.triangles.reserve(indices);
    if (hasColors) all.colors.reserve(vertices);
    if (hasUvs) all.uvs.reserve(vertices);
    // The constructor gave the empty mesh a point at the origin; left in, it would stretch the box
    // of parts far away.
    all.bounds = {};

    const Affine toRoot = root.Inverse();
    for (const MeshPart& part : parts)
    {
        const Mesh& mesh = part.Mesh->ForPart(part.Placement);
        const Affine placement = toRoot * part.Placement;
        // Cross products of the axes keep normals upright on unequally scaled parts: with X
        // doubled, (1, 1, 0) becomes (1, 2, 0) before it is brought to length 1.
        const Vector3 normalX = glm::cross(placement.Y, placement.Z), normalY = glm::cross(placement.Z, placement.X),
                      normalZ = glm::cross(placement.X, placement.Y);
        // A mirrored part would show its inside.
        const bool isMirrored = glm::dot(placement.X, normalX) < 0;
        // Mirroring also turns the cross products about, and this factor turns the normals back.
        const float side = isMirrored ? -1.0f : 1.0f;
        const auto first = static_cast<std::uint32_t>(all.positions.size());
        if (firstCorners) firstCorners->push_back(static_cast<int>(first));

        for (const Vector3& position : mesh.positions)
        {
            all.positions.push_back(placement.Point(position));
            all.bounds.Include(all.positions.back());
        }
        for (const Vector3& normal : mesh.normals)
        {
            const Vector3 turned = (normalX * normal.x + normalY * normal.y + normalZ * normal.z) * side;
            const float length = glm::length(turned);
            all.normals.push_back(length > 0 ? turned / length : Vector3(0, 1, 0));
        }
        for (std::size_t i = 0; i < mesh.triangles.size(); i += 3)
        {
            all.triangles.push_back(first + mesh.triangles[i]);
            all.triangles.push_back(first + mesh.triangles[i + (isMirrored ? 2 : 1)]);
            all.triangles.push_back(first + mesh.triangles[i + (isMirrored ? 1 : 2)]);
        }
        if (hasColors)
        {
            all.colors.insert(all.colors.end(), mesh.colors.begin(), mesh.colors.end());
            // Fills up with white to one colour a vertex, which needs this part's positions to be
            // in already.
            all.colors.resize(all.positions.size(), Color::White());
        }
        if (hasUvs)
        {
            all.uvs.insert(all.uvs.end(), mesh.uvs.begin(), mesh.uvs.end());
            all.uvs.resize(all.positions.size(), Vector2(0));
        }
    }
    if (all.positions.empty()) all.bounds = Bounds::Around(Vector3(0), Vector3(0));
    return combined;
}
}
