#include "game/frontier/wildlife/WildlifeVisual.h"

#include "engine/core/Time.h"
#include "engine/draw/BillboardLabel.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/pick/Collider.h"
#include "game/appearance/plates/StandingName.h"
#include "game/frontier/wildlife/BodyJoints.h"
#include "game/frontier/wildlife/ImportedAnimal.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/world/WorldGrid.h"

#include <cmath>
#include <numbers>

namespace Vantreth
{
namespace
{
struct KindLook
{
    // Across and along the body.
    Vector2 Shadow;
    // Larger than the body, so that a thumb hits a hen as well.
    float TouchMiddle, TouchHeight, TouchRadius;
    float BarHeight, BarWidth;
    // Where its head and its back end: how high, and how far from the middle.
    Vector2 Head, Rump;
};
constexpr KindLook Looks[] = {
    {{0.16f, 0.26f}, 0.18f, 0.58f, 0.27f, 0.48f, 0.4f, {0.3f, 0.1f}, {0.26f, 0.13f}},
    {{0.2f, 0.32f}, 0.18f, 0.58f, 0.27f, 0.5f, 0.4f, {0.42f, 0.1f}, {0.2f, 0.2f}},
    {{0.34f, 0.66f}, 0.38f, 1, 0.39f, 0.88f, 0.68f, {0.82f, 0.24f}, {0.5f, 0.26f}},
    {{0.44f, 0.84f}, 0.28f, 0.9f, 0.42f, 0.78f, 0.68f, {0.6f, 0.41f}, {0.48f, 0.33f}},
    {{0.4f, 0.68f}, 0.27f, 0.85f, 0.4f, 0.68f, 0.68f, {0.46f, 0.33f}, {0.38f, 0.28f}},
};
static_assert(std::size(Looks) == std::size(WildlifeNames.Names));

const KindLook& LookOf(WildlifeKind kind) { return Looks[static_cast<std::size_t>(kind)]; }

// No bump of the land shows through it.
constexpr float ShadowHeight = 0.012f;
constexpr float RingHeight = 0.014f;
constexpr float BarThickness = 0.07f;
// The whole bar is a little wider than its fill.
constexpr float FillShare = 0.94f;

SceneObject& Piece(std::string_view name, SceneObject& parent, Mesh& mesh, std::string_view key, const Color& color,
                   const Vector3& position, const Vector3& scale)
{
    MeshRenderer& renderer = MeshRenderer::Create(name, &parent, mesh, VantrethPalette::Material(key, color));
    renderer.SetShadows(false, false);
    // What lies behind stays dark, so that they stand out.
    if (!key.ends_with("Back")) GlowAtNight(*renderer.Material(), color);
    renderer.Object().SetLocal(position, Quaternion(1, 0, 0, 0), scale);
    return renderer.Object();
}

// Lies on the ground, higher in its middle; 1 across.
Mesh& Ring()
{
    static Mesh& mesh = []() -> Mesh& {
        constexpr int Sides = 40;
        constexpr Vector2 Profile[] = {{0.5f, 0}, {0.485f, 1}, {0.435f, 1}, {0.42f, 0}};
        MeshShape shape;
        for (int side = 0; side < Sides; ++side)
        {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / Sides;
            for (const Vector2& at : Profile)
                shape.Positions.emplace_back(std::cos(angle) * at.x, at.y, std::sin(angle) * at.x);
        }
        constexpr std::uint32_t Rows = std::size(Profile), All = Sides * Rows;
        for (std::uint32_t first = 0; first < All; first += Rows)
            for (std::uint32_t row = 0; row + 1 < Rows; ++row)
            {
                const std::uint32_t a = first + row, b = a + 1, c = (a + Rows) % All, d = (b + Rows) % All;
                shape.Triangles.insert(shape.Triangles.end(), {a, b, c, b, d, c});
            }
        Mesh& ring = *new Mesh("Vantreth Threat Ring", std::move(shape));
        // A simpler one would have gaps.
        ring.SetSimpler({});
        return ring;
    }();
    return mesh;
}
}

WildlifeVisual::WildlifeVisual() = default;
WildlifeVisual::~WildlifeVisual() = default;

void WildlifeVisual::Configure(const WorldGrid* grid, WildlifeKind ofKind, int appearanceSeed, SeededRandom& random)
{
    world = grid;
    kind = ofKind;
    offset = static_cast<float>(std::abs(appearanceSeed % 701)) * 0.013f;
    const KindLook& look = LookOf(kind);

    ground = &SceneObject::Create("Ground", &Object());
    model = &SceneObject::Create("Model", ground.Get());
    imported = ImportedAnimal::Create(kind, *model, random);
    if (!imported) body = BuildWildlifeBody(kind, *model, random);
    shadow = VantrethVisualUtility::CreateSoftShadow(ground.Get(), {0, ShadowHeight, 0}, look.Shadow);
    CreateStatus();
    Object().Add<CapsuleCollider>().Set({0, look.TouchMiddle, 0}, look.TouchHeight, look.TouchRadius);
    Show({});
}

void WildlifeVisual::CreateStatus()
{
    const KindLook& look = LookOf(kind);
    healthBar = &SceneObject::Create("Wildlife Health", ground.Get());
    healthBar->SetLocalPosition({0, look.BarHeight, 0});
    healthBar->Add<BillboardLabel>();
    healthBar->SetActive(false);
    Piece("Health Back", *healthBar, Mesh::Cube(), "WildlifeHealthBack", Hex("24231F"), Vector3(0),
          {look.BarWidth, BarThickness, 0.012f});
    // No name may strike it through.
    healthBar->Add<StandingName>().Margin = {look.BarWidth / 2, BarThickness / 2};
    healthFill = &Piece("Health Fill", *healthBar, Mesh::Cube(), "WildlifeHealthFill", Hex("75A868"), {0, 0, -0.012f},
                        {FillShare * look.BarWidth, BarThickness * 0.68f, 0.012f});
    if (!IsHostile(kind)) return;

    threatRing = &Piece("Predator Threat Ring", *ground, Ring(), "PredatorThreat", Hex("C95D43"), {0, RingHeight, 0},
                        {1, 0.018f, 1});
    threatRing->SetActive(false);
    alertMarker = &SceneObject::Create("Predator Alert", ground.Get());
    alertMarker->SetLocalPosition({0, look.BarHeight + 0.26f, 0});
    alertMarker->Add<BillboardLabel>();
    Piece("Alert Back", *alertMarker, Disc(), "PredatorAlertBack", Hex("412F2B"), Vector3(0), {0.18f, 0.18f, 0.04f});
    Piece("Alert Stroke", *alertMarker, Mesh::Cube(), "PredatorAlertMark", Hex("F1C766"), {0, 0.022f, -0.028f},
          {0.034f, 0.082f, 0.018f});
    Piece("Alert Dot", *alertMarker, Disc(), "PredatorAlertMark", Hex("F1C766"), {0, -0.05f, -0.028f},
          Vector3(0.036f, 0.036f, 0.02f));
}

// Seen from above, whatever points away from the viewer reaches up the picture: there the bar goes higher.
void WildlifeVisual::PlaceStatus() const
{
    const SceneObject& label = alertMarker ? *alertMarker : *healthBar;
    if (!label.IsActive()) return;

    const KindLook& look = LookOf(kind);
    const Vector3 view = label.Forward(), forward = Object().Forward();
    const float ahead = std::max(glm::length(Vector2(view.x, view.z)), 0.2f);
    const float steepness = std::max(-view.y, 0.0f) / ahead;
    const float away = (view.x * forward.x + view.z * forward.z) / ahead;
    const float height = std::max({look.BarHeight, look.Head.x + look.Head.y * away * steepness + BarThickness,
                                   look.Rump.x - look.Rump.y * away * steepness + BarThickness});
    healthBar->SetLocalPosition({0, height, 0});
    if (alertMarker) alertMarker->SetLocalPosition({0, height + 0.26f, 0});
}

// It leans with the land to its sides as well, and no bump hides a part of it.
void WildlifeVisual::LayRing()
{
    isRingLaid = true;
    if (!world) return;
    const auto bumpAt = [&](const Vector3& onRing) {
        const Vector3 place = ground->PointToWorld(onRing);
        return world->GetTerrainSurfaceHeight(place) - place.y;
    };
    const float right = bumpAt({0.5f, 0, 0}), left = bumpAt({-0.5f, 0, 0});
    const Quaternion lean = FromEuler(0, 0, std::atan(right - left) * 180 / std::numbers::pi_v<float>);
    constexpr int Places = 16;
    float highest = 0;
    for (int i = 0; i < Places; ++i)
    {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / Places;
        highest = std::max(highest, bumpAt(lean * Vector3(std::cos(angle) / 2, 0, std::sin(angle) / 2)));
    }
    threatRing->SetLocalPosition({0, RingHeight + highest, 0});
    threatRing->SetLocalRotation(lean);
}

void WildlifeVisual::ShowStatus(const WildlifeMotion& motion)
{
    PlaceStatus();
    const bool isHurt = motion.Health < 0.999f;
    if (motion.Health != shownHealth)
    {
        shownHealth = motion.Health;
        healthBar->SetActive(isHurt && motion.Health > 0);
        const float whole = FillShare * LookOf(kind).BarWidth, width = whole * Clamp01(motion.Health);
        const Vector3 scale = healthFill->LocalScale();
        // It shrinks towards its left end.
        healthFill->SetLocalPosition({(width - whole) / 2, 0, -0.012f});
        healthFill->SetLocalScale({width, scale.y, scale.z});
    }
    if (!alertMarker) return;

    const bool isThreat = motion.HasTarget || isHurt;
    const float time = static_cast<float>(std::fmod(Time::Scaled() + offset, 4 * std::numbers::pi));
    threatRing->SetActive(isThreat);
    if (isThreat)
    {
        if (!isRingLaid) LayRing();
        const float size = 1 + 0.08f * std::sin(5 * time);
        threatRing->SetLocalScale({size, 0.018f, size});
    }
    const float size = !isThreat ? 0.72f : motion.WindUp >= 0 ? 1.18f : 1.0f;
    alertMarker->SetLocalScale(Vector3(size * (1 + (isThreat ? 0.06f : 0.025f) * std::sin(6 * time))));
}

// The trunk counts in the world's lengths, from where it is at rest.
void WildlifeVisual::ShowShadow(const WildlifeMotion& motion, const Vector3& trunk)
{
    if (!shadow) return;

    // It draws together under a body that leaves the ground, and spreads under one that crouches.
    const float share = std::clamp(1 - 1.45f * std::max(trunk.y, 0.0f), 0.86f, 1.0f);
    const float push = 0.045f * std::abs(std::sin(stride)) * pace;
    const Vector2 factors =
        motion.WindUp >= 0 ? Vector2(1.12f, 1.08f) : Vector2(1 + push, 1 + 0.1f * pace - 0.35f * push);
    const Vector2 aim = LookOf(kind).Shadow * factors * share;
    shadow->SetLocalPosition({0, ShadowHeight, trunk.z});
    const Vector3 now = shadow->LocalScale();
    const float part = 1 - std::exp(-8 * static_cast<float>(Time::UnscaledStep()));
    shadow->SetLocalScale({Blend(now.x, aim.x, part), Blend(now.y, aim.y, part), 1});
}
}
