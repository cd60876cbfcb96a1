#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"

#include <memory>

// One building of the colony, blueprint or finished, with its record. The record is shared: a save holds the very same
// object, so whoever changes it changes what is saved.
namespace Vantreth
{
class WorldTile;
struct BuildingSaveData;

class PlacedBuilding : public Component
{
public:
    std::shared_ptr<BuildingSaveData> Data;
    // The anchor tile.
    Handle<WorldTile> Tile;

    BuildingKind Kind() const;
    // A record without a start of construction never was a blueprint.
    bool IsComplete() const;
};
}
