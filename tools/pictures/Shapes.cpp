/*
 * Builds the bodies of a painted scene from flat triangles, with y pointing up. AddLimb, AddBox
 * and AddLump break a simple body into faces, and the trees, the ruin, the walker and the tent are
 * mostly put together from those three. Faces are only appended to one list and never joined, so
 * parts are pushed into each other to hide the seams. Chance comes from the caller's SeededRandom,
 * which moves on with each draw: one draw more or less also changes whatever is built later with
 * the same generator.
 */
#include "tools/pictures/Shapes.h"

#include "engine/math/Numbers.h"

#include <array>

namespace Pictures
{
using Engine::Normalized;

namespace
{
// A full turn in radians.
constexpr float Tau = 6.2831853f;

// Angle 0 points along +x and a quarter turn along +z; the height stays that of the center.
Vector3 OnRing(const Vector3& center, float radius, float angle)
{
    return center + Vector3(std::cos(angle) * radius, 0, std::sin(angle) * radius);
}
}

// Takes exactly one number from the generator and stretches it over the range.
float Between(SeededRandom& random, float from, float to)
{
    return from + (to - from) * static_cast<float>(random.NextDouble());
}

// Turns about the vertical axis. At 0 degrees nothing changes; at 90 degrees (0, 0, 1) becomes (1,
// 0, 0), so yaw swings +z towards +x.
Vector3 Turned(const Vector3& vector, float yawDegrees)
{
    const float angle = yawDegrees / 360 * Tau;
    const float c = std::cos(angle), s = std::sin(angle);
    return {vector.x * c + vector.z * s, vector.y, vector.z * c - vector.x * s};
}

// One factor scales all three channels, so the brightness changes but not the hue. An amount of
// 0.1 gives 0.9 to 1.1 times the color.
Vector3 Varied(const Vector3& color, float amount, SeededRandom& random)
{
    return color * Between(random, 1 - amount, 1 + amount);
}

// Sets up two directions square to the line, walks round them in equal steps and adds four faces a
// step: two for the wall and one for each end cap. The two ends must differ, since their
// difference gives the direction.
void Shapes::AddLimb(const Vector3& from, const Vector3& to, float fromRadius, float toRadius, const Vector3& color,
                     int sides, Matter kind)
{
    const Vector3 along = Normalized(to - from);
    // The cross product shrinks to nothing when both vectors are parallel, so a nearly upright
    // limb is measured against the x axis instead of the y axis.
    const Vector3 side = Normalized(glm::cross(along, std::abs(along.y) < 0.9f ? Vector3(0, 1, 0) : Vector3(1, 0, 0)));
    const Vector3 other = glm::cross(along, side);
    for (int i = 0; i < sides; ++i)
    {
        const auto around = [&](int step) {
            const float angle = Tau * step / sides;
            return side * std::cos(angle) + other * std::sin(angle);
        };
        const Vector3 a = around(i), b = around(i + 1);
        AddQuad(from + a * fromRadius, to + a * toRadius, to + b * toRadius, from + b * fromRadius, color, kind);
        Add(to, to + a * toRadius, to + b * toRadius, color, kind);
        Add(from, from + b * fromRadius, from + a * fromRadius, color, kind);
    }
}

// The center is the middle of the box, not its foot. The size counts along the box's own axes,
// because it is applied before the turn.
void Shapes::AddBox(const Vector3& center, const Vector3& size, float yawDegrees, const Vector3& color)
{
    std::array<Vector3, 8> corner;
    // The bits of the index choose the corner: 1 for x, 2 for y, 4 for z. Corner 5 (1 + 4) thus
    // lies at high x, low y and high z. The table of sides relies on this numbering.
    for (int i = 0; i < 8; ++i)
        corner[i] = center + Turned(Vector3(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f) * size,
                                    yawDegrees);
    constexpr int Sides[6][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 4, 6, 2}, {1, 3, 7, 5}, {2, 6, 7, 3}, {0, 1, 5, 4}};
    for (const auto& side : Sides) AddQuad(corner[side[0]], corner[side[1]], corner[side[2]], corner[side[3]], color);
}

// Lays rings of points from the top pole to the bottom one, moves each point towards or away from
// the center by chance, then spans quads between neighbouring rings. The size is the full extent,
// hence the factor 0.5. Each lump draws 88 numbers: 48 for the points and 40 for the tones.
void Shapes::AddLump(const Vector3& center, const Vector3& size, float unevenness, const Vector3& color,
                     SeededRandom& random, Matter kind)
{
    constexpr int Rings = 5, Sides = 8;
    Vector3 points[Rings + 1][Sides + 1];
    for (int ring = 0; ring <= Rings; ++ring)
    {
        for (int side = 0; side < Sides; ++side)
        {
            const float height = std::cos(Tau / 2 * ring / Rings);
            const float width = std::sin(Tau / 2 * ring / Rings);
            // Odd rings are shifted by half a step, so that the corners don't line up in columns.
            const float angle = Tau * (side + 0.5f * (ring % 2)) / Sides;
            const float bump = Between(random, 1 - unevenness, 1 + unevenness);
            points[ring][side] =
                center + Vector3(std::cos(angle) * width, height, std::sin(angle) * width) * size * 0.5f * bump;
            // Every point of a pole ring has its own bump and would end at its own height; taking
            // the first one for all closes the tip.
            if (ring == 0 || ring == Rings) points[ring][side] = points[ring][0];
        }
        // The last column has to be a copy. Computed afresh, it would draw another bump and leave
        // a gap.
        points[ring][Sides] = points[ring][0];
    }
    for (int ring = 0; ring < Rings; ++ring)
        for (int side = 0; side < Sides; ++side)
            AddQuad(points[ring][side], points[ring][side + 1], points[ring + 1][side + 1], points[ring + 1][side],
                    Varied(color, 0.07f, random), kind);
}

// Stacks five cones, open below, over a short trunk. The trunk starts half a metre under the foot,
// so that it still meets the ground on a slope.
void Shapes::AddPine(const Vector3& foot, float height, const Vector3& color, SeededRandom& random)
{
    const Vector3 bark(0.075f, 0.045f, 0.028f);
    AddLimb(foot - Vector3(0, 0.5f, 0), foot + Vector3(0, height * 0.4f, 0), height * 0.028f, height * 0.018f, bark, 5);

    constexpr int Tiers = 5, Sides = 7;
    // Sideways shift for each metre of height. Rims and tips are both moved by it times their own
    // height, which keeps the tiers on one slanting line.
    const Vector3 lean(Between(random, -0.03f, 0.03f), 0, Between(random, -0.03f, 0.03f));
    for (int tier = 0; tier < Tiers; ++tier)
    {
        const float share = tier / static_cast<float>(Tiers);
        // Tiers overlap: in a pine of 10 m the first spans 1.4 to 4.8 m and the second begins at
        // 2.84 m. The last would end at 10.56 m and is cut to 10.
        const float low = height * (0.14f + 0.72f * share);
        const float high = std::min(height, low + height * 0.34f);
        const float radius = height * 0.2f * (1 - share * 0.8f) * Between(random, 0.88f, 1.12f);
        const Vector3 top = foot + Vector3(0, high, 0) + lean * high;
        const float turn = Between(random, 0, Tau);
        // Darker below, where the next tier keeps the light out.
        const Vector3 tone = Varied(color, 0.1f, random) * (0.75f + 0.35f * share);
        Vector3 rim[Sides + 1];
        for (int side = 0; side < Sides; ++side)
            rim[side] = OnRing(foot + Vector3(0, low + Between(random, -0.03f, 0.02f) * height, 0) + lean * low,
                               radius * Between(random, 0.8f, 1.15f), turn + Tau * side / Sides);
        // Rim points are drawn by chance, so the cone closes only if the first one is used again.
        rim[Sides] = rim[0];
        for (int side = 0; side < Sides; ++side)
            Add(rim[side], top, rim[side + 1], Varied(tone, 0.08f, random), Matter::Leaf);
    }
}

// The trunk ends at 0.62 of the height, in the middle of the crown. Even the highest and largest
// lump reaches only about 0.995 of the height: 0.62 + 0.16 + 0.48 * 0.8 / 2 * 1.12.
void Shapes::AddLeafyTree(const Vector3& foot, float height, const Vector3& color, SeededRandom& random)
{
    const Vector3 bark(0.085f, 0.055f, 0.035f);
    const Vector3 crown = foot + Vector3(0, height * 0.62f, 0);
    AddLimb(foot - Vector3(0, 0.5f, 0), crown, height * 0.035f, height * 0.02f, bark, 6);
    for (int i = 0; i < 6; ++i)
    {
        const float size = height * Between(random, 0.3f, 0.48f);
        // The first lump fills the middle; the other five stand around it, about 72 degrees apart.
        const float away = i == 0 ? 0 : height * Between(random, 0.1f, 0.22f);
        const Vector3 center = OnRing(crown, away, Tau * i / 5 + Between(random, -0.4f, 0.4f)) +
                               Vector3(0, height * Between(random, -0.08f, 0.16f), 0);
        AddLump(center, Vector3(size, size * 0.8f, size), 0.12f, Varied(color, 0.14f, random), random, Matter::Leaf);
    }
}

// Divides the ground plan into cells and stacks floors on each cell separately, so every column
// can break off at its own height. The foot is the middle of the ground plan.
void Shapes::AddRuin(const Vector3& foot, const Vector3& size, float yawDegrees, const Vector3& color,
                     SeededRandom& random)
{
    constexpr float Floor = 4;
    // At least two cells each way, since the slant below divides by the count less one. A width of
    // 23 gives 4 cells of 5.75.
    const int wide = std::max(2, static_cast<int>(size.x / 5)), deep = std::max(2, static_cast<int>(size.z / 5));
    const float cellX = size.x / wide, cellZ = size.z / deep;
    const float breakX = Between(random, -0.5f, 0.5f), breakZ = Between(random, -0.5f, 0.5f);
    for (int x = 0; x < wide; ++x)
    {
        for (int z = 0; z < deep; ++z)
        {
            // The top slants to one side and crumbles from cell to cell.
            const float slant = breakX * (x / (wide - 1.0f) - 0.5f) + breakZ * (z / (deep - 1.0f) - 0.5f);
            // The share of the full height runs from 0.44 to 1.12, as the slant lies within -0.5
            // and 0.5. A size.y of 40 gives 4 to 11 floors, so some cells may rise above size.y; a
            // very low one may get no floor.
            const int floors =
                static_cast<int>(size.y / Floor * (0.78f + 0.5f * slant + Between(random, -0.09f, 0.09f)));
            const Vector3 place((x + 0.5f) * cellX - size.x / 2, 0, (z + 0.5f) * cellZ - size.z / 2);
            const bool isOuter = x == 0 || z == 0 || x == wide - 1 || z == deep - 1;
            const Vector3 tone = Varied(color, 0.08f, random);
            for (int i = 0; i < floors; ++i)
            {
                // The middle of the cell at floor level. Measured from here the slab reaches from
                // 3 to 4.36 m, so its upper 0.36 m stands above the next floor as the parapet.
                const Vector3 base = foot + Turned(place, yawDegrees) + Vector3(0, i * Floor, 0);
                // A ceiling, a parapet, and a dark room between two pillars.
                AddBox(base + Vector3(0, Floor * 0.92f, 0), {cellX, Floor * 0.34f, cellZ}, yawDegrees, tone);
                const bool isWalled = random.NextDouble() < 0.16;
                const float inset = isWalled ? 0.98f : 0.86f;
                // The box runs from 0.4 m below the floor to 3.6 m above it, so both ends vanish
                // in the slabs. An open room is set back by 7% of the cell on each side and nearly
                // black; a walled one is almost flush.
                AddBox(base + Vector3(0, Floor * 0.4f, 0), {cellX * inset, Floor, cellZ * inset}, yawDegrees,
                       isWalled ? tone * 0.8f : tone * 0.12f);
                if (isOuter && !isWalled)
                    AddBox(base + Turned({cellX * 0.46f, 0, cellZ * 0.46f}, yawDegrees) + Vector3(0, Floor * 0.5f, 0),
                           {cellX * 0.13f, Floor, cellZ * 0.13f}, yawDegrees, tone);
            }
            // Steel that the walls have left behind.
            if (isOuter && random.NextDouble() < 0.35)
            {
                // This point lies 0.36 m below the upper edge of the topmost slab, so the rod
                // grows out of the concrete without a gap.
                const Vector3 top = foot + Turned(place, yawDegrees) + Vector3(0, floors * Floor, 0);
                AddLimb(top, top + Vector3(Between(random, -2, 2), Between(random, 3, 9), Between(random, -2, 2)),
                        0.16f, 0.1f, tone * 0.5f, 4);
            }
        }
    }
}

// All measures are shares of the height, so the figure scales as a whole. At yaw 0 it walks along
// +z.
void Shapes::AddWalker(const Vector3& foot, float height, float yawDegrees, const Vector3& coat, const Vector3& pack)
{
    const auto at = [&](float right, float up, float ahead) {
        return foot + Turned(Vector3(right, up, ahead) * height, yawDegrees);
    };
    const Vector3 skin(0.32f, 0.17f, 0.1f), trousers = coat * 0.45f, boots(0.03f, 0.022f, 0.018f);
    // A generator of its own with a fixed seed: walkers have the same uneven head each time and
    // take no numbers from the scene's generator.
    SeededRandom random(7);

    // One leg ahead, one behind.
    for (const float side : {-1.0f, 1.0f})
    {
        // The constant offsets put both knees about 0.03 ahead of the straight line from hip to
        // ankle, so the front and the rear leg both bend forwards.
        const Vector3 hip = at(side * 0.055f, 0.5f, 0), knee = at(side * 0.055f, 0.27f, side * 0.07f + 0.02f);
        const Vector3 ankle = at(side * 0.055f, 0.045f, side * 0.14f - 0.02f);
        AddLimb(hip, knee, 0.062f * height, 0.045f * height, trousers);
        AddLimb(knee, ankle, 0.045f * height, 0.034f * height, trousers * 0.8f);
        AddLimb(ankle, at(side * 0.055f, 0.03f, side * 0.14f + 0.07f), 0.042f * height, 0.03f * height, boots);
    }
    // A long coat, wider at its hem.
    AddLimb(at(0, 0.36f, -0.01f), at(0, 0.6f, 0), 0.135f * height, 0.1f * height, coat, 9);
    // Starts a little below the end of the lower part and with the same radius, so no gap opens at
    // the waist.
    AddLimb(at(0, 0.58f, 0), at(0, 0.8f, 0.025f), 0.1f * height, 0.085f * height, coat * 1.1f, 9);
    AddLimb(at(0, 0.79f, 0.025f), at(0, 0.86f, 0.035f), 0.09f * height, 0.035f * height, coat * 0.8f, 9);
    AddLump(at(0, 0.915f, 0.045f), Vector3(0.125f, 0.15f, 0.135f) * height, 0.03f, skin, random);
    // Larger than the head and set further back, so that skin shows only in front.
    AddLump(at(0, 0.935f, 0.025f), Vector3(0.15f, 0.14f, 0.15f) * height, 0.04f, coat * 0.6f, random);

    // The pack with a rolled blanket on top.
    AddLimb(at(0, 0.53f, -0.13f), at(0, 0.77f, -0.11f), 0.1f * height, 0.085f * height, pack, 8);
    AddLimb(at(-0.13f, 0.81f, -0.11f), at(0.13f, 0.81f, -0.11f), 0.045f * height, 0.045f * height, pack * 1.5f, 8);

    // One arm swings, the other holds the staff.
    AddLimb(at(-0.11f, 0.76f, 0.02f), at(-0.14f, 0.58f, -0.04f), 0.036f * height, 0.03f * height, coat);
    AddLimb(at(-0.14f, 0.58f, -0.04f), at(-0.13f, 0.44f, 0.03f), 0.03f * height, 0.022f * height, coat * 0.9f);
    AddLimb(at(0.11f, 0.76f, 0.02f), at(0.15f, 0.62f, 0.06f), 0.036f * height, 0.03f * height, coat);
    AddLimb(at(0.15f, 0.62f, 0.06f), at(0.15f, 0.62f, 0.2f), 0.03f * height, 0.022f * height, coat * 0.9f);
    // At the height of the hand, 0.62, the staff passes about 0.208 ahead, and the forearm ends at
    // 0.2. Move one and the other must follow, or the hand lets go.
    AddLimb(at(0.15f, 0, 0.24f), at(0.15f, 0.98f, 0.19f), 0.011f * height, 0.013f * height, {0.12f, 0.07f, 0.04f}, 5);
}

// The center lies on the ground, and the size scales a tent one unit wide, high and long. The open
// front looks along -z at yaw 0, opposite to the way a walker with the same yaw goes.
void Shapes::AddTent(const Vector3& center, const Vector3& size, float yawDegrees, const Vector3& cloth)
{
    const auto at = [&](float x, float y, float z) { return center + Turned(Vector3(x, y, z) * size, yawDegrees); };
    // Cloth that sags a little between ridge and pegs.
    for (const float side : {-1.0f, 1.0f})
    {
        for (int part = 0; part < 4; ++part)
        {
            const float z0 = part / 4.0f - 0.5f, z1 = (part + 1) / 4.0f - 0.5f;
            // Zero at both ends and 0.05 in the middle, so the ridge still meets the tips of the
            // end walls at full height.
            const auto sag = [](float z) { return 0.05f * (1 - 4 * z * z); };
            const Vector3 tone = cloth * (part % 2 ? 0.94f : 1.0f);
            // The fold at 0.47 lies below the straight line from ridge to peg, which would pass at
            // 0.52 by the ends; this makes the slope hang inwards.
            AddQuad(at(0, 1 - sag(z0), z0), at(side * 0.24f, 0.47f, z0), at(side * 0.24f, 0.47f, z1),
                    at(0, 1 - sag(z1), z1), tone, Matter::Leaf);
            AddQuad(at(side * 0.24f, 0.47f, z0), at(side * 0.5f, 0, z0), at(side * 0.5f, 0, z1),
                    at(side * 0.24f, 0.47f, z1), tone * 0.96f, Matter::Leaf);
        }
    }
    // The back is closed, the front half open.
    Add(at(-0.5f, 0, 0.5f), at(0, 1, 0.5f), at(0.5f, 0, 0.5f), cloth * 0.85f, Matter::Leaf);
    // Two flaps leave an opening at the ground from -0.16 to 0.2 of the width.
    Add(at(-0.5f, 0, -0.5f), at(0, 1, -0.5f), at(-0.16f, 0, -0.47f), cloth * 1.05f, Matter::Leaf);
    Add(at(0.5f, 0, -0.5f), at(0, 1, -0.5f), at(0.2f, 0, -0.5f), cloth * 1.05f, Matter::Leaf);
    const Vector3 wood(0.1f, 0.06f, 0.035f);
    // The poles stand just outside the cloth and rise above the ridge. Their thickness is in
    // metres and doesn't grow with the tent.
    for (const float z : {-0.53f, 0.53f}) AddLimb(at(0, 0, z), at(0, 1.08f, z), 0.035f, 0.03f, wood, 5);
}
}
