#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <cstdint>

// Dresses the land with small things that have no rules of their own: grass, flowers, ferns, logs, pebbles, tracks,
// reeds, lilies and glints on the water. The seed and the trees and stones that stand decide all of it, so nothing is
// saved. All that stands still ends in a few surfaces.
namespace Engine
{
class SceneObject;
}

namespace Vantreth
{
class WaterSurface;
class WorldGrid;
class WorldTile;

struct WorldDecorationFactory
{
    static constexpr int FullDetailRadius = 20;
    static constexpr int OuterFrontierDetailPercent = 4;

    // Returns "Ground Details", now a child of the world's object.
    static SceneObject& Create(const WorldGrid& world, const WaterSurface& water, int seed);

    // Everywhere near the centre, sparsely in the outer frontier.
    static bool ShouldCreateDetailAt(int x, int z, int center, int worldSeed);

    enum class ShoreAccent
    {
        Reeds,
        Lilies,
        Glint
    };
    static ShoreAccent ShorelineAccentKindForTile(int x, int z, int worldSeed);
    // Zero without dry land beside the tile, or with land on opposite sides only.
    static Vector3 DryShoreDirection(const WorldGrid& world, const WorldTile& waterTile);
    static Vector3 AquaticShoreOffset(const Vector3& directionTowardDryLand, float shoreInset, float lateralOffset);
};
}
