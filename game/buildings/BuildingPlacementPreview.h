#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/PlacementPreviewState.h"

// The outline on the ground under the finger while a building is being placed. The building system owns the only one
// and decides what it shows.
namespace Vantreth
{
class BuildingPlacementPreview final : public Component
{
public:
    // The footprint runs along the world's x and z.
    void Show(const Vector3& position, const Vector2& footprint, PlacementPreviewState state, BuildingKind kind,
              int facingQuarterTurns);
    void Hide();
};
}
