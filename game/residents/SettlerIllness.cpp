#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/Lesson.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

// How residents fall ill, and how an illness goes on until they are well again.
namespace Vantreth
{
namespace
{
constexpr float NearClinic = 3.2f;
constexpr std::int64_t RecoveredProtectionSeconds = 120;

bool IsRainSheltered(const VantrethGame& game, const Vector3& position)
{
    if (game.RoofRooms) return game.RoofRooms->IsRainShelteredAt(position);
    return game.World && game.World->IsRoofedAt(position);
}

float IllnessChance(const SettlerAgent& resident, const VantrethGame& game)
{
    const SettlerSaveData& record = resident.Record;
    const Vector3 position = resident.SelectionPresentationWorldPosition();
    // Nothing above the limit, the whole part at the end of the span below it.
    const auto lack = [](float need, float limit, float span, float part) {
        return need < limit ? Clamp01((limit - need) / span) * part : 0;
    };
    float risk = lack(record.Warmth, 42, 37, 0.34f) + lack(record.Hunger, 28, 28, 0.12f) +
                 lack(record.Thirst, 28, 28, 0.16f) + lack(record.Health, 60, 45, 0.16f);
    if (game.Weather)
    {
        const WeatherKind weather = game.Weather->GameplayWeather();
        if (weather == WeatherKind::ColdSnap) risk += 0.12f;
        if (weather == WeatherKind::LightRain && !IsRainSheltered(game, position)) risk += 0.06f;
    }
    if (game.Residents->IsResidentHoused(&resident)) risk *= 0.62f;
    if (IsRainSheltered(game, position))
        risk *= game.RoofRooms && game.RoofRooms->IsEnclosedAt(position) ? 0.5f : 0.72f;
    return risk * 0.38f;
}

void Recover(SettlerAgent& resident, VantrethGame& game)
{
    const std::string& name = resident.DisplayName();
    const std::string illness = "the " + ToLower(resident.IllnessName());
    SettlerBody(resident).EndIllness(RecoveredProtectionSeconds, 90);
    game.Say(Fill("{0} recovered from {1}.", name, illness));
    resident.RecordMemory("Recovered", "Rest and steady supplies overcame " + illness + ".", 7);
    if (game.Chronicle)
        game.Chronicle->Record(name + " Recovered",
                               Fill("Rest, shelter, and steady supplies helped {0} recover from {1}.", name, illness),
                               ChronicleCategory::Community, true);
    game.RequestSave();
}

void SufferIllness(SettlerAgent& resident, VantrethGame& game)
{
    const SettlerState& state = SettlerState::Of(resident);
    SettlerSaveData& record = resident.Record;
    const float step = static_cast<float>(Time::ScaledStep());
    const bool isCaredFor = record.Hunger >= 55 && record.Thirst >= 55 && record.Warmth >= 48;

    float worsening = isCaredFor ? 0.04f : 0.1f;
    const bool isAtRest = state.Rests(&ResidentPause::Effect::Cures);
    if (isAtRest) worsening -= 0.12f;
    if (game.Buildings &&
        game.Buildings->HasBuildingNear(BuildingKind::Clinic, resident.Object().Position(), NearClinic))
        worsening -= 0.06f;
    if (record.Illness == IllnessKind::WoundInfection) worsening += 0.02f;
    // Rest always helps, also the cold and hungry.
    if (isAtRest) worsening = std::min(worsening, -0.06f);
    record.IllnessSeverity = std::clamp(record.IllnessSeverity + worsening * step, 0.0f, 100.0f);

    if (record.IllnessSeverity >= 62)
    {
        const float harm = record.IllnessSeverity >= 90 ? 0.09f : 0.025f;
        record.Health = std::max(1.0f, record.Health - harm * step);
        resident.AddHappiness(-0.025f * step);
    }
    if (record.IllnessSeverity <= 0) Recover(resident, game);
}
}

void SettlerBody::EndIllness(std::int64_t protectedSeconds, double secondsUntilNextCheck)
{
    record.Illness = IllnessKind::None;
    record.IllnessSeverity = 0;
    record.IllnessStartedUnix = 0;
    record.IllnessProtectionEndsUnix = Time::Utc() + protectedSeconds;
    state.NextIllnessCheck = Time::Scaled() + secondsUntilNextCheck;
    SettlerPresentation(resident).RefreshIllnessVisual();

    // Its break goes on, but no longer for the illness.
    for (ResidentPause* rest : {&state.Pause, &state.Interrupted})
        if (rest->IsBreak() && rest->Says.Is == Doing::Resting) rest->Says.Text = "Resting for a while";
    if (state.Pause.IsBreak() && state.Pause.IsOn()) state.CurrentActivity = state.Pause.Says;
}

void SettlerBody::UpdateIllness()
{
    // Also whoever gets worse on its way to bed stays there until it is well.
    const bool isSevere = !SettlerAgent::CanSafelyPerformRoutineWork(100, resident.IsIll(), record.IllnessSeverity);
    state.MustGetWell = isSevere || (state.MustGetWell && resident.IsIll());
    if (resident.IsIll()) return SufferIllness(resident, game);

    const double now = Time::Scaled();
    // A new player learns about illness later.
    if (game.CurrentLesson() != Lesson::Over)
    {
        state.NextIllnessCheck = std::max(state.NextIllnessCheck, now + 30);
        return;
    }
    if (now < state.NextIllnessCheck || resident.HasIllnessProtection()) return;
    state.NextIllnessCheck = now + Random::Range(58.0f, 88.0f);

    const float chance = IllnessChance(resident, game);
    if (Random::Range(0.0f, 1.0f) >= Clamp01(chance)) return;
    resident.StartIllness(record.Warmth < 35   ? IllnessKind::ExposureChill
                          : record.Health < 50 ? IllnessKind::WoundInfection
                                               : IllnessKind::Fever,
                          chance * 30 + 22, true);
}
}
