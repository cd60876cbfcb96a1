#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// What the colony learns, and the bonuses that grants.
namespace Vantreth
{
class ResearchSystem : public Component
{
public:
    virtual void RecordActivity(int) {}
    virtual int CompletedCount() const { return 0; }
};
}
