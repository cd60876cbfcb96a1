#pragma once

// What an entry of the chronicle is about. Saves store the numbers.
namespace Vantreth
{
enum class ChronicleCategory : int
{
    Family = 0,
    Building = 1,
    Frontier = 2,
    Discovery = 3,
    Community = 4
};
}
