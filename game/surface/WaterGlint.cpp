#include "game/surface/WaterGlint.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/math/Rotation.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
void WaterGlint::Configure(float yaw, float animationPhase)
{
    basePosition = Object().LocalPosition();
    yawDegrees = yaw;
    phase = animationPhase;
}

void WaterGlint::OnUpdate()
{
    const float swing = static_cast<float>(std::sin(1.35 * Time::Scaled() + phase));
    // Never thinner than a pixel and a half, else it would come and go.
    constexpr float thinnest = 0.014f, leastPixels = 1.5f;
    const Camera* camera = Camera::Main();
    const float wider = camera ? std::max(1.0f, leastPixels / (thinnest * camera->View().PixelsPerUnit)) : 1;
    Object().SetLocal(basePosition + Vector3(0, 0.008f * swing, 0), FromEuler(0, yawDegrees + 4 * swing, 0),
                      {1, wider, wider});
}
}
