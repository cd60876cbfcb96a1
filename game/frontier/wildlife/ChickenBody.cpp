#include "engine/math/Numbers.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
namespace
{
constexpr Color Coats[] = {Hex("E4D7B8"), Hex("9C6245"), Hex("C7A169"), Hex("5F5550")};
constexpr Color Red = Hex("C6403C"), Horn = VantrethPalette::Gold;
const Color Wing = Blend(Coat, VantrethPalette::Soil, 0.22f);

constexpr Vector3 Hips(0, 0.25f, -0.02f), Neck(0, 0.4f, 0.1f), WingRoot(-0.12f, 0.41f, 0.07f);

void DrawTrunk(BodySketch& sketch)
{
    sketch.SetJoint(Hips);
    const Mass masses[] = {Mass::Ball({0, 0.325f, -0.02f}, {0.145f, 0.145f, 0.19f}),
                           Mass::Ball({0, 0.345f, 0.1f}, {0.115f, 0.13f, 0.12f}, 0.08f),
                           Mass::Limb({0, 0.37f, -0.15f}, 0.09f, {0, 0.47f, -0.25f}, 0.035f, 0.09f, 0.8f),
                           Mass::Ball({-0.07f, 0.22f, 0}, {0.05f, 0.07f, 0.06f}, 0.05f),
                           Mass::Ball({0.07f, 0.22f, 0}, {0.05f, 0.07f, 0.06f}, 0.05f)};
    const Color down = Blend(Coat, Color::White(), 0.28f);
    sketch.Skin(masses, 0.019f, [&](const Vector3& place, const Vector3&) {
        const Color body = Blend(Coat, Wing, Patch(place, {0, 0.5f, -0.16f}, {0.2f, 0.12f, 0.2f}, 0.5f) * 0.6f);
        return Blend(body, down, Patch(place, {0, 0.2f, -0.02f}, {0.2f, 0.1f, 0.24f}, 0.5f));
    });
    // A fan, highest in its middle.
    for (const float side : {-2.0f, -1.0f, 0.0f, 1.0f, 2.0f})
    {
        const float outward = std::abs(side);
        const Vector3 base(0.022f * side, 0.43f, -0.2f);
        sketch.Leaf({.Base = base,
                     .Tip = base + Vector3(0.03f * side, 0.21f - 0.03f * outward, -0.13f + 0.005f * outward),
                     .Facing = {side * 0.6f, -0.3f, -1},
                     .Width = 0.085f,
                     .Thickness = 0.02f,
                     .Bluntness = 0.8f},
                    Blend(Wing, VantrethPalette::Ink, 0.25f + 0.1f * outward),
                    Blend(Wing, VantrethPalette::Ink, 0.15f));
    }
}

void DrawHead(BodySketch& sketch)
{
    sketch.SetJoint(Neck);
    const Mass masses[] = {Mass::Limb({0, 0.4f, 0.09f}, 0.1f, {0, 0.54f, 0.18f}, 0.062f),
                           Mass::Ball({0, 0.575f, 0.205f}, {0.075f, 0.075f, 0.082f}, 0.05f)};
    sketch.Skin(masses, 0.016f, [&](const Vector3& place, const Vector3&) {
        return Blend(Coat, Wing, Patch(place, {0, 0.43f, 0.12f}, {0.2f, 0.06f, 0.2f}, 0.5f) * 0.7f);
    });
    sketch.Tube({{{0, 0.567f, 0.265f}, 0.03f}, {{0, 0.563f, 0.3f}, 0.021f}, {{0, 0.552f, 0.335f}, 0.006f}}, Horn);
    // The comb tells the hen, also from afar.
    const float size = 1 + 0.32f * static_cast<float>(sketch.Level());
    for (int lobe = 0; lobe < 4; ++lobe)
    {
        constexpr float Heights[] = {0.03f, 0.044f, 0.046f, 0.034f};
        const auto i = static_cast<float>(lobe);
        sketch.Ball({0, 0.642f + 0.006f * (i < 2 ? i : 3 - i), 0.262f - 0.034f * i},
                    Vector3(0.017f * size, Heights[lobe], 0.023f) * size, Red, {-14 + 10 * (1 - i), 0, 0});
    }
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Ball({0.018f * side, 0.515f, 0.272f}, {0.015f, 0.034f, 0.018f}, Red);
        sketch.Ball({0.06f * side, 0.572f, 0.235f}, {0.02f, 0.026f, 0.026f}, Red);
        sketch.Eye({0.061f * side, 0.595f, 0.238f}, 0.0175f, {side, 0.1f, 0.35f}, nullptr);
    }
}

void DrawWing(BodySketch& sketch, float side)
{
    const auto placed = [&](float x, float y, float z) { return Vector3(x * side, y, z); };
    sketch.SetJoint(placed(-WingRoot.x, WingRoot.y, WingRoot.z));
    // Flat, and broad where it begins.
    const Mass masses[] = {
        Mass::Limb(placed(0.118f, 0.365f, 0.045f), 0.085f, placed(0.135f, 0.335f, -0.09f), 0.062f, 0.03f, 0.42f)};
    sketch.Skin(masses, 0.018f, [&](const Vector3&, const Vector3&) { return Wing; });
    for (int feather = 0; feather < 3; ++feather)
    {
        const auto i = static_cast<float>(feather);
        sketch.Leaf({.Base = placed(0.155f, 0.375f - 0.035f * i, -0.03f + 0.01f * i),
                     .Tip = placed(0.135f + 0.006f * i, 0.37f - 0.045f * i, -0.225f + 0.025f * i),
                     .Facing = placed(-1, 0.2f, 0),
                     .Width = 0.07f,
                     .Thickness = 0.022f,
                     .Bluntness = 0.6f},
                    Blend(Wing, VantrethPalette::Ink, 0.12f + 0.09f * i), Wing);
    }
}
}

WildlifeBody BuildChicken(SceneObject& model, int coatNumber)
{
    Material& material = CoatMaterial(WildlifeKind::Chicken);
    WildlifeBody body;

    SceneObject& trunk = HangPart("Body", model, Hips, Vector3(0), BodyPart("Chicken", DrawTrunk), material);
    body.Trunk = {&trunk};
    body.TrunkPlace = Hips;
    body.Head = {&HangPart("Chicken Head Rig", trunk, Neck, Hips, BodyPart("Chicken Head", DrawHead), material)};
    for (const float side : {-1.0f, 1.0f})
    {
        const std::string which = side < 0 ? "Left" : "Right";
        body.Wings.Add(HangPart(
            which + " Wing", trunk, {-WingRoot.x * side, WingRoot.y, WingRoot.z}, Hips,
            BodyPart("Chicken " + which + " Wing", [&](BodySketch& sketch) { DrawWing(sketch, side); }), material));
        const LegShape leg{.Hip = {-0.072f, 0.2f, 0},
                           .Knee = {-0.076f, 0.11f, -0.018f},
                           .Ankle = {-0.078f, 0.028f, 0.006f},
                           .HipRadius = 0.036f,
                           .ThighRadius = 0.024f,
                           .KneeRadius = 0.0165f,
                           .AnkleRadius = 0.0135f,
                           .Foot = {-0.078f, 0.012f, 0.03f},
                           .FootRadii = {0.034f, 0.013f, 0.052f}};
        AddLeg(
            body, model, which + " Leg", "Chicken", leg, side, [](const Vector3&, const Vector3&) { return Horn; },
            Horn, material);
    }
    Dye(model, Coats[coatNumber]);
    return body;
}
}
