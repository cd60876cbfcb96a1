#include "engine/math/Numbers.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
namespace
{
constexpr Color Orange = Hex("E07E2C"), Stripe = Hex("27231F"), White = Hex("F3E6D2"), Nose = Hex("B8685C"),
                Amber = Hex("D9A436"), Tooth = Hex("F7F0DF");

constexpr Vector3 Hips(0, 0.52f, -0.34f), Neck(0, 0.58f, 0.38f), TailRoot(0, 0.62f, -0.52f);

// Dark bands around the body, broad on the back and pointed on the flanks; no two alike.
float Stripes(float along, float across, float bands, float width)
{
    const float phase = along * bands + 0.35f * std::sin(along * 13 + 1) + across * across * 0.55f;
    const float wave = std::abs(phase - std::floor(phase) - 0.5f) * 2;
    const float thin = width * (1 - 0.6f * across);
    return 1 - SmoothStep(ShareBetween(thin - 0.09f, thin + 0.09f, wave));
}

void DrawTrunk(BodySketch& sketch)
{
    sketch.SetJoint(Hips);
    std::vector<Mass> masses{Mass::Ball({0, 0.56f, 0.26f}, {0.195f, 0.215f, 0.26f}),
                             Mass::Ball({0, 0.54f, -0.04f}, {0.175f, 0.185f, 0.32f}, 0.14f),
                             Mass::Ball({0, 0.555f, -0.36f}, {0.175f, 0.195f, 0.2f}, 0.14f)};
    for (const float side : {-1.0f, 1.0f})
    {
        masses.push_back(Mass::Limb({0.12f * side, 0.58f, 0.27f}, 0.13f, {0.13f * side, 0.47f, 0.29f}, 0.08f, 0.05f));
        masses.push_back(
            Mass::Limb({0.11f * side, 0.56f, -0.35f}, 0.14f, {0.125f * side, 0.46f, -0.335f}, 0.088f, 0.05f));
    }
    sketch.Skin(masses, 0.021f, [&](const Vector3& place, const Vector3& normal) {
        const float belly = Clamp01((0.42f - place.y) * 9) * Clamp01(0.35f - normal.y * 1.2f);
        const float across = Clamp01((0.74f - place.y) / 0.36f);
        const float dark = Stripes(place.z + 0.35f * (place.y - 0.6f), across, 7.2f, 0.46f);
        return Blend(Blend(Orange, White, belly), Stripe, dark * Clamp01((place.y - 0.36f) * 9));
    });
}

void DrawHead(BodySketch& sketch)
{
    sketch.SetJoint(Neck);
    std::vector<Mass> masses{Mass::Limb({0, 0.57f, 0.36f}, 0.175f, {0, 0.65f, 0.52f}, 0.15f),
                             Mass::Ball({0, 0.7f, 0.62f}, {0.168f, 0.155f, 0.165f}, 0.06f),
                             Mass::Limb({0, 0.71f, 0.7f}, 0.068f, {0, 0.675f, 0.795f}, 0.05f, 0.05f),
                             Mass::Ball({0, 0.58f, 0.745f}, {0.058f, 0.04f, 0.06f}, 0.04f)};
    for (const float side : {-1.0f, 1.0f})
    {
        masses.push_back(Mass::Ball({0.115f * side, 0.635f, 0.63f}, {0.085f, 0.085f, 0.08f}, 0.05f));
        masses.push_back(Mass::Ball({0.045f * side, 0.627f, 0.785f}, {0.058f, 0.046f, 0.055f}, 0.025f));
    }
    sketch.Skin(masses, 0.0165f, [&](const Vector3& place, const Vector3& normal) {
        float white = std::max(Patch(place, {0, 0.57f, 0.76f}, {0.2f, 0.09f, 0.16f}, 0.2f),
                               Patch(place, {0, 0.625f, 0.83f}, {0.125f, 0.058f, 0.075f}, 0.25f));
        for (const float side : {-1.0f, 1.0f})
        {
            white = std::max(white, Patch(place, {0.075f * side, 0.795f, 0.735f}, {0.042f, 0.03f, 0.06f}, 0.3f));
            white = std::max(white, Patch(place, {0.19f * side, 0.6f, 0.66f}, {0.06f, 0.06f, 0.08f}, 0.3f));
        }
        float dark = 0;
        // Three short bands over the forehead, and some on the cheeks and the neck.
        if (place.z > 0.52f && place.y > 0.79f)
            dark = Stripes(place.z, 0.25f, 17, 0.42f) * Clamp01((0.1f - std::abs(place.x)) * 30);
        if (std::abs(place.x) > 0.11f && place.z < 0.7f)
            dark = std::max(dark, Stripes(place.y * 0.8f + place.z * 0.5f, 0.4f, 13, 0.42f));
        if (place.z < 0.5f)
            dark = Stripes(place.z, Clamp01((0.8f - place.y) / 0.36f), 8.5f, 0.42f) * Clamp01(normal.y + 0.7f);
        return Blend(Blend(Orange, White, white), Stripe, dark);
    });
    sketch.Ball({0, 0.678f, 0.838f}, {0.034f, 0.022f, 0.018f}, Nose, {-20, 0, 0});
    sketch.Tube({{{-0.05f, 0.598f, 0.822f}, 0.006f}, {{0, 0.606f, 0.832f}, 0.006f}, {{0.05f, 0.598f, 0.822f}, 0.006f}},
                Stripe);
    sketch.Tube({{{0, 0.66f, 0.842f}, 0.005f}, {{0, 0.612f, 0.834f}, 0.005f}}, Stripe);
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Tube({{{0.042f * side, 0.6f, 0.812f}, 0.012f}, {{0.04f * side, 0.555f, 0.815f}, 0.003f}}, Tooth);
        // A dark rim makes the look sharp.
        sketch.Ball({0.078f * side, 0.733f, 0.75f}, {0.036f, 0.029f, 0.026f}, Stripe, {0, 25 * side, 14 * side});
        sketch.Eye({0.078f * side, 0.735f, 0.757f}, 0.025f, {0.35f * side, 0.05f, 1}, &Amber);
        sketch.Leaf({.Base = {0.105f * side, 0.8f, 0.57f},
                     .Tip = {0.155f * side, 0.91f, 0.555f},
                     .Facing = {0.3f * side, 0, 1},
                     .Width = 0.135f,
                     .Thickness = 0.045f,
                     .Bluntness = 1},
                    Stripe, Hex("F2C795"));
    }
}

void DrawTail(BodySketch& sketch, int segment)
{
    const bool isLast = segment == 4;
    const float from = 0.046f - 0.003f * static_cast<float>(segment);
    sketch.Tube({{{0, 0, 0}, from}, {{0, 0, -0.075f}, from}, {{0, 0, -0.15f}, from - 0.003f}},
                [&](const Vector3& place, const Vector3&) { return isLast || place.z < -0.1f ? Stripe : Orange; });
}
}

WildlifeBody BuildTiger(SceneObject& model)
{
    Material& material = CoatMaterial(WildlifeKind::Tiger);
    WildlifeBody body;
    SceneObject& trunk =
        HangPart("Continuous Tiger Torso", model, Hips, Vector3(0), BodyPart("Tiger", DrawTrunk), material);
    body.Trunk = {&trunk};
    body.TrunkPlace = Hips;
    body.Head = {&HangPart("Head Rig", trunk, Neck, Hips, BodyPart("Tiger Head", DrawHead), material)};

    // Down at first, then up to its tip.
    constexpr float Bends[] = {-38, -4, 18, 28, 30};
    SceneObject* hangsOn = &trunk;
    Vector3 joint = TailRoot - Hips;
    for (int i = 0; i < 5; ++i)
    {
        SceneObject& segment = HangPart(
            "Tail Segment", *hangsOn, joint, Vector3(0),
            BodyPart("Tiger Tail " + std::to_string(i), [&](BodySketch& sketch) { DrawTail(sketch, i); }), material);
        segment.SetLocalRotation(FromEuler(Bends[i], 0, 0));
        body.Tail.Add(segment);
        hangsOn = &segment;
        joint = {0, 0, -0.145f};
    }

    const Paint fur = [](const Vector3& place, const Vector3& normal) {
        const float band = Stripes(place.y, 0.3f, 11, 0.36f) * Clamp01((place.y - 0.12f) * 9) *
                           Clamp01(std::abs(normal.x) * 3 + 0.35f);
        return Blend(Blend(Orange, White, Clamp01((0.12f - place.y) * 8)), Stripe, band);
    };
    const LegShape front{.Hip = {-0.135f, 0.42f, 0.29f},
                         .Knee = {-0.135f, 0.23f, 0.3f},
                         .Ankle = {-0.135f, 0.07f, 0.3f},
                         .HipRadius = 0.092f,
                         .ThighRadius = 0.078f,
                         .KneeRadius = 0.066f,
                         .AnkleRadius = 0.058f,
                         .Foot = {-0.135f, 0.045f, 0.335f},
                         .FootRadii = {0.076f, 0.048f, 0.095f}};
    const LegShape back{.Hip = {-0.13f, 0.41f, -0.33f},
                        .Knee = {-0.135f, 0.22f, -0.4f},
                        .Ankle = {-0.135f, 0.07f, -0.36f},
                        .HipRadius = 0.098f,
                        .ThighRadius = 0.082f,
                        .KneeRadius = 0.06f,
                        .AnkleRadius = 0.054f,
                        .Foot = {-0.135f, 0.043f, -0.32f},
                        .FootRadii = {0.072f, 0.046f, 0.092f},
                        .Depth = 1.3f};
    for (const float side : {-1.0f, 1.0f})
    {
        AddLeg(body, model, side < 0 ? "Front Left Leg" : "Front Right Leg", "Tiger", front, side, fur, White,
               material);
        AddLeg(body, model, side < 0 ? "Back Left Leg" : "Back Right Leg", "Tiger", back, side, fur, White, material);
    }
    return body;
}
}
