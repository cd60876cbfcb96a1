#include "game/root/ColonyWiring.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/sound/SoundSource.h"
#include "engine/text/Text.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/look/VantrethPalette.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
// ---- Places that are more than a system with its values

void CreateSettlers(VantrethGame& game, const VantrethSaveData&) { SceneObject::Create("Settlers", &game.Object()); }

void LightTheLand(VantrethGame&, const VantrethSaveData&)
{
    Surroundings::AmbientLight = Hex("A9B6A7");
    Surroundings::HasFog = true;
    Surroundings::FogColor = Hex("A9B9B2");
    Surroundings::FogDensity = 0.011f;
}

// The sun and the clock of days that moves it.
void CreateSun(VantrethGame& game, const VantrethSaveData& loaded)
{
    SceneObject& object = SceneObject::Create("Warm Sun", &game.Object());
    object.SetLocalRotation(FromEuler(52, -34, 0));
    Light& sun = object.Add<Light>();
    sun.Kind = LightKind::Sun;
    sun.Color = Hex("FFE2B8");
    sun.Intensity = 1.15f;
    sun.CastsShadows = true;
    game.Atmosphere = &object.Add<VantrethAtmosphere>();
    game.Atmosphere->Configure(&game, sun,
                               loaded.Version >= 28 ? loaded.WorldTimeOfDay : VantrethAtmosphere::StartingTimeOfDay,
                               std::max(1, loaded.ColonyDay));
}

void CaptureTimeOfDay(const VantrethGame& game, VantrethSaveData& record)
{
    record.ColonyDay = std::max(1, record.ColonyDay);
    if (!game.Atmosphere) return;
    record.WorldTimeOfDay = game.Atmosphere->TimeOfDay();
    record.ColonyDay = game.Atmosphere->DayNumber();
}

void CaptureSeason(const VantrethGame& game, VantrethSaveData& record)
{
    record.Season = game.Seasons->Current();
    record.SeasonStartedUnix = game.Seasons->StartedUnix();
}

// The frame of the last play, else both founders in sight.
CameraFrame StartingFrame(const VantrethGame& game, const VantrethSaveData& loaded)
{
    if (loaded.Version >= 151 &&
        VantrethCameraController::IsSavedWorldFrameValid(loaded.HasCameraFrame, loaded.CameraFocusX,
                                                         loaded.CameraFocusZ, loaded.CameraZoom, loaded.CameraYaw))
        return {loaded.CameraFocusX, loaded.CameraFocusZ, loaded.CameraZoom, loaded.CameraYaw};

    const int stage = ColonyProgression::CurrentStage(&game);
    Vector3 focus = WorldGrid::CenterWorld();
    const auto& residents = game.Settlers();
    if (residents.size() >= 2 && residents[0] && residents[1])
        focus = VantrethCameraController::StartingWorldFocusForStage(stage, focus, residents[0]->Object().Position(),
                                                                     residents[1]->Object().Position());
    return {focus.x, focus.z, VantrethCameraController::StartingWorldZoomForStage(stage), 45};
}

void CreateCamera(VantrethGame& game, const VantrethSaveData& loaded)
{
    const CameraFrame frame = StartingFrame(game, loaded);
    // At top level, since the root stands still; it ends with the root all the same.
    SceneObject& object = SceneObject::Create("Colony Camera");
    object.SetTag(Camera::MainTag);
    Camera& camera = object.Add<Camera>();
    camera.ClearColor = Hex("9EB2AD");
    camera.Near = 0.1f;
    camera.Far = 120;
    camera.Size = frame.Zoom;
    object.Add<SoundListener>();

    auto& controller = object.Add<VantrethCameraController>();
    controller.Configure({frame.FocusX, WorldGrid::CenterWorld().y, frame.FocusZ}, frame.Zoom, frame.Yaw);
    controller.InspectionExited.Subscribe(game, &VantrethGame::EndFocusedInspectionPresentation);
    controller.WorldFrameChanged.Subscribe(game, &VantrethGame::RequestSave);
    game.CameraController = &controller;
}

void CaptureCamera(const VantrethGame& game, VantrethSaveData& record)
{
    const auto frame = game.CameraController ? game.CameraController->CaptureWorldFrame() : std::nullopt;
    const CameraFrame written = frame.value_or(CameraFrame{});
    record.HasCameraFrame = frame.has_value();
    record.CameraFocusX = written.FocusX;
    record.CameraFocusZ = written.FocusZ;
    record.CameraZoom = written.Zoom;
    record.CameraYaw = written.Yaw;
}

// ---- The kinds of place

using ConfigureFunction = void (*)(VantrethGame&, const VantrethSaveData&);
using CaptureFunction = void (*)(const VantrethGame&, VantrethSaveData&);

constexpr bool Needed = true;
constexpr bool Optional = false;

// A place whose system is built. Reference is the root's handle, such as &VantrethGame::JobBoard.
template <auto Reference, class System>
constexpr SystemPlace Built(BootStep step, const char* objectName, bool neededBySave,
                            ConfigureFunction configure = nullptr, CaptureFunction capture = nullptr)
{
    return {step,
            objectName,
            neededBySave,
            [](VantrethGame& game, SceneObject& object) { game.*Reference = &object.Add<System>(); },
            [](const VantrethGame& game) { return (game.*Reference).Get() != nullptr; },
            configure,
            capture};
}

// A point of the order at which something happens without a system of its own.
constexpr SystemPlace Act(BootStep step, ConfigureFunction act, CaptureFunction capture = nullptr)
{
    return {step, nullptr, false, nullptr, nullptr, act, capture};
}

// A place that waits for its system. Until then a save keeps the system's values as they were loaded.
constexpr SystemPlace Open(BootStep step, const char* objectName, bool neededBySave)
{
    return {step, objectName, neededBySave};
}

using enum BootStep;

constexpr SystemPlace Table[] = {
    Built<&VantrethGame::JobBoard, GatherJobBoard>(ColonySystems, "Gather Jobs", Optional),
    Open(ColonySystems, "Building System", Optional),
    Open(ColonySystems, "Quest System", Needed),
    // Created here, configured only after the saved buildings stand.
    Open(ColonySystems, "Beginner Tutorial", Needed),
    Open(ColonySystems, "Family System", Needed),
    // Here the saved buildings are placed, then the tutorial is configured.
    Built<&VantrethGame::RoofRooms, RoofRoomSystem>(
        ColonySystems, "Roof and Room System", Needed,
        [](VantrethGame& game, const VantrethSaveData&) { game.RoofRooms->Configure(game); }),
    Open(ColonySystems, "Colony Logistics", Needed),
    Open(ColonySystems, "Colony Requests", Needed),
    Open(ColonySystems, "Beacon Network", Needed),
    Open(ColonySystems, "Trade Caravan", Needed),
    Open(ColonySystems, "Research System", Needed),
    Open(ColonySystems, "Workshop Production", Needed),
    Open(ColonySystems, "Resident Extraction", Needed),
    Open(ColonySystems, "Colony Store", Needed),
    // Created here, configured once the residents exist: its stage counts them.
    Open(ColonySystems, "Colony Events", Needed),
    Built<&VantrethGame::Seasons, SeasonSystem>(
        ColonySystems, "Season Calendar", Needed,
        [](VantrethGame& game, const VantrethSaveData& loaded) {
            game.Seasons->Configure(game, loaded.Version, loaded.Season, loaded.SeasonStartedUnix);
        },
        CaptureSeason),
    Open(ColonySystems, "Agriculture System", Needed),
    Open(ColonySystems, "Colony Welfare", Needed),
    Open(ColonySystems, "Resident Cooking", Needed),
    Open(ColonySystems, "Colony Services", Needed),
    Open(ColonySystems, "Colony Hydration", Needed),
    Open(ColonySystems, "Colony Warmth", Needed),

    // The parent of all residents, then the founders and whoever else was saved.
    Act(Residents, CreateSettlers),
    // Here the colony events are configured.
    Open(Residents, "Resident Relationships", Needed),
    Open(Residents, "Colony Chronicle", Needed),
    Open(Residents, "Scout Expeditions", Needed),

    Open(Frontier, "Trail Watch", Needed),
    Open(Frontier, "Wildlife System", Optional),
    Open(Frontier, "Frontier Threats", Needed),
    Open(Frontier, "Enemy Faction Incursions", Needed),

    Act(Presentation, LightTheLand),
    Act(Presentation, CreateSun, CaptureTimeOfDay),
    Act(Presentation, CreateCamera, CaptureCamera),
    Built<&VantrethGame::Weather, WeatherSystem>(Presentation, "Weather System", Optional,
                                                 [](VantrethGame& game, const VantrethSaveData& loaded) {
                                                     game.Weather->Configure(game, Camera::Main(), loaded.Seed);
                                                 }),
    Built<&VantrethGame::Audio, VantrethAudio>(
        Presentation, "Vantreth Audio", Optional,
        [](VantrethGame& game, const VantrethSaveData&) { game.Audio->Configure(); }),
    Open(Presentation, "Resident Housing", Needed),
    Open(Presentation, "Colony Alert Center", Optional),
    Built<&VantrethGame::Hud, VantrethHud>(
        Presentation, "HUD", Optional, [](VantrethGame& game, const VantrethSaveData&) { game.Hud->Configure(game); }),
    Built<&VantrethGame::WorldInput, WorldInputController>(Presentation, "World Input", Optional,
                                                           [](VantrethGame& game, const VantrethSaveData&) {
                                                               game.WorldInput->Configure(game, *Camera::Main(),
                                                                                          *game.CameraController);
                                                           }),
};
}

bool ColonyWiring::HasOpenPlaces()
{
    for (const SystemPlace& place : Table)
        if (place.ObjectName && !place.Create) return true;
    return false;
}

int ColonyWiring::FounderAppearanceSeed(std::string_view founderId, int candidateSeed)
{
    if (EqualIgnoringCase(founderId, "ada")) return candidateSeed | 1;
    if (EqualIgnoringCase(founderId, "rowan")) return candidateSeed & ~1;
    return candidateSeed;
}

void ColonyWiring::Run(BootStep step, VantrethGame& game, const VantrethSaveData& loaded)
{
    for (const SystemPlace& place : Table)
    {
        if (place.Step != step) continue;
        if (place.Create) place.Create(game, SceneObject::Create(place.ObjectName, &game.Object()));
        if (place.Configure) place.Configure(game, loaded);
    }
}

bool ColonyWiring::IsReadyToSave(const VantrethGame& game)
{
    for (const SystemPlace& place : Table)
        if (place.NeededBySave && place.Exists && !place.Exists(game)) return false;
    return true;
}

void ColonyWiring::Capture(const VantrethGame& game, VantrethSaveData& record)
{
    for (const SystemPlace& place : Table)
        if (place.Capture) place.Capture(game, record);
}
}
