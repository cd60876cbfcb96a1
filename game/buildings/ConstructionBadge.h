#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "game/Engine.h"

#include <string>

// What stands above a construction site: how far it has come, in words and as a bar. Its letters are as large as those
// of names from wherever one looks. It does not cover whoever builds behind the site, and all names make room for it.
namespace Engine
{
class Camera;
}

namespace Vantreth
{
class ConstructionBadge final : public Component
{
public:
    // Hangs from the site, which hangs from its building.
    static ConstructionBadge& Create(SceneObject& site);

    void Show(const std::string& text, float progress);

    void OnAfterFrame() override;
    // Before the names.
    int AfterFrameOrder() const override { return 190; }

private:
    float RoomForBuilder(const Camera& camera, const Vector3& place) const;

    Handle<SceneObject> back, fill;
    float lift = 0;
};
}
