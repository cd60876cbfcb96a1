#pragma once

#include "engine/draw/Mesh.h"
#include "game/Engine.h"

#include <memory>
#include <string_view>
#include <vector>

// A skin over rings, one above the other: torsos, limbs, boots, braids.
namespace Vantreth
{
struct LoftRing
{
    float Height;
    // Half the width along x and along z.
    float Width, Depth;
    float X = 0, Z = 0;
};

struct Loft
{
    // A ring is round, or has corners that are as soft as this says: 0 for a box.
    static constexpr float Round = 1;

    // Ends at both sides, if a ring there has no width of its own, in a point, else in a flat lid.
    static MeshShape Shape(const std::vector<LoftRing>& rings, int segments, float softness = Round);
    // With simpler ones for the distance, which keep the outline. A band around a body also stays outside of it then.
    static Mesh& Make(std::string_view name, const std::vector<LoftRing>& rings, int segments, float softness = Round,
                      bool isBand = false);
    // The rings that matter most to the outline.
    static std::vector<LoftRing> Thinned(std::vector<LoftRing> rings, std::size_t count);
};
}
