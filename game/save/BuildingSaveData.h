#pragma once

#include "game/buildings/BuildingKind.h"
#include "game/economy/CropKind.h"
#include "game/economy/FarmPlotStage.h"
#include "game/economy/ResourceKind.h"
#include "game/economy/StockpilePriorityKind.h"

#include <cstdint>
#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// One placed building. The building system and every save hold the same record: whoever changes it changes what is
// saved.
namespace Vantreth
{
struct BuildingSaveData
{
    std::string BuildingId;
    BuildingKind Kind = BuildingKind::Shelter;
    int X = 0;
    int Z = 0;
    bool UsesFreePosition = false;
    float PositionOffsetX = 0;
    float PositionOffsetZ = 0;
    int FacingQuarterTurns = 0;
    float Condition = 100;
    std::int64_t ConstructionStartedUnix = 0;
    bool ConstructionComplete = false;
    float ConstructionProgress = 0;
    int ReservedWood = 0;
    int ReservedStone = 0;
    int DeliveredWood = 0;
    int DeliveredStone = 0;
    float DeliveryWork = 0;
    float ConstructionWork = 0;
    std::string AssignedBuilderId;
    bool StockpileConfigured = false;
    int StockpileLevel = 1;
    int StockpileFilterMask = 0;
    StockpilePriorityKind StockpilePriority = StockpilePriorityKind::Normal;
    int StoredWood = 0;
    int StoredStone = 0;
    int StoredFood = 0;
    int StoredIronOre = 0;
    int StoredIron = 0;
    int StoredWater = 0;
    int StockpileDeliveries = 0;
    ResourceKind LastDeliveredResource = ResourceKind::Wood;
    std::string LastDeliveryResident;
    std::int64_t LastDeliveryUnix = 0;
    CropKind FarmCrop = CropKind::RootVegetables;
    FarmPlotStage FarmStage = FarmPlotStage::Fallow;
    std::int64_t FarmStageStartedUnix = 0;
    std::int64_t FarmReadyUnix = 0;
    float FarmWorkProgress = 0;
    std::string AssignedFarmerId;
    bool FarmSeedReserved = false;
    int FarmHarvests = 0;
    bool ResourceSitePaused = false;
    float ResourceSiteWork = 0;
    std::string AssignedResourceWorkerId;
    std::int64_t ResourceSiteCooldownEndsUnix = 0;
    int ResourceSiteCycles = 0;
    bool WellPaused = false;
    float WellWork = 0;
    std::string AssignedWaterWorkerId;
    std::int64_t WellCooldownEndsUnix = 0;
    int WellDraws = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
