#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The palisade between a wooden wall and the pieces beside it. It stands on the wall's finished model.
namespace Vantreth
{
class BuildingSystem;
class PlacedBuilding;

class WoodenWallConnectionVisual final : public Component
{
public:
    void Configure(BuildingSystem& owner, PlacedBuilding& wall);
    // Asked for every wall after any change of the town: does nothing as long as its own neighbours and its facing are
    // the same.
    void RefreshConnections();
};
}
