#pragma once

#include "game/appearance/motion/BodyPose.h"
#include "game/appearance/motion/Posture.h"

// One frame of a figure, for each kind of people.
namespace Vantreth
{
void UpdateResident(SettlerVisualRig::Fields& fields);
// A visitor, a trader or a raider: others say whether it walks and strikes.
void UpdateStranger(SettlerVisualRig::Fields& fields);
void UpdateChild(SettlerVisualRig::Fields& fields);

// What all kinds share: body, facing and head on their way to where they belong in this frame.
struct Stance
{
    BodyPose Pose;
    // In degrees; nobody looks straight ahead all the time.
    Vector3 Head{0};
    // It has time to look at the player, and does so as long as it is chosen.
    bool IsCalm = false;
    bool InPortrait = false;
    // How far before its object it stands, for work that its hands could not reach.
    float Ahead = 0;
};
void Settle(SettlerVisualRig::Fields& fields, const FigureClock& clock, const Stance& stance);
}
