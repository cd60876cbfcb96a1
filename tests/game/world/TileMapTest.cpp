#include "game/world/TileMap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <unordered_map>
#include <unordered_set>

using namespace Vantreth;

namespace
{
int Manhattan(GridPosition a, GridPosition b) { return std::abs(a.X - b.X) + std::abs(a.Z - b.Z); }

// The rule in its plainest form: which of several equally short ways is taken decides where everybody walks.
std::vector<GridPosition> PlainPath(const TileMap& map, GridPosition start, GridPosition goal, std::uint8_t closed)
{
    if (!TileMap::Contains(start) || map.Has(goal, closed)) return {};
    std::vector<GridPosition> open{start};
    std::unordered_map<GridPosition, int> cost{{start, 0}};
    std::unordered_map<GridPosition, GridPosition> from;
    std::unordered_set<GridPosition> done;
    while (!open.empty())
    {
        std::size_t best = 0;
        for (std::size_t i = 1; i < open.size(); ++i)
            if (cost[open[i]] + Manhattan(open[i], goal) < cost[open[best]] + Manhattan(open[best], goal)) best = i;
        const GridPosition tile = open[best];
        open.erase(open.begin() + static_cast<std::ptrdiff_t>(best));
        if (tile == goal)
        {
            std::vector<GridPosition> path;
            for (GridPosition step = goal; step != start; step = from[step]) path.insert(path.begin(), step);
            return path;
        }
        done.insert(tile);
        for (const GridPosition next : {GridPosition{tile.X + 1, tile.Z}, GridPosition{tile.X - 1, tile.Z},
                                        GridPosition{tile.X, tile.Z + 1}, GridPosition{tile.X, tile.Z - 1}})
        {
            if (done.contains(next) || map.Has(next, closed)) continue;
            const int nextCost = cost[tile] + 1;
            if (cost.contains(next) && nextCost >= cost[next]) continue;
            if (std::ranges::find(open, next) == open.end()) open.push_back(next);
            cost[next] = nextCost;
            from[next] = tile;
        }
    }
    return {};
}
}

TEST(TileMap, PathsAreThoseOfThePlainRuleOnAThousandMaps)
{
    std::mt19937 random(7);
    const auto draw = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    int found = 0;
    for (int round = 0; round < 1000; ++round)
    {
        TileMap map;
        const int density = draw(45);
        for (int id = 0; id < SeededWorld::TileCount; ++id)
            if (draw(100) < density)
                map.Set({id % 60, id / 60},
                        draw(2)   ? TileMap::Water
                        : draw(2) ? TileMap::Resource
                                  : TileMap::Occupied,
                        true);
        const GridPosition start{draw(60), draw(60)};
        // Mostly not far, so that dense maps have ways too.
        const int reach = round % 3 ? 12 : 60;
        const GridPosition goal{start.X - reach + draw(2 * reach), start.Z - reach + draw(2 * reach)};
        const std::uint8_t closed = draw(2) ? TileMap::Closed : TileMap::ClosedToWorkers;

        const std::vector<GridPosition> path = map.FindPath(start, goal, closed);
        ASSERT_EQ(path, PlainPath(map, start, goal, closed)) << round;
        found += !path.empty();

        EXPECT_EQ(map.HasWay(start, goal, closed), !path.empty() || start == goal) << round;

        int steps = 0;
        map.Measure(start, {&goal, 1}, closed, {&steps, 1});
        const bool isReached = !path.empty() || (start == goal && !map.Has(goal, closed));
        ASSERT_EQ(steps, isReached ? static_cast<int>(path.size()) : TileMap::Unreachable) << round;
    }
    EXPECT_GT(found, 300);
}

TEST(TileMap, KnowsWithoutASearchWhetherThereIsAWayAlsoRightAfterAChange)
{
    std::mt19937 random(11);
    const auto draw = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    constexpr std::uint8_t askers[] = {TileMap::Closed, TileMap::ClosedToWorkers, TileMap::NoLand};
    constexpr TileMap::Mark marks[] = {TileMap::Water, TileMap::Occupied, TileMap::Resource, TileMap::Locked};
    TileMap map;
    int ways = 0;
    for (int round = 0; round < 20000; ++round)
    {
        // The map fills up first, then it opens and closes in turn. Most of it happens in one corner.
        const GridPosition changed{draw(draw(4) ? 12 : 60), draw(draw(4) ? 12 : 60)};
        map.Set(changed, marks[draw(4)], draw(round < 1000 ? 5 : 100) > 55 || round < 200);
        const GridPosition start{draw(14) - 1, draw(14) - 1}, goal{draw(14) - 1, draw(14) - 1};
        const std::uint8_t closed = askers[draw(3)];
        const bool isReached =
            (TileMap::Contains(start) && start == goal) || !map.FindPath(start, goal, closed).empty();
        ASSERT_EQ(map.HasWay(start, goal, closed), isReached) << round;
        ways += isReached;

        bool canStandBeside = false;
        for (int z = goal.Z - 1; z <= goal.Z + 1; ++z)
            for (int x = goal.X - 1; x <= goal.X + 1; ++x)
                if (GridPosition{x, z} != goal && !map.Has({x, z}, closed) && map.HasWay(start, {x, z}, closed))
                    canStandBeside = true;
        ASSERT_EQ(map.HasWayBeside(start, goal, closed), canStandBeside && TileMap::Contains(goal)) << round;

        if (round % 100 != 0 || map.Has(start, closed)) continue;
        int reached = 0;
        for (int tile = 0; tile < SeededWorld::TileCount; ++tile)
            reached += map.HasWay(start, {tile % SeededWorld::Size, tile / SeededWorld::Size}, closed);
        EXPECT_EQ(map.CountInReach(start, closed), TileMap::Contains(start) ? reached : 0) << round;
    }
    EXPECT_GT(ways, 2000);
    EXPECT_LT(ways, 16000);
}
