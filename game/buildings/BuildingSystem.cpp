#include "game/buildings/BuildingSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "game/buildings/BuildingPlacementPreview.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/PlotsAndBeds.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <limits>

// The list of buildings, and what everybody asks about it.
namespace Vantreth
{
namespace
{
// Around the outermost buildings of the town nothing grows back.
constexpr int RegrowthMargin = 2;

float DistanceSquared(const PlacedBuilding& building, const Vector3& point)
{
    const Vector3 way = building.Object().Position() - point;
    return glm::dot(way, way);
}
}

void BuildingSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    buildingRoot = &SceneObject::Create("Buildings", &Object());
    placementPreview =
        &SceneObject::Create("Live Building Footprint Preview", &Object()).Add<BuildingPlacementPreview>();
    HidePlacementPreview();
    RestoreAll(loaded);
}

void BuildingSystem::Capture(VantrethSaveData& record) const
{
    record.Buildings.clear();
    // Copies: play goes on while the record is written.
    for (const auto& building : buildings) record.Buildings.push_back(std::make_shared<BuildingSaveData>(*building));
}

bool BuildingSystem::IsConstructionComplete(const BuildingSaveData* data)
{
    return data && (data->ConstructionStartedUnix <= 0 || data->ConstructionComplete);
}

// ---- The list

void BuildingSystem::Enlist(PlacedBuilding& building)
{
    buildings.push_back(building.Data);
    placedBuildings.push_back(&building);
    byId[building.Data->BuildingId] = &building;
    if (building.Tile) byTile.Add(building, building.Tile->Grid());
    ListFinished();
    groundIsCleared = false;
}

bool BuildingSystem::Owns(const PlacedBuilding* building) const
{
    return building && std::find(placedBuildings.begin(), placedBuildings.end(), building) != placedBuildings.end();
}

void BuildingSystem::ListFinished()
{
    finishedCount = 0;
    for (auto& ofKind : finishedByKind) ofKind.clear();
    finishedDefenses.clear();
    for (const Handle<PlacedBuilding>& building : placedBuildings)
    {
        if (!building || !building->IsComplete()) continue;
        ++finishedCount;
        const auto kind = static_cast<std::size_t>(building->Kind());
        if (kind < finishedByKind.size()) finishedByKind[kind].push_back(building);
        if (IsDefense(building->Kind())) finishedDefenses.push_back(building);
    }
}

void BuildingSystem::RefreshTileOccupancy(WorldTile* tile)
{
    if (!tile) return;
    MarkTile(*tile);
    OpenPlotsAndBeds(placedBuildings, *game->World);
}

void BuildingSystem::MarkTile(WorldTile& tile)
{
    bool isOccupied = false, isWall = true, isLow = false;
    for (const PlacedBuilding* building : byTile.At(tile.Grid()))
    {
        if (!building || !building->IsComplete()) continue;
        // A gate opens, and a trap strikes only whoever can step on it.
        isLow |= building->Kind() == BuildingKind::SpikeTrap;
        if (building->Kind() == BuildingKind::WoodenGate || building->Kind() == BuildingKind::SpikeTrap) continue;
        isOccupied = true;
        isWall = isWall && building->Kind() == BuildingKind::WoodenWall;
    }
    tile.SetOccupied(isOccupied, isWall);
    tile.SetLow(isLow);
}

// ---- Finished buildings

const std::vector<Handle<PlacedBuilding>>& BuildingSystem::FinishedBuildings(BuildingKind kind) const
{
    static const std::vector<Handle<PlacedBuilding>> none;
    const auto index = static_cast<std::size_t>(kind);
    return index < finishedByKind.size() ? finishedByKind[index] : none;
}

int BuildingSystem::ShelterCapacity() const
{
    return CappedSum(std::int64_t{ResidentHousingSystem::CapacityFor(BuildingKind::Shelter)} *
                         CountBuildings(BuildingKind::Shelter),
                     0);
}
int BuildingSystem::TotalBedCapacity() const { return ShelterCapacity() + FunctionalBedrollCount(); }

PlacedBuilding* BuildingSystem::FindPlacedBuilding(const std::string& buildingId) const
{
    const auto found = byId.find(buildingId);
    return found == byId.end() ? nullptr : found->second.Get();
}

// In every frame, for everybody: it must not ask for ways.
bool BuildingSystem::HasBuildingNear(BuildingKind kind, const Vector3& worldPosition, float radius) const
{
    return radius >= 0 && std::ranges::any_of(FinishedBuildings(kind), [&](const PlacedBuilding* building) {
               return building && DistanceSquared(*building, worldPosition) <= radius * radius;
           });
}

// ---- Furniture

bool BuildingSystem::IsFunctionalFurniture(const PlacedBuilding* building) const
{
    if (!building || !building->Tile || !building->IsComplete() || !game || !game->RoofRooms) return false;
    if (!IsFurnitureKind(building->Kind())) return false;
    const RoofCoverageKind cover = game->RoofRooms->CoverageAt(building->Tile->Object().Position());
    return cover == RoofCoverageKind::Supported || cover == RoofCoverageKind::Enclosed;
}

int BuildingSystem::CountFunctionalFurniture(BuildingKind kind) const
{
    return static_cast<int>(std::ranges::count_if(
        FinishedBuildings(kind), [&](const PlacedBuilding* building) { return IsFunctionalFurniture(building); }));
}

// ---- Approach

std::array<GridPosition, 8> BuildingSystem::GetApproachOffsets(int facingQuarterTurns, int variant)
{
    const GridPosition front = FrontOffsetForFacing(facingQuarterTurns);
    const int side = variant % 2 == 0 ? 1 : -1;
    const GridPosition left{-front.Z * side, front.X * side}, right{-left.X, -left.Z}, back{-front.X, -front.Z};
    const auto corner = [](GridPosition a, GridPosition b) { return GridPosition{a.X + b.X, a.Z + b.Z}; };
    return {front, corner(front, left), corner(front, right), left,
            right, corner(back, left),  corner(back, right),  back};
}

// ---- Roofs and wild growth

bool BuildingSystem::IsRoomBoundaryAt(const GridPosition& position) const
{
    return std::ranges::any_of(byTile.At(position), [](const PlacedBuilding* building) {
        return building && IsRoofSupportKind(building->Kind()) && building->IsComplete();
    });
}

bool BuildingSystem::HasRoofSupportNear(const GridPosition& position, int maximumGridDistance) const
{
    const int distance = std::clamp(maximumGridDistance, 0, WorldGrid::DefaultSize);
    for (int z = position.Z - distance; z <= position.Z + distance; ++z)
        for (int x = position.X - distance; x <= position.X + distance; ++x)
            if (IsRoomBoundaryAt({x, z})) return true;
    return false;
}

int BuildingSystem::AutomaticRegrowthProtectionRadius(const GridPosition& center, int minimumRadius,
                                                      int maximumRadius) const
{
    const int most = std::max(0, maximumRadius);
    std::int64_t radius = std::clamp(minimumRadius, 0, most);
    for (const auto& data : buildings)
    {
        if (!ExpandsTownRegrowthProtection(data->Kind)) continue;
        const std::int64_t distance =
            std::max(std::abs(std::int64_t{data->X} - center.X), std::abs(std::int64_t{data->Z} - center.Z));
        const Vector2 footprint = PlacedBuilding::GetFootprint(data->Kind);
        const int half = CeilToInt(std::max(footprint.x, footprint.y) / 2);
        radius = std::max(radius, distance + half + RegrowthMargin);
    }
    return static_cast<int>(std::min<std::int64_t>(radius, most));
}
}
