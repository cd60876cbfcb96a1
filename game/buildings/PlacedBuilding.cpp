#include "game/buildings/PlacedBuilding.h"

#include "game/save/BuildingSaveData.h"

namespace Vantreth
{
BuildingKind PlacedBuilding::Kind() const { return Data ? Data->Kind : BuildingKind::Shelter; }

bool PlacedBuilding::IsComplete() const
{
    return Data && (Data->ConstructionStartedUnix <= 0 || Data->ConstructionComplete);
}
}
