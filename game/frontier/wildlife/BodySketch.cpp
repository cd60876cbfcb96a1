/*
 * Turns soft masses, tubes, balls and leaves into one coloured mesh, in four levels of detail.
 * DrawBodyPart runs the caller's drawing once for each level, and every drawing method ends in
 * Add, which shifts the piece to the joint, paints it and joins it to the shape. Skin samples a
 * distance field of the masses on a grid, puts one corner into each cell that the surface crosses
 * and links these corners; the result is kept for later calls with the same masses and cell. The
 * other pieces are stacks of rings that Closed turns into triangles. Positions stay in the space
 * of the model until Add, so paints and masses can use the same coordinates.
 */
#include "game/frontier/wildlife/BodySketch.h"

#include "engine/math/Numbers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>

namespace Vantreth
{
namespace
{
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
// This table and the next are read with the level as their index, so it has to stay within 0..3. A
// cell of 0.022 grows to 0.0484, 0.077 and 0.11 at levels 1 to 3.
constexpr std::array<int, 4> Sides{14, 9, 6, 5};
constexpr std::array<float, 4> CellFactors{1, 2.2f, 3.5f, 5};

// ---- The skin over the masses

float DistanceToBody(std::span<const Mass> masses, const Vector3& point)
{
    // So far away that the first mass never blends with it: the Melt of the first mass has no
    // effect on the skin, and each later one melts into the union of those before it.
    float distance = 1e3f;
    for (const Mass& mass : masses)
    {
        const float other = mass.DistanceTo(point);
        // Above zero only where both distances differ by less than Melt. With both at 0.02 and a
        // Melt of 0.06, near is 0.06 and 0.0036 / 0.24 = 0.015 is taken off, which leaves 0.005:
        // the seam bulges by a quarter of Melt at most. Melt must be above zero, as it divides.
        const float near = std::max(mass.Melt - std::abs(distance - other), 0.0f);
        distance = std::min(distance, other) - near * near / (4 * mass.Melt);
    }
    return distance;
}

// From the four corners of a small tetrahedron.
Vector3 SlopeOfBody(std::span<const Mass> masses, const Vector3& point)
{
    constexpr float Step = 0.002f;
    Vector3 slope(0);
    // The four ways add up to zero, so the distance that they share drops out and only its change
    // remains. Each axis collects four steps' worth of it, hence the division below.
    for (const Vector3& way : {Vector3(1, -1, -1), Vector3(-1, -1, 1), Vector3(-1, 1, -1), Vector3(1, 1, 1)})
        slope += way * DistanceToBody(masses, point + way * Step);
    return slope / (4 * Step);
}

// Corners of a grid around the body, and in each cell that the skin passes one corner of the skin.
class SkinGrid
{
public:
    SkinGrid(std::span<const Mass> masses, float cell) : masses(masses), cell(cell)
    {
        Vector3 low(1e3f), high(-1e3f);
        for (const Mass& mass : masses)
        {
            // A ball reaches out by its own radii, a limb by the thicker of its two ends in all
            // directions.
            const Vector3 reach = mass.IsBall ? mass.Radii : Vector3(std::max(mass.Radii.x, mass.Radii.y));
            low = glm::min(low, glm::min(mass.From, mass.To) - reach);
            high = glm::max(high, glm::max(mass.From, mass.To) + reach);
        }
        // The same on both sides of the body.
        const float side = (std::ceil(std::max(-low.x, high.x) / cell) + 2) * cell;
        // The side is a whole number of cells, so x = 0 falls on grid points and both halves are
        // sampled alike. A reach of 0.505 with cells of 0.022 takes 23 cells and 2 spare ones:
        // 0.55. The two spare cells on the other axes likewise keep the skin off the border, where
        // it could not be closed.
        start = Vector3(-side, low.y - 2 * cell, low.z - 2 * cell);
        const Vector3 size = (Vector3(side, high.y + 2 * cell, high.z + 2 * cell) - start) / cell;
        // Counts points, not cells, hence one more.
        for (int axis = 0; axis < 3; ++axis) count[axis] = static_cast<int>(std::ceil(size[axis])) + 1;
    }

    // The order matters: SetCorner reads the signs from Measure, and Close needs the corners of
    // all cells around an edge. The shape is moved out at the end, so a grid serves for one call.
    MeshShape Make()
    {
        Measure();
        // Cells without skin keep -1. Close never picks one up, since an edge with a change of
        // sign belongs to four cells that each see this change and so have a corner.
        corners.assign(distances.size(), -1);
        for (int z = 0; z + 1 < count[2]; ++z)
            for (int y = 0; y + 1 < count[1]; ++y)
                for (int x = 0; x + 1 < count[0]; ++x) SetCorner(x, y, z);
        // Starts at 1 because Close also looks at the cells one step back on the two other axes.
        for (int z = 1; z + 1 < count[2]; ++z)
            for (int y = 1; y + 1 < count[1]; ++y)
                for (int x = 1; x + 1 < count[0]; ++x)
                    for (int axis = 0; axis < 3; ++axis) Close({x, y, z}, axis);
        return std::move(shape);
    }

private:
    using Place = std::array<int, 3>;

    std::size_t Index(const Place& at) const
    {
        // x runs fastest, then y, then z. IsPassedBy steps to its neighbours with offsets that
        // rely on this order.
        return static_cast<std::size_t>((at[2] * count[1] + at[1]) * count[0] + at[0]);
    }
    Vector3 PointOf(const Place& at) const
    {
        return start + Vector3(static_cast<float>(at[0]), static_cast<float>(at[1]), static_cast<float>(at[2])) * cell;
    }

    void Measure()
    {
        distances.resize(static_cast<std::size_t>(count[0]) * static_cast<std::size_t>(count[1]) *
                         static_cast<std::size_t>(count[2]));
        for (int z = 0; z < count[2]; z += Block)
            for (int y = 0; y < count[1]; y += Block)
                for (int x = 0; x < count[0]; x += Block) MeasureBlock({x, y, z});
    }

    // Far from the skin one distance does for all of them.
    static constexpr int Block = 4;
    void MeasureBlock(const Place& from)
    {
        // From the middle of the block to its outermost points along one axis: 1.5 cells for four
        // points.
        const float half = (Block - 1) * cell / 2;
        const float middle = DistanceToBody(masses, PointOf(from) + Vector3(half));
        // The farthest point of the block lies about 1.73 halves from the middle. The limit of 3.5
        // is twice that, as the distances are only estimates; beyond it all points share the sign
        // of the middle, and nothing but the sign is needed there.
        const bool isFar = std::abs(middle) > 3.5f * half;
        // The last block on an axis may stick out of the grid, so it is cut off at the count.
        for (int z = from[2]; z < std::min(from[2] + Block, count[2]); ++z)
            for (int y = from[1]; y < std::min(from[1] + Block, count[1]); ++y)
                for (int x = from[0]; x < std::min(from[0] + Block, count[0]); ++x)
                    distances[Index({x, y, z})] = isFar ? middle : DistanceToBody(masses, PointOf({x, y, z}));
    }

    // Whether the skin leaves all eight corners of the cell on one side.
    bool IsPassedBy(int x, int y, int z) const
    {
        const float* const at = &distances[Index({x, y, z})];
        const int up = count[0], ahead = count[0] * count[1];
        // A distance of exactly zero counts as outside. SetCorner and Close test in the same way,
        // and must, or an edge could ask for a corner that was never made.
        const bool isInside = *at < 0;
        for (const int corner : {1, up, up + 1, ahead, ahead + 1, ahead + up, ahead + up + 1})
            if ((at[corner] < 0) != isInside) return false;
        return true;
    }

    void SetCorner(int x, int y, int z)
    {
        // Past this line the corners of the cell have both signs, so at least one of its edges
        // crosses the skin and the division by crossings has something to divide by.
        if (IsPassedBy(x, y, z)) return;
        Vector3 sum(0);
        int crossings = 0;
        for (int axis = 0; axis < 3; ++axis)
            for (int edge = 0; edge < 4; ++edge)
            {
                // The twelve edges are three axes with four edges each. The two bits of edge shift
                // the start on the two other axes: edge 3 shifts it on both.
                Place from{x, y, z};
                from[static_cast<std::size_t>((axis + 1) % 3)] += edge & 1;
                from[static_cast<std::size_t>((axis + 2) % 3)] += edge >> 1;
                Place to = from;
                ++to[static_cast<std::size_t>(axis)];
                const float a = distances[Index(from)], b = distances[Index(to)];
                if ((a < 0) == (b < 0)) continue;
                // Where the distance would be zero if it changed evenly: with a = -0.01 and b =
                // 0.03 this is a quarter of the way. The signs differ here, so a - b is not zero.
                sum += glm::mix(PointOf(from), PointOf(to), a / (a - b));
                ++crossings;
            }

        // Right onto the skin, so that even a few corners keep the outline.
        Vector3 point = sum / static_cast<float>(crossings);
        const Vector3 slope = SlopeOfBody(masses, point);
        // One Newton step towards distance zero. The floor of 0.05 stops a flat slope, as in a
        // crease between masses, from causing a huge step, and the clamp below limits it to half a
        // cell on each axis so that neighbouring corners don't fold over each other.
        const Vector3 way = slope * (DistanceToBody(masses, point) / std::max(glm::dot(slope, slope), 0.05f));
        point -= glm::clamp(way, Vector3(-cell / 2), Vector3(cell / 2));
        // Taken before the push, when the size is still the index of the new corner.
        corners[Index({x, y, z})] = static_cast<int>(shape.Positions.size());
        shape.Positions.push_back(point);
        shape.Normals.push_back(Normalized(slope));
    }

    // Four cells around an edge that passes the skin.
    void Close(const Place& from, int axis)
    {
        Place to = from;
        ++to[static_cast<std::size_t>(axis)];
        const float a = distances[Index(from)], b = distances[Index(to)];
        if ((a < 0) == (b < 0)) return;

        // Both follow the axis in cyclic order, so that u, v and axis are right-handed. The
        // direction of the ring below rests on it.
        const auto u = static_cast<std::size_t>((axis + 1) % 3), v = static_cast<std::size_t>((axis + 2) % 3);
        const auto corner = [&](int alongU, int alongV) {
            Place at = from;
            at[u] -= alongU;
            at[v] -= alongV;
            return static_cast<std::uint32_t>(corners[Index(at)]);
        };
        std::array<std::uint32_t, 4> ring{corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
        // The ring turns counterclockwise seen from the far end of the edge, which is outward if
        // the edge starts inside. If it starts outside, swapping these two reverses both
        // triangles, while their shared diagonal stays.
        if (a >= 0) std::swap(ring[1], ring[3]);
        shape.Triangles.insert(shape.Triangles.end(), {ring[0], ring[1], ring[2], ring[0], ring[2], ring[3]});
    }

    // Only a view: the caller's masses have to live as long as the grid.
    std::span<const Mass> masses;
    float cell;
    Vector3 start;
    Place count{};
    std::vector<float> distances;
    std::vector<int> corners;
    MeshShape shape;
};

// ---- What is added to it

// A row of rings with equally many corners, closed in a point at both ends.
MeshShape Closed(const std::vector<std::vector<Vector3>>& rings, const Vector3& first, const Vector3& last)
{
    // Holds the rings one after the other, then the first point, then the last. For the triangles
    // to face outward, each ring must turn counterclockwise as seen from the last point. There
    // must be at least one ring.
    MeshShape shape;
    const auto sides = static_cast<std::uint32_t>(rings.front().size());
    for (const std::vector<Vector3>& ring : rings)
        shape.Positions.insert(shape.Positions.end(), ring.begin(), ring.end());
    const auto start = static_cast<std::uint32_t>(shape.Positions.size()), end = start + 1;
    // Exact: the two ends take 6 indices per side and each gap between rings another 6. Five rings
    // of 14 make 84 + 4 * 84 = 420.
    shape.Triangles.reserve(rings.size() * sides * 6);
    shape.Positions.push_back(first);
    shape.Positions.push_back(last);
    const auto lastRing = static_cast<std::uint32_t>(rings.size() - 1) * sides;
    for (std::uint32_t i = 0; i < sides; ++i)
    {
        const std::uint32_t j = (i + 1) % sides;
        shape.Triangles.insert(shape.Triangles.end(), {start, j, i, end, lastRing + i, lastRing + j});
        // Here ring is the index of a ring's first corner, not its number. With a single ring this
        // loop doesn't run and the two ends meet directly.
        for (std::uint32_t ring = 0; ring < lastRing; ring += sides)
            shape.Triangles.insert(shape.Triangles.end(), {ring + i, ring + j, ring + sides + i, ring + j,
                                                           ring + sides + j, ring + sides + i});
    }
    // Larger triangles count more.
    shape.Normals.resize(shape.Positions.size(), Vector3(0));
    for (std::size_t i = 0; i < shape.Triangles.size(); i += 3)
    {
        const std::uint32_t a = shape.Triangles[i], b = shape.Triangles[i + 1], c = shape.Triangles[i + 2];
        const Vector3 outward =
            glm::cross(shape.Positions[b] - shape.Positions[a], shape.Positions[c] - shape.Positions[a]);
        for (const std::uint32_t corner : {a, b, c}) shape.Normals[corner] += outward;
    }
    // Small parts have tiny triangles, whose directions count all the same.
    for (Vector3& normal : shape.Normals) normal /= std::max(glm::length(normal), 1e-20f);
    return shape;
}
}

// Both ends lie in the center, so the grid can measure the bounds of balls and limbs alike.
Mass Mass::Ball(const Vector3& center, const Vector3& radii, float melt) { return {center, center, radii, melt, true}; }

Mass Mass::Limb(const Vector3& from, float fromRadius, const Vector3& to, float toRadius, float melt, float width)
{
    return {from, to, {fromRadius, toRadius, width}, melt, false};
}

// Negative inside. Exact for a round ball, an estimate for a stretched one.
float Mass::DistanceTo(const Vector3& point) const
{
    if (IsBall)
    {
        const Vector3 way = (point - From) / Radii;
        const float share = glm::length(way), steepness = glm::length(way / Radii);
        // The distance in units of the radii, scaled back by how fast it changes. With a radius of
        // 0.2 along x and a point 0.3 out on that axis, share is 1.5 and steepness 7.5, which
        // gives 1.5 * 0.5 / 7.5 = 0.1. In the very center steepness is zero and the smallest
        // radius stands in.
        return steepness > 1e-6f ? share * (share - 1) / steepness : -std::min({Radii.x, Radii.y, Radii.z});
    }
    // Stretches x until the limb is round. For a width of 0.5 and a radius of 0.1, a point 0.2 to
    // the side counts as 0.4, is 0.3 off the skin, and the factor at the end brings that back to
    // 0.15. Wider limbs are not scaled up.
    const Vector3 narrow(1 / Radii.z, 1, 1);
    const Vector3 way = (point - From) * narrow, axis = (To - From) * narrow;
    // Kept within 0..1, so that both ends are round. The floor lets a limb without length act as a
    // ball.
    const float share = Clamp01(glm::dot(way, axis) / std::max(glm::dot(axis, axis), 1e-6f));
    const float distance = glm::length(way - axis * share) - (Radii.x + (Radii.y - Radii.x) * share);
    return distance * std::min(Radii.z, 1.0f);
}

void BodySketch::Add(const MeshShape& part, const Paint& paint)
{
    // The indices of a part count from zero, so they are shifted by what is already there. This
    // has to be read before the corners are added.
    const auto first = static_cast<std::uint32_t>(shape.Positions.size());
    const std::size_t count = first + part.Positions.size();
    if (count > shape.Positions.capacity())
    {
        // Twice what is needed, because reserving the bare count for each small part would copy
        // the whole shape every time.
        shape.Positions.reserve(2 * count);
        shape.Normals.reserve(2 * count);
        shape.Colors.reserve(2 * count);
    }
    for (std::size_t i = 0; i < part.Positions.size(); ++i)
    {
        shape.Positions.push_back(part.Positions[i] - joint);
        shape.Normals.push_back(part.Normals[i]);
        // Paints by the place in the model, not the one relative to the joint, so patterns run on
        // across parts with different joints.
        shape.Colors.push_back(paint(part.Positions[i], part.Normals[i]));
    }
    for (const std::uint32_t corner : part.Triangles) shape.Triangles.push_back(first + corner);
}

void BodySketch::Skin(std::span<const Mass> masses, float cell, const Paint& paint)
{
    // Other coats have the same shape. Never destroyed, as the meshes made from them.
    static auto& skins = *new std::map<std::vector<float>, MeshShape>;
    // Scaled before the key is built, so each level gets a skin of its own.
    cell *= CellFactors[static_cast<std::size_t>(level)];
    // The cell and twelve numbers for each mass, in their order, since the order changes how they
    // melt. Neither paint nor joint is part of it: Add applies those to the kept skin on every
    // call.
    std::vector<float> key{cell};
    for (const Mass& mass : masses)
        for (const Vector3& part : {mass.From, mass.To, mass.Radii, Vector3(mass.Melt, mass.IsBall, 0)})
            key.insert(key.end(), {part.x, part.y, part.z});
    MeshShape& skin = skins[key];
    if (skin.Positions.empty()) skin = SkinGrid(masses, cell).Make();
    Add(skin, paint);
}

void BodySketch::Tube(const std::vector<TubePoint>& points, const Color& color, float depth)
{
    Tube(
        points, [&](const Vector3&, const Vector3&) { return color; }, depth);
}

// Takes at least two points, as each end gets its direction from its neighbour.
void BodySketch::Tube(const std::vector<TubePoint>& points, const Paint& paint, float depth)
{
    // Half a ball at each end, in as many steps as can be seen.
    constexpr std::array<float, 2> Steps{0.9f, 0.55f};
    // At 0.9 of the radius beyond the end a ring is 0.44 as thick, at 0.55 it is 0.84. From level
    // 2 on only the first is used.
    const std::size_t steps = level < 2 ? Steps.size() : 1;
    std::vector<TubePoint> all;
    const Vector3 backwards = Normalized(points[0].At - points[1].At);
    const Vector3 onwards = Normalized(points.back().At - points[points.size() - 2].At);
    for (std::size_t i = 0; i < steps; ++i)
        all.push_back({points[0].At + backwards * (points[0].Radius * Steps[i]),
                       points[0].Radius * std::sqrt(1 - Steps[i] * Steps[i])});
    // Fine enough for stripes in a close-up.
    const int parts = level == 0 ? 3 : 1;
    // Each section gives its start but not its end, so the last point is added after the loop. Two
    // points at level 0 make 2 + 3 + 1 + 2 = 8 rings.
    for (std::size_t i = 0; i + 1 < points.size(); ++i)
        for (int part = 0; part < parts; ++part)
        {
            const float share = static_cast<float>(part) / static_cast<float>(parts);
            all.push_back(
                {Blend(points[i].At, points[i + 1].At, share), Blend(points[i].Radius, points[i + 1].Radius, share)});
        }
    all.push_back(points.back());
    // Backwards, so that the rings move on outward from 0.55 to 0.9.
    for (std::size_t i = steps; i-- > 0;)
        all.push_back({points.back().At + onwards * (points.back().Radius * Steps[i]),
                       points.back().Radius * std::sqrt(1 - Steps[i] * Steps[i])});

    const int sides = Sides[static_cast<std::size_t>(level)];
    std::vector<std::vector<Vector3>> rings;
    for (std::size_t i = 0; i < all.size(); ++i)
    {
        // From the ring before to the ring after, so a ring at a bend stands halfway between both
        // directions.
        const Vector3 way = Normalized(all[std::min(i + 1, all.size() - 1)].At - all[i == 0 ? 0 : i - 1].At);
        // A reference along the tube itself would leave nothing after the projection, so tubes
        // that run nearly along x use z.
        const Vector3 reference = std::abs(way.x) < 0.9f ? Vector3(1, 0, 0) : Vector3(0, 0, 1);
        const Vector3 right = Normalized(reference - way * glm::dot(reference, way));
        const Vector3 ahead = glm::cross(way, right);
        std::vector<Vector3>& ring = rings.emplace_back();
        for (int side = 0; side < sides; ++side)
        {
            const float angle = FullTurn * static_cast<float>(side) / static_cast<float>(sides);
            ring.push_back(all[i].At + (right * std::cos(angle) + ahead * (std::sin(angle) * depth)) * all[i].Radius);
        }
    }
    Add(Closed(rings, points[0].At + backwards * points[0].Radius, points.back().At + onwards * points.back().Radius),
        paint);
}

void BodySketch::Ball(const Vector3& center, const Vector3& radii, const Color& color, const Vector3& degrees)
{
    // 14 sides give 7 rows and so 6 rings; 5 sides are raised to 3 rows, which leaves 2 rings.
    const int sides = Sides[static_cast<std::size_t>(level)], rows = std::max(sides / 2, 3);
    const Quaternion turn = FromEuler(degrees);
    std::vector<std::vector<Vector3>> rings;
    for (int row = 1; row < rows; ++row)
    {
        const float height = FullTurn / 2 * static_cast<float>(row) / static_cast<float>(rows);
        std::vector<Vector3>& ring = rings.emplace_back();
        for (int side = 0; side < sides; ++side)
        {
            const float angle = FullTurn * static_cast<float>(side) / static_cast<float>(sides);
            // Starts at the bottom, and the minus before the sine makes the ring turn the way that
            // Closed needs. The radii are applied before the turn, so a ball is stretched along
            // its own axes.
            const Vector3 point(std::cos(angle) * std::sin(height), -std::cos(height),
                                -std::sin(angle) * std::sin(height));
            ring.push_back(center + turn * (point * radii));
        }
    }
    Add(Closed(rings, center - turn * Vector3(0, radii.y, 0), center + turn * Vector3(0, radii.y, 0)),
        [&](const Vector3&, const Vector3&) { return color; });
}

void BodySketch::Leaf(const LeafShape& leaf, const Color& outside, const Color& inside)
{
    constexpr std::array<float, 7> Places{0, 0.15f, 0.35f, 0.55f, 0.75f, 0.9f, 0.97f};
    const Vector3 up = leaf.Tip - leaf.Base, way = Normalized(up);
    // Made square to the length of the leaf, so Facing may be slanted but must not run along it.
    const Vector3 facing = Normalized(leaf.Facing - way * glm::dot(leaf.Facing, way));
    const Vector3 right = glm::cross(facing, way);
    // Even, so that one corner lies on each edge of the leaf: 14, 8, 6 and 6 for the four levels.
    const int sides = std::max(Sides[static_cast<std::size_t>(level)] & ~1, 6);
    std::vector<std::vector<Vector3>> rings;
    for (std::size_t i = 0; i < Places.size(); i += level < 2 ? 1 : 2)
    {
        const float at = Places[i];
        // About 0.54 at the base, full near 0.42 of the length and zero at the tip. The blunt
        // outline below is full from a third on and still 0.34 wide at 0.97, where the pointed one
        // has 0.08.
        const float pointed = std::sin(std::numbers::pi_v<float> * (0.18f + 0.82f * std::pow(at, 1.1f)));
        const float blunt = std::sqrt(std::max(1 - at * at * at * at, 0.0f)) * (0.55f + 0.45f * Clamp01(at * 3));
        const float width = leaf.Width / 2 * Blend(pointed, blunt, leaf.Bluntness);
        std::vector<Vector3>& ring = rings.emplace_back();
        for (int side = 0; side < sides; ++side)
        {
            const float angle = FullTurn * static_cast<float>(side) / static_cast<float>(sides);
            const float across = std::cos(angle);
            // The edges bend forward around the hollow.
            const float forward =
                std::sin(angle) * leaf.Thickness / 2 * (1 - 0.5f * at) + width * 0.35f * across * across;
            ring.push_back(leaf.Base + up * at + right * (across * width) + facing * forward);
        }
    }
    const MeshShape shape = Closed(rings, leaf.Base, leaf.Tip);
    // Measured from the middle line: 0.0324 of a half width of 0.045 for a leaf 0.09 wide, which
    // leaves a rim in the outside colour.
    const float edge = leaf.Width * 0.36f;
    Add(shape, [&](const Vector3& place, const Vector3& normal) {
        const Vector3 offset = place - leaf.Base;
        const bool isHollow = glm::dot(normal, facing) > 0.25f && std::abs(glm::dot(offset, right)) < edge &&
                              glm::dot(offset, way) < glm::length(up) * 0.93f;
        return isHollow ? inside : outside;
    });
}

void BodySketch::Eye(const Vector3& center, float radius, const Vector3& direction, const Color* iris)
{
    constexpr Color Dark{0.075f, 0.065f, 0.06f}, Light{0.97f, 0.95f, 0.9f};
    const Vector3 ahead = Normalized(direction);
    Ball(center, Vector3(radius), Dark);
    if (level > 1) return;

    if (iris)
    {
        // Each ball sticks out a little further than the one before, or it would be hidden: the
        // iris to 1.1 radii, the dark one to 1.18 and the glint to 1.23.
        Ball(center + ahead * (radius * 0.3f), Vector3(radius * 0.8f), *iris);
        Ball(center + ahead * (radius * 0.72f), Vector3(radius * 0.46f), Dark);
    }
    // Where the sky is mirrored, on the same side of both eyes.
    const Vector3 glint = Normalized(ahead + Vector3(0.25f, 0.5f, 0));
    Ball(center + glint * (radius * (iris ? 0.98f : 0.84f)), Vector3(radius * 0.25f), Light);
}

Mesh& DrawBodyPart(std::string_view name, const std::function<void(BodySketch&)>& draw)
{
    // Calls draw once per level, so it must give the same body each time and differ only by the
    // level. It isn't kept after this function returns and may refer to the caller's locals.
    const auto make = [&](int level) {
        BodySketch sketch(level);
        draw(sketch);
        return std::make_unique<Mesh>(name, sketch.Finish());
    };
    Mesh& mesh = *make(0).release();
    mesh.SetSimpler({make(1), make(2), make(3)});
    return mesh;
}
}
