/*
 * Places buildings on whole tiles by restoring small save records, either finished or just begun,
 * and offers the same two calls on a colony whose town is there from the start.
 */
#pragma once

#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "tests/support/SmallColony.h"

// Buildings wherever a test wants them, finished or as blueprints, and a small colony with a real town.
namespace Vantreth
{
// The tile must have room for the building, as the result is a reference and cannot stand for
// none.
inline PlacedBuilding& Build(BuildingSystem& town, BuildingKind kind, GridPosition tile)
{
    BuildingSaveData record;
    record.Kind = kind;
    record.X = tile.X;
    record.Z = tile.Z;
    return *town.Restore(record, VantrethSaveData().Version);
}

inline PlacedBuilding& Plan(BuildingSystem& town, BuildingKind kind, GridPosition tile)
{
    BuildingSaveData record;
    record.Kind = kind;
    record.X = tile.X;
    record.Z = tile.Z;
    record.ConstructionStartedUnix = 1;
    record.ConstructionProgress = 0.01f;
    BuildingSystem::GetCost(kind, record.ReservedWood, record.ReservedStone);
    return *town.Restore(record, VantrethSaveData().Version);
}

struct SmallTown : SmallColony
{
    SmallTown() { Town.Configure(Game, {}); }

    PlacedBuilding& Build(BuildingKind kind, GridPosition tile) { return Vantreth::Build(Town, kind, tile); }
    PlacedBuilding& Plan(BuildingKind kind, GridPosition tile) { return Vantreth::Plan(Town, kind, tile); }

    // Made after the base class and before the constructor's body configures it. It hides the
    // base's Town(), which returns this same system through Game.Buildings.
    BuildingSystem& Town = Add<BuildingSystem>(Game.Buildings);
};
}
