/*
 * Builds small towns around one tile and photographs them for two sheets, one of construction
 * stages and one of roofs, defenses and selection. Both go through CreateTown, which links a
 * building system to the game and clears the ground, and end in TakeAll, which saves one large
 * picture for each Take. Between the two they place buildings through Plan or Build and change
 * their state directly.
 */
#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <span>

using namespace Vantreth;

namespace
{
constexpr GridPosition Middle{38, 28};
constexpr float Night = 0.85f;

BuildingSystem& CreateTown(ShownWorld& shown)
{
    VantrethGame& game = shown.Game();
    BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    game.Buildings = &town;
    town.Configure(game, {});
    // Less than 7 tiles away in both directions means a square of 13 by 13, x from 32 to 44 and z
    // from 22 to 34. Whatever the sheets build has to stay inside it to stand on cleared ground.
    for (WorldTile* tile : shown.World().Object().GetAll<WorldTile>())
        if (tile->Resource() && std::abs(tile->Grid().X - Middle.X) < 7 && std::abs(tile->Grid().Z - Middle.Z) < 7)
            shown.World().MarkResourceDepleted(tile->Resource());
    return town;
}

struct Take
{
    const char* Name;
    float Time;
    float Zoom;
    float Yaw;
};

void TakeAll(ShownWorld& shown, const std::filesystem::path& folder, std::span<const Take> takes)
{
    Display::Resize(1920, 1080);
    for (const Take& take : takes)
    {
        Show(shown, {"", SeasonKind::Spring, take.Time});
        // Converts tiles to world units, where tile 29.5 would be the origin: tile 38, 28 becomes
        // 8.5, -1.5.
        shown.LookAt(static_cast<float>(Middle.X) - 29.5f, static_cast<float>(Middle.Z) - 29.5f, take.Zoom, take.Yaw);
        shown.RunFrame(0.05);
        Save(shown.Take(), folder / take.Name);
    }
}

// ---- Building sites

struct Progress
{
    float Work;
    // The share of the reserved wood and stone that has been delivered.
    float Supplied;
};
constexpr Progress Stages[] = {{0.01f, 0}, {0.09f, 0.5f}, {0.2f, 1}, {0.5f, 1}, {0.8f, 1}};

void TakeSites(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    BuildingSystem& town = CreateTown(shown);
    int z = Middle.Z - 3;
    for (const BuildingKind kind :
         {BuildingKind::Shelter, BuildingKind::WoodenWall, BuildingKind::Bedroll, BuildingKind::ClanTownHall})
    {
        // Each kind gets a row along x, with its stages at 34, 36, 38, 40 and 42; the rows lie at
        // z 25, 27, 29 and 31.
        int x = Middle.X - 4;
        for (const Progress& stage : Stages)
        {
            PlacedBuilding& site = Plan(town, kind, {x, z});
            site.Data->ConstructionProgress = stage.Work;
            // The cast rounds down, so half of 5 reserved pieces counts as 2 delivered.
            site.Data->DeliveredWood = static_cast<int>(stage.Supplied * static_cast<float>(site.Data->ReservedWood));
            site.Data->DeliveredStone = static_cast<int>(stage.Supplied * static_cast<float>(site.Data->ReservedStone));
            // The values above are written straight into the data, so the visual is refreshed once
            // they are all set.
            site.RefreshConstructionVisual();
            x += 2;
        }
        z += 2;
    }
    constexpr Take takes[] = {{"sites-noon.png", Noon, 4.5f, 45},
                              {"sites-behind.png", Noon, 4.5f, 225},
                              {"sites-night.png", Night, 4.5f, 45},
                              {"sites-default.png", Noon, DefaultZoom, 45}};
    TakeAll(shown, folder, takes);
}

// ---- Roofs, worn defenses and selected buildings

void TakeRoofs(int seed, const std::filesystem::path& folder)
{
    // The seed, the roofs and the plans all go into the record before the world is made from it;
    // the buildings beneath them follow afterwards.
    VantrethSaveData record;
    record.Seed = seed;
    const auto id = [](int x, int z) { return WorldGrid::ToTileId({Middle.X + x, Middle.Z + z}); };
    // One alone, two in a row, a corner of three, one over a house; beside them three plans.
    for (const auto& [x, z] : {std::pair{-4, 0}, {-2, 0}, {-1, 0}, {1, 0}, {2, 0}, {2, 1}, {4, 0}})
        record.RoofZoneIds.push_back(id(x, z));
    // The last plan lies over the tile where a Shelter is built below; the other three get a
    // Bedroll each.
    record.RoofPlans = {{id(-4, 3), 0, {}}, {id(-2, 3), 0.5f, {}}, {id(0, 3), 0.9f, {}}, {id(4, 3), 0.9f, {}}};
    ShownWorld shown(record);
    BuildingSystem& town = CreateTown(shown);
    for (const int x : {-4, -2, 1}) Build(town, BuildingKind::Bedroll, {Middle.X + x, Middle.Z});
    for (const int x : {-1, 2}) Build(town, BuildingKind::DiningTable, {Middle.X + x, Middle.Z});
    Build(town, BuildingKind::Shelter, {Middle.X + 4, Middle.Z}).SetSelected(true);
    Build(town, BuildingKind::Shelter, {Middle.X + 4, Middle.Z + 3});
    for (const int x : {-4, -2, 0}) Build(town, BuildingKind::Bedroll, {Middle.X + x, Middle.Z + 3});

    int x = Middle.X - 5;
    for (const BuildingKind kind : {BuildingKind::WoodenWall, BuildingKind::WoodenWall, BuildingKind::WoodenGate,
                                    BuildingKind::SpikeTrap, BuildingKind::GuardTower})
    {
        PlacedBuilding& defense = Build(town, kind, {x, Middle.Z - 3});
        defense.SetCondition(x % 2 == 0 ? 90.0f : 20.0f);
        defense.SetSelected(true);
        x += 2;
    }
    // The roof system comes after all buildings, and the game points to it before Configure
    // receives that game.
    RoofRoomSystem& roofs = SceneObject::Create("Roofs", &shown.Game().Object()).Add<RoofRoomSystem>();
    shown.Game().RoofRooms = &roofs;
    roofs.Configure(shown.Game());

    constexpr Take takes[] = {{"roofs-noon.png", Noon, 4.5f, 45},
                              {"roofs-behind.png", Noon, 4.5f, 225},
                              {"roofs-default.png", Noon, DefaultZoom, 45}};
    TakeAll(shown, folder, takes);
}

constexpr Sheet Rows[] = {
    {"sites", "buildings under construction in all stages", TakeSites},
    {"roofs", "roofs over single tiles and their plans, worn defenses, selected buildings", TakeRoofs},
};
const TablePart<Sheet> sites("Sites", Rows);
}
