/*
 * Builds the shared meshes of buildings from faces and triangles whose corners carry a normal, a
 * pattern coordinate and a baked shade. A maker fills a MeshShape through AddFace, AddTriangle,
 * AddLevel or AddStones and moves it into a Mesh; an accessor of ModelMeshes runs its maker once
 * and hands out the same mesh from then on. The order of corners binds them: left and right as
 * seen from outside decide both normal and winding, so a swapped pair turns a face inside out.
 * Stones get their uneven look from a seeded random source, so the order of its draws matters too.
 */
#include "game/buildings/models/ModelMeshes.h"

#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"

#include <array>
#include <cmath>
#include <functional>
#include <numbers>

namespace Vantreth
{
namespace
{
constexpr Color Gray(float shade) { return {shade, shade, shade}; }

// Seen from outside, in the order left below, right below, left above, right above.
struct Corner
{
    Vector3 Place;
    Vector2 Uv{0, 0};
    Color Shade = Color::White();
};

// With a normal of its own: edges stay hard.
void AddFace(MeshShape& shape, const std::array<Corner, 4>& corners)
{
    const auto first = static_cast<std::uint32_t>(shape.Positions.size());
    // Up crossed with right points outward: on the -z side, (0, 1, 0) and (1, 0, 0) give (0, 0,
    // -1). Opposite edges are added up because AddTriangle passes the same upper corner twice; the
    // upper edge alone would then be zero and give no direction.
    const Vector3 outward =
        Normalized(glm::cross(corners[2].Place - corners[0].Place + corners[3].Place - corners[1].Place,
                              corners[1].Place - corners[0].Place + corners[3].Place - corners[2].Place));
    for (const Corner& corner : corners)
    {
        shape.Positions.push_back(corner.Place);
        shape.Normals.push_back(outward);
        shape.Uvs.push_back(corner.Uv);
        shape.Colors.push_back(corner.Shade);
    }
    // Clockwise as seen from outside: left below, left above, right above, then left below, right
    // above, right below. The indices count from first, since the shape may already hold other
    // faces.
    shape.Triangles.insert(shape.Triangles.end(), {first, first + 2, first + 3, first, first + 3, first + 1});
}

// Both upper corners are one.
void AddTriangle(MeshShape& shape, const Corner& left, const Corner& right, const Corner& tip)
{
    // Of the two triangles that AddFace writes, the second is dropped. The first would run over
    // both copies of the tip and have no area, so it is rewritten as left, tip, right. The fourth
    // corner stays in the lists without being used.
    AddFace(shape, {left, right, tip, tip});
    shape.Triangles.resize(shape.Triangles.size() - 3);
    // Counted back from the end: with 12 corners in the shape, first is 8 and the triangle becomes
    // 8, 10, 9.
    const auto first = static_cast<std::uint32_t>(shape.Positions.size()) - 4;
    shape.Triangles[shape.Triangles.size() - 3] = first;
    shape.Triangles[shape.Triangles.size() - 2] = first + 2;
    shape.Triangles[shape.Triangles.size() - 1] = first + 1;
}

// One of the four upright sides of a unit cube: how to get from a place on it, 0..1 across and up, to the cube.
struct Side
{
    // Up crossed with Right must give Outward, or AddFace would turn the normals of this side
    // inwards.
    Vector3 Outward;
    Vector3 Right;

    // The cube's middle is the origin, so At(0, 0) on the first side is (-0.5, -0.5, -0.5). A
    // negative out sinks the place into the cube, as MakeStoneBlock does for its joints.
    Vector3 At(float across, float up, float out = 0) const
    {
        return Outward * (0.5f + out) + Right * (across - 0.5f) + Vector3(0, up - 0.5f, 0);
    }
};
// MakeStoneBlock draws its random numbers side by side in this order, so another order would give
// other stones.
const std::array<Side, 4> Sides{
    {{{0, 0, -1}, {1, 0, 0}}, {{0, 0, 1}, {-1, 0, 0}}, {{-1, 0, 0}, {0, 0, -1}}, {{1, 0, 0}, {0, 0, 1}}}};

void AddLevel(MeshShape& shape, float y, bool isUpward, const Color& shade, const Vector2& uv)
{
    // The sign swaps near and far in z. That reverses the winding, and with it the normal that
    // AddFace works out, from +y to -y.
    const float side = isUpward ? 0.5f : -0.5f;
    AddFace(shape, {{{{-0.5f, y, -side}, uv, shade},
                     {{0.5f, y, -side}, uv, shade},
                     {{-0.5f, y, side}, uv, shade},
                     {{0.5f, y, side}, uv, shade}}});
}

// How dark a wall is at these heights: near the ground, and below the roof.
struct WallShade
{
    // A share of the wall's height, from 0 at the foot to 1 at the top.
    float Height;
    float Shade;
};
// Heights must rise, since two neighbouring entries bound one band of faces: four entries make
// three bands. The shade runs evenly within a band, so at 0.08, halfway up the lowest, it is 0.81.
constexpr WallShade WallShades[] = {{0, 0.66f}, {0.16f, 0.96f}, {0.74f, 1}, {1, 0.8f}};

// Three bands on four sides make twelve faces, and two levels close the cube. The pattern
// coordinate is the place on the side itself, so the pattern runs on unbroken from band to band.
std::unique_ptr<Mesh> MakeWall()
{
    MeshShape shape;
    for (const Side& side : Sides)
        for (std::size_t i = 0; i + 1 < std::size(WallShades); ++i)
        {
            const auto corner = [&](float across, const WallShade& at) {
                return Corner{side.At(across, at.Height), {across, at.Height}, Gray(at.Shade)};
            };
            AddFace(shape, {corner(0, WallShades[i]), corner(1, WallShades[i]), corner(0, WallShades[i + 1]),
                            corner(1, WallShades[i + 1])});
        }
    AddLevel(shape, 0.5f, true, Color::White(), {0.5f, 0.5f});
    AddLevel(shape, -0.5f, false, Gray(0.5f), {0.5f, 0.5f});
    return std::make_unique<Mesh>("Vantreth Wall", std::move(shape));
}

// The share scales both pattern coordinates: 1 shows the whole pattern on top, 0.5 half of it each
// way.
std::unique_ptr<Mesh> MakeSlab(const char* name, float shareOfPattern)
{
    constexpr Color edge = Gray(0.62f), below = Gray(0.5f);
    // Where the pattern shows the ends of its rows, the edges take up their lines.
    constexpr float edgeOfPattern = 0.03f;
    MeshShape shape;
    // The pattern's width follows z and its height follows x, hence the swapped Vector2(z, x). The
    // shade climbs with x from 0.86 to 1.
    const auto top = [&](float x, float z) {
        return Corner{{x - 0.5f, 0.5f, z - 0.5f}, Vector2(z, x) * shareOfPattern, Gray(0.86f + 0.14f * x)};
    };
    AddFace(shape, {top(0, 0), top(1, 0), top(0, 1), top(1, 1)});
    const auto bottom = [&](float x, float z) {
        return Corner{{x - 0.5f, -0.5f, z - 0.5f}, Vector2(z, x) * shareOfPattern, below};
    };
    // Begins at z = 1 where the top begins at z = 0, which turns this face downwards.
    AddFace(shape, {bottom(0, 1), bottom(1, 1), bottom(0, 0), bottom(1, 0)});
    for (const Side& side : Sides)
    {
        const auto corner = [&](float across, float up) {
            const Vector3 place = side.At(across, up);
            const Vector2 along = Vector2(place.z + 0.5f, place.x + 0.5f) * shareOfPattern;
            // True on both x sides. They follow the pattern along z at the fixed height 0.08; the
            // z sides follow it along x at the fixed width 0.03. Neither depends on up, so one
            // line of the pattern is drawn out over the slab's thickness.
            const bool isEave = side.Outward.x != 0;
            return Corner{place, isEave ? Vector2(along.x, edgeOfPattern + 0.05f) : Vector2(edgeOfPattern, along.y),
                          edge};
        };
        AddFace(shape, {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)});
    }
    return std::make_unique<Mesh>(name, std::move(shape));
}

// Two upright triangles at the ends and two slopes between them; the base stays open.
std::unique_ptr<Mesh> MakeGable()
{
    constexpr Color base = Gray(0.84f), tip = Gray(0.66f);
    MeshShape shape;
    for (const float z : {-0.5f, 0.5f})
    {
        // The end at +z is seen from the other side, so its left lies at +x. With the same order
        // for both, one end would face inwards.
        const float left = z < 0 ? -0.5f : 0.5f;
        AddTriangle(shape, {{left, 0, z}, {0, 0.55f}, base}, {{-left, 0, z}, {1, 0.55f}, base},
                    {{0, 1, z}, {0.5f, 0.95f}, tip});
    }
    // Seen only while the roof is taken off.
    const auto corner = [&](float x, float y, float z) { return Corner{{x, y, z}, {0.5f, 0.5f}, tip}; };
    AddFace(shape, {corner(-0.5f, 0, 0.5f), corner(-0.5f, 0, -0.5f), corner(0, 1, 0.5f), corner(0, 1, -0.5f)});
    AddFace(shape, {corner(0.5f, 0, -0.5f), corner(0.5f, 0, 0.5f), corner(0, 1, -0.5f), corner(0, 1, 0.5f)});
    return std::make_unique<Mesh>("Vantreth Gable", std::move(shape));
}

std::unique_ptr<Mesh> MakeHipRoof()
{
    MeshShape shape;
    for (const Side& side : Sides)
    {
        // Side::At begins at -0.5, so this lifts the base to y = 0: the first corner becomes
        // (-0.5, 0, -0.5).
        const Vector3 half(0, 0.5f, 0);
        AddTriangle(shape, {side.At(0, 0) + half, {0, 0}, Gray(0.86f)}, {side.At(1, 0) + half, {1, 0}, Gray(0.86f)},
                    {{0, 1, 0}, {0.5f, 0.8f}, Color::White()});
    }
    AddLevel(shape, 0, false, Gray(0.45f), {0.5f, 0.5f});
    return std::make_unique<Mesh>("Vantreth Hip Roof", std::move(shape));
}

// Each face has corners of its own, or the light would smear over the flat walls.
std::unique_ptr<Mesh> MakeShelterWalls()
{
    // Width and depth are half extents, so the shell is 0.82 by 0.78; the other three are heights
    // above y = 0.
    constexpr float width = 0.41f, depth = 0.39f, floor = 0.14f, eaves = 0.73f, ridge = 0.98f;
    // Pattern heights count from floor to ridge, 0.84, and not just up to the eaves. The wall thus
    // ends at 0.59 / 0.84, about 0.70, and the gable takes up the pattern there without a jump.
    const float height = ridge - floor;
    MeshShape shape;
    const auto wall = [&](const Vector3& left, const Vector3& right, float to) {
        for (std::size_t i = 0; i + 1 < std::size(WallShades); ++i)
        {
            const auto corner = [&](float across, const WallShade& at) {
                // The shares of WallShades become real heights: the lowest band ends at 0.14 +
                // 0.16 * 0.59, about 0.234.
                const float y = Blend(floor, to, at.Height);
                const Vector3 place = Blend(left, right, across) + Vector3(0, y, 0);
                return Corner{place, {across, (y - floor) / height}, Gray(at.Shade)};
            };
            AddFace(shape, {corner(0, WallShades[i]), corner(1, WallShades[i]), corner(0, WallShades[i + 1]),
                            corner(1, WallShades[i + 1])});
        }
    };
    // -1 makes the wall at -z with its gable, the wall at -x and the slope above that one; 1 makes
    // those opposite. The sign also swaps left and right, which keeps the faces turned outwards.
    for (const float side : {-1.0f, 1.0f})
    {
        const Vector3 left(width * side, 0, depth * side), right(-width * side, 0, depth * side);
        wall(left, right, eaves);
        wall({width * side, 0, -depth * side}, {width * side, 0, depth * side}, eaves);
        const float eavesUp = (eaves - floor) / height;
        // The 0.8 at the eaves equals the last shade of WallShades. If one changed without the
        // other, a line would show between wall and gable.
        AddTriangle(shape, {{left.x, eaves, left.z}, {0, eavesUp}, Gray(0.8f)},
                    {{right.x, eaves, right.z}, {1, eavesUp}, Gray(0.8f)},
                    {{0, ridge, left.z}, {0.5f, 1}, Gray(0.62f)});
        const auto under = [&](float x, float y, float z) { return Corner{{x, y, z}, {0.5f, 0.5f}, Gray(0.6f)}; };
        AddFace(shape, {under(width * side, eaves, -depth * side), under(width * side, eaves, depth * side),
                        under(0, ridge, -depth * side), under(0, ridge, depth * side)});
    }
    const auto under = [&](float x, float z) { return Corner{{x, floor, z}, {0.5f, 0.5f}, Gray(0.5f)}; };
    AddFace(shape, {under(-width, depth), under(width, depth), under(-width, -depth), under(width, -depth)});
    return std::make_unique<Mesh>("Vantreth Continuous Shelter Wall Shell", std::move(shape));
}

// ---- Round timber

Vector3 OnCircle(int corner, int corners, float radius, float y)
{
    // Corner 0 lies at +z and the next ones go towards +x, which is leftwards as seen from
    // outside; so callers take i + 1 as left and i as right. A corner equal to corners comes round
    // to the first again.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(corner) / static_cast<float>(corners);
    return {radius * std::sin(angle), y, radius * std::cos(angle)};
}

// Below is the shade at y = -1 and Above the one at the shoulder, with an even run between them.
// Cut colours the point or the sawn ends.
struct RoundShades
{
    Color Below;
    Color Above;
    Color Cut;
};

// For each corner, one upright side from y = -1 to the shoulder and one triangle from there to the
// middle at tip. A tip above the shoulder makes a point, an equal one a flat end. Without ends the
// bottom stays open.
MeshShape Post(int corners, float shoulder, float tip, const RoundShades& shades, bool hasEnds)
{
    MeshShape shape;
    for (int i = 0; i < corners; ++i)
    {
        // Each flat side a little lighter or darker than the next, as hewn wood is.
        const float hewn = i % 2 == 0 ? 1 : 0.9f;
        const auto shaded = [&](const Color& shade) { return Color(shade.R * hewn, shade.G * hewn, shade.B * hewn); };
        const Vector3 left = OnCircle(i + 1, corners, 0.5f, 0), right = OnCircle(i, corners, 0.5f, 0);
        const auto corner = [&](const Vector3& place, float y, const Color& shade) {
            return Corner{{place.x, y, place.z}, {0, 0}, shaded(shade)};
        };
        AddFace(shape, {corner(left, -1, shades.Below), corner(right, -1, shades.Below),
                        corner(left, shoulder, shades.Above), corner(right, shoulder, shades.Above)});
        // A sawn end is even, and darker in its heart.
        const Color& cut = shades.Cut;
        const auto end = [&](const Vector3& place, float y) {
            return Corner{{place.x, y, place.z}, {0, 0}, hasEnds ? cut : shaded(cut)};
        };
        // Red falls least and blue most, so the heart is warmer as well as darker: a white cut
        // gives 0.8, 0.74, 0.68.
        const Color heart = hasEnds ? Color(cut.R * 0.8f, cut.G * 0.74f, cut.B * 0.68f) : shaded(cut);
        AddTriangle(shape, end(left, shoulder), end(right, shoulder), {{0, tip, 0}, {0, 0}, heart});
        // Left and right change places, as this end is seen from below. Its middle at -tip is
        // level with its rim at -1 if tip is 1, as it is for the log.
        if (hasEnds) AddTriangle(shape, end(right, -1), end(left, -1), {{0, -tip, 0}, {0, 0}, heart});
    }
    return shape;
}

std::unique_ptr<Mesh> MakeRound(const char* name, int corners, float shoulder, float tip, const RoundShades& shades,
                                bool hasEnds)
{
    auto mesh = std::make_unique<Mesh>(name, Post(corners, shoulder, tip, shades, hasEnds));
    // Shoulder, tip and shades stay the same, so a post with fewer sides keeps its height and
    // colours.
    const auto simpler = [&](int fewer) {
        return std::make_unique<Mesh>(name, Post(fewer, shoulder, tip, shades, hasEnds));
    };
    mesh->SetSimpler({nullptr, nullptr, simpler(4)});
    return mesh;
}

// ---- Plants

std::unique_ptr<Mesh> MakeCrop()
{
    MeshShape shape;
    constexpr int leaves = 8;
    constexpr Color low = Gray(0.6f);
    for (int i = 0; i < leaves; ++i)
    {
        const bool isInner = i % 2 == 0;
        // Inner and outer leaves alternate, four of each: the inner ones steep and tall, the outer
        // ones wide and low.
        const float reach = isInner ? 0.26f : 0.5f, height = isInner ? 1 : 0.62f;
        const Vector3 out = OnCircle(i, leaves, reach, 0);
        // Half of the leaf's width, level and across its direction, so a leaf is 0.2 wide at its
        // middle.
        const Vector3 side = glm::cross(Normalized(out), Vector3(0, 1, 0)) * 0.1f;
        // The middle is 55 % of the way out but 72 % of the way up, which bends the leaf outwards:
        // an inner one passes 0.143 out and 0.72 up before it ends at 0.26 out and 1 up.
        const Vector3 middle = out * 0.55f + Vector3(0, height * 0.72f, 0), tip = out + Vector3(0, height, 0);
        AddTriangle(shape, {middle - side, {0, 0}, Gray(0.85f)}, {middle + side, {0, 0}, Gray(0.85f)},
                    {{0, 0, 0}, {0, 0}, low});
        AddTriangle(shape, {middle - side, {0, 0}, Gray(0.85f)}, {middle + side, {0, 0}, Gray(0.85f)},
                    {tip, {0, 0}, Color::White()});
    }
    auto mesh = std::make_unique<Mesh>("Vantreth Crop", std::move(shape));
    // The two triangles of a leaf share their middle edge but run from it to opposite ends, and so
    // wind opposite ways. Drawn from one side only, half of each leaf would be missing.
    mesh->SetTwoSided(true);
    // A few leaves are simple enough from afar, too.
    mesh->SetSimpler({nullptr, nullptr, nullptr});
    return mesh;
}

// ---- Stones

// From a place along a wall, 0..1, and up it, 0..1, and so far before it, to the mesh.
using WallPlace = std::function<Vector3(float along, float up, float out)>;

// Rough stones in courses, each with its own face and colour, and dark joints between them; from afar only the colours.
void AddStones(MeshShape& shape, const WallPlace& at, int perCourse, int courses, float depth, bool isFar,
               SeededRandom& random)
{
    const float width = 1 / static_cast<float>(perCourse), height = 1 / static_cast<float>(courses);
    for (int course = 0; course < courses; ++course)
    {
        // Shares of the wall's length, from 0 to 1; the braces make one element of value 0, where
        // parentheses would make none. Inner joints shift by 0.16 of a stone, one way in even
        // courses and the other way in odd ones, so they seldom stand in line. With the random
        // part of up to 0.22, neighbours stay at least 0.56 of a stone apart, which keeps the list
        // in order.
        std::vector<float> joints{0};
        for (int i = 1; i < perCourse; ++i)
            joints.push_back(
                (static_cast<float>(i) + random.Range(-0.22f, 0.22f) + (course % 2 == 0 ? 0.16f : -0.16f)) * width);
        joints.push_back(1);
        for (int i = 0; i < perCourse; ++i)
        {
            const float left = joints[static_cast<std::size_t>(i)], right = joints[static_cast<std::size_t>(i) + 1];
            const float below = static_cast<float>(course) * height, above = below + height;
            // Drawn before the branch for isFar, although out serves only the near stones. Both
            // versions thus use up the same numbers, and a stone keeps its width and colour when
            // one replaces the other.
            const float out = depth * random.Range(0.55f, 1), light = random.Range(0.8f, 1);
            const float warmth = random.Range(-0.03f, 0.03f), ground = course == 0 ? 0.82f : 1;
            // Warmth raises red and lowers blue by the same share: above the ground course, light
            // 0.9 and warmth 0.03 give 0.927, 0.9, 0.873.
            const Color face(light * ground * (1 + warmth), light * ground, light * ground * (1 - warmth));
            if (isFar)
            {
                AddFace(shape, {{{at(left, below, depth), {0, 0}, face},
                                 {at(right, below, depth), {0, 0}, face},
                                 {at(left, above, depth), {0, 0}, face},
                                 {at(right, above, depth), {0, 0}, face}}});
                continue;
            }
            const Color joint(face.R * 0.5f, face.G * 0.5f, face.B * 0.5f);
            // How far the front is set in from the joints on each side. The narrowest stone is
            // 0.56 of width and loses 0.28 of it, so half is left for its front.
            const float side = 0.14f * width, rise = 0.13f * height;
            const Corner outer[] = {{at(left, below, 0), {0, 0}, joint},
                                    {at(right, below, 0), {0, 0}, joint},
                                    {at(left, above, 0), {0, 0}, joint},
                                    {at(right, above, 0), {0, 0}, joint}};
            const Corner inner[] = {{at(left + side, below + rise, out), {0, 0}, face},
                                    {at(right - side, below + rise, out), {0, 0}, face},
                                    {at(left + side, above - rise, out), {0, 0}, face},
                                    {at(right - side, above - rise, out), {0, 0}, face}};
            // The front, then the slopes below, above, left and right of it. Each lists the edge
            // that lies lower or further left first, as AddFace needs it.
            AddFace(shape, {inner[0], inner[1], inner[2], inner[3]});
            AddFace(shape, {outer[0], outer[1], inner[0], inner[1]});
            AddFace(shape, {inner[2], inner[3], outer[2], outer[3]});
            AddFace(shape, {outer[0], inner[0], outer[2], inner[2]});
            AddFace(shape, {inner[1], outer[1], inner[3], outer[3]});
        }
    }
}

std::unique_ptr<Mesh> MakeStoneBlock(const char* name, int seed, int perCourse, int courses, float depth)
{
    const auto make = [&](bool isFar) {
        // Made anew with the same seed for each version; a source that ran on would give the far
        // stones other widths and colours.
        SeededRandom random(seed);
        MeshShape shape;
        for (const Side& side : Sides)
            AddStones(
                shape,
                [&](float along, float up, float out) {
                    // Joints lie depth inside the cube, and a stone of full depth reaches its
                    // surface. The sides are also shortened by depth at both ends, so that the
                    // joints of neighbours meet in one upright edge: with depth 0.06, at 0.44 from
                    // the middle in x and z.
                    return side.At(Blend(depth, 1 - depth, along), up, out - depth);
                },
                perCourse, courses, depth, isFar, random);
        AddLevel(shape, 0.5f, true, Gray(0.8f), {0, 0});
        return std::make_unique<Mesh>(name, std::move(shape));
    };
    auto mesh = make(false);
    mesh->SetSimpler({nullptr, make(true), nullptr});
    return mesh;
}

std::unique_ptr<Mesh> MakeStoneRing()
{
    constexpr int stones = 9;
    constexpr float depth = 0.035f, inner = 0.36f;
    SeededRandom random(5);
    MeshShape shape;
    const auto at = [&](float along, float up, float out) {
        // The minus makes along run to the right as seen from outside; a growing angle goes left,
        // as in OnCircle, and would turn the stones inwards.
        const float angle = -2 * std::numbers::pi_v<float> * along;
        const float radius = 0.5f - depth + out;
        return Vector3(radius * std::sin(angle), up - 0.5f, radius * std::cos(angle));
    };
    AddStones(shape, at, stones, 3, depth, false, random);
    // The coping, one stone after the other, and the inner wall.
    for (int i = 0; i < stones * 2; ++i)
    {
        // On a circle of radius 1 at y = 0, so that the lambda can scale the place first and add
        // the height afterwards.
        const Vector3 left = OnCircle(i + 1, stones * 2, 1, 0), right = OnCircle(i, stones * 2, 1, 0);
        // Two of the eighteen sections form one coping stone: i = 0 and 1 are bright, 2 and 3
        // darker.
        const Color top = Gray(i / 2 % 2 == 0 ? 1 : 0.88f), within = Gray(0.55f);
        const auto corner = [](const Vector3& place, float radius, float y, const Color& shade) {
            return Corner{place * radius + Vector3(0, y, 0), {0, 0}, shade};
        };
        AddFace(shape, {corner(left, 0.5f, 0.5f, top), corner(right, 0.5f, 0.5f, top), corner(left, inner, 0.5f, top),
                        corner(right, inner, 0.5f, top)});
        // Right comes before left, since this wall is seen from the middle of the ring.
        AddFace(shape, {corner(right, inner, -0.5f, within), corner(left, inner, -0.5f, within),
                        corner(right, inner, 0.5f, within), corner(left, inner, 0.5f, within)});
    }
    return std::make_unique<Mesh>("Vantreth Stone Ring", std::move(shape));
}

// Bark is darker than the wood in it.
constexpr RoundShades StakeShades{{0.56f, 0.54f, 0.52f}, {0.74f, 0.71f, 0.68f}, {1, 1, 1}};
constexpr RoundShades LogShades{{0.6f, 0.54f, 0.49f}, {0.6f, 0.54f, 0.49f}, {1, 1, 1}};
}

Engine::Mesh& ModelMeshes::Wall()
{
    // The static local is built by the first call, once even if several threads arrive together.
    // Callers share the one mesh, so a change to it shows wherever it is drawn.
    static const std::unique_ptr<Engine::Mesh> mesh = MakeWall();
    return *mesh;
}

Engine::Mesh& ModelMeshes::Slab()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeSlab("Vantreth Slab", 1);
    return *mesh;
}

Engine::Mesh& ModelMeshes::SmallSlab()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeSlab("Vantreth Small Slab", 0.5f);
    return *mesh;
}

Engine::Mesh& ModelMeshes::Gable()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeGable();
    return *mesh;
}

Engine::Mesh& ModelMeshes::HipRoof()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeHipRoof();
    return *mesh;
}

Engine::Mesh& ModelMeshes::ShelterWalls()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeShelterWalls();
    return *mesh;
}

Engine::Mesh& ModelMeshes::Stake()
{
    // With its shoulder at 0.72, the point takes up the last 0.28 of the post.
    static const std::unique_ptr<Engine::Mesh> mesh = MakeRound("Vantreth Stake", 8, 0.72f, 1, StakeShades, false);
    return *mesh;
}

Engine::Mesh& ModelMeshes::Log()
{
    // Shoulder and tip are both 1, so the ends are flat.
    static const std::unique_ptr<Engine::Mesh> mesh = MakeRound("Vantreth Log", 9, 1, 1, LogShades, true);
    return *mesh;
}

Engine::Mesh& ModelMeshes::Crop()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeCrop();
    return *mesh;
}

Engine::Mesh& ModelMeshes::StonePlinth()
{
    // Five stones to a side, twenty in all. The one course is also the lowest, so they all take
    // the darker shade of the ground.
    static const std::unique_ptr<Engine::Mesh> mesh = MakeStoneBlock("Vantreth Stone Plinth", 3, 5, 1, 0.02f);
    return *mesh;
}

Engine::Mesh& ModelMeshes::StoneStack()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeStoneBlock("Vantreth Stone Stack", 4, 2, 5, 0.06f);
    return *mesh;
}

Engine::Mesh& ModelMeshes::StoneRing()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeStoneRing();
    return *mesh;
}
}
