#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The network of beacons that joins the colony to its guild. It answers here for a colony with its first beacon only.
namespace Vantreth
{
class BeaconNetworkSystem : public Component
{
public:
    virtual int BeaconLevel() const { return 1; }
    virtual bool HasGuild() const { return false; }
    virtual std::string GuildName() const { return {}; }
    virtual int GuildAidContributions() const { return 0; }
    virtual int GuildRallyContributions() const { return 0; }
    virtual int GuildMobilizationsClaimed() const { return 0; }
};
}
