#pragma once

// Who attacks the colony, from the weakest to the strongest. Saves store the numbers.
namespace Vantreth
{
enum class RaiderFactionKind : int
{
    DustJackals = 0,
    EmberWolves = 1,
    AshVeil = 2,
    IronDominion = 3
};
}
