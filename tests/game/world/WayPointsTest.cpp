#include "game/world/WayPoints.h"

#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Vantreth;

namespace
{
// Whoever goes from one point to the next comes so near.
float Nearest(const Vector3& from, const Vector3& to, const Vector3& place)
{
    float nearest = 100;
    for (int i = 0; i <= 20; ++i)
        nearest = std::min(nearest, GroundDistance(from + (to - from) * (static_cast<float>(i) / 20), place));
    return nearest;
}

// Through a trunk, or far into a rock.
bool LeadsThrough(const ResourceNode& node, const Vector3& before, const Vector3& here, const Vector3& after)
{
    const float nearest =
        std::min(Nearest(before, here, node.DrawnPosition()), Nearest(here, after, node.DrawnPosition()));
    return nearest < (node.Kind() == ResourceKind::Wood ? 0.1f : 0.2f);
}
}

// From the first meadow to all sides of real lands, on which houses stand among the trees, too.
TEST(WayPointsTest, PeoplePassBesideTreesAndRocksAndNeverLeaveTheirTiles)
{
    int obstacles = 0, walkedThrough = 0;
    for (const int seed : {12345, 4711, 1})
    {
        SCOPED_TRACE(seed);
        const ShownWorld shown(seed);
        const WorldGrid& world = shown.World();
        const GridPosition middle{30, 30};
        for (int id = 5; id < SeededWorld::TileCount; id += 23)
            if (WorldTile& tile = *world.GetTile(WorldGrid::FromTileId(id));
                tile.Grid() != middle && tile.IsBuildable())
                tile.SetOccupied(true);

        const Vector3 start = world.GetStandingPosition(middle);
        for (int id = 0; id < SeededWorld::TileCount; id += 7)
        {
            const GridPosition goal = WorldGrid::FromTileId(id);
            const std::vector<GridPosition> tiles = world.Map().FindPath(middle, goal, TileMap::Closed);
            const std::vector<Vector3> way = world.FindPath(start, goal);
            ASSERT_EQ(way.size(), tiles.size());
            if (way.empty()) continue;
            EXPECT_EQ(way.back(), world.GetStandingPosition(goal));
            for (std::size_t i = 0; i < way.size(); ++i)
            {
                ASSERT_EQ(WorldGrid::WorldToGrid(way[i]), tiles[i]);
                for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
                {
                    const GridPosition beside{tiles[i].X + offset.X, tiles[i].Z + offset.Z};
                    const Vector3 apart = glm::abs(way[i] - world.GetStandingPosition(beside));
                    ASSERT_GT(glm::length(Vector2(apart.x, apart.z)), 0.525f) << "attackers would break a gate there";
                    const bool isClosed = world.Map().Has(beside, TileMap::Closed);
                    ASSERT_TRUE(!isClosed || std::max(apart.x, apart.z) > 0.67f) << "no room for shoulders";
                }
                const ResourceNode* node = world.GetTile(tiles[i])->Resource();
                if (!node || i + 1 == way.size()) continue;
                ++obstacles;
                walkedThrough += LeadsThrough(*node, i > 0 ? way[i - 1] : start, way[i], way[i + 1]);
            }
        }
    }
    EXPECT_GT(obstacles, 10'000);
    EXPECT_EQ(walkedThrough, 0);
}
