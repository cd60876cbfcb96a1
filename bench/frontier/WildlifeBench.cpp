/*
 * Measures two costs in a small town with one resident at tile 30, 30: her search for prey among
 * sixty deer, and a frame of twenty attackers outside a ring of walls. Frontier provides the town
 * and the ring, and the benchmarks put the animals and raiders outside it.
 */
#include "bench/Limits.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/support/StillAnimals.h"
#include "tests/support/ThreadSeconds.h"

#include <algorithm>

// What the frontier costs the colony: those who look for prey among many, and attackers who stand before its walls.
namespace Vantreth
{
namespace
{
struct Frontier : SmallTown
{
    Frontier()
    {
        Teach(Lesson::Over);
        AddResident("Ada", Place(30, 30));
    }
    Vector3 Place(int x, int z) const { return Game.World->GetStandingPosition({x, z}); }
    // Builds the edge of a square around the resident's tile: the larger of the two distances must
    // equal the radius. Radius 2 gives 16 walls from 28 to 32, radius 3 gives 24.
    void Fence(int radius)
    {
        for (int x = -radius; x <= radius; ++x)
            for (int z = -radius; z <= radius; ++z)
                if (std::max(std::abs(x), std::abs(z)) == radius) Build(BuildingKind::WoodenWall, {30 + x, 30 + z});
    }
};

void HuntSearchOverSixtyPrey(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    Frontier frontier;
    // Nobody outside the ring can be reached.
    if (state.range(0) == 0) frontier.Fence(2);
    // The deer stand at x 24 to 35 and z 34 to 38, all beyond the ring, which ends at 32.
    for (int i = 0; i < 60; ++i) PutAnimal(frontier.Game, WildlifeKind::Deer, frontier.Place(24 + i % 12, 34 + i / 12));
    SettlerAgent* ada = frontier.Game.Settlers().front();
    WorldTile* approach = nullptr;
    for (auto _ : state) benchmark::DoNotOptimize(frontier.Game.Wildlife->FindNearestReachableHuntable(ada, approach));
}
BENCHMARK(HuntSearchOverSixtyPrey)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// A round is one frame of all twenty, from the first steps to the blows.
void AttackersBeforeAClosedRingOfWalls(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    Frontier frontier;
    frontier.Fence(3);
    std::vector<WildlifeAgent*> predators;
    for (int i = 0; i < 14; ++i)
        predators.push_back(&PutAnimal(frontier.Game, WildlifeKind::Tiger, frontier.Place(24 + i % 12, 34 + i / 12)));
    RaiderIncursionSystem& raids = frontier.Add<RaiderIncursionSystem>(frontier.Game.Raiders);
    raids.Configure(frontier.Game, {});
    for (int i = 0; i < 6; ++i)
    {
        const Vector3 place = frontier.Place(26 + i, 25);
        RaiderAgent& raider =
            raids.Spawn({"", static_cast<RaiderFactionKind>(i % 4), i, place.x, place.y, place.z, 0, false});
        // The raiders are taken out of the normal updates, so that Frame does not move them and
        // the loop below gives them their one update a round.
        raider.SetUpdating(false);
    }
    double longest = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        frontier.Frame();
        // The walls are mended in every round while the clock stands; otherwise blows could add up
        // over 600 rounds and open the ring.
        for (PlacedBuilding* wall : frontier.Town.PlacedBuildings()) wall->SetCondition(100);
        state.ResumeTiming();
        const double before = ThreadSeconds();
        for (WildlifeAgent* predator : predators) predator->OnUpdate();
        for (RaiderAgent* raider : raids.Raiders()) raider->OnUpdate();
        // The slowest round has a limit of its own, 500 us, since an average of 0.1 ms could hide
        // a single long frame.
        longest = std::max(longest, ThreadSeconds() - before);
    }
    AtMost(state, "longest, us", longest * 1e6, 500);
}
BENCHMARK(AttackersBeforeAClosedRingOfWalls)->Iterations(600)->Unit(benchmark::kMicrosecond);
}
}
