#include "game/appearance/motion/LivingFace.h"

#include "engine/draw/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"

#include <cmath>

namespace Vantreth
{
using Fields = SettlerVisualRig::Fields;

namespace
{
// Two thirds of all parts of a body are its face. From afar hardly a pixel is left of each, but all have to be placed.
bool IsFaceSeen(const Fields& fields)
{
    constexpr float LeastPixels = 6;
    const Camera* const camera = Camera::Main();
    const float head = 2 * fields.headRadius * Fields::AdultWorldScale;
    return !camera || head * camera->View().PixelsPerUnit >= LeastPixels;
}

void MoveEyes(const Fields& fields, const Mood& mood, bool isClosed)
{
    constexpr float PortraitSize = 1.12f, ClosedHeight = 0.12f;
    const float size = mood.InPortrait ? PortraitSize : 1;
    const Vector3 shape = Vector3(1, isClosed ? ClosedHeight : 1, 1) * size;
    if (fields.leftEye) fields.leftEye->SetLocalScale(fields.leftEyeScale * shape);
    if (fields.rightEye) fields.rightEye->SetLocalScale(fields.rightEyeScale * shape);
}

void MoveIrises(const Fields& fields, const FigureClock& clock, double time, bool isClosed, bool isWorried)
{
    SceneObject *const left = fields.leftIris, *const right = fields.rightIris;
    if (!left || !right) return;
    const float seconds = fields.inspectionSelected ? clock.RealSeconds : clock.Seconds;
    if (seconds <= 0) return;

    const float reach = isClosed ? 0 : isWorried ? 0.45f : 1;
    const double offset = fields.animationOffset;
    const Vector3 look(0.065f * reach * static_cast<float>(std::sin(0.47 * time + 0.19 * offset)),
                       0.026f * reach * static_cast<float>(std::sin(0.31 * time + 0.11 * offset)), 0);
    const float share = 1 - std::exp(-6.5f * seconds);
    left->SetLocalPosition(Blend(left->LocalPosition(), fields.leftIrisBasePosition + look, share));
    right->SetLocalPosition(Blend(right->LocalPosition(), fields.rightIrisBasePosition + look, share));
}

void MoveBrowsAndMouth(const Fields& fields, const Mood& mood, float seconds)
{
    if (!fields.leftMouthCorner || !fields.rightMouthCorner || !fields.leftBrow || !fields.rightBrow) return;
    // Large enough to be read in the close-up.
    const float mouth = mood.IsWorried ? -13.0f : mood.IsCheerful ? 13.0f : 1.5f;
    const float brow = mood.IsWorried ? 15.0f : mood.IsCheerful ? 5.0f : 0.0f;
    const float share = ShareOfWay(7, seconds);
    const auto moveHalf = [&](SceneObject* half, SceneObject* corner, float lift) {
        Ease(half, FromEuler(0, 0, lift), share);
        Ease(corner, FromEuler(0, 0, 1.5f * lift), share);
    };
    moveHalf(fields.leftMouth, fields.leftMouthCorner, -mouth);
    moveHalf(fields.rightMouth, fields.rightMouthCorner, mouth);
    Ease(fields.leftBrow, FromEuler(0, 0, fields.leftBrowTilt + brow), share);
    Ease(fields.rightBrow, FromEuler(0, 0, fields.rightBrowTilt - brow), share);
}
}

void MoveFace(const Fields& fields, const FigureClock& clock, const Mood& mood)
{
    const bool isSeen = IsFaceSeen(fields);
    if (fields.face) fields.face->SetActive(isSeen);
    if (!isSeen) return;

    const double time = fields.inspectionSelected ? clock.RealPhase : clock.Phase;
    const double sinceBlink = time - std::floor(time / mood.BlinkPeriod) * mood.BlinkPeriod;
    const bool isClosed = mood.IsAsleep || sinceBlink < mood.BlinkSeconds;
    MoveEyes(fields, mood, isClosed);
    MoveIrises(fields, clock, time, isClosed, mood.IsWorried);
    MoveBrowsAndMouth(fields, mood, fields.inspectionSelected ? clock.RealSeconds : clock.Seconds);
}
}
