#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The figure of a survivor who waits at the gate, or of the caravan's trader.
namespace Vantreth
{
class VisitorAgent : public Component
{
public:
    bool IsTrader = false;
};
}
