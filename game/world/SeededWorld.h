#pragma once

#include "game/economy/ResourceKind.h"
#include "game/world/GridPosition.h"
#include "game/world/TerrainKind.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>

// What a colony's seed says about its land: the ground of every tile and the trees and stones that grow wild. A save
// keeps only the seed, so nothing here may ever give another answer, on any build or processor: single precision, no
// library functions but the square root. Stands alone, without scene or drawing.
namespace Vantreth
{
struct SeededResource
{
    ResourceKind Kind;
    int Amount;
};

class SeededWorld
{
public:
    static constexpr int Size = 60;
    static constexpr int Center = Size / 2;
    static constexpr int TileCount = Size * Size;
    static constexpr int MinimumInlandWaterRegionTiles = 9;
    static constexpr float StarterMeadowMinimumRadius = 4.1f;
    static constexpr float StarterMeadowMaximumRadius = 5.0f;

    // Row by row: the tile (x, z) is entry x + z * Size.
    using Terrain = std::array<TerrainKind, TileCount>;

    static Terrain Generate(int seed);

    // The wild tree or stone of a tile, if it has one. It depends on no other tile.
    static std::optional<SeededResource> ResourceAt(int seed, int x, int z, TerrainKind terrain);

    static std::uint32_t ResourceHashForTile(int seed, int relativeX, int relativeZ);

    // The ragged disc of open ground on which every colony begins.
    static float StarterMeadowRadiusAt(int x, int z, int center, int seed);
    static bool IsStarterMeadowTile(int x, int z, int center, int seed);

    static float TileSurfaceHeight(int seed, int x, int z, TerrainKind terrain);

    // Ponds with fewer tiles become grass. Water that reaches the edge of the map stays.
    static void RemoveUndersizedInlandWaterRegions(std::span<TerrainKind> terrain, int size, int minimumTiles);
};
}
