#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/models/ModelMeshes.h"
#include "game/look/VantrethPalette.h"

#include <string_view>

// How the models of buildings are put together: parts with a shape, a place and a paint. Each part is an object of its
// own, since others find parts by their names: roofs and walls make way for whoever stands behind them, windows are lit
// at night, crops grow. So whatever rests on a roof or hangs on a wall has that word in its name.
//
// A model stands on the ground at y = 0, and its front faces -z.
namespace Vantreth
{
enum class Cover
{
    Plain,
    Shingles,
    Boards,
    Canvas
};

// The key names the one material that all parts with this paint share.
struct Paint
{
    std::string_view Key;
    Engine::Color Color;
    Vantreth::Cover Cover = Cover::Plain;
};

Engine::Material& MaterialOf(const Paint& paint);

// Without a collider: a building is touched as a whole. Degrees turn about z first, then x, then y. What stands upright
// on the ground is lengthened down into it, since the land rises and falls a little under every building.
MeshRenderer& AddPart(SceneObject& parent, std::string_view name, Engine::Mesh& mesh, const Paint& paint,
                      const Vector3& position, const Vector3& scale, const Vector3& degrees = Vector3(0));

// The body of a house: an object that only holds its walls, which make way by that word.
void AddBody(SceneObject& parent, std::string_view name, std::string_view wallName, const Paint& paint,
             const Vector3& position, const Vector3& scale);

// A slope of a roof: so long from the eaves up to the ridge, so thick, so long along the ridge. It rises towards +x by
// the pitch, and then all is turned about the vertical.
MeshRenderer& AddSlope(SceneObject& parent, std::string_view name, const Paint& paint, const Vector3& position,
                       const Vector3& size, float pitch, float turn);
}
