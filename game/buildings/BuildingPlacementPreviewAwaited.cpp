// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/buildings/BuildingPlacementPreview.h"

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void BuildingPlacementPreview::Show(const Vector3&, const Vector2&, PlacementPreviewState, BuildingKind, int) {}
AWAITED void BuildingPlacementPreview::Hide() {}
}
