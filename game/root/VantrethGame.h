#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/FileCall.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/economy/ResourceInventory.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Vantreth
{
class AgricultureSystem;
class BeaconNetworkSystem;
class BeginnerTutorialSystem;
class BuildingSystem;
class ColonyAlertSystem;
class ColonyChronicleSystem;
class ColonyEventSystem;
class ColonyHydrationSystem;
class ColonyLogisticsSystem;
class ColonyRequestSystem;
class ColonyResidents;
class ColonyServicesSystem;
class ColonyStoreSystem;
class ColonyWarmthSystem;
class ColonyWelfareSystem;
class CookingSystem;
class ExpeditionSystem;
class ExtractionSystem;
class FamilySystem;
class FrontierThreatSystem;
class GatherJobBoard;
class ProductionSystem;
class QuestSystem;
class RaiderIncursionSystem;
class ResearchSystem;
class ResidentHousingSystem;
class ResidentInspection;
class ResidentRelationshipSystem;
class RoofRoomSystem;
class SeasonSystem;
class SettlerAgent;
class TradeCaravanSystem;
class VantrethAtmosphere;
class VantrethAudio;
class VantrethCameraController;
class VantrethHud;
class VantrethLoadingScreen;
class VantrethOnlineSystem;
class VantrethStartupAccountScreen;
class VisitorSystem;
class WeatherSystem;
class WildlifeSystem;
class WorldGrid;
class WorldInputController;
enum class Lesson : int;
enum class WildlifeKind : int;
struct VantrethSaveData;

// The root of one signed-in play session: it boots the colony in steps, owns every system as a child object, keeps the
// colony's lifetime counters, and saves. Every other system reaches the rest of the game through it. A reference reads
// as none until its step of the boot has run; only the boot sets it.
//
// One source file for each topic: VantrethGameBoot, VantrethGameSaving (and the events of the platform), ColonyReports
// (what the systems report).
class VantrethGame : public Component
{
public:
    // ---- Constants
    static constexpr double AutosaveDelay = 2.0;
    static constexpr double SaveRetrySeconds = 5.0;
    // A device that has not answered by then may never do so.
    static constexpr double LongestSaveSeconds = 30.0;
    static constexpr double MaximumCheckpointSeconds = 45.0;
    static constexpr double SaveWarningSeconds = 300.0;
    static constexpr int MinimumReturnReportQuestStage = 13;
    static constexpr int MinimumReturnReportSeconds = 300;

    VantrethGame();
    ~VantrethGame() override;

    // The start hook: creates the root unless one exists.
    static void CreateRuntime();
    // The single live root, or none.
    static VantrethGame* Instance();

    // ---- Systems, in the order of the boot's table
    std::unique_ptr<ResourceInventory> Inventory;
    Handle<WorldGrid> World;
    Handle<RoofRoomSystem> RoofRooms;
    Handle<ColonyLogisticsSystem> Logistics;
    Handle<GatherJobBoard> JobBoard;
    Handle<BuildingSystem> Buildings;
    Handle<QuestSystem> Quests;
    Handle<BeginnerTutorialSystem> Tutorial;
    Handle<FamilySystem> Family;
    Handle<ColonyRequestSystem> Requests;
    Handle<BeaconNetworkSystem> Beacon;
    Handle<TradeCaravanSystem> Trade;
    Handle<VisitorSystem> Visitors;
    Handle<ResearchSystem> Research;
    Handle<ProductionSystem> Production;
    Handle<ExtractionSystem> Extraction;
    Handle<ColonyStoreSystem> Store;
    Handle<VantrethOnlineSystem> Online;
    Handle<AgricultureSystem> Agriculture;
    Handle<ColonyWelfareSystem> Welfare;
    Handle<CookingSystem> Cooking;
    Handle<ColonyServicesSystem> Services;
    Handle<ColonyHydrationSystem> Hydration;
    Handle<ColonyWarmthSystem> Warmth;
    Handle<ColonyEventSystem> ColonyEvents;
    Handle<ExpeditionSystem> Expeditions;
    Handle<ResidentRelationshipSystem> Relationships;
    Handle<ColonyChronicleSystem> Chronicle;
    Handle<SeasonSystem> Seasons;
    Handle<WildlifeSystem> Wildlife;
    Handle<FrontierThreatSystem> Threats;
    Handle<RaiderIncursionSystem> Raiders;
    Handle<ResidentHousingSystem> Housing;
    Handle<ColonyAlertSystem> Alerts;
    Handle<WeatherSystem> Weather;
    Handle<VantrethAtmosphere> Atmosphere;
    Handle<VantrethAudio> Audio;
    Handle<VantrethHud> Hud;
    Handle<WorldInputController> WorldInput;
    Handle<VantrethCameraController> CameraController;

    // ---- Who lives here, from the root's beginning on, and who of them is seen
    const std::unique_ptr<ColonyResidents> Residents;
    Handle<ResidentInspection> Inspection;
    // The two founders first, then in the order of their arrival. A destroyed one reads as none.
    const std::vector<Handle<SettlerAgent>>& Settlers() const;
    float FounderBond() const { return founderBond; }
    // What a new player is being shown: Over where nobody teaches.
    Lesson CurrentLesson() const;

    // ---- Lifetime counters
    int WoodGatheredLifetime = 0;
    int StoneGatheredLifetime = 0;
    int WildlifeDefeatedLifetime = 0;
    int HostileWildlifeDefeatedLifetime = 0;
    int ChickensHuntedLifetime = 0;
    int RabbitsHuntedLifetime = 0;
    int DeerHuntedLifetime = 0;
    int TigersDefeatedLifetime = 0;
    int BoarsDefeatedLifetime = 0;
    int HappinessBreaksLifetime = 0;

    // From the last save to this start. The colony made no progress meanwhile.
    std::int64_t OfflineElapsedSeconds = 0;

    // ---- Boot
    bool BootstrapComplete() const { return bootstrapComplete; }

    // ---- Saving
    // Two seconds after the first of a burst of requests everything is saved at once, beside the frames.
    void RequestSave();
    // Returns when the colony is on the device. False when the boot has not created every system yet, or when the save
    // service refused or failed.
    bool SaveNow();
    // Writes the running colony into the record, which keeps whatever nobody writes.
    void Capture(VantrethSaveData& record) const;
    // Saves before a sign-out; true without saving while the boot is unfinished.
    bool SaveBeforeAccountExit();
    // The last step of a sign-out: everything is destroyed and a fresh root boots at the login screen.
    void ReturnToAccountLogin();
    void HandleLowMemory();

    // ---- Colony services: what the systems report to the colony, and what they ask of it as a whole
    // A resident has delivered goods. They join the stock here only when no stockpile has taken them in already.
    void ReceiveGatheredResource(ResourceKind kind, int amount, bool addToInventory);
    void RecordWildlifeDefeated(WildlifeKind kind);
    void RecordHappinessBreak();
    void AddFounderBond(float amount);
    // By talk and meals, which tell the quests once, at their end.
    void GrowFounderBond(float gain);
    void TryExpandTerritory();
    // To the player, if there is an interface: what must be read, what is good to know of the daily work, and small
    // news on their own line.
    void Say(const std::string& toast);
    void Report(const std::string& report);
    void TellNews(const std::string& news);
    // What nobody misses who reads a page.
    void SayBetweenPages(const std::string& toast);
    // What comes by itself: a toast, but on the line for news while another toast is being read.
    void Announce(const std::string& arrival);

    bool HasReturnReport() const;
    std::string OfflineDurationLabel() const;

    // ---- Callbacks of the engine
    void OnCreated() override;
    void OnUpdate() override { UpdateAutosave(); }
    void OnPaused(bool paused) override;
    void OnFocused(bool focused) override;
    void OnQuit() override;
    void OnLowMemory() override { HandleLowMemory(); }
    void OnDisabled() override;

private:
    friend struct SmallColony;

    // Through the account gate, then the colony itself.
    Routine BootstrapRoutine();
    Routine BootColony();
    void OpenColony();
    void RestoreLifetimeProgress();
    void FinishBoot();

    void UpdateAutosave();
    void WarnOfFailingBackups();
    std::shared_ptr<VantrethSaveData> CaptureColony() const;
    bool BeginSave();
    // Takes the outcome of the running save, and waits for it if need be.
    bool FinishSave();
    void SaveAndFlushToCloud();
    Routine RecoverFromLowMemory();

    Handle<VantrethLoadingScreen> loadingScreen;
    Handle<VantrethStartupAccountScreen> startupAccountScreen;
    // The record read at boot.
    std::shared_ptr<VantrethSaveData> loadedSave;
    float founderBond = 0;
    // All systems of the table exist; before that nothing is saved.
    bool isWired = false;
    bool bootstrapComplete = false;

    struct SaveOutcome
    {
        bool IsSaved;
        std::int64_t Sequence;
        std::string FailureReason;
    };

    // One at a time.
    std::optional<FileCall<SaveOutcome>> runningSave;
    double runningSaveStart = 0;
    double nextSaveTime = 0;
    double nextPeriodicCheckpointTime = 0;
    double nextSaveWarningTime = 0;
    double nextBackupWarningTime = 0;
    // Of what has changed since the last capture.
    bool saveRequested = false;
    // Of the last save, or of one that takes too long; empty when it has succeeded.
    std::string saveFailure;
    RoutineHandle lowMemoryRecoveryRoutine;
};
}
