#include "game/appearance/motion/Posture.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/appearance/motion/Beds.h"

#include <cmath>
#include <limits>

namespace Vantreth
{
using Fields = SettlerVisualRig::Fields;

FigureClock::FigureClock(const Fields& fields)
    : Phase(Time::Scaled() + fields.animationOffset), RealPhase(Time::Unscaled() + fields.animationOffset),
      Seconds(static_cast<float>(Time::ScaledStep())), RealSeconds(static_cast<float>(Time::UnscaledStep()))
{}

float ShareOfWay(float speed, float seconds) { return Clamp01(speed * seconds); }

void Ease(SceneObject* pivot, const Quaternion& target, float share)
{
    // In a pause nothing moves, not even by what arithmetic loses.
    if (pivot && share > 0) pivot->SetLocalRotation(Blend(pivot->LocalRotation(), target, share));
}

// ---- Poses

namespace
{
// On the way to quite another pose no limb moves faster than a person could move it.
float LimbShare(const Quaternion& from, const Quaternion& to, float speed, float seconds)
{
    constexpr float DegreesPerSpeed = 34;
    const float share = ShareOfWay(speed, seconds), cosine = std::abs(glm::dot(from, to));
    const float farthest = DegreesPerSpeed * speed * seconds;
    // Close together, as nearly always, no angle needs to be known.
    constexpr float CosineOfNear = 0.97f;
    if (cosine > CosineOfNear) return share;
    return std::min(share, farthest / glm::degrees(2 * std::acos(cosine)));
}

void EaseLimb(SceneObject* pivot, const Vector3& degrees, float speed, float seconds)
{
    if (!pivot || seconds <= 0) return;
    const Quaternion target = FromEuler(degrees);
    Ease(pivot, target, LimbShare(pivot->LocalRotation(), target, speed, seconds));
}
}

void TakePose(Fields& fields, const BodyPose& pose, float seconds)
{
    if (seconds <= 0) return;
    const ArmPose& arms = pose.Arms;
    const LegPose& legs = pose.Legs;
    EaseLimb(fields.leftArm, arms.Left, arms.Speed, seconds);
    EaseLimb(fields.rightArm, arms.Right, arms.Speed, seconds);
    EaseLimb(fields.leftElbow, arms.LeftElbow, arms.Speed, seconds);
    EaseLimb(fields.rightElbow, arms.RightElbow, arms.Speed, seconds);
    EaseLimb(fields.leftKnee, legs.LeftKnee, legs.Speed, seconds);
    EaseLimb(fields.rightKnee, legs.RightKnee, legs.Speed, seconds);

    // The whole model leans, and the legs stay behind: that bends it at the hips.
    const Quaternion before = FromEuler(fields.lean, 0, 0);
    constexpr float LeanDegreesPerSecond = 180;
    const float lean = Blend(fields.lean, pose.Lean, ShareOfWay(10, seconds));
    fields.lean = MoveTowards(fields.lean, lean, LeanDegreesPerSecond * seconds);
    const Quaternion after = FromEuler(-fields.lean, 0, 0);
    const auto leg = [&](SceneObject* pivot, const Vector3& degrees) {
        if (!pivot) return;
        const Quaternion upright = before * pivot->LocalRotation(), target = FromEuler(degrees);
        pivot->SetLocalRotation(after * Blend(upright, target, LimbShare(upright, target, legs.Speed, seconds)));
    };
    leg(fields.leftLeg, legs.Left);
    leg(fields.rightLeg, legs.Right);
    const float share = ShareOfWay(legs.Speed, seconds);
    fields.leftSole = Blend(fields.leftSole, legs.LeftSole, share);
    fields.rightSole = Blend(fields.rightSole, legs.RightSole, share);
    fields.air = Blend(fields.air, pose.Air, share);
}

void TurnTo(Fields& fields, const Quaternion& facing, float share)
{
    if (share > 0) fields.facing = Blend(fields.facing, facing, share);
}

// ---- On the way

namespace
{
void TakeUpTurn(Fields& fields, const Quaternion& rotation)
{
    constexpr float MostAtOnce = 20;
    if (AngleBetween(rotation, fields.previousWorldRotation) > MostAtOnce)
        fields.facing = glm::conjugate(rotation) * fields.previousWorldRotation * fields.facing;
}
}

bool FollowObject(Fields& fields)
{
    constexpr float SlowestStep = 0.08f, FastestStep = 14;
    // A short stop is no reason to change the pose.
    constexpr double HoldSeconds = 0.16;
    // When time runs so quickly that a leg could not be followed, it rather slips than jumps.
    constexpr float LongestStep = 0.2f;
    // Who carries wood or stone takes its time.
    constexpr float LoadedRhythm = 0.86f;

    const SceneObject& object = *fields.modelRoot->Parent();
    const Vector3 position = object.Position(), way = position - fields.previousWorldPosition;
    const Quaternion rotation = object.Rotation();
    const float seconds = static_cast<float>(Time::ScaledStep());
    const float speed = seconds > 0.0001f ? std::hypot(way.x, way.z) / seconds : 0;
    // What is set somewhere else has not walked there.
    const bool isThere = fields.hasWorldSample && speed < FastestStep;
    if (isThere) TakeUpTurn(fields, rotation);
    fields.previousWorldPosition = position;
    fields.previousWorldRotation = rotation;
    fields.hasWorldSample = true;

    if (isThere && speed >= SlowestStep) fields.locomotionPresentationUntil = Time::Unscaled() + HoldSeconds;
    const bool travels = Time::Unscaled() < fields.locomotionPresentationUntil;
    fields.inStep = MoveTowards(fields.inStep, travels ? 1.0f : 0.0f, 3 * seconds);
    if (!isThere || seconds <= 0) return travels;

    const float leg = LegsOf(fields).Length() * Fields::AdultWorldScale * object.LocalScale().y;
    const float pace = speed / leg;
    if (travels) fields.pace = Blend(fields.pace, pace, fields.inStep > 0.2f ? ShareOfWay(6, seconds) : 1);
    const bool isLoaded = fields.hauledMaterials && fields.hauledMaterials->IsActive();
    const float covered = pace * seconds / Stride::Length(fields.pace) * (isLoaded ? LoadedRhythm : 1);
    fields.steps = Remainder(fields.steps + std::min(covered, LongestStep), 1);
    return travels;
}

LegShape LegsOf(const Fields& fields)
{
    const SceneObject *knee = fields.leftKnee, *foot = fields.leftFoot;
    const float width = fields.limbWidth;
    if (!knee || !foot) return {};
    return {.Thigh = -knee->LocalPosition().y,
            .Shin = -foot->LocalPosition().y,
            .Ankle = 0.88f * width,
            .Foot = 1.1f * width,
            .Seat = 0.6f * width,
            .Knee = 0.5f * width};
}

BodyPose StepPose(const Fields& fields)
{
    BodyPose pose = Stride::Pose(fields.steps, fields.pace, LegsOf(fields));
    // Whoever sat or knelt gets up first.
    const float share = fields.inStep * fields.inStep * fields.inStep;
    pose.Legs.Speed = Blend(13, 70, share);
    pose.Arms.Speed = Blend(13, 30, share);
    return pose;
}

// ---- Hands

namespace
{
struct Arm
{
    Arm(const Fields& fields, bool isLeft)
        : Shoulder(isLeft ? fields.leftArm : fields.rightArm), Elbow(isLeft ? fields.leftElbow : fields.rightElbow),
          Hand(fields.handPlace)
    {}

    // What the hand holds, in the space of the model.
    Vector3 Place(const Vector3& held) const
    {
        const Vector3 forearm = Elbow->LocalRotation() * (Hand + held);
        return Shoulder->LocalPosition() + Shoulder->LocalRotation() * (Elbow->LocalPosition() + forearm);
    }

    SceneObject *Shoulder, *Elbow;
    Vector3 Hand;
};
}

Vector3 HandPlace(const Fields& fields, bool isLeft) { return Arm(fields, isLeft).Place(Vector3(0)); }

namespace
{
// The hand lies in the right direction, and the elbow hangs outwards.
void ReachFor(const Fields& fields, bool isLeft, const Vector3& target, float share)
{
    const Arm arm(fields, isLeft);
    const float upper = glm::length(arm.Elbow->LocalPosition()), lower = glm::length(arm.Hand);
    const Vector3 way = target - arm.Shoulder->LocalPosition();
    const float distance = std::clamp(glm::length(way), std::abs(upper - lower) + 0.01f, upper + lower - 0.002f);
    const float cosine = (upper * upper + lower * lower - distance * distance) / (2 * upper * lower);
    const Quaternion elbow = FromEuler(glm::degrees(std::acos(std::clamp(cosine, -1.0f, 1.0f))) - 180, 0, 0);

    const Vector3 hand = arm.Elbow->LocalPosition() + elbow * arm.Hand;
    const Quaternion shoulder = LookRotation(way, {isLeft ? -0.7f : 0.7f, -1, -0.2f}) *
                                glm::conjugate(LookRotation(hand, arm.Elbow->LocalPosition() + Vector3(0, 0, -0.001f)));
    Ease(arm.Elbow, elbow, share);
    Ease(arm.Shoulder, shoulder, share);
}
}

void HoldWithBothHands(Fields& fields, const SceneObject* tool, const Vector3& place, float seconds)
{
    fields.secondHandHold = MoveTowards(fields.secondHandHold, tool ? 1.0f : 0.0f, 5 * seconds);
    if (!tool) return;
    ReachFor(fields, true, Arm(fields, false).Place(tool->LocalPosition() + tool->LocalRotation() * place),
             SmoothStep(fields.secondHandHold));
}

Vector3 PlaceOnShaft(const Fields& fields, const SceneObject& tool)
{
    const Arm left(fields, true), right(fields, false);
    constexpr float Stretched = 0.96f;
    const float reach = Stretched * (glm::length(left.Elbow->LocalPosition()) + glm::length(left.Hand));
    const Vector3 grip = right.Place(tool.LocalPosition());
    const Vector3 shaft = right.Place(tool.LocalPosition() + tool.LocalRotation() * Vector3(0, 1, 0)) - grip;
    // Where the shaft leaves the ball around the shoulder, or comes closest to it.
    const Vector3 way = grip - left.Shoulder->LocalPosition();
    const float along = -glm::dot(way, shaft), rest = along * along - glm::dot(way, way) + reach * reach;
    return {0, along + std::sqrt(std::max(rest, 0.0f)), 0};
}

void DigWithBothHands(Fields& fields, const std::optional<Vector3>& soil, double phase, float seconds)
{
    fields.soilHold = MoveTowards(fields.soilHold, soil ? 1.0f : 0.0f, 1.8f * seconds);
    if (!soil) return;
    // The palm lies on it, not the wrist.
    constexpr float HandHeight = 0.03f, Aside = 0.09f;
    const SceneObject& model = *fields.modelRoot;
    const auto wave = static_cast<float>(std::sin(3.4 * phase));
    for (const bool isLeft : {true, false})
    {
        // One scoops while the other one presses down.
        const float scoop = isLeft ? wave : -wave;
        const Vector3 aside = fields.facing * Vector3(isLeft ? -Aside : Aside, 0, 0.04f * scoop);
        const Vector3 place = *soil + aside + Vector3(0, HandHeight + 0.05f * std::max(0.0f, scoop), 0);
        const Vector3 target =
            glm::conjugate(model.LocalRotation()) * (place - model.LocalPosition()) / model.LocalScale();
        ReachFor(fields, isLeft, target, SmoothStep(fields.soilHold));
    }
}

// ---- On the ground

namespace
{
// How low the body reaches, in lengths of the model from its own place.
class LowestPoint
{
public:
    LowestPoint(const Fields& fields, const Quaternion& turn)
        : fields(fields), up(glm::conjugate(turn) * Vector3(0, 1, 0))
    {}

    float OfLegs()
    {
        Leg(fields.leftLeg, fields.leftKnee, fields.leftFoot);
        Leg(fields.rightLeg, fields.rightKnee, fields.rightFoot);
        return lowest;
    }

    float OfWholeBody()
    {
        const float width = fields.limbWidth;
        if (fields.leftArm) Ball(fields.leftArm->LocalPosition(), 0.56f * width);
        if (fields.rightArm) Ball(fields.rightArm->LocalPosition(), 0.56f * width);
        if (fields.leftArm && fields.leftElbow && fields.leftHandGrip) Ball(HandPlace(fields, true), 0.4f * width);
        if (fields.head) Ball(fields.head->LocalPosition(), fields.headRadius);
        return OfLegs();
    }

private:
    void Ball(const Vector3& middle, float radius) { lowest = std::min(lowest, glm::dot(up, middle) - radius); }

    void Leg(const SceneObject* hip, const SceneObject* knee, const SceneObject* foot)
    {
        if (!hip || !knee || !foot) return;
        const float width = fields.limbWidth;
        const Vector3 joint = hip->LocalPosition() + hip->LocalRotation() * knee->LocalPosition();
        Ball(hip->LocalPosition(), 0.6f * width);
        Ball(joint, 0.5f * width);
        // Heel and toe of the boot.
        const Quaternion shin = hip->LocalRotation() * knee->LocalRotation(), turn = shin * foot->LocalRotation();
        const Vector3 ankle = joint + shin * foot->LocalPosition();
        // Half its width counts as far as it lies on its side.
        const float side = 0.6f * width * std::abs(glm::dot(up, turn * Vector3(1, 0, 0)));
        for (const float end : {-0.38f, 1.1f}) Ball(ankle + turn * Vector3(0, -0.88f * width, end * width), side);
    }

    const Fields& fields;
    Vector3 up;
    float lowest = std::numeric_limits<float>::max();
};
}

namespace
{
void PlaceSoles(const Fields& fields, const Vector3& up)
{
    const auto place = [&](const SceneObject* hip, const SceneObject* knee, SceneObject* foot, float heel) {
        if (!hip || !knee || !foot) return;
        const Vector3 level = glm::conjugate(hip->LocalRotation() * knee->LocalRotation()) * up;
        const float flat = glm::degrees(std::atan2(level.z, level.y));
        foot->SetLocalRotation(
            FromEuler(std::clamp(flat + heel, LegShape::MostUp, LegShape::MostDown) * (1 - fields.lying), 0, 0));
    };
    place(fields.leftLeg, fields.leftKnee, fields.leftFoot, fields.leftSole);
    place(fields.rightLeg, fields.rightKnee, fields.rightFoot, fields.rightSole);
}
}

void PlaceOnGround(Fields& fields)
{
    SceneObject& model = *fields.modelRoot;
    const Quaternion turn = fields.facing * FromEuler(fields.lean, 0, 0);
    PlaceSoles(fields, glm::conjugate(turn) * Vector3(0, 1, 0));
    const Vector3 hip(0, fields.hipHeight, 0);
    // Who leans forward keeps its weight over its feet.
    Vector3 place = fields.sway + Fields::AdultWorldScale * 1.2f * (fields.facing * hip - turn * hip);
    float size = Fields::AdultWorldScale, surface = Fields::GroundHeight;
    LowestPoint reach(fields, turn);
    float lowest;
    if (fields.lying > 0)
    {
        const Berth berth = BerthOf(fields);
        size *= Blend(1, berth.Size, fields.lying);
        surface = Blend(surface, berth.Surface, fields.lying);
        place = Blend(place, berth.Head - size * (berth.Turn * fields.head->LocalPosition()), fields.lying);
        lowest = reach.OfWholeBody();
    }
    else lowest = reach.OfLegs() - fields.air;
    place.y = surface - size * lowest;
    model.SetLocal(place, turn, Vector3(size));
}

Vector3 GroundBelow(const Fields& fields)
{
    if (fields.lying <= 0) return {fields.sway.x, Fields::GroundHeight, fields.sway.z};
    const Vector3 body = (HeadPlace(fields) + fields.modelRoot->LocalPosition()) * (0.5f * fields.lying);
    return {body.x, Fields::GroundHeight, body.z};
}

Vector3 HeadPlace(const Fields& fields)
{
    const SceneObject& model = *fields.modelRoot;
    if (!fields.head) return model.LocalPosition();
    return model.LocalPosition() + model.LocalRotation() * (model.LocalScale() * fields.head->LocalPosition());
}

void Breathe(Fields& fields, double phase, float depth, float pace)
{
    SceneObject* const torso = fields.torso;
    if (!torso) return;
    const float breath = 1 + depth * static_cast<float>(std::sin(pace * phase));
    torso->SetLocalScale(fields.torsoBaseScale * Vector3(breath, 1, breath));
}

void UpdateContactShadow(Fields& fields, const FigureClock& clock, bool isWalking, bool isResting)
{
    constexpr float FocusedSize = 1.25f;
    SceneObject* const shadow = fields.contactShadow;
    if (!shadow) return;

    Vector2 size(1);
    const float wave = static_cast<float>(std::sin(8 * clock.Phase));
    if (fields.lastSleepingPose) size = {0.8f, 1.9f};
    else if (isResting) size = {1.08f, 0.96f};
    else if (isWalking) size = {1 + 0.04f * wave, 1.1f - 0.02f * wave};
    if (Time::Unscaled() < fields.focusedInspectionUntil) size *= FocusedSize;

    const float share = 1 - std::exp(-10 * clock.RealSeconds);
    const Vector3 rest = fields.contactShadowRestScale;
    shadow->SetLocal(Blend(shadow->LocalPosition(), GroundBelow(fields), share), shadow->LocalRotation(),
                     Blend(shadow->LocalScale(), {rest.x * size.x, rest.y * size.y, 1}, share));
}
}
