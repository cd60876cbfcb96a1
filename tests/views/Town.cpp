/*
 * Raises towns from drawings made of letters and photographs them for four sheets: walls, daily
 * life, stockpiles and placement previews. Each function hands its drawing to RaiseTown around the
 * same middle tile, adds what the drawing cannot say, and passes the world to TakeAll. That goes
 * through the shared NearTakes, so every sheet shows the same five views, and the name of the
 * sheet keeps their files apart.
 */
#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "game/buildings/BuildingPlacementPreview.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/SettlerSaveData.h"
#include "game/world/Heights.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/DrawnTown.h"
#include "tests/support/LandNames.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <span>

using namespace Vantreth;

namespace
{
constexpr GridPosition Middle{32, 28};

struct Take
{
    const char* Name;
    SeasonKind Season;
    float Time;
    float Zoom;
    float Yaw;
};

void LookAt(ShownWorld& shown, GridPosition tile, float zoom, float yaw)
{
    // Tile 29.5 would be the origin of the world, so the middle tile 32, 28 lies at 2.5, -1.5.
    shown.LookAt(static_cast<float>(tile.X) - 29.5f, static_cast<float>(tile.Z) - 29.5f, zoom, yaw);
}

// Smoke has risen, and gates have opened.
void TakeAll(ShownWorld& shown, const std::filesystem::path& folder, const std::string& name,
             std::span<const Take> takes)
{
    Display::Resize(1920, 1080);
    for (const Take& take : takes)
    {
        Show(shown, {"", take.Season, take.Time});
        LookAt(shown, Middle, take.Zoom, take.Yaw);
        // Forty pictures at steps of 0.1 are thrown away, which gives the town 4 seconds before
        // the one that is saved.
        for (int i = 0; i < 40; ++i) shown.Take(0.1);
        Save(shown.Take(), folder / (name + "-" + take.Name + ".png"));
    }
}

// The name becomes the end of the file name, as in palisades-noon.png.
constexpr Take NearTakes[] = {{"noon", SeasonKind::Spring, Noon, 4.5f, 45},
                              {"behind", SeasonKind::Spring, Noon, 4.5f, 225},
                              {"night", SeasonKind::Spring, Night, 4.5f, 45},
                              {"snow", SeasonKind::Winter, Noon, 4.5f, 45},
                              {"default", SeasonKind::Spring, Noon, DefaultZoom, 45}};

// ---- Walls

constexpr const char* Palisades[] = {
    "#.##.#G#..#", //
    "...#......#", //
    "#..###.##.G", //
    "#..#..#####", //
    "...#...#.#.", //
    "######.#.#.", //
    "..#....###.", //
    "..G.^.G.T..", //
    "..#..#####.", //
};

void TakePalisades(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    RaiseTown(shown.Game(), Middle, Palisades);
    TakeAll(shown, folder, "palisades", NearTakes);
}

// ---- What moves: doors and gates before friends, sleepers, fires

constexpr const char* LivedIn[] = {
    "S.S.S.H.K", //
    ".........", //
    "#G##G##G#", //
    ".........", //
    "H.R.W.H.S", //
};

void TakeLife(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    const BuildingSystem& town = RaiseTown(shown.Game(), Middle, LivedIn, [](BuildingSaveData& building) {
        // Turns all Shelters the same way, whatever the drawing would give them.
        if (building.Kind == BuildingKind::Shelter) building.FacingQuarterTurns = 0;
    });
    int number = 0;
    for (const PlacedBuilding* building : town.PlacedBuildings())
    {
        const BuildingKind kind = building->Kind();
        if (kind != BuildingKind::Shelter && kind != BuildingKind::WoodenGate) continue;
        // Shelters and gates share one count. Numbers 3 and 5 get nobody, so that they can be seen
        // without a person; of the rest, a Shelter with an even number gets a sleeper, and all
        // others get somebody standing in front.
        ++number;
        if (number == 3 || number == 5) continue;
        SettlerSaveData person;
        person.Id = std::to_string(number);
        // One unit against the building's forward direction.
        const Vector3 before = building->Object().Position() - building->Object().Forward();
        SettlerAgent& resident = shown.Game().Residents->AddResident(person, before);
        resident.SetUpdating(false);
        if (kind != BuildingKind::Shelter || number % 2 != 0) continue;
        resident.SetHomeAssignment(building->Data->BuildingId, 0);
        resident.Object().SetPosition(building->Object().Position());
        // The pause is far longer than all takes together, so the sleeper is still asleep in the
        // last one. It has been given this Shelter as its home and moved into it first.
        SettlerState::Of(resident).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping in Shelter"});
    }
    TakeAll(shown, folder, "life", NearTakes);
}

// ---- Stockpiles: a column for each level, a row for each kind of goods; none above, all below

constexpr const char* Stockpiles[] = {
    "P.P.P.P.P", "", "P.P.P.P.P", "", "P.P.P.P.P", "", "P.P.P.P.P",
};

void TakeStockpiles(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    RaiseTown(shown.Game(), Middle, Stockpiles, [](BuildingSaveData& stockpile) {
        // Finds the place in the drawing from the tile. X from 28 to 36 gives columns 0 to 4, and
        // Z from 31 down to 25 gives rows 0 to 3.
        const int column = (stockpile.X - Middle.X + 4) / 2, row = (Middle.Z + 3 - stockpile.Z) / 2;
        stockpile.FacingQuarterTurns = 0;
        stockpile.StockpileLevel = column + 1;
        int* const goods[] = {&stockpile.StoredWood, &stockpile.StoredStone, &stockpile.StoredFood,
                              &stockpile.StoredIron, &stockpile.StoredWater};
        // Row 0 stays empty, row 1 holds only the goods of its column, row 2 all but those, and
        // row 3 everything. The stockpile at 34, 29 is column 3 of row 1: level 4, with 10 iron
        // and nothing else. The order of the pointers above decides which goods belong to which
        // column.
        for (int i = 0; i < 5; ++i)
            *goods[i] = row == 3 || (row == 1 && i == column) || (row == 2 && i != column) ? 10 : 0;
    });
    TakeAll(shown, folder, "stockpiles", NearTakes);
}

// ---- The preview in its colours: of a Shelter and of what has another size

void TakePreviews(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    RaiseTown(shown.Game(), Middle, std::array{"....S....", "", "", "", "", "", "", "", "....S...."});
    const auto show = [&](int x, int z, PlacementPreviewState state, BuildingKind kind, int facing, Vector2 size) {
        // The tile is used without a test, so the offsets must stay inside the world.
        const WorldTile* tile = shown.World().GetTile({Middle.X + x, Middle.Z + z});
        SceneObject::Create("Preview").Add<BuildingPlacementPreview>().Show(
            tile->Object().Position() + Vector3(0, Heights::Building, 0), size, state, kind, facing);
    };
    int column = -3;
    for (const PlacementPreviewState state : {PlacementPreviewState::Clear, PlacementPreviewState::AutoClear,
                                              PlacementPreviewState::Nearby, PlacementPreviewState::Blocked})
    {
        // Columns -3, -1, 1 and 3 give 0 to 3 quarter turns, so each state also shows the Shelter
        // in another direction. The footprint is asked for with the same turn, to match the
        // facing.
        show(column, 2, state, BuildingKind::Shelter, (column + 3) / 2,
             BuildingSystem::GetOrientedFootprint(BuildingKind::Shelter, (column + 3) / 2));
        show(column, 0, state, BuildingKind::ClanTownHall, 0,
             BuildingSystem::GetOrientedFootprint(BuildingKind::ClanTownHall, 0));
        // The wall gets its size by hand, long in one direction, instead of from its footprint.
        show(column, -2, state, BuildingKind::WoodenWall, 1, {0.82f, 2.82f});
        column += 2;
    }
    TakeAll(shown, folder, "preview", NearTakes);
}

constexpr Sheet Sheets[] = {
    {"palisades", "walls with corners, junctions and gates", TakePalisades},
    {"life", "doors before friends, sleepers and fires", TakeLife},
    {"stockpiles", "a Stockpile with its levels and contents", TakeStockpiles},
    {"preview", "where a building would stand, in all colours", TakePreviews},
};
const TablePart<Sheet> town("Town", Sheets);
}
