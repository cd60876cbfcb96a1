#include "bench/Limits.h"
#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/root/ColonyProgression.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/FullColony.h"
#include "tests/support/SmallColony.h"

// What the player's hand and the rest of the game ask of a large town.
namespace Vantreth
{
namespace
{
std::shared_ptr<BuildingSaveData> Saved(BuildingKind kind, int x, int z)
{
    auto building = std::make_shared<BuildingSaveData>();
    building->Kind = kind;
    building->X = x;
    building->Z = z;
    return building;
}

// The full colony's land with another town.
struct Town : SmallColony
{
    explicit Town(const std::vector<std::shared_ptr<BuildingSaveData>>& buildings)
    {
        VantrethSaveData record = FullColony();
        record.Buildings = buildings;
        record.UnlockRadius = WorldGrid::MaxUnlockRadius;
        Game.World->Object().Destroy();
        Add<WorldGrid>(Game.World).Configure(Game, record);
        Add<BuildingSystem>(Game.Buildings).Configure(Game, record);
        Game.Inventory->Add(ResourceKind::Wood, 1'000'000, false);
        Game.Inventory->Add(ResourceKind::Stone, 1'000'000, false);
    }
    WorldTile* Tile(int x, int z) { return Game.World->GetTile({x, z}); }
};

void PreviewWithoutAFreeSite(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    std::vector<std::shared_ptr<BuildingSaveData>> buildings;
    for (int z = 19; z <= 41; ++z)
        for (int x = 19; x <= 41; ++x) buildings.push_back(Saved(BuildingKind::WoodenWall, x, z));
    Town town(buildings);
    BuildingSystem& system = *town.Game.Buildings;
    system.Select(BuildingKind::Shelter);
    const Vector3 point = town.Tile(30, 30)->Object().Position();
    for (auto _ : state) system.UpdatePlacementPreview(town.Tile(30, 30), point);
    if (system.ActivePlacementPreviewState() != PlacementPreviewState::Blocked) state.SkipWithError("there is room");
}
BENCHMARK(PreviewWithoutAFreeSite)->Unit(benchmark::kMillisecond);

void LineOfWallsJoinedToOthers(benchmark::State& state)
{
    AtMost(state, 3ms);
    std::vector<std::shared_ptr<BuildingSaveData>> buildings;
    for (int row = 0; row < 15; ++row)
        for (int x = 20; x < 40; ++x) buildings.push_back(Saved(BuildingKind::WoodenWall, x, 20 + row + row / 8));
    Town town(buildings);
    BuildingSystem& system = *town.Game.Buildings;
    std::string message;
    for (auto _ : state)
    {
        state.PauseTiming();
        system.Cancel();
        system.Select(BuildingKind::WoodenWall);
        state.ResumeTiming();
        int count;
        system.TryPlaceWallLine(town.Tile(20, 28), town.Tile(39, 28), count, message);
        state.PauseTiming();
        if (count != 20) state.SkipWithError(message.c_str());
        while (system.PlacedBuildings().size() > buildings.size())
            system.Demolish(system.PlacedBuildings().back(), message);
        town.Frame();
        state.ResumeTiming();
    }
}
BENCHMARK(LineOfWallsJoinedToOthers)->Unit(benchmark::kMillisecond);

void Restore(benchmark::State& state, VantrethSaveData record)
{
    SmallColony colony;
    colony.Game.World->Object().Destroy();
    colony.Add<WorldGrid>(colony.Game.World).Configure(colony.Game, record);
    for (auto _ : state)
    {
        colony.Add<BuildingSystem>(colony.Game.Buildings).Configure(colony.Game, record);
        state.PauseTiming();
        colony.Game.Buildings->Object().Destroy();
        colony.Frame();
        state.ResumeTiming();
    }
}

void RestoreTown(benchmark::State& state)
{
    AtMost(state, 15ms);
    VantrethSaveData record = FullColony();
    while (record.Buildings.size() < 250)
        record.Buildings.push_back(
            std::make_shared<BuildingSaveData>(*record.Buildings[record.Buildings.size() - 200]));
    Restore(state, record);
}
BENCHMARK(RestoreTown)->Unit(benchmark::kMillisecond);

void RestoreDamagedTown(benchmark::State& state)
{
    AtMost(state, 1s);
    VantrethSaveData record = FullColony();
    record.Buildings.assign(20'000, Saved(BuildingKind::WoodenWall, 30, 30));
    Restore(state, record);
}
BENCHMARK(RestoreDamagedTown)->Unit(benchmark::kMillisecond);

// Sites take every tile, but block no way yet: each is looked at.
void RegrowthAmongSites(benchmark::State& state)
{
    AtMost(state, 1ms);
    std::vector<std::shared_ptr<BuildingSaveData>> buildings;
    for (int z = 0; z < 60; ++z)
        for (int x = 0; x < 60; ++x)
        {
            buildings.push_back(Saved(BuildingKind::SpikeTrap, x, z));
            buildings.back()->ConstructionStartedUnix = 1;
        }
    Town town(buildings);
    WorldGrid& world = *town.Game.World;
    for (auto _ : state)
    {
        state.PauseTiming();
        for (int i = 0; i < 130; ++i)
        {
            town.Clock.Advance(0.1);
            Time::BeginFrame();
        }
        state.ResumeTiming();
        world.OnUpdate();
    }
    if (world.PendingWoodRegrowth() + world.PendingStoneRegrowth() == 0) state.SkipWithError("Something has grown.");
}
BENCHMARK(RegrowthAmongSites)->Unit(benchmark::kMillisecond);

void CountsOfTheTown(benchmark::State& state)
{
    AtMost(state, 1us);
    Town town(FullColony().Buildings);
    const BuildingSystem& system = *town.Game.Buildings;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(system.CompletedBuildingCount());
        benchmark::DoNotOptimize(system.CountBuildings(BuildingKind::Stockpile));
        benchmark::DoNotOptimize(ColonyProgression::CurrentStage(&town.Game));
    }
}
BENCHMARK(CountsOfTheTown)->Unit(benchmark::kMicrosecond);
}
}
