#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/SeededRandom.h"
#include "game/Engine.h"
#include "game/society/story/Lesson.h"
#include "game/surface/SeasonKind.h"
#include "game/surface/WeatherKind.h"

#include <array>
#include <vector>

// Short spells of weather on top of the seasons: each changes work, harvest and needs and tints the fog, and rain
// falls. It also owns the air of the season, a few drifting petals, sparks, leaves or flakes that follow the camera.
// All that it shows stands below its object.
namespace Engine
{
class Camera;
class Mesh;
class MeshRenderer;
}

namespace Vantreth
{
class VantrethGame;

class WeatherSystem final : public Component
{
public:
    static constexpr int RainDropCount = 42;
    static constexpr int TotalSeasonMoteBudget = 28;
    // The air changes slowly with the weather; the rules change at once.
    static constexpr float FadeSeconds = 3;
    // A young colony knows neither cold snaps nor heatwaves.
    static constexpr int SevereWeatherUnlockQuestStage = StageOf(Lesson::Wood);

    void Configure(VantrethGame& owner);

    WeatherKind Current() const { return current; }
    const char* DisplayName() const;
    // What counts for the rules at the colony's stage.
    WeatherKind GameplayWeather() const;
    float WorkSpeedMultiplier() const;
    float FarmYieldMultiplier() const;
    float NeedsDrainMultiplier() const;

    void SetWeather(WeatherKind weather, double duration);

    static WeatherKind EffectiveWeatherForStage(int storyStage, WeatherKind weather);
    static bool ShouldApplySevereWeatherPressure(int storyStage, WeatherKind weather);
    static WeatherKind NextWeatherForStage(int storyStage, int randomValue);
    // Nobody believes in a heatwave over snow, nor in a cold snap at midsummer.
    static WeatherKind WeatherForSeason(SeasonKind season, WeatherKind drawn);
    static float WeatherFogDensity(WeatherKind weather, float baseDensity);
    static int ActiveSeasonMoteCount(SeasonKind season);
    static Vector3 SeasonMoteScale(SeasonKind season, int index, float orthographicSize);

    void OnUpdate() override;

private:
    // The middle of what the camera sees, on the ground.
    Vector3 Anchor() const;
    float Zoom() const;

    void DecideNextWeather();
    void ApplyAtmosphere();

    void CreateRain();
    void ResetRainDrop(SceneObject& drop, bool isNew);
    void MoveRain();

    void CreateSeasonMotes();
    void ResetSeasonMote(SceneObject& mote, bool isNew);
    SeasonKind SeasonInTheAir() const;
    void RefreshSeasonStyle();
    void MoveSeasonMotes();

    Handle<VantrethGame> game;
    Handle<Camera> colonyCamera;
    SeededRandom random{0};
    WeatherKind current = WeatherKind::Clear;
    // How much of each weather is in the air, in the order of WeatherKind.
    std::array<float, 5> inTheAir{1, 0, 0, 0, 0};
    double nextWeatherChange = 0;
    bool returningToClear = false;

    // Children of this object, which end with it.
    SceneObject* rainRoot = nullptr;
    std::vector<SceneObject*> rainDrops;
    std::vector<MeshRenderer*> seasonMotes;
    // None yet.
    SeasonKind visibleSeason{-1};
};
}
