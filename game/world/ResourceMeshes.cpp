#include "game/world/ResourceMeshes.h"

#include "engine/math/Numbers.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

namespace Vantreth
{
namespace
{
struct Ring
{
    float Height;
    float Radius;
};

struct Turning
{
    int Segments;
    float DepthScale;
    float RingTwistRadians = 0;
    float RadialWave = 0;
    // How much of the sky the upper leaves keep from the lower ones.
    float Shade = 0;
};

// A closed solid of stacked rings, none of them quite round.
Mesh BuildFacetedMesh(const char* name, std::span<const Ring> rings, const Turning& turning)
{
    const int segments = turning.Segments, count = static_cast<int>(rings.size());
    MeshShape shape;
    for (int i = 0; i < count; ++i)
        for (int j = 0; j < segments; ++j)
        {
            const float along = static_cast<float>(i), around = static_cast<float>(j);
            const float angle = along * turning.RingTwistRadians +
                                2 * std::numbers::pi_v<float> * around / static_cast<float>(segments);
            const float irregular = std::sin(1.31f * along + 2.17f * around) * turning.RadialWave +
                                    static_cast<float>((17 * i + 37 * j) % 11) * 0.022f + 0.88f;
            const float radius = irregular * rings[i].Radius;
            shape.Positions.emplace_back(radius * std::sin(angle), rings[i].Height,
                                         radius * std::cos(angle) * turning.DepthScale);
        }
    const std::uint32_t bottom = static_cast<std::uint32_t>(shape.Positions.size()), top = bottom + 1;
    shape.Positions.emplace_back(0.0f, rings.front().Height, 0.0f);
    shape.Positions.emplace_back(0.0f, rings.back().Height, 0.0f);

    const auto at = [&](int ring, int segment) {
        return static_cast<std::uint32_t>(ring * segments + segment % segments);
    };
    for (int j = 0; j < segments; ++j)
    {
        shape.Triangles.insert(shape.Triangles.end(), {bottom, at(0, j + 1), at(0, j)});
        shape.Triangles.insert(shape.Triangles.end(), {top, at(count - 1, j), at(count - 1, j + 1)});
        for (int i = 0; i + 1 < count; ++i)
        {
            const std::uint32_t a = at(i, j), b = at(i, j + 1), c = at(i + 1, j), d = at(i + 1, j + 1);
            shape.Triangles.insert(shape.Triangles.end(), {a, b, c, b, d, c});
        }
    }
    constexpr Color shade(0.1f, 0.3f, 0.4f);
    if (turning.Shade > 0)
        for (const Vector3& position : shape.Positions)
            shape.Colors.push_back(Blend(Color::White(), shade, turning.Shade * Clamp01(0.45f - 1.3f * position.y)));
    return Mesh(name, std::move(shape));
}

// Every side of the solid by itself and nearly flat, as stone breaks. Side j of ring i begins at corner
// 4 * (i * segments + j).
Mesh Cleave(const char* name, const Mesh& solid, int segments, int rings)
{
    // How much stays of the soft shading over all sides.
    constexpr float softness = 0.3f;
    const std::vector<Vector3>& positions = solid.Positions();
    MeshShape shape;
    const auto add = [&](std::initializer_list<int> corners, const Vector3& outward) {
        const auto first = static_cast<std::uint32_t>(shape.Positions.size());
        for (const int corner : corners)
        {
            shape.Positions.push_back(positions[static_cast<std::size_t>(corner)]);
            shape.Normals.push_back(
                glm::normalize(glm::mix(outward, solid.Normals()[static_cast<std::size_t>(corner)], softness)));
        }
        return first;
    };
    for (int i = 0; i + 1 < rings; ++i)
        for (int j = 0; j < segments; ++j)
        {
            const int a = i * segments + j, b = i * segments + (j + 1) % segments;
            const int c = a + segments, d = b + segments;
            const Vector3 outward =
                glm::normalize(glm::cross(positions[d] - positions[a], positions[c] - positions[b]));
            const std::uint32_t first = add({a, b, c, d}, outward);
            for (const std::uint32_t corner : {0, 1, 2, 1, 3, 2}) shape.Triangles.push_back(first + corner);
        }
    const int bottom = rings * segments, top = bottom + 1;
    for (int j = 0; j < segments; ++j)
    {
        const int next = (j + 1) % segments, upper = (rings - 1) * segments;
        for (const std::uint32_t first :
             {add({bottom, next, j}, {0, -1, 0}), add({top, upper + j, upper + next}, {0, 1, 0})})
            shape.Triangles.insert(shape.Triangles.end(), {first, first + 1, first + 2});
    }
    return Mesh(name, std::move(shape));
}
}

Mesh& ResourceMeshes::TaperedTrunk()
{
    static constexpr Ring rings[] = {{-0.5f, 0.68f}, {-0.38f, 0.57f}, {0.08f, 0.42f}, {0.5f, 0.27f}, {0.64f, 0.1f}};
    static Mesh mesh = BuildFacetedMesh("Vantreth Tapered Tree Trunk", rings, {8, 0.92f});
    return mesh;
}

Mesh& ResourceMeshes::TaperedBranch()
{
    static constexpr Ring rings[] = {{-0.5f, 0.5f}, {0.15f, 0.36f}, {0.5f, 0.2f}};
    static Mesh mesh = BuildFacetedMesh("Vantreth Tapered Tree Branch", rings, {7, 0.9f});
    return mesh;
}

Mesh& ResourceMeshes::BroadleafCanopy()
{
    static constexpr Ring rings[] = {{-0.5f, 0.15f}, {-0.34f, 0.41f}, {-0.08f, 0.52f},
                                     {0.18f, 0.46f}, {0.38f, 0.27f},  {0.5f, 0.08f}};
    static Mesh mesh = BuildFacetedMesh("Vantreth Broadleaf Canopy", rings, {10, 0.92f, 0.09f, 0.08f, 0.85f});
    return mesh;
}

Mesh& ResourceMeshes::ConiferCanopy()
{
    // The two widest lie so close together that snow finds a slope right behind the tips of the branches.
    static constexpr Ring rings[] = {{-0.5f, 0.12f}, {-0.38f, 0.5f}, {-0.32f, 0.48f}, {0.14f, 0.27f}, {0.5f, 0.04f}};
    static Mesh mesh = BuildFacetedMesh("Vantreth Conifer Canopy", rings, {8, 0.92f, 0, 0, 0.4f});
    return mesh;
}

namespace
{
constexpr int StoneSides = 7;
}

Mesh& ResourceMeshes::AngularStone()
{
    static constexpr Ring rings[] = {{-0.5f, 0.3f}, {-0.34f, 0.5f}, {0.05f, 0.43f}, {0.34f, 0.28f}, {0.5f, 0.12f}};
    static Mesh mesh = Cleave("Vantreth Angular Stone", BuildFacetedMesh("", rings, {StoneSides, 0.84f}), StoneSides,
                              static_cast<int>(std::size(rings)));
    return mesh;
}

std::span<const Vector3, 4> ResourceMeshes::SideOfStone(int ring, int side)
{
    const std::size_t first = 4 * static_cast<std::size_t>(ring * StoneSides + side);
    return std::span(AngularStone().Positions()).subspan(first).first<4>();
}
}
