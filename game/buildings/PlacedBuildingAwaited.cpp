// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/buildings/PlacedBuilding.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void PlacedBuilding::Configure(BuildingSystem&, std::shared_ptr<BuildingSaveData>, WorldTile*) {}
AWAITED void PlacedBuilding::ApplyFacing(int) {}
AWAITED void PlacedBuilding::MoveTo(WorldTile*, const Vector3&, int) {}
AWAITED void PlacedBuilding::SetSelected(bool) {}
AWAITED void PlacedBuilding::SetCondition(float) {}
AWAITED bool PlacedBuilding::ApplyDamage(float) { return {}; }
AWAITED void PlacedBuilding::RefreshConstructionVisual() {}
}
