#include "engine/data/Assets.h"
#include "engine/draw/Model.h"
#include "engine/math/Numbers.h"
#include "game/appearance/body/Loft.h"
#include "game/appearance/tools/PropAttachment.h"
#include "game/look/VantrethPalette.h"

#include <cmath>
#include <utility>

// Axe, pick, bow, sword, spear and shield. They are seen from far away, so handles are thick and heads are large.
// All stand upright; what strikes, looks to +z.
namespace Vantreth
{
namespace
{
// Width along x, depth along z, both halved; the last two move a ring aside.
using Rings = std::vector<LoftRing>;

// An outline in the plane of y and z, thin at its edge.
struct EdgePoint
{
    float Z, Y;
    float HalfThickness = 0.004f;
};

// Corners of their own give every face its own light: metal has hard edges.
MeshShape Faceted(const MeshShape& smooth)
{
    MeshShape shape;
    for (const std::uint32_t corner : smooth.Triangles)
    {
        shape.Triangles.push_back(static_cast<std::uint32_t>(shape.Positions.size()));
        shape.Positions.push_back(smooth.Positions[corner]);
    }
    return shape;
}

// Runs round counter-clockwise as seen from +x with z to the right.
MeshShape Blade(const EdgePoint& ridge, const std::vector<EdgePoint>& outline)
{
    MeshShape shape;
    const auto count = static_cast<std::uint32_t>(outline.size());
    for (const float side : {-1.0f, 1.0f})
    {
        shape.Positions.emplace_back(side * ridge.HalfThickness, ridge.Y, ridge.Z);
        for (const EdgePoint& point : outline)
            shape.Positions.emplace_back(side * point.HalfThickness, point.Y, point.Z);
    }
    const std::uint32_t right = count + 1;
    for (std::uint32_t i = 0; i < count; ++i)
    {
        const std::uint32_t a = 1 + i, b = 1 + (i + 1) % count;
        shape.Triangles.insert(shape.Triangles.end(), {0, a, b, right, right + b, right + a});
        shape.Triangles.insert(shape.Triangles.end(), {a, right + a, b, b, right + a, right + b});
    }
    return Faceted(shape);
}

// All parts of a tool become one surface with colours of its own, so that a crowd's tools cost little to draw.
class ToolSketch
{
public:
    explicit ToolSketch(int sides) : sides(sides) {}

    void Add(const MeshShape& part, const Color& color, const Vector3& position = Vector3(0),
             const Vector3& degrees = Vector3(0))
    {
        const Mesh mesh("Part", part);
        const Quaternion turn = FromEuler(degrees);
        const auto first = static_cast<std::uint32_t>(all.Positions.size());
        for (const Vector3& corner : mesh.Positions()) all.Positions.push_back(position + turn * corner);
        for (const Vector3& normal : mesh.Normals()) all.Normals.push_back(turn * normal);
        for (const std::uint32_t corner : mesh.Triangles()) all.Triangles.push_back(first + corner);
        all.Colors.resize(all.Positions.size(), color);
    }
    void Round(const Rings& rings, const Color& color, const Vector3& position = Vector3(0),
               const Vector3& degrees = Vector3(0))
    {
        Add(Loft::Shape(rings, sides), color, position, degrees);
    }

    std::unique_ptr<Mesh> Finish(const char* name) { return std::make_unique<Mesh>(name, std::move(all)); }

private:
    MeshShape all;
    int sides;
};

// With simpler ones for the distance, where thin handles must still be seen.
template <void (*Draw)(ToolSketch&)>
std::shared_ptr<Model> Make(const char* name)
{
    static Material& material = []() -> Material& {
        Material& painted = VantrethPalette::Material("ResidentPaintedTool", Color::White());
        painted.SetFloat("_VertexColorStrength", 1);
        return painted;
    }();
    const auto draw = [&](int sides) {
        ToolSketch sketch(sides);
        Draw(sketch);
        return sketch.Finish(name);
    };
    auto model = std::make_shared<Model>();
    Mesh* const mesh = model->Meshes.emplace_back(draw(8)).get();
    mesh->SetSimpler({draw(6), draw(4), draw(3)});
    model->Nodes.push_back({.Name = name, .Mesh = mesh, .Material = &material});
    return model;
}

constexpr Color Wood = Hex("9A6B3F");
constexpr Color DarkWood = Hex("6E4A30");
constexpr Color Leather = Hex("5A3A28");
constexpr Color Bronze = Hex("C08B4A");
constexpr Color Iron = Hex("8E9A9C");
constexpr Color Steel = Hex("CBD6D8");
constexpr Color Cord = Hex("E4DCC4");
constexpr Color RedCloth = Hex("A8443A");

// A little thinner where the hand closes around it, with a knob at its end.
Rings Handle(float length, float radius)
{
    return {{0, radius * 0.8f, radius * 0.8f},
            {0.012f, radius * 1.25f, radius * 1.35f},
            {0.05f, radius * 1.15f, radius * 1.25f},
            {0.1f, radius * 0.92f, radius},
            {length * 0.45f, radius * 0.95f, radius * 1.1f},
            {length, radius, radius * 1.2f}};
}

Rings Wrap(float from, float to, float radius)
{
    return {{from, radius * 0.9f, radius * 0.9f},
            {from + 0.008f, radius, radius},
            {to - 0.008f, radius, radius},
            {to, radius * 0.9f, radius * 0.9f}};
}

void DrawAxe(ToolSketch& axe)
{
    axe.Round(Handle(0.8f, 0.02f), Wood);
    axe.Round(Wrap(0.12f, 0.25f, 0.026f), Leather);
    // A broad bit, and a poll that weighs against it.
    axe.Add(Blade({0.02f, 0.72f, 0.034f}, {{0.035f, 0.668f, 0.026f},
                                           {0.115f, 0.63f, 0.012f},
                                           {0.195f, 0.56f, 0.002f},
                                           {0.225f, 0.67f, 0.002f},
                                           {0.222f, 0.765f, 0.002f},
                                           {0.19f, 0.84f, 0.002f},
                                           {0.12f, 0.815f, 0.012f},
                                           {0.035f, 0.772f, 0.026f},
                                           {-0.085f, 0.765f, 0.024f},
                                           {-0.085f, 0.685f, 0.024f}}),
            Bronze);
}

void DrawPickaxe(ToolSketch& pick)
{
    pick.Round(Handle(0.84f, 0.021f), Wood);
    pick.Round(Wrap(0.12f, 0.25f, 0.027f), Leather);
    // Lies along z, with points that look down.
    MeshShape head = Loft::Shape({{-0.3f, 0, 0, 0, 0.09f},
                                  {-0.27f, 0.01f, 0.011f, 0, 0.072f},
                                  {-0.15f, 0.021f, 0.024f, 0, 0.022f},
                                  {-0.045f, 0.03f, 0.034f, 0, 0},
                                  {0.045f, 0.03f, 0.034f, 0, 0},
                                  {0.15f, 0.021f, 0.024f, 0, 0.022f},
                                  {0.27f, 0.01f, 0.011f, 0, 0.072f},
                                  {0.3f, 0, 0, 0, 0.09f}},
                                 4);
    pick.Add(Faceted(head), Bronze, {0, 0.79f, 0}, {90, 0, 0});
}

void DrawBow(ToolSketch& bow)
{
    // The limbs bend towards the archer and away again at their tips.
    Rings limbs;
    constexpr int Steps = 12;
    for (int i = 0; i <= Steps; ++i)
    {
        const float u = static_cast<float>(i) / Steps * 2 - 1, bend = std::abs(u);
        const float thickness = 0.02f - 0.011f * bend;
        limbs.push_back(
            {u * 0.43f, thickness, thickness * 1.15f, 0, -0.17f * bend * bend + 0.05f * std::pow(bend, 6.0f)});
    }
    bow.Round(limbs, DarkWood);
    bow.Round(Wrap(-0.055f, 0.055f, 0.027f), Leather);
    bow.Round({{-0.42f, 0.0035f, 0.0035f, 0, -0.12f}, {0.42f, 0.0035f, 0.0035f, 0, -0.12f}}, Cord);
}

void DrawSword(ToolSketch& sword)
{
    sword.Round({{0, 0, 0}, {0.008f, 0.02f, 0.022f}, {0.026f, 0.027f, 0.03f}, {0.046f, 0.018f, 0.02f}}, Bronze);
    sword.Round(Wrap(0.035f, 0.15f, 0.02f), Leather);
    sword.Round({{-0.09f, 0.014f, 0.014f}, {0, 0.02f, 0.02f}, {0.09f, 0.014f, 0.014f}}, Bronze, {0, 0.158f, 0},
                {90, 0, 0});
    // Four sides: a ridge on either face and two edges.
    sword.Add(Faceted(Loft::Shape(
                  {{0.16f, 0.013f, 0.036f}, {0.62f, 0.011f, 0.03f}, {0.7f, 0.008f, 0.022f}, {0.78f, 0, 0}}, 4)),
              Steel);
}

void DrawSpear(ToolSketch& spear)
{
    spear.Round({{0, 0.012f, 0.012f}, {0.01f, 0.018f, 0.018f}, {0.5f, 0.019f, 0.019f}, {0.93f, 0.016f, 0.016f}}, Wood);
    spear.Round(Wrap(0.34f, 0.5f, 0.024f), Leather);
    spear.Round(Wrap(0.86f, 0.94f, 0.023f), RedCloth);
    spear.Add(Faceted(Loft::Shape(
                  {{0.93f, 0.014f, 0.016f}, {0.965f, 0.012f, 0.05f}, {1.03f, 0.01f, 0.04f}, {1.13f, 0, 0}}, 4)),
              Iron);
}

void DrawRoundShield(ToolSketch& shield)
{
    // Boards under an iron rim, with a boss in the middle. All is made lying and then stood up.
    const Vector3 upright(90, 0, 0);
    shield.Add(Loft::Shape({{-0.034f, 0.21f, 0.21f},
                            {-0.02f, 0.22f, 0.22f},
                            {0.004f, 0.222f, 0.222f},
                            {0.03f, 0.13f, 0.13f},
                            {0.036f, 0, 0}},
                           20),
               Wood, Vector3(0), upright);
    shield.Add(
        Loft::Shape(
            {{-0.026f, 0.222f, 0.222f}, {-0.018f, 0.24f, 0.24f}, {0.006f, 0.24f, 0.24f}, {0.014f, 0.214f, 0.214f}}, 20),
        Iron, Vector3(0), upright);
    shield.Add(
        Loft::Shape({{0.02f, 0.075f, 0.075f}, {0.034f, 0.07f, 0.07f}, {0.06f, 0.045f, 0.045f}, {0.072f, 0, 0}}, 14),
        Iron, Vector3(0), upright);
}
}

void RegisterToolModels()
{
    static const bool areRegistered = [] {
        Assets<Model>::Register("Settlers/Tools/FantasyProps/Axe_Bronze", [] { return Make<DrawAxe>("Axe"); });
        Assets<Model>::Register("Settlers/Tools/FantasyProps/Pickaxe_Bronze",
                                [] { return Make<DrawPickaxe>("Pickaxe"); });
        Assets<Model>::Register("Settlers/Tools/ModularWeapons/Bow_Wooden", [] { return Make<DrawBow>("Bow"); });
        Assets<Model>::Register("Settlers/Tools/ModularWeapons/Sword", [] { return Make<DrawSword>("Sword"); });
        Assets<Model>::Register("Settlers/Tools/ModularWeapons/Spear", [] { return Make<DrawSpear>("Spear"); });
        Assets<Model>::Register("Settlers/Tools/ModularWeapons/Shield_Round",
                                [] { return Make<DrawRoundShield>("Round Shield"); });
        return true;
    }();
    (void)areRegistered;
}
}
