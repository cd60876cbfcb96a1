/*
 * Turns a stack of rings into a closed skin, and that into a mesh with simpler versions. Rings are
 * given from bottom to top; neighbours are joined by triangles and both ends are closed by fans.
 * For the simpler versions the least noticeable rings are dropped and the sides reduced before the
 * same shaping runs again.
 */
#include "game/appearance/body/Loft.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Vantreth
{
namespace
{
// The order of the corners decides which way the fan faces: up at the top, down at the foot.
void AddFan(MeshShape& shape, std::uint32_t ring, int segments, const Vector3& middle, bool isTop)
{
    const auto center = static_cast<std::uint32_t>(shape.Positions.size());
    const auto count = static_cast<std::uint32_t>(segments);
    shape.Positions.push_back(middle);
    for (std::uint32_t i = 0; i < count; ++i)
    {
        const std::uint32_t a = ring + i, b = ring + (i + 1) % count;
        shape.Triangles.insert(shape.Triangles.end(), {center, isTop ? a : b, isTop ? b : a});
    }
}
}

// At least one ring must have a width, or no ring is left to join or close.
MeshShape Loft::Shape(const std::vector<LoftRing>& rings, int segments, float softness)
{
    // A softness of 1 gives an ellipse and less pushes it towards a box: with 0.5, a share of
    // 0.707 becomes 0.841. The sign is put back afterwards, as a negative number has no such
    // power.
    const auto towardsCorner = [&](float share) { return std::copysign(std::pow(std::abs(share), softness), share); };
    MeshShape shape;
    // A ring without width is the point in which the skin ends.
    const bool hasFoot = rings.front().Width == 0, hasTip = rings.back().Width == 0;
    // A flag counts as 0 or 1 here, so a pointed end is left out of the rings and serves as the
    // fan's middle instead.
    const std::size_t first = hasFoot, end = rings.size() - hasTip;
    const auto count = static_cast<std::uint32_t>(segments);
    for (std::size_t i = first; i < end; ++i)
        for (int segment = 0; segment < segments; ++segment)
        {
            const float angle = static_cast<float>(segment) * 2 * std::numbers::pi_v<float> / segments;
            const LoftRing& ring = rings[i];
            shape.Positions.emplace_back(ring.X + towardsCorner(std::sin(angle)) * ring.Width, ring.Height,
                                         ring.Z + towardsCorner(std::cos(angle)) * ring.Depth);
        }
    const auto ringCount = static_cast<std::uint32_t>(end - first);
    for (std::uint32_t ring = 0; ring + 1 < ringCount; ++ring)
        for (std::uint32_t i = 0; i < count; ++i)
        {
            // With 12 segments and i = 11 in the first ring, b wraps to 0, c is 23 and d is 12.
            const std::uint32_t a = ring * count + i, b = ring * count + (i + 1) % count, c = a + count, d = b + count;
            shape.Triangles.insert(shape.Triangles.end(), {a, b, c, b, d, c});
        }
    const auto middle = [](const LoftRing& ring) { return Vector3(ring.X, ring.Height, ring.Z); };
    AddFan(shape, 0, segments, middle(rings.front()), false);
    AddFan(shape, (ringCount - 1) * count, segments, middle(rings.back()), true);
    return shape;
}

// Works on its own copy. Heights must rise from ring to ring, and count must be at least 2, as
// just the inner rings may go.
std::vector<LoftRing> Loft::Thinned(std::vector<LoftRing> rings, std::size_t count)
{
    while (rings.size() > count)
    {
        // The one that lies nearest to the line between its neighbours.
        std::size_t least = 1;
        float smallest = 1e9f;
        for (std::size_t i = 1; i + 1 < rings.size(); ++i)
        {
            const LoftRing &below = rings[i - 1], &ring = rings[i], &above = rings[i + 1];
            const float share = (ring.Height - below.Height) / (above.Height - below.Height);
            const float straight = below.Width + (above.Width - below.Width) * share;
            // Widths of 1, 1.2 and 1 at heights 0, 1 and 2 give 0.2 * 2 = 0.4. The span counts
            // too, so a bend over a long stretch is kept longer.
            const float bend = std::abs(ring.Width - straight) * (above.Height - below.Height);
            if (bend >= smallest) continue;
            smallest = bend;
            least = i;
        }
        // One ring at a time, because its neighbours now have a new line to be measured against.
        rings.erase(rings.begin() + static_cast<std::ptrdiff_t>(least));
    }
    return rings;
}

Mesh& Loft::Make(std::string_view name, const std::vector<LoftRing>& rings, int segments, float softness, bool isBand)
{
    // Never destroyed: figures use it until the very end.
    Mesh& mesh = *new Mesh(name, Shape(rings, segments, softness));
    const auto simpler = [&](std::size_t ringCount, int sides) {
        std::vector<LoftRing> fewer = Thinned(rings, ringCount);
        // With fewer corners a ring comes nearer to its middle between them.
        const float wider = isBand ? 1 / std::cos(std::numbers::pi_v<float> / static_cast<float>(sides)) : 1;
        // With 8 sides a band grows by about 8 percent, so that its flat sides do not sink into
        // what it goes around. A width of zero stays zero, so pointed ends survive.
        for (LoftRing& ring : fewer) ring.Width *= wider, ring.Depth *= wider;
        return std::make_unique<Mesh>(name, Shape(fewer, std::min(sides, segments), softness));
    };
    // The first step keeps every ring and limits just the sides to 12; later ones lose rings too.
    mesh.SetSimpler({simpler(rings.size(), 12), simpler(6, 10), simpler(5, 8)});
    return mesh;
}
}
