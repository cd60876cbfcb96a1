#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/buildings/BuildingSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"
#include "tests/support/ThreadSeconds.h"

#include <limits>

using namespace Vantreth;

// What thirty residents cost, without their figures.
namespace
{
struct BusyColony : BootedColony
{
    explicit BusyColony(VantrethSaveData record = FullColony()) : Game(OpenFrom(record))
    {
        Step = 1 / 60.0;
        Play(10);
        for (SettlerAgent* resident : Game.Settlers())
        {
            resident->SetUpdating(false);
            SettlerState::Of(*resident).NextRequiredBreak = std::numeric_limits<double>::infinity();
        }
    }

    VantrethGame& Game;

private:
    VantrethGame& OpenFrom(VantrethSaveData& record)
    {
        // Everybody is well and works all day.
        for (const auto& resident : record.Settlers)
        {
            resident->Health = resident->Energy = resident->Happiness = resident->Warmth = 100;
            resident->Illness = IllnessKind::None;
            resident->IsCaptured = false;
            resident->ScheduleBlocks.assign(8, static_cast<int>(ResidentScheduleMode::Work));
        }
        if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
        return Open();
    }
};

void PeopleAtWork(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    BusyColony colony;
    std::size_t still = 0, allocatedInVain = 0;
    std::vector<std::string> activities(colony.Game.Settlers().size());
    for (auto _ : state)
    {
        colony.Frame();
        const double start = ThreadSeconds();
        for (SettlerAgent* resident : colony.Game.Settlers()) resident->OnUpdate();
        state.SetIterationTime(ThreadSeconds() - start);

        // Once more: who says nothing new, has no new way and no new load, asks for no memory. Only what others do
        // then, such as a planned roof that grows, may.
        for (std::size_t i = 0; i < activities.size(); ++i)
        {
            SettlerAgent& resident = *colony.Game.Settlers()[i];
            const SettlerState& own = SettlerState::Of(resident);
            const std::size_t waypoints = own.Way.Points.size();
            const int load = resident.CarriedResourceAmount();
            activities[i] = resident.CurrentActivity();
            const std::size_t before = AllocationCount();
            resident.OnUpdate();
            const std::size_t after = AllocationCount();
            if (resident.CurrentActivity() != activities[i] || own.Way.Points.size() != waypoints ||
                resident.CarriedResourceAmount() != load)
                continue;
            ++still;
            allocatedInVain += after != before;
        }
    }
    AtMost(state, "allocating",
           static_cast<double>(allocatedInVain) / static_cast<double>(std::max<std::size_t>(still, 1)), 0.01);
}
BENCHMARK(PeopleAtWork)->Iterations(3000)->UseManualTime()->Unit(benchmark::kMicrosecond);

// A hundred blueprints and planned roofs, and no way to any of them nor to a tree.
void SearchInVain(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    VantrethSaveData record = FullColony();
    int blueprints = 0;
    for (const auto& building : record.Buildings)
    {
        if (building->Kind == BuildingKind::WoodenWall || blueprints == 100) continue;
        building->ConstructionStartedUnix = 1;
        building->ConstructionComplete = false;
        ++blueprints;
    }
    BusyColony colony(record);
    SettlerAgent& resident = *colony.Game.Settlers()[0];
    const GridPosition here = WorldGrid::WorldToGrid(resident.Object().Position());
    for (int z = here.Z - 1; z <= here.Z + 1; ++z)
        for (int x = here.X - 1; x <= here.X + 1; ++x)
            if (WorldTile* tile = colony.Game.World->GetTile({x, z}); tile && tile->Grid() != here)
                tile->SetOccupied(true);
    resident.SetWorkFocus(SettlerWorkFocus::None);
    SettlerState& own = SettlerState::Of(resident);
    for (auto _ : state)
    {
        own.NextJobCheck = 0;
        resident.OnUpdate();
    }
    state.SetLabel(resident.CurrentActivity());
}
BENCHMARK(SearchInVain)->Unit(benchmark::kMicrosecond);
}
