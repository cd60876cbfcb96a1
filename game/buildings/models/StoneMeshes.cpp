/*
 * Builds meshes of rough stone walls from fixed seeds, so that a mesh doesn't change from one run
 * to the next. AddStones lays the stones on a flat 0..1 wall and leaves it to the given WallPlace
 * to put that wall on the sides of a cube or round a ring. MakeStoneBlock and MakeStoneRing supply
 * that mapping and add the remaining faces; the ModelMeshes methods make each mesh on the first
 * call and hand out the same one afterwards.
 */
#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/buildings/models/MeshFaces.h"
#include "game/buildings/models/ModelMeshes.h"

#include <cmath>
#include <functional>
#include <numbers>

// Walls of rough stones.
namespace Vantreth
{
namespace
{
// From a place along a wall, 0..1, and up it, 0..1, and so far before it, to the mesh.
using WallPlace = std::function<Vector3(float along, float up, float out)>;

// Rough stones in courses, each with its own face and colour, and dark joints between them; from afar only the colours.
void AddStones(MeshShape& shape, const WallPlace& at, int perCourse, int courses, float depth, bool isFar,
               SeededRandom& random)
{
    const float width = 1 / static_cast<float>(perCourse), height = 1 / static_cast<float>(courses);
    for (int course = 0; course < courses; ++course)
    {
        // Neighbours share a joint, so no gap opens between them. Courses are shifted by 0.16 one
        // way and the other in turn, which keeps their joints from lining up as a rule. A joint
        // strays at most 0.38 of a stone's even width, and two in one course share the shift, so
        // no stone is narrower than 0.56 of it.
        std::vector<float> joints{0};
        for (int i = 1; i < perCourse; ++i)
            joints.push_back(
                (static_cast<float>(i) + random.Range(-0.22f, 0.22f) + (course % 2 == 0 ? 0.16f : -0.16f)) * width);
        joints.push_back(1);
        for (int i = 0; i < perCourse; ++i)
        {
            const float left = joints[static_cast<std::size_t>(i)], right = joints[static_cast<std::size_t>(i) + 1];
            const float below = static_cast<float>(course) * height, above = below + height;
            // All random draws come before the far form branches off, so with the same seed both
            // forms get the same joints and colours.
            const float out = depth * random.Range(0.55f, 1), light = random.Range(0.8f, 1);
            const float warmth = random.Range(-0.03f, 0.03f), ground = course == 0 ? 0.82f : 1;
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
            // The face is drawn in by 0.14 of the even width on each side; even the narrowest
            // stone, at 0.56, keeps 0.28 of it.
            const float side = 0.14f * width, rise = 0.13f * height;
            const MeshCorner outer[] = {{at(left, below, 0), {0, 0}, joint},
                                        {at(right, below, 0), {0, 0}, joint},
                                        {at(left, above, 0), {0, 0}, joint},
                                        {at(right, above, 0), {0, 0}, joint}};
            const MeshCorner inner[] = {{at(left + side, below + rise, out), {0, 0}, face},
                                        {at(right - side, below + rise, out), {0, 0}, face},
                                        {at(left + side, above - rise, out), {0, 0}, face},
                                        {at(right - side, above - rise, out), {0, 0}, face}};
            // The front of the stone, then four slopes from it back to the dark outline: below,
            // above, left and right.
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
        // A fresh generator for each form, or the far one would go on with other numbers and its
        // stones would not match the near ones.
        SeededRandom random(seed);
        MeshShape shape;
        for (const CubeSide& side : CubeSides)
            AddStones(
                shape,
                [&](float along, float up, float out) {
                    // Joints lie depth inside the cube's side, so each wall also ends depth before
                    // the edge, where the next side's joints lie, and the corners meet.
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
        const float angle = -2 * std::numbers::pi_v<float> * along;
        // Stones at full depth reach a radius of 0.5; joints lie at 0.465.
        const float radius = 0.5f - depth + out;
        return Vector3(radius * std::sin(angle), up - 0.5f, radius * std::cos(angle));
    };
    AddStones(shape, at, stones, 3, depth, false, random);
    // The coping, one stone after the other, and the inner wall.
    for (int i = 0; i < stones * 2; ++i)
    {
        const Vector3 left = OnCircle(i + 1, stones * 2, 1), right = OnCircle(i, stones * 2, 1);
        // Two steps make one coping stone: i of 0 and 1 are light, 2 and 3 darker.
        const Color top = Gray(i / 2 % 2 == 0 ? 1 : 0.88f), within = Gray(0.55f);
        const auto corner = [](const Vector3& place, float radius, float y, const Color& shade) {
            return MeshCorner{place * radius + Vector3(0, y, 0), {0, 0}, shade};
        };
        AddFace(shape, {corner(left, 0.5f, 0.5f, top), corner(right, 0.5f, 0.5f, top), corner(left, inner, 0.5f, top),
                        corner(right, inner, 0.5f, top)});
        // Right and left are swapped against the outer wall's order, so that these faces look
        // inward.
        AddFace(shape, {corner(right, inner, -0.5f, within), corner(left, inner, -0.5f, within),
                        corner(right, inner, 0.5f, within), corner(left, inner, 0.5f, within)});
    }
    return std::make_unique<Mesh>("Vantreth Stone Ring", std::move(shape));
}
}

Engine::Mesh& ModelMeshes::StonePlinth()
{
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
