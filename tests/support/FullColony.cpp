#include "tests/support/FullColony.h"

#include "game/world/Heights.h"
#include "game/world/WorldGrid.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
VantrethSaveData Make(int seed, std::int64_t utc, bool isRaid, int daysOfGrowth = 0)
{
    FullColonyMaker colony(seed, utc, daysOfGrowth);

    colony.BuildTown();
    colony.BuildRoofs();
    colony.ClearAndRegrow();

    colony.RaiseFamily();
    colony.SettleResidents();
    colony.GiveMemories();
    colony.Acquaint();

    colony.FillStockpiles();
    colony.WorkTheFields();
    colony.WorkTheSites();
    colony.RunWorkshopAndResearch();
    colony.CookAndCare();
    colony.VisitStore();

    colony.CountDeeds();
    colony.ReleaseAnimals(isRaid);
    colony.RememberRaids();
    if (isRaid) colony.SendRaiders();
    colony.JoinGuild();
    colony.OpenGate();

    colony.SetClocks();
    colony.SetTasks();
    colony.TellStory();
    return colony.Record;
}
}

VantrethSaveData FullColony(int seed, std::int64_t utc) { return Make(seed, utc, false); }
VantrethSaveData FullColonyInRaid(int seed, std::int64_t utc) { return Make(seed, utc, true); }
VantrethSaveData LargeColony(int seed, std::int64_t utc) { return Make(seed, utc, false, 28); }

FullColonyMaker::FullColonyMaker(int seed, std::int64_t utc, int daysOfGrowth)
    : Utc(utc), DaysOfGrowth(daysOfGrowth), terrain(SeededWorld::Generate(seed))
{
    Record.Seed = seed;
    Record.LastSaveUnix = utc;
}

TerrainKind FullColonyMaker::TerrainAt(GridPosition tile) const
{
    return TileMap::Contains(tile) ? terrain[WorldGrid::ToTileId(tile)] : TerrainKind::DeepWater;
}

bool FullColonyMaker::IsOpen(GridPosition tile) const
{
    if (IsWaterTerrain(TerrainAt(tile))) return false;
    const int id = WorldGrid::ToTileId(tile);
    return !hasBuilding[id] && !hasWildNode[id];
}

std::vector<GridPosition> FullColonyMaker::OpenTiles(int nearest, int farthest) const
{
    std::vector<GridPosition> tiles;
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const GridPosition tile = WorldGrid::FromTileId(id);
        const int distance = WorldGrid::GridDistanceFromCenter(tile);
        if (distance >= nearest && distance <= farthest && IsOpen(tile)) tiles.push_back(tile);
    }
    return tiles;
}

Vector3 FullColonyMaker::StandingPosition(GridPosition tile) const
{
    constexpr float half = (SeededWorld::Size - 1) * 0.5f;
    const float height = SeededWorld::TileSurfaceHeight(Record.Seed, tile.X, tile.Z, TerrainAt(tile));
    return {static_cast<float>(tile.X) - half, height + Heights::Standing, static_cast<float>(tile.Z) - half};
}

std::vector<BuildingSaveData*> FullColonyMaker::BuildingsOf(BuildingKind kind) const
{
    std::vector<BuildingSaveData*> found;
    for (const auto& building : Record.Buildings)
        if (building->Kind == kind && building->ConstructionComplete) found.push_back(building.get());
    return found;
}

std::string FullColonyMaker::TakeWorker(SettlerWorkFocus duty)
{
    for (const auto& resident : Record.Settlers)
    {
        if (resident->WorkFocus != duty || std::ranges::count(busy, resident->Id)) continue;
        busy.push_back(resident->Id);
        return resident->Id;
    }
    return {};
}

const SettlerSaveData& FullColonyMaker::AnyResident(SeededRandom& random) const
{
    return *Record.Settlers[random.Next(static_cast<int>(Record.Settlers.size()))];
}
}
