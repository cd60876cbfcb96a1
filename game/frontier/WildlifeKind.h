#pragma once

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

// The others are prey.
constexpr bool IsHostile(WildlifeKind kind) { return kind == WildlifeKind::Tiger || kind == WildlifeKind::Boar; }
}
