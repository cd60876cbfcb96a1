#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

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
    virtual int HostileCount() const { return 0; }
    // An attack is about to come, and when.
    virtual bool HasWarning() const { return false; }
    virtual std::string Countdown() const { return {}; }

    virtual void OnTerritoryExpanded() {}
};
}
