#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>

// Stock, fields, work sites, workshop, kitchen and store, each in the middle of its work.
namespace Vantreth
{
namespace
{
// What a stockpile holds, in hundredths of its room.
struct StoredShare
{
    ResourceKind Kind;
    int BuildingSaveData::*Stored;
    int VantrethSaveData::*Total;
    int Share;
};
constexpr StoredShare StoredShares[] = {
    {ResourceKind::Wood, &BuildingSaveData::StoredWood, &VantrethSaveData::Wood, 34},
    {ResourceKind::Stone, &BuildingSaveData::StoredStone, &VantrethSaveData::Stone, 24},
    {ResourceKind::Food, &BuildingSaveData::StoredFood, &VantrethSaveData::Food, 20},
    {ResourceKind::IronOre, &BuildingSaveData::StoredIronOre, &VantrethSaveData::IronOre, 5},
    {ResourceKind::Iron, &BuildingSaveData::StoredIron, &VantrethSaveData::Iron, 4},
    {ResourceKind::Water, &BuildingSaveData::StoredWater, &VantrethSaveData::Water, 13},
};
constexpr int AllStorableKinds = 95;

constexpr float PlantingWork = 4;
constexpr float HarvestWork = 5;
constexpr int RecoverySeconds = 18;
constexpr int WaterOfDraw = 7;
}

void FullColonyMaker::FillStockpiles()
{
    SeededRandom random = Numbers(6);
    for (const StoredShare& share : StoredShares) Record.*share.Total = 0;
    for (BuildingSaveData* stockpile : BuildingsOf(BuildingKind::Stockpile))
    {
        stockpile->StockpileConfigured = true;
        stockpile->StockpilePriority = StockpilePriorityKind(random.Next(4));
        // One in five takes no food.
        const int refused = random.Next(5) == 0 ? 1 << static_cast<int>(ResourceKind::Food) : 0;
        stockpile->StockpileFilterMask = AllStorableKinds & ~refused;
        const int filled =
            ColonyLogisticsSystem::CapacityForLevel(stockpile->StockpileLevel) * random.Next(30, 101) / 100;
        for (const StoredShare& share : StoredShares)
        {
            if (refused & 1 << static_cast<int>(share.Kind)) continue;
            stockpile->*share.Stored = filled * share.Share / 100;
            Record.*share.Total += stockpile->*share.Stored;
        }
        stockpile->StockpileDeliveries = random.Next(40, 900);
        stockpile->LastDeliveredResource = random.Next(2) == 0 ? ResourceKind::Wood : ResourceKind::Stone;
        stockpile->LastDeliveryResident = AnyResident(random).DisplayName;
        stockpile->LastDeliveryUnix = Utc - random.Next(5, 3600);
    }
    Record.Embers = 640;
    Record.Gold = 215;
}

void FullColonyMaker::WorkTheFields()
{
    SeededRandom random = Numbers(7);
    Record.FarmCrop = CropKind::Grain;
    // Some fields lie fallow.
    Record.FarmAutoReplant = false;
    // At least one is ripe.
    Record.FarmNextHarvestUnix = Utc;
    int number = 0;
    for (BuildingSaveData* farm : BuildingsOf(BuildingKind::Farm))
    {
        const CropDefinition& crop = AgricultureSystem::Crops()[random.Next(3)];
        farm->FarmCrop = crop.Kind;
        farm->FarmStage = FarmPlotStage(number++ % 4);
        farm->FarmStageStartedUnix = Utc - random.Next(1, crop.DurationSeconds);
        farm->FarmHarvests = random.Next(20, 160);
        if (farm->FarmStage == FarmPlotStage::AwaitingPlanting)
        {
            farm->FarmSeedReserved = true;
            farm->FarmWorkProgress = random.Range(0, PlantingWork);
        }
        if (farm->FarmStage == FarmPlotStage::Growing)
            farm->FarmReadyUnix = farm->FarmStageStartedUnix + crop.DurationSeconds;
        if (farm->FarmStage == FarmPlotStage::ReadyToHarvest)
        {
            farm->FarmWorkProgress = random.Range(0, HarvestWork);
            farm->AssignedFarmerId = TakeWorker(SettlerWorkFocus::Farming);
        }
        Record.FarmHarvestsCompleted += farm->FarmHarvests;
        Record.FarmFoodHarvestedLifetime += farm->FarmHarvests * crop.FoodPerFarm;
    }
    Record.FarmLaborActions = 2 * Record.FarmHarvestsCompleted;
}

void FullColonyMaker::WorkTheSites()
{
    SeededRandom random = Numbers(8);
    for (const auto& building : Record.Buildings)
        if (!building->ConstructionComplete) building->AssignedBuilderId = TakeWorker(SettlerWorkFocus::None);

    const auto work = [&](BuildingKind kind, SettlerWorkFocus duty, int& cycles) {
        bool isFirst = true;
        for (BuildingSaveData* site : BuildingsOf(kind))
        {
            site->ResourceSiteCycles = random.Next(60, 400);
            // One rests, the others are worked.
            if (isFirst) site->ResourceSiteCooldownEndsUnix = Utc + random.Next(1, RecoverySeconds);
            else
            {
                site->ResourceSiteWork = random.Range(0, 1);
                site->AssignedResourceWorkerId = TakeWorker(duty);
            }
            isFirst = false;
            cycles += site->ResourceSiteCycles;
        }
    };
    work(BuildingKind::LumberCamp, SettlerWorkFocus::Wood, Record.LumberCampCycles);
    work(BuildingKind::Quarry, SettlerWorkFocus::Stone, Record.QuarryCycles);
    Record.ResourceSiteLaborActions = Record.LumberCampCycles + Record.QuarryCycles;

    for (BuildingSaveData* well : BuildingsOf(BuildingKind::Well))
    {
        well->WellDraws = random.Next(80, 500);
        well->WellWork = random.Range(0, 1);
        well->WellPaused = Record.WellDrawsCompleted == 0;
        if (!well->WellPaused) well->AssignedWaterWorkerId = TakeWorker(SettlerWorkFocus::Water);
        Record.WellDrawsCompleted += well->WellDraws;
    }
    Record.WellWaterLaborActions = Record.WellDrawsCompleted;
    Record.WellWaterProduced = Record.WellDrawsCompleted * WaterOfDraw;
}

void FullColonyMaker::RunWorkshopAndResearch()
{
    Record.CraftedTimberParts = 34;
    Record.CraftedStoneBricks = 27;
    Record.CraftedToolKits = 10;
    Record.CraftedMedicinePacks = 18;
    Record.CraftedHuntingBows = 2;
    Record.CraftedIronSwords = 1;
    Record.CraftedPaddedArmor = 3;
    // A tool kit is in the making; five more projects wait.
    Record.ActiveCraftRecipe = 2;
    Record.ActiveCraftWork = 0.35f;
    Record.ActiveCraftWorkerId = TakeWorker(SettlerWorkFocus::Industry);
    Record.CraftQueue = {0, 1, 3, 6, 7};
    Record.WorkshopProjectsCompleted = Record.WorkshopLaborActions = 214;

    // All but the last discovery.
    Record.ResearchCompletedMask = 0b011111;
    Record.ResearchProjectsCompleted = 5;
    Record.ResearchInsight = 412;
    Record.ResearchActivityProgress = 5;
    Record.ActiveResearchProject = 5;
    Record.ActiveResearchWork = 0.6f;
    Record.ActiveResearchWorkerId = TakeWorker(SettlerWorkFocus::Industry);
}

void FullColonyMaker::CookAndCare()
{
    for (const auto& resident : Record.Settlers)
    {
        Record.ColonyMealsServed += resident->MealsEnjoyed;
        Record.ColonyFavoriteMealsServed += resident->FavoriteMealsServed;
        Record.ColonyPoorMealsServed += resident->PoorMealsEaten;
    }
    Record.ColonyPreparedMealsServed = Record.ColonyMealsServed / 2;
    Record.ColonyRations = RationPolicy::Generous;
    Record.ColonyMealMenuIndex = 3;

    Record.KitchenPreparedServings = {4, 0, 6, 3, 0, 8, 2, 1};
    Record.CookingTargetServings = 32;
    Record.ActiveCookingMenu = Record.ColonyMealMenuIndex;
    Record.ActiveCookingWork = 0.45f;
    Record.ActiveCookingReservedFood = 8;
    Record.ActiveCookId = TakeWorker(SettlerWorkFocus::Cooking);
    Record.CookingBatchesCompleted = Record.CookingLaborActions = Record.ColonyPreparedMealsServed / 4 + 6;

    Record.CommunalSuppers = 46;
    Record.ClinicPatientsTreated = 71;
    Record.NextCommunalSupperUnix = Utc + 95;
    Record.HearthsStoked = 388;
    Record.HearthFuelEndsUnix = Utc + 540;
}

void FullColonyMaker::VisitStore()
{
    Record.HarvestBoostEndsUnix = Utc + 5200;
    Record.WorkshopBoostEndsUnix = Utc + 61'000;
    Record.FrontierWardEndsUnix = Utc - 9000;
    Record.DailyGiftLastClaimDay = static_cast<int>(Utc / 86'400) - 1;
    Record.DailyGiftStreak = 4;
    Record.DailyGiftsClaimed = 74;
}
}
