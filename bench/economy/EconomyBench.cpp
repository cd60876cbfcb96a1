#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"

// What 30 residents and a town of 200 buildings ask of the colony's goods, meals, warmth and homes.
namespace Vantreth
{
namespace
{
struct GrownTown : BootedColony
{
    GrownTown()
    {
        VantrethSaveData colony = FullColony();
        Service::Save(colony);
        Game = &Open();
    }
    Handle<VantrethGame> Game;
};

// Pace, warmth, home and claim of everybody, as their frame reads them.
void WhatWorkersAskInAFrame(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    GrownTown town;
    const VantrethGame& game = *town.Game;
    std::size_t allocations = 0;
    for (auto _ : state)
    {
        const std::size_t before = AllocationCount();
        for (const SettlerAgent* resident : game.Settlers())
        {
            benchmark::DoNotOptimize(game.Welfare->WorkSpeedMultiplier());
            benchmark::DoNotOptimize(game.Store->HarvestMultiplier() * game.Store->WoodSpecialistMultiplier());
            benchmark::DoNotOptimize(game.Warmth->HeatGainAt(resident->Object().Position()));
            benchmark::DoNotOptimize(game.Housing->IsShelterHoused(*resident));
            benchmark::DoNotOptimize(game.Cooking->IsClaimValid(resident));
        }
        allocations += AllocationCount() - before;
    }
    AtMost(state, "allocations", static_cast<double>(allocations), 0);
}
BENCHMARK(WhatWorkersAskInAFrame)->Unit(benchmark::kMicrosecond);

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
        ColonyLogisticsSystem::SetStored(data, ResourceKind::Wood, 0);
        const int room = ColonyLogisticsSystem::RemainingCapacity(data);
        if (room > 0 && withRoom < 4) ++withRoom;
        else ColonyLogisticsSystem::SetStored(data, ResourceKind::Wood, room);
        for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
            if (WorldTile* tile = game.World->GetTile({data.X + offset.X, data.Z + offset.Z})) tile->SetOccupied(true);
    }
    PlacedBuilding* stockpile;
    WorldTile* approach;
    DeliveryFailureKind failure{};
    for (auto _ : state)
        for (int i = 0; i < 10; ++i)
            game.Logistics->TryFindDelivery(game.Settlers()[i], ResourceKind::Wood, stockpile, approach, failure);
    if (failure != DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path)
        state.SkipWithError("The loads fail for another reason.");
}
BENCHMARK(TenLoadsWithoutAPlace)->Unit(benchmark::kMicrosecond);

void OneChangeOfStock(benchmark::State& state)
{
    AtMost(state, 10us);
    GrownTown town;
    int amount = 5;
    for (auto _ : state) town.Game->Inventory->Add(ResourceKind::Food, amount = -amount, false);
}
BENCHMARK(OneChangeOfStock)->Unit(benchmark::kMicrosecond);

void OneFinishedWall(benchmark::State& state)
{
    AtMost(state, 50us);
    GrownTown town;
    for (auto _ : state) town.Game->Logistics->OnBuildingLayoutChanged();
}
BENCHMARK(OneFinishedWall)->Unit(benchmark::kMicrosecond);
}
}
