#pragma once

#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "tests/support/SmallColony.h"

// A small colony with the real building system, and buildings wherever a test wants them.
namespace Vantreth
{
struct SmallTown : SmallColony
{
    SmallTown() { Town.Configure(Game, {}); }

    PlacedBuilding& Build(BuildingKind kind, GridPosition tile) { return Put(kind, tile, false); }
    PlacedBuilding& Plan(BuildingKind kind, GridPosition tile) { return Put(kind, tile, true); }

    BuildingSystem& Town = Add<BuildingSystem>(Game.Buildings);

private:
    PlacedBuilding& Put(BuildingKind kind, GridPosition tile, bool isBlueprint)
    {
        BuildingSaveData record;
        record.Kind = kind;
        record.X = tile.X;
        record.Z = tile.Z;
        if (isBlueprint)
        {
            record.ConstructionStartedUnix = 1;
            record.ConstructionProgress = 0.01f;
            BuildingSystem::GetCost(kind, record.ReservedWood, record.ReservedStone);
        }
        return *Town.Restore(record, VantrethSaveData().Version);
    }
};
}
