#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"

#include <vector>

// The details that make a building's model tell what it is for, and that it is lived in: a painted sign, corner stones,
// trim, tools, lanterns. It lights the windows at night and lets a banner sway. It stands on the model, and only those
// with windows or a banner cost anything in a frame. BuildingSigns and BuildingDetails make the parts.
namespace Engine
{
class MeshRenderer;
}

namespace Vantreth
{
class BuildingAmbientVisual final : public Component
{
public:
    // Once, after the model was made.
    void Configure(BuildingKind kind);
    void OnUpdate() override;

private:
    void CreateShelterPorchIdentity();
    void CreateShelterWindowPlanter();
    void CreateArchitecturalTrim(BuildingKind kind);
    void CreateCraftedBuildingIdentity(BuildingKind kind);
    void CreateWorkshopRoofHardware();
    void CreateKitchenServingDetails();
    void CreateClinicRoofCraftsmanship();
    void CreateClinicLanterns();
    void CreateStockpileMarker();
    void CreateFarmDetails();
    void CreateWatchBanner();
    // The sign, and stones at the corners of what has walls.
    void CreateFrontierReadability(BuildingKind kind);
    void CreateFoundationCorners(BuildingKind kind);

    void CreateSmoke(const MeshRenderer& chimney);
    void RefreshLighting();

    std::vector<MeshRenderer*> windows;
    SceneObject* banner = nullptr;
    bool isLit = false;
    // Each banner sways in its own time.
    float animationOffset = 0;
    double nextLightingRefresh = 0;
};
}
