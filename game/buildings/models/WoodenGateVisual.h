#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/buildings/models/DoorSwing.h"

// The two leaves of a gate, which open for whoever may pass. Only for the eye: attackers have to break a gate also
// while it stands open for somebody else. It stands on the model.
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
