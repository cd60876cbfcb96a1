#include "game/frontier/wildlife/FrontierThreatSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/BedRest.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
// Earlier colonies were not prepared: they get time to build.
constexpr int FirstVersionWithPreparation = 32;
constexpr int PreparationSeconds = 300;

constexpr int FirstWarningDelaySeconds = 150;
constexpr int WarningWindowSeconds = 60;
constexpr int PostVictoryCooldownSeconds = 600;
constexpr int ActiveThreatScheduleFloorSeconds = 180;
constexpr int ReturnGraceSeconds = 90;

constexpr int MostTigers = 4;
constexpr int LeastInterval = 540;
constexpr int LongestInterval = 900;
constexpr int IntervalForEachTier = 60;

constexpr int HighestPressure = 100;
constexpr int PressureOfExpansion = 24;
constexpr int ReliefOfVictory = 30;
constexpr int InsightOfVictory = 6;
constexpr int DefenseForEachTier = 25;
constexpr float LeastRallyHealth = 15;
}

// ---- Loading and saving

void FrontierThreatSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    incursionsStarted = std::max(loaded.FrontierIncursionsStarted, 0);
    pressure = std::clamp(loaded.FrontierPressure, 0, HighestPressure);
    // No wait is longer than that, even where the device's clock was set back.
    nextIncursionUnix = std::clamp<std::int64_t>(loaded.FrontierNextIncursionUnix, 0, clock.Now() + LongestInterval);
    EnsureSchedule();
    OnPlayerReturned(SecondsToIncursion() == 0 ? ReturnGraceSeconds : game->OfflineElapsedSeconds);
    if (TerritoryTier() > 0 && !HasActiveThreat() && loaded.Version < FirstVersionWithPreparation)
        Defer(PreparationSeconds);
}

void FrontierThreatSystem::Capture(VantrethSaveData& record) const
{
    record.FrontierNextIncursionUnix = clock.ToUtc(nextIncursionUnix);
    record.FrontierIncursionsStarted = incursionsStarted;
    record.FrontierPressure = pressure;
}

// ---- How things stand

int FrontierThreatSystem::TerritoryTier() const
{
    return game && game->World ? std::max(0, (game->World->UnlockRadius() - 7) / 3) : 0;
}

int FrontierThreatSystem::HostileCount() const { return game && game->Wildlife ? game->Wildlife->HostileCount() : 0; }

int FrontierThreatSystem::DefenseScore() const
{
    return game && game->Buildings ? game->Buildings->DefenseEffectivenessScore() : 0;
}

std::int64_t FrontierThreatSystem::SecondsToIncursion() const
{
    return std::max<std::int64_t>(CappedTimeDifference(nextIncursionUnix, clock.Now()), 0);
}

bool FrontierThreatSystem::HasWarning() const
{
    return TerritoryTier() > 0 && !HasActiveThreat() && nextIncursionUnix > 0 &&
           SecondsToIncursion() <= WarningWindowSeconds;
}

std::string FrontierThreatSystem::RiskName() const
{
    if (HasActiveThreat()) return "PREDATORS INSIDE";
    if (HasWarning()) return "FRESH TRACKS";
    const int tier = TerritoryTier();
    if (tier == 0) return "SHELTERED";
    return DefenseScore() < DefenseForEachTier * tier ? "EXPOSED" : "GUARDED";
}

std::string FrontierThreatSystem::Countdown() const
{
    if (TerritoryTier() == 0) return "none before you secure land";
    const int predators = HostileCount();
    if (predators > 0) return Fill("{0} predator{0:|s} remain{0:s|}", predators);
    const std::int64_t seconds = SecondsToIncursion(), minutes = seconds / 60;
    return minutes >= 60 ? Fill("{0}h {1:00}m", minutes / 60, minutes % 60)
                         : Fill("{0:00}m {1:00}s", minutes, seconds % 60);
}

// ---- The schedule

void FrontierThreatSystem::Schedule(std::int64_t unix)
{
    if (nextIncursionUnix == unix) return;
    nextIncursionUnix = unix;
    game->RequestSave();
}

void FrontierThreatSystem::EnsureSchedule()
{
    if (TerritoryTier() == 0) nextIncursionUnix = 0;
    else if (nextIncursionUnix <= 0) Schedule(clock.Now() + FirstWarningDelaySeconds);
}

void FrontierThreatSystem::Defer(std::int64_t seconds) { Schedule(std::max(nextIncursionUnix, clock.Now() + seconds)); }

void FrontierThreatSystem::OnUpdate()
{
    if (!game) return;
    if (const std::int64_t away = clock.Follow()) OnPlayerReturned(away);
    if (ApproximatelyEqual(Time::Scale(), 0) || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    EnsureSchedule();
    const int tier = TerritoryTier();
    if (tier == 0) return;
    if (HasActiveThreat()) Defer(ActiveThreatScheduleFloorSeconds);
    else if (SecondsToIncursion() == 0) StartIncursion(tier);
}

void FrontierThreatSystem::StartIncursion(int tier)
{
    const int tigers = game->Wildlife ? game->Wildlife->SpawnPredatorWave(std::min(tier / 2 + 1, MostTigers)) : 0;
    const int hits = tigers > 0 && game->Buildings ? game->Buildings->ApplyFrontierDamage(tier, tigers) : 0;
    incursionsStarted = CappedSum(incursionsStarted, 1);
    pressure = HighestPressure;
    nextIncursionUnix = clock.Now() + std::max(LeastInterval, LongestInterval - IntervalForEachTier * tier);
    if (tigers > 0)
    {
        std::string toast = Fill("Frontier attack! {0} tiger{0:|s} crossed the boundary.", tigers);
        if (hits > 0) toast += Fill(" {0} defense{0:|s} took damage.", hits);
        game->Say(toast);
        if (game->Audio) game->Audio->PlayCombat();
    }
    game->RequestSave();
}

// ---- What happens in the colony

void FrontierThreatSystem::OnPlayerReturned(std::int64_t secondsAway)
{
    // Nobody gains more time than it took, or a nap now and then would keep tigers away for good.
    if (nextIncursionUnix > 0 && !HasActiveThreat()) Defer(std::min<std::int64_t>(secondsAway, ReturnGraceSeconds));
}

void FrontierThreatSystem::OnTerritoryExpanded()
{
    pressure = std::min(HighestPressure, pressure + PressureOfExpansion);
    // New land never gains time.
    const std::int64_t soon = clock.Now() + FirstWarningDelaySeconds;
    if (nextIncursionUnix <= 0 || nextIncursionUnix > soon) nextIncursionUnix = soon;
    game->RequestSave();
}

void FrontierThreatSystem::OnPredatorDefeated()
{
    pressure = std::max(0, pressure - ReliefOfVictory);
    if (!HasActiveThreat())
    {
        Defer(PostVictoryCooldownSeconds);
        // The toast tells who has defeated it.
        game->TellNews("The frontier is secure again. The colony earned 6 insight and a quiet spell.");
        if (game->Research) game->Research->AddInsight(InsightOfVictory);
    }
    game->RequestSave();
}

bool FrontierThreatSystem::RallyResidents(std::string& message)
{
    if (!HasActiveThreat()) return Refuse(message, "There are no predators inside the territory.");

    int rallied = 0;
    bool isShutIn = false;
    std::string answer;
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || resident->IsOnExpedition() || resident->Health() <= LeastRallyHealth) continue;
        if (resident->TryDefendAgainstPredators(answer)) ++rallied;
        else isShutIn |= resident->CanAcceptHuntOrder() && !KeepsToItsBed(*resident);
    }
    if (rallied == 0 && isShutIn) return Refuse(message, "No way to the predators: open a gate or path.");
    if (rallied == 0) return Refuse(message, "No healthy residents are available to rally.");

    Defer(ActiveThreatScheduleFloorSeconds);
    message = Fill("{0} resident{0:|s} rallied to defend the colony.", rallied);
    return true;
}
}
