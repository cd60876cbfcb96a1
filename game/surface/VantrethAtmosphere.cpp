#include "game/surface/VantrethAtmosphere.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/SeasonSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace Vantreth
{
namespace
{
constexpr double TimeSaveInterval = 30;

constexpr float NightSunIntensity = 0.38f;
constexpr float DaySunIntensity = 0.91f;
constexpr float WinterSunIntensity = 0.87f;
constexpr float NightFogDensity = 0.0069f;
constexpr float DayFogDensity = 0.004f;
constexpr float WinterDayFogDensity = 0.0052f;

struct DayColors
{
    Color Sun;
    Color GoldenSun;
    Color Ambient;
    Color Fog;
    Color Background;
};

constexpr DayColors Days[] = {
    {Hex("FFF1DA"), Hex("F4A56A"), Hex("7F967C"), Hex("AFC5B6"), Hex("82B5BD")},
    {Hex("FDE9D0"), Hex("F4A56A"), Hex("7B8E7A"), Hex("A8B8AA"), Hex("7FAFBA")},
    {Hex("F7DBB7"), Hex("E99C68"), Hex("817764"), Hex("A89B87"), Hex("879FA3")},
    {Hex("E5F0F2"), Hex("E8B58E"), Hex("6A817C"), Hex("A1B4B6"), Hex("789EAD")},
};
constexpr DayColors OtherDay{Hex("FFF0D7"), Hex("F4A56A"), Hex("7E927C"), Hex("ACBDAF"), Hex("86B1BA")};

constexpr Color NightSun = Hex("7185A7");
constexpr Color NightAmbient = Hex("526B7D");
constexpr Color NightFog = Hex("344D61");
constexpr Color NightBackground = Hex("304A61");

const DayColors& DayOf(SeasonKind season) { return IsKnown(season) ? Days[static_cast<int>(season)] : OtherDay; }
}

void VantrethAtmosphere::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    if (!sun) sun = &Object().Add<Light>();
    sun->Kind = LightKind::Sun;
    sun->CastsShadows = true;
    Surroundings::HasFog = true;

    dayNumber = std::max(1, loaded.ColonyDay);
    timeOfDay = IsHeldAtFirstDawn()                    ? FirstDawnTimeOfDay
                : std::isfinite(loaded.WorldTimeOfDay) ? Remainder(loaded.WorldTimeOfDay, 1)
                                                       : StartingTimeOfDay;
    nextTimeSave = Time::Unscaled() + TimeSaveInterval;
    ApplyLighting();
}

void VantrethAtmosphere::Capture(VantrethSaveData& record) const
{
    record.WorldTimeOfDay = timeOfDay;
    record.ColonyDay = dayNumber;
}

const char* VantrethAtmosphere::PeriodName() const
{
    if (timeOfDay < 0.23f) return "Dawn";
    if (timeOfDay < 0.47f) return "Day";
    return timeOfDay < 0.66f ? "Evening" : "Night";
}

bool VantrethAtmosphere::IsHeldAtFirstDawn() const { return ShouldHoldFirstDawn(game->CurrentLesson()); }

void VantrethAtmosphere::OnUpdate()
{
    if (!sun) return;
    if (IsHeldAtFirstDawn()) timeOfDay = FirstDawnTimeOfDay;
    else
    {
        const float before = timeOfDay;
        timeOfDay = Remainder(timeOfDay + static_cast<float>(Time::ScaledStep() / FullDaySeconds), 1);
        if (timeOfDay < before)
        {
            if (dayNumber < std::numeric_limits<int>::max()) ++dayNumber;
            game->RequestSave();
        }
    }
    ApplyLighting();
    if (Time::Unscaled() < nextTimeSave) return;
    nextTimeSave = Time::Unscaled() + TimeSaveInterval;
    game->RequestSave();
}

VantrethAtmosphere::Lighting VantrethAtmosphere::LightingAt(float timeOfDay, SeasonKind season)
{
    const float daylight = Clamp01(0.72f * std::sin(2 * std::numbers::pi_v<float> * (timeOfDay - 0.18f)) + 0.45f);
    const float morning = 1 - std::min(10 * std::abs(timeOfDay - 0.22f), 1.0f);
    const float evening = 1 - std::min(9 * std::abs(timeOfDay - 0.64f), 1.0f);
    // The moon passes through the zenith, where the last hour's way meets that of the first. All shadows would leap.
    const float midnight = SmoothStep(1 - std::min(timeOfDay, 1 - timeOfDay) / 0.1f);
    const bool isWinter = season == SeasonKind::Winter;
    const DayColors& day = DayOf(season);

    Lighting light;
    light.Sun = Blend(NightSun, Blend(day.Sun, day.GoldenSun, std::max(morning, evening)), daylight);
    light.SunIntensity = Blend(NightSunIntensity, isWinter ? WinterSunIntensity : DaySunIntensity, daylight);
    light.SunDegrees = {Blend(18 + 137 * Clamp01(timeOfDay), 90, midnight), 38 * timeOfDay - 34, 0};
    light.Ambient = Blend(NightAmbient, day.Ambient, daylight);
    light.Fog = Blend(NightFog, day.Fog, daylight);
    light.FogDensity = Blend(NightFogDensity, isWinter ? WinterDayFogDensity : DayFogDensity, daylight);
    light.Background = Blend(NightBackground, day.Background, daylight);
    return light;
}

void VantrethAtmosphere::Apply(const Lighting& lighting, Light& sun)
{
    sun.Color = lighting.Sun;
    sun.Intensity = lighting.SunIntensity;
    sun.Object().SetRotation(FromEuler(lighting.SunDegrees));
    Surroundings::AmbientLight = lighting.Ambient;
    Surroundings::FogColor = lighting.Fog;
    Surroundings::FogDensity = lighting.FogDensity;
    if (Camera* camera = Camera::Main()) camera->ClearColor = lighting.Background;
}

void VantrethAtmosphere::ApplyLighting() const
{
    Apply(LightingAt(timeOfDay, game->Seasons ? game->Seasons->Current() : SeasonKind::Spring), *sun);
}
}
