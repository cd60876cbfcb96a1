#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// A building is picked up and put down elsewhere for free, or removed for a part of its materials.
namespace Vantreth
{
void BuildingSystem::BeginMove(PlacedBuilding* building)
{
    if (!Owns(building)) return;
    // Its builder finds the claim gone.
    building->Data->AssignedBuilderId.clear();
    selectedBuilding.reset();
    movingBuilding = building;
    HidePlacementPreview();
}

bool BuildingSystem::TryMoveSelectedFlexible(WorldTile* requestedTile, const Vector3& requestedPoint,
                                             WorldTile*& resolvedTile, Vector3& resolvedPosition, std::string& message)
{
    message.clear();
    resolvedTile = nullptr;
    PlacedBuilding* building = movingBuilding;
    if (!building) return false;
    const BuildingKind kind = building->Kind();
    const Site site = FindSite(kind, requestedTile, requestedPoint, building);
    if (site.State == PlacementPreviewState::Blocked)
        return Refuse(message, "{0} No clear space was found within {1} tiles.", site.Refusal,
                      PlacementRules::SmartPlacementRadius);

    resolvedTile = site.Tile;
    resolvedPosition = site.Position;
    message = ClearSite(site);
    if (site.State == PlacementPreviewState::Nearby) message = "Moved to the nearest clear ground. ";

    WorldTile* oldTile = building->Tile;
    if (oldTile) byTile.Remove(*building, oldTile->Grid());
    building->MoveTo(site.Tile, site.Position, site.Facing);
    byTile.Add(*building, site.Tile->Grid());
    AlignNewWallLineEndpoint(*building);
    RefreshTileOccupancy(oldTile);
    RefreshTileOccupancy(site.Tile);
    RefreshWallConnections();
    movingBuilding = nullptr;
    HidePlacementPreview();

    const bool isBlueprint = building->IsBlueprint();
    message += isBlueprint ? "Blueprint moved." : "Building moved.";
    if (IsWallLineKind(kind)) message += " Snapped into the wall line.";
    if (HasVisibleEntrance(kind)) message += Fill(" Entrance faces {0} toward the settlement.", building->FacingName());

    TellLayoutChanged();
    Record(isBlueprint ? "A Blueprint Relocated" : "A Structure Relocated",
           DisplayName(kind) + " was moved as the settlement plan evolved.");
    game->RequestSave();
    return true;
}

// What a blueprint has not used yet, or half of what a finished building cost.
void BuildingSystem::GetRefund(const PlacedBuilding& building, int& wood, int& stone)
{
    const BuildingSaveData& data = *building.Data;
    if (building.IsComplete())
    {
        GetCost(building.Kind(), wood, stone);
        wood /= 2;
        stone /= 2;
        return;
    }
    const auto refund = [](std::int64_t reserved, std::int64_t delivered) {
        return CappedSum(delivered * 3 / 4, std::max<std::int64_t>(0, reserved - delivered));
    };
    wood = refund(data.ReservedWood, data.DeliveredWood);
    stone = refund(data.ReservedStone, data.DeliveredStone);
}

// Without a stockpile nobody gathers more than its price, and a colony that could not pay for another would wait until
// that is gathered.
bool BuildingSystem::IsIrreplaceable(const PlacedBuilding& building, int refundWood, int refundStone) const
{
    if (building.Kind() != BuildingKind::Stockpile || HasStockpileOrPlan(&building)) return false;
    int wood, stone;
    GetCost(BuildingKind::Stockpile, wood, stone);
    return CappedSum(game->Inventory->Get(ResourceKind::Wood), refundWood) < wood ||
           CappedSum(game->Inventory->Get(ResourceKind::Stone), refundStone) < stone;
}

bool BuildingSystem::Demolish(PlacedBuilding* building, std::string& message)
{
    if (!Owns(building)) return Refuse(message, "That structure is no longer there.");
    int wood, stone;
    GetRefund(*building, wood, stone);
    if (IsIrreplaceable(*building, wood, stone))
        return Refuse(message, "The colony could not pay for another Stockpile. Move this one instead.");

    const BuildingKind kind = building->Kind();
    const bool isBlueprint = building->IsBlueprint();
    building->Data->AssignedBuilderId.clear();
    game->Inventory->Add(ResourceKind::Wood, wood, true);
    game->Inventory->Add(ResourceKind::Stone, stone, true);
    Remove(*building);
    movingBuilding = nullptr;
    HidePlacementPreview();

    Record(isBlueprint ? "A Plan Reconsidered" : "Old Ground Cleared",
           DisplayName(kind) + (isBlueprint ? " construction was cancelled and reusable supplies returned."
                                            : " was dismantled and its useful materials recovered."));
    game->RequestSave();
    message = (isBlueprint ? "Blueprint cancelled. Returned " : "Structure removed. Recovered ") +
              PlacementRules::MaterialsText(wood, stone) + ".";
    return true;
}

void BuildingSystem::Remove(PlacedBuilding& building)
{
    const std::shared_ptr<BuildingSaveData> data = building.Data;
    WorldTile* tile = building.Tile;
    const bool isFarm = building.Kind() == BuildingKind::Farm;
    if (isFarm && game->Agriculture) game->Agriculture->OnFarmRemoved(*data);

    std::erase(buildings, data);
    std::erase(placedBuildings, &building);
    byId.erase(data->BuildingId);
    if (tile) byTile.Remove(building, tile->Grid());
    ListFinished();
    RefreshTileOccupancy(tile);
    RefreshWallConnections();
    if (game->Housing) game->Housing->OnBuildingRemoved(*data);
    building.Object().Destroy();

    TellLayoutChanged();
    if (isFarm && game->Agriculture) game->Agriculture->OnFarmLayoutChanged();
}

void BuildingSystem::TellLayoutChanged()
{
    groundIsCleared = false;
    if (game->RoofRooms) game->RoofRooms->Invalidate();
    if (game->Logistics) game->Logistics->OnBuildingLayoutChanged();
    if (game->Quests) game->Quests->ReconcileProgress();
}
}
