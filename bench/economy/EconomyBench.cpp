/*
 * Measures how long a fully grown town takes over questions and changes that come up while it is
 * played, and gives each of them a limit through AtMost. Each benchmark opens its own GrownTown
 * from a saved colony and brings it into the state it needs; three of them report an error if that
 * state is not reached. For the work of the residents, Begin first gets 30 of them a claim, and
 * WorkOn then asks the system that belongs to the kind of each site in every round. Setup stays
 * outside the measured time.
 */
#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/FarmPlotVisual.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"
#include "tests/support/ThreadSeconds.h"

// What 30 residents and a town of 200 buildings ask of the colony's goods, meals, warmth and homes.
namespace Vantreth
{
namespace
{
struct GrownTown : BootedColony
{
    explicit GrownTown(VantrethSaveData colony = FullColony())
    {
        // The colony has to be saved before Open is called: Open takes no colony, so the save is
        // the only way for the data to reach the game.
        Service::Save(colony);
        Game = &Open();
    }
    Handle<VantrethGame> Game;
};

// Every field is ripe, and no site rests.
VantrethSaveData FullColonyAtHarvest()
{
    VantrethSaveData colony = FullColony();
    // The values are set on every building whatever its kind, so farms, wells and other sites need
    // not be told apart.
    for (const auto& building : colony.Buildings)
    {
        building->FarmStage = FarmPlotStage::ReadyToHarvest;
        building->WellPaused = false;
        building->WellCooldownEndsUnix = building->ResourceSiteCooldownEndsUnix = 0;
    }
    return colony;
}

// One resident and the place that it works at.
struct Shift
{
    SettlerAgent* Worker;
    PlacedBuilding* Site = nullptr;
};

// The systems are asked in a fixed order, and || stops at the first that grants a claim, so no
// later one is asked for the same worker. Site is bound by reference, which leaves the granted
// place in the shift for WorkOn. As research is asked first and farming last, the order also
// decides which mix of work the residents end up with.
bool Begin(const VantrethGame& game, Shift& shift)
{
    WorldTile* approach = nullptr;
    std::string answer;
    SettlerAgent* worker = shift.Worker;
    PlacedBuilding*& site = shift.Site;
    return game.Research->TryClaimWork(worker, site, approach, answer) ||
           game.Production->TryClaimWork(worker, site, approach, answer) ||
           game.Cooking->TryClaimWork(worker, site, approach, answer) ||
           game.Hydration->TryClaimWork(worker, site, approach, answer) ||
           game.Extraction->TryClaimWork(worker, ResourceKind::Wood, site, approach, answer) ||
           game.Extraction->TryClaimWork(worker, ResourceKind::Stone, site, approach, answer) ||
           game.Agriculture->TryClaimWork(worker, site, approach);
}

// Whether the claim still holds, how far the work has come, and this frame's share of it.
bool WorkOn(const VantrethGame& game, const Shift& shift, float seconds)
{
    const auto& [worker, site] = shift;
    bool completed = false;
    int amount = 0;
    std::string result;
    switch (site->Kind())
    {
    case BuildingKind::ResearchTable:
        // DoNotOptimize keeps the answer alive; without it the compiler could drop a question
        // whose result nobody uses.
        benchmark::DoNotOptimize(game.Research->ActiveProgress());
        // The claim is checked first: if it is lost, && skips ContributeWork and the caller gets
        // false.
        return game.Research->IsClaimValid(worker) && game.Research->ContributeWork(worker, seconds, completed, result);
    case BuildingKind::Workshop:
        benchmark::DoNotOptimize(game.Production->ActiveProgress());
        return game.Production->IsClaimValid(worker) &&
               game.Production->ContributeWork(worker, seconds, completed, result);
    case BuildingKind::Kitchen:
        benchmark::DoNotOptimize(game.Cooking->ActiveProgressPercent());
        return game.Cooking->IsClaimValid(worker) && game.Cooking->ContributeWork(worker, seconds, completed, result);
    case BuildingKind::Well:
        benchmark::DoNotOptimize(game.Hydration->ProgressOf(site));
        return game.Hydration->IsClaimValid(site, worker) &&
               game.Hydration->ContributeWork(site, worker, seconds, completed, amount, result);
    case BuildingKind::Farm: {
        CropKind crop{};
        benchmark::DoNotOptimize(game.Agriculture->WorkProgress(site));
        return game.Agriculture->IsClaimValid(site, worker) &&
               game.Agriculture->ContributeWork(site, worker, seconds, completed, result, amount, crop);
    }
    // Sites for wood and for stone both land here, since one extraction system serves the kinds
    // that have no case of their own.
    default: {
        ResourceKind kind{};
        benchmark::DoNotOptimize(game.Extraction->ProgressOf(site));
        return game.Extraction->IsClaimValid(site, worker) &&
               game.Extraction->ContributeWork(site, worker, seconds, completed, kind, amount, result);
    }
    }
}

// Pace, warmth and home of everybody, and all work places in use; no unit is ever finished.
void WhatWorkersAskInAFrame(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    GrownTown town(FullColonyAtHarvest());
    const VantrethGame& game = *town.Game;
    std::vector<Shift> shifts;
    for (SettlerAgent* resident : game.Settlers())
        if (Shift shift{resident}; shifts.size() < 30 && Begin(game, shift)) shifts.push_back(shift);
    // An error that is set before the loop makes it run no rounds, so too few shifts cannot pass
    // as a fast result.
    if (shifts.size() < 30) state.SkipWithError("Not everybody has found work.");

    std::size_t allocations = 0;
    for (auto _ : state)
    {
        // The count is summed over all rounds and not averaged, so with a limit of 0 a single
        // allocation in one round is already too many.
        const std::size_t before = AllocationCount();
        for (const Shift& shift : shifts)
        {
            const SettlerAgent& worker = *shift.Worker;
            const float pace = game.Welfare->WorkSpeedMultiplier() * game.Production->ToolWorkMultiplier() *
                               game.Store->HarvestMultiplier() * game.Store->WoodSpecialistMultiplier();
            benchmark::DoNotOptimize(game.Warmth->HeatGainAt(worker.Object().Position()));
            benchmark::DoNotOptimize(game.Housing->IsShelterHoused(worker));
            // Zero times the pace hands over 0 seconds: the work is asked for in full but gets no
            // time to advance, so any number of rounds can follow. Inside the loop an error does
            // not end the rounds by itself, hence the return.
            if (!WorkOn(game, shift, 0 * pace)) return state.SkipWithError("A claim is lost.");
        }
        allocations += AllocationCount() - before;
    }
    AtMost(state, "allocations", static_cast<double>(allocations), 0);
}
BENCHMARK(WhatWorkersAskInAFrame)->Unit(benchmark::kMicrosecond);

// All 300 stems sway, each frame otherwise.
void TwentyRipeFields(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    GrownTown town(FullColonyAtHarvest());
    std::vector<FarmPlotVisual*> fields;
    for (const PlacedBuilding* field : town.Game->Buildings->FinishedBuildings(BuildingKind::Farm))
        fields.push_back(field->Object().Get<FarmPlotVisual>());
    if (fields.size() != 20) state.SkipWithError("The town has another number of fields.");
    for (auto _ : state)
    {
        // The frame moves the town on before the clock is read; only the 20 calls of Refresh go
        // into SetIterationTime.
        town.Frame();
        const double start = ThreadSeconds();
        for (FarmPlotVisual* field : fields) field->Refresh();
        state.SetIterationTime(ThreadSeconds() - start);
    }
}
// The number of rounds is fixed, because the library would otherwise add rounds until the manual
// time is long enough, and every round also runs a whole frame that this time leaves out.
BENCHMARK(TwentyRipeFields)->Iterations(300)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Only four stockpiles have room, and all of them lie behind closed walls.
void TenLoadsWithoutAPlace(benchmark::State& state)
{
    AtMost(state, 50us);
    GrownTown town;
    const VantrethGame& game = *town.Game;
    int withRoom = 0;
    for (PlacedBuilding* stockpile : game.Buildings->FinishedBuildings(BuildingKind::Stockpile))
    {
        BuildingSaveData& data = *stockpile->Data;
        data.StockpileFilterMask = 1;
        // Wood is emptied first, so that the room is what the stockpile could take without it. The
        // first four with room keep it; in the others wood is set to just that room, so a fifth
        // one with room for 40 gets 40.
        ColonyLogisticsSystem::SetStored(data, ResourceKind::Wood, 0);
        const int room = ColonyLogisticsSystem::RemainingCapacity(data);
        if (room > 0 && withRoom < 4) ++withRoom;
        else ColonyLogisticsSystem::SetStored(data, ResourceKind::Wood, room);
        // Each tile at a work offset is marked as occupied, which shuts off the approach. An
        // offset that gives no tile is passed over.
        for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
            if (WorldTile* tile = game.World->GetTile({data.X + offset.X, data.Z + offset.Z})) tile->SetOccupied(true);
    }
    PlacedBuilding* stockpile;
    WorldTile* approach;
    DeliveryFailureKind failure{};
    for (auto _ : state)
        for (int i = 0; i < 10; ++i)
            game.Logistics->TryFindDelivery(game.Settlers()[i], ResourceKind::Wood, stockpile, approach, failure);
    // Another answer would mean that another question was measured. All loads write to the same
    // variable, so the last one is checked for all.
    if (failure != DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path)
        state.SkipWithError("The loads fail for another reason.");
}
BENCHMARK(TenLoadsWithoutAPlace)->Unit(benchmark::kMicrosecond);

void OneChangeOfStock(benchmark::State& state)
{
    AtMost(state, 10us);
    GrownTown town;
    int amount = 5;
    // The sign flips before each call: -5, then 5, then -5 again. The changes cancel out in pairs,
    // so the stock does not drift however many rounds are run.
    for (auto _ : state) town.Game->Inventory->Add(ResourceKind::Food, amount = -amount, false);
}
BENCHMARK(OneChangeOfStock)->Unit(benchmark::kMicrosecond);

void OneFinishedWall(benchmark::State& state)
{
    AtMost(state, 50us);
    GrownTown town;
    // No wall is built here. The notice alone is given again and again for one unchanged layout,
    // so the figure is the cost of what logistics does on hearing it.
    for (auto _ : state) town.Game->Logistics->OnBuildingLayoutChanged();
}
BENCHMARK(OneFinishedWall)->Unit(benchmark::kMicrosecond);
}
}
