#pragma once

// What the colony keeps in stock. Saves and the online service store the numbers.
namespace Vantreth
{
enum class ResourceKind : int
{
    Wood = 0,
    Stone = 1,
    Food = 2,
    IronOre = 3,
    Iron = 4,
    Embers = 5,
    Water = 6,
    Gold = 7
};

constexpr int ResourceKindCount = 8;
}
