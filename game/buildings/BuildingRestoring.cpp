#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingKindNames.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/PlotsAndBeds.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// Saved buildings come back, also from a file that is older than today's rules or damaged: none stands in water, off
// the map or across another. Nothing is paid, announced or saved meanwhile.
namespace Vantreth
{
namespace
{
constexpr int FirstVersionWithFacings = 71;
constexpr int HighestStockpileLevel = 5;
constexpr float LowestCondition = 10;
constexpr int MostNamedInLog = 20;

// Brings every value into its limits. Whoever worked there finds new work.
void Sanitize(BuildingSaveData& data)
{
    const auto atLeastZero = [](auto&... values) { ((values = std::max(values, {})), ...); };
    const auto share = [](float& value) { value = value > 0 ? std::min(value, 1.0f) : 0; };

    const float reach = data.UsesFreePosition ? PlacementRules::MaximumSubTileOffset : 0;
    data.PositionOffsetX = std::clamp(data.PositionOffsetX, -reach, reach);
    data.PositionOffsetZ = std::clamp(data.PositionOffsetZ, -reach, reach);
    data.Condition = data.Condition > 0 ? std::clamp(data.Condition, LowestCondition, 100.0f) : 100;

    share(data.ConstructionProgress);
    if (data.ConstructionStartedUnix <= 0)
    {
        data.ConstructionComplete = true;
        data.ConstructionProgress = 1;
    }
    atLeastZero(data.ReservedWood, data.ReservedStone);
    data.DeliveredWood = std::clamp(data.DeliveredWood, 0, data.ReservedWood);
    data.DeliveredStone = std::clamp(data.DeliveredStone, 0, data.ReservedStone);
    atLeastZero(data.DeliveryWork, data.ConstructionWork);

    data.StockpileLevel =
        data.Kind == BuildingKind::Stockpile ? std::clamp(data.StockpileLevel, 1, HighestStockpileLevel) : 0;
    atLeastZero(data.StoredWood, data.StoredStone, data.StoredFood, data.StoredIronOre, data.StoredIron,
                data.StoredWater, data.StockpileDeliveries, data.LastDeliveryUnix);
    atLeastZero(data.FarmStageStartedUnix, data.FarmReadyUnix, data.FarmWorkProgress, data.FarmHarvests);
    share(data.ResourceSiteWork);
    atLeastZero(data.ResourceSiteCooldownEndsUnix, data.ResourceSiteCycles);
    share(data.WellWork);
    atLeastZero(data.WellCooldownEndsUnix, data.WellDraws);

    for (std::string* claim :
         {&data.AssignedBuilderId, &data.AssignedFarmerId, &data.AssignedResourceWorkerId, &data.AssignedWaterWorkerId})
        claim->clear();
}
}

void BuildingSystem::RestoreAll(const VantrethSaveData& loaded)
{
    FootprintsWithoutGround withoutGround;
    int dropped = 0;
    for (const auto& saved : loaded.Buildings)
    {
        if (!saved || Restore(*saved, loaded.Version, withoutGround) || ++dropped > MostNamedInLog) continue;
        LogWarning(Fill("No place is left for the {0} \"{1}\" at ({2}, {3}).", BuildingKindNames.Name(saved->Kind),
                        saved->BuildingId, saved->X, saved->Z));
    }
    if (dropped > MostNamedInLog) LogWarning(Fill("No place is left for {0} buildings in all.", dropped));
    RefreshWallConnections();
    OpenPlotsAndBeds(placedBuildings, *game->World);
}

PlacedBuilding* BuildingSystem::Restore(const BuildingSaveData& saved, int saveVersion)
{
    FootprintsWithoutGround withoutGround;
    PlacedBuilding* building = Restore(saved, saveVersion, withoutGround);
    RefreshWallConnections();
    OpenPlotsAndBeds(placedBuildings, *game->World);
    return building;
}

PlacedBuilding* BuildingSystem::Restore(const BuildingSaveData& saved, int saveVersion,
                                        FootprintsWithoutGround& withoutGround)
{
    WorldTile* tile = game->World->GetTile({saved.X, saved.Z});
    if (!tile) return nullptr;

    const auto data = std::make_shared<BuildingSaveData>(saved);
    Sanitize(*data);
    data->FacingQuarterTurns = saveVersion < FirstVersionWithFacings ? FacingTowardSettlement(tile->Grid())
                                                                     : NormalizeFacing(saved.FacingQuarterTurns);

    const Vector3 center = tile->Object().Position();
    Vector3 position =
        PlacementRules::ResolvePosition(center, center + Vector3(data->PositionOffsetX, 0, data->PositionOffsetZ));
    if (!CanStandAt(data->Kind, tile->Grid(), position, data->FacingQuarterTurns))
    {
        tile = FindFreeGroundAround(*data, withoutGround);
        if (!tile) return nullptr;
        data->X = tile->Grid().X;
        data->Z = tile->Grid().Z;
        data->UsesFreePosition = true;
        data->PositionOffsetX = data->PositionOffsetZ = 0;
        position = PlacementRules::ResolvePosition(tile->Object().Position(), tile->Object().Position());
    }
    data->BuildingId = ResolveBuildingId(saved.BuildingId, saved.Kind, saved.X, saved.Z);
    PlacedBuilding& building = CreateBuilding(data, *tile, position);
    for (ResourceNode* node : FindNaturalResources(data->Kind, tile->Grid(), position, data->FacingQuarterTurns))
        game->World->MarkResourceDepleted(node);
    return &building;
}

WorldTile* BuildingSystem::FindFreeGroundAround(const BuildingSaveData& data,
                                                FootprintsWithoutGround& withoutGround) const
{
    const Vector2 footprint = GetOrientedFootprint(data.Kind, data.FacingQuarterTurns);
    if (std::ranges::find(withoutGround, footprint) != withoutGround.end()) return nullptr;

    const auto tryTile = [&](int x, int z) -> WorldTile* {
        WorldTile* tile = game->World->GetTile({x, z});
        if (!tile) return nullptr;
        const Vector3 center = tile->Object().Position();
        const Vector3 position = PlacementRules::ResolvePosition(center, center);
        return CanStandAt(data.Kind, {x, z}, position, data.FacingQuarterTurns) ? tile : nullptr;
    };
    // Square rings, each from its southern row upwards.
    for (int ring = 1; ring <= game->World->Size(); ++ring)
        for (int z = -ring; z <= ring; ++z)
        {
            const bool isWholeRow = std::abs(z) == ring;
            for (int x = -ring; x <= ring; x += isWholeRow ? 1 : 2 * ring)
                if (WorldTile* tile = tryTile(data.X + x, data.Z + z)) return tile;
        }
    withoutGround.push_back(footprint);
    return nullptr;
}
}
