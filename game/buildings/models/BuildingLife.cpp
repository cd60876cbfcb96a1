/*
 * Adds the components that bring a finished model to life, chosen by kind; other kinds stay as
 * they are.
 */
#include "game/buildings/models/BuildingLife.h"

#include "engine/core/SceneObject.h"
#include "game/buildings/models/HearthVisual.h"
#include "game/buildings/models/ResearchTableVisual.h"
#include "game/buildings/models/ShelterDoorVisual.h"
#include "game/buildings/models/ShelterOccupancyVisual.h"
#include "game/buildings/models/WoodenGateVisual.h"

namespace Vantreth
{
void AddBuildingLife(BuildingKind kind, SceneObject& model)
{
    switch (kind)
    {
    case BuildingKind::Hearth: return model.Add<HearthVisual>().Configure();
    case BuildingKind::ResearchTable: return model.Add<ResearchTableVisual>().Configure();
    case BuildingKind::Shelter:
        // The hinge must already exist under exactly this name, since the result of the search is
        // dereferenced at once.
        model.Add<ShelterDoorVisual>().Configure(*model.Find("Shelter Door Hinge"));
        return model.Add<ShelterOccupancyVisual>().Configure();
    case BuildingKind::WoodenGate:
        // BuildingSystem::CreateWoodenGate makes both hinges; a new name there needs the same
        // change here.
        return model.Add<WoodenGateVisual>().Configure(*model.Find("Left Gate Hinge"), *model.Find("Right Gate Hinge"));
    default: return;
    }
}
}
