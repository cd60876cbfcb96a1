#pragma once

#include "game/appearance/motion/BodyPose.h"

// How people set one foot before the other. While a foot stands it goes back under the body as fast as the body goes
// on, so it holds the ground. The faster somebody is, the further it carries itself from foot to foot, through the air
// if need be: the rhythm hardly changes.
namespace Vantreth
{
// In lengths of the model.
struct LegShape
{
    float Thigh = 0;
    // From the knee to the ankle.
    float Shin = 0;
    // Above the sole, and behind the toes.
    float Ankle = 0, Foot = 0;

    // How far an ankle turns the sole, in degrees, with the toes up and down.
    static constexpr float MostUp = -30, MostDown = 26;

    float Length() const { return Thigh + Shin + Ankle; }
    // Bends hip and knee until the ankle is so far before the hip and below it, or as near as it can be. By how much it
    // stays too high.
    float Reach(float ahead, float below, Vector3& hip, Vector3& knee) const;
};

namespace Stride
{
// The way of a left and a right step together. The pace is what somebody covers in a second. All three count in lengths
// of its legs.
float Length(float pace);
// Steps are 0..1 from one time that the left foot comes down to the next.
BodyPose Pose(float steps, float pace, const LegShape& legs);
}
}
