#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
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
}

void SettlerAgent::UpdateIllness()
{
    if (IsIll()) return SufferIllness();

    const VantrethGame& game = *state->Game;
    const double now = Time::Scaled();
    // A new player learns about illness later.
    if (game.Tutorial && !game.Tutorial->IsComplete())
    {
        state->NextIllnessCheck = std::max(state->NextIllnessCheck, now + 30);
        return;
    }
    if (now < state->NextIllnessCheck || HasIllnessProtection()) return;
    state->NextIllnessCheck = now + Random::Range(58.0f, 88.0f);

    const float chance = IllnessChance();
    if (Random::Range(0.0f, 1.0f) >= Clamp01(chance)) return;
    StartIllness(Record.Warmth < 35   ? IllnessKind::ExposureChill
                 : Record.Health < 50 ? IllnessKind::WoundInfection
                                      : IllnessKind::Fever,
                 chance * 30 + 22, true);
}

float SettlerAgent::IllnessChance() const
{
    const VantrethGame& game = *state->Game;
    const Vector3 position = Object().Position();
    // Nothing above the limit, the whole part at the end of the span below it.
    const auto lack = [](float need, float limit, float span, float part) {
        return need < limit ? Clamp01((limit - need) / span) * part : 0;
    };
    float risk = lack(Record.Warmth, 42, 37, 0.34f) + lack(Record.Hunger, 28, 28, 0.12f) +
                 lack(Record.Thirst, 28, 28, 0.16f) + lack(Record.Health, 60, 45, 0.16f);
    if (game.Weather)
    {
        const WeatherKind weather = game.Weather->GameplayWeather();
        if (weather == WeatherKind::ColdSnap) risk += 0.12f;
        if (weather == WeatherKind::LightRain && !IsRainSheltered(game, position)) risk += 0.06f;
    }
    if (game.Residents->IsResidentHoused(this)) risk *= 0.62f;
    if (IsRainSheltered(game, position))
        risk *= game.RoofRooms && game.RoofRooms->IsEnclosedAt(position) ? 0.5f : 0.72f;
    return risk * 0.38f;
}

void SettlerAgent::SufferIllness()
{
    const VantrethGame& game = *state->Game;
    const double now = Time::Scaled();
    const float step = static_cast<float>(Time::ScaledStep());
    const bool isCaredFor = Record.Hunger >= 55 && Record.Thirst >= 55 && Record.Warmth >= 48;

    float worsening = isCaredFor ? 0.04f : 0.1f;
    if (std::max({state->SleepingUntil, state->BreakUntil, state->SocialUntil}) > now) worsening -= 0.12f;
    if (game.Buildings && game.Buildings->HasBuildingNear(BuildingKind::Clinic, Object().Position(), NearClinic))
        worsening -= 0.06f;
    if (Record.Illness == IllnessKind::WoundInfection) worsening += 0.02f;
    Record.IllnessSeverity = std::clamp(Record.IllnessSeverity + worsening * step, 0.0f, 100.0f);

    if (Record.IllnessSeverity >= 62)
    {
        const float harm = Record.IllnessSeverity >= 90 ? 0.09f : 0.025f;
        Record.Health = std::max(1.0f, Record.Health - harm * step);
        AddHappiness(-0.025f * step);
    }
    if (Record.IllnessSeverity <= 0) Recover();
}

void SettlerAgent::Recover()
{
    const VantrethGame& game = *state->Game;
    const std::string& name = DisplayName();
    const std::string illness = ToLower(IllnessName());
    Record.Illness = IllnessKind::None;
    Record.IllnessSeverity = 0;
    Record.IllnessStartedUnix = 0;
    Record.IllnessProtectionEndsUnix = Time::Utc() + RecoveredProtectionSeconds;
    state->NextIllnessCheck = Time::Scaled() + 90;
    SettlerPresentation(*this).RefreshIllnessVisual();
    if (game.Hud) game.Hud->ShowToast(Fill("{0} recovered from {1}.", name, illness));
    RecordMemory("Recovered", "Rest and steady supplies overcame " + illness + ".", 7);
    if (game.Chronicle)
        game.Chronicle->Record(name + " Recovered",
                               Fill("Rest, shelter, and steady supplies helped {0} recover from {1}.", name, illness),
                               ChronicleCategory::Community, true);
    state->Game->RequestSave();
}
}
