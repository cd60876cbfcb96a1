#include "bench/Limits.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"

// What it costs to know whether there is a way, right after the land has changed and while it rests.
namespace Vantreth
{
namespace
{
constexpr int Seed = 12345;
constexpr GridPosition Far{50, 50};

// The first tree that walkers pass and workers go around.
WorldTile& TileOfATree(const WorldGrid& world)
{
    for (const auto& [id, node] : world.ActiveResourceNodes())
        if (node->Kind() == ResourceKind::Wood) return *node->Tile();
    std::abort();
}

void RenewedWaysOfWalkersAndWorkers(benchmark::State& state)
{
    AtMost(state, 50us);
    ShownWorld shown(Seed);
    const WorldGrid& world = shown.World();
    const Vector3 start = world.GetStandingPosition({30, 30});
    WorldTile& changed = *world.GetTile({31, 30});
    for (auto _ : state)
    {
        changed.SetOccupied(!changed.Occupied());
        benchmark::DoNotOptimize(world.HasWay(start, Far));
        benchmark::DoNotOptimize(world.HasWay(start, Far, TileMap::ClosedToWorkers));
    }
}
BENCHMARK(RenewedWaysOfWalkersAndWorkers)->Unit(benchmark::kMicrosecond);

// A felled tree changes nothing for walkers.
void WaysOfWalkersWhileTreesFall(benchmark::State& state)
{
    AtMost(state, 0.5us);
    ShownWorld shown(Seed);
    const WorldGrid& world = shown.World();
    const Vector3 start = world.GetStandingPosition({30, 30});
    WorldTile& tile = TileOfATree(world);
    ResourceNode* const tree = tile.Resource();
    for (auto _ : state)
    {
        tile.SetResource(tile.Resource() ? nullptr : tree);
        benchmark::DoNotOptimize(world.HasWay(start, Far));
    }
    tile.SetResource(tree);
}
BENCHMARK(WaysOfWalkersWhileTreesFall)->Unit(benchmark::kMicrosecond);
}
}
