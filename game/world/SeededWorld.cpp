#include "game/world/SeededWorld.h"

#include "engine/math/Noise.h"
#include "engine/math/SeededRandom.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Vantreth
{
namespace
{
float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

// Two colonies out of a billion share these offsets; what else differs comes from the seed itself.
struct NoiseOffset
{
    float X, Z;
};

TerrainKind TerrainAt(int seed, NoiseOffset offset, int x, int z)
{
    constexpr int last = SeededWorld::Size - 1;
    constexpr int center = SeededWorld::Center;
    const int edge = std::min({x, z, last - x, last - z});
    if (edge == 0) return TerrainKind::DeepWater;
    if (edge == 1) return TerrainKind::ShallowWater;
    // One tree and one stone within reach of the first steps.
    if (x == center + 3 && z == center) return TerrainKind::Forest;
    if (x == center - 3 && z == center) return TerrainKind::Rock;

    const float dx = static_cast<float>(x - center + 21);
    const float dz = static_cast<float>(z - center + 21);
    if (SeededWorld::IsStarterMeadowTile(x, z, center, seed))
    {
        const float s = static_cast<float>(seed);
        const float richness = Engine::Noise((dx + s * 0.0091f) * 0.34f, (dz - s * 0.0127f) * 0.34f);
        return richness > 0.6f ? TerrainKind::Fertile : TerrainKind::Grass;
    }

    const float height = Engine::Noise((dx + offset.X) * 0.105f, (dz + offset.Z) * 0.105f);
    const float growth = Engine::Noise((dx - offset.Z) * 0.083f, (dz + offset.X) * 0.083f);
    const float remains = Engine::Noise((offset.X * 0.25f + dx) * 0.23f, (dz + offset.Z * 0.25f) * 0.23f);
    if (height < 0.27f) return height < 0.21f ? TerrainKind::DeepWater : TerrainKind::ShallowWater;
    if (height > 0.73f) return TerrainKind::Rock;
    if (remains > 0.82f && height > 0.45f) return TerrainKind::Ruins;
    if (growth > 0.54f) return TerrainKind::Forest;
    if (height < 0.56f && growth > 0.47f) return TerrainKind::Fertile;
    return TerrainKind::Grass;
}
}

SeededWorld::Terrain SeededWorld::Generate(int seed)
{
    Engine::SeededRandom random(seed);
    const int offsetX = random.Next(-10000, 10000);
    const int offsetZ = random.Next(-10000, 10000);
    const NoiseOffset offset{static_cast<float>(offsetX), static_cast<float>(offsetZ)};

    Terrain terrain;
    for (int z = 0; z < Size; ++z)
        for (int x = 0; x < Size; ++x) terrain[x + z * Size] = TerrainAt(seed, offset, x, z);
    RemoveUndersizedInlandWaterRegions(terrain, Size, MinimumInlandWaterRegionTiles);
    return terrain;
}

std::optional<SeededResource> SeededWorld::ResourceAt(int seed, int x, int z, TerrainKind terrain)
{
    const std::uint32_t hash = ResourceHashForTile(seed, x - Center, z - Center);
    const double roll = (hash & 0xFFFFFFu) / 16777216.0;
    const int amount = 12 + static_cast<int>((hash >> 24) % 7);
    if ((terrain == TerrainKind::Forest && roll < 0.84) || (x == Center + 3 && z == Center))
        return SeededResource{ResourceKind::Wood, amount};
    if ((terrain == TerrainKind::Rock && roll < 0.72) || (x == Center - 3 && z == Center))
        return SeededResource{ResourceKind::Stone, amount};
    return std::nullopt;
}

std::uint32_t SeededWorld::ResourceHashForTile(int seed, int relativeX, int relativeZ)
{
    std::uint32_t a = static_cast<std::uint32_t>(seed) * 747796405u +
                      static_cast<std::uint32_t>(relativeZ) * 1181783497u -
                      static_cast<std::uint32_t>(relativeX) * 1403630843u + 277803737u;
    a ^= a >> 16;
    a *= 0x85EBCA77u;
    a ^= a >> 13;
    a *= 0xC2B2AE3Du;
    return a ^ (a >> 16);
}

float SeededWorld::StarterMeadowRadiusAt(int x, int z, int center, int seed)
{
    const float rx = static_cast<float>(x - center);
    const float rz = static_cast<float>(z - center);
    const float s = static_cast<float>(seed);
    const float broad = Engine::Noise((s * 0.0061f + rx) * 0.29f, (rz - s * 0.0047f) * 0.29f);
    const float fine = Engine::Noise((rx - s * 0.0029f) * 0.57f + 19.3f, (rz + s * 0.0037f) * 0.57f + 7.1f);
    const float share = Clamp01(broad * 0.72f + fine * 0.28f);
    return StarterMeadowMinimumRadius + (StarterMeadowMaximumRadius - StarterMeadowMinimumRadius) * share;
}

bool SeededWorld::IsStarterMeadowTile(int x, int z, int center, int seed)
{
    const float rx = static_cast<float>(x - center);
    const float rz = static_cast<float>(z - center);
    return StarterMeadowRadiusAt(x, z, center, seed) >= std::sqrt(rx * rx + rz * rz);
}

float SeededWorld::TileSurfaceHeight(int seed, int x, int z, TerrainKind terrain)
{
    if (terrain == TerrainKind::ShallowWater) return -0.07f;
    if (terrain == TerrainKind::DeepWater) return -0.13f;
    const float s = static_cast<float>(seed);
    const float rise = Clamp01(
        Engine::Noise((s * 0.019f + static_cast<float>(x)) * 0.18f, (static_cast<float>(z) - s * 0.023f) * 0.18f));
    const float height = -0.015f + 0.085f * rise;
    return terrain == TerrainKind::Rock || terrain == TerrainKind::Ruins ? height + 0.045f : height;
}

void SeededWorld::RemoveUndersizedInlandWaterRegions(std::span<TerrainKind> terrain, int size, int minimumTiles)
{
    std::vector<bool> visited(terrain.size());
    std::vector<int> region;
    for (int first = 0; first < static_cast<int>(terrain.size()); ++first)
    {
        if (visited[first] || !IsWaterTerrain(terrain[first])) continue;
        visited[first] = true;
        region.assign(1, first);
        bool reachesEdge = false;
        for (std::size_t next = 0; next < region.size(); ++next)
        {
            const int tile = region[next];
            const int x = tile % size, z = tile / size;
            if (x == 0 || z == 0 || x == size - 1 || z == size - 1) reachesEdge = true;
            const auto visit = [&](bool exists, int neighbour) {
                if (!exists || visited[neighbour] || !IsWaterTerrain(terrain[neighbour])) return;
                visited[neighbour] = true;
                region.push_back(neighbour);
            };
            visit(x + 1 < size, tile + 1);
            visit(x > 0, tile - 1);
            visit(z + 1 < size, tile + size);
            visit(z > 0, tile - size);
        }
        if (reachesEdge || static_cast<int>(region.size()) >= minimumTiles) continue;
        for (const int tile : region) terrain[tile] = TerrainKind::Grass;
    }
}
}
