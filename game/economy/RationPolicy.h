#pragma once

// How much food a meal may cost. Saves store the numbers.
namespace Vantreth
{
enum class RationPolicy : int
{
    Generous = 0,
    Standard = 1,
    Strict = 2
};
}
