#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// What in the colony needs the player's attention, the most urgent first.
namespace Vantreth
{
class ColonyAlertSystem : public Component
{
public:
    // Names the critical alerts that stand; another text means that others stand. Empty without any.
    virtual std::string CriticalSignature() const { return {}; }
};
}
