#pragma once

#include <memory>

// A mesh for the distance: corners that would lie within a few pixels of each other become one.
//
// For the folder engine/draw only.
namespace Engine
{
class Mesh;

// None when it would hardly have fewer triangles. The longest side is cut into so many cells.
std::unique_ptr<Mesh> MakeCoarse(const Mesh& mesh, int cells);
}
