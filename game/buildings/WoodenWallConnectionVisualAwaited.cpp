// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/buildings/WoodenWallConnectionVisual.h"

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void WoodenWallConnectionVisual::Configure(BuildingSystem&, PlacedBuilding&) {}
AWAITED void WoodenWallConnectionVisual::RefreshConnections() {}
}
