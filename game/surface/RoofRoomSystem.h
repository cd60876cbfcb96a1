#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// How well the built roofs shelter, and which of them close a room.
namespace Vantreth
{
class RoofRoomSystem : public Component
{
public:
    // A roof or a wall has changed.
    void Invalidate() {}
};
}
