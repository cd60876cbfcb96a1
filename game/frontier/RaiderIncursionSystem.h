#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The camps around the colony, and what comes from them.
namespace Vantreth
{
class RaiderIncursionSystem : public Component
{
public:
    // Raiders are inside, or about to be.
    virtual bool HasPriorityAlert() const { return false; }
};
}
