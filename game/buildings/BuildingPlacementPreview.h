#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/PlacementPreviewState.h"

#include <array>
#include <vector>

// The outline on the ground under the finger while a building is being placed, in the colour of what letting go would
// do; and the frame of a Shelter, so that one sees where its door will be. The building system owns the only one and
// decides what it shows.
namespace Engine
{
class Mesh;
class MeshRenderer;
}

namespace Vantreth
{
class BuildingPlacementPreview final : public Component
{
public:
    // The footprint runs along the world's x and z.
    void Show(const Vector3& position, const Vector2& footprint, PlacementPreviewState state, BuildingKind kind,
              int facingQuarterTurns);
    void Hide();
    // As shown last; none while hidden.
    PlacementPreviewState State() const { return shownState; }
    void OnUpdate() override;

private:
    void CreateParts();
    void CreateShelterGhost();
    SceneObject& AddPart(const char* name, SceneObject& parent, Mesh& mesh);
    void SetFootprint(const Vector2& footprint);

    // All below this object, made when the preview is first shown.
    std::vector<MeshRenderer*> parts;
    std::array<SceneObject*, 4> edges{};
    std::array<SceneObject*, 4> corners{};
    SceneObject* centerMarker = nullptr;
    SceneObject* shelterGhost = nullptr;
    PlacementPreviewState shownState = PlacementPreviewState::None;
};
}
