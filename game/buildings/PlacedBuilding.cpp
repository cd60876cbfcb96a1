#include "game/buildings/PlacedBuilding.h"

#include "engine/math/Numbers.h"
#include "game/buildings/BuildingSystem.h"
#include "game/save/BuildingSaveData.h"

#include <algorithm>

namespace Vantreth
{
BuildingKind PlacedBuilding::Kind() const { return Data ? Data->Kind : BuildingKind::Shelter; }

int PlacedBuilding::FacingQuarterTurns() const
{
    return Data ? BuildingSystem::NormalizeFacing(Data->FacingQuarterTurns) : 0;
}
const char* PlacedBuilding::FacingName() const { return BuildingSystem::FacingName(FacingQuarterTurns()); }

float PlacedBuilding::Condition() const { return Data ? std::clamp(Data->Condition, 0.0f, 100.0f) : 0; }

bool PlacedBuilding::IsComplete() const { return BuildingSystem::IsConstructionComplete(Data.get()); }

float PlacedBuilding::ConstructionProgress() const
{
    if (IsComplete()) return 1;
    return Data ? std::clamp(Data->ConstructionProgress, 0.0f, 1.0f) : 0;
}

int PlacedBuilding::DeliveredMaterials() const
{
    return Data ? CappedSum(Data->DeliveredWood, Data->DeliveredStone) : 0;
}
int PlacedBuilding::ReservedMaterials() const { return Data ? CappedSum(Data->ReservedWood, Data->ReservedStone) : 0; }
}
