#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/world/RoofRoomSystem.h"

#include <vector>

// The colour of one built roof tells how well it shelters. Its planks open above whoever stands below, and above the
// building that the player has selected. It stands on posts where no other roof carries it on, and neither roof nor
// plan is drawn where a building would stick out through it.
namespace Engine
{
class MeshRenderer;
}

namespace Vantreth
{
class VantrethGame;

class RoofTileVisual final : public Component
{
public:
    void Configure(VantrethGame& owner, int id, bool plan);
    void RefreshStatus();
    void OnUpdate() override;

private:
    bool IsSomebodyBelow() const;
    bool IsCarriedOn(const SceneObject& post) const;

    Handle<VantrethGame> game;
    // Parts of the same model, which end with it.
    std::vector<MeshRenderer*> roofRenderers;
    std::vector<MeshRenderer*> plankRenderers;
    std::vector<SceneObject*> posts;
    int tileId = 0;
    bool isPlan = false;
    double nextVisibilityCheck = 0;
    // None yet.
    RoofCoverageKind lastCoverage{-1};
};
}
