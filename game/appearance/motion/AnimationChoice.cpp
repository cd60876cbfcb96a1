#include "game/appearance/motion/AnimationChoice.h"

#include "engine/core/Time.h"

namespace Vantreth
{
void ChooseAnimation(SettlerVisualRig::Fields& fields, const AnimationInputs& inputs)
{
    const bool isFocused = Time::Unscaled() < fields.focusedInspectionUntil;
    const bool standsForPortrait =
        isFocused && !inputs.IsMoving && !inputs.IsWorking && !inputs.Strikes && !inputs.IsAsleep;
    fields.importedResidentMoving = inputs.IsMoving;
    fields.importedResidentAction = inputs.IsMoving || standsForPortrait ? StandOrWalk
                                    : inputs.Chops                       ? ChopAction
                                    : inputs.Mines                       ? MineAction
                                    : inputs.Strikes                     ? StrikeAction
                                    : inputs.IsWorking                   ? WorkAction
                                    : inputs.IsTalking                   ? TalkAction
                                                                         : StandOrWalk;
}

float AnimationSpeed(int action) { return action == ChopAction ? 1.04f : action == MineAction ? 0.82f : 1; }
}
