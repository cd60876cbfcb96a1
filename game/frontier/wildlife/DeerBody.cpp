#include "engine/math/Numbers.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
namespace
{
constexpr Color Coats[] = {Hex("9A6B47"), Hex("81583E"), Hex("A87952")};
constexpr Color Cream = Hex("E5D8C1"), Spots = Hex("EBD3AE"), Antler = Hex("6B543F"), Hoof = Hex("342A24"),
                Rose = Hex("C9A08A");

constexpr Vector3 Hips(0, 0.66f, -0.3f), Neck(0, 0.78f, 0.3f), TailRoot(0, 0.83f, -0.49f);

void DrawTrunk(BodySketch& sketch)
{
    sketch.SetJoint(Hips);
    std::vector<Mass> masses{Mass::Ball({0, 0.71f, 0.22f}, {0.15f, 0.2f, 0.24f}),
                             Mass::Ball({0, 0.7f, -0.05f}, {0.145f, 0.165f, 0.3f}, 0.12f),
                             Mass::Ball({0, 0.735f, -0.33f}, {0.155f, 0.185f, 0.2f}, 0.12f)};
    for (const float side : {-1.0f, 1.0f})
    {
        masses.push_back(Mass::Limb({0.09f * side, 0.7f, 0.24f}, 0.1f, {0.095f * side, 0.6f, 0.25f}, 0.06f, 0.06f));
        masses.push_back(Mass::Limb({0.09f * side, 0.72f, -0.33f}, 0.12f, {0.1f * side, 0.6f, -0.33f}, 0.08f, 0.06f));
    }
    const Color dark = Blend(Coat, VantrethPalette::Ink, 0.35f);
    sketch.Skin(masses, 0.027f, [&](const Vector3& place, const Vector3& normal) {
        const float belly = Clamp01((0.6f - place.y) * 12) * Clamp01((0.09f - std::abs(place.x)) * 25);
        const float mirror = Patch(place, {0, 0.7f, -0.56f}, {0.13f, 0.17f, 0.13f}, 0.2f);
        const Color back =
            Blend(Coat, dark, Clamp01((normal.y - 0.75f) * 5) * Clamp01((0.05f - std::abs(place.x)) * 30));
        return Blend(back, Cream, std::max(belly, mirror));
    });
    // Two rows on each side, which can be seen from above.
    for (const float side : {-1.0f, 1.0f})
        for (int spot = 0; spot < 9; ++spot)
        {
            const auto i = static_cast<float>(spot);
            const bool isLower = spot % 2 == 1;
            const Vector3 inside(0, 0.71f, 0.3f - 0.083f * i);
            const Vector3 way = Normalized(Vector3((isLower ? 0.93f : 0.55f) * side, isLower ? 0.42f : 0.84f, 0));
            // From the middle out to the skin.
            Vector3 place = inside;
            for (int step = 0; step < 24; ++step)
            {
                float distance = 1;
                for (const Mass& mass : masses) distance = std::min(distance, mass.DistanceTo(place));
                place -= way * distance;
            }
            sketch.Ball(place, {0.013f, 0.03f, 0.035f}, Spots, {0, 0, (isLower ? 24.0f : 57.0f) * side});
        }
}

void DrawHead(BodySketch& sketch, bool hasAntlers)
{
    sketch.SetJoint(Neck);
    const Mass masses[] = {Mass::Limb({0, 0.75f, 0.28f}, 0.135f, {0, 1.02f, 0.45f}, 0.078f, 0.06f, 0.85f),
                           Mass::Ball({0, 1.09f, 0.5f}, {0.1f, 0.1f, 0.12f}, 0.06f),
                           Mass::Limb({0, 1.075f, 0.58f}, 0.07f, {0, 1.025f, 0.72f}, 0.046f, 0.07f)};
    sketch.Skin(masses, 0.022f, [&](const Vector3& place, const Vector3&) {
        const float muzzle = Patch(place, {0, 0.995f, 0.73f}, {0.08f, 0.05f, 0.09f}, 0.4f);
        const float throat = Patch(place, {0, 0.96f, 0.56f}, {0.07f, 0.09f, 0.1f}, 0.5f);
        return Blend(Coat, Cream, std::max(muzzle, throat));
    });
    // From afar thin things must still be seen.
    const float thick = 1 + 0.3f * static_cast<float>(sketch.Level());
    sketch.Ball({0, 1.038f, 0.762f}, {0.031f, 0.023f, 0.018f}, Hoof);
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Eye({0.085f * side, 1.108f, 0.575f}, 0.029f, {side, 0.1f, 0.5f}, nullptr);
        sketch.Leaf({.Base = {0.065f * side, 1.15f, 0.45f},
                     .Tip = {0.25f * side, 1.25f, 0.41f},
                     .Facing = {0.25f * side, -0.2f, 1},
                     .Width = 0.1f,
                     .Thickness = 0.035f},
                    Coat, Blend(Cream, Rose, 0.6f));
        if (!hasAntlers) continue;
        const Vector3 root(0.045f * side, 1.165f, 0.47f), bow(0.13f * side, 1.31f, 0.4f),
            bend(0.185f * side, 1.43f, 0.41f), tip(0.175f * side, 1.55f, 0.48f);
        sketch.Tube({{root, 0.023f * thick}, {bow, 0.019f * thick}, {bend, 0.016f * thick}, {tip, 0.008f * thick}},
                    Antler);
        sketch.Tube({{Blend(root, bow, 0.45f), 0.015f * thick}, {{0.1f * side, 1.3f, 0.55f}, 0.008f * thick}}, Antler);
        sketch.Tube({{bend, 0.014f * thick}, {{0.25f * side, 1.53f, 0.37f}, 0.008f * thick}}, Antler);
    }
}
}

WildlifeBody BuildDeer(SceneObject& model, int coatNumber, bool hasAntlers)
{
    Material& material = CoatMaterial(WildlifeKind::Deer);
    WildlifeBody body;

    SceneObject& trunk =
        HangPart("Continuous Deer Torso", model, Hips, Vector3(0), BodyPart("Deer", DrawTrunk), material);
    body.Trunk = {&trunk};
    body.TrunkPlace = Hips;
    body.Head = {&HangPart("Head Rig", trunk, Neck, Hips,
                           BodyPart(hasAntlers ? "Antlered Deer Head" : "Deer Head",
                                    [&](BodySketch& sketch) { DrawHead(sketch, hasAntlers); }),
                           material)};
    body.Tail.Add(HangPart("Tail", trunk, TailRoot, Hips,
                           BodyPart("Deer Tail",
                                    [](BodySketch& sketch) {
                                        sketch.SetJoint(TailRoot);
                                        sketch.Leaf({.Base = TailRoot,
                                                     .Tip = {0, 0.65f, -0.6f},
                                                     .Facing = {0, -0.5f, 1},
                                                     .Width = 0.11f,
                                                     .Thickness = 0.06f},
                                                    Blend(Coat, Cream, 0.25f), Cream);
                                    }),
                           material));

    const Paint hide = [](const Vector3& place, const Vector3&) {
        return Blend(Coat, Cream, 0.35f * Clamp01((0.4f - place.y) * 6));
    };
    const LegShape back{.Hip = {-0.1f, 0.56f, -0.32f},
                        .Knee = {-0.1f, 0.31f, -0.4f},
                        .Ankle = {-0.1f, 0.06f, -0.36f},
                        .HipRadius = 0.072f,
                        .ThighRadius = 0.056f,
                        .KneeRadius = 0.036f,
                        .AnkleRadius = 0.026f,
                        .Foot = {-0.1f, 0.03f, -0.345f},
                        .FootRadii = {0.034f, 0.032f, 0.05f},
                        .Depth = 1.35f};
    const LegShape front{.Hip = {-0.095f, 0.56f, 0.25f},
                         .Knee = {-0.095f, 0.31f, 0.26f},
                         .Ankle = {-0.095f, 0.06f, 0.245f},
                         .HipRadius = 0.06f,
                         .ThighRadius = 0.046f,
                         .KneeRadius = 0.034f,
                         .AnkleRadius = 0.026f,
                         .Foot = {-0.095f, 0.03f, 0.26f},
                         .FootRadii = {0.034f, 0.032f, 0.05f}};
    for (const float side : {-1.0f, 1.0f})
    {
        AddLeg(body, model, side < 0 ? "Back Left Leg" : "Back Right Leg", "Deer", back, side, hide, Hoof, material);
        AddLeg(body, model, side < 0 ? "Front Left Leg" : "Front Right Leg", "Deer", front, side, hide, Hoof, material);
    }
    Dye(model, Coats[coatNumber]);
    return body;
}
}
