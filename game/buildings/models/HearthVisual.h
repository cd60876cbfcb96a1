#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

// A hearth's fire. It burns as long as the colony's fuel lasts and lights what stands around it, also while the game is
// paused. It stands on the model.
namespace Engine
{
class Light;
}

namespace Vantreth
{
class HearthVisual final : public Component
{
public:
    // Once, after the model was made.
    void Configure();
    void OnUpdate() override;

private:
    void ShowBurning(bool burns);

    // Parts of the model, which end with it.
    SceneObject* flames = nullptr;
    SceneObject* glow = nullptr;
    SceneObject* smoke = nullptr;
    Light* firelight = nullptr;
    Vector3 glowScale{1, 1, 1};
    // Neighbouring fires flicker each in its own time.
    float phase = 0;
    bool isBurning = true;
};
}
