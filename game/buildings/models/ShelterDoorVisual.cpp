/*
 * Turns the door's pivot about its upright axis whenever the swing's Advance returns true.
 */
#include "game/buildings/models/ShelterDoorVisual.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Rotation.h"

namespace Vantreth
{
void ShelterDoorVisual::OnUpdate()
{
    if (swing.Advance(Object().Position())) doorPivot->SetLocalRotation(FromEuler(0, -swing.Degrees(), 0));
}
}
