#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/Lesson.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>

// How a resident comes to rest: in its own bed, at the hearth or on a break. The ladder keeps all of it going and ends
// it.
namespace Vantreth
{
namespace
{
constexpr Lesson LastOpeningLesson = Lesson::Shelter;

constexpr Saying BreakActivities[] = {{Doing::Break, "Taking a happiness break"},
                                      {Doing::Resting, "Watching the wildlife"},
                                      {Doing::Resting, "Resting for a while"},
                                      {Doing::Resting, "Enjoying a quiet moment"},
                                      {Doing::Other, "Stretching and unwinding"}};
}

// ---- In bed

Saying SettlerBody::OpeningIdleActivity(Lesson lesson)
{
    constexpr Saying Opening[] = {{Doing::Waiting, "Waiting for the tutorial"},
                                  {Doing::AwaitingOrder, "Ready for your first order"},
                                  {Doing::Waiting, "Waiting for a Stockpile"},
                                  {Doing::Waiting, "Waiting for your wood order"},
                                  {Doing::Waiting, "Waiting for a Shelter"}};
    return lesson <= LastOpeningLesson ? RowOf(Opening, lesson) : Saying{};
}

Saying SettlerBody::UnhousedRestActivity(Lesson lesson, bool scheduled)
{
    if (lesson <= LastOpeningLesson) return OpeningIdleActivity(lesson);
    return {Doing::LackingBed, scheduled ? "Cannot sleep — needs a home or bed" : "Exhausted — needs a home or bed"};
}

bool SettlerBody::TryGoToBed(bool scheduled, int scheduleSlot)
{
    WorldTile* bedside = nullptr;
    bool isShelter = false;
    if (!game.Housing || !game.Housing->TryFindRestTile(resident, bedside, isShelter)) return false;
    const bool isThere = WorldGrid::WorldToGrid(resident.Object().Position()) == bedside->Grid();
    if (isThere) SettlerWorkplace(resident).CancelCurrentWork();
    else if (!SettlerWalk(resident).TryWalkTo(*bedside, ResidentWay::Purpose::Bed)) return false;

    state.Bed.EndsWithItsBlock = scheduled;
    state.Bed.IsBedroll = !isShelter;
    if (scheduled) state.CompletedSleepSlot = scheduleSlot;
    if (isThere)
    {
        LieDown(isShelter ? 24 : 26);
        return true;
    }
    state.RoutineWaitsUntil = 0;
    state.GoesTo(Doing::Sleeping, (scheduled ? "Heading to scheduled sleep at " : "Heading home to ") +
                                      game.Housing->HomeSummary(resident));
    return true;
}

bool SettlerBody::RestAsPatient()
{
    state.Bed.IsMedical = TryGoToBed(false, -1);
    if (!state.Bed.IsMedical) StartBreak(ResidentPause::Kind::MedicalBreak);
    return state.Bed.IsMedical;
}

bool SettlerBody::TryBeginRest(bool scheduled, int scheduleSlot, bool forceRest)
{
    state.NextSleepDecision = Time::Scaled() + 14;
    const bool isNight = game.Atmosphere && game.Atmosphere->IsNight();
    if (!scheduled && !forceRest && record.Energy > CriticalEnergy && !isNight) return false;
    if (TryGoToBed(scheduled, scheduleSlot)) return true;
    // Nobody has to sleep just because it is dark.
    if (!scheduled && !forceRest && record.Energy > CriticalEnergy) return false;

    SettlerWorkplace(resident).CancelCurrentWork();
    state.HasSleptThisNight = false;
    if (game.Housing && game.Housing->IsHoused(resident)) state.Does(Doing::Waiting, "Cannot reach the assigned bed");
    else state.Does(UnhousedRestActivity(game.CurrentLesson(), scheduled));
    if (game.Hud) game.Hud->TryShowUnhousedSleepToast(&resident);
    return true;
}

void SettlerBody::LieDown(double seconds)
{
    state.Begin(
        ResidentPause::Kind::Sleep, seconds,
        {Doing::Sleeping, state.Bed.IsBedroll ? "Sleeping on assigned bedroll" : "Sleeping at assigned shelter"});
    // Only now does it stand beside its bed.
    state.Bed.BodyOffset = Vector3(0);
    if (game.Housing)
        game.Housing->TryGetAssignedSleepVisualOffset(
            resident, game.World->GetTile(WorldGrid::WorldToGrid(resident.Object().Position())), state.Bed.BodyOffset);
}

void SettlerBody::Wake(const Saying& activity)
{
    state.EndPause();
    state.Bed = {};
    state.Does(activity);
}

bool SettlerAgent::CanRequestShelterWarmthRest() const
{
    const ResidentHousingSystem* housing = state->Game ? state->Game->Housing.Get() : nullptr;
    return Record.Warmth <= ColonyWarmthSystem::ColdWarmth && housing && housing->IsShelterHoused(*this);
}

bool SettlerAgent::TryRequestShelterWarmthRest(std::string& message)
{
    const std::string& name = DisplayName();
    const VantrethGame& game = *state->Game;
    if (IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", name);
    if (Record.Warmth > ColonyWarmthSystem::ColdWarmth)
        return Refuse(message, "{0} is warm enough for normal work.", name);
    if (!CanRequestShelterWarmthRest())
        return Refuse(message, "{0} needs an assigned Shelter before resting for warmth.", name);

    WorldTile* bedside = nullptr;
    bool isShelter = false;
    const Vector3 position = Object().Position();
    if (!game.Housing->TryFindAssignedRestTile(*this, bedside, isShelter) || !bedside ||
        !game.World->HasWay(position, bedside->Grid()))
        return Refuse(message, "{0} cannot reach the assigned Shelter. Move it, or open a gate or path.", name);
    if (CarriesDeliverableLoad(*this) && WorldGrid::WorldToGrid(position) != bedside->Grid())
        return Refuse(message, "{0} is storing carried supplies before taking another order.", name);

    state->IsRallied = false;
    SettlerWorkplace(*this).CancelCurrentWork();
    SettlerBody(*this).TryBeginRest(false, -1, true);
    message = name + " is returning to the assigned Shelter to recover warmth.";
    return true;
}

// ---- On a break

void SettlerBody::StartBreak(ResidentPause::Kind kind)
{
    const bool isMedical = kind == ResidentPause::Kind::MedicalBreak;
    const double now = Time::Scaled();
    // After a short break the work goes on at the same workplace. The ill leave theirs to others: it may take days.
    SettlerGathering(resident).LeaveGatherJob();
    if (isMedical)
    {
        SettlerWorkplace(resident).ReleaseWorkplaces();
        state.IsSentToBed = false;
    }
    state.Way.End();
    state.CombatTarget = nullptr;
    state.RaiderTarget = nullptr;
    state.Bed = {};

    Activity activity;
    const std::string illness = ToLower(resident.IllnessName());
    if (isMedical && !SettlerAgent::CanSafelyPerformRoutineWork(record.Health, false, 0))
        activity = {Doing::NeedingCare, "Recovering from critical injuries"};
    else if (isMedical && !resident.CanAcceptRoutineWorkOrder())
        activity = {Doing::Resting, "Resting with severe " + illness};
    else if (resident.IsIll()) activity = {Doing::Resting, "Resting with " + illness};
    else if (isMedical) activity = {Doing::Resting, "Resting for a while"};
    // It takes one break after the other, which help little in the open.
    else if (record.Energy <= TiringEnergy && !(game.Housing && game.Housing->IsHoused(resident)))
        activity.Become(UnhousedRestActivity(game.CurrentLesson(), false));
    else if (record.Safety < 30) activity = {Doing::Other, "Checking the colony's defenses"};
    else if (record.SocialNeed < 34) activity = {Doing::Other, "Looking for friendly company"};
    else if (record.Comfort < 34) activity = {Doing::Waiting, "Seeking a comfortable place"};
    else
    {
        const std::int64_t seed = record.AppearanceSeed + static_cast<std::int64_t>(std::floor(now));
        activity.Become(BreakActivities[ChosenPlace(seed, std::size(BreakActivities))]);
    }

    const float length = isMedical          ? Random::Range(22.0f, 28.0f)
                         : resident.IsIll() ? Random::Range(14.0f, 20.0f)
                                            : Random::Range(8.0f, 13.0f);
    state.Begin(kind, length, std::move(activity));
    state.NextRequiredBreak = NextBreakTime(now + length);
    if (!isMedical) game.RecordHappinessBreak();
    game.RequestSave();
}

void SettlerBody::PutBreakOff() { state.NextRequiredBreak = Time::Scaled() + Random::Range(38.0f, 58.0f); }

void SettlerBody::PutRoutineOff()
{
    constexpr double Seconds = 60;
    state.IsRallied = false;
    state.NextJobCheck = 0;
    // The exhausted go to bed at once, not after the first steps.
    state.NextSleepDecision = 0;
    state.RoutineWaitsUntil = Time::Scaled() + Seconds;
    game.RequestSave();
}

double SettlerBody::NextBreakTime(double lastEnd) { return lastEnd + Random::Range(42.0f, 68.0f); }

// ---- At the hearth

void SettlerBody::WarmUp() { state.Begin(ResidentPause::Kind::Warmth, 16, {Doing::Resting, "Warming by the hearth"}); }

bool SettlerBody::TryBeginWarmup()
{
    state.NextWarmthDecision = Time::Scaled() + 12;
    if (!game.Warmth) return false;

    const Vector3 position = resident.Object().Position();
    if (game.Warmth->IsNearFueledHearth(position))
    {
        SettlerWorkplace(resident).CancelCurrentWork();
        WarmUp();
        return true;
    }
    WorldTile* hearthside = nullptr;
    if (!game.Warmth->TryFindWarmTile(position, hearthside) || !hearthside ||
        !SettlerWalk(resident).TryWalkTo(*hearthside, ResidentWay::Purpose::Hearth))
        // Without a fire its own Shelter is left.
        return record.Warmth <= ColonyWarmthSystem::FreezingWarmth && resident.CanRequestShelterWarmthRest() &&
               TryGoToBed(false, -1);
    state.GoesTo(Doing::Resting, "Heading to the hearth");
    game.Say(resident.DisplayName() + " stopped to seek warmth at the colony hearth.");
    return true;
}
}
