#pragma once

#include "engine/text/EnumNames.h"

// The animals of the frontier. Saves store the numbers.
namespace Vantreth
{
enum class WildlifeKind : int
{
    Chicken = 0,
    Rabbit = 1,
    Deer = 2,
    Tiger = 3,
    Boar = 4
};

constexpr auto WildlifeNames = Engine::NamesOf<WildlifeKind>({"Chicken", "Rabbit", "Deer", "Tiger", "Boar"});

// The others are prey.
constexpr bool IsHostile(WildlifeKind kind) { return kind == WildlifeKind::Tiger || kind == WildlifeKind::Boar; }
}
