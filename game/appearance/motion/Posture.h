#pragma once

#include "game/appearance/SettlerVisualFields.h"
#include "game/appearance/motion/BodyPose.h"
#include "game/appearance/motion/Stride.h"

#include <optional>

// Brings a figure from the pose that it has into another one, a little in every frame, and keeps it on what it stands,
// sits or lies on.
namespace Vantreth
{
// The time of one frame. A portrait goes on while the game is paused, so both clocks count.
struct FigureClock
{
    explicit FigureClock(const SettlerVisualRig::Fields& fields);

    // Game time and real time, ahead of others by the figure's own offset.
    double Phase, RealPhase;
    float Seconds, RealSeconds;
};

// The share of its way that something goes in one frame.
float ShareOfWay(float speed, float seconds);
void Ease(SceneObject* pivot, const Quaternion& target, float share);

void TakePose(SettlerVisualRig::Fields& fields, const BodyPose& pose, float seconds);
void TurnTo(SettlerVisualRig::Fields& fields, const Quaternion& facing, float share);
// The first step of every frame: takes up what others have done with the figure's object. Its steps count by the way,
// so nobody's legs move on the spot, and a sudden turn is eased as every other one. Whether it is on its way, or was so
// a moment ago.
bool FollowObject(SettlerVisualRig::Fields& fields);
LegShape LegsOf(const SettlerVisualRig::Fields& fields);
// One foot before the other, as fast as the figure goes.
BodyPose StepPose(const SettlerVisualRig::Fields& fields);

// Where a hand closes, in the space of the model.
Vector3 HandPlace(const SettlerVisualRig::Fields& fields, bool isLeft);
// The left hand reaches for a place on what the right one holds; none lets go.
void HoldWithBothHands(SettlerVisualRig::Fields& fields, const SceneObject* tool, const Vector3& place, float seconds);
// Such a place on a long shaft: as far ahead as the left arm reaches, so that it passes before the chest. The shaft
// slides through the hand.
Vector3 PlaceOnShaft(const SettlerVisualRig::Fields& fields, const SceneObject& tool);
// Both hands of somebody who kneels work in the soil at a place in the figure's own space, or let go.
void DigWithBothHands(SettlerVisualRig::Fields& fields, const std::optional<Vector3>& soil, double phase,
                      float seconds);

// The last step of every frame: the lowest part of the body touches the ground, or the bed.
void PlaceOnGround(SettlerVisualRig::Fields& fields);
// In the figure's own space, whatever it does.
Vector3 HeadPlace(const SettlerVisualRig::Fields& fields);
// The place for shadow and brackets: they follow whoever lies down.
Vector3 GroundBelow(const SettlerVisualRig::Fields& fields);
void Breathe(SettlerVisualRig::Fields& fields, double phase, float depth, float pace);
void UpdateContactShadow(SettlerVisualRig::Fields& fields, const FigureClock& clock, bool isWalking, bool isResting);
}
