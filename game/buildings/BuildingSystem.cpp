#include "game/buildings/BuildingSystem.h"

#include "engine/text/Text.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/save/BuildingSaveData.h"

namespace Vantreth
{
bool BuildingSystem::IsConstructionComplete(const BuildingSaveData* data)
{
    return data && (data->ConstructionStartedUnix <= 0 || data->ConstructionComplete);
}

std::vector<PlacedBuilding*> BuildingSystem::FinishedBuildings(BuildingKind kind) const
{
    std::vector<PlacedBuilding*> finished;
    for (PlacedBuilding* building : placedBuildings)
        if (building && building->Kind() == kind && building->IsComplete()) finished.push_back(building);
    return finished;
}

PlacedBuilding* BuildingSystem::FindPlacedBuilding(const std::string& buildingId) const
{
    if (IsBlank(buildingId)) return nullptr;
    for (PlacedBuilding* building : placedBuildings)
        if (building && building->Data && building->Data->BuildingId == buildingId) return building;
    return nullptr;
}
}
