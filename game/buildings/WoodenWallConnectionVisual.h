#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

// The palisade between a wooden wall and the pieces beside it: posts from its middle towards each neighbour. Two pieces
// share one post on the edge between them. It stands on the wall's finished model.
namespace Vantreth
{
class BuildingSystem;
class PlacedBuilding;

class WoodenWallConnectionVisual final : public Component
{
public:
    void Configure(BuildingSystem& owner, PlacedBuilding& wall);
    // Asked for every wall after any change of the town: does nothing as long as its own neighbours and its facing are
    // the same.
    void RefreshConnections();

    // The model has appeared; nobody sees a blueprint's.
    void OnStart() override { RefreshConnections(); }

private:
    void AlignShadow(int mask, int facing);
    void AddBranch(const Vector3& direction, int number, bool hasBoundaryPost);

    Handle<BuildingSystem> owner;
    Handle<PlacedBuilding> building;
    // Part of the model, which ends with it.
    SceneObject* connections = nullptr;
    // The neighbours and the facing for which it was built.
    int shownMask = -1;
    int shownGates = 0;
    int shownFacing = 0;
};
}
