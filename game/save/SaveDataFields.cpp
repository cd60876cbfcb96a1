#include "engine/data/Json.h"
#include "game/save/VantrethSaveData.h"

// The keys of a saved colony in the order of the file. Each list follows the members of its record.
namespace Vantreth
{
JSON_FIELDS_OF(
    VantrethSaveData, Version, SaveSchemaMarker, SaveSequence, IntegrityHash, LastSaveUnix, Seed, WorldSize,
    WorldTimeOfDay, ColonyDay, UnlockRadius, HasCameraFrame, CameraFocusX, CameraFocusZ, CameraZoom, CameraYaw, Wood,
    Stone, Food, IronOre, Iron, Embers, Water, WoodGatheredLifetime, Gold, StoneGatheredLifetime,
    WildlifeDefeatedLifetime, HostileWildlifeDefeatedLifetime, ChickensHuntedLifetime, RabbitsHuntedLifetime,
    DeerHuntedLifetime, TigersDefeatedLifetime, BoarsDefeatedLifetime, HappinessBreaksLifetime, HasBaseCenter, BaseX,
    BaseZ, BaseRadius, HasGatherArea, GatherX, GatherZ, GatherRadius, PendingWoodRegrowth, PendingStoneRegrowth,
    QuestStage, QuestProgress, TutorialStage, TutorialResidentIntroductionAcknowledged, TutorialDirectCareObserved,
    TutorialTimeControlObserved, TutorialTasksOpenedObserved, FounderBond, FamilyStage, FamilyStageStartedUnix,
    FamilyNextStageUnix, ChildName, ChildNameConfirmed, ChildAppearanceSeed, ChildNutrition, ChildComfort,
    ChildLearning, ChildFamilyBond, ChildLastNeedsUnix, ChildNextCareUnix, ChildCareActionsLifetime, ChildFeedActions,
    ChildComfortActions, ChildPlayActions, ChildTeachActions, ChildDevelopmentTotal, ChildDevelopmentAssessments,
    RequestCycleNumber, RequestCycleStartedUnix, HasBeaconGuild, BeaconGuildName, BeaconLevel, BeaconProgress,
    RaidModeStartedUnix, RaidModeEndsUnix, RaidWins, RaidLosses, RaidAttempts, RaidDefenseWins, RaidDefenseLosses,
    RaidDefenseAttempts, NextIncomingRaidUnix, LastRaidDefenseMessage, GuildAidCycle, GuildAidFulfilledMask, GuildFavor,
    GuildAidContributions, GuildAidNextRefreshUnix, GuildAidRequestReadyUnix, GuildRallyCycle, GuildRallyDamage,
    GuildRallyContributions, GuildRallyEndsUnix, GuildRallyLastStrikeUnix, GuildRallyRewardClaimed,
    GuildMobilizationCycle, GuildMobilizationKind, GuildMobilizationTarget, GuildMobilizationStartValue,
    GuildMobilizationEndsUnix, GuildMobilizationRewardClaimed, GuildMobilizationsClaimed, CaravanCycle,
    CaravanNextRefreshUnix, CaravanPurchasedMask, CaravanReputation, CaravanTradesCompleted, VisitorSequence,
    HasActiveVisitor, VisitorName, VisitorAppearanceSeed, VisitorSpecialty, VisitorTrust, VisitorArrivedUnix,
    VisitorExpiresUnix, NextVisitorUnix, ResearchInsight, ResearchActivityProgress, ResearchCompletedMask,
    ActiveResearchProject, ActiveResearchWork, ActiveResearchWorkerId, ResearchProjectsCompleted, CraftedTimberParts,
    CraftedStoneBricks, CraftedToolKits, CraftedMedicinePacks, CraftedHuntingBows, CraftedIronSwords,
    CraftedPaddedArmor, ActiveCraftRecipe, ActiveCraftEndsUnix, ActiveCraftWork, ActiveCraftWorkerId,
    WorkshopLaborActions, WorkshopProjectsCompleted, CraftQueue, ResourceSiteLaborActions, LumberCampCycles,
    QuarryCycles, ActiveColonyEvent, ColonyEventSequence, NextColonyEventUnix, ColonyEventsResolved,
    ActiveExpeditionDestination, ExpeditionSettlerId, ExpeditionStartedUnix, ExpeditionEndsUnix, ExpeditionsCompleted,
    Season, SeasonStartedUnix, FrontierNextIncursionUnix, FrontierIncursionsStarted, FrontierPressure,
    PremiumSpecialistMask, OwnedStoreSettlers, HarvestBoostEndsUnix, RaiderNextEventUnix, RaiderEventsStarted,
    RaiderEventsRepelled, RaiderEventsLost, RaiderSuppliesStolen, RaiderCaptures, RaiderRescues, RaiderFactionCycle,
    RaiderLastOutcome, WorkshopBoostEndsUnix, FrontierWardEndsUnix, DailyGiftLastClaimDay, DailyGiftStreak,
    DailyGiftsClaimed, FarmCrop, FarmNextHarvestUnix, FarmHarvestsCompleted, FarmFoodHarvestedLifetime, FarmAutoReplant,
    FarmLaborActions, ColonyRations, ColonyMealsServed, ColonyMealMenuIndex, ColonyPreparedMealsServed,
    ColonyFavoriteMealsServed, ColonyPoorMealsServed, KitchenPreparedServings, ActiveCookingMenu, ActiveCookingWork,
    ActiveCookId, ActiveCookingReservedFood, CookingLaborActions, CookingBatchesCompleted, CookingPaused,
    CookingTargetServings, CommunalSuppers, ClinicPatientsTreated, NextCommunalSupperUnix, WellWaterProduced,
    WellNextProductionUnix, WellNextManualDrawUnix, WellWaterLaborActions, WellDrawsCompleted, HearthFuelEndsUnix,
    HearthsStoked, DepletedResourceIds, Buildings, Settlers, ResidentRelationships, DynamicResources, Wildlife,
    WildlifeCarcasses, RoofZoneIds, RoofPlans, Raiders, ColonyRequests, ChronicleEntries)
JSON_FIELDS_OF(BuildingSaveData, BuildingId, Kind, X, Z, UsesFreePosition, PositionOffsetX, PositionOffsetZ,
               FacingQuarterTurns, Condition, ConstructionStartedUnix, ConstructionComplete, ConstructionProgress,
               ReservedWood, ReservedStone, DeliveredWood, DeliveredStone, DeliveryWork, ConstructionWork,
               AssignedBuilderId, StockpileConfigured, StockpileLevel, StockpileFilterMask, StockpilePriority,
               StoredWood, StoredStone, StoredFood, StoredIronOre, StoredIron, StoredWater, StockpileDeliveries,
               LastDeliveredResource, LastDeliveryResident, LastDeliveryUnix, FarmCrop, FarmStage, FarmStageStartedUnix,
               FarmReadyUnix, FarmWorkProgress, AssignedFarmerId, FarmSeedReserved, FarmHarvests, ResourceSitePaused,
               ResourceSiteWork, AssignedResourceWorkerId, ResourceSiteCooldownEndsUnix, ResourceSiteCycles, WellPaused,
               WellWork, AssignedWaterWorkerId, WellCooldownEndsUnix, WellDraws)
JSON_FIELDS_OF(SettlerSaveData, Id, DisplayName, NameChangeUsed, X, Y, Z, Trust, AppearanceSeed, Health, Happiness,
               Hunger, Energy, Thirst, Warmth, Comfort, SocialNeed, Safety, MealsEnjoyed, FavoriteMealsServed,
               PoorMealsEaten, LastMealQuality, LastMealName, LastMealUnix, Illness, IllnessSeverity,
               IllnessStartedUnix, IllnessProtectionEndsUnix, WorkFocus, Level, Experience, SkillPoints, IndustryRank,
               GuardianRank, CommunityRank, HasHuntingBow, HasIronSword, HasPaddedArmor, SocialPartnerId, ParentOneId,
               ParentTwoId, Generation, HomeBuildingId, HomeSlotIndex, IsCaptured, CapturedByFactionId, CapturedUnix,
               CarriedGameFood, CarriedGameName, CarriedFoodIsCrop, CarriedResourceKind, CarriedResourceAmount,
               ScheduleBlocks, JobPriorities, RoutineCustomized, Memories)
JSON_FIELDS_OF(ResidentMemorySaveData, Unix, Title, Detail, MoodImpact)
JSON_FIELDS_OF(ResourceNodeSaveData, Id, Kind, Remaining)
JSON_FIELDS_OF(WildlifeSaveData, Id, Kind, AppearanceSeed, X, Y, Z, Health)
JSON_FIELDS_OF(WildlifeCarcassSaveData, Id, Kind, AppearanceSeed, X, Y, Z, FoodYield, KilledUnix)
JSON_FIELDS_OF(RaiderSaveData, Id, Faction, AppearanceSeed, X, Y, Z, Health, IsRetreating)
JSON_FIELDS_OF(RoofPlanSaveData, Id, Work, AssignedBuilderId)
JSON_FIELDS_OF(ResidentRelationshipSaveData, FirstSettlerId, SecondSettlerId, Bond, Tension, Conversations, SharedMeals,
               Favors, Disagreements, Apologies, Rescues, Celebrations, UnresolvedConflict, ConflictStartedUnix,
               LastMoment, LastImpact, LastInteractionUnix)
JSON_FIELDS_OF(ColonyRequestSaveData, Kind, Target, StartValue, Claimed)
JSON_FIELDS_OF(ChronicleEntrySaveData, Unix, Title, Detail, Category)
JSON_FIELDS_OF(OwnedStoreSettlerSaveData, OfferId, ResidentId, DisplayName, Title, AppearanceSeed, Rarity, BonusKind,
               BonusPercent, GoldValue, AcquiredUnix)
}
