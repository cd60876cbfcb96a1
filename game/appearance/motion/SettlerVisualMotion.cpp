#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/appearance/motion/Figures.h"
#include "game/appearance/motion/Portrait.h"

// What every figure does in a frame. Whose it is decides about the rest.
namespace Vantreth
{
void SettlerVisualRig::OnUpdate()
{
    if (!fields->modelRoot) return;
    // The light of a portrait ends with it.
    if (fields->focusedPortraitSurfaceActive && !IsFocusedInspectionActive()) RefreshSurface(*fields);
    if (fields->agent) UpdateResident(*fields);
    else if (fields->externalPresentation) UpdateStranger(*fields);
    else UpdateChild(*fields);
}

void Settle(SettlerVisualRig::Fields& fields, const FigureClock& clock, const Stance& stance)
{
    const bool isWatched = fields.inspectionSelected || Time::Unscaled() < fields.focusedInspectionUntil;
    const float seconds = stance.InPortrait ? clock.RealSeconds : clock.Seconds;
    fields.isCalm = stance.IsCalm;
    TakePose(fields, stance.Pose, seconds);
    const Vector3 sway = stance.InPortrait ? PortraitSway(fields) : fields.facing * Vector3(0, 0, stance.Ahead);
    fields.sway = Blend(fields.sway, sway, ShareOfWay(stance.InPortrait ? 14 : 5, seconds));

    if (stance.IsCalm && isWatched) TurnTo(fields, FacingCamera(fields), ShareOfWay(9, clock.RealSeconds));
    else if (!fields.lastSleepingPose)
        // Nobody jumps out of bed.
        TurnTo(fields, FromEuler(0, stance.Pose.Turn, 0), ShareOfWay(9 * (1 - fields.lying), clock.Seconds));

    if (stance.InPortrait) Ease(fields.head, PortraitHead(fields, clock.RealPhase), ShareOfWay(9, clock.RealSeconds));
    else Ease(fields.head, FromEuler(stance.Head), ShareOfWay(12, clock.Seconds));
}
}
