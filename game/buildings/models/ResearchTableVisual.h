#pragma once

#include "engine/core/Component.h"
#include "engine/math/Rotation.h"
#include "game/Engine.h"

// The quill of a research table writes, and its lamp pulses, while the colony studies something. It stands on the
// model.
namespace Vantreth
{
class ResearchTableVisual final : public Component
{
public:
    // Once, after the model was made.
    void Configure();
    void OnUpdate() override;

private:
    // Parts of the model, which end with it.
    SceneObject* quill = nullptr;
    SceneObject* glow = nullptr;
    Vector3 quillPlace{0, 0, 0};
    Quaternion quillRotation{1, 0, 0, 0};
    Vector3 glowScale{1, 1, 1};
};
}
