#include "engine/data/Json.h"
#include "game/Engine.h"
#include "game/save/VantrethSaveData.h"
#include "tests/support/OtherValues.h"

#include <algorithm>
#include <gtest/gtest.h>

// Colonies are kept for years: what these texts say must never change.
namespace Vantreth
{
namespace
{
// Line ends stand here only for the reader.
std::string OneLine(std::string text)
{
    std::erase(text, '\n');
    return text;
}

constexpr char NewColony[] =
    R"({"Version":185,"SaveSchemaMarker":"VANTRETH_COLONY","SaveSequence":0,"IntegrityHash":"","LastSaveUnix":0,
"Seed":0,"WorldSize":60,"WorldTimeOfDay":0.24,"ColonyDay":1,"UnlockRadius":7,"HasCameraFrame":false,
"CameraFocusX":0,"CameraFocusZ":0,"CameraZoom":0,"CameraYaw":45,"Wood":8,"Stone":8,"Food":12,"IronOre":0,
"Iron":0,"Embers":25,"Water":18,"WoodGatheredLifetime":0,"Gold":5,"StoneGatheredLifetime":0,
"WildlifeDefeatedLifetime":0,"HostileWildlifeDefeatedLifetime":0,"ChickensHuntedLifetime":0,
"RabbitsHuntedLifetime":0,"DeerHuntedLifetime":0,"TigersDefeatedLifetime":0,"BoarsDefeatedLifetime":0,
"HappinessBreaksLifetime":0,"HasBaseCenter":false,"BaseX":0,"BaseZ":0,"BaseRadius":6,"HasGatherArea":false,
"GatherX":0,"GatherZ":0,"GatherRadius":4,"PendingWoodRegrowth":0,"PendingStoneRegrowth":0,"QuestStage":0,
"QuestProgress":0,"TutorialStage":0,"TutorialResidentIntroductionAcknowledged":false,
"TutorialDirectCareObserved":false,"TutorialTimeControlObserved":false,"TutorialTasksOpenedObserved":false,
"FounderBond":0,"FamilyStage":0,"FamilyStageStartedUnix":0,"FamilyNextStageUnix":0,"ChildName":"",
"ChildNameConfirmed":false,"ChildAppearanceSeed":0,"ChildNutrition":82,"ChildComfort":80,"ChildLearning":0,
"ChildFamilyBond":30,"ChildLastNeedsUnix":0,"ChildNextCareUnix":0,"ChildCareActionsLifetime":0,
"ChildFeedActions":0,"ChildComfortActions":0,"ChildPlayActions":0,"ChildTeachActions":0,
"ChildDevelopmentTotal":0,"ChildDevelopmentAssessments":0,"RequestCycleNumber":0,"RequestCycleStartedUnix":0,
"HasBeaconGuild":false,"BeaconGuildName":"","BeaconLevel":1,"BeaconProgress":0,"RaidModeStartedUnix":0,
"RaidModeEndsUnix":0,"RaidWins":0,"RaidLosses":0,"RaidAttempts":0,"RaidDefenseWins":0,"RaidDefenseLosses":0,
"RaidDefenseAttempts":0,"NextIncomingRaidUnix":0,"LastRaidDefenseMessage":"","GuildAidCycle":0,
"GuildAidFulfilledMask":0,"GuildFavor":0,"GuildAidContributions":0,"GuildAidNextRefreshUnix":0,
"GuildAidRequestReadyUnix":0,"GuildRallyCycle":0,"GuildRallyDamage":0,"GuildRallyContributions":0,
"GuildRallyEndsUnix":0,"GuildRallyLastStrikeUnix":0,"GuildRallyRewardClaimed":false,"GuildMobilizationCycle":0,
"GuildMobilizationKind":0,"GuildMobilizationTarget":0,"GuildMobilizationStartValue":0,
"GuildMobilizationEndsUnix":0,"GuildMobilizationRewardClaimed":false,"GuildMobilizationsClaimed":0,
"CaravanCycle":0,"CaravanNextRefreshUnix":0,"CaravanPurchasedMask":0,"CaravanReputation":0,
"CaravanTradesCompleted":0,"VisitorSequence":0,"HasActiveVisitor":false,"VisitorName":"",
"VisitorAppearanceSeed":0,"VisitorSpecialty":0,"VisitorTrust":0,"VisitorArrivedUnix":0,"VisitorExpiresUnix":0,
"NextVisitorUnix":0,"ResearchInsight":14,"ResearchActivityProgress":0,"ResearchCompletedMask":0,
"ActiveResearchProject":-1,"ActiveResearchWork":0,"ActiveResearchWorkerId":"","ResearchProjectsCompleted":0,
"CraftedTimberParts":0,"CraftedStoneBricks":0,"CraftedToolKits":0,"CraftedMedicinePacks":0,
"CraftedHuntingBows":0,"CraftedIronSwords":0,"CraftedPaddedArmor":0,"ActiveCraftRecipe":-1,
"ActiveCraftEndsUnix":0,"ActiveCraftWork":0,"ActiveCraftWorkerId":"","WorkshopLaborActions":0,
"WorkshopProjectsCompleted":0,"CraftQueue":[],"ResourceSiteLaborActions":0,"LumberCampCycles":0,
"QuarryCycles":0,"ActiveColonyEvent":-1,"ColonyEventSequence":0,"NextColonyEventUnix":0,
"ColonyEventsResolved":0,"ActiveExpeditionDestination":-1,"ExpeditionSettlerId":"","ExpeditionStartedUnix":0,
"ExpeditionEndsUnix":0,"ExpeditionsCompleted":0,"Season":0,"SeasonStartedUnix":0,"FrontierNextIncursionUnix":0,
"FrontierIncursionsStarted":0,"FrontierPressure":0,"PremiumSpecialistMask":0,"OwnedStoreSettlers":[],
"HarvestBoostEndsUnix":0,"RaiderNextEventUnix":0,"RaiderEventsStarted":0,"RaiderEventsRepelled":0,
"RaiderEventsLost":0,"RaiderSuppliesStolen":0,"RaiderCaptures":0,"RaiderRescues":0,"RaiderFactionCycle":0,
"RaiderLastOutcome":"","WorkshopBoostEndsUnix":0,"FrontierWardEndsUnix":0,"DailyGiftLastClaimDay":-1,
"DailyGiftStreak":0,"DailyGiftsClaimed":0,"FarmCrop":0,"FarmNextHarvestUnix":0,"FarmHarvestsCompleted":0,
"FarmFoodHarvestedLifetime":0,"FarmAutoReplant":true,"FarmLaborActions":0,"ColonyRations":1,
"ColonyMealsServed":0,"ColonyMealMenuIndex":0,"ColonyPreparedMealsServed":0,"ColonyFavoriteMealsServed":0,
"ColonyPoorMealsServed":0,"KitchenPreparedServings":[],"ActiveCookingMenu":-1,"ActiveCookingWork":0,
"ActiveCookId":"","ActiveCookingReservedFood":0,"CookingLaborActions":0,"CookingBatchesCompleted":0,
"CookingPaused":false,"CookingTargetServings":12,"CommunalSuppers":0,"ClinicPatientsTreated":0,
"NextCommunalSupperUnix":0,"WellWaterProduced":0,"WellNextProductionUnix":0,"WellNextManualDrawUnix":0,
"WellWaterLaborActions":0,"WellDrawsCompleted":0,"HearthFuelEndsUnix":0,"HearthsStoked":0,
"DepletedResourceIds":[],"Buildings":[],"Settlers":[],"ResidentRelationships":[],"DynamicResources":[],
"Wildlife":[],"WildlifeCarcasses":[],"RoofZoneIds":[],"RoofPlans":[],"Raiders":[],"ColonyRequests":[],
"ChronicleEntries":[]})";

constexpr char NewBuilding[] =
    R"({"BuildingId":"","Kind":0,"X":0,"Z":0,"UsesFreePosition":false,"PositionOffsetX":0,"PositionOffsetZ":0,
"FacingQuarterTurns":0,"Condition":100,"ConstructionStartedUnix":0,"ConstructionComplete":false,
"ConstructionProgress":0,"ReservedWood":0,"ReservedStone":0,"DeliveredWood":0,"DeliveredStone":0,
"DeliveryWork":0,"ConstructionWork":0,"AssignedBuilderId":"","StockpileConfigured":false,"StockpileLevel":1,
"StockpileFilterMask":0,"StockpilePriority":1,"StoredWood":0,"StoredStone":0,"StoredFood":0,"StoredIronOre":0,
"StoredIron":0,"StoredWater":0,"StockpileDeliveries":0,"LastDeliveredResource":0,"LastDeliveryResident":"",
"LastDeliveryUnix":0,"FarmCrop":0,"FarmStage":0,"FarmStageStartedUnix":0,"FarmReadyUnix":0,"FarmWorkProgress":0,
"AssignedFarmerId":"","FarmSeedReserved":false,"FarmHarvests":0,"ResourceSitePaused":false,"ResourceSiteWork":0,
"AssignedResourceWorkerId":"","ResourceSiteCooldownEndsUnix":0,"ResourceSiteCycles":0,"WellPaused":false,
"WellWork":0,"AssignedWaterWorkerId":"","WellCooldownEndsUnix":0,"WellDraws":0})";

constexpr char NewResident[] =
    R"({"Id":"","DisplayName":"","NameChangeUsed":false,"X":0,"Y":0,"Z":0,"Trust":0,"AppearanceSeed":0,"Health":100,
"Happiness":78,"Hunger":82,"Energy":86,"Thirst":86,"Warmth":82,"Comfort":68,"SocialNeed":72,"Safety":74,
"MealsEnjoyed":0,"FavoriteMealsServed":0,"PoorMealsEaten":0,"LastMealQuality":1,"LastMealName":"",
"LastMealUnix":0,"Illness":0,"IllnessSeverity":0,"IllnessStartedUnix":0,"IllnessProtectionEndsUnix":0,
"WorkFocus":0,"Level":1,"Experience":0,"SkillPoints":0,"IndustryRank":0,"GuardianRank":0,"CommunityRank":0,
"HasHuntingBow":false,"HasIronSword":false,"HasPaddedArmor":false,"SocialPartnerId":"","ParentOneId":"",
"ParentTwoId":"","Generation":0,"HomeBuildingId":"","HomeSlotIndex":-1,"IsCaptured":false,
"CapturedByFactionId":"","CapturedUnix":0,"CarriedGameFood":0,"CarriedGameName":"","CarriedFoodIsCrop":false,
"CarriedResourceKind":0,"CarriedResourceAmount":0,"ScheduleBlocks":[],"JobPriorities":[],
"RoutineCustomized":false,"Memories":[]})";
}

TEST(SaveDataTest, WritesANewColonyAsEver)
{
    EXPECT_EQ(VantrethSaveData::JsonFields().size(), 217u);
    EXPECT_EQ(WriteJson(VantrethSaveData()), OneLine(NewColony));
    EXPECT_EQ(WriteJson(BuildingSaveData()), OneLine(NewBuilding));
    EXPECT_EQ(WriteJson(SettlerSaveData()), OneLine(NewResident));
}

TEST(SaveDataTest, BringsEveryFieldOfEveryRecordBack)
{
    const std::string text = WithOtherValues(WriteJson(ColonyOfOtherValues()));
    VantrethSaveData read;
    const JsonOutcome outcome = ReadJson(text, read);
    ASSERT_TRUE(outcome) << outcome.Error;
    EXPECT_EQ(WriteJson(read), text);
    EXPECT_EQ(read.Settlers[0]->Memories.size(), 2u);
}
}
