#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Rotation.h"
#include "game/Engine.h"

#include <string_view>

// The few steps in which every piece of a figure is made. No piece can be hit by a tap; the figure as a whole can.
namespace Engine
{
class Material;
class Mesh;
}

namespace Vantreth
{
SceneObject& CreatePivot(std::string_view name, SceneObject& parent, const Vector3& position);

SceneObject& CreatePart(std::string_view name, SceneObject& parent, Mesh& mesh, const Vector3& position,
                        const Vector3& scale, Material& material, const Vector3& degrees = Vector3(0));

// Both hang from their pivot; the answer is the joint in the middle.
SceneObject& CreateLeg(SceneObject& pivot, float legLength, float width, Material& trousers, Material& boots);
SceneObject& CreateArm(SceneObject& pivot, float armLength, float width, Material& sleeve, Material& skin,
                       bool leftSide);
}
