#pragma once

#include "engine/draw/Picture.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonKind.h"
#include "game/surface/WeatherKind.h"
#include "tests/support/PlayedGame.h"

namespace Engine
{
class Camera;
}

// The real land of a seed with its light, seasons and weather, without an account, a colony or an interface.
namespace Vantreth
{
class ShownWorld : public PlayedGame
{
public:
    explicit ShownWorld(int seed);
    // Of a saved colony only the world counts.
    explicit ShownWorld(const VantrethSaveData& record);

    VantrethGame& Game() const { return game; }
    WorldGrid& World() const { return *game.World; }
    Camera& View() const { return *camera; }

    void SetSeason(SeasonKind season);
    // 0..1; it moves on as in play, with the frames.
    void SetTimeOfDay(float timeOfDay);
    void SetWeather(WeatherKind weather);

    // The zoom is half the visible height in units; the focus is a point on the ground.
    void LookAt(float x, float z, float zoom, float yaw = 45, float pitch = 52);
    // The middle of a view with meadow, wood, rock and water in it.
    Vector2 FindVariedPlace() const;

    // Presented at once.
    void RunFrame(double seconds);
    // The next frame as a person would see it; none without drawing.
    Picture Take(double seconds = 1.0 / 30);

private:
    VantrethGame& game;
    Camera* camera = nullptr;
};
}
