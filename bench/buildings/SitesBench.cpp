#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"
#include "tests/support/SmallTown.h"

// What a town costs while nothing happens in it, and a builder's look for work.
namespace Vantreth
{
namespace
{
// Kinds in turn on every second tile of dry land around the middle.
template <class Put>
void FillTown(const WorldGrid& world, int count, const Put& put)
{
    constexpr BuildingKind kinds[] = {BuildingKind::WoodenWall, BuildingKind::Shelter, BuildingKind::WoodenWall,
                                      BuildingKind::Workshop};
    int built = 0;
    for (int z = 12; z < 48; z += 2)
        for (int x = 12; x < 48; x += 2)
            if (built < count && !world.GetTile({x, z})->IsWater()) put(kinds[built++ % 4], GridPosition{x, z});
}

// The whole frame without the buildings takes part of it.
void FrameOfATownAtRest(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    ShownWorld shown(12345);
    VantrethGame& game = shown.Game();
    BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    town.Configure(game, {});
    FillTown(shown.World(), 200, [&](BuildingKind kind, GridPosition tile) { Build(town, kind, tile); });
    for (int i = 0; i < 5; ++i) shown.RunFrame(0.001);
    const std::size_t before = AllocationCount();
    for (auto _ : state) shown.RunFrame(0.0001);
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
}
BENCHMARK(FrameOfATownAtRest)->Unit(benchmark::kMicrosecond);

void SearchAmongSitesOutOfReach(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    SmallTown colony;
    FillTown(*colony.Game.World, 100, [&](BuildingKind kind, GridPosition tile) { colony.Plan(kind, tile); });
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
