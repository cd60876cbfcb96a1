#pragma once

#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"

namespace Engine
{
class SceneObject;
}

namespace Vantreth
{
// Gives a complete model what moves in it: fire, doors, sleepers, a quill. Last of all, since it looks for parts.
void AddBuildingLife(BuildingKind kind, SceneObject& model);
}
