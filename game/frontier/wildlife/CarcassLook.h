#pragma once

#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

// What a defeated animal looks like: a bundle in its hide, with tied legs and a cloth around it, ready to be carried
// away. It lies along x on the ground.
namespace Engine
{
class SceneObject;
}

namespace Vantreth
{
// Tied up it is shorter than it was alive.
constexpr float CarcassSizeOf(WildlifeKind kind)
{
    return IsHostile(kind) ? 0.9f : kind == WildlifeKind::Deer ? 0.8f : 0.45f;
}

// Below the parent, with its shadow and the mark of fresh game above it.
SceneObject& BuildCarcass(WildlifeKind kind, SceneObject& parent);
}
