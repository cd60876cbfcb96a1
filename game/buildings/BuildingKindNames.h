#pragma once

#include "engine/text/EnumNames.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"

// The names of the kinds as objects and ids carry them. What the player reads is BuildingSystem::DisplayName.
namespace Vantreth
{
inline constexpr auto BuildingKindNames = NamesOf<BuildingKind>(
    {"Shelter", "Stockpile", "Farm", "LumberCamp", "Quarry", "Workshop", "WoodenWall", "GuardTower", "SpikeTrap",
     "Kitchen", "Clinic", "Well", "Hearth", "Bedroll", "DiningTable", "WoodenGate", "ResearchTable", "ClanTownHall"});

static_assert(std::size(BuildingKindNames.Names) == BuildingKindCount);
}
