/*
 * Builds the body of a boar from meshes that hang on each other at joints. DrawTrunk and DrawHead
 * sketch in the coordinates of the whole animal, with y up and z towards the snout, and name the
 * joint about which their part turns. BuildBoar hangs head and tail on the trunk, so that they
 * follow it, and the legs on the model itself. BodyPart keeps the meshes by name for all boars;
 * what differs between two of them is the colour that Dye puts on at the end.
 */
#include "engine/math/Numbers.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
namespace
{
// Picked by coatNumber without a check, so the count has to agree with BoarCoats, by which
// BuildWildlifeBody draws the number.
constexpr Color Coats[] = {Hex("604A3A"), Hex("4B4036")};
constexpr Color Muzzle = Hex("9A7562"), Ivory = Hex("F6EFDA"), Hoof = Hex("211C19"), Ember = Hex("B5622E");
const Color Bristle = Blend(Coat, Hex("171513"), 0.58f);

// In coordinates of the whole animal, like all masses below. Moving a joint changes where a part
// turns and hangs, while its drawn shape has to be moved by hand.
constexpr Vector3 Hips(0, 0.46f, -0.3f), Neck(0, 0.53f, 0.3f), TailRoot(0, 0.56f, -0.5f);

void DrawTrunk(BodySketch& sketch)
{
    sketch.SetJoint(Hips);
    // A wedge: high shoulders, narrow behind.
    std::vector<Mass> masses{Mass::Ball({0, 0.53f, 0.17f}, {0.215f, 0.26f, 0.27f}),
                             Mass::Ball({0, 0.475f, -0.08f}, {0.205f, 0.205f, 0.3f}, 0.12f),
                             Mass::Ball({0, 0.47f, -0.32f}, {0.17f, 0.175f, 0.19f}, 0.12f)};
    // Stumps for the legs, front and back. They end at heights 0.41 and 0.4 with radii of about
    // 0.07, and the hips of the legs are at 0.36 and 0.35. So the legs begin inside the trunk and
    // show no gap when they swing.
    for (const float side : {-1.0f, 1.0f})
    {
        masses.push_back(Mass::Limb({0.12f * side, 0.5f, 0.2f}, 0.12f, {0.125f * side, 0.41f, 0.22f}, 0.07f, 0.05f));
        masses.push_back(
            Mass::Limb({0.1f * side, 0.47f, -0.31f}, 0.125f, {0.11f * side, 0.4f, -0.305f}, 0.072f, 0.05f));
    }
    sketch.Skin(masses, 0.026f, [&](const Vector3& place, const Vector3& normal) {
        // Dark only where the skin faces up and is near the middle. It starts at a normal of 0.62
        // and is full at 0.87; sideways it is full within about 0.05 and gone at 0.12. A normal of
        // 0.82 at 0.05 aside gives 0.8 * 0.98, about 0.78.
        const float ridge = Clamp01((normal.y - 0.62f) * 4) * Clamp01((0.12f - std::abs(place.x)) * 14);
        // The underside takes on a little of the muzzle's colour: nothing from a normal of 0.35
        // upwards, at most 0.22 where the skin faces down.
        const float flank = Clamp01(0.35f - normal.y) * 0.22f;
        return Blend(Blend(Coat, Muzzle, flank), Bristle, ridge);
    });
    // The mane stands up from the neck to the middle of the back.
    const int step = sketch.Level() < 2 ? 1 : 3;
    // In steps of one there are 15 tufts, in steps of three only 1, 4, 7, 10 and 13. Those five
    // are three times as wide and close the same line, and they are just the ones that get the
    // extra height and stand in the middle.
    for (int tuft = 1; tuft < 16; tuft += step)
    {
        const auto i = static_cast<float>(tuft);
        // From the neck at z 0.334 to -0.31 behind, getting shorter on the way: 0.1285 for the
        // first tuft, 0.0475 for the fifteenth.
        const float z = 0.38f - 0.046f * i, height = 0.115f - 0.0045f * i + (tuft % 3 == 1 ? 0.018f : 0);
        // Follows the top of the shoulder mass as an ellipse around z 0.17, 0.4 long to each side,
        // and goes 0.035 below it so that the tufts are rooted in the skin. Tufts 14 and 15 lie
        // beyond its end; without the maximum the root of a negative number would give them no
        // valid place.
        const float back = 0.53f + 0.26f * std::sqrt(std::max(0.0f, 1 - (z - 0.17f) * (z - 0.17f) / 0.16f)) - 0.035f;
        const float aside = 0.02f * static_cast<float>(tuft % 3 - 1);
        sketch.Leaf({.Base = {aside * 0.5f, back, z},
                     .Tip = {aside, back + height, z - 0.085f},
                     .Facing = {1, 0, 0},
                     .Width = 0.075f * static_cast<float>(step),
                     .Thickness = 0.04f,
                     .Bluntness = 0},
                    Bristle, Bristle);
    }
}

void DrawHead(BodySketch& sketch)
{
    sketch.SetJoint(Neck);
    std::vector<Mass> masses{Mass::Limb({0, 0.53f, 0.3f}, 0.19f, {0, 0.51f, 0.46f}, 0.175f, 0.06f, 0.95f),
                             Mass::Limb({0, 0.51f, 0.5f}, 0.162f, {0, 0.4f, 0.79f}, 0.084f, 0.08f)};
    for (const float side : {-1.0f, 1.0f})
        masses.push_back(Mass::Ball({0.115f * side, 0.43f, 0.53f}, {0.08f, 0.09f, 0.1f}, 0.06f));
    sketch.Skin(masses, 0.022f, [&](const Vector3& place, const Vector3& normal) {
        // The snout begins to pale at z 0.68 and is full at about 0.79. The dark ridge comes from
        // the neck and has faded out at z 0.6, just before the eyes.
        const float snout = Clamp01((place.z - 0.68f) * 9);
        const float ridge =
            Clamp01((normal.y - 0.5f) * 3) * Clamp01((0.6f - place.z) * 8) * Clamp01((0.1f - std::abs(place.x)) * 14);
        const float cheek = Patch(place, {0, 0.4f, 0.58f}, {0.22f, 0.06f, 0.14f}, 0.5f) * 0.35f;
        // The stronger of snout and cheek counts, not their sum, so there is no bright seam where
        // they meet. The ridge goes on last and covers both.
        return Blend(Blend(Coat, Muzzle, std::max(snout * 0.75f, cheek)), Bristle, ridge);
    });
    // White against the dark, also from afar.
    const float tusk = 1.25f + 0.3f * static_cast<float>(sketch.Level());
    sketch.Ball({0, 0.392f, 0.862f}, {0.083f, 0.068f, 0.024f}, Muzzle, {12, 0, 0});
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Ball({0.029f * side, 0.395f, 0.885f}, {0.014f, 0.02f, 0.006f}, Hoof);
        // Only the radii grow with the level, not the curve. The root of 0.022 becomes 0.0275 at
        // level 0 and 0.0407 at level 2, where the mane is coarser too.
        sketch.Tube({{{0.068f * side, 0.365f, 0.74f}, 0.022f * tusk},
                     {{0.13f * side, 0.385f, 0.79f}, 0.02f * tusk},
                     {{0.16f * side, 0.45f, 0.805f}, 0.015f * tusk},
                     {{0.15f * side, 0.53f, 0.785f}, 0.004f * tusk}},
                    Ivory);
        // A dark socket. The eye lies slightly further out and ahead, so that a rim of it remains
        // visible.
        sketch.Ball({0.12f * side, 0.568f, 0.61f}, {0.03f, 0.022f, 0.026f}, Bristle);
        sketch.Eye({0.124f * side, 0.565f, 0.622f}, 0.025f, {0.8f * side, 0.1f, 0.7f}, &Ember);
        sketch.Leaf({.Base = {0.1f * side, 0.63f, 0.45f},
                     .Tip = {0.21f * side, 0.79f, 0.44f},
                     .Facing = {0.5f * side, -0.1f, 1},
                     .Width = 0.145f,
                     .Thickness = 0.045f},
                    Blend(Coat, Bristle, 0.5f), Blend(Muzzle, Coat, 0.4f));
    }
}
}

WildlifeBody BuildBoar(SceneObject& model, int coatNumber)
{
    Material& material = CoatMaterial(WildlifeKind::Boar);
    WildlifeBody body;

    SceneObject& trunk =
        HangPart("Continuous Boar Torso", model, Hips, Vector3(0), BodyPart("Boar", DrawTrunk), material);
    body.Trunk = {&trunk};
    body.TrunkPlace = Hips;
    // Placed relative to the trunk's joint: Neck minus Hips is (0, 0.07, 0.6).
    body.Head = {&HangPart("Head Rig", trunk, Neck, Hips, BodyPart("Boar Head", DrawHead), material)};

    // Each bend counts from the segment before, as each hangs on the last one. Together they come
    // to -62, -50 and -34.
    constexpr float Bends[] = {-62, 12, 16};
    SceneObject* hangsOn = &trunk;
    // Already relative to the trunk, hence no parent joint in the call below. The segments are
    // drawn around their own beginning and need no SetJoint.
    Vector3 joint = TailRoot - Hips;
    for (int i = 0; i < 3; ++i)
    {
        SceneObject& segment =
            HangPart("Tail Segment", *hangsOn, joint, Vector3(0),
                     BodyPart(i < 2 ? "Boar Tail" : "Boar Tail Tuft",
                              [&](BodySketch& sketch) {
                                  sketch.Tube({{{0, 0, 0}, 0.017f}, {{0, 0, -0.085f}, 0.015f}}, Coat);
                                  // BodyPart draws once for each name. The last segment has a tuft
                                  // and so needs a name of its own, while the first two share a
                                  // mesh.
                                  if (i == 2)
                                      sketch.Tube({{{0, 0, -0.08f}, 0.022f}, {{0, 0, -0.15f}, 0.006f}}, Bristle);
                              }),
                     material);
        segment.SetLocalRotation(FromEuler(Bends[i], 0, 0));
        body.Tail.Add(segment);
        hangsOn = &segment;
        // A little less than the 0.085 of the tube, so that the segments overlap and no gap opens
        // at the bend.
        joint = {0, 0, -0.083f};
    }

    // Legs darken downwards: plain coat above 0.28, half way at about 0.2, all bristle below about
    // 0.11.
    const Paint hide = [](const Vector3& place, const Vector3&) {
        return Blend(Coat, Bristle, Clamp01((0.28f - place.y) * 6));
    };
    // Both shapes describe the left side; AddLeg mirrors the joints for the right. The hoof
    // reaches from its middle at 0.03 down by 0.032, and so just touches the ground.
    const LegShape back{.Hip = {-0.115f, 0.35f, -0.3f},
                        .Knee = {-0.115f, 0.19f, -0.35f},
                        .Ankle = {-0.115f, 0.055f, -0.32f},
                        .HipRadius = 0.078f,
                        .ThighRadius = 0.064f,
                        .KneeRadius = 0.046f,
                        .AnkleRadius = 0.036f,
                        .Foot = {-0.115f, 0.03f, -0.305f},
                        .FootRadii = {0.045f, 0.032f, 0.058f},
                        .Depth = 1.3f};
    const LegShape front{.Hip = {-0.13f, 0.36f, 0.22f},
                         .Knee = {-0.13f, 0.19f, 0.225f},
                         .Ankle = {-0.13f, 0.055f, 0.215f},
                         .HipRadius = 0.078f,
                         .ThighRadius = 0.062f,
                         .KneeRadius = 0.046f,
                         .AnkleRadius = 0.038f,
                         .Foot = {-0.13f, 0.03f, 0.23f},
                         .FootRadii = {0.046f, 0.032f, 0.058f}};
    // Legs are added back left, front left, back right, front right, and whoever goes by their
    // numbers relies on that. As the front leg comes second, LegLength ends up as its 0.36.
    for (const float side : {-1.0f, 1.0f})
    {
        AddLeg(body, model, side < 0 ? "Back Left Leg" : "Back Right Leg", "Boar", back, side, hide, Hoof, material);
        AddLeg(body, model, side < 0 ? "Front Left Leg" : "Front Right Leg", "Boar", front, side, hide, Hoof, material);
    }
    // Has to be last, since it colours only the parts that already hang on the model.
    Dye(model, Coats[coatNumber]);
    return body;
}
}
