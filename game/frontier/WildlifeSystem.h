#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <vector>

// Owns every animal and carcass; their objects stand below its own.
namespace Vantreth
{
class WildlifeAgent;
class WildlifeCarcass;

class WildlifeSystem : public Component
{
public:
    // Destroyed ones read as none.
    const std::vector<Handle<WildlifeAgent>>& Animals() const { return animals; }
    const std::vector<Handle<WildlifeCarcass>>& Carcasses() const { return carcasses; }

    virtual void OnTerritoryExpanded() {}

protected:
    std::vector<Handle<WildlifeAgent>> animals;
    std::vector<Handle<WildlifeCarcass>> carcasses;
};
}
