#pragma once

// A resident's lasting duty. Saves store the numbers.
namespace Vantreth
{
enum class SettlerWorkFocus : int
{
    None = 0,
    Wood = 1,
    Stone = 2,
    Farming = 3,
    Industry = 4,
    Cooking = 5,
    Water = 6
};
}
