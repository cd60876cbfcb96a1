#pragma once

#include "game/appearance/SettlerVisualFields.h"

// What a figure with an animated model plays instead of the poses here. The numbers are those that the models' own
// animations know.
namespace Vantreth
{
struct AnimationInputs
{
    bool IsMoving = false;
    bool IsWorking = false;
    bool IsTalking = false;
    // In the middle of a blow; a fight alone is no reason.
    bool Strikes = false;
    bool IsAsleep = false;
    bool Chops = false;
    bool Mines = false;
};

enum AnimationAction
{
    StandOrWalk = 0,
    WorkAction = 1,
    TalkAction = 2,
    StrikeAction = 3,
    ChopAction = 5,
    MineAction = 6
};

void ChooseAnimation(SettlerVisualRig::Fields& fields, const AnimationInputs& inputs);
// Of one swing or step, against that of the animation itself.
float AnimationSpeed(int action);
}
