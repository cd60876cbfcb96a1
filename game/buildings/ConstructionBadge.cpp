/*
 * Puts the words and the progress bar above a construction site and keeps them facing the camera.
 * Create makes one object that carries the text, its StandingName and the badge, with two cube
 * plates below it; Show, which needs those plates, fits them to the measured text. After each
 * frame OnAfterFrame places the whole anew, while lift carries over from frame to frame.
 */
#include "game/buildings/ConstructionBadge.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Numbers.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/appearance/plates/StandingName.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/look/VantrethPalette.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/GroundDistance.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
// Above the site's ground, just over the ridge.
constexpr float Height = 1.28f;
// Before all crowns and roofs, as names are.
constexpr float Nearness = 7;

constexpr float Margin = 0.06f, BarHeight = 0.045f, ShortestFill = 0.035f;
constexpr float Depth = 0.035f, BehindText = 0.03f;

SceneObject& AddPlate(const char* name, SceneObject& badge, Engine::Material& material)
{
    MeshRenderer& part = MeshRenderer::Create(name, &badge, Mesh::Cube(), material);
    part.SetShadows(false, false);
    return part.Object();
}
}

ConstructionBadge& ConstructionBadge::Create(SceneObject& site)
{
    SceneObject& object = SceneObject::Create("Blueprint Status", &site);
    WorldText& text = object.Add<WorldText>();
    // As in names.
    text.FontSize = 32;
    text.CharacterSize = 0.05f;
    text.IsBold = true;
    text.Color = VantrethPalette::Cream;
    // The upright margin, 0.045 + 0.03 = 0.075, equals what the back plate adds below the text in
    // Show. Change both together.
    object.Add<StandingName>().Margin = {Margin, BarHeight + Margin / 2};

    ConstructionBadge& badge = object.Add<ConstructionBadge>();
    badge.back = &AddPlate("Progress Back", object, VantrethPalette::Material("BlueprintProgressBack", Hex("24332F")));
    badge.fill = &AddPlate("Progress Fill", object, VantrethPalette::Material("BlueprintPlans", Hex("E5B84A")));
    return badge;
}

void ConstructionBadge::Show(const std::string& words, float progress)
{
    WorldText& text = *Object().Get<WorldText>();
    text.Text = words;
    float em = 0;
    const Vector2 size = text.Measure(em);
    const Quaternion unturned(1, 0, 0, 0);
    // Lowered by half a bar, the plate reaches 0.03 above the text and 0.075 below it, where the
    // bar lies. Its near face is at depth 0.0125, behind that of the fill at -0.0175.
    back->SetLocal({0, -BarHeight / 2, BehindText}, unturned,
                   {size.x + 2 * Margin, size.y + BarHeight + Margin, Depth});
    // It grows from the left end of its track.
    const float width = std::max(ShortestFill, size.x * progress);
    // With a text 1 wide and progress 0.5 the bar is 0.5 wide and its middle at -0.25, so its left
    // end stays at -0.5. At progress 0 a stub of 0.035 remains.
    fill->SetLocal({(width - size.x) / 2, -(size.y + BarHeight) / 2, 0}, unturned, {width, BarHeight, Depth});
}

// How much further up it has to stand, so that one sees whoever builds behind the site. It rises while that one
// arrives.
float ConstructionBadge::RoomForBuilder(const Camera& camera, const Vector3& place) const
{
    constexpr float Nearby = 1.7f, Approach = 0.5f, HalfBody = 0.25f, Foresight = 0.25f;
    const VantrethGame* const game = VantrethGame::Instance();
    // The badge hangs from the site's root and that from the building, so both parents must exist.
    const SceneObject &building = *Object().Parent()->Parent(), &eye = camera.Object();
    if (!game) return 0;
    const Vector2 half = Object().Get<StandingName>()->HalfSize();
    float room = 0;
    for (const SettlerAgent* resident : game->Settlers())
    {
        const PlacedBuilding* const site = resident ? resident->ConstructionTarget() : nullptr;
        if (!site || &site->Object() != &building || !resident->VisualRig()) continue;
        const Vector3 feet = resident->Object().Position(), head(0, resident->VisualRig()->WorldHeight(), 0);
        const Vector3 way = feet + head - place;
        const float gap = std::abs(glm::dot(way, eye.Right())) - half.x - HalfBody;
        const float distance = GroundDistance(feet, building.Position());
        // Raising by the first factor brings the lower edge up to the head. With 0.4 needed, a gap
        // of 0.125 and a distance of 1.95, both other factors are 0.5 and the room is 0.1. A head
        // below the edge gives a negative value, which max drops.
        room = std::max(room, (glm::dot(way, eye.Up()) + half.y) * Clamp01(1 - gap / Foresight) *
                                  Clamp01(1 - (distance - Nearby) / Approach));
    }
    return room;
}

void ConstructionBadge::OnAfterFrame()
{
    constexpr float GlideSpeed = 14;
    const Camera* const camera = Camera::Main();
    if (!camera) return;
    const SceneObject& eye = camera->Object();
    const float scale = ResidentStatusLabel::ShownScale(*camera, false);
    Object().SetLocalScale(Vector3(scale));
    Object().SetRotation(eye.Rotation());

    const StandingName& sign = *Object().Get<StandingName>();
    Vector3 place = Object().Parent()->Position() + Vector3(0, Height, 0) + eye.Up() * sign.HalfSize().y;
    place += eye.Up() * RoomForBuilder(*camera, place) - eye.Forward() * Nearness;
    // The exponential makes the glide independent of the frame rate: about three quarters of the
    // way in 0.1 s. Only lift is blended; the rest of the place follows the camera at once.
    lift = Blend(lift, sign.FindLift(place), 1 - std::exp(-GlideSpeed * static_cast<float>(Time::UnscaledStep())));
    Object().SetPosition(place + eye.Up() * lift);
}
}
