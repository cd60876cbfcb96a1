#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

// Where arms and legs are to go, as plain numbers. Every angle is in degrees from hanging straight down: about x
// forward is negative, for knees that is positive since they bend the other way; about z the left limb goes inward with
// +, the right one with -.
//
// All poses are here. None of them knows how high the body then is: that follows from what touches the ground.
namespace Vantreth
{
struct ArmPose
{
    Vector3 Left{0}, Right{0}, LeftElbow{0}, RightElbow{0};
    // How quickly it is taken, as a share of the way in a second.
    float Speed = 7;
};

struct LegPose
{
    Vector3 Left{0}, Right{0}, LeftKnee{0}, RightKnee{0};
    float Speed = 8;
    // How steeply the heels are raised. Soles lie flat on the ground otherwise, as far as ankles allow it.
    float LeftSole = 0, RightSole = 0;
};

struct BodyPose
{
    ArmPose Arms;
    LegPose Legs;
    // The upper body, forward from the hips.
    float Lean = 0;
    // The whole figure, to its right.
    float Turn = 0;
    // Between the lower foot and the ground, in lengths of the model: who runs leaves it.
    float Air = 0;
};

// In lengths of the model.
struct LegShape
{
    float Thigh = 0.32f;
    // From the knee to the ankle.
    float Shin = 0.21f;
    // Above the sole, and behind the toes.
    float Ankle = 0.075f, Foot = 0.094f;
    // How high hip and knee are when they rest on the ground.
    float Seat = 0.051f, Knee = 0.043f;

    // How far an ankle turns the sole, in degrees, with the toes up and down.
    static constexpr float MostUp = -30, MostDown = 26;

    float Length() const { return Thigh + Shin + Ankle; }
    // Bends hip and knee until the ankle is so far before the hip and below it, or as near as it can be. By how much it
    // stays too high.
    float Reach(float ahead, float below, Vector3& hip, Vector3& knee) const;
};

enum class HeldWeapon
{
    None,
    Bow,
    Sword,
    Spear
};

// What needs a clock takes the figure's phase: game time, ahead of others by the figure's own offset.
namespace Poses
{
BodyPose Idle(double phase);
BodyPose Sitting(double phase, const LegShape& legs);
BodyPose Sleeping();
BodyPose Talking(double phase, bool isArguing);

// ---- What both hands hold
ArmPose HoldingLoad();
// Lifted is 0 before the chest and 1 at the mouth.
ArmPose HoldingBowl(float lifted);

// ---- Work. A swing is -1 at the top and 1 at the hit
BodyPose Harvesting(float swing, bool isMining);
BodyPose Building(double phase);
BodyPose Crafting(double phase);
BodyPose Farming(double phase, const LegShape& legs);
BodyPose DressingGame(double phase, const LegShape& legs);
// Strike is 0..1 of a blow, and 1 before and after it.
BodyPose Fighting(HeldWeapon weapon, float strike);
// Behind a spear it stands side on, so much to its right.
constexpr float SpearTurn = 41;
// Where a bow is drawn, from where it is held.
Vector3 StringHand(float strike);
}
}
