#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/world/RoofRoomSystem.h"

#include <vector>

// The colour of one built roof tells how well it shelters. Its planks open above whoever stands below, and above the
// building that the player has selected.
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

    Handle<VantrethGame> game;
    // Parts of the same model, which end with it.
    std::vector<MeshRenderer*> roofRenderers;
    std::vector<MeshRenderer*> plankRenderers;
    int tileId = 0;
    bool isPlan = false;
    double nextVisibilityCheck = 0;
    // None yet.
    RoofCoverageKind lastCoverage{-1};
};
}
