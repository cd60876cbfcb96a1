#pragma once

#include "engine/draw/Mesh.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <array>

// How the meshes of models are put together, face by face. Only their own source files need it.
namespace Vantreth
{
constexpr Color Gray(float shade) { return {shade, shade, shade}; }

// Seen from outside, in the order left below, right below, left above, right above.
struct MeshCorner
{
    Vector3 Place;
    Vector2 Uv{0, 0};
    Color Shade = Color::White();
};

// With a normal of its own: edges stay hard.
void AddFace(MeshShape& shape, const std::array<MeshCorner, 4>& corners);
void AddTriangle(MeshShape& shape, const MeshCorner& left, const MeshCorner& right, const MeshCorner& tip);
// A plain square of side 1 around the y axis.
void AddLevel(MeshShape& shape, float y, bool isUpward, const Color& shade, const Vector2& uv = Vector2(0));

// One of the four upright sides of a unit cube: how to get from a place on it, 0..1 across and up, to the cube.
struct CubeSide
{
    Vector3 Outward;
    Vector3 Right;

    Vector3 At(float across, float up, float out = 0) const
    {
        return Outward * (0.5f + out) + Right * (across - 0.5f) + Vector3(0, up - 0.5f, 0);
    }
};
inline const std::array<CubeSide, 4> CubeSides{
    {{{0, 0, -1}, {1, 0, 0}}, {{0, 0, 1}, {-1, 0, 0}}, {{-1, 0, 0}, {0, 0, -1}}, {{1, 0, 0}, {0, 0, 1}}}};

// One of so many places around the y axis; seen from outside they run to the left.
Vector3 OnCircle(int corner, int corners, float radius);
}
