#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingKindNames.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/PlotsAndBeds.h"
#include "game/buildings/WoodenWallConnectionVisual.h"
#include "game/buildings/models/BuildingLife.h"
#include "game/buildings/models/StockpileCapacityVisual.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/FarmPlotVisual.h"
#include "game/economy/ResourceInventory.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

// The player's choice becomes a paid blueprint.
namespace Vantreth
{
void BuildingSystem::Select(BuildingKind kind)
{
    if (selectedBuilding == kind) selectedBuilding.reset();
    else selectedBuilding = kind;
    hasBegunWallLine = false;
    HidePlacementPreview();
}

void BuildingSystem::Cancel()
{
    selectedBuilding.reset();
    movingBuilding = nullptr;
    HidePlacementPreview();
}

bool BuildingSystem::RefuseCost(BuildingKind kind, std::string& message) const
{
    if (MustKeepForStockpile(kind)) return Refuse(message, "{0}", PlacementRules::StockpileFirst);
    int wood, stone;
    GetCost(kind, wood, stone);
    return Refuse(message, "{0} needs {1}.", DisplayName(kind), PlacementRules::MaterialsText(wood, stone));
}

bool BuildingSystem::TryPlaceFlexible(WorldTile* requestedTile, const Vector3& requestedPoint, WorldTile*& resolvedTile,
                                      Vector3& resolvedPosition, std::string& message)
{
    message.clear();
    resolvedTile = nullptr;
    if (!selectedBuilding) return false;
    const BuildingKind kind = *selectedBuilding;
    const Site site = FindSite(kind, requestedTile, requestedPoint, nullptr);
    if (site.State == PlacementPreviewState::Blocked)
        return Refuse(message, "{0} No clear space was found within {1} tiles.", site.Refusal,
                      PlacementRules::SmartPlacementRadius);
    if (!CanAfford(kind)) return RefuseCost(kind, message);

    resolvedTile = site.Tile;
    resolvedPosition = site.Position;
    message = ClearSite(site);
    if (site.State == PlacementPreviewState::Nearby) message = "Placed on the nearest clear ground. ";
    const PlacedBuilding& building = Place(kind, site);
    if (kind != BuildingKind::WoodenWall) selectedBuilding.reset();
    HidePlacementPreview();

    const bool isNextPiece = kind == BuildingKind::WoodenWall && hasBegunWallLine;
    hasBegunWallLine = kind == BuildingKind::WoodenWall;
    const std::string reserved =
        PlacementRules::MaterialsText(building.Data->ReservedWood, building.Data->ReservedStone) + " reserved";
    if (isNextPiece) message += DisplayName(kind) + " planned.";
    else
    {
        message += Fill("{0} blueprint placed. {1}; residents will haul and build it. The PLAN badge shows its stage.",
                        DisplayName(kind), reserved);
        if (IsWallLineKind(kind)) message += " Snapped to the tile center and aligned with neighboring wall pieces.";
        if (kind == BuildingKind::WoodenWall)
            message += " Wall placement stays active; tap the gold button below when the line is finished.";
    }
    if (HasVisibleEntrance(kind)) message += Fill(" Entrance faces {0} toward the settlement.", building.FacingName());

    if (game->Audio) game->Audio->PlayBuild();
    Record(DisplayName(kind) + " Planned", Fill("A construction site was marked at ({0}, {1}) with {2}.",
                                                building.Data->X, building.Data->Z, reserved));
    game->RequestSave();
    return true;
}

PlacedBuilding& BuildingSystem::Place(BuildingKind kind, const Site& site)
{
    const Vector3 offset = site.Position - site.Tile->Object().Position();
    const GridPosition grid = site.Tile->Grid();

    const auto data = std::make_shared<BuildingSaveData>();
    data->BuildingId = ResolveBuildingId("building_" + NewGuid(), kind, grid.X, grid.Z);
    data->Kind = kind;
    data->X = grid.X;
    data->Z = grid.Z;
    data->UsesFreePosition = true;
    data->PositionOffsetX = offset.x;
    data->PositionOffsetZ = offset.z;
    data->FacingQuarterTurns = site.Facing;
    data->ConstructionStartedUnix = Time::Utc();
    data->ConstructionProgress = 0.01f;
    GetCost(kind, data->ReservedWood, data->ReservedStone);
    data->StockpileLevel = kind == BuildingKind::Stockpile ? 1 : 0;

    game->Inventory->Spend(data->ReservedWood, data->ReservedStone, 0, 0, 0);
    PlacedBuilding& building = CreateBuilding(data, *site.Tile, site.Position);
    OpenPlotsAndBeds(placedBuildings, *game->World);
    if (IsWallLineKind(kind))
    {
        AlignNewWallLineEndpoint(building);
        RefreshWallConnections();
    }
    if (game->Logistics) game->Logistics->OnBuildingLayoutChanged();
    return building;
}

PlacedBuilding& BuildingSystem::CreateBuilding(std::shared_ptr<BuildingSaveData> data, WorldTile& tile,
                                               const Vector3& position)
{
    const BuildingKind kind = data->Kind;
    SceneObject& object = SceneObject::Create(
        Fill("{0}_{1}_{2}", BuildingKindNames.Name(kind), tile.Grid().X, tile.Grid().Z), buildingRoot);
    object.SetPosition(position);
    PlacedBuilding& building = object.Add<PlacedBuilding>();

    SceneObject& model = SceneObject::Create("Completed Model", &object);
    CreateModel(kind, data->BuildingId, model);
    AddBuildingLife(kind, model);

    building.Configure(*this, std::move(data), &tile);
    if (kind == BuildingKind::WoodenWall) model.Add<WoodenWallConnectionVisual>().Configure(*this, building);
    if (kind == BuildingKind::Stockpile) object.Add<StockpileCapacityVisual>().Configure(building);
    if (kind == BuildingKind::Farm) object.Add<FarmPlotVisual>().Configure(building);
    Enlist(building);
    MarkTile(tile);
    return building;
}

std::string BuildingSystem::ClearSite(const Site& site)
{
    std::string answer;
    // Where a wall stands only a gate finds a site.
    PlacedBuilding* wall = byTile.FindNear(site.Tile->Grid(), 0, [&](const PlacedBuilding& other) {
        return other.Kind() == BuildingKind::WoodenWall && &other != movingBuilding &&
               GroundDistance(other.Object().Position(), site.Position) < 0.1f;
    });
    if (wall && Demolish(wall, answer)) answer += " ";
    if (site.InTheWay.empty()) return answer;
    int wood = 0, stone = 0;
    for (ResourceNode* node : site.InTheWay)
    {
        (node->Kind() == ResourceKind::Wood ? wood : stone) += PlacementRules::SiteClearingSalvage(node->Remaining());
        game->World->MarkResourceDepleted(node);
    }
    if (wood > 0) game->Inventory->Add(ResourceKind::Wood, wood, true);
    if (stone > 0) game->Inventory->Add(ResourceKind::Stone, stone, true);
    return answer + PlacementRules::NaturalSiteClearingSummary(static_cast<int>(site.InTheWay.size()), wood, stone) +
           " ";
}

void BuildingSystem::ClearGround()
{
    groundIsCleared = true;
    std::vector<Rect> footprints;
    for (const PlacedBuilding* building : placedBuildings)
    {
        if (!building) continue;
        const Vector3 middle = building->Object().Position();
        const auto add = [&](int facing) {
            const Vector2 size = GetOrientedFootprint(building->Kind(), facing);
            footprints.push_back({middle.x - size.x / 2, middle.z - size.y / 2, size.x, size.y});
        };
        add(building->FacingQuarterTurns());
        // A palisade also runs to the side, where it has neighbours.
        if (building->Kind() == BuildingKind::WoodenWall) add(building->FacingQuarterTurns() + 1);
    }
    game->World->ClearGroundUnder(footprints);
}

std::string BuildingSystem::ResolveBuildingId(const std::string& requestedId, BuildingKind kind, int x, int z) const
{
    const std::string base = IsBlank(requestedId)
                                 ? Fill("legacy_{0}_{1}_{2}", ToLower(BuildingKindNames.Name(kind)), x, z)
                                 : Trim(requestedId);
    std::string id = base;
    for (int number = 2; byId.contains(id); ++number) id = Fill("{0}_{1}", base, number);
    return id;
}

void BuildingSystem::Record(const std::string& title, const std::string& detail) const
{
    if (game->Chronicle) game->Chronicle->Record(title, detail, ChronicleCategory::Building, true);
}
}
