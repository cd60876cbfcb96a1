#include "game/economy/AgricultureSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/WeatherSystem.h"

#include <algorithm>
#include <iterator>

namespace Vantreth
{
namespace
{
constexpr float PlantingWork = 4;
constexpr float HarvestWork = 5;
constexpr double GrowthCheckSeconds = 0.5;
constexpr std::int64_t ShortestGrowthSeconds = 30;
// One timer for the whole colony, and plots without stages.
constexpr int LastVersionWithoutStages = 48;

constexpr CropDefinition Table[] = {
    {CropKind::RootVegetables, "Root Vegetables", "Ripens soonest: quick food for a young colony.",
     "8 food per tended plot", 70, 8, false},
    {CropKind::Grain, "Golden Grain", "A slower high-yield crop for a well-prepared settlement.",
     "13 food per tended plot", 100, 13, false},
    {CropKind::MedicinalHerbs, "Medicinal Herbs", "Low food yield, but every tended harvest prepares field medicine.",
     "3 food + medicine per tended plot", 120, 3, true},
};

bool IsCrop(CropKind kind) { return static_cast<int>(kind) >= 0 && static_cast<int>(kind) < std::ssize(Table); }
bool IsStage(FarmPlotStage stage) { return stage >= FarmPlotStage::Fallow && stage <= FarmPlotStage::ReadyToHarvest; }

bool IsFarm(const PlacedBuilding* building)
{
    return building && building->IsComplete() && building->Kind() == BuildingKind::Farm;
}

bool NeedsFarmer(const BuildingSaveData& plot)
{
    return plot.FarmStage == FarmPlotStage::AwaitingPlanting || plot.FarmStage == FarmPlotStage::ReadyToHarvest;
}

float WorkRequired(const BuildingSaveData& plot)
{
    return plot.FarmStage == FarmPlotStage::ReadyToHarvest ? HarvestWork : PlantingWork;
}

void BeginStage(BuildingSaveData& plot, FarmPlotStage stage)
{
    plot.FarmStage = stage;
    plot.FarmStageStartedUnix = Time::Utc();
    plot.FarmReadyUnix = 0;
    plot.FarmWorkProgress = 0;
    plot.AssignedFarmerId.clear();
}

// "07:05", "125:00".
std::string Minutes(std::int64_t seconds)
{
    seconds = std::max<std::int64_t>(0, seconds);
    return Fill("{0:00}:{1:00}", seconds / 60, seconds % 60);
}
}

std::span<const CropDefinition> AgricultureSystem::Crops() { return Table; }

const CropDefinition& AgricultureSystem::DefinitionFor(CropKind kind)
{
    return Table[std::clamp<int>(static_cast<int>(kind), 0, std::size(Table) - 1)];
}

template <class Act>
void AgricultureSystem::ForEachFarm(Act act) const
{
    if (!game || !game->Buildings) return;
    for (PlacedBuilding* plot : game->Buildings->PlacedBuildings())
        if (IsFarm(plot)) act(*plot->Data);
}

// ---- Opening and saving

void AgricultureSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    currentCrop = IsCrop(loaded.FarmCrop) ? loaded.FarmCrop : CropKind::RootVegetables;
    harvestsCompleted = std::max(0, loaded.FarmHarvestsCompleted);
    foodHarvestedLifetime = std::max(0, loaded.FarmFoodHarvestedLifetime);
    const bool hasStages = loaded.Version > LastVersionWithoutStages;
    autoReplant = !hasStages || loaded.FarmAutoReplant;
    laborActionsCompleted =
        hasStages ? std::max(0, loaded.FarmLaborActions) : CappedSum(harvestsCompleted, harvestsCompleted);
    ForEachFarm([&](BuildingSaveData& plot) { RestorePlot(plot, loaded); });
    ProcessGrowth();
}

void AgricultureSystem::RestorePlot(BuildingSaveData& plot, const VantrethSaveData& loaded) const
{
    plot.AssignedFarmerId.clear();
    plot.FarmHarvests = std::max(0, plot.FarmHarvests);
    plot.FarmWorkProgress = std::max(0.0f, plot.FarmWorkProgress);

    if (loaded.Version <= LastVersionWithoutStages)
    {
        BeginStage(plot, FarmPlotStage::Growing);
        plot.FarmCrop = currentCrop;
        plot.FarmSeedReserved = false;
        plot.FarmReadyUnix = loaded.FarmNextHarvestUnix;
    }
    if (!IsStage(plot.FarmStage)) plot.FarmStage = FarmPlotStage::Fallow;
    if (!IsCrop(plot.FarmCrop)) plot.FarmCrop = currentCrop;
}

void AgricultureSystem::Capture(VantrethSaveData& record) const
{
    record.FarmCrop = currentCrop;
    record.FarmNextHarvestUnix = NextHarvestUnix();
    record.FarmHarvestsCompleted = harvestsCompleted;
    record.FarmFoodHarvestedLifetime = foodHarvestedLifetime;
    record.FarmAutoReplant = autoReplant;
    record.FarmLaborActions = laborActionsCompleted;
}

// ---- Growing

void AgricultureSystem::OnUpdate()
{
    if (!game || !game->BootstrapComplete() || Time::Unscaled() < nextGrowthCheck) return;
    nextGrowthCheck = Time::Unscaled() + GrowthCheckSeconds;
    ProcessGrowth();
    ReplantFallowPlots();
}

void AgricultureSystem::ProcessGrowth()
{
    const std::int64_t now = Time::Utc();
    bool hasRipened = false;
    ForEachFarm([&](BuildingSaveData& plot) {
        if (plot.FarmStage != FarmPlotStage::Growing) return;
        // Without a time to ripen, or begun at one that the clock has yet to reach again, a crop begins to grow now.
        if (plot.FarmReadyUnix <= 0 || plot.FarmStageStartedUnix > now)
        {
            plot.FarmStageStartedUnix = now;
            plot.FarmReadyUnix = now + AdjustedDuration(DefinitionFor(plot.FarmCrop));
        }
        if (now < plot.FarmReadyUnix) return;
        BeginStage(plot, FarmPlotStage::ReadyToHarvest);
        hasRipened = true;
    });
    if (!hasRipened) return;

    const int ready = ReadyCount();
    game->Report(Fill("{0} farm plot{1} ready to harvest.", ready, ready == 1 ? " is" : "s are"));
    game->RequestSave();
}

float AgricultureSystem::GrowingConditions() const
{
    return (game->Weather ? game->Weather->FarmYieldMultiplier() : 1) *
           (game->Research ? game->Research->FarmYieldMultiplier() : 1) *
           (game->Seasons ? game->Seasons->FarmYieldMultiplier() : 1);
}

std::int64_t AgricultureSystem::AdjustedDuration(const CropDefinition& crop) const
{
    const float speed = std::clamp(GrowingConditions(), 0.45f, 1.75f);
    return std::max<std::int64_t>(ShortestGrowthSeconds, RoundToInt(static_cast<float>(crop.DurationSeconds) / speed));
}

int AgricultureSystem::HarvestYield(CropKind crop) const
{
    return std::max(1, RoundToInt(static_cast<float>(DefinitionFor(crop).FoodPerFarm) * GrowingConditions()));
}

// ---- Seed is paid for when a plot is reserved

bool AgricultureSystem::TryQueuePlot(BuildingSaveData& plot)
{
    if (!game->Inventory->Spend(0, 0, SeedFoodCost, 0, PlantingWaterCost)) return false;
    BeginStage(plot, FarmPlotStage::AwaitingPlanting);
    plot.FarmCrop = currentCrop;
    plot.FarmSeedReserved = true;
    return true;
}

// Without any crop there will never be food again, so seed for one plot comes before everything else. Further plots
// leave everybody a meal and a drink.
bool AgricultureSystem::CanReplant() const
{
    const bool isFirst = FallowCount() == FarmCount();
    const int spared = isFirst ? 0 : static_cast<int>(game->Settlers().size());
    return game->Inventory->CanAfford(0, 0, SeedFoodCost + spared, 0, PlantingWaterCost + spared);
}

int AgricultureSystem::QueueFallowPlots(int& blocked, bool byItself)
{
    int queued = 0;
    blocked = 0;
    ForEachFarm([&](BuildingSaveData& plot) {
        if (plot.FarmStage != FarmPlotStage::Fallow) return;
        ++((!byItself || CanReplant()) && TryQueuePlot(plot) ? queued : blocked);
    });
    if (queued > 0) game->RequestSave();
    return queued;
}

void AgricultureSystem::ReplantFallowPlots()
{
    int blocked = 0;
    if (game && autoReplant) QueueFallowPlots(blocked, true);
}

bool AgricultureSystem::TrySelectCrop(int index, std::string& message)
{
    if (!IsCrop(static_cast<CropKind>(index))) return Refuse(message, "That crop is unavailable.");
    if (FarmCount() == 0) return Refuse(message, "Build a farm plot before choosing crops.");

    currentCrop = static_cast<CropKind>(index);
    int blocked = 0;
    const int queued = QueueFallowPlots(blocked, false);
    const char* name = CurrentDefinition().Name;
    if (queued > 0)
    {
        if (game->Audio) game->Audio->PlayBuild();
        message = Fill("{0} plot{0:|s} reserved for {1}. Farmers will plant using {2} food and {3} water.", queued,
                       ToLower(name), queued * SeedFoodCost, queued * PlantingWaterCost);
    }
    else if (blocked > 0)
        message = Fill("{0} selected for the next rotation, but fallow plots need {1} food and {2} water each.", name,
                       SeedFoodCost, PlantingWaterCost);
    else message = Fill("{0} selected for the next rotation. Existing crops will finish first.", name);
    game->RequestSave();
    return true;
}

void AgricultureSystem::ToggleAutoReplant(std::string& message)
{
    autoReplant = !autoReplant;
    game->RequestSave();
    message = "Auto-replant disabled. Harvested plots will remain fallow.";
    if (!autoReplant) return;

    int blocked = 0;
    const int queued = QueueFallowPlots(blocked, true);
    if (queued > 0) message = Fill("Auto-replant enabled. {0} fallow plot{0:|s} queued.", queued);
    else if (blocked > 0) message = "Auto-replant enabled. More seed food and water are needed.";
    else message = "Auto-replant enabled for future harvests.";
}

void AgricultureSystem::OnFarmLayoutChanged()
{
    if (!game) return;
    ForEachFarm([&](BuildingSaveData& plot) {
        if (!IsCrop(plot.FarmCrop)) plot.FarmCrop = currentCrop;
        plot.FarmWorkProgress = std::max(0.0f, plot.FarmWorkProgress);
    });
    ReplantFallowPlots();
    game->RequestSave();
}

void AgricultureSystem::OnFarmRemoved(BuildingSaveData& record)
{
    if (!game || !record.FarmSeedReserved) return;
    record.FarmSeedReserved = false;
    game->Inventory->Add(ResourceKind::Food, SeedFoodCost, true);
    game->Inventory->Add(ResourceKind::Water, PlantingWaterCost, true);
}

// ---- The farmer's side

bool AgricultureSystem::TryFindApproach(const PlacedBuilding* plot, const SettlerAgent* farmer,
                                        WorldTile*& approach) const
{
    approach = game && farmer && IsFarm(plot) ? WorkSites::FindApproach(*game, *plot, *farmer) : nullptr;
    return approach != nullptr;
}

bool AgricultureSystem::TryClaimWork(SettlerAgent* farmer, PlacedBuilding*& plot, WorldTile*& approach)
{
    plot = nullptr;
    approach = nullptr;
    if (!game || !farmer) return false;

    ProcessGrowth();
    const auto hasRoom = [&](const BuildingSaveData& record) {
        return record.FarmStage != FarmPlotStage::ReadyToHarvest || !game->Logistics ||
               game->Logistics->HasRoomForHarvest(HarvestYield(record.FarmCrop));
    };
    for (const FarmPlotStage stage : {FarmPlotStage::ReadyToHarvest, FarmPlotStage::AwaitingPlanting})
    {
        const WorkSite found = WorkSites::FindNearest(*game, *farmer, [&](const PlacedBuilding& building) {
            const BuildingSaveData& record = *building.Data;
            return building.Kind() == BuildingKind::Farm && record.FarmStage == stage &&
                   WorkSites::IsFreeFor(record.AssignedFarmerId, *farmer) && hasRoom(record);
        });
        if (!found.Building) continue;

        plot = found.Building;
        approach = found.Approach;
        plot->Data->AssignedFarmerId = farmer->SettlerId();
        game->RequestSave();
        return true;
    }
    return false;
}

bool AgricultureSystem::IsClaimValid(const PlacedBuilding* plot, const SettlerAgent* farmer) const
{
    return farmer && IsFarm(plot) && NeedsFarmer(*plot->Data) && plot->Data->AssignedFarmerId == farmer->SettlerId();
}

bool AgricultureSystem::ContributeWork(PlacedBuilding* plot, SettlerAgent* farmer, float workSeconds, bool& completed,
                                       std::string& result, int& harvestedFood, CropKind& harvestedCrop)
{
    completed = false;
    result.clear();
    harvestedFood = 0;
    if (!IsClaimValid(plot, farmer)) return Refuse(result, "The farm assignment is no longer available.");

    BuildingSaveData& record = *plot->Data;
    harvestedCrop = record.FarmCrop;
    const float required = WorkRequired(record);
    record.FarmWorkProgress = std::clamp(record.FarmWorkProgress + std::max(workSeconds, 0.0f), 0.0f, required);
    if (record.FarmWorkProgress < required) return true;

    completed = true;
    laborActionsCompleted = CappedSum(laborActionsCompleted, 1);
    if (record.FarmStage == FarmPlotStage::ReadyToHarvest) harvestedFood = Harvest(record, *farmer, result);
    else Plant(record, *farmer, result);
    if (game->Audio) game->Audio->PlayBuild();
    if (game->Quests) game->Quests->NotifyFarmLabor();
    game->RequestSave();
    return true;
}

void AgricultureSystem::Plant(BuildingSaveData& plot, const SettlerAgent& farmer, std::string& result) const
{
    const CropDefinition& crop = DefinitionFor(plot.FarmCrop);
    BeginStage(plot, FarmPlotStage::Growing);
    plot.FarmReadyUnix = plot.FarmStageStartedUnix + AdjustedDuration(crop);
    plot.FarmSeedReserved = false;
    result = Fill("{0} planted {1}.", farmer.DisplayName(), ToLower(crop.Name));
}

int AgricultureSystem::Harvest(BuildingSaveData& plot, const SettlerAgent& farmer, std::string& result)
{
    const CropDefinition& crop = DefinitionFor(plot.FarmCrop);
    const int food = HarvestYield(plot.FarmCrop);
    BeginStage(plot, FarmPlotStage::Fallow);
    plot.FarmSeedReserved = false;
    plot.FarmHarvests = CappedSum(plot.FarmHarvests, 1);
    harvestsCompleted = CappedSum(harvestsCompleted, 1);
    foodHarvestedLifetime = CappedSum(foodHarvestedLifetime, food);
    if (crop.ProducesMedicine && game->Production) game->Production->GrantCrafted(CraftRecipeId::MedicinePack, 1);

    result = Fill("{0} gathered {1} food for delivery{2}", farmer.DisplayName(), food,
                  crop.ProducesMedicine ? " and prepared medicine." : ".");
    if (game->Research) game->Research->RecordActivity(3);
    if (game->Chronicle && harvestsCompleted == 1)
        game->Chronicle->Record("First Tended Harvest",
                                farmer.DisplayName() + " brought in the colony's first resident-grown crop.",
                                ChronicleCategory::Community, true);
    if (autoReplant && CanReplant()) TryQueuePlot(plot);
    return food;
}

void AgricultureSystem::ReleaseWork(PlacedBuilding* plot, const SettlerAgent* farmer)
{
    if (game && plot && plot->Data) WorkSites::Release(*game, plot->Data->AssignedFarmerId, farmer);
}

// ---- For the panels

int AgricultureSystem::FarmCount() const
{
    return game && game->Buildings ? game->Buildings->CountBuildings(BuildingKind::Farm) : 0;
}

int AgricultureSystem::CountFarms(FarmPlotStage stage) const
{
    int count = 0;
    ForEachFarm([&](const BuildingSaveData& plot) { count += plot.FarmStage == stage; });
    return count;
}

int AgricultureSystem::FallowCount() const { return CountFarms(FarmPlotStage::Fallow); }
int AgricultureSystem::PlantingCount() const { return CountFarms(FarmPlotStage::AwaitingPlanting); }
int AgricultureSystem::GrowingCount() const { return CountFarms(FarmPlotStage::Growing); }
int AgricultureSystem::ReadyCount() const { return CountFarms(FarmPlotStage::ReadyToHarvest); }

int AgricultureSystem::SmallestWaitingHarvest() const
{
    int smallest = 0;
    ForEachFarm([&](const BuildingSaveData& plot) {
        if (plot.FarmStage != FarmPlotStage::ReadyToHarvest || !IsBlank(plot.AssignedFarmerId)) return;
        const int food = HarvestYield(plot.FarmCrop);
        smallest = smallest == 0 ? food : std::min(smallest, food);
    });
    return smallest;
}

int AgricultureSystem::AssignedCount() const
{
    int count = 0;
    ForEachFarm([&](const BuildingSaveData& plot) { count += !IsBlank(plot.AssignedFarmerId); });
    return count;
}

std::int64_t AgricultureSystem::NextHarvestUnix() const
{
    if (ReadyCount() > 0) return Time::Utc();
    std::int64_t next = 0;
    ForEachFarm([&](const BuildingSaveData& plot) {
        if (plot.FarmStage == FarmPlotStage::Growing && plot.FarmReadyUnix > 0)
            next = next == 0 ? plot.FarmReadyUnix : std::min(next, plot.FarmReadyUnix);
    });
    return next;
}

std::string AgricultureSystem::Countdown() const
{
    if (FarmCount() == 0) return "Build a farm plot to begin growing food";
    if (const int ready = ReadyCount()) return Fill("{0} ready for a farmer to harvest", ready);
    if (const int planting = PlantingCount()) return Fill("{0} reserved plot{0:|s} awaiting planting", planting);
    if (const std::int64_t next = NextHarvestUnix())
        return Minutes(CappedTimeDifference(next, Time::Utc())) + " until crops mature";
    const int fallow = FallowCount();
    const bool isUpToPlayer = !autoReplant && game->Inventory->CanAfford(0, 0, SeedFoodCost, 0, PlantingWaterCost);
    return isUpToPlayer ? Fill("{0} fallow plot{0:|s}: tap QUEUE FALLOW PLOTS", fallow)
                        : Fill("{0} fallow plot{0:|s} awaiting seed and water", fallow);
}

std::string AgricultureSystem::FarmerName(const std::string& residentId) const
{
    return WorkSites::WorkerName(game, residentId, "Assigned farmer", "");
}

float AgricultureSystem::WorkProgress(const PlacedBuilding* plot) const
{
    return IsFarm(plot) ? Clamp01(plot->Data->FarmWorkProgress / WorkRequired(*plot->Data)) : 0;
}

float AgricultureSystem::GrowthProgress(const PlacedBuilding* plot) const
{
    if (!IsFarm(plot)) return 0;
    const BuildingSaveData& record = *plot->Data;
    if (record.FarmStage != FarmPlotStage::Growing) return record.FarmStage == FarmPlotStage::ReadyToHarvest ? 1 : 0;
    const std::int64_t whole = CappedTimeDifference(record.FarmReadyUnix, record.FarmStageStartedUnix);
    const std::int64_t passed = CappedTimeDifference(Time::Utc(), record.FarmStageStartedUnix);
    return Clamp01(static_cast<float>(passed) / static_cast<float>(std::max<std::int64_t>(1, whole)));
}

std::string AgricultureSystem::PlotStatus(const PlacedBuilding* plot) const
{
    if (!IsFarm(plot)) return "Not a farm plot";
    const BuildingSaveData& record = *plot->Data;
    const char* crop = DefinitionFor(record.FarmCrop).Name;
    const std::string farmer = FarmerName(record.AssignedFarmerId);
    const int percent = WorkSites::Percent(WorkProgress(plot));
    switch (record.FarmStage)
    {
    case FarmPlotStage::AwaitingPlanting:
        return farmer.empty() ? Fill("{0} reserved\nWaiting for a farmer to plant", crop)
                              : Fill("{0} reserved\n{1} is planting  {2}%", crop, farmer, percent);
    case FarmPlotStage::Growing:
        return Fill("{0} growing  {1}%\n{2} to maturity", crop, WorkSites::Percent(GrowthProgress(plot)),
                    Minutes(CappedTimeDifference(record.FarmReadyUnix, Time::Utc())));
    case FarmPlotStage::ReadyToHarvest:
        return farmer.empty() ? Fill("{0} ready\nWaiting for a farmer to harvest", crop)
                              : Fill("{0} ready\n{1} is harvesting  {2}%", crop, farmer, percent);
    case FarmPlotStage::Fallow: break;
    }
    return Fill("Fallow plot\nPreferred crop: {0}", CurrentDefinition().Name);
}
}
