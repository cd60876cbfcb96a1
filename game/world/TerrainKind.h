#pragma once

// What ground a tile has. It follows from the colony's seed and never changes.
namespace Vantreth
{
enum class TerrainKind : int
{
    Grass = 0,
    Fertile = 1,
    Forest = 2,
    Rock = 3,
    ShallowWater = 4,
    DeepWater = 5,
    Ruins = 6
};

constexpr bool IsWaterTerrain(TerrainKind terrain)
{
    return terrain == TerrainKind::ShallowWater || terrain == TerrainKind::DeepWater;
}
}
