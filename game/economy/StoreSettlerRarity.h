#pragma once

// How rare a settler of the store is. Saves store the numbers.
namespace Vantreth
{
enum class StoreSettlerRarity : int
{
    Common = 0,
    Uncommon = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
    Mythic = 5
};
}
