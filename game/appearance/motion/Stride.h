#pragma once

#include "game/appearance/motion/BodyPose.h"

// How people set one foot before the other. While a foot stands it goes back under the body as fast as the body goes
// on, so it holds the ground. The faster somebody is, the further it carries itself from foot to foot, through the air
// if need be: the rhythm hardly changes.
namespace Vantreth
{
namespace Stride
{
// The way of a left and a right step together. The pace is what somebody covers in a second. All three count in lengths
// of its legs.
float Length(float pace);
// Steps are 0..1 from one time that the left foot comes down to the next.
BodyPose Pose(float steps, float pace, const LegShape& legs);
}
}
