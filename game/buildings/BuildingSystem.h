#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/world/GridPosition.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

// Owns every building of the colony, its placement and its preview. It answers here for a colony in which nothing can
// be built.
namespace Vantreth
{
class PlacedBuilding;
class WorldTile;
enum class ResourceKind : int;

class BuildingSystem : public Component
{
public:
    // In order of placement, blueprints included. A destroyed one reads as none.
    const std::vector<Handle<PlacedBuilding>>& PlacedBuildings() const { return placedBuildings; }

    // ---- Placement: a kind is chosen, or a building is being moved
    std::optional<BuildingKind> SelectedBuilding() const { return selectedBuilding; }
    PlacedBuilding* MovingBuilding() const { return movingBuilding; }
    virtual void Cancel()
    {
        selectedBuilding.reset();
        movingBuilding = nullptr;
    }

    virtual void UpdatePlacementPreview(WorldTile*, const Vector3&) {}
    virtual void UpdateWallLinePlacementPreview(WorldTile*, WorldTile*) {}
    virtual void HidePlacementPreview() {}

    virtual bool TryPlaceFlexible(WorldTile*, const Vector3&, WorldTile*&, Vector3&, std::string&) { return false; }
    virtual bool TryMoveSelectedFlexible(WorldTile*, const Vector3&, WorldTile*&, Vector3&, std::string&)
    {
        return false;
    }
    virtual bool TryPlaceWallLine(WorldTile*, WorldTile*, int&, std::string&) { return false; }

    // ---- Finished buildings, in order of placement. A blueprint is none
    std::vector<PlacedBuilding*> FinishedBuildings(BuildingKind kind) const;
    int CountBuildings(BuildingKind kind) const { return static_cast<int>(FinishedBuildings(kind).size()); }
    bool HasBuilding(BuildingKind kind) const { return CountBuildings(kind) > 0; }
    virtual int CompletedBuildingCount() const { return 0; }
    virtual int ShelterCapacity() const { return 0; }
    virtual int TotalBedCapacity() const { return 0; }

    // ---- Roofs, and the ground that wild growth must leave free
    virtual bool HasRoofSupportNear(const GridPosition&, int) const { return false; }
    virtual bool IsRoomBoundaryAt(const GridPosition&) const { return false; }
    virtual int AutomaticRegrowthProtectionRadius(const GridPosition&, int minimumRadius, int maximumRadius) const
    {
        return std::clamp(minimumRadius, 0, std::max(0, maximumRadius));
    }
    virtual bool WouldNaturalResourceOverlapAnyBuilding(const Vector3&, ResourceKind) const { return false; }

protected:
    std::vector<Handle<PlacedBuilding>> placedBuildings;
    std::optional<BuildingKind> selectedBuilding;
    Handle<PlacedBuilding> movingBuilding;
};
}
