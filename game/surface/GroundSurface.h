#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/surface/SeasonKind.h"
#include "game/world/SeededWorld.h"

#include <array>
#include <cstdint>
#include <vector>

// The heights and colours of the ground, a vertex every quarter of a tile. Heights never change. Colours follow season
// and territory; what depends on the seed alone is computed once and kept, so that a new season only blends.
//
// Grid coordinates run 0..60 over the map; a tile (x, z) covers the square from there to (x + 1, z + 1).
namespace Vantreth
{
class TileMap;

class GroundSurface
{
public:
    static constexpr int Subdivisions = 4;
    static constexpr int VerticesPerRow = SeededWorld::Size * Subdivisions + 1;
    static constexpr int VertexCount = VerticesPerRow * VerticesPerRow;

    // The map tells which tiles are locked; it must outlive this.
    GroundSurface(int seed, const SeededWorld::Terrain& terrain, const TileMap& map);

    float HeightAt(float gridX, float gridZ) const;
    // 0 on land and 1 on water, blended between the tiles.
    float WetnessAt(float gridX, float gridZ) const;
    // How high the water stands at every corner of the tiles; where there is none near, -0.1.
    const std::vector<float>& WaterLevels() const { return waterLevels; }
    // One value for each corner of the tiles, row by row; beyond the map as on its edge.
    static float BlendCorners(const std::vector<float>& corners, float gridX, float gridZ);

    // Row by row, in the space of the world.
    std::vector<Vector3> Positions() const;
    std::vector<std::uint32_t> Triangles() const;
    // Two triangles between a vertex, its right neighbour and the two above them. The diagonals alternate like the
    // fields of a chessboard.
    using Quad = std::array<std::uint32_t, 4>;
    void AddQuad(std::vector<std::uint32_t>& triangles, int column, int row, const Quad& quad) const;

    // False, and nothing was done, if season and territory are as before.
    bool Recolor(SeasonKind season);
    const std::vector<Color>& Colors() const { return colors; }

    // What the ground looks like at one place before season and territory have their say.
    struct Look
    {
        bool IsDry;
        float Brightness;
        Color Patch;
        Color Detail;
        float DetailShare;
        float SnowShare;
        float DampShare;
    };
    Look LookAt(float gridX, float gridZ) const;
    // The colours of the tiles around, blended over wavering borders.
    Color BiomeColorAt(float gridX, float gridZ) const;

    struct Tint
    {
        Color Target;
        float Share;
    };
    static Tint SeasonTint(SeasonKind season);
    static constexpr float PatchShare = 0.23f;
    static const Color SnowColor;
    static const Color DampShoreColor;

private:
    // Colour = base * (1 - season's share) + season's colour * share * SeasonWeight, then snow, then damp.
    struct Vertex
    {
        Vector3 Fixed;
        float BiomeWeight;
        Vector3 Base;
        float SeasonWeight;
        float Snow;
        float Damp;
    };

    TerrainKind TileAt(int x, int z) const { return terrain[static_cast<std::size_t>(x + z * SeededWorld::Size)]; }
    void AddCorner(int x, int z);
    void AddPull(int x, int z);
    float PullAt(float gridX, float gridZ) const;
    float DistanceToWater(float gridX, float gridZ) const;
    void KeepLooks();
    // Only where the territory has changed nearby.
    bool RefreshBiomes();

    int seed;
    SeededWorld::Terrain terrain;
    const TileMap& map;
    // Of the dry tiles around each corner.
    std::vector<float> landHeights;
    // How much of what surrounds the corner is water.
    std::vector<float> cornerWetness;
    std::vector<float> waterLevels;
    // What a tile adds to the wetness around its middle, so that there is water exactly where nobody can walk.
    std::vector<float> tilePulls;
    std::vector<bool> isNearWater;

    std::vector<Vertex> vertices;
    std::vector<Color> colors;
    std::vector<bool> wasLocked;
    SeasonKind coloredFor{};
};
}
