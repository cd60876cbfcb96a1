/*
 * Simplifies a mesh by laying a grid over its bounds and merging the corners within each cell. A
 * first pass finds the cell of every corner and the outermost corner per cell; a second walks the
 * triangles, drops those that collapse and makes merged corners on demand. Normals are summed on
 * the way and brought to unit length at the end.
 */
#include "engine/draw/CoarseMesh.h"

#include "engine/draw/Mesh.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace Engine
{
namespace
{
// Corners of one cell share their place, but only those that face the same way share their normal: edges stay hard.
int SideOf(const Vector3& normal)
{
    // Gives 0 to 5, two numbers per axis with the negative side second: (0, -1, 0) gives 3. On a
    // tie the later axis wins.
    const Vector3 size = glm::abs(normal);
    const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
    return axis * 2 + (normal[axis] < 0);
}
}

std::unique_ptr<Mesh> MakeCoarse(const Mesh& mesh, int cells)
{
    const Vector3 middle = mesh.Bounds().Center();
    const Vector3 half = mesh.Bounds().Extents();
    const float longest = std::max({half.x, half.y, half.z, 1e-6f});
    // Even the thinnest side has two cells, or a twig would vanish.
    const Vector3 cell =
        glm::min(Vector3(longest * 2.02f / static_cast<float>(cells)), glm::max(half, longest * 1e-3f) * 1.01f);

    // The outermost corner stands for all of its cell, so that the outline keeps its size.
    std::unordered_map<int, std::uint32_t> outermost;
    std::vector<int> cellOf;
    for (std::uint32_t i = 0; i < mesh.Positions().size(); ++i)
    {
        const Vector3 offset = mesh.Positions()[i] - middle;
        // With 16 cells and a longest half side of 8, a cell measures 1.01, so offsets of -8 to 8
        // floor to -8 to 7. Adding 64 makes them positive; the number below is unique only while
        // each place stays within 0..127, which limits cells to 128.
        const Vector3 place = glm::floor(offset / cell) + 64.0f;
        cellOf.push_back((static_cast<int>(place.x) * 128 + static_cast<int>(place.y)) * 128 +
                         static_cast<int>(place.z));
        const auto [entry, isNew] = outermost.try_emplace(cellOf.back(), i);
        const Vector3 best = mesh.Positions()[entry->second] - middle;
        if (!isNew && glm::dot(offset, offset) > glm::dot(best, best)) entry->second = i;
    }

    MeshShape shape;
    std::unordered_map<int, std::uint32_t> corners;
    const auto cornerFor = [&](std::uint32_t original) {
        // Sides stay below 8, so cell and side never mix in one key. The size before the push is
        // the new corner's index.
        const auto [place, isNew] = corners.try_emplace(cellOf[original] * 8 + SideOf(mesh.Normals()[original]),
                                                        static_cast<std::uint32_t>(shape.Positions.size()));
        if (isNew)
        {
            const std::uint32_t chosen = outermost[cellOf[original]];
            shape.Positions.push_back(mesh.Positions()[chosen]);
            shape.Normals.emplace_back(0);
            // Uv and color come from the corner that asks first, while the position comes from the
            // outermost one.
            if (!mesh.Uvs().empty()) shape.Uvs.push_back(mesh.Uvs()[original]);
            if (!mesh.Colors().empty())
            {
                const PackedColor& color = mesh.Colors()[original];
                shape.Colors.emplace_back(color.R / 255.0f, color.G / 255.0f, color.B / 255.0f, color.A / 255.0f);
            }
        }
        // Added once per use, so a normal shared by more of the kept triangles weighs more.
        shape.Normals[place->second] += mesh.Normals()[original];
        return place->second;
    };
    const std::vector<std::uint32_t>& triangles = mesh.Triangles();
    for (std::size_t i = 0; i < triangles.size(); i += 3)
    {
        const int a = cellOf[triangles[i]], b = cellOf[triangles[i + 1]], c = cellOf[triangles[i + 2]];
        // With two corners in one cell the triangle has shrunk to a line or a point.
        if (a == b || b == c || c == a) continue;
        for (std::size_t corner = 0; corner < 3; ++corner) shape.Triangles.push_back(cornerFor(triangles[i + corner]));
    }
    // At least a quarter of the triangles must go: of 1200 indices, 900 may remain, but 903 give
    // none.
    if (shape.Triangles.size() * 4 > triangles.size() * 3) return nullptr;

    for (Vector3& normal : shape.Normals)
    {
        const float length = glm::length(normal);
        // Opposite normals can cancel out; up then stands in, instead of a division by zero.
        normal = length > 0 ? normal / length : Vector3(0, 1, 0);
    }
    auto coarse = std::make_unique<Mesh>(mesh.Name(), std::move(shape));
    coarse->SetTwoSided(mesh.IsTwoSided());
    return coarse;
}
}
