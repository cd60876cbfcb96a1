#include "game/surface/WaterGlint.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Rotation.h"

#include <cmath>

namespace Vantreth
{
void WaterGlint::Configure(float animationPhase)
{
    basePosition = Object().LocalPosition();
    phase = animationPhase;
}

void WaterGlint::OnUpdate()
{
    const float swing = static_cast<float>(std::sin(1.35 * Time::Scaled() + phase));
    Object().SetLocalPosition(basePosition + Vector3(0, 0.008f * swing, 0));
    Object().SetLocalRotation(FromEuler(0, 4 * swing, 0));
}
}
