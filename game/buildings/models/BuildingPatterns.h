#pragma once

#include "game/Engine.h"

// What plain shapes are painted with: small pictures, made in code at first use, that multiply the colour of a part.
// Each covers a face of about one unit.
namespace Engine
{
class Texture;
}

namespace Vantreth
{
struct BuildingPatterns
{
    // Staggered rows, the lowest at the picture's first row.
    static const Engine::Texture& Shingles();
    // Upright, side by side.
    static const Engine::Texture& Boards();
    // Lengths of cloth, sewn together.
    static const Engine::Texture& Canvas();
};
}
