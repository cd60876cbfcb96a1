#pragma once

#include "game/economy/CropKind.h"
#include "game/economy/RationPolicy.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/ChronicleEntrySaveData.h"
#include "game/save/ColonyRequestSaveData.h"
#include "game/save/OwnedStoreSettlerSaveData.h"
#include "game/save/RaiderSaveData.h"
#include "game/save/ResidentRelationshipSaveData.h"
#include "game/save/ResourceNodeSaveData.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/save/SettlerSaveData.h"
#include "game/save/WildlifeCarcassSaveData.h"
#include "game/save/WildlifeSaveData.h"
#include "game/society/FamilyLifeStage.h"
#include "game/society/visitors/VisitorSpecialty.h"
#include "game/surface/SeasonKind.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Engine
{
struct JsonField;
}

// The whole colony as it is saved, on the device and in the cloud copy; the defaults are those of a new colony. The
// names and the order of the fields are the file format, which other builds read as well: nothing is ever added,
// renamed, moved or taken out, and the version stays.
//
// Times that end in Unix are UTC seconds, 0 for never. Tile ids are x + z × WorldSize.
namespace Vantreth
{
constexpr int SaveVersion = 185;

struct VantrethSaveData
{
    // ---- Header
    int Version = SaveVersion;
    std::string SaveSchemaMarker = "VANTRETH_COLONY";
    std::int64_t SaveSequence = 0;
    std::string IntegrityHash;
    std::int64_t LastSaveUnix = 0;

    // ---- World, clock and camera
    int Seed = 0;
    int WorldSize = 60;
    float WorldTimeOfDay = 0.24f;
    int ColonyDay = 1;
    int UnlockRadius = 7;
    bool HasCameraFrame = false;
    float CameraFocusX = 0;
    float CameraFocusZ = 0;
    float CameraZoom = 0;
    float CameraYaw = 45;

    // ---- Resources and lifetime counters
    int Wood = 8;
    int Stone = 8;
    int Food = 12;
    int IronOre = 0;
    int Iron = 0;
    int Embers = 25;
    int Water = 18;
    int WoodGatheredLifetime = 0;
    int Gold = 5;
    int StoneGatheredLifetime = 0;
    int WildlifeDefeatedLifetime = 0;
    int HostileWildlifeDefeatedLifetime = 0;
    int ChickensHuntedLifetime = 0;
    int RabbitsHuntedLifetime = 0;
    int DeerHuntedLifetime = 0;
    int TigersDefeatedLifetime = 0;
    int BoarsDefeatedLifetime = 0;
    int HappinessBreaksLifetime = 0;

    // ---- Territory and regrowth
    bool HasBaseCenter = false;
    int BaseX = 0;
    int BaseZ = 0;
    int BaseRadius = 6;
    bool HasGatherArea = false;
    int GatherX = 0;
    int GatherZ = 0;
    int GatherRadius = 4;
    int PendingWoodRegrowth = 0;
    int PendingStoneRegrowth = 0;

    // ---- Quests, tutorial and founders
    int QuestStage = 0;
    int QuestProgress = 0;
    int TutorialStage = 0;
    bool TutorialResidentIntroductionAcknowledged = false;
    bool TutorialDirectCareObserved = false;
    bool TutorialTimeControlObserved = false;
    bool TutorialTasksOpenedObserved = false;
    float FounderBond = 0;

    // ---- Family
    FamilyLifeStage FamilyStage = FamilyLifeStage::Bonding;
    std::int64_t FamilyStageStartedUnix = 0;
    std::int64_t FamilyNextStageUnix = 0;
    std::string ChildName;
    bool ChildNameConfirmed = false;
    int ChildAppearanceSeed = 0;
    float ChildNutrition = 82;
    float ChildComfort = 80;
    float ChildLearning = 0;
    float ChildFamilyBond = 30;
    std::int64_t ChildLastNeedsUnix = 0;
    std::int64_t ChildNextCareUnix = 0;
    int ChildCareActionsLifetime = 0;
    int ChildFeedActions = 0;
    int ChildComfortActions = 0;
    int ChildPlayActions = 0;
    int ChildTeachActions = 0;
    float ChildDevelopmentTotal = 0;
    int ChildDevelopmentAssessments = 0;

    // ---- Requests
    int RequestCycleNumber = 0;
    std::int64_t RequestCycleStartedUnix = 0;

    // ---- Beacon network and guild
    bool HasBeaconGuild = false;
    std::string BeaconGuildName;
    int BeaconLevel = 1;
    int BeaconProgress = 0;
    // Of a kind of raid that no longer runs: always 0 and a fixed text.
    std::int64_t RaidModeStartedUnix = 0;
    std::int64_t RaidModeEndsUnix = 0;
    int RaidWins = 0;
    int RaidLosses = 0;
    int RaidAttempts = 0;
    int RaidDefenseWins = 0;
    int RaidDefenseLosses = 0;
    int RaidDefenseAttempts = 0;
    std::int64_t NextIncomingRaidUnix = 0;
    std::string LastRaidDefenseMessage;

    int GuildAidCycle = 0;
    int GuildAidFulfilledMask = 0;
    int GuildFavor = 0;
    int GuildAidContributions = 0;
    std::int64_t GuildAidNextRefreshUnix = 0;
    std::int64_t GuildAidRequestReadyUnix = 0;
    int GuildRallyCycle = 0;
    int GuildRallyDamage = 0;
    int GuildRallyContributions = 0;
    std::int64_t GuildRallyEndsUnix = 0;
    std::int64_t GuildRallyLastStrikeUnix = 0;
    bool GuildRallyRewardClaimed = false;
    int GuildMobilizationCycle = 0;
    int GuildMobilizationKind = 0;
    int GuildMobilizationTarget = 0;
    int GuildMobilizationStartValue = 0;
    std::int64_t GuildMobilizationEndsUnix = 0;
    bool GuildMobilizationRewardClaimed = false;
    int GuildMobilizationsClaimed = 0;

    // ---- Trade caravan
    int CaravanCycle = 0;
    std::int64_t CaravanNextRefreshUnix = 0;
    int CaravanPurchasedMask = 0;
    int CaravanReputation = 0;
    int CaravanTradesCompleted = 0;

    // ---- Visitor at the gate
    int VisitorSequence = 0;
    bool HasActiveVisitor = false;
    std::string VisitorName;
    int VisitorAppearanceSeed = 0;
    Vantreth::VisitorSpecialty VisitorSpecialty = Vantreth::VisitorSpecialty::Forester;
    float VisitorTrust = 0;
    std::int64_t VisitorArrivedUnix = 0;
    std::int64_t VisitorExpiresUnix = 0;
    std::int64_t NextVisitorUnix = 0;

    // ---- Research
    int ResearchInsight = 14;
    int ResearchActivityProgress = 0;
    int ResearchCompletedMask = 0;
    int ActiveResearchProject = -1;
    float ActiveResearchWork = 0;
    std::string ActiveResearchWorkerId;
    int ResearchProjectsCompleted = 0;

    // ---- Workshop
    int CraftedTimberParts = 0;
    int CraftedStoneBricks = 0;
    int CraftedToolKits = 0;
    int CraftedMedicinePacks = 0;
    int CraftedHuntingBows = 0;
    int CraftedIronSwords = 0;
    int CraftedPaddedArmor = 0;
    int ActiveCraftRecipe = -1;
    std::int64_t ActiveCraftEndsUnix = 0;
    float ActiveCraftWork = 0;
    std::string ActiveCraftWorkerId;
    int WorkshopLaborActions = 0;
    int WorkshopProjectsCompleted = 0;
    std::vector<int> CraftQueue;

    // ---- Lumber camp and quarry
    int ResourceSiteLaborActions = 0;
    int LumberCampCycles = 0;
    int QuarryCycles = 0;

    // ---- Colony events
    int ActiveColonyEvent = -1;
    int ColonyEventSequence = 0;
    std::int64_t NextColonyEventUnix = 0;
    int ColonyEventsResolved = 0;

    // ---- Expeditions
    int ActiveExpeditionDestination = -1;
    std::string ExpeditionSettlerId;
    std::int64_t ExpeditionStartedUnix = 0;
    std::int64_t ExpeditionEndsUnix = 0;
    int ExpeditionsCompleted = 0;

    // ---- Seasons
    SeasonKind Season = SeasonKind::Spring;
    std::int64_t SeasonStartedUnix = 0;

    // ---- Frontier threats
    std::int64_t FrontierNextIncursionUnix = 0;
    int FrontierIncursionsStarted = 0;
    int FrontierPressure = 0;

    // ---- Colony store
    int PremiumSpecialistMask = 0;
    std::vector<OwnedStoreSettlerSaveData> OwnedStoreSettlers;
    std::int64_t HarvestBoostEndsUnix = 0;

    // ---- Raiders
    std::int64_t RaiderNextEventUnix = 0;
    int RaiderEventsStarted = 0;
    int RaiderEventsRepelled = 0;
    int RaiderEventsLost = 0;
    int RaiderSuppliesStolen = 0;
    int RaiderCaptures = 0;
    int RaiderRescues = 0;
    int RaiderFactionCycle = 0;
    std::string RaiderLastOutcome;

    // ---- Colony store, second half: the order is part of the format
    std::int64_t WorkshopBoostEndsUnix = 0;
    std::int64_t FrontierWardEndsUnix = 0;
    int DailyGiftLastClaimDay = -1;
    int DailyGiftStreak = 0;
    int DailyGiftsClaimed = 0;

    // ---- Farming
    CropKind FarmCrop = CropKind::RootVegetables;
    std::int64_t FarmNextHarvestUnix = 0;
    int FarmHarvestsCompleted = 0;
    int FarmFoodHarvestedLifetime = 0;
    bool FarmAutoReplant = true;
    int FarmLaborActions = 0;

    // ---- Meals and rations
    RationPolicy ColonyRations = RationPolicy::Standard;
    int ColonyMealsServed = 0;
    int ColonyMealMenuIndex = 0;
    int ColonyPreparedMealsServed = 0;
    int ColonyFavoriteMealsServed = 0;
    int ColonyPoorMealsServed = 0;

    // ---- Kitchen
    std::vector<int> KitchenPreparedServings;
    int ActiveCookingMenu = -1;
    float ActiveCookingWork = 0;
    std::string ActiveCookId;
    int ActiveCookingReservedFood = 0;
    int CookingLaborActions = 0;
    int CookingBatchesCompleted = 0;
    bool CookingPaused = false;
    int CookingTargetServings = 12;

    // ---- Suppers and clinic
    int CommunalSuppers = 0;
    int ClinicPatientsTreated = 0;
    std::int64_t NextCommunalSupperUnix = 0;

    // ---- Wells
    int WellWaterProduced = 0;
    std::int64_t WellNextProductionUnix = 0;
    std::int64_t WellNextManualDrawUnix = 0;
    int WellWaterLaborActions = 0;
    int WellDrawsCompleted = 0;

    // ---- Hearth
    std::int64_t HearthFuelEndsUnix = 0;
    int HearthsStoked = 0;

    // ---- Lists of objects
    std::vector<int> DepletedResourceIds;
    std::vector<std::shared_ptr<BuildingSaveData>> Buildings;
    std::vector<std::shared_ptr<SettlerSaveData>> Settlers;
    std::vector<ResidentRelationshipSaveData> ResidentRelationships;
    std::vector<ResourceNodeSaveData> DynamicResources;
    std::vector<WildlifeSaveData> Wildlife;
    std::vector<WildlifeCarcassSaveData> WildlifeCarcasses;
    std::vector<int> RoofZoneIds;
    std::vector<RoofPlanSaveData> RoofPlans;
    std::vector<RaiderSaveData> Raiders;
    std::vector<ColonyRequestSaveData> ColonyRequests;
    std::vector<ChronicleEntrySaveData> ChronicleEntries;

    static std::span<const Engine::JsonField> JsonFields();
};
}
