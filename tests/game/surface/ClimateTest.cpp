/*
 * Drives seasons, the time of day and the weather through a ShownWorld, whose frames and clock the
 * tests move by hand. Seasons follow the UTC clock, which SkipUtc can shift, while the day and the
 * weather follow game time and stand still at a time scale of 0. Configure() restores a saved
 * state, and the static functions of VantrethAtmosphere and WeatherSystem are checked without a
 * world. Fog and light end up in the shared Surroundings, so the order of frames and changes
 * matters when they are read.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/Material.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/WorldGrid.h"
#include "tests/support/Lessons.h"
#include "tests/support/ShownWorld.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Vantreth;

// ---- Seasons

TEST(Seasons, PassWhileTheColonyIsClosed)
{
    // A season lasts 720 s. Of the 2000 s since autumn began, two whole seasons take 1440 and lead
    // past winter to spring, which is then 560 s old. That leaves 720 - 560 = 160 s, shown as 02m
    // 40s.
    ShownWorld world(12345);
    SeasonSystem& seasons = *world.Game().Seasons;
    const std::int64_t now = Time::Utc();

    VantrethSaveData saved;
    saved.Season = SeasonKind::Autumn;
    saved.SeasonStartedUnix = now - 2000;
    seasons.Configure(world.Game(), saved);
    EXPECT_EQ(seasons.Current(), SeasonKind::Spring);
    EXPECT_EQ(seasons.StartedUnix(), now - 560);
    EXPECT_EQ(seasons.Countdown(), "02m 40s");
    EXPECT_EQ(world.World().VisualSeason(), SeasonKind::Spring);
}

TEST(Seasons, BeginAnewWhenTheClockIsSetBack)
{
    ShownWorld world(12345);
    world.SetSeason(SeasonKind::Winter);
    // The start of the winter now lies an hour in the future. If it stayed there, the season would
    // last that hour longer, so the start has to be brought back to the present.
    world.Clock.SkipUtc(-3600);
    for (int i = 0; i < 20; ++i) world.RunFrame(0.1);
    EXPECT_LE(world.Game().Seasons->StartedUnix(), Time::Utc());
    // One full season after the corrected start, spring must follow.
    world.Clock.SkipUtc(720);
    for (int i = 0; i < 20; ++i) world.RunFrame(0.1);
    EXPECT_EQ(world.Game().Seasons->Current(), SeasonKind::Spring);
}

TEST(Seasons, ChangeDuringPlayAndColourTheLand)
{
    ShownWorld world(12345);
    world.SetSeason(SeasonKind::Autumn);
    // 719 s and a frame of 0.9 s make 719.9, just short of the 720 at which autumn ends. The 20
    // frames after that cross the limit and also give the land time to change its look.
    world.Clock.SkipUtc(719);
    world.RunFrame(0.9);
    EXPECT_EQ(world.Game().Seasons->Current(), SeasonKind::Autumn);
    for (int i = 0; i < 20; ++i) world.RunFrame(0.1);
    EXPECT_EQ(world.Game().Seasons->Current(), SeasonKind::Winter);
    EXPECT_EQ(world.Game().Seasons->EffectSummary(), "Farms -45%, needs +18%, work -10%");
    EXPECT_EQ(world.World().VisualSeason(), SeasonKind::Winter);

    // Part by part, but nothing is left out: all of it at once finds nothing more to do.
    const auto look = [&] {
        // Inactive parts are listed too, since a season may show or hide a part as well as resize
        // it. The comparison relies on GetAll returning the parts in the same order both times.
        std::vector<std::pair<bool, Vector3>> parts;
        for (const MeshRenderer* part : world.World().Object().GetAll<MeshRenderer>(true))
            parts.emplace_back(part->Object().IsActiveSelf(), part->Object().LocalScale());
        return parts;
    };
    const auto turned = look();
    world.World().ApplySeasonVisuals(SeasonKind::Winter);
    EXPECT_EQ(turned, look());
}

// Materials outlive the colony that was left.
TEST(Seasons, GiveEachColonyWaterOfItsOwnColour)
{
    // The reference is taken once, before the first world, and read in all three. A saturation
    // left over from winter would show up in the second spring.
    const Engine::Material& water = VantrethPalette::Material("WaterSurface", Color::White());
    std::vector<float> strengths;
    for (const SeasonKind season : {SeasonKind::Spring, SeasonKind::Winter, SeasonKind::Spring})
    {
        ShownWorld world(12345);
        world.SetSeason(season);
        strengths.push_back(water.GetFloat("_Saturation"));
    }
    EXPECT_LT(strengths[1], strengths[0]);
    EXPECT_EQ(strengths[2], strengths[0]);
}

// A damaged file may hold any number; it is kept until the next change leads back.
TEST(Seasons, AnUnknownOneIsHarmless)
{
    ShownWorld world(12345);
    SeasonSystem& seasons = *world.Game().Seasons;
    // The extremes matter because the next season is reached by arithmetic: one more than the
    // largest int would overflow, and the remainder of a negative number can be negative.
    for (const int stored : {77, -3, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()})
    {
        VantrethSaveData saved;
        saved.Season = SeasonKind(stored);
        // A start in the far future must not end the season, and the distance to it must do no
        // harm either.
        saved.SeasonStartedUnix = std::numeric_limits<std::int64_t>::max();
        seasons.Configure(world.Game(), saved);
        EXPECT_EQ(static_cast<int>(seasons.Current()), stored);
        // An unknown season leaves the yield as it is and shows its number for a name.
        EXPECT_EQ(seasons.FarmYieldMultiplier(), 1);
        EXPECT_EQ(seasons.DisplayName(), std::to_string(stored));
        world.RunFrame(0.1);
        // 721 s is one second more than a season, so exactly one change is due, and it has to land
        // among the four known seasons.
        saved.SeasonStartedUnix = Time::Utc() - 721;
        seasons.Configure(world.Game(), saved);
        EXPECT_GE(seasons.Current(), SeasonKind::Spring);
        EXPECT_LE(seasons.Current(), SeasonKind::Winter);
    }
}

// ---- Day and night

TEST(Atmosphere, TheClockStartsWhereItWasSaved)
{
    ShownWorld world(12345);
    VantrethAtmosphere& atmosphere = *world.Game().Atmosphere;
    VantrethSaveData saved;
    struct Case
    {
        float Saved, Restored;
    };
    // Only the part within one day counts: 1.75 becomes 0.75, and -0.25 wraps round to 0.75 as
    // well. What is not finite falls back to 0.24, and a saved day 0 becomes day 1.
    for (const Case& c : {Case{1.75f, 0.75f}, {-0.25f, 0.75f}, {0.4f, 0.4f}, {NAN, 0.24f}, {INFINITY, 0.24f}})
    {
        saved.WorldTimeOfDay = c.Saved;
        saved.ColonyDay = 0;
        atmosphere.Configure(world.Game(), saved);
        EXPECT_FLOAT_EQ(atmosphere.TimeOfDay(), c.Restored);
        EXPECT_EQ(atmosphere.DayNumber(), 1);
    }
    saved.WorldTimeOfDay = 0.05f;
    atmosphere.Configure(world.Game(), saved);
    // Night and the name of the period are decided separately: at 0.05 it is called dawn and still
    // counts as night.
    EXPECT_TRUE(atmosphere.IsNight());
    EXPECT_STREQ(atmosphere.PeriodName(), "Dawn");
}

TEST(Atmosphere, DaysPassWithGameTimeOnly)
{
    ShownWorld world(12345);
    const VantrethAtmosphere& atmosphere = *world.Game().Atmosphere;
    // Close enough to midnight that one second of game time passes it. For both checks at the end
    // to hold, that second must move the clock by at least 0.001 and by less than 0.011.
    world.SetTimeOfDay(0.999f);
    Time::SetScale(0);
    for (int i = 0; i < 20; ++i) world.RunFrame(0.1);
    EXPECT_FLOAT_EQ(atmosphere.TimeOfDay(), 0.999f);
    Time::SetScale(1);
    for (int i = 0; i < 10; ++i) world.RunFrame(0.1);
    EXPECT_EQ(atmosphere.DayNumber(), 2);
    EXPECT_LT(atmosphere.TimeOfDay(), 0.01f);
}

TEST(Atmosphere, TheFirstDawnWaitsForTheLessonAboutTime)
{
    ShownWorld world(12345);
    Teach(world.Game(), Lesson::Trust);
    // Three seconds of game time pass and the clock stays at 0.31. After the next lesson the same
    // three seconds must move it by more than 0.001.
    for (int i = 0; i < 30; ++i) world.RunFrame(0.1);
    EXPECT_FLOAT_EQ(world.Game().Atmosphere->TimeOfDay(), 0.31f);
    Teach(world.Game(), Lesson::TimeControl);
    for (int i = 0; i < 30; ++i) world.RunFrame(0.1);
    EXPECT_GT(world.Game().Atmosphere->TimeOfDay(), 0.311f);
}

TEST(Atmosphere, LightFollowsHourAndSeason)
{
    const auto winter = VantrethAtmosphere::LightingAt(0.43f, SeasonKind::Winter);
    EXPECT_FLOAT_EQ(winter.SunIntensity, 0.87f);
    EXPECT_FLOAT_EQ(winter.FogDensity, 0.0052f);
    const auto summer = VantrethAtmosphere::LightingAt(0.43f, SeasonKind::Summer);
    EXPECT_FLOAT_EQ(summer.SunIntensity, 0.91f);
    const auto night = VantrethAtmosphere::LightingAt(0.9f, SeasonKind::Summer);
    EXPECT_FLOAT_EQ(night.SunIntensity, 0.38f);
    // At night the light is bluish, so blue outweighs red.
    EXPECT_GT(night.Sun.B, night.Sun.R);
}

TEST(Atmosphere, LightNeverLeaps)
{
    constexpr int steps = 2000;
    // Turns the angles into a direction before comparing, since 359 and 1 degree are far apart as
    // numbers but close as light. The remainder makes the last step meet the first, so midnight is
    // checked too.
    const auto toLight = [](int step) {
        const float time = static_cast<float>(step % steps) / steps;
        return FromEuler(VantrethAtmosphere::LightingAt(time, SeasonKind::Summer).SunDegrees) * Vector3(0, 0, -1);
    };
    // Between unit vectors 0.02 is a little over one degree, while an even full turn in 2000 steps
    // would need only 0.18 degrees a step.
    for (int step = 0; step < steps; ++step) EXPECT_LT(glm::distance(toLight(step), toLight(step + 1)), 0.02f) << step;
}

// ---- Weather

TEST(Weather, YoungColoniesKnowOnlyRain)
{
    // The same second argument, 3, gives rain at stage 2 and heavy fog at stage 3, so the stage
    // alone decides here.
    EXPECT_EQ(WeatherSystem::NextWeatherForStage(2, 3), WeatherKind::LightRain);
    EXPECT_EQ(WeatherSystem::NextWeatherForStage(2, 4), WeatherKind::Clear);
    EXPECT_EQ(WeatherSystem::NextWeatherForStage(3, 3), WeatherKind::HeavyFog);
    for (const SeasonKind season : {SeasonKind::Spring, SeasonKind::Summer, SeasonKind::Autumn, SeasonKind::Winter})
    {
        // Both sides are truth values: a heatwave must survive in every season but winter, and
        // below a cold snap in every season but summer.
        EXPECT_EQ(WeatherSystem::WeatherForSeason(season, WeatherKind::Heatwave) == WeatherKind::Heatwave,
                  season != SeasonKind::Winter);
        EXPECT_EQ(WeatherSystem::WeatherForSeason(season, WeatherKind::ColdSnap) == WeatherKind::ColdSnap,
                  season != SeasonKind::Summer);
    }
    // Weather that is already set is held to the stage as well: a cold snap counts as clear at
    // stage 2.
    EXPECT_EQ(WeatherSystem::EffectiveWeatherForStage(2, WeatherKind::ColdSnap), WeatherKind::Clear);
    EXPECT_EQ(WeatherSystem::EffectiveWeatherForStage(3, WeatherKind::ColdSnap), WeatherKind::ColdSnap);

    // The result can lie below the density passed in: 0.02 comes down to 0.0135, while 0.005 rises
    // to 0.0088 in a cold snap. A density that is not a number gives 0.
    EXPECT_FLOAT_EQ(WeatherSystem::WeatherFogDensity(WeatherKind::LightRain, 0.02f), 0.0135f);
    EXPECT_FLOAT_EQ(WeatherSystem::WeatherFogDensity(WeatherKind::ColdSnap, 0.005f), 0.0088f);
    EXPECT_FLOAT_EQ(WeatherSystem::WeatherFogDensity(WeatherKind::Clear, NAN), 0);
}

TEST(Weather, EverySpellIsFollowedByAClearOne)
{
    ShownWorld world(12345);
    const WeatherSystem& weather = *world.Game().Weather;
    // Rounding in the repeated subtraction may add one frame of 0.1 s, so the checks keep to spans
    // of whole seconds.
    const auto run = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.1) world.RunFrame(0.1);
    };
    run(47);
    EXPECT_EQ(weather.Current(), WeatherKind::Clear);
    run(2);
    // Past the tutorial there is always a change.
    const WeatherKind first = weather.Current();
    EXPECT_NE(first, WeatherKind::Clear);
    Time::SetScale(0);
    // Longer than the 73 s that end the spell below, so a weather clock that ignored the pause
    // would be noticed.
    run(100);
    EXPECT_EQ(weather.Current(), first);
    Time::SetScale(1);
    run(73);
    EXPECT_EQ(weather.Current(), WeatherKind::Clear);
    run(43);
    EXPECT_NE(weather.Current(), WeatherKind::Clear);
}

TEST(Weather, TheFirstDropsHaveTheirSize)
{
    ShownWorld world(2);
    const WeatherSystem& weather = *world.Game().Weather;
    // Stops in the very frame in which rain begins, before another one could correct the size of
    // the drops. 5000 frames are 500 s at most.
    for (int i = 0; i < 5000 && weather.Current() != WeatherKind::LightRain; ++i) world.RunFrame(0.1);
    ASSERT_EQ(weather.Current(), WeatherKind::LightRain);
    for (const MeshRenderer* drop : weather.Object().GetAll<MeshRenderer>())
    {
        if (drop->Object().Name() != "Rain Drop") continue;
        EXPECT_LT(drop->Object().LocalScale().x, 0.2f);
    }
}

TEST(Weather, RainFallsAllOverThePicture)
{
    ShownWorld world(12345);
    world.SetWeather(WeatherKind::LightRain);
    for (const float zoom : {7.15f, 17.0f})
    {
        world.LookAt(0, 0, zoom);
        for (int i = 0; i < 40; ++i) world.RunFrame(0.1);
        // Places run from -1 at the left edge to 1 at the right, so a viewport x of 0.15 gives
        // -0.7. Both start at 0, and without any drops the checks fail.
        float leftmost = 0, rightmost = 0;
        for (const MeshRenderer* drop : world.Game().Weather->Object().GetAll<MeshRenderer>())
        {
            if (drop->Object().Name() != "Rain Drop") continue;
            const float x = world.View().ToViewport(drop->Object().Position()).x;
            leftmost = std::min(leftmost, (x - 0.5f) * 2);
            rightmost = std::max(rightmost, (x - 0.5f) * 2);
        }
        EXPECT_LT(leftmost, -0.7f) << zoom;
        EXPECT_GT(rightmost, 0.7f) << zoom;
    }
}

TEST(Weather, ItTintsTheFogOfTheHourWithoutAddingUp)
{
    ShownWorld world(12345);
    // One frame has to pass first, so that the fog of the hour is in place when its density is
    // noted.
    world.RunFrame(0.02);
    const float clear = Surroundings::FogDensity;
    world.SetWeather(WeatherKind::HeavyFog);
    for (int i = 0; i < 32; ++i) world.RunFrame(0.1);
    const Color fog = Surroundings::FogColor;
    EXPECT_FLOAT_EQ(Surroundings::FogDensity, 0.0135f);
    Time::SetScale(0);
    // While time stands still the hour gives the same fog, so a tint laid on top of the last
    // frame's result would drift away in these 20 frames.
    for (int i = 0; i < 20; ++i) world.RunFrame(0.02);
    EXPECT_NEAR(Surroundings::FogColor.R, fog.R, 0.001f);

    // It comes and goes without a jump, also when it changes its mind.
    Time::SetScale(1);
    float before = Surroundings::FogDensity;
    for (int i = 0; i < 90; ++i)
    {
        // Rain comes after 1.5 s and fog 1.5 s later, which is meant to catch a change still under
        // way. From frame 50 on, four seconds remain to get back to clear.
        if (i == 0 || i == 50) world.SetWeather(WeatherKind::Clear);
        if (i == 15) world.SetWeather(WeatherKind::LightRain);
        if (i == 30) world.SetWeather(WeatherKind::HeavyFog);
        world.RunFrame(0.1);
        EXPECT_LT(std::abs(Surroundings::FogDensity - before), 0.0008f) << i;
        before = Surroundings::FogDensity;
    }
    // Not exactly equal, because the hour has moved on in the meantime.
    EXPECT_NEAR(before, clear, 0.0002f);
}
