#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// Shows that somebody sleeps in a Shelter: a warm window, and a Z or two over the roof. It stands on the model.
namespace Vantreth
{
class PlacedBuilding;

class ShelterOccupancyVisual final : public Component
{
public:
    // Once, after the model was made.
    void Configure();
    // As counted last.
    int SleepingOccupantCount() const { return sleepingOccupants; }
    void OnUpdate() override;

private:
    void CreateZ(float x, float y, float width);
    int CountSleepers() const;
    void ShowOccupied(bool occupied);

    // Parts of the model, which end with it.
    SceneObject* windowGlow = nullptr;
    SceneObject* indicator = nullptr;
    int sleepingOccupants = 0;
    bool isOccupied = true;
    double nextRefresh = 0;
};
}
