#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/ColonyWiring.h"
#include "game/root/VantrethGame.h"
#include "game/root/VantrethSessionReset.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"
#include "game/surface/SeasonSystem.h"

// When the colony is saved: two seconds after a change, at least every 45 seconds, and at once when the program may
// end. All of it runs on unscaled time, so it goes on while the game is paused.
namespace Vantreth
{
namespace
{
// What earlier builds kept here has no meaning any more, but the fields stay in the format.
void RetireOldFields(VantrethSaveData& record)
{
    record.RaidModeStartedUnix = 0;
    record.RaidModeEndsUnix = 0;
    record.RaidWins = 0;
    record.RaidLosses = 0;
    record.RaidAttempts = 0;
    record.RaidDefenseWins = 0;
    record.RaidDefenseLosses = 0;
    record.RaidDefenseAttempts = 0;
    record.NextIncomingRaidUnix = 0;
    record.LastRaidDefenseMessage = "Player raids retired in v59.";
    record.WellNextProductionUnix = 0;
    record.WellNextManualDrawUnix = 0;
}
}

void VantrethGame::RequestSave()
{
    if (!saveRequested) nextSaveTime = Time::Unscaled() + AutosaveDelay;
    saveRequested = true;
}

void VantrethGame::UpdateAutosave()
{
    if (runningSave && runningSave->IsOver()) FinishSave();
    const double now = Time::Unscaled();
    if (bootstrapComplete && now >= nextPeriodicCheckpointTime)
    {
        if (!saveRequested) nextSaveTime = now;
        saveRequested = true;
        nextPeriodicCheckpointTime = now + MaximumCheckpointSeconds;
    }
    if (saveRequested && now >= nextSaveTime && !runningSave) BeginSave();
    if (runningSave && now >= runningSaveStart + LongestSaveSeconds) saveFailure = "The device does not answer.";
    if (Hud) Hud->Find<HudBottomBar>()->ShowSaveFailure(saveFailure);
    if (!saveFailure.empty() && Hud && now >= nextSaveWarningTime)
    {
        nextSaveWarningTime = now + SaveWarningSeconds;
        Hud->Find<HudBottomBar>()->WarnOfFailingSave();
    }
    WarnOfFailingBackups();
}

// One failure may pass by itself.
void VantrethGame::WarnOfFailingBackups()
{
    constexpr int FailuresBeforeWarning = 2;
    if (!Online || Online->FailedBackups() == 0) nextBackupWarningTime = 0;
    const double now = Time::Unscaled();
    if (!Online || !Hud || Online->FailedBackups() < FailuresBeforeWarning || now < nextBackupWarningTime) return;
    nextBackupWarningTime = now + SaveWarningSeconds;
    Hud->Find<HudVoices>()->ShowWarning(Online->BackupWarning());
}

bool VantrethGame::SaveNow()
{
    if (runningSave) FinishSave();
    return BeginSave() && FinishSave();
}

bool VantrethGame::BeginSave()
{
    if (!isWired || !ColonyWiring::IsReadyToSave(*this)) return false;

    // The thread gets the only hold on the record, so that its end costs no frame anything either.
    runningSave.emplace([record = CaptureColony()] {
        const bool isSaved = VantrethSaveService::Save(*record);
        return SaveOutcome{isSaved, record->SaveSequence, VantrethSaveService::LastFailureReason()};
    });
    saveRequested = false;
    runningSaveStart = Time::Unscaled();
    nextPeriodicCheckpointTime = runningSaveStart + MaximumCheckpointSeconds;
    return true;
}

bool VantrethGame::FinishSave()
{
    const SaveOutcome outcome = runningSave->TakeOutcome();
    runningSave.reset();
    saveFailure = outcome.FailureReason;
    if (!outcome.IsSaved)
    {
        saveRequested = true;
        nextSaveTime = Time::Unscaled() + SaveRetrySeconds;
        return false;
    }
    nextSaveWarningTime = 0;
    if (Online) Online->NotifyLocalSave(outcome.Sequence);
    return true;
}

std::shared_ptr<VantrethSaveData> VantrethGame::CaptureColony() const
{
    auto record = std::make_shared<VantrethSaveData>();
    record->Seed = loadedSave->Seed;
    record->WorldTimeOfDay = loadedSave->WorldTimeOfDay;
    record->ColonyDay = loadedSave->ColonyDay;
    Capture(*record);
    return record;
}

void VantrethGame::Capture(VantrethSaveData& record) const
{
    record.LastSaveUnix = Time::Utc();

    record.Wood = Inventory->Get(ResourceKind::Wood);
    record.Stone = Inventory->Get(ResourceKind::Stone);
    record.Food = Inventory->Get(ResourceKind::Food);
    record.IronOre = Inventory->Get(ResourceKind::IronOre);
    record.Iron = Inventory->Get(ResourceKind::Iron);
    record.Embers = Inventory->Get(ResourceKind::Embers);
    record.Water = Inventory->Get(ResourceKind::Water);
    record.Gold = Inventory->Get(ResourceKind::Gold);

    record.WoodGatheredLifetime = WoodGatheredLifetime;
    record.StoneGatheredLifetime = StoneGatheredLifetime;
    record.WildlifeDefeatedLifetime = WildlifeDefeatedLifetime;
    record.HostileWildlifeDefeatedLifetime = HostileWildlifeDefeatedLifetime;
    record.ChickensHuntedLifetime = ChickensHuntedLifetime;
    record.RabbitsHuntedLifetime = RabbitsHuntedLifetime;
    record.DeerHuntedLifetime = DeerHuntedLifetime;
    record.TigersDefeatedLifetime = TigersDefeatedLifetime;
    record.BoarsDefeatedLifetime = BoarsDefeatedLifetime;
    record.HappinessBreaksLifetime = HappinessBreaksLifetime;
    record.FounderBond = founderBond;

    ColonyWiring::Capture(*this, record);
    RetireOldFields(record);
}

bool VantrethGame::SaveBeforeAccountExit() { return !bootstrapComplete || SaveNow(); }

void VantrethGame::ReturnToAccountLogin() { VantrethSessionReset::ReturnToLogin(this); }

// ---- Events of the platform. A save must end inside them: the process may be frozen right afterwards.

void VantrethGame::SaveAndFlushToCloud()
{
    if (SaveNow() && Online) Online->TryFlushLatestSaveBeforeSuspend();
}

void VantrethGame::OnPaused(bool paused)
{
    if (paused && bootstrapComplete) loadedSave->LastSaveUnix = Time::Utc();
    if (paused) return SaveAndFlushToCloud();
    if (!bootstrapComplete) return;
    // Whoever comes back to a program that kept running is greeted as after a start.
    const std::int64_t away = Time::Utc() - loadedSave->LastSaveUnix;
    if (away < MinimumReturnReportSeconds) return;
    OfflineElapsedSeconds = away;
    // The greeting tells the season of now.
    if (Seasons) Seasons->CatchUp(true);
    if (Hud) Hud->Open(HudOverlay::ReturnReport);
}

void VantrethGame::OnFocused(bool focused)
{
    if (!focused) SaveAndFlushToCloud();
}

void VantrethGame::OnQuit() { SaveAndFlushToCloud(); }

void VantrethGame::OnDisabled() { lowMemoryRecoveryRoutine = {}; }

void VantrethGame::HandleLowMemory()
{
    SaveNow();
    if (!lowMemoryRecoveryRoutine.IsRunning()) lowMemoryRecoveryRoutine = StartRoutine(RecoverFromLowMemory());
}

Routine VantrethGame::RecoverFromLowMemory()
{
    co_await NextFrame();
    co_await Until(Application::UnloadUnusedAssets());
    Application::CollectGarbage();
}
}
