#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"

#include <algorithm>
#include <bit>

// What earlier versions of a saved colony mean today. Most rules say that a field did not exist yet: whatever stands
// there is replaced by the value of a new colony, resident or building. Rules that only the running colony can decide
// belong to their system, which finds the version in the record.
namespace Vantreth
{
namespace
{
using Colony = VantrethSaveData;
using Resident = SettlerSaveData;
using Building = BuildingSaveData;

template <class Value>
void Renew(Colony& colony, Value Colony::*field)
{
    colony.*field = Colony().*field;
}
// A colony with an empty place in one of its lists has been refused before.
template <class Value>
void Renew(Colony& colony, Value Resident::*field)
{
    for (const auto& resident : colony.Settlers) (*resident).*field = Resident().*field;
}
template <class Value>
void Renew(Colony& colony, Value Building::*field)
{
    for (const auto& building : colony.Buildings) (*building).*field = Building().*field;
}

template <auto... Fields>
void Missing(Colony& colony)
{
    (Renew(colony, Fields), ...);
}

// ---- Rules that calculate

// There were no counters: what must have been gathered follows from stock and quest.
void CountGatheredGoods(Colony& colony)
{
    const auto raise = [](int& counter, int least) { counter = std::max(counter, least); };
    raise(colony.WoodGatheredLifetime, colony.Wood);
    raise(colony.StoneGatheredLifetime, colony.Stone);
    if (colony.QuestStage == 0) raise(colony.WoodGatheredLifetime, colony.QuestProgress);
    if (colony.QuestStage >= 1) raise(colony.WoodGatheredLifetime, 20);
    if (colony.QuestStage == 2) raise(colony.StoneGatheredLifetime, colony.QuestProgress);
    if (colony.QuestStage >= 3) raise(colony.StoneGatheredLifetime, 15);
}

// Tigers were the only hostile animals.
void CountTigers(Colony& colony)
{
    colony.TigersDefeatedLifetime = std::max(colony.TigersDefeatedLifetime, colony.HostileWildlifeDefeatedLifetime);
}

// Everybody begins with some insight since there is research.
void GrantFirstInsight(Colony& colony)
{
    colony.ResearchInsight = std::max(colony.ResearchInsight, Colony().ResearchInsight);
}

// Discoveries were not worked out at a table, and nobody counted them.
void CountDiscoveries(Colony& colony)
{
    colony.ResearchProjectsCompleted = std::popcount(static_cast<unsigned>(colony.ResearchCompletedMask) & 0b111111u);
}

// Wells came late: no stockpile had a place for water.
void MakeRoomForWater(Colony& colony)
{
    for (const auto& building : colony.Buildings)
    {
        building->StoredWater = 0;
        building->StockpileFilterMask |= 1 << static_cast<int>(ResourceKind::Water);
    }
}

// ---- The table

struct Rule
{
    // Holds for every record with a lower version.
    int Before;
    void (*Apply)(Colony& colony);
};

constexpr Rule Rules[] = {
    {2, CountGatheredGoods},
    {9, GrantFirstInsight},
    {10, Missing<&Colony::ActiveCraftRecipe>},
    {11, Missing<&Colony::ActiveColonyEvent>},
    {12, Missing<&Colony::ActiveExpeditionDestination>},
    {14, Missing<&Colony::Season, &Colony::SeasonStartedUnix>},
    {15, Missing<&Colony::FrontierNextIncursionUnix, &Colony::FrontierIncursionsStarted, &Colony::FrontierPressure>},
    {21, Missing<&Colony::ColonyRations, &Colony::ColonyMealsServed>},
    {22, Missing<&Colony::CaravanCycle, &Colony::CaravanNextRefreshUnix, &Colony::CaravanPurchasedMask>},
    {22, Missing<&Colony::CaravanReputation, &Colony::CaravanTradesCompleted>},
    {24, Missing<&Colony::CommunalSuppers, &Colony::ClinicPatientsTreated, &Colony::NextCommunalSupperUnix>},
    {25, Missing<&Colony::GuildAidCycle, &Colony::GuildAidFulfilledMask, &Colony::GuildFavor>},
    {25, Missing<&Colony::GuildAidContributions, &Colony::GuildAidNextRefreshUnix, &Colony::GuildAidRequestReadyUnix>},
    {26, Missing<&Colony::Water, &Resident::Thirst>},
    {26, Missing<&Colony::WellWaterProduced>},
    {27, Missing<&Resident::Warmth>},
    {27, Missing<&Colony::HearthFuelEndsUnix, &Colony::HearthsStoked>},
    {28, Missing<&Colony::WorldTimeOfDay>},
    {29, Missing<&Resident::Illness, &Resident::IllnessSeverity, &Resident::IllnessStartedUnix>},
    {30, Missing<&Resident::Memories>},
    {31, Missing<&Resident::IllnessProtectionEndsUnix>},
    {33, Missing<&Colony::GuildRallyCycle, &Colony::GuildRallyDamage, &Colony::GuildRallyContributions>},
    {33, Missing<&Colony::GuildRallyEndsUnix, &Colony::GuildRallyLastStrikeUnix, &Colony::GuildRallyRewardClaimed>},
    {35, Missing<&Colony::GuildMobilizationCycle, &Colony::GuildMobilizationKind, &Colony::GuildMobilizationTarget>},
    {35, Missing<&Colony::GuildMobilizationStartValue, &Colony::GuildMobilizationEndsUnix>},
    {35, Missing<&Colony::GuildMobilizationRewardClaimed, &Colony::GuildMobilizationsClaimed>},
    {38, CountTigers},
    {39, Missing<&Colony::DailyGiftLastClaimDay, &Colony::DailyGiftStreak, &Colony::DailyGiftsClaimed>},
    {41, Missing<&Colony::Wildlife, &Colony::WildlifeCarcasses>},
    {41, Missing<&Resident::CarriedGameFood, &Resident::CarriedGameName>},
    {42, Missing<&Colony::RoofPlans>},
    {43, Missing<&Resident::ScheduleBlocks, &Resident::JobPriorities, &Resident::RoutineCustomized>},
    {46, Missing<&Resident::Comfort, &Resident::SocialNeed, &Resident::Safety>},
    {46, Missing<&Resident::MealsEnjoyed, &Resident::FavoriteMealsServed, &Resident::PoorMealsEaten>},
    {46, Missing<&Resident::LastMealQuality, &Resident::LastMealName, &Resident::LastMealUnix>},
    {46, Missing<&Colony::ColonyMealMenuIndex, &Colony::ColonyPreparedMealsServed>},
    {46, Missing<&Colony::ColonyFavoriteMealsServed, &Colony::ColonyPoorMealsServed>},
    {47, Missing<&Resident::CarriedResourceKind, &Resident::CarriedResourceAmount>},
    {47, Missing<&Building::StockpileConfigured>},
    {49, Missing<&Resident::CarriedFoodIsCrop>},
    {50, Missing<&Resident::ParentOneId, &Resident::ParentTwoId, &Resident::Generation>},
    {52, Missing<&Colony::ResourceSiteLaborActions, &Colony::LumberCampCycles, &Colony::QuarryCycles>},
    {52, Missing<&Building::ResourceSitePaused, &Building::ResourceSiteWork>},
    {52, Missing<&Building::ResourceSiteCooldownEndsUnix, &Building::ResourceSiteCycles>},
    {53, Missing<&Colony::KitchenPreparedServings, &Colony::ActiveCookingMenu, &Colony::ActiveCookingWork>},
    {53, Missing<&Colony::ActiveCookingReservedFood, &Colony::CookingLaborActions, &Colony::CookingBatchesCompleted>},
    {53, Missing<&Colony::CookingPaused, &Colony::CookingTargetServings>},
    {54, Missing<&Colony::WellWaterLaborActions, &Colony::WellDrawsCompleted>},
    {54, Missing<&Building::WellPaused, &Building::WellWork, &Building::WellCooldownEndsUnix, &Building::WellDraws>},
    {54, MakeRoomForWater},
    {55, Missing<&Colony::ChildNameConfirmed, &Resident::NameChangeUsed>},
    {58, Missing<&Resident::HomeBuildingId, &Resident::HomeSlotIndex>},
    {59, Missing<&Colony::Gold>},
    {59, Missing<&Resident::IsCaptured, &Resident::CapturedByFactionId, &Resident::CapturedUnix>},
    {59, Missing<&Colony::RaiderNextEventUnix, &Colony::RaiderFactionCycle, &Colony::RaiderLastOutcome>},
    {59, Missing<&Colony::RaiderEventsStarted, &Colony::RaiderEventsRepelled, &Colony::RaiderEventsLost>},
    {59, Missing<&Colony::RaiderSuppliesStolen, &Colony::RaiderCaptures, &Colony::RaiderRescues>},
    {59, Missing<&Colony::Raiders>},
    {91, Missing<&Building::UsesFreePosition, &Building::PositionOffsetX, &Building::PositionOffsetZ>},
    {126, Missing<&Colony::CraftedIronSwords, &Resident::HasIronSword>},
    {128, Missing<&Building::StockpileLevel>},
    {151, Missing<&Colony::HasCameraFrame>},
    {180, Missing<&Colony::ActiveResearchProject, &Colony::ActiveResearchWork>},
    {180, CountDiscoveries},
    {181, Missing<&Colony::TutorialResidentIntroductionAcknowledged>},
    {183, Missing<&Colony::TutorialDirectCareObserved, &Colony::TutorialTimeControlObserved>},
    {183, Missing<&Colony::TutorialTasksOpenedObserved>},
};
}

void ApplyRulesForOldSaves(VantrethSaveData& record)
{
    for (const Rule& rule : Rules)
        if (record.Version < rule.Before) rule.Apply(record);
}
}
