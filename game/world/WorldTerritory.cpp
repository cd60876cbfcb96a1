#include "engine/text/Format.h"
#include "game/economy/ResourceInventory.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// The secured territory grows in steps of three tiles, each dearer than the one before.
namespace Vantreth
{
namespace
{
constexpr int FirstRadius = 7;
constexpr int RadiusStep = 3;
}

void WorldGrid::GetExpansionCost(int& woodCost, int& stoneCost) const
{
    const int steps = std::max(0, (unlockRadius - FirstRadius) / RadiusStep);
    woodCost = 25 + 20 * steps;
    stoneCost = 15 + 12 * steps;
}

bool WorldGrid::TryExpand(ResourceInventory& inventory, std::string& message)
{
    if (unlockRadius >= MaxUnlockRadius) return Refuse(message, "The entire region is already secured.");
    int wood, stone;
    GetExpansionCost(wood, stone);
    if (!inventory.Spend(wood, stone, 0, 0, 0))
        return Refuse(message, "Securing land needs {0} wood and {1} stone.", wood, stone);

    unlockRadius = std::min(MaxUnlockRadius, unlockRadius + RadiusStep);
    for (WorldTile* tile : tiles) tile->SetLocked(GridDistanceFromCenter(tile->Grid()) > unlockRadius);
    RefreshTerrainColors();
    message = "Frontier secured. Regrowth range widened and new frontier events can emerge.";
    return true;
}
}
