/*
 * Builds the tied-up bundle that stands for a killed animal, with a coin above it, and keeps it
 * lying on the ground. BuildCarcass makes the object tree for a kind, and its mesh comes from
 * DrawBundle, which wraps a skin around four masses, adds what tells the kinds apart and ties up
 * the feet. CreateVisual hangs that tree under the carcass, adds the collider and places it once;
 * AnimateVisual then moves and tilts only the tree, and does nothing before it exists.
 */
#include "game/frontier/wildlife/CarcassLook.h"

#include "engine/core/Time.h"
#include "engine/draw/BillboardLabel.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/pick/Collider.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Vantreth
{
namespace
{
// Indexed by the number of the kind, here and in Feet, so both need an entry for each kind from
// Chicken to Boar, in the order of the enum. Single entries also serve as plain colours for other
// details.
constexpr Color Hides[] = {Hex("C9B789"), Hex("A79A89"), Hex("8D6244"), Hex("B9672E"), Hex("5A453A")};
constexpr Color Feet[] = {VantrethPalette::Gold, Hex("EFE8DA"), Hex("342A24"), Hex("F3E6D2"), Hex("211C19")};
constexpr Color Cloth = Hex("C0A875"), Cord = Hex("6E4A30"), Stripe = Hex("27231F"), Comb = Hex("C6403C"),
                Marker = Hex("D89A3B");

// By which each kind is known, from its head or its tail.
void AddFeatures(BodySketch& sketch, WildlifeKind kind, const Color& hide)
{
    // The head is laid over to one side, so the pair is centered near z = 0.09 instead of 0. The
    // tips point back along the body: a length of 0.24 ends at x = 0.16.
    const auto ears = [&](float length, float width, const Color& inside) {
        for (const float side : {-1.0f, 1.0f})
            sketch.Leaf({.Base = {0.4f, 0.1f, 0.08f + 0.035f * side},
                         .Tip = {0.4f - length, 0.13f + 0.02f * side, 0.11f + 0.1f * side},
                         .Facing = {0, 1, 0.3f},
                         .Width = width,
                         .Thickness = 0.03f},
                        hide, inside);
    };
    switch (kind)
    {
    case WildlifeKind::Chicken:
        for (const float i : {0.0f, 1.0f, 2.0f})
            sketch.Ball({0.4f + 0.035f * i, 0.135f - 0.012f * i, 0.09f}, Vector3(0.028f), Comb);
        sketch.Tube({{{0.5f, 0.065f, 0.09f}, 0.022f}, {{0.55f, 0.055f, 0.1f}, 0.005f}}, Feet[0]);
        for (const float side : {-1.0f, 0.0f, 1.0f})
            sketch.Leaf({.Base = {-0.32f, 0.14f, 0.03f * side},
                         .Tip = {-0.56f, 0.18f, 0.11f * side},
                         .Facing = {0, 1, 0},
                         .Width = 0.11f,
                         .Thickness = 0.025f,
                         .Bluntness = 0.8f},
                        Blend(hide, VantrethPalette::Soil, 0.5f), hide);
        break;
    case WildlifeKind::Rabbit:
        ears(0.24f, 0.09f, Blend(hide, Hex("C77D79"), 0.5f));
        sketch.Ball({-0.37f, 0.15f, 0}, Vector3(0.075f), Feet[1]);
        break;
    case WildlifeKind::Deer:
        ears(0.1f, 0.07f, Feet[1]);
        // Two rows of three: spots 0 to 2 begin at x = -0.27, spots 3 to 5 at 0.14, each 0.06
        // apart. Odd ones sit 0.015 lower and further out, which breaks up the line.
        for (int spot = 0; spot < 6; ++spot)
            sketch.Ball({(spot < 3 ? -0.27f : 0.14f) + 0.06f * static_cast<float>(spot % 3),
                         0.21f - 0.015f * (spot % 2), spot % 2 ? 0.09f : 0.075f},
                        {0.022f, 0.014f, 0.018f}, Hex("EBD3AE"));
        break;
    case WildlifeKind::Tiger:
        ears(0.05f, 0.08f, Feet[3]);
        // Curls around to the side, and its end is dark where z passes 0.18.
        sketch.Tube({{{-0.33f, 0.12f, 0}, 0.032f},
                     {{-0.46f, 0.05f, 0.06f}, 0.03f},
                     {{-0.5f, 0.035f, 0.2f}, 0.028f},
                     {{-0.42f, 0.035f, 0.3f}, 0.026f}},
                    [](const Vector3& place, const Vector3&) { return place.z > 0.18f ? Stripe : Hides[3]; });
        break;
    case WildlifeKind::Boar:
        ears(0.08f, 0.08f, hide);
        for (const float side : {-1.0f, 1.0f})
            sketch.Tube({{{0.46f, 0.06f, 0.09f + 0.05f * side}, 0.016f}, {{0.5f, 0.11f, 0.1f + 0.075f * side}, 0.006f}},
                        Hex("F6EFDA"));
        sketch.Ball({0.5f, 0.06f, 0.1f}, {0.018f, 0.036f, 0.04f}, Hex("9A7562"));
        break;
    }
}

void DrawBundle(BodySketch& sketch, WildlifeKind kind)
{
    const Color hide = Hides[static_cast<int>(kind)], foot = Feet[static_cast<int>(kind)];
    // The order counts, as each mass melts into those before it: rump, chest, neck and then the
    // head, whose small melt keeps it distinct. Together they reach from x = -0.365 to 0.505 with
    // their undersides near y = 0, so the origin is on the ground.
    const Mass masses[] = {Mass::Ball({-0.2f, 0.125f, 0}, {0.165f, 0.13f, 0.155f}),
                           Mass::Ball({0.15f, 0.115f, 0}, {0.19f, 0.115f, 0.13f}, 0.1f),
                           Mass::Limb({0.28f, 0.1f, 0.02f}, 0.07f, {0.39f, 0.07f, 0.07f}, 0.055f, 0.06f),
                           Mass::Ball({0.43f, 0.068f, 0.085f}, {0.075f, 0.064f, 0.06f}, 0.03f)};
    sketch.Skin(masses, 0.022f, [&](const Vector3& place, const Vector3&) {
        // Paler towards the ground: nothing at y = 0.06, about 0.29 at y = 0 and 0.35 at most.
        const float pale = Clamp01((0.06f - place.y) * 14) * 0.35f;
        // Bands across the body, about 0.13 apart since the absolute value doubles their number.
        // The inner sine bends them along z.
        const float wave = std::abs(std::sin(place.x * 24 + 0.8f * std::sin(place.z * 9)));
        // Stripes fade out towards the ground and have full strength from about y = 0.11. For
        // other kinds it is zero, which leaves the coat as it is.
        const float dark = kind == WildlifeKind::Tiger ? SmoothStep((wave - 0.72f) * 6) * Clamp01(place.y * 9) : 0;
        return Blend(Blend(hide, Color::White(), pale), Stripe, dark);
    });
    AddFeatures(sketch, kind, hide);
    // The feet are tied together above the cloth.
    for (const float end : {-1.0f, 1.0f})
        for (const float side : {-1.0f, 1.0f})
        {
            // The knots of front and hind legs lie 0.03 from the middle and the tips 0.04 beyond
            // it on the other side, so the feet cross. A knot is at y = 0.305 and a tip at 0.35,
            // so the change of colour at 0.32 falls between them.
            const Vector3 knot(0.03f * end, 0.305f, 0.02f * side),
                tip = knot + Vector3(-0.07f * end, 0.045f, 0.015f * side);
            sketch.Tube({{{0.24f * end, 0.17f, 0.06f * side}, 0.045f}, {knot, 0.022f}, {tip, 0.02f}},
                        [&](const Vector3& place, const Vector3&) { return place.y > 0.32f ? foot : hide; });
        }
    sketch.Ball({0, 0.302f, 0}, {0.03f, 0.02f, 0.05f}, Cord);
    sketch.Ball({0, 0.122f, 0}, {0.17f, 0.143f, 0.158f}, Cloth);
    // At x = 0.05 the cloth is still about 0.137 high and 0.151 deep, so these thin discs stand
    // out of it by about 0.01 and look like cords around it.
    for (const float end : {-1.0f, 1.0f}) sketch.Ball({0.05f * end, 0.122f, 0}, {0.02f, 0.147f, 0.163f}, Cord);
}
}

SceneObject& BuildCarcass(WildlifeKind kind, SceneObject& parent)
{
    // A save can name any.
    if (kind < WildlifeKind::Chicken || kind > WildlifeKind::Boar) kind = WildlifeKind::Deer;
    // Read after the kind has been corrected, as are the name and the tables in DrawBundle, which
    // would otherwise be read out of range.
    const float size = CarcassSizeOf(kind);
    const std::string name = WildlifeNames.Name(kind);
    SceneObject& bundle = SceneObject::Create("Field Carcass", &parent);
    // The kind is in the name because meshes are shared by name. The size is not in the mesh: it
    // scales this child alone, so the marker and the shadow below have to reckon with it
    // themselves.
    HangPart("Dressed Game", bundle, Vector3(0), Vector3(0),
             BodyPart(name + " Carcass", [&](BodySketch& sketch) { DrawBundle(sketch, kind); }), CoatMaterial(kind))
        .SetLocalScale(Vector3(size));

    // A coin that always faces the player.
    SceneObject& marker = SceneObject::Create("Fresh Game Marker", &bundle);
    marker.SetLocalPosition({0, 0.25f * size + 0.3f, 0});
    marker.Add<BillboardLabel>();
    // The disc is 1 across, so across is the size of the piece. The glowing one is 0.14 and lies
    // 0.012 ahead of the rim of 0.18, which shows as an edge of 0.02 and doesn't fight with it for
    // the same depth.
    const auto disc = [&](const char* key, const Color& color, float across, float ahead) {
        MeshRenderer& piece = MeshRenderer::Create("Coin", &marker, Disc(), VantrethPalette::Material(key, color));
        piece.SetShadows(false, false);
        if (ahead > 0) GlowAtNight(*piece.Material(), color);
        piece.Object().SetLocal({0, 0, -ahead}, Quaternion(1, 0, 0, 0), {across, across, 0.03f});
    };
    disc("CarcassFreshnessRim", VantrethPalette::Ink, 0.18f, 0);
    disc("CarcassFreshnessMarker", Marker, 0.14f, 0.012f);

    VantrethVisualUtility::CreateSoftShadow(&bundle, {0, 0.012f, 0}, {1.05f * size, 0.5f * size});
    return bundle;
}

void WildlifeCarcass::CreateVisual()
{
    model = &BuildCarcass(Kind, Object());
    const float length = IsHostile(Kind) ? 1.18f : Kind == WildlifeKind::Deer ? 1.05f : 0.58f;
    // Belongs to the carcass itself and not to the model, so it neither tilts nor breathes with
    // it. The floor of 0.25 matters for the short ones, as 0.3 * 0.58 is only 0.174.
    Object().Add<CapsuleCollider>().Set({0, 0.2f, 0}, length, std::max(0.3f * length, 0.25f), CapsuleAxis::X);
    // Places the model at once, so that it isn't seen unaligned before the next update.
    AnimateVisual();
}

void WildlifeCarcass::AnimateVisual()
{
    if (!model) return;

    // It lies on the ground with both ends, however steep that is.
    const Vector3 position = Object().Position(), reach = Object().Right() * 0.3f;
    // Without a world both heights are 0, which lays the bundle flat at height 0.
    const float right = world ? world->GetTerrainSurfaceHeight(position + reach) : 0;
    const float left = world ? world->GetTerrainSurfaceHeight(position - reach) : 0;
    // The seed shifts the rhythm by up to 12 seconds, so that neighbours don't move in step. The
    // remainder is taken first, which keeps the absolute value within 0..400 for any seed.
    const double time = Time::Scaled() + std::abs(AppearanceSeed % 401) * 0.03;
    const float breath = 0.004f * static_cast<float>(std::sin(1.3 * time));
    // The mean of both heights, relative to the carcass: 1.3 and 1.0 with the carcass at 1.1 give
    // 0.05, plus the slight rise and fall.
    model->SetLocalPosition({0, (right + left) / 2 - position.y + breath, 0});
    // The two samples are 0.6 apart, twice the reach; both numbers must change together. A
    // difference of 0.3 tilts it by about 26.6 degrees, with the right end up.
    model->SetLocalRotation(FromEuler(0, 0, std::atan2(right - left, 0.6f) * 180 / std::numbers::pi_v<float>));
}
}
