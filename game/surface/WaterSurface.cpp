#include "game/surface/WaterSurface.h"

#include "engine/math/Noise.h"
#include "engine/math/Numbers.h"
#include "game/look/VantrethPalette.h"
#include "game/surface/GroundSurface.h"
#include "game/world/TileMap.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr int Size = SeededWorld::Size;
constexpr int Subdivisions = GroundSurface::Subdivisions;
constexpr int VerticesPerRow = GroundSurface::VerticesPerRow;
constexpr int CornersPerRow = Size + 1;

constexpr float MaximumCoastalWaterBlend = 0.44f;
constexpr float WaterInteriorDepthFull = 1.25f;
constexpr float LeastDepthBlend = 0.3f;
constexpr float MaximumInteriorDepthBlend = 0.82f;
constexpr int WaterDepthSearchRadius = 4;
constexpr float WinterWaterTintStrength = 0.12f;
constexpr float LeastWetness = 0.1f;

constexpr int OceanSubdivisions = 8;
constexpr float OceanHalfExtent = WorldGrid::SurroundingOceanHalfExtent;
constexpr float OceanHeight = -0.118f;
// Before the edge of the map its water turns into the ocean, or a straight seam would show.
constexpr float OceanBlendReach = 2;

constexpr Color CoastalWater = Hex("4D8F99");
constexpr Color WinterWater = Hex("93C4CE");

Color Brighten(const Color& color, float factor)
{
    return {Clamp01(color.R * factor), Clamp01(color.G * factor), Clamp01(color.B * factor), color.A};
}

Color SeasonalWaterColor(TerrainKind terrain, SeasonKind season)
{
    const Color color = terrain == TerrainKind::DeepWater ? VantrethPalette::DeepWater : VantrethPalette::Water;
    return season == SeasonKind::Winter ? Blend(color, WinterWater, WinterWaterTintStrength) : color;
}

// The four corners are equally far from each other; shares 0..1.
Color BlendCorners(const std::vector<Color>& corners, int corner, float across, float along)
{
    // On an edge of the map the farther corner does not exist and does not count.
    const int right = across > 0 ? 1 : 0, up = along > 0 ? CornersPerRow : 0;
    const auto at = [&](int index) -> const Color& { return corners[static_cast<std::size_t>(index)]; };
    return Blend(Blend(at(corner), at(corner + right), across), Blend(at(corner + up), at(corner + up + right), across),
                 along);
}

// 1 on the edge of the map.
float OceanShare(float gridX, float gridZ)
{
    const float inside = std::min({gridX, gridZ, static_cast<float>(Size) - gridX, static_cast<float>(Size) - gridZ});
    return SmoothStep(1 - inside / OceanBlendReach);
}

Color Shade(const Color& surface, const Color& deep, float depth, float brightness)
{
    return Brighten(Blend(surface, deep, Blend(LeastDepthBlend, MaximumInteriorDepthBlend, depth)), brightness)
        .WithAlpha(depth);
}
}

WaterSurface::WaterSurface(int seed, const SeededWorld::Terrain& terrain, const GroundSurface& ground)
    : seed(seed), terrain(terrain), ground(ground), cornerHeights(ground.WaterLevels())
{
    const float s = static_cast<float>(seed);
    for (int z = 0; z < Size; ++z)
        for (int x = 0; x < Size; ++x)
            tileBrightness.push_back(0.9f + 0.18f * Clamp01(Noise((static_cast<float>(x) + 0.021f * s) * 0.27f,
                                                                  (static_cast<float>(z) - 0.016f * s) * 0.27f)));
    CreateShape();
}

bool WaterSurface::IsWater(int x, int z) const
{
    return TileMap::Contains({x, z}) && IsWaterTerrain(terrain[static_cast<std::size_t>(x + z * Size)]);
}

// The ocean goes on beyond the map.
bool WaterSurface::IsWet(int x, int z) const { return !TileMap::Contains({x, z}) || IsWater(x, z); }

// ---- Shape

void WaterSurface::CreateShape()
{
    std::vector<int> numbers(static_cast<std::size_t>(GroundSurface::VertexCount), -1);
    const auto vertexAt = [&](int column, int row) {
        int& number = numbers[static_cast<std::size_t>(row * VerticesPerRow + column)];
        if (number >= 0) return static_cast<std::uint32_t>(number);
        number = static_cast<int>(positions.size());

        const float x = static_cast<float>(column) / Subdivisions, z = static_cast<float>(row) / Subdivisions;
        positions.emplace_back(x - Size * 0.5f, HeightAt(x, z), z - Size * 0.5f);
        const int cornerX = column / Subdivisions, cornerZ = row / Subdivisions;
        vertices.push_back({cornerX + cornerZ * CornersPerRow, x - static_cast<float>(cornerX),
                            z - static_cast<float>(cornerZ), Depth(x, z), Brightness(x, z), OceanShare(x, z)});
        return static_cast<std::uint32_t>(number);
    };

    for (int row = 0; row + 1 < VerticesPerRow; ++row)
        for (int column = 0; column + 1 < VerticesPerRow; ++column)
        {
            // The water goes on below the banks; where they rise from it, there the shore is.
            const float x = (static_cast<float>(column) + 0.5f) / Subdivisions;
            const float z = (static_cast<float>(row) + 0.5f) / Subdivisions;
            if (ground.WetnessAt(x, z) < LeastWetness) continue;
            const std::uint32_t a = vertexAt(column, row), b = vertexAt(column + 1, row);
            const std::uint32_t c = vertexAt(column, row + 1), d = vertexAt(column + 1, row + 1);
            ground.AddQuad(triangles, column, row, {a, b, c, d});
        }
}

float WaterSurface::HeightAt(float gridX, float gridZ) const
{
    return GroundSurface::BlendCorners(cornerHeights, gridX, gridZ);
}

// ---- Colours

Color WaterSurface::TileColor(int x, int z, SeasonKind season) const
{
    const std::size_t tile = static_cast<std::size_t>(x + z * Size);
    return Brighten(SeasonalWaterColor(terrain[tile], season), tileBrightness[tile]);
}

Color WaterSurface::CornerColor(int x, int z, SeasonKind season) const
{
    Vector3 sum(0);
    int wet = 0, dry = 0, shallow = 0;
    for (const GridPosition tile : {GridPosition{x - 1, z - 1}, {x, z - 1}, {x - 1, z}, {x, z}})
    {
        if (!TileMap::Contains(tile)) continue;
        if (!IsWater(tile.X, tile.Z))
        {
            ++dry;
            continue;
        }
        ++wet;
        if (terrain[static_cast<std::size_t>(tile.X + tile.Z * Size)] == TerrainKind::ShallowWater) ++shallow;
        const Color color = TileColor(tile.X, tile.Z, season);
        sum += Vector3(color.R, color.G, color.B);
    }
    if (wet == 0) return CoastalWater;
    sum /= static_cast<float>(wet);
    const Color mean(sum.x, sum.y, sum.z);
    if (shallow == 0 || dry == 0) return mean;
    return Blend(mean, CoastalWater,
                 MaximumCoastalWaterBlend * static_cast<float>(dry) / static_cast<float>(dry + wet));
}

float WaterSurface::DistanceToLand(float gridX, float gridZ) const
{
    const int middleX = FloorToInt(gridX), middleZ = FloorToInt(gridZ);
    float least = 25;
    for (int z = middleZ - WaterDepthSearchRadius; z <= middleZ + WaterDepthSearchRadius; ++z)
        for (int x = middleX - WaterDepthSearchRadius; x <= middleX + WaterDepthSearchRadius; ++x)
        {
            if (IsWet(x, z)) continue;
            const float dx = std::max(0.0f, std::abs(gridX - static_cast<float>(x) - 0.5f) - 0.5f);
            const float dz = std::max(0.0f, std::abs(gridZ - static_cast<float>(z) - 0.5f) - 0.5f);
            least = std::min(least, dx * dx + dz * dz);
        }
    return std::sqrt(least);
}

// Half of it from the tiles, half from the bank, since the drawn shore wavers beside their edges.
float WaterSurface::Depth(float gridX, float gridZ) const
{
    constexpr float bankDepth = 0.15f;
    return 0.5f * (SmoothStep(DistanceToLand(gridX, gridZ) / WaterInteriorDepthFull) +
                   Clamp01((HeightAt(gridX, gridZ) - ground.HeightAt(gridX, gridZ)) / bankDepth));
}

float WaterSurface::Brightness(float x, float z) const
{
    const float s = static_cast<float>(seed);
    const float broad = Noise((x + 0.0057f * s) * 0.29f, (z - 0.0043f * s) * 0.29f);
    const float fine = Noise((x - 0.0029f * s + 13.1f) * 0.81f, (z + 0.0037f * s - 7.9f) * 0.81f);
    return 0.94f + 0.12f * Clamp01(0.72f * broad + 0.28f * fine);
}

Color WaterSurface::ColorAt(float gridX, float gridZ, SeasonKind season) const
{
    const int x = FloorToInt(gridX), z = FloorToInt(gridZ);
    const float across = gridX - static_cast<float>(x), along = gridZ - static_cast<float>(z);
    const Color surface = Blend(Blend(CornerColor(x, z, season), CornerColor(CeilToInt(gridX), z, season), across),
                                Blend(CornerColor(x, CeilToInt(gridZ), season),
                                      CornerColor(CeilToInt(gridX), CeilToInt(gridZ), season), across),
                                along);
    const Color deep = SeasonalWaterColor(TerrainKind::DeepWater, season);
    return Blend(Shade(surface, deep, Depth(gridX, gridZ), Brightness(gridX, gridZ)), deep, OceanShare(gridX, gridZ));
}

bool WaterSurface::Recolor(SeasonKind season)
{
    if (!colors.empty() && season == coloredFor) return false;
    coloredFor = season;

    std::vector<Color> corners;
    corners.reserve(cornerHeights.size());
    for (int z = 0; z <= Size; ++z)
        for (int x = 0; x <= Size; ++x) corners.push_back(CornerColor(x, z, season));

    const Color deep = SeasonalWaterColor(TerrainKind::DeepWater, season);
    colors.resize(vertices.size());
    for (std::size_t i = 0; i < vertices.size(); ++i)
    {
        const Vertex& vertex = vertices[i];
        const Color surface = BlendCorners(corners, vertex.Corner, vertex.Across, vertex.Along);
        colors[i] = Blend(Shade(surface, deep, vertex.Depth, vertex.Brightness), deep, vertex.Ocean);
    }
    return true;
}

// ---- Ocean

std::vector<Vector3> WaterSurface::OceanPositions() const
{
    constexpr float step = OceanHalfExtent * 2 / OceanSubdivisions;
    std::vector<Vector3> ocean;
    for (int row = 0; row <= OceanSubdivisions; ++row)
        for (int column = 0; column <= OceanSubdivisions; ++column)
            ocean.emplace_back(static_cast<float>(column) * step - OceanHalfExtent, OceanHeight,
                               static_cast<float>(row) * step - OceanHalfExtent);
    return ocean;
}

std::vector<std::uint32_t> WaterSurface::OceanTriangles() const
{
    constexpr std::uint32_t perRow = OceanSubdivisions + 1;
    std::vector<std::uint32_t> ocean;
    for (std::uint32_t row = 0; row < OceanSubdivisions; ++row)
        for (std::uint32_t column = 0; column < OceanSubdivisions; ++column)
        {
            const std::uint32_t a = row * perRow + column, b = a + 1, c = a + perRow, d = c + 1;
            ocean.insert(ocean.end(), {a, c, d, a, d, b});
        }
    return ocean;
}

std::vector<Color> WaterSurface::OceanColors(SeasonKind season) const
{
    return std::vector<Color>(OceanPositions().size(), SeasonalWaterColor(TerrainKind::DeepWater, season));
}
}
