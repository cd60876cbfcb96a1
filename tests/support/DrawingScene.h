#pragma once

#include "engine/core/SceneObject.h"

// A small bay with a hut, a fire and two people: every kind of thing that can be drawn, in one view. For looking at,
// for driving and for measuring.
namespace Engine
{
struct DrawingScene
{
    // Everything hangs below the returned object, the camera included.
    static SceneObject& Build();
};
}
