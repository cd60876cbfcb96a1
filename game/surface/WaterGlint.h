#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

// A ripple that bobs and turns a little on the water; it stands still during a pause.
namespace Vantreth
{
class WaterGlint final : public Component
{
public:
    // Remembers the present place. The phase is in radians.
    void Configure(float yaw, float animationPhase);
    void OnUpdate() override;

private:
    Vector3 basePosition{0, 0, 0};
    float yawDegrees = 0;
    float phase = 0;
};
}
