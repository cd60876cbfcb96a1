#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/buildings/models/DoorSwing.h"

// The two leaves of a gate, which open for residents and for the visitor who waits outside. Only for the eye: a gate
// never stops anybody who may pass. It stands on the model.
namespace Vantreth
{
class WoodenGateVisual final : public Component
{
public:
    void Configure(SceneObject& left, SceneObject& right);
    bool IsOpen() const { return swing.IsOpen(); }
    void OnUpdate() override;

private:
    // Parts of the model, which end with it.
    SceneObject* leftLeaf = nullptr;
    SceneObject* rightLeaf = nullptr;
    DoorSwing swing{2.8f, 1.35f, true};
};
}
