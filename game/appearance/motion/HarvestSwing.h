#pragma once

// How axe and pickaxe move with the work: slowly up, a moment at the top, and down so that they hit when the wood or
// stone is taken.
namespace Vantreth
{
constexpr float HarvestRecoilSeconds = 0.16f;

// -1 at the top, 1 at the hit. Progress is 0..1 of one swing; the age is that of the last hit in seconds, or not a
// number.
float HarvestSwingValue(float cycleProgress, bool isMining, float impactAge);
}
