#pragma once

#include "game/appearance/motion/Posture.h"

// How a figure presents itself: it turns to the player who has chosen it, and stands for its portrait with the weight
// on one leg. Both go on in a pause.
namespace Vantreth
{
constexpr float PortraitSpeed = 14;

BodyPose PortraitStance(const SettlerVisualRig::Fields& fields, double clock);
// Looks up into the camera. The young are less patient.
Quaternion PortraitHead(const SettlerVisualRig::Fields& fields, double clock);
Vector3 PortraitSway(const SettlerVisualRig::Fields& fields);

// Turned to the main camera, for a portrait a little past it; as it is without one.
Quaternion FacingCamera(const SettlerVisualRig::Fields& fields);
void RefreshSurface(SettlerVisualRig::Fields& fields);
void SizeSelectionBrackets(const SettlerVisualRig::Fields& fields, const FigureClock& clock);
// 1 at zoom 7 and closer, and larger from further away.
float SelectionIndicatorScale(float zoom);
}
