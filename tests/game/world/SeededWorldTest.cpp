#include "game/world/SeededWorld.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string_view>
#include <vector>

using namespace Vantreth;

TEST(SeededWorld, EveryColonyBeginsOnDryGroundWithATreeAndAStoneInReach)
{
    for (const int seed : {10000, 12345, 777777, 998999, -1, INT32_MAX})
    {
        const SeededWorld::Terrain terrain = SeededWorld::Generate(seed);
        const auto at = [&](int x, int z) { return terrain[x + z * SeededWorld::Size]; };
        for (int i = 0; i < SeededWorld::Size; ++i)
            for (const int edge : {0, SeededWorld::Size - 1})
            {
                EXPECT_EQ(at(i, edge), TerrainKind::DeepWater);
                EXPECT_EQ(at(edge, i), TerrainKind::DeepWater);
            }
        for (int z = 27; z <= 32; ++z)
            for (int x = 28; x <= 32; ++x) EXPECT_LE(at(x, z), TerrainKind::Fertile) << seed;

        EXPECT_EQ(at(33, 30), TerrainKind::Forest);
        EXPECT_EQ(at(27, 30), TerrainKind::Rock);
        EXPECT_EQ(SeededWorld::ResourceAt(seed, 33, 30, at(33, 30))->Kind, ResourceKind::Wood);
        EXPECT_EQ(SeededWorld::ResourceAt(seed, 27, 30, at(27, 30))->Kind, ResourceKind::Stone);
    }
}

TEST(SeededWorld, ATileAloneDecidesWhatGrowsOnIt)
{
    EXPECT_EQ(SeededWorld::ResourceHashForTile(12345, 3, 0), 0x1E2B814Du);
    EXPECT_EQ(SeededWorld::ResourceAt(12345, 33, 30, TerrainKind::Forest)->Amount, 14);
    EXPECT_FALSE(SeededWorld::ResourceAt(12345, 34, 31, TerrainKind::Grass));
}

// Over many seeds: a noise that does not fill its range would leave hardly any rock and no ruins at all.
TEST(SeededWorld, LandIsVaried)
{
    std::array<int, 7> counts{};
    int total = 0;
    for (int seed = 10000; seed < 999999; seed += 9901)
    {
        const SeededWorld::Terrain terrain = SeededWorld::Generate(seed);
        for (int z = 2; z < SeededWorld::Size - 2; ++z)
            for (int x = 2; x < SeededWorld::Size - 2; ++x, ++total)
                ++counts[static_cast<int>(terrain[x + z * SeededWorld::Size])];
    }
    const auto share = [&](TerrainKind kind) { return 100.0 * counts[static_cast<int>(kind)] / total; };
    EXPECT_NEAR(share(TerrainKind::Grass), 42, 3);
    EXPECT_NEAR(share(TerrainKind::Fertile), 10, 2);
    EXPECT_NEAR(share(TerrainKind::Forest), 34, 3);
    EXPECT_NEAR(share(TerrainKind::Rock), 7, 2);
    EXPECT_NEAR(share(TerrainKind::Ruins), 0.7, 0.3);
    EXPECT_NEAR(share(TerrainKind::ShallowWater) + share(TerrainKind::DeepWater), 7, 2);
}

TEST(SeededWorld, OnlySmallInlandPondsBecomeGrass)
{
    constexpr int size = 10;
    const auto count = [&](std::string_view map) {
        std::vector<TerrainKind> terrain;
        for (const char tile : map)
            terrain.push_back(tile == '~'   ? TerrainKind::ShallowWater
                              : tile == 'O' ? TerrainKind::DeepWater
                                            : TerrainKind::Grass);
        SeededWorld::RemoveUndersizedInlandWaterRegions(terrain, size, 9);
        return std::ranges::count_if(terrain, IsWaterTerrain);
    };
    // Eight tiles go and nine stay, whatever their depth; two ponds that touch at a corner are two.
    EXPECT_EQ(count(".........."
                    ".~~~......"
                    ".~O~......"
                    ".~~......."
                    ".........."
                    ".........."
                    "....~~~..."
                    "....~~~..."
                    "....~~O..."
                    ".........."),
              9);
    EXPECT_EQ(count(".........."
                    ".~~~~....."
                    ".~~~......"
                    "....~~~..."
                    "....~~~~.."
                    ".........."
                    ".........."
                    ".........."
                    ".........."
                    ".........."),
              0);
    // A brook to the edge is part of the sea.
    EXPECT_EQ(count(".........."
                    ".........."
                    "~~~......."
                    "..~......."
                    ".........."
                    ".........."
                    ".........."
                    ".........."
                    ".........."
                    ".........."),
              4);
}
