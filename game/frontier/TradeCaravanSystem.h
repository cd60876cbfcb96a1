#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The caravan that comes to trade. It answers here for a colony that has never seen one.
namespace Vantreth
{
class TradeCaravanSystem : public Component
{
public:
    virtual int TradesCompleted() const { return 0; }
};
}
