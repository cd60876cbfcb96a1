#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Rotation.h"
#include "engine/pick/Collider.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/society/visitors/VisitorAgent.h"

#include <cmath>
#include <numbers>

// What sets a trader apart: a long robe, and a cart that it pulls behind itself.
namespace Vantreth
{
namespace
{
constexpr float WheelRadius = 0.22f;
constexpr float WheelSize = 2 * WheelRadius;

struct Cloth
{
    const char* Key;
    Engine::Color Color;
};
constexpr Cloth Robe{"TraderRobe", Hex("4B385D")};
constexpr Cloth Trim{"TraderRobeTrim", Hex("D2A64C")};
constexpr Cloth Wood{"TraderCartWood", Hex("6F4A2E")};
constexpr Cloth DarkWood{"TraderCartDarkWood", Hex("33251F")};
constexpr Cloth Cargo{"TraderCartCargo", Hex("7A694B")};
constexpr Cloth Plank{"TraderCartPlank", Hex("835A38")};
constexpr Cloth Linen{"TraderCartLinen", Hex("B3A07C")};
constexpr Cloth Russet{"TraderCartRusset", Hex("7E3F30")};
constexpr Cloth Iron{"TraderCartIron", Hex("3D4347")};

struct Part
{
    const char* Name;
    Mesh& (*Shape)();
    const Cloth& Look;
    Vector3 Position;
    Vector3 Scale;
    // About z.
    float Tilt = 0;
};

// Made for a body whose shoulders are so high.
constexpr float RobeHeight = 0.91f;
constexpr float ShouldersInBody = 0.69f;

const Part Clothes[] = {
    // Closes the robe around the neck.
    {"Robe Shoulder Mantle", Mesh::Sphere, Robe, {0, 0.88f, 0}, {0.54f, 0.1f, 0.36f}},
    {"Gold Woven Sash", Mesh::Cylinder, Trim, {0, 0.58f, 0}, {0.49f, 0.024f, 0.35f}},
    {"Left Sleeve", Mesh::Capsule, Robe, {-0.28f, 0.69f, 0.03f}, {0.15f, 0.19f, 0.17f}, -14},
    {"Right Sleeve", Mesh::Capsule, Robe, {0.28f, 0.69f, 0.03f}, {0.15f, 0.19f, 0.17f}, 14},
    {"Left Cuff", Mesh::Cylinder, Trim, {-0.32f, 0.53f, 0.03f}, {0.155f, 0.016f, 0.175f}, -14},
    {"Right Cuff", Mesh::Cylinder, Trim, {0.32f, 0.53f, 0.03f}, {0.155f, 0.016f, 0.175f}, 14},
};
const Part Cart[] = {
    {"Cart Chassis", Mesh::Cube, DarkWood, {0, 0.24f, -0.74f}, {0.7f, 0.09f, 0.68f}},
    {"Cart Floor Plank", Mesh::Cube, Plank, {-0.235f, 0.295f, -0.74f}, {0.215f, 0.03f, 0.7f}},
    {"Cart Floor Plank", Mesh::Cube, Wood, {0, 0.295f, -0.74f}, {0.215f, 0.03f, 0.7f}},
    {"Cart Floor Plank", Mesh::Cube, Plank, {0.235f, 0.295f, -0.74f}, {0.215f, 0.03f, 0.7f}},
    {"Cart Left Board", Mesh::Cube, Wood, {-0.35f, 0.37f, -0.74f}, {0.045f, 0.11f, 0.7f}},
    {"Cart Left Board", Mesh::Cube, Plank, {-0.35f, 0.51f, -0.74f}, {0.045f, 0.09f, 0.74f}},
    {"Cart Right Board", Mesh::Cube, Wood, {0.35f, 0.37f, -0.74f}, {0.045f, 0.11f, 0.7f}},
    {"Cart Right Board", Mesh::Cube, Plank, {0.35f, 0.51f, -0.74f}, {0.045f, 0.09f, 0.74f}},
    {"Cart Rear Board", Mesh::Cube, Wood, {0, 0.37f, -1.08f}, {0.7f, 0.11f, 0.045f}},
    {"Cart Rear Board", Mesh::Cube, Plank, {0, 0.51f, -1.08f}, {0.74f, 0.09f, 0.045f}},
    {"Cart Post", Mesh::Cube, DarkWood, {-0.365f, 0.43f, -0.42f}, {0.06f, 0.32f, 0.06f}},
    {"Cart Post", Mesh::Cube, DarkWood, {0.365f, 0.43f, -0.42f}, {0.06f, 0.32f, 0.06f}},
    {"Cart Post", Mesh::Cube, DarkWood, {-0.365f, 0.43f, -1.08f}, {0.06f, 0.32f, 0.06f}},
    {"Cart Post", Mesh::Cube, DarkWood, {0.365f, 0.43f, -1.08f}, {0.06f, 0.32f, 0.06f}},
    {"Left Pulling Handle", Mesh::Cube, DarkWood, {-0.22f, 0.43f, -0.27f}, {0.035f, 0.035f, 0.72f}},
    {"Right Pulling Handle", Mesh::Cube, DarkWood, {0.22f, 0.43f, -0.27f}, {0.035f, 0.035f, 0.72f}},
    {"Trade Crate", Mesh::Cube, Cargo, {-0.17f, 0.45f, -0.57f}, {0.27f, 0.28f, 0.25f}},
    {"Crate Band", Mesh::Cube, DarkWood, {-0.26f, 0.45f, -0.57f}, {0.035f, 0.295f, 0.265f}},
    {"Crate Band", Mesh::Cube, DarkWood, {-0.08f, 0.45f, -0.57f}, {0.035f, 0.295f, 0.265f}},
    {"Trade Barrel", Mesh::Cylinder, Wood, {0.18f, 0.46f, -0.56f}, {0.24f, 0.155f, 0.24f}},
    {"Barrel Band", Mesh::Cylinder, Iron, {0.18f, 0.39f, -0.56f}, {0.252f, 0.014f, 0.252f}},
    {"Barrel Band", Mesh::Cylinder, Iron, {0.18f, 0.54f, -0.56f}, {0.252f, 0.014f, 0.252f}},
    {"Trade Sack", Mesh::Sphere, Linen, {-0.16f, 0.44f, -0.84f}, {0.28f, 0.33f, 0.25f}},
    {"Sack Tie", Mesh::Cylinder, Russet, {-0.16f, 0.6f, -0.84f}, {0.08f, 0.02f, 0.08f}},
    {"Trade Sack", Mesh::Sphere, Cargo, {0.14f, 0.42f, -0.83f}, {0.27f, 0.29f, 0.24f}},
    // They lie across both boards.
    {"Rolled Trade Canvas", Mesh::Cylinder, Linen, {0, 0.61f, -1.04f}, {0.13f, 0.41f, 0.13f}, 90},
    {"Rolled Trade Canvas", Mesh::Cylinder, Russet, {0, 0.6f, -0.93f}, {0.11f, 0.4f, 0.11f}, 90},
    {"Canvas Strap", Mesh::Cylinder, Trim, {-0.2f, 0.61f, -1.04f}, {0.14f, 0.018f, 0.14f}, 90},
    {"Canvas Strap", Mesh::Cylinder, Trim, {0.2f, 0.61f, -1.04f}, {0.14f, 0.018f, 0.14f}, 90},
};
const Part Wheels[] = {
    {"Left Cart Wheel 1", Mesh::Cylinder, DarkWood, {-0.43f, 0.2f, -0.5f}, {WheelSize, 0.045f, WheelSize}, 90},
    {"Left Cart Wheel 2", Mesh::Cylinder, DarkWood, {-0.43f, 0.2f, -0.98f}, {WheelSize, 0.045f, WheelSize}, 90},
    {"Right Cart Wheel 1", Mesh::Cylinder, DarkWood, {0.43f, 0.2f, -0.5f}, {WheelSize, 0.045f, WheelSize}, 90},
    {"Right Cart Wheel 2", Mesh::Cylinder, DarkWood, {0.43f, 0.2f, -0.98f}, {WheelSize, 0.045f, WheelSize}, 90},
};

SceneObject& Add(SceneObject& parent, const char* name, Mesh& mesh, const Cloth& look)
{
    return MeshRenderer::Create(name, &parent, mesh, VantrethPalette::Material(look.Key, look.Color)).Object();
}
SceneObject& Add(SceneObject& parent, const Part& part)
{
    SceneObject& object = Add(parent, part.Name, part.Shape(), part.Look);
    object.SetLocal(part.Position, FromEuler(0, 0, part.Tilt), part.Scale);
    return object;
}

// Falls from the shoulders to the ground all around, in four rings.
Mesh& RobeMesh()
{
    constexpr int Corners = 16;
    constexpr struct
    {
        float Height, HalfWidth, HalfDepth;
    } Rings[] = {{0.06f, 0.34f, 0.23f}, {0.34f, 0.3f, 0.21f}, {0.68f, 0.21f, 0.15f}, {0.91f, 0.27f, 0.18f}};

    static Mesh mesh("Vantreth Continuous Trader Robe", [&] {
        MeshShape shape;
        for (std::uint32_t ring = 0; ring < std::size(Rings); ++ring)
            for (std::uint32_t j = 0; j < Corners; ++j)
            {
                const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(j) / Corners;
                shape.Positions.emplace_back(std::cos(angle) * Rings[ring].HalfWidth, Rings[ring].Height,
                                             std::sin(angle) * Rings[ring].HalfDepth);
                shape.Uvs.emplace_back(static_cast<float>(j) / Corners, static_cast<float>(ring) / 3);
                if (ring + 1 == std::size(Rings)) continue;
                const std::uint32_t p = Corners * ring + j, q = Corners * ring + (j + 1) % Corners;
                for (const std::uint32_t corner : {p, p + Corners, q, q, p + Corners, q + Corners})
                    shape.Triangles.push_back(corner);
            }
        return shape;
    }());
    return mesh;
}
}

void VisitorAgent::BuildTraderPresentation()
{
    // A trader who waits turns to the viewer, and the robe with it.
    SceneObject& model = *body->ModelRoot();
    SceneObject& clothes = SceneObject::Create("Trader Robe", &model);
    clothes.SetLocalScale(Vector3(body->WorldHeight() * ShouldersInBody / RobeHeight / model.LocalScale().y));
    Add(clothes, "Continuous Draped Trader Robe", RobeMesh(), Robe);
    for (const Part& part : Clothes) Add(clothes, part);

    SceneObject& cart = SceneObject::Create("Pulled Supply Cart", &Object());
    // As large as it is drawn: whoever taps it means its trader.
    cart.Add<BoxCollider>().Set({0, 0.33f, -0.74f}, {0.95f, 0.66f, 0.95f});
    VantrethVisualUtility::CreateSoftShadow(&cart, {0, 0.012f, -0.74f}, {1.25f, 1.15f}, 0.6f);
    for (const Part& part : Cart) Add(cart, part);
    for (const Part& part : Wheels)
    {
        SceneObject& wheel = Add(cart, part);
        wheels.emplace_back(&wheel);
        Add(wheel, "Wheel Board", Mesh::Cylinder(), Wood).SetLocal(Vector3(0), Quaternion(), {0.8f, 1.06f, 0.8f});
        Add(wheel, "Wheel Hub", Mesh::Cylinder(), Iron).SetLocal(Vector3(0), Quaternion(), {0.22f, 1.7f, 0.22f});
        // Spokes on both sides, by which one sees it turn.
        for (const float turn : {0.0f, 90.0f})
            Add(wheel, "Wheel Spoke", Mesh::Cube(), DarkWood)
                .SetLocal(Vector3(0), FromEuler(0, turn, 0), {0.84f, 2.3f, 0.1f});
    }
}

void VisitorAgent::SpinTraderCart(float distance)
{
    if (distance <= 0.0001f) return;
    const float degrees = distance / WheelRadius * 180 / std::numbers::pi_v<float>;
    for (const Handle<SceneObject>& wheel : wheels)
        if (wheel) wheel->TurnAboutOwn({0, 1, 0}, degrees);
}
}
