#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <vector>

// Owns every animal and carcass; their objects stand below its own.
namespace Vantreth
{
class WildlifeAgent;
class WildlifeCarcass;
class SettlerAgent;
class WorldTile;

class WildlifeSystem : public Component
{
public:
    // Destroyed ones read as none.
    const std::vector<Handle<WildlifeAgent>>& Animals() const { return animals; }
    const std::vector<Handle<WildlifeCarcass>>& Carcasses() const { return carcasses; }

    virtual void OnTerritoryExpanded() {}

    // The nearest prey of which enough are left, and the tile from which the resident reaches it.
    virtual WildlifeAgent* FindNearestReachableHuntable(SettlerAgent*, WorldTile*& /*approach*/) { return nullptr; }
    virtual bool TryClaimClosestCarcass(SettlerAgent*, WildlifeCarcass*& /*carcass*/) { return false; }

protected:
    std::vector<Handle<WildlifeAgent>> animals;
    std::vector<Handle<WildlifeCarcass>> carcasses;
};
}
