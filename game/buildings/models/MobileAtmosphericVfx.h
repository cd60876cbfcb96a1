#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <string_view>

// Fire, embers, smoke and firelight on the ground, each a small effect below the object that it belongs to.
namespace Engine
{
class ParticleSystem;
class SceneObject;
}

namespace Vantreth
{
struct MobileAtmosphericVfx
{
    // Of a hearth or, thicker and higher, of a chimney. None while nothing is made of it.
    static ParticleSystem* CreateSmokePlume(SceneObject& parent, std::string_view name, const Vector3& localPosition,
                                            bool chimney);
};
}
