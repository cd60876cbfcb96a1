#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/residents/SettlerState.h"
#include "tests/support/SmallColony.h"
#include "tests/support/ThreadSeconds.h"

using namespace Vantreth;

// What the names above thirty people cost who stand in one crowd, so that every plate makes room for others.
namespace
{
void PlatesOfACrowd(benchmark::State& state)
{
    AtMost(state, 0.05ms);
    SmallColony colony;
    std::vector<ResidentStatusLabel*> labels;
    for (int i = 0; i < 30; ++i)
    {
        const Vector3 place(0.5f * static_cast<float>(i % 6), 0, 0.5f * static_cast<float>(i / 6));
        SettlerAgent& resident = colony.AddResident("Resident " + std::to_string(i), place);
        resident.Record.AppearanceSeed = 37 * i;
        labels.push_back(SettlerState::Of(resident).StatusLabel);
    }
    colony.Play(1);

    std::size_t allocations = 0;
    for (auto _ : state)
    {
        // Only the clock goes on: a whole frame would place them already.
        colony.Clock.Advance(colony.Step);
        Time::BeginFrame();
        const std::size_t before = AllocationCount();
        const double start = ThreadSeconds();
        for (ResidentStatusLabel* label : labels) label->OnAfterFrame();
        state.SetIterationTime(ThreadSeconds() - start);
        allocations += AllocationCount() - before;
    }
    AtMost(state, "allocations", static_cast<double>(allocations), 0);
}
BENCHMARK(PlatesOfACrowd)->UseManualTime()->Unit(benchmark::kMillisecond);
}
