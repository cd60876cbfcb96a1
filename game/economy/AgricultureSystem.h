#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/CropKind.h"

#include <cstdint>
#include <span>
#include <string>

// The farm plots: reserved for a crop, planted, ripening by the real clock, harvested. Each plot keeps its own stage
// and its own farmer.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class FarmPlotStage : int;
struct BuildingSaveData;
struct VantrethSaveData;

struct CropDefinition
{
    CropKind Kind;
    const char* Name;
    const char* Description;
    const char* Output;
    int DurationSeconds;
    int FoodPerFarm;
    bool ProducesMedicine;
};

class AgricultureSystem : public Component
{
public:
    static constexpr int SeedFoodCost = 1;
    static constexpr int PlantingWaterCost = 2;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    static std::span<const CropDefinition> Crops();
    static const CropDefinition& DefinitionFor(CropKind kind);
    CropKind CurrentCrop() const { return currentCrop; }
    const CropDefinition& CurrentDefinition() const { return DefinitionFor(CurrentCrop()); }
    bool AutoReplant() const { return autoReplant; }
    int FarmCount() const;
    int FallowCount() const;
    int PlantingCount() const;
    int GrowingCount() const;
    int ReadyCount() const;
    // The food that a ripe plot brings changes with weather and season.
    int HarvestYield(CropKind crop) const;
    // Of all ripe plots that wait for a farmer; 0 if none does.
    int SmallestWaitingHarvest() const;
    int AssignedCount() const;
    std::int64_t NextHarvestUnix() const;
    std::string Countdown() const;
    int HarvestsCompleted() const { return harvestsCompleted; }
    int FoodHarvestedLifetime() const { return foodHarvestedLifetime; }
    int LaborActionsCompleted() const { return laborActionsCompleted; }
    std::string PlotStatus(const PlacedBuilding* plot) const;
    std::string FarmerName(const std::string& residentId) const;
    float WorkProgress(const PlacedBuilding* plot) const;
    float GrowthProgress(const PlacedBuilding* plot) const;
    bool TrySelectCrop(int index, std::string& message);
    void ToggleAutoReplant(std::string& message);

    // With AUTO-REPLANT, as soon as there is seed. Whoever is about to eat or drink asks first: seed for the only crop
    // goes before a meal.
    void ReplantFallowPlots();

    // ---- What the buildings tell
    void OnFarmLayoutChanged();
    void OnFarmRemoved(BuildingSaveData& record);

    // ---- The farmer's side
    bool TryClaimWork(SettlerAgent* farmer, PlacedBuilding*& plot, WorldTile*& approach);
    bool TryFindApproach(const PlacedBuilding* plot, const SettlerAgent* farmer, WorldTile*& approach) const;
    bool IsClaimValid(const PlacedBuilding* plot, const SettlerAgent* farmer) const;
    bool ContributeWork(PlacedBuilding* plot, SettlerAgent* farmer, float workSeconds, bool& completed,
                        std::string& result, int& harvestedFood, CropKind& harvestedCrop);
    void ReleaseWork(PlacedBuilding* plot, const SettlerAgent* farmer);

private:
    template <class Act>
    void ForEachFarm(Act act) const;
    int CountFarms(FarmPlotStage stage) const;
    void RestorePlot(BuildingSaveData& plot, const VantrethSaveData& loaded) const;
    bool TryQueuePlot(BuildingSaveData& plot);
    // How many were paid for; blocked are the others.
    int QueueFallowPlots(int& blocked, bool byItself);
    // Whether AUTO-REPLANT may pay for one more.
    bool CanReplant() const;
    void ProcessGrowth();
    float GrowingConditions() const;
    std::int64_t AdjustedDuration(const CropDefinition& crop) const;
    void Plant(BuildingSaveData& plot, const SettlerAgent& farmer, std::string& result) const;
    int Harvest(BuildingSaveData& plot, const SettlerAgent& farmer, std::string& result);

    Handle<VantrethGame> game;
    CropKind currentCrop = CropKind::RootVegetables;
    bool autoReplant = true;
    int harvestsCompleted = 0;
    int foodHarvestedLifetime = 0;
    int laborActionsCompleted = 0;
    // On the unscaled clock.
    double nextGrowthCheck = 0;
};
}
