#pragma once

// Where the founders' family stands, from the first bond to a grown child. Saves store the numbers.
namespace Vantreth
{
enum class FamilyLifeStage : int
{
    Bonding = 0,
    Partners = 1,
    Expecting = 2,
    Baby = 3,
    Toddler = 4,
    Child = 5,
    Teen = 6,
    Adult = 7
};
}
