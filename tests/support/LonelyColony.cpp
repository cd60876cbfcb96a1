#include "tests/support/LonelyColony.h"

#include "engine/core/Time.h"
#include "engine/math/SeededRandom.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/residents/Newcomers.h"
#include "game/residents/ResidentRoutine.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/Heights.h"
#include "game/world/TileMap.h"
#include "game/world/WorldGrid.h"
#include "tests/support/DrawnTown.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace Vantreth
{
namespace
{
constexpr int FarthestMiddle = 14;
constexpr int FarthestLot = 14;
constexpr int AllStorableKinds = 95;

int Distance(GridPosition a, GridPosition b) { return std::max(std::abs(a.X - b.X), std::abs(a.Z - b.Z)); }

template <class Act>
void ForEachAround(GridPosition middle, int radius, Act act)
{
    for (int z = middle.Z - radius; z <= middle.Z + radius; ++z)
        for (int x = middle.X - radius; x <= middle.X + radius; ++x) act(GridPosition{x, z});
}

int BuildingSaveData::*ShelfOf(ResourceKind kind)
{
    switch (kind)
    {
    case ResourceKind::Wood: return &BuildingSaveData::StoredWood;
    case ResourceKind::Stone: return &BuildingSaveData::StoredStone;
    case ResourceKind::Food: return &BuildingSaveData::StoredFood;
    case ResourceKind::IronOre: return &BuildingSaveData::StoredIronOre;
    case ResourceKind::Iron: return &BuildingSaveData::StoredIron;
    case ResourceKind::Water: return &BuildingSaveData::StoredWater;
    default: throw std::runtime_error("No stockpile takes that.");
    }
}

int& StockOf(VantrethSaveData& record, ResourceKind kind)
{
    switch (kind)
    {
    case ResourceKind::Wood: return record.Wood;
    case ResourceKind::Stone: return record.Stone;
    case ResourceKind::Food: return record.Food;
    case ResourceKind::IronOre: return record.IronOre;
    case ResourceKind::Iron: return record.Iron;
    default: return record.Water;
    }
}
}

LonelyColony::LonelyColony(Ground ground, int people, int seed) : terrain(SeededWorld::Generate(seed))
{
    Record.Seed = seed;
    middle = FindMiddle(ground);
    Record.LastSaveUnix = Time::Utc();
    Record.TutorialStage = BeginnerTutorialSystem::CompleteStage;
    // Rewards of the story would come on top of what a test gives.
    Record.QuestStage = QuestSystem::TotalCount();
    Record.HasBaseCenter = true;
    Record.BaseX = middle.X;
    Record.BaseZ = middle.Z;
    Record.UnlockRadius = FarthestMiddle + FarthestLot;
    constexpr float half = (SeededWorld::Size - 1) * 0.5f;
    Record.HasCameraFrame = true;
    Record.CameraFocusX = static_cast<float>(middle.X) - half;
    Record.CameraFocusZ = static_cast<float>(middle.Z) - half;
    Record.CameraZoom = 8;
    // Morning.
    Record.WorldTimeOfDay = 0.3f;

    constexpr const char* Names[] = {"Ada", "Rowan", "Mira", "Jonas", "Nia", "Tomas", "Sable", "Elias", "Jun", "Lena"};
    std::vector<GridPosition> places = TilesAround(middle);
    // Also between the trees.
    std::erase_if(places, [this](GridPosition tile) { return !IsLand(tile); });
    for (int i = 0; i < people; ++i)
    {
        const int round = i / static_cast<int>(std::size(Names)) + 1;
        const std::string given = Names[i % std::size(Names)];
        const std::string name = round > 1 ? Fill("{0} {1}", given, round) : given;
        SettlerSaveData resident = Newcomers::Visitor(i + 1, name, 1000 + 77 * i, 60);
        if (i == 0) resident.Id = "ada";
        if (i == 1) resident.Id = "rowan";
        const GridPosition tile = places.at(static_cast<std::size_t>(i) % places.size());
        resident.X = static_cast<float>(tile.X) - half;
        resident.Y = SeededWorld::TileSurfaceHeight(seed, tile.X, tile.Z, TerrainAt(tile)) + Heights::Standing;
        resident.Z = static_cast<float>(tile.Z) - half;
        Record.Settlers.push_back(std::make_shared<SettlerSaveData>(resident));
    }
}

// ---- The land

TerrainKind LonelyColony::TerrainAt(GridPosition tile) const
{
    return TileMap::Contains(tile) ? terrain[static_cast<std::size_t>(WorldGrid::ToTileId(tile))]
                                   : TerrainKind::DeepWater;
}

bool LonelyColony::IsLand(GridPosition tile) const { return !IsWaterTerrain(TerrainAt(tile)); }

bool LonelyColony::GrowsThere(GridPosition tile, ResourceKind kind) const
{
    if (!TileMap::Contains(tile)) return false;
    const auto wild = SeededWorld::ResourceAt(Record.Seed, tile.X, tile.Z, TerrainAt(tile));
    return wild && wild->Kind == kind && !std::ranges::count(Record.DepletedResourceIds, WorldGrid::ToTileId(tile));
}

GridPosition LonelyColony::FindMiddle(Ground ground) const
{
    const GridPosition center{SeededWorld::Center, SeededWorld::Center};
    if (ground == Ground::Meadow) return center;

    GridPosition best = center;
    int most = -1;
    ForEachAround(center, FarthestMiddle, [&](GridPosition tile) {
        if (!IsLand(tile)) return;
        int count = 0, land = 0;
        ForEachAround(tile, 4, [&](GridPosition near) {
            land += IsLand(near);
            count += ground == Ground::Shore  ? !IsLand(near)
                     : ground == Ground::Wood ? GrowsThere(near, ResourceKind::Wood)
                                              : GrowsThere(near, ResourceKind::Stone);
        });
        // There must be room for people and houses.
        if (land < 45 || count <= most) return;
        most = count;
        best = tile;
    });
    return best;
}

std::vector<GridPosition> LonelyColony::TilesAround(GridPosition from) const
{
    std::vector<GridPosition> tiles;
    ForEachAround(from, FarthestLot, [&](GridPosition tile) { tiles.push_back(tile); });
    std::ranges::stable_sort(tiles, {}, [&](GridPosition tile) {
        return (tile.X - from.X) * (tile.X - from.X) + (tile.Z - from.Z) * (tile.Z - from.Z);
    });
    return tiles;
}

// ---- The town

bool LonelyColony::IsLot(GridPosition tile) const
{
    bool isDry = true;
    ForEachAround(tile, 1, [&](GridPosition near) { isDry = isDry && IsLand(near); });
    // A wall around it must leave the people outside.
    return isDry && Distance(tile, middle) > 3 && std::ranges::none_of(Record.Buildings, [&](const auto& building) {
               return Distance(tile, {building->X, building->Z}) < 3;
           });
}

void LonelyColony::Clear(GridPosition tile)
{
    if (GrowsThere(tile, ResourceKind::Wood) || GrowsThere(tile, ResourceKind::Stone))
        Record.DepletedResourceIds.push_back(WorldGrid::ToTileId(tile));
}

BuildingSaveData& LonelyColony::Place(BuildingKind kind, GridPosition tile, bool isFinished)
{
    const auto building = std::make_shared<BuildingSaveData>();
    building->BuildingId = Fill("building {0}", Record.Buildings.size());
    building->Kind = kind;
    building->X = tile.X;
    building->Z = tile.Z;
    building->FacingQuarterTurns = BuildingSystem::FacingToward(tile, middle);
    building->ConstructionComplete = isFinished;
    building->ConstructionStartedUnix = Time::Utc() - 1000;
    building->ConstructionProgress = isFinished ? 1 : 0.01f;
    BuildingSystem::GetCost(kind, building->ReservedWood, building->ReservedStone);
    building->StockpileConfigured = kind == BuildingKind::Stockpile;
    building->StockpileFilterMask = AllStorableKinds;
    if (kind == BuildingKind::Farm && isFinished) building->FarmStage = FarmPlotStage::ReadyToHarvest;

    const auto at = [](GridPosition place) {
        return Vector3(static_cast<float>(place.X), 0, static_cast<float>(place.Z));
    };
    ForEachAround(tile, 1, [&](GridPosition near) {
        if (near == tile || PlacementRules::OverlapsNaturalResource(kind, at(tile), building->FacingQuarterTurns,
                                                                    at(near), GrowsThere(near, ResourceKind::Stone)))
            Clear(near);
    });
    Record.Buildings.push_back(building);
    return *building;
}

void LonelyColony::Raise(std::string_view letters)
{
    for (const char letter : letters)
    {
        const auto kind = KindOfLetter(static_cast<char>(std::toupper(letter)));
        const std::vector<GridPosition> tiles = TilesAround(middle);
        const auto lot = std::ranges::find_if(tiles, [this](GridPosition tile) { return IsLot(tile); });
        if (!kind || lot == tiles.end()) throw std::runtime_error(std::string("No lot for ") + letter);
        Place(*kind, *lot, !std::islower(letter));
        if (*kind == BuildingKind::Hearth) Record.HearthFuelEndsUnix = Time::Utc() + 720;
    }
}

void LonelyColony::WallIn(BuildingKind kind)
{
    const auto found = std::ranges::find(Record.Buildings, kind, [](const auto& building) { return building->Kind; });
    if (found == Record.Buildings.end()) throw std::runtime_error("There is nothing to wall in.");
    const GridPosition inside{(*found)->X, (*found)->Z};
    ForEachAround(inside, 2, [&](GridPosition tile) {
        if (Distance(tile, inside) == 2 && IsLand(tile)) Place(BuildingKind::WoodenWall, tile, true);
    });
}

void LonelyColony::Store(ResourceKind kind, float share)
{
    int& stock = StockOf(Record, kind);
    stock = 0;
    for (const auto& building : Record.Buildings)
    {
        if (building->Kind != BuildingKind::Stockpile || !building->ConstructionComplete) continue;
        const int room = ColonyLogisticsSystem::CapacityFor(*building);
        int& stored = (*building).*ShelfOf(kind);
        stored = std::min(static_cast<int>(share * static_cast<float>(room) + 0.5f),
                          ColonyLogisticsSystem::RemainingCapacity(*building));
        stock += stored;
    }
}

void LonelyColony::ForEach(const std::function<void(SettlerSaveData& resident, int number)>& change)
{
    int number = 0;
    for (const auto& resident : Record.Settlers) change(*resident, number++);
}

// ---- Any other one

namespace
{
struct Drawer
{
    bool OneIn(int count) { return random.Next(count) == 0; }
    float Share() { return static_cast<float>(random.NextDouble()); }

    void DrawBody(SettlerSaveData& resident, int state)
    {
        const float low = random.Range(2, 20);
        if (state == 1) resident.Health = low;
        if (state == 2) resident.Energy = low;
        if (state == 3) resident.Warmth = low;
        if (state == 4) resident.Thirst = resident.Hunger = low;
        if (state == 5)
        {
            resident.Illness = IllnessKind::Fever;
            resident.IllnessSeverity = random.Range(30, 95);
            resident.IllnessStartedUnix = Time::Utc() - 100;
        }
    }
    void DrawDay(SettlerSaveData& resident)
    {
        if (OneIn(2)) resident.WorkFocus = SettlerWorkFocus(random.Next(7));
        if (!OneIn(3)) return;
        resident.RoutineCustomized = true;
        resident.ScheduleBlocks.clear();
        const bool isFlexible = OneIn(2);
        for (int i = 0; i < ScheduleSlotCount; ++i) resident.ScheduleBlocks.push_back(isFlexible ? 0 : random.Next(4));
    }

    SeededRandom random;
};
}

LonelyColony DrawLonelyColony(int number, std::string& text)
{
    Drawer draw{SeededRandom(number)};
    SeededRandom& random = draw.random;
    constexpr const char* Grounds[] = {"meadow", "wood", "rocks", "shore"};
    const int ground = random.Next(4);
    const int people = draw.OneIn(6) ? random.Next(13, 31) : random.Next(2, 9);
    LonelyColony colony(LonelyColony::Ground(ground), people, random.Next(1, 100'000));
    VantrethSaveData& record = colony.Record;

    std::string town;
    for (const char letter : std::string_view("PSFFOHKWRLQC"))
        if (!draw.OneIn(4)) town += draw.OneIn(5) ? static_cast<char>(std::tolower(letter)) : letter;
    for (int beds = 2; beds < people; beds += 2)
        if (!draw.OneIn(4)) town += 'S';
    if (draw.OneIn(3)) town += "P";
    if (draw.OneIn(3)) town += "KSH";
    colony.Raise(town);

    constexpr const char* Stocks[] = {"nothing stored", "some stock", "full of everything", "full of wood and ore"};
    const int stock = random.Next(4);
    const float share = stock == 0 ? 0.0f : stock == 1 ? 0.08f : 0.25f;
    for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food, ResourceKind::Water})
        colony.Store(kind, stock == 3 ? 0 : share);
    if (stock == 3) colony.Store(ResourceKind::Wood, 0.5f);
    if (stock == 3) colony.Store(ResourceKind::IronOre, 0.5f);
    // Without any stockpile it lies loose.
    if (record.Food == 0 && draw.OneIn(2)) record.Food = record.Water = random.Next(1, 30);

    constexpr const char* Bodies[] = {"well", "weak", "exhausted", "cold", "thirsty and hungry", "ill", "in every way"};
    const int body = draw.OneIn(2) ? 0 : random.Next(1, 7);
    const bool hasLoads = draw.OneIn(4), hasOneDuty = draw.OneIn(4);
    const auto duty = SettlerWorkFocus(random.Next(7));
    colony.ForEach([&](SettlerSaveData& resident, int) {
        draw.DrawBody(resident, body == 6 ? random.Next(6) : body);
        draw.DrawDay(resident);
        if (hasOneDuty) resident.WorkFocus = duty;
        if (hasLoads)
        {
            resident.CarriedResourceKind = draw.OneIn(2) ? ResourceKind::Wood : ResourceKind::Stone;
            resident.CarriedResourceAmount = random.Next(1, 5);
        }
    });

    record.WorldTimeOfDay = draw.Share();
    record.Season = SeasonKind(random.Next(4));
    record.SeasonStartedUnix = Time::Utc();
    record.ColonyRations = RationPolicy(random.Next(3));
    if (draw.OneIn(3)) record.ActiveResearchProject = 0;
    if (draw.OneIn(3)) record.ActiveCraftRecipe = random.Next(3);
    if (draw.OneIn(3)) colony.Marked = random.Next(1, 9);
    const bool isAway = draw.OneIn(6);
    if (isAway) record.LastSaveUnix -= random.Next(1, 5) * 86'400;
    std::string walled;
    if (draw.OneIn(4))
        for (const auto& building : std::vector(record.Buildings))
            if (walled.empty() && building->ConstructionComplete && draw.OneIn(4))
            {
                walled = BuildingSystem::DisplayName(building->Kind);
                colony.WallIn(building->Kind);
            }

    if (draw.OneIn(3)) colony.PlannedAtNoon = draw.OneIn(2) ? "SG" : "Q";

    text = Fill("{0} people, {1}, town {2}, {3}, {4}", people, Grounds[ground], town, Stocks[stock], Bodies[body]);
    if (hasLoads) text += ", with loads in hand";
    if (hasOneDuty && duty != SettlerWorkFocus::None) text += Fill(", all on {0} duty", DutyName(duty));
    if (!walled.empty()) text += Fill(", {0} walled in", walled);
    if (isAway) text += ", after days of absence";
    if (!colony.PlannedAtNoon.empty()) text += Fill(", {0} planned at noon", colony.PlannedAtNoon);
    return colony;
}
}
