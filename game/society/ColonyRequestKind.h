#pragma once

// What the colony may ask of the player. Saves store the numbers.
namespace Vantreth
{
enum class ColonyRequestKind : int
{
    GatherWood = 0,
    GatherStone = 1,
    HuntWildlife = 2,
    GrowFounderBond = 3,
    TakeHappinessBreaks = 4,
    DefeatHostileWildlife = 5
};
}
