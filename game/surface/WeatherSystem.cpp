#include "game/surface/WeatherSystem.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cmath>

// When weather comes and goes and what it does. How rain and air move stands in SeasonalAir.cpp.
namespace Vantreth
{
namespace
{
constexpr double FirstWeatherDelaySeconds = 48;
constexpr float HeavyFogDensity = 0.0135f;

struct WeatherLook
{
    const char* Name;
    float WorkSpeed;
    float FarmYield;
    float NeedsDrain;
    // The fog is at least so dense.
    float FogDensity;
    Color FogTint;
    float FogTintShare;
    const char* Announcement;
};

// In the order of WeatherKind.
constexpr WeatherLook Looks[] = {
    {"Clear Skies", 1, 1, 1, 0, {}, 0, "The weather has cleared."},
    {"Light Rain", 0.92f, 1.5f, 1, 0.0105f, Hex("657878"), 0.22f, "Farms thrive, but outdoor work slows slightly."},
    {"Cold Snap", 0.84f, 0.55f, 1.12f, 0.0088f, Hex("9AADB3"), 0.18f,
     "Needs drain faster and outdoor work is difficult."},
    {"Heatwave", 0.88f, 0.72f, 1.24f, 0, Hex("B99B71"), 0.22f, "Settlers need food sooner and crops struggle."},
    {"Heavy Fog", 0.94f, 1, 1, HeavyFogDensity, Hex("82908B"), 0.32f, "Visibility falls and travel slows."},
};

const WeatherLook& LookOf(WeatherKind weather)
{
    return weather >= WeatherKind::Clear && weather <= WeatherKind::HeavyFog ? Looks[static_cast<int>(weather)]
                                                                             : Looks[0];
}
}

void WeatherSystem::Configure(VantrethGame& owner)
{
    game = &owner;
    colonyCamera = Camera::Main();
    random = SeededRandom(game->World->Seed() ^ 0x2D741);
    CreateRain();
    CreateSeasonMotes();
    nextWeatherChange = Time::Scaled() + FirstWeatherDelaySeconds;
}

const char* WeatherSystem::DisplayName() const { return LookOf(current).Name; }

WeatherKind WeatherSystem::GameplayWeather() const
{
    return EffectiveWeatherForStage(ColonyProgression::CurrentStage(game), current);
}

float WeatherSystem::WorkSpeedMultiplier() const { return LookOf(GameplayWeather()).WorkSpeed; }
float WeatherSystem::FarmYieldMultiplier() const { return LookOf(GameplayWeather()).FarmYield; }
float WeatherSystem::NeedsDrainMultiplier() const { return LookOf(GameplayWeather()).NeedsDrain; }

bool WeatherSystem::ShouldApplySevereWeatherPressure(int storyStage, WeatherKind weather)
{
    return storyStage >= SevereWeatherUnlockQuestStage ||
           (weather != WeatherKind::ColdSnap && weather != WeatherKind::Heatwave);
}

WeatherKind WeatherSystem::EffectiveWeatherForStage(int storyStage, WeatherKind weather)
{
    return ShouldApplySevereWeatherPressure(storyStage, weather) ? weather : WeatherKind::Clear;
}

WeatherKind WeatherSystem::NextWeatherForStage(int storyStage, int randomValue)
{
    const unsigned value = static_cast<unsigned>(randomValue);
    if (storyStage < SevereWeatherUnlockQuestStage) return value % 2 != 0 ? WeatherKind::LightRain : WeatherKind::Clear;
    return static_cast<WeatherKind>(1 + value % 4);
}

WeatherKind WeatherSystem::WeatherForSeason(SeasonKind season, WeatherKind drawn)
{
    if (season == SeasonKind::Winter && drawn == WeatherKind::Heatwave) return WeatherKind::HeavyFog;
    if (season == SeasonKind::Summer && drawn == WeatherKind::ColdSnap) return WeatherKind::LightRain;
    return drawn;
}

float WeatherSystem::WeatherFogDensity(WeatherKind weather, float baseDensity)
{
    const float base = std::isfinite(baseDensity) ? std::max(0.0f, baseDensity) : 0;
    const float least = LookOf(weather).FogDensity;
    return least > 0 ? std::min(std::max(base, least), HeavyFogDensity) : base;
}

void WeatherSystem::OnUpdate()
{
    if (!game) return;
    // First of all, or the first picture of a rain would show its drops before they have their size.
    if (Time::Scaled() >= nextWeatherChange) DecideNextWeather();
    if (current == WeatherKind::LightRain) MoveRain();
    MoveSeasonMotes();
    ApplyAtmosphere();
}

void WeatherSystem::DecideNextWeather()
{
    // Every spell is followed by a clear one.
    if (!returningToClear && current != WeatherKind::Clear)
    {
        returningToClear = true;
        return SetWeather(WeatherKind::Clear, random.Range(28, 42));
    }
    returningToClear = false;
    WeatherKind next = NextWeatherForStage(ColonyProgression::CurrentStage(game), random.Next());
    if (game->Seasons) next = WeatherForSeason(game->Seasons->Current(), next);
    if (next != WeatherKind::Clear || current != WeatherKind::Clear) SetWeather(next, random.Range(48, 72));
    else nextWeatherChange = Time::Scaled() + random.Range(36, 54);
}

void WeatherSystem::SetWeather(WeatherKind weather, double duration)
{
    current = weather;
    nextWeatherChange = Time::Scaled() + duration;
    if (rainRoot) rainRoot->SetActive(weather == WeatherKind::LightRain);
    if (game) game->TellNews(std::string(DisplayName()) + ": " + LookOf(weather).Announcement);
}

// The time of day has set the fog in this very frame, so nothing adds up.
void WeatherSystem::ApplyAtmosphere()
{
    static_assert(std::tuple_size_v<decltype(inTheAir)> == std::size(Looks));
    const float step = static_cast<float>(Time::ScaledStep()) / FadeSeconds;
    const float density = Surroundings::FogDensity;
    for (std::size_t i = 0; i < inTheAir.size(); ++i)
    {
        const WeatherKind weather{static_cast<int>(i)};
        const WeatherLook& look = Looks[i];
        inTheAir[i] = Clamp01(inTheAir[i] + (weather == current ? step : -step));
        const float share = SmoothStep(inTheAir[i]);
        Surroundings::FogDensity += (WeatherFogDensity(weather, density) - density) * share;
        Surroundings::FogColor = Blend(Surroundings::FogColor, look.FogTint, look.FogTintShare * share);
    }
}
}
