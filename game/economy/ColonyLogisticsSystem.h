#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// What lies in the colony's stockpiles and how much more fits.
namespace Vantreth
{
class ColonyLogisticsSystem : public Component
{
public:
    // Usable stockpiles, what they hold together, and what they could hold.
    virtual int StockpileCount() const { return 0; }
    virtual int TotalStored() const { return 0; }
    virtual int TotalCapacity() const { return 0; }
};
}
