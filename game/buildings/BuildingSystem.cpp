#include "game/buildings/BuildingSystem.h"

#include "game/buildings/PlacedBuilding.h"

namespace Vantreth
{
std::vector<PlacedBuilding*> BuildingSystem::FinishedBuildings(BuildingKind kind) const
{
    std::vector<PlacedBuilding*> finished;
    for (PlacedBuilding* building : placedBuildings)
        if (building && building->Kind() == kind && building->IsComplete()) finished.push_back(building);
    return finished;
}
}
