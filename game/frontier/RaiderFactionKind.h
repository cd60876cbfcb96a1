#pragma once

#include "engine/text/EnumNames.h"

// Who attacks the colony, from the weakest to the strongest. Saves store the numbers, and those of captives the names.
namespace Vantreth
{
enum class RaiderFactionKind : int
{
    DustJackals = 0,
    EmberWolves = 1,
    AshVeil = 2,
    IronDominion = 3
};

constexpr auto RaiderFactionNames =
    Engine::NamesOf<RaiderFactionKind>({"DustJackals", "EmberWolves", "AshVeil", "IronDominion"});
}
