#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The colony's store, where specialists are found.
namespace Vantreth
{
struct OnlineOwnedSettler;

class ColonyStoreSystem : public Component
{
public:
    // Lets a settler that belongs to the account join the colony, once.
    virtual bool TryImportAuthoritativeSettler(const OnlineOwnedSettler&, std::string&) { return false; }
};
}
