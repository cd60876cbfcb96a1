#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The pressure of predators on the colony's border.
namespace Vantreth
{
class FrontierThreatSystem : public Component
{
public:
    // Predators are inside, or about to be.
    virtual bool HasPriorityAlert() const { return false; }
    // Predators are in the colony.
    virtual bool HasActiveThreat() const { return false; }
    virtual int DefenseScore() const { return 0; }

    virtual void OnTerritoryExpanded() {}
};
}
