#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/RaiderFactionKind.h"

#include <string>

// One raider who has come for the colony. FrontierWalker and Blow say how it will walk and strike.
namespace Vantreth
{
class SettlerAgent;

class RaiderAgent : public Component
{
public:
    std::string Id;
    RaiderFactionKind Faction = RaiderFactionKind::DustJackals;
    int AppearanceSeed = 0;
    bool IsDefeated = false;
    bool IsRetreating = false;
    // The faction's name and "Raider".
    std::string DisplayName;

    virtual float Health() const { return 1; }
    virtual float MaxHealth() const { return 1; }
    virtual void TakeDamage(float /*amount*/, SettlerAgent* /*defender*/) {}
};
}
