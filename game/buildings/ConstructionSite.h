#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"

#include <string>

// What stands in place of a building that is being built: a pegged-out ground plan, the materials beside it, then
// foundation, walls and roof in scaffolding, and a badge that names the stage. Its building owns it and tells it how
// far the work has come.
namespace Vantreth
{
class ConstructionBadge;

class ConstructionSite
{
public:
    ConstructionSite(SceneObject& building, BuildingKind kind);
    // Takes everything away.
    ~ConstructionSite();
    ConstructionSite(const ConstructionSite&) = delete;
    ConstructionSite& operator=(const ConstructionSite&) = delete;

    // How far the work is, and the share of the materials that has arrived, each 0..1.
    void Show(float progress, float supplied);

    // Such as "FRAME  50%".
    static std::string StatusText(float progress, float supplied);

private:
    void CreatePlan(float halfWidth, float halfDepth);
    void CreatePile(float halfWidth, float halfDepth);
    void CreateFrame(float halfWidth, float halfDepth);

    Handle<SceneObject> root;
    // Groups and parts below the root.
    SceneObject* materialPile = nullptr;
    SceneObject* foundationFrame = nullptr;
    SceneObject* wallFrame = nullptr;
    SceneObject* roofFrame = nullptr;
    ConstructionBadge* badge = nullptr;
};
}
