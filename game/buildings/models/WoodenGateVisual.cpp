/*
 * Turns both leaves by the same angle in opposite directions whenever Advance returns true.
 * Configure must run before the first OnUpdate, which uses both.
 */
#include "game/buildings/models/WoodenGateVisual.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Rotation.h"

namespace Vantreth
{
void WoodenGateVisual::Configure(SceneObject& left, SceneObject& right)
{
    leftLeaf = &left;
    rightLeaf = &right;
}

void WoodenGateVisual::OnUpdate()
{
    if (!swing.Advance(Object().Position())) return;
    leftLeaf->SetLocalRotation(FromEuler(0, -swing.Degrees(), 0));
    rightLeaf->SetLocalRotation(FromEuler(0, swing.Degrees(), 0));
}
}
