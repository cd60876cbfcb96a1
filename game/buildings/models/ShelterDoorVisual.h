#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/buildings/models/DoorSwing.h"

// A Shelter's door, which opens for residents who come to its house. It stands on the model.
namespace Vantreth
{
class ShelterDoorVisual final : public Component
{
public:
    void Configure(SceneObject& pivot) { doorPivot = &pivot; }
    void OnUpdate() override;

private:
    // Part of the model, which ends with it.
    SceneObject* doorPivot = nullptr;
    DoorSwing swing{2.5f, 1.15f, false};
};
}
