#include "game/buildings/BuildingPlacementPreview.h"

#include "engine/core/Time.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"
#include "game/world/Heights.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr float SmallestFootprint = 0.34f;
constexpr float BorderThickness = 0.055f;
constexpr float BorderHeight = 0.028f;
constexpr float CornerPostHeight = 0.18f;
constexpr float SpinDegreesPerSecond = 55;

struct StateLook
{
    const char* Key;
    Engine::Color Color;
};
// In the order of the states.
constexpr StateLook Looks[] = {{"PlacementPreviewNone", VantrethPalette::Cream},
                               {"PlacementPreviewClear", Hex("67C58B")},
                               {"PlacementPreviewAutoClear", VantrethPalette::Gold},
                               {"PlacementPreviewNearby", Hex("71B9C8")},
                               {"PlacementPreviewBlocked", Hex("D96058")}};
static_assert(std::size(Looks) == static_cast<std::size_t>(PlacementPreviewState::Blocked) + 1);

// It takes less light and shines a little instead, to show its colour by day and at night.
Engine::Material& MaterialOf(PlacementPreviewState state)
{
    const StateLook& look = Looks[static_cast<std::size_t>(state)];
    Engine::Material& material = VantrethPalette::Material(look.Key, look.Color);
    material.SetFloat("_Exposure", 0.66f);
    material.SetColor("_EmissionColor", look.Color);
    material.SetFloat("_EmissionStrength", 0.18f);
    return material;
}
}

SceneObject& BuildingPlacementPreview::AddPart(const char* name, SceneObject& parent, Mesh& mesh)
{
    MeshRenderer& part = MeshRenderer::Create(name, &parent, mesh, MaterialOf(PlacementPreviewState::None));
    part.SetShadows(false, false);
    parts.push_back(&part);
    return part.Object();
}

void BuildingPlacementPreview::CreateParts()
{
    int i = 0;
    for (const char* name :
         {"North Footprint Edge", "South Footprint Edge", "East Footprint Edge", "West Footprint Edge"})
        edges[i++] = &AddPart(name, Object(), Mesh::Cube());
    i = 0;
    for (const char* name : {"North East Footprint Post", "North West Footprint Post", "South East Footprint Post",
                             "South West Footprint Post"})
        corners[i++] = &AddPart(name, Object(), Mesh::Cube());
    centerMarker = &AddPart("Footprint Center", Object(), Mesh::Cylinder());
    centerMarker->SetLocal({0, 0.055f, 0}, FromEuler(0, 45, 0), {0.14f, 0.055f, 0.14f});
    CreateShelterGhost();
}

void BuildingPlacementPreview::CreateShelterGhost()
{
    shelterGhost = &SceneObject::Create("Shelter Placement Ghost", &Object());
    const auto add = [&](const char* name, const Vector3& position, const Vector3& scale, float roll = 0) {
        AddPart(name, *shelterGhost, Mesh::Cube()).SetLocal(position, FromEuler(0, 0, roll), scale);
    };
    add("Shelter Ghost Foundation", {0, 0.055f, 0}, {0.88f, 0.06f, 0.82f});
    for (const float x : {-0.39f, 0.39f})
        for (const float z : {-0.36f, 0.36f}) add("Shelter Ghost Corner Post", {x, 0.36f, z}, {0.045f, 0.62f, 0.045f});
    for (const float side : {-1.0f, 1.0f})
    {
        add("Shelter Ghost Eave Beam", {0, 0.67f, 0.36f * side}, {0.84f, 0.045f, 0.045f});
        add("Shelter Ghost Roof Slope", {0.2f * side, 0.82f, 0}, {0.5f, 0.045f, 0.86f}, -27 * side);
        add("Shelter Ghost Door Post", {0.14f * side, 0.31f, -0.39f}, {0.035f, 0.49f, 0.035f});
    }
    add("Shelter Ghost Roof Ridge", {0, 0.95f, 0}, {0.055f, 0.055f, 0.9f});
    add("Shelter Ghost Door Header", {0, 0.565f, -0.39f}, {0.32f, 0.04f, 0.04f});
}

void BuildingPlacementPreview::SetFootprint(const Vector2& footprint)
{
    const float width = std::max(SmallestFootprint, footprint.x), depth = std::max(SmallestFootprint, footprint.y);
    const auto place = [](SceneObject& part, const Vector3& position, const Vector3& scale) {
        part.SetLocal(position, Quaternion(1, 0, 0, 0), scale);
    };
    constexpr float post = 1.35f * BorderThickness;
    for (int i = 0; i < 2; ++i)
    {
        const float side = i == 0 ? 0.5f : -0.5f;
        place(*edges[i], {0, 0, depth * side}, {width - BorderThickness, BorderHeight, BorderThickness});
        place(*edges[i + 2], {width * side, 0, 0}, {BorderThickness, BorderHeight, depth - BorderThickness});
    }
    for (int i = 0; i < 4; ++i)
        place(*corners[i], {width * (i % 2 == 0 ? 0.5f : -0.5f), CornerPostHeight / 2, depth * (i < 2 ? 0.5f : -0.5f)},
              {post, CornerPostHeight, post});
}

void BuildingPlacementPreview::Show(const Vector3& position, const Vector2& footprint, PlacementPreviewState state,
                                    BuildingKind kind, int facingQuarterTurns)
{
    if (parts.empty()) CreateParts();
    shownState = state;
    Object().SetPosition(position + Vector3(0, 0.025f - Heights::SiteDepth, 0));
    SetFootprint(footprint);
    shelterGhost->SetActive(kind == BuildingKind::Shelter);
    shelterGhost->SetLocalRotation(FromEuler(0, 90 * static_cast<float>(facingQuarterTurns & 3), 0));
    Engine::Material& material = MaterialOf(state);
    for (MeshRenderer* part : parts) part->SetMaterial(&material);
    Object().SetActive(true);
}

void BuildingPlacementPreview::Hide()
{
    shownState = PlacementPreviewState::None;
    Object().SetActive(false);
}

// In real time, like the finger.
void BuildingPlacementPreview::OnUpdate()
{
    if (centerMarker)
        centerMarker->TurnAboutOwn({0, 1, 0}, SpinDegreesPerSecond * static_cast<float>(Time::UnscaledStep()));
}
}
