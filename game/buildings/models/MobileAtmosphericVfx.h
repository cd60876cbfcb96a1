#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <string_view>

// Fire, embers, smoke and firelight on the ground, each a small effect below the object that it belongs to. Few
// particles do, so that a whole town can burn and smoke on a phone; and since they run on real time, it goes on while
// the game is paused.
namespace Engine
{
class ParticleSystem;
class SceneObject;
}

namespace Vantreth
{
struct MobileAtmosphericVfx
{
    // The tongues of a fire, or the small bright ones at its heart.
    static ParticleSystem& CreateFlameLayer(SceneObject& parent, std::string_view name, bool isCore);
    static ParticleSystem& CreateEmbers(SceneObject& parent);
    // Of a hearth or, thicker and higher, of a chimney.
    static ParticleSystem& CreateSmokePlume(SceneObject& parent, std::string_view name, const Vector3& localPosition,
                                            bool chimney);
    static SceneObject& CreateGroundGlow(SceneObject& parent);
};
}
