#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"

namespace Vantreth
{
struct VantrethVisualUtility
{
    static constexpr float SoftShadowOpacity = 0.34f;

    // A soft dark patch on the ground under a resident, an animal or a thing; the size runs along the parent's x and z.
    // The higher the thing, the farther the sun draws its shadow. None without a parent or without the shader for it.
    static SceneObject* CreateSoftShadow(SceneObject* parent, const Vector3& position, const Vector2& size,
                                         float height = 1);
    // On snow all of them are lighter and blue; from 0 to 1.
    static void LaySnow(float cover);
};
}
