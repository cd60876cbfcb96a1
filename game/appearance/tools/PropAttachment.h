#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Bounds.h"
#include "game/Engine.h"

#include <string>
#include <string_view>

// Puts a model of a tool or weapon into a hand or on a back: upright, as long as it should be, and gripped where it
// should be. What the model's own size is, and along which axis it lies, does not matter.
namespace Engine
{
class Material;
}

namespace Vantreth
{
// The grip is a share of the length, from the lower end. A missing model leaves the root empty, is told once in the log
// and answers false. Without a material the model keeps its own.
bool AttachImportedProp(SceneObject& toolRoot, const std::string& resourcePath, std::string_view visualName,
                        float targetLength, float gripFraction, Material* overrideMaterial = nullptr);
bool AttachImportedEquipmentProp(SceneObject& propRoot, const std::string& resourcePath, std::string_view visualName,
                                 float targetLength, float gripFraction);
// Gripped near the end, in the one material of all work tools, if that has come with the program.
bool AttachImportedWorkTool(SceneObject& toolRoot, const std::string& resourcePath, std::string_view visualName,
                            float targetLength);

// What all renderers of the visual fill, hidden ones included, in another object's space. Empty without any.
Bounds CalculateLocalRendererBounds(const SceneObject& relativeTo, const SceneObject& visual);

// The tools that come with the program: each is made when it is first asked for.
void RegisterToolModels();
}
