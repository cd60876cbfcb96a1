#include "engine/math/Numbers.h"
#include "game/surface/GroundSurface.h"
#include "game/surface/WaterSurface.h"
#include "game/world/TileMap.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
constexpr int Seed = 424242;
constexpr float OneStep = 1.0f / 255;

void LockBeyond(TileMap& map, int radius)
{
    for (int z = 0; z < SeededWorld::Size; ++z)
        for (int x = 0; x < SeededWorld::Size; ++x)
            map.Set({x, z}, TileMap::Locked, std::max(std::abs(x - 30), std::abs(z - 30)) > radius);
}

Color Multiplied(const Color& color, float factor)
{
    return {color.R * factor, color.G * factor, color.B * factor, color.A};
}

// Every step of the rule, one after the other, for one vertex.
Color PlainGroundColor(const GroundSurface& ground, float x, float z, SeasonKind season)
{
    const GroundSurface::Look look = ground.LookAt(x, z);
    const GroundSurface::Tint tint = GroundSurface::SeasonTint(season);
    const auto tinted = [&](const Color& color) { return Blend(color, tint.Target, tint.Share); };
    Color color = Multiplied(tinted(ground.BiomeColorAt(x, z)), look.Brightness);
    if (!look.IsDry) return color;
    color = Blend(color, tinted(look.Patch), GroundSurface::PatchShare);
    color = Blend(color, tinted(look.Detail), look.DetailShare);
    if (season == SeasonKind::Winter) color = Blend(color, GroundSurface::SnowColor, look.SnowShare);
    return Blend(color, GroundSurface::DampShoreColor, look.DampShare);
}

float Difference(const Color& a, const Color& b)
{
    return std::max({std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)});
}
}

TEST(SurfaceColor, KeptGroundColoursAreThoseOfThePlainRule)
{
    const SeededWorld::Terrain terrain = SeededWorld::Generate(Seed);
    TileMap map;
    LockBeyond(map, 7);
    GroundSurface ground(Seed, terrain, map);
    for (const int radius : {7, 10})
    {
        LockBeyond(map, radius);
        for (const int season : {0, 1, 2, 3, 77})
        {
            EXPECT_TRUE(ground.Recolor(SeasonKind(season)));
            EXPECT_FALSE(ground.Recolor(SeasonKind(season)));
            float worst = 0;
            for (int row = 0; row < GroundSurface::VerticesPerRow; ++row)
                for (int column = 0; column < GroundSurface::VerticesPerRow; ++column)
                    worst = std::max(
                        worst, Difference(ground.Colors()[row * GroundSurface::VerticesPerRow + column],
                                          PlainGroundColor(ground, column * 0.25f, row * 0.25f, SeasonKind(season))));
            EXPECT_LT(worst, OneStep) << "season " << season << ", radius " << radius;
        }
    }
}

TEST(SurfaceColor, KeptWaterColoursAreThoseOfThePlainRule)
{
    const SeededWorld::Terrain terrain = SeededWorld::Generate(Seed);
    const TileMap map;
    const GroundSurface ground(Seed, terrain, map);
    WaterSurface water(Seed, terrain, ground);
    for (const int season : {0, 3, -1})
    {
        EXPECT_TRUE(water.Recolor(SeasonKind(season)));
        float worst = 0;
        for (std::size_t i = 0; i < water.Positions().size(); ++i)
        {
            const Vector3 place = water.Positions()[i] + Vector3(30, 0, 30);
            worst = std::max(worst, Difference(water.Colors()[i], water.ColorAt(place.x, place.z, SeasonKind(season))));
        }
        EXPECT_LT(worst, OneStep) << season;
    }
}

TEST(GroundHeight, FeetFindTheGroundAlsoAtTheEdges)
{
    const SeededWorld::Terrain terrain = SeededWorld::Generate(Seed);
    const TileMap map;
    const GroundSurface ground(Seed, terrain, map);
    EXPECT_LT(ground.HeightAt(0, 0), ground.WaterLevels().front());
    EXPECT_LT(ground.HeightAt(60, 60), ground.WaterLevels().back());
    const float middle = ground.HeightAt(30.5f, 30.5f);
    EXPECT_GT(middle, -0.06f);
    EXPECT_LT(middle, 0.12f);
    EXPECT_EQ(ground.Positions()[0], Vector3(-30, ground.HeightAt(0, 0), -30));
}

// With all that a shore wavers.
TEST(GroundHeight, ThereIsWaterExactlyWhereNobodyCanWalk)
{
    for (const int seed : {12345, 777, 42, Seed})
    {
        const SeededWorld::Terrain terrain = SeededWorld::Generate(seed);
        const TileMap map;
        const GroundSurface ground(seed, terrain, map);
        for (int id = 0; id < SeededWorld::TileCount; ++id)
        {
            const float x = static_cast<float>(id % SeededWorld::Size) + 0.5f;
            const float z = static_cast<float>(id / SeededWorld::Size) + 0.5f;
            const bool isUnderWater = ground.WetnessAt(x, z) > 0 &&
                                      ground.HeightAt(x, z) < GroundSurface::BlendCorners(ground.WaterLevels(), x, z);
            EXPECT_EQ(isUnderWater, IsWaterTerrain(terrain[id])) << "seed " << seed << ", " << x << ", " << z;
        }
    }
}
