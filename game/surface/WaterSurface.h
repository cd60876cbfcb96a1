#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/surface/SeasonKind.h"
#include "game/world/SeededWorld.h"

#include <cstdint>
#include <vector>

// The shape and the colours of all water on the map and of the ocean around it: a vertex every quarter of a tile, a
// shoreline that wavers, colours that darken away from land. Alpha carries the depth for the water's shader, 0 at the
// drawn shore and 1 from 1.25 tiles off. Grid coordinates are those of the ground.
namespace Vantreth
{
class GroundSurface;

class WaterSurface
{
public:
    WaterSurface(int seed, const SeededWorld::Terrain& terrain, const GroundSurface& ground);

    // Only vertices that some triangle uses.
    const std::vector<Vector3>& Positions() const { return positions; }
    const std::vector<std::uint32_t>& Triangles() const { return triangles; }

    // False, and nothing was done, if the season is as before.
    bool Recolor(SeasonKind season);
    const std::vector<Color>& Colors() const { return colors; }

    // Of the water between the shores; where there is none near, -0.1.
    float HeightAt(float gridX, float gridZ) const;
    // The rule behind Colors, one place at a time.
    Color ColorAt(float gridX, float gridZ, SeasonKind season) const;

    // ---- The ocean: a coarse square under and around the map
    std::vector<Vector3> OceanPositions() const;
    std::vector<std::uint32_t> OceanTriangles() const;
    std::vector<Color> OceanColors(SeasonKind season) const;

private:
    struct Vertex
    {
        // Of the four corners of its tile.
        int Corner;
        float Across, Along;
        float Depth;
        float Brightness;
        float Ocean;
    };

    bool IsWater(int x, int z) const;
    bool IsWet(int x, int z) const;
    float DistanceToLand(float gridX, float gridZ) const;
    float Depth(float gridX, float gridZ) const;
    Color CornerColor(int x, int z, SeasonKind season) const;
    Color TileColor(int x, int z, SeasonKind season) const;
    float Brightness(float x, float z) const;
    void CreateShape();

    int seed;
    SeededWorld::Terrain terrain;
    const GroundSurface& ground;
    std::vector<float> tileBrightness;
    std::vector<float> cornerHeights;

    std::vector<Vertex> vertices;
    std::vector<Vector3> positions;
    std::vector<std::uint32_t> triangles;
    std::vector<Color> colors;
    SeasonKind coloredFor{};
};
}
