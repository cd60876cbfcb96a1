#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/residents/SettlerAgent.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"

using namespace Vantreth;

namespace
{
// Thirty people who all know each other, asked once a frame.
void CompanyOfAll(benchmark::State& state)
{
    AtMost(state, 0.02ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    const ResidentRelationshipSystem& bonds = *game.Relationships;

    float sum = 0;
    const auto ask = [&] {
        for (const SettlerAgent* resident : game.Settlers())
            sum += bonds.GetNearbyTeamworkMultiplier(*resident, 6.5f) + bonds.GetConnectionMoodModifier(*resident);
    };
    ask();
    const std::size_t before = AllocationCount();
    ask();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    for (auto _ : state)
    {
        ask();
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(CompanyOfAll)->Unit(benchmark::kMicrosecond);
}
