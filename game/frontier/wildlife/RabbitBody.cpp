#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
namespace
{
constexpr Color Coats[] = {Hex("B6A58F"), Hex("73685C"), Hex("D3C8B5"), Hex("8A654F")};
constexpr Color Pale = Hex("EFE8DA"), Rose = Hex("C77D79"), Nose = Hex("6B413C");

constexpr Vector3 Hips(0, 0.2f, -0.14f), Neck(0, 0.33f, 0.2f), EarRoot(-0.062f, 0.565f, 0.27f);

void DrawTrunk(BodySketch& sketch)
{
    sketch.SetJoint(Hips);
    std::vector<Mass> masses{Mass::Ball({0, 0.265f, -0.17f}, {0.2f, 0.225f, 0.24f}),
                             Mass::Ball({0, 0.25f, 0.1f}, {0.155f, 0.175f, 0.18f}, 0.14f)};
    for (const float side : {-1.0f, 1.0f})
    {
        masses.push_back(Mass::Ball({0.15f * side, 0.2f, -0.15f}, {0.09f, 0.155f, 0.17f}, 0.05f));
        masses.push_back(
            Mass::Limb({0.085f * side, 0.18f, 0.19f}, 0.055f, {0.085f * side, 0.04f, 0.235f}, 0.042f, 0.05f));
        masses.push_back(
            Mass::Limb({0.085f * side, 0.038f, 0.235f}, 0.04f, {0.085f * side, 0.035f, 0.27f}, 0.034f, 0.02f));
    }
    sketch.Skin(masses, 0.026f, [&](const Vector3& place, const Vector3& normal) {
        const float belly = Clamp01(-normal.y * 1.5f + 0.1f) * Clamp01((0.2f - place.y) * 8 + 0.5f);
        const float paws = Patch(place, {0, 0.02f, 0.27f}, {0.3f, 0.05f, 0.1f}, 0.4f);
        return Blend(Coat, Pale, std::max(belly * 0.8f, paws * 0.6f));
    });
    sketch.Ball({0, 0.315f, -0.415f}, {0.095f, 0.11f, 0.085f}, Pale, {25, 0, 0});
}

void DrawHead(BodySketch& sketch)
{
    sketch.SetJoint(Neck);
    std::vector<Mass> masses{Mass::Limb({0, 0.31f, 0.16f}, 0.118f, {0, 0.42f, 0.3f}, 0.12f),
                             Mass::Ball({0, 0.455f, 0.335f}, {0.138f, 0.138f, 0.155f}, 0.06f),
                             Mass::Ball({0, 0.41f, 0.455f}, {0.075f, 0.07f, 0.075f}, 0.08f)};
    for (const float side : {-1.0f, 1.0f})
    {
        masses.push_back(Mass::Ball({0.075f * side, 0.405f, 0.4f}, {0.062f, 0.06f, 0.065f}, 0.05f));
        masses.push_back(Mass::Ball({0.028f * side, 0.4f, 0.505f}, {0.038f, 0.034f, 0.034f}, 0.02f));
    }
    sketch.Skin(masses, 0.02f, [&](const Vector3& place, const Vector3&) {
        const float muzzle = Patch(place, {0, 0.385f, 0.52f}, {0.1f, 0.06f, 0.1f}, 0.4f);
        const float throat = Patch(place, {0, 0.3f, 0.4f}, {0.14f, 0.08f, 0.16f}, 0.4f);
        float rings = 0;
        for (const float side : {-1.0f, 1.0f})
            rings = std::max(rings, Patch(place, {0.125f * side, 0.475f, 0.395f}, {0.05f, 0.055f, 0.06f}, 0.3f));
        return Blend(Coat, Pale, std::max({muzzle, throat, rings * 0.7f}));
    });
    sketch.Ball({0, 0.427f, 0.532f}, {0.022f, 0.015f, 0.014f}, Nose);
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Eye({0.112f * side, 0.475f, 0.405f}, 0.031f, {side, 0.15f, 0.5f}, nullptr);
        if (sketch.Level() > 1) continue;
        for (const float row : {-1.0f, 0.0f, 1.0f})
            sketch.Tube({{{0.05f * side, 0.4f + 0.008f * row, 0.515f}, 0.0022f},
                         {{0.17f * side, 0.4f + 0.03f * row, 0.5f}, 0.0012f}},
                        Blend(Pale, Nose, 0.3f));
    }
}
}

WildlifeBody BuildRabbit(SceneObject& model, int coatNumber, SeededRandom& random)
{
    Material& material = CoatMaterial(WildlifeKind::Rabbit);
    WildlifeBody body;

    SceneObject& trunk = HangPart("Body", model, Hips, Vector3(0), BodyPart("Rabbit", DrawTrunk), material);
    body.Trunk = {&trunk};
    body.TrunkPlace = Hips;
    SceneObject& head = HangPart("Head Rig", trunk, Neck, Hips, BodyPart("Rabbit Head", DrawHead), material);
    body.Head = {&head};

    Mesh& ear = BodyPart("Rabbit Ear", [](BodySketch& sketch) {
        sketch.Leaf(
            {.Base = {0, -0.03f, 0}, .Tip = {0, 0.4f, 0}, .Facing = {0, 0, 1}, .Width = 0.125f, .Thickness = 0.05f},
            Coat, Blend(Coat, Rose, 0.55f));
    });
    for (const float side : {-1.0f, 1.0f})
    {
        const float tilt = random.Range(-6, 1.5f);
        const float splay = random.Range(6, 11);
        SceneObject& pivot = HangPart(side < 0 ? "Left Ear Rig" : "Right Ear Rig", head,
                                      {-EarRoot.x * side, EarRoot.y, EarRoot.z}, Neck, ear, material);
        // Open to the front and a little outwards.
        pivot.SetLocalRotation(FromEuler(tilt - 14, 0, -splay * side) * FromEuler(0, 18 * side, 0));
        body.Ears.Add(pivot);
    }
    for (const float side : {-1.0f, 1.0f})
    {
        const LegShape leg{.Hip = {-0.165f, 0.17f, -0.14f},
                           .Knee = {-0.17f, 0.06f, -0.2f},
                           .Ankle = {-0.17f, 0.04f, 0.03f},
                           .HipRadius = 0.075f,
                           .ThighRadius = 0.062f,
                           .KneeRadius = 0.05f,
                           .AnkleRadius = 0.043f,
                           .Foot = {-0.17f, 0.032f, 0.05f},
                           .FootRadii = {0.047f, 0.036f, 0.065f}};
        AddLeg(
            body, trunk, side < 0 ? "Left Hind Leg" : "Right Hind Leg", "Rabbit", leg, side,
            [](const Vector3& place, const Vector3&) { return Blend(Coat, Pale, Clamp01((0.07f - place.y) * 9)); },
            Blend(Coat, Pale, 0.6f), material);
    }
    // These hang from the trunk, which leaves the ground in every leap.
    for (const BodyJoint& leg : body.Legs) leg.Object->SetLocalPosition(leg.Object->LocalPosition() - Hips);
    Dye(model, Coats[coatNumber]);
    return body;
}
}
