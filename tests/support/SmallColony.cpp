/*
 * Puts a small colony together by hand, without running the game's own boot. CreateRoot makes a
 * bare root, and the constructor hangs the map, job board, camera, interface and input below it,
 * in that order. Residents and buildings are added later through save records, as if they had been
 * loaded. Boot is the other way: it starts the game's full boot on a given root.
 */
#include "tests/support/SmallColony.h"

#include "engine/core/Scene.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/pick/Collider.h"
#include "engine/text/Text.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/panels/HudSettingsPage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/GatherJobBoard.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/SaveText.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <stdexcept>

namespace Vantreth
{
VantrethGame& SmallColony::CreateRoot()
{
    SceneObject& object = SceneObject::Create("Vantreth");
    // An inactive object runs no routines.
    object.SetActive(false);
    VantrethGame& game = object.Add<VantrethGame>();
    // Children that came with the game, and an opening screen if there is one, go before the root
    // becomes active.
    for (SceneObject* child : object.Children()) child->Destroy();
    if (VantrethLoadingScreen* opening = Scene::First<VantrethLoadingScreen>(true)) opening->Object().Destroy();
    object.SetActive(true);
    return game;
}

void SmallColony::Boot(VantrethGame& game)
{
    // Nobody would let the time run again.
    if (!Preferences::Has(HudSettingsPage::CriticalPausePreference))
        Preferences::SetInteger(HudSettingsPage::CriticalPausePreference, 0);
    // This only starts the routine and does not wait for the colony to be complete.
    game.StartRoutine(game.BootColony());
}

SmallColony::SmallColony() : Game(CreateRoot())
{
    Game.Inventory = std::make_unique<ResourceInventory>();
    SceneObject::Create("Settlers", &Game.Object());

    VantrethSaveData record;
    record.Seed = 12345;
    record.UnlockRadius = 7;
    // Add sets the handle in Game before Configure runs, so a system can already find itself and
    // the earlier ones through the root.
    Add<WorldGrid>(Game.World).Configure(Game, record);
    Add<GatherJobBoard>(Game.JobBoard);

    Add<VantrethCameraController>(Game.CameraController).Configure(Game, record);
    View = Camera::Main();

    // It speaks and remembers the selection, but shows no panels that could lie under a tap.
    Add<VantrethHud>(Game.Hud).Said.Subscribe(Game, [this](const std::string& text) { toast = text; });
    Add<WorldInputController>(Game.WorldInput).Configure(Game);
    Frame();
    // Both calls throw away what the set-up left behind, so a test sees only its own save requests
    // and toasts.
    WantsSave();
    Toast();
}

SettlerAgent& SmallColony::AddResident(const std::string& name, const Vector3& position)
{
    SettlerSaveData record;
    // The id is the name in lower case, "Mara" becoming "mara", so names in one colony should
    // differ by more than their case.
    record.Id = ToLower(name);
    record.DisplayName = name;
    SettlerAgent& resident = Game.Residents->AddResident(record, position);
    resident.SetUpdating(false);
    return resident;
}

BuildingSystem& SmallColony::Town()
{
    // An existing system is kept, whoever added it, and is not configured again.
    if (!Game.Buildings) Add<BuildingSystem>(Game.Buildings).Configure(Game, VantrethSaveData());
    return *Game.Buildings;
}

PlacedBuilding& SmallColony::AddBuilding(BuildingKind kind, const Vector3& position, bool isComplete)
{
    BuildingSaveData record;
    record.Kind = kind;
    const GridPosition tile = WorldGrid::WorldToGrid(position);
    // A record holds a tile and an offset from its standing position. If that lies at x 0.5 and
    // the building is wanted at 0.7, the offset is 0.2.
    const Vector3 offset = position - Game.World->GetStandingPosition(tile);
    record.X = tile.X;
    record.Z = tile.Z;
    record.UsesFreePosition = true;
    record.PositionOffsetX = offset.x;
    record.PositionOffsetZ = offset.z;
    if (!isComplete)
    {
        record.ConstructionStartedUnix = 1;
        // GetCost writes the full price into both fields of the record.
        BuildingSystem::GetCost(kind, record.ReservedWood, record.ReservedStone);
    }
    PlacedBuilding* building = Town().Restore(record, SaveVersion);
    // Restore gives null when it cannot place the building.
    if (!building) throw std::runtime_error("There is no place for the " + BuildingSystem::DisplayName(kind) + ".");
    return *building;
}

SmallColony::Point SmallColony::ScreenOf(const Vector3& point) const
{
    const Vector3 position = View->ToScreen(point);
    // The engine counts y from the bottom, taps from the top: at a height of 720, 100 becomes 620.
    return {position.x, static_cast<float>(Screen::Height()) - position.y};
}

void SmallColony::TapNow(Point position)
{
    // Turns y back again, so a point from ScreenOf reaches the input as the engine first gave it.
    Game.WorldInput->Tap({position.x, static_cast<float>(Screen::Height()) - position.y});
}
}
