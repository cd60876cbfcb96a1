#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/FullColony.h"
#include "tests/support/ShownWorld.h"
#include "tests/support/SmallTown.h"

// What a town costs while nothing happens in it, and a builder's look for work.
namespace Vantreth
{
namespace
{
// The whole frame without the buildings takes part of it.
void FrameOfATownAtRest(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    const VantrethSaveData colony = FullColony();
    ShownWorld shown(colony);
    VantrethGame& game = shown.Game();
    BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    town.Configure(game, colony);
    for (int i = 0; i < 5; ++i) shown.RunFrame(0.001);
    const std::size_t before = AllocationCount();
    for (auto _ : state) shown.RunFrame(0.0001);
    // Smoke, ripe fields and open sites ask for some now and then.
    AtMost(state, "allocations a frame",
           static_cast<double>(AllocationCount() - before) / static_cast<double>(state.iterations()), 0.01);
}
BENCHMARK(FrameOfATownAtRest)->Unit(benchmark::kMicrosecond);

void SearchAmongSitesOutOfReach(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    SmallTown colony;
    for (int i = 0; i < 100; ++i) colony.Plan(BuildingKind::WoodenWall, {25 + i % 10, 16 + i / 10});
    SettlerAgent& builder = colony.AddResident("Ada", colony.Game.World->GetStandingPosition({31, 31}));
    for (int z = 30; z <= 32; ++z)
        for (int x = 30; x <= 32; ++x)
            if (x != 31 || z != 31) colony.Game.World->GetTile({x, z})->SetOccupied(true);
    PlacedBuilding* found = nullptr;
    for (auto _ : state) benchmark::DoNotOptimize(colony.Town.TryClaimClosestConstruction(&builder, found));
    if (found) state.SkipWithError("A site could be reached.");
}
BENCHMARK(SearchAmongSitesOutOfReach)->Unit(benchmark::kMicrosecond);
}
}
