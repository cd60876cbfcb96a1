#pragma once

#include "game/Engine.h"

// What the ground looks like from near, painted once: the shader of the land lays it over the colours of the tiles,
// which alone tell grass from stone. It repeats every eight tiles.
//
// Red holds blades of grass, green gravel, blue soft clouds that give drifts of snow their shape; each around a half.
// Alpha is 0, which tells it from no picture at all.
namespace Engine
{
class Texture;
}

namespace Vantreth
{
struct GroundPattern
{
    static constexpr int Size = 512;

    // Painted now if nobody has prepared it.
    static const Engine::Texture& Picture();
    // A third of it, so that a frame can carry it. Nothing is left to do after the third time.
    static void PaintNext();
};
}
