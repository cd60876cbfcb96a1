#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/models/ModelParts.h"

// Where a building's door is, so that threshold, step and mat lie before it; and the windows that its plain sides have.
namespace Vantreth
{
struct Entrance
{
    float X;
    // The outside of the wall, and of what it stands on.
    float WallZ;
    float EdgeZ;
    float FloorY;
};

Entrance EntranceOf(BuildingKind kind);

// By day; at night all windows are warm.
constexpr Paint DayWindow{"BuildingWindowDay", Hex("79A9B2")};

// Of upright boards, so wide, high and thick, with its outside towards -z.
MeshRenderer& AddDoor(SceneObject& parent, const char* name, const Paint& boards, const Vector3& middle,
                      const Vector3& size);

// On the outside of a wall, in a timber frame; 0 degrees look towards -z.
void AddWallWindow(SceneObject& root, const char* name, const Vector3& middle, const Vector2& size, float degrees,
                   const Paint& timber);
}
