#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// One raider who has come for the colony.
namespace Vantreth
{
class SettlerAgent;

class RaiderAgent : public Component
{
public:
    bool IsDefeated = false;
    bool IsRetreating = false;
    // The faction's name and "Raider".
    std::string DisplayName;

    virtual void TakeDamage(float /*amount*/, SettlerAgent* /*defender*/) {}
};
}
