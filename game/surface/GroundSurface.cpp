#include "game/surface/GroundSurface.h"

#include "engine/math/Noise.h"
#include "engine/math/Numbers.h"
#include "game/look/VantrethPalette.h"
#include "game/world/TileMap.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Vantreth
{
namespace
{
constexpr int Size = SeededWorld::Size;

constexpr float MaximumMicroTerrainHeight = 0.042f;
constexpr float MinimumMicroTerrainColor = 0.92f;
constexpr float MaximumMicroTerrainColor = 1.08f;
constexpr float DampShoreReach = 1.42f;
constexpr float MaximumDampShoreBlend = 0.36f;
constexpr float BiomeColorFalloff = 3;
constexpr float MaximumBiomeBoundaryWarp = 0.3f;
constexpr float FrontierTerrainTintStrength = 0.13f;
constexpr float MaximumGroundDetailTintStrength = 0.18f;
constexpr float MaximumWinterGroundSnowBlend = 0.27f;
// Where the shore runs, how far it wavers towards land and towards water, and how steeply the ground falls there.
constexpr float ShoreWetness = 0.45f;
constexpr float LandwardWaver = 0.3f, WaterwardWaver = 0.7f;
constexpr float BankSlope = 0.3f;
// Land behind a bank rises at least so much, or puddles would lie there.
constexpr float LeastSlope = 0.05f;
constexpr float WaterAboveTile = 0.025f;
constexpr float LevelWithoutWater = -0.1f;

constexpr Color ShallowWaterBed = Hex("596F63");
constexpr Color DeepWaterBed = Hex("3D5451");

struct TerrainLook
{
    Color Base;
    Color PatchLow, PatchHigh;
    Color DetailLow, DetailHigh;
    float Snow;
};

// In the order of TerrainKind.
constexpr TerrainLook Looks[] = {
    {VantrethPalette::TerrainGrass, Hex("668158"), Hex("8A795B"), Hex("54764D"), Hex("99845F"), 1},
    {VantrethPalette::TerrainFertile, Hex("4F7F4D"), Hex("799255"), Hex("437848"), Hex("84945A"), 1},
    // Hardly darker than a meadow: the trees throw the shade themselves, and take it along when they are felled.
    {VantrethPalette::TerrainForest, Hex("4F6C4C"), Hex("786C51"), Hex("426543"), Hex("827454"), 0.78f},
    {VantrethPalette::TerrainRock, Hex("697672"), Hex("8B7C6D"), Hex("62736F"), Hex("978674"), 0.64f},
    {ShallowWaterBed, ShallowWaterBed, ShallowWaterBed, ShallowWaterBed, ShallowWaterBed, 0},
    {DeepWaterBed, DeepWaterBed, DeepWaterBed, DeepWaterBed, DeepWaterBed, 0},
    {Hex("6D7E5B"), Hex("6A7556"), Hex("8D785C"), Hex("5B6C4C"), Hex("9B8260"), 0.48f},
};

const TerrainLook& LookOf(TerrainKind terrain) { return Looks[static_cast<int>(terrain)]; }

int TileIndex(float grid) { return std::clamp(FloorToInt(grid), 0, Size - 1); }

Vector3 Rgb(const Color& color) { return {color.R, color.G, color.B}; }
}

const Color GroundSurface::SnowColor = VantrethPalette::Snow;
const Color GroundSurface::DampShoreColor = Blend(VantrethPalette::Soil, VantrethPalette::Moss, 0.34f);

GroundSurface::Tint GroundSurface::SeasonTint(SeasonKind season)
{
    switch (season)
    {
    case SeasonKind::Spring: return {Hex("6F8558"), 0.07f};
    case SeasonKind::Summer: return {Hex("7C7E4F"), 0.045f};
    case SeasonKind::Autumn: return {Hex("836E4B"), 0.3f};
    case SeasonKind::Winter: return {Hex("ABB9B4"), 0.18f};
    }
    return {{}, 0};
}

GroundSurface::GroundSurface(int seed, const SeededWorld::Terrain& terrain, const TileMap& map)
    : seed(seed), terrain(terrain), map(map)
{
    for (int z = 0; z <= Size; ++z)
        for (int x = 0; x <= Size; ++x) AddCorner(x, z);
    for (int z = 0; z < Size; ++z)
        for (int x = 0; x < Size; ++x) AddPull(x, z);

    isNearWater.resize(SeededWorld::TileCount);
    for (int z = 0; z < Size; ++z)
        for (int x = 0; x < Size; ++x)
            for (int nearZ = std::max(0, z - 2); nearZ <= std::min(Size - 1, z + 2); ++nearZ)
                for (int nearX = std::max(0, x - 2); nearX <= std::min(Size - 1, x + 2); ++nearX)
                    if (IsWaterTerrain(TileAt(nearX, nearZ)))
                        isNearWater[static_cast<std::size_t>(x + z * Size)] = true;
}

// ---- Heights

void GroundSurface::AddCorner(int x, int z)
{
    float land = 0, level = 0;
    int dry = 0, wet = 0;
    for (const GridPosition tile : {GridPosition{x - 1, z - 1}, {x, z - 1}, {x - 1, z}, {x, z}})
    {
        if (!TileMap::Contains(tile)) continue;
        const TerrainKind kind = TileAt(tile.X, tile.Z);
        const float height = SeededWorld::TileSurfaceHeight(seed, tile.X, tile.Z, kind);
        if (IsWaterTerrain(kind))
        {
            level += height + WaterAboveTile;
            ++wet;
            continue;
        }
        land += height;
        ++dry;
    }
    cornerWetness.push_back(static_cast<float>(wet) / static_cast<float>(wet + dry));
    waterLevels.push_back(wet > 0 ? level / static_cast<float>(wet) : LevelWithoutWater);
    landHeights.push_back(dry > 0 ? land / static_cast<float>(dry) : waterLevels.back());
}

void GroundSurface::AddPull(int x, int z)
{
    const float middle = WetnessAt(static_cast<float>(x) + 0.5f, static_cast<float>(z) + 0.5f);
    constexpr float wettestLand = ShoreWetness - LandwardWaver / 4 - 0.03f;
    constexpr float driestWater = ShoreWetness + WaterwardWaver / 4 + 0.03f;
    tilePulls.push_back(IsWaterTerrain(TileAt(x, z)) ? std::max(0.0f, driestWater - middle)
                                                     : std::min(0.0f, wettestLand - middle));
}

// Fades towards the edges of the tile.
float GroundSurface::PullAt(float gridX, float gridZ) const
{
    const int x = TileIndex(gridX), z = TileIndex(gridZ);
    const float across = gridX - static_cast<float>(x), along = gridZ - static_cast<float>(z);
    return tilePulls[static_cast<std::size_t>(x + z * Size)] * 16 * across * (1 - across) * along * (1 - along);
}

float GroundSurface::BlendCorners(const std::vector<float>& corners, float gridX, float gridZ)
{
    const int x = std::clamp(FloorToInt(gridX), 0, Size);
    const int z = std::clamp(FloorToInt(gridZ), 0, Size);
    const int right = std::min(x + 1, Size), up = std::min(z + 1, Size);
    const float across = gridX - static_cast<float>(x), along = gridZ - static_cast<float>(z);
    const auto at = [&](int column, int row) { return corners[static_cast<std::size_t>(column + row * (Size + 1))]; };
    return Blend(Blend(at(x, z), at(right, z), across), Blend(at(x, up), at(right, up), across), along);
}

float GroundSurface::WetnessAt(float gridX, float gridZ) const { return BlendCorners(cornerWetness, gridX, gridZ); }

float GroundSurface::HeightAt(float gridX, float gridZ) const
{
    const float s = static_cast<float>(seed);
    const auto noise = [&](float perTile, float shift) {
        return Noise((gridX + 0.0073f * s + shift) * perTile, (gridZ - 0.0059f * s - shift) * perTile);
    };
    const float relief = std::clamp(((noise(1.19f, 0) - 0.5f) * 0.72f + (noise(2.37f, 0) - 0.5f) * 0.28f) *
                                        MaximumMicroTerrainHeight * 2,
                                    -MaximumMicroTerrainHeight, MaximumMicroTerrainHeight);
    const float land = BlendCorners(landHeights, gridX, gridZ) + relief;
    const float wetness = WetnessAt(gridX, gridZ);
    if (wetness == 0) return land;

    // The shore is a line of its own, whatever the heights on both sides: it runs smoothly past the corners of the
    // tiles and wavers, more towards the water, since something may stand on the land.
    const float waver = Blend(-LandwardWaver, WaterwardWaver, Blend(noise(0.3f, 7.7f), noise(0.91f, 19.4f), 0.28f));
    const float aboveShore = ShoreWetness - wetness - PullAt(gridX, gridZ) + waver * wetness * (1 - wetness);
    const float level = BlendCorners(waterLevels, gridX, gridZ);
    const float bank = level + aboveShore * BankSlope;
    // All the way down, since a bend so near to the shore would make saw teeth of it.
    if (aboveShore <= 0) return bank;
    return std::max(Blend(bank, land, SmoothStep(aboveShore / ShoreWetness)), level + aboveShore * LeastSlope);
}

std::vector<Vector3> GroundSurface::Positions() const
{
    std::vector<Vector3> positions;
    positions.reserve(VertexCount);
    for (int row = 0; row < VerticesPerRow; ++row)
        for (int column = 0; column < VerticesPerRow; ++column)
        {
            const float x = static_cast<float>(column) / Subdivisions, z = static_cast<float>(row) / Subdivisions;
            positions.emplace_back(x - Size * 0.5f, HeightAt(x, z), z - Size * 0.5f);
        }
    return positions;
}

void GroundSurface::AddQuad(std::vector<std::uint32_t>& triangles, int column, int row, const Quad& quad) const
{
    const auto [a, b, c, d] = quad;
    if ((static_cast<unsigned>(column + row) + static_cast<unsigned>(seed)) % 2 == 1)
        triangles.insert(triangles.end(), {a, c, b, b, c, d});
    else triangles.insert(triangles.end(), {a, c, d, a, d, b});
}

std::vector<std::uint32_t> GroundSurface::Triangles() const
{
    std::vector<std::uint32_t> triangles;
    triangles.reserve(static_cast<std::size_t>(96 * Size * Size));
    for (int row = 0; row + 1 < VerticesPerRow; ++row)
        for (int column = 0; column + 1 < VerticesPerRow; ++column)
        {
            const std::uint32_t a = static_cast<std::uint32_t>(row * VerticesPerRow + column);
            AddQuad(triangles, column, row, {a, a + 1, a + VerticesPerRow, a + VerticesPerRow + 1});
        }
    return triangles;
}

// ---- Colours

Color GroundSurface::BiomeColorAt(float gridX, float gridZ) const
{
    const float s = static_cast<float>(seed);
    const auto warp = [](float noise) {
        return std::clamp((noise - 0.5f) * 2 * MaximumBiomeBoundaryWarp, -MaximumBiomeBoundaryWarp,
                          MaximumBiomeBoundaryWarp);
    };
    const float x = gridX + warp(Noise((gridX + 0.0021f * s) * 0.6f, (gridZ - 0.0037f * s) * 0.6f));
    const float z = gridZ + warp(Noise((gridX - 0.0043f * s) * 0.6f + 31.7f, (gridZ + 0.0019f * s) * 0.6f + 17.3f));

    const int middleX = FloorToInt(x), middleZ = FloorToInt(z);
    // The weight of a tile is the product of one for each axis.
    float acrossWeights[3], alongWeights[3];
    for (int i = 0; i < 3; ++i)
    {
        const float dx = x - static_cast<float>(middleX + i - 1) - 0.5f;
        const float dz = z - static_cast<float>(middleZ + i - 1) - 0.5f;
        acrossWeights[i] = std::exp(-BiomeColorFalloff * dx * dx);
        alongWeights[i] = std::exp(-BiomeColorFalloff * dz * dz);
    }
    Vector3 sum(0);
    float total = 0;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
        {
            const GridPosition tile{middleX + j - 1, middleZ + i - 1};
            if (!TileMap::Contains(tile)) continue;
            Color color = LookOf(TileAt(tile.X, tile.Z)).Base;
            if (map.Has(tile, TileMap::Locked))
                color = Blend(color, VantrethPalette::TerrainLocked, FrontierTerrainTintStrength);
            const float weight = acrossWeights[j] * alongWeights[i];
            sum += Rgb(color) * weight;
            total += weight;
        }
    const Vector3 mean = total > 0.0001f ? sum / total : Rgb(DeepWaterBed);
    const float variation = 0.955f + Clamp01(Noise((gridX + 0.013f * s) * 0.31f, (gridZ - 0.017f * s) * 0.31f)) * 0.09f;
    return {mean.x * variation, mean.y * variation, mean.z * variation, 1};
}

float GroundSurface::DistanceToWater(float gridX, float gridZ) const
{
    const int tileX = TileIndex(gridX), tileZ = TileIndex(gridZ);
    float least = std::numeric_limits<float>::infinity();
    if (!isNearWater[static_cast<std::size_t>(tileX + tileZ * Size)]) return least;
    for (int z = std::max(0, tileZ - 2); z <= std::min(Size - 1, tileZ + 2); ++z)
        for (int x = std::max(0, tileX - 2); x <= std::min(Size - 1, tileX + 2); ++x)
        {
            if (!IsWaterTerrain(TileAt(x, z))) continue;
            const float dx = std::max(0.0f, std::abs(gridX - static_cast<float>(x) - 0.5f) - 0.5f);
            const float dz = std::max(0.0f, std::abs(gridZ - static_cast<float>(z) - 0.5f) - 0.5f);
            least = std::min(least, dx * dx + dz * dz);
        }
    return std::sqrt(least);
}

GroundSurface::Look GroundSurface::LookAt(float gridX, float gridZ) const
{
    const float s = static_cast<float>(seed);
    const auto noise = [&](float east, float north, float scale) {
        return Noise((gridX + east) * scale, (gridZ + north) * scale);
    };
    const float micro = Clamp01(noise(0.0037f * s, -0.0029f * s, 1.43f));
    Look look{};
    look.Brightness = Blend(MinimumMicroTerrainColor, MaximumMicroTerrainColor, micro);

    const TerrainKind kind = TileAt(TileIndex(gridX), TileIndex(gridZ));
    look.IsDry = !IsWaterTerrain(kind);
    if (!look.IsDry) return look;

    const TerrainLook& colors = LookOf(kind);
    const float patch = 0.72f * noise(0.0041f * s, -0.0033f * s, 0.23f) +
                        0.28f * noise(-0.0019f * s + 17.3f, 0.0027f * s - 9.8f, 0.71f);
    look.Patch = Blend(colors.PatchLow, colors.PatchHigh, patch);

    const float amount = 0.66f * noise(0.0027f * s + 7.1f, -0.0039f * s - 4.6f, 1.07f) +
                         0.34f * noise(-0.0043f * s + 19.4f, 0.0021f * s + 11.8f, 2.63f);
    look.DetailShare = Blend(0.22f * MaximumGroundDetailTintStrength, MaximumGroundDetailTintStrength,
                             SmoothStep((Clamp01(amount) - 0.32f) / 0.46f));
    look.Detail = Blend(colors.DetailLow, colors.DetailHigh, noise(0.0031f * s - 13.7f, -0.0025f * s + 21.2f, 1.83f));

    const float snow =
        0.7f * noise(0.0033f * s, -0.0023f * s, 0.19f) + 0.3f * noise(-0.0017f * s + 23.1f, 0.0029f * s - 14.2f, 0.47f);
    look.SnowShare = SmoothStep((snow - 0.54f) / 0.28f) * MaximumWinterGroundSnowBlend * colors.Snow;

    const float nearness = 1 - DistanceToWater(gridX, gridZ) / DampShoreReach;
    if (nearness > 0)
    {
        const float variation = Clamp01(0.7f * noise(0.0031f * s, -0.0027f * s, 0.37f) +
                                        0.3f * noise(-0.0019f * s + 8.7f, 0.0023f * s - 12.1f, 0.83f));
        look.DampShare = nearness * MaximumDampShoreBlend * (0.72f + 0.28f * variation);
    }
    return look;
}

void GroundSurface::KeepLooks()
{
    vertices.reserve(VertexCount);
    for (int row = 0; row < VerticesPerRow; ++row)
        for (int column = 0; column < VerticesPerRow; ++column)
        {
            const Look look = LookAt(static_cast<float>(column) / Subdivisions, static_cast<float>(row) / Subdivisions);
            Vertex vertex{Vector3(0), look.Brightness, Vector3(0), look.Brightness, look.SnowShare, look.DampShare};
            if (look.IsDry)
            {
                const float patch = PatchShare * (1 - look.DetailShare);
                vertex.Fixed = Rgb(look.Patch) * patch + Rgb(look.Detail) * look.DetailShare;
                vertex.BiomeWeight = look.Brightness * (1 - PatchShare) * (1 - look.DetailShare);
                vertex.SeasonWeight = vertex.BiomeWeight + patch + look.DetailShare;
            }
            vertices.push_back(vertex);
        }
    colors.assign(VertexCount, Color::White());
}

bool GroundSurface::RefreshBiomes()
{
    const bool isFirst = wasLocked.empty();
    wasLocked.resize(SeededWorld::TileCount);
    std::vector<bool> isStale(SeededWorld::TileCount, isFirst);
    bool hasChanged = isFirst;
    for (int z = 0; z < Size; ++z)
        for (int x = 0; x < Size; ++x)
        {
            const std::size_t tile = static_cast<std::size_t>(x + z * Size);
            const bool isLocked = map.Has({x, z}, TileMap::Locked);
            if (wasLocked[tile] == isLocked && !isFirst) continue;
            wasLocked[tile] = isLocked;
            hasChanged = true;
            // Borders waver, so the tiles around the neighbours are touched too.
            for (int nearZ = std::max(0, z - 2); nearZ <= std::min(Size - 1, z + 2); ++nearZ)
                for (int nearX = std::max(0, x - 2); nearX <= std::min(Size - 1, x + 2); ++nearX)
                    isStale[static_cast<std::size_t>(nearX + nearZ * Size)] = true;
        }
    if (!hasChanged) return false;

    for (int row = 0; row < VerticesPerRow; ++row)
        for (int column = 0; column < VerticesPerRow; ++column)
        {
            const float x = static_cast<float>(column) / Subdivisions, z = static_cast<float>(row) / Subdivisions;
            if (!isStale[static_cast<std::size_t>(TileIndex(x) + TileIndex(z) * Size)]) continue;
            Vertex& vertex = vertices[static_cast<std::size_t>(row * VerticesPerRow + column)];
            vertex.Base = vertex.Fixed + Rgb(BiomeColorAt(x, z)) * vertex.BiomeWeight;
        }
    return true;
}

bool GroundSurface::Recolor(SeasonKind season)
{
    if (vertices.empty()) KeepLooks();
    if (!RefreshBiomes() && season == coloredFor) return false;
    coloredFor = season;

    const Tint tint = SeasonTint(season);
    const Vector3 added = Rgb(tint.Target) * tint.Share;
    const Vector3 snow = Rgb(SnowColor), damp = Rgb(DampShoreColor);
    const float snowFactor = season == SeasonKind::Winter ? 1 : 0;
    for (std::size_t i = 0; i < vertices.size(); ++i)
    {
        const Vertex& vertex = vertices[i];
        Vector3 color = vertex.Base * (1 - tint.Share) + added * vertex.SeasonWeight;
        color += (snow - color) * (vertex.Snow * snowFactor);
        color += (damp - color) * vertex.Damp;
        colors[i] = {color.x, color.y, color.z, 1};
    }
    return true;
}
}
