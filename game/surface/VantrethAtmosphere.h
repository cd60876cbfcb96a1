#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Light.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/society/story/Lesson.h"
#include "game/surface/SeasonKind.h"

// The colony's clock of day and night, six minutes of game time a day, and the light that follows from it. It makes
// the sun beside itself and writes sun, surroundings and the sky's colour every frame; the weather changes the fog
// after it.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

class VantrethAtmosphere final : public Component
{
public:
    static constexpr double FullDaySeconds = 360;
    static constexpr float StartingTimeOfDay = 0.24f;
    // The clock waits at this hour until the tutorial has come to its lesson about time.
    static constexpr float FirstDawnTimeOfDay = 0.31f;
    static constexpr Lesson FirstDawnReleaseTutorialStage = Lesson::TimeControl;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // 0..1.
    float TimeOfDay() const { return timeOfDay; }
    int DayNumber() const { return dayNumber; }
    bool IsNight() const { return timeOfDay < 0.08f || timeOfDay >= 0.66f; }
    const char* PeriodName() const;

    static bool ShouldHoldFirstDawn(Lesson lesson) { return lesson < FirstDawnReleaseTutorialStage; }

    struct Lighting
    {
        Color Sun;
        float SunIntensity;
        Vector3 SunDegrees;
        Color Ambient;
        Color Fog;
        float FogDensity;
        Color Background;
    };
    static Lighting LightingAt(float timeOfDay, SeasonKind season);
    static void Apply(const Lighting& lighting, Light& sun);

    void OnUpdate() override;

private:
    bool IsHeldAtFirstDawn() const;
    void ApplyLighting() const;

    Handle<VantrethGame> game;
    Handle<Light> sun;
    float timeOfDay = StartingTimeOfDay;
    int dayNumber = 1;
    double nextTimeSave = 0;
};
}
