/*
 * Builds a game root with land, seasons, camera, light and weather, and draws it frame by frame.
 * The constructor creates the systems one after the other and uses the public setters for their
 * first state. SetSeason and SetTimeOfDay configure their system anew from a fresh record, so they
 * can be called again at any time afterwards. RunFrame and Take both advance the game and present,
 * but Take also copies the picture.
 */
#include "tests/support/ShownWorld.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallColony.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr float CameraDistance = 32;
constexpr double Forever = 1e9;

template <class System>
System& Create(VantrethGame& game, const char* name)
{
    return SceneObject::Create(name, &game.Object()).Add<System>();
}

VantrethSaveData RecordOf(int seed)
{
    VantrethSaveData record;
    record.Seed = seed;
    return record;
}
}

ShownWorld::ShownWorld(int seed) : ShownWorld(RecordOf(seed)) {}

ShownWorld::ShownWorld(const VantrethSaveData& record) : game(SmallColony::CreateRoot())
{
    game.World = &Create<WorldGrid>(game, "World");
    game.World->Configure(game, record);
    game.Seasons = &Create<SeasonSystem>(game, "Season Calendar");
    // The setters reach through the pointers in game, so each is called only after its system
    // exists.
    SetSeason(SeasonKind::Spring);

    SceneObject& object = SceneObject::Create("Colony Camera");
    object.SetTag(Camera::MainTag);
    camera = &object.Add<Camera>();
    LookAt(0.5f, 0.5f, 7.15f);

    game.Atmosphere = &Create<VantrethAtmosphere>(game, "Warm Sun");
    SetTimeOfDay(0.4f);
    game.Weather = &Create<WeatherSystem>(game, "Weather System");
    game.Weather->Configure(game);
}

void ShownWorld::SetSeason(SeasonKind season)
{
    // All but the season has its default here, whatever record the constructor was given.
    VantrethSaveData record;
    record.Season = season;
    game.Seasons->Configure(game, record);
}

void ShownWorld::SetTimeOfDay(float timeOfDay)
{
    VantrethSaveData record;
    record.WorldTimeOfDay = timeOfDay;
    game.Atmosphere->Configure(game, record);
}

void ShownWorld::SetWeather(WeatherKind weather) { game.Weather->SetWeather(weather, Forever); }

void ShownWorld::LookAt(float x, float z, float zoom, float yaw, float pitch)
{
    const Quaternion rotation = FromEuler(pitch, yaw, 0);
    camera->Size = zoom;
    // The camera backs away from the focus along its own line of sight, which keeps that point in
    // the middle at every angle. Without rotation it would stand at z - 32.
    camera->Object().SetLocal(Vector3(x, 0, z) - rotation * Vector3(0, 0, CameraDistance), rotation, Vector3(1));
}

// Counts the terrain in a square of 13 by 13 tiles around each candidate and keeps the one whose
// scarcest kind is most frequent.
Vector2 ShownWorld::FindVariedPlace() const
{
    constexpr int reach = 6;
    Vector2 best(0.5f);
    int mostOfTheRarest = -1;
    // The margin of 8 is wider than the reach of 6, so the squares stay on the map.
    for (int z = 8; z < WorldGrid::DefaultSize - 8; ++z)
        for (int x = 8; x < WorldGrid::DefaultSize - 8; ++x)
        {
            int meadow = 0, wood = 0, rock = 0, water = 0;
            for (int nearZ = z - reach; nearZ <= z + reach; ++nearZ)
                for (int nearX = x - reach; nearX <= x + reach; ++nearX)
                    switch (World().GetTile({nearX, nearZ})->Terrain())
                    {
                    case TerrainKind::Forest: ++wood; break;
                    case TerrainKind::Rock: ++rock; break;
                    case TerrainKind::ShallowWater:
                    case TerrainKind::DeepWater: ++water; break;
                    default: ++meadow;
                    }
            // Rock and water count double, so half as much of them is enough: 60 meadow, 50 wood,
            // 20 rock and 30 water score 40.
            const int rarest = std::min({meadow, wood, 2 * rock, 2 * water});
            // On a tie the first place found stays.
            if (rarest <= mostOfTheRarest) continue;
            mostOfTheRarest = rarest;
            // From tile numbers to the ground: tile 30 becomes 0.5.
            best = {static_cast<float>(x) - 29.5f, static_cast<float>(z) - 29.5f};
        }
    return best;
}

void ShownWorld::RunFrame(double seconds)
{
    PlayedGame::RunFrame(seconds);
    Present();
}

Picture ShownWorld::Take(double seconds)
{
    // The base method only runs the frame. The one of this class would present it before it could
    // be read.
    PlayedGame::RunFrame(seconds);
    Picture picture = Display::Read();
    Present();
    return picture;
}
}
