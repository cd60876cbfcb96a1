#pragma once

#include "game/appearance/SettlerVisualFields.h"

// Where sleepers lie: side by side in a Shelter, on the mattress of a Bedroll with the head on its pillow, or just on
// the ground.
namespace Vantreth
{
// All in the figure's own space.
struct Berth
{
    // Below the middle of the head; only its place on the ground counts.
    Vector3 Head{0};
    Quaternion Turn{1, 0, 0, 0};
    // What it lies on.
    float Surface = 0;
    // A Shelter is narrow.
    float Size = 1;
};

// Looks for the bed of whoever has just fallen asleep.
void FindBed(SettlerVisualRig::Fields& fields);
Berth BerthOf(const SettlerVisualRig::Fields& fields);
}
