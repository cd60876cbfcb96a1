#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/PlacementPreviewState.h"
#include "game/world/GridPosition.h"

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// Owns every building of the colony, and answers whatever there is to know about the town: what stands where, what may
// be placed, what is being built, how strong the defenses are. One source file for each topic.
//
// "Finished" is a building whose construction is complete; a blueprint is none.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class ResourceKind : int;
struct BuildingSaveData;
struct VantrethSaveData;

class BuildingSystem : public Component
{
public:
    // ---- Kinds: the fixed facts, from the table in BuildingKinds.cpp. An unknown kind costs nothing
    static void GetCost(BuildingKind kind, int& woodCost, int& stoneCost);
    static std::string DisplayName(BuildingKind kind);
    // Seconds of a builder's effort.
    static float GetConstructionDuration(BuildingKind kind);
    static bool IsDefense(BuildingKind kind);
    static bool IsRoofSupportKind(BuildingKind kind);
    static bool HasVisibleEntrance(BuildingKind kind);
    static bool IsWallLineKind(BuildingKind kind);
    static bool ExpandsTownRegrowthProtection(BuildingKind kind);

    // ---- Facings: quarter turns of a building's front, 0 south, 1 west, 2 north, 3 east
    static int NormalizeFacing(int facingQuarterTurns);
    static const char* FacingName(int facingQuarterTurns);
    static GridPosition FrontOffsetForFacing(int facingQuarterTurns);
    static int FacingToward(const GridPosition& origin, const GridPosition& target);
    // The footprint's extent along the world's x and z.
    static Vector2 GetOrientedFootprint(BuildingKind kind, int facingQuarterTurns);

    // ---- All buildings in order of placement, blueprints included. A destroyed one reads as none
    const std::vector<Handle<PlacedBuilding>>& PlacedBuildings() const { return placedBuildings; }
    const std::vector<std::shared_ptr<BuildingSaveData>>& Buildings() const { return buildings; }
    PlacedBuilding* FindPlacedBuilding(const std::string& buildingId) const;
    static bool IsConstructionComplete(const BuildingSaveData* data);

    // ---- Finished buildings, in order of placement
    std::vector<PlacedBuilding*> FinishedBuildings(BuildingKind kind) const;
    int CountBuildings(BuildingKind kind) const { return static_cast<int>(FinishedBuildings(kind).size()); }
    bool HasBuilding(BuildingKind kind) const { return CountBuildings(kind) > 0; }
    virtual int CompletedBuildingCount() const { return 0; }
    virtual int ShelterCapacity() const { return 0; }
    virtual int TotalBedCapacity() const { return 0; }
    bool TryFindClosestBuilding(BuildingKind kind, const Vector3& worldPosition, PlacedBuilding*& closest) const;
    bool HasBuildingNear(BuildingKind kind, const Vector3& worldPosition, float radius) const;

    // ---- Furniture works only under a supported roof
    bool IsFunctionalFurniture(const PlacedBuilding* building) const;
    int CountFunctionalFurniture(BuildingKind kind) const;
    int FunctionalBedrollCount() const { return CountFunctionalFurniture(BuildingKind::Bedroll); }
    int FunctionalDiningTableCount() const { return CountFunctionalFurniture(BuildingKind::DiningTable); }
    bool HasFunctionalDiningTable() const { return FunctionalDiningTableCount() > 0; }

    // ---- Where a building is approached: the front first, then around it. The variant chooses the side, so that
    // residents do not all come the same way
    static std::array<GridPosition, 8> GetApproachOffsets(int facingQuarterTurns, int variant);
    bool TryFindApproachTile(BuildingKind kind, const Vector3& worldPosition, int variant,
                             WorldTile*& approachTile) const;

    // ---- Placement: a kind is chosen, or a building is being moved
    std::optional<BuildingKind> SelectedBuilding() const { return selectedBuilding; }
    PlacedBuilding* MovingBuilding() const { return movingBuilding; }
    // The same kind again ends the placement.
    void Select(BuildingKind kind);
    void BeginMove(PlacedBuilding* building);
    virtual void Cancel()
    {
        selectedBuilding.reset();
        movingBuilding = nullptr;
    }

    PlacementPreviewState ActivePlacementPreviewState() const { return activePlacementPreviewState; }
    // Trees and stones that would be cleared.
    int ActivePlacementPreviewNaturalCount() const { return activePlacementPreviewNaturalCount; }
    virtual void UpdatePlacementPreview(WorldTile*, const Vector3&) {}
    virtual void UpdateWallLinePlacementPreview(WorldTile*, WorldTile*) {}
    virtual void HidePlacementPreview() {}

    virtual bool TryPlaceFlexible(WorldTile*, const Vector3&, WorldTile*&, Vector3&, std::string&) { return false; }
    virtual bool TryMoveSelectedFlexible(WorldTile*, const Vector3&, WorldTile*&, Vector3&, std::string&)
    {
        return false;
    }
    virtual bool TryPlaceWallLine(WorldTile*, WorldTile*, int&, std::string&) { return false; }
    bool Demolish(PlacedBuilding* building, std::string& message);

    // ---- Blueprints, and who builds them
    int PendingConstructionCount() const;
    bool HasPendingConstruction(BuildingKind kind) const;
    bool CanAssignConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, std::string& message) const;
    bool TryAssignConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, std::string& message);
    bool TryClaimClosestConstruction(SettlerAgent* builder, PlacedBuilding*& blueprint);
    bool TryClaimClosestConstructionOfKind(SettlerAgent* builder, BuildingKind kind, PlacedBuilding*& blueprint);
    bool TryFindConstructionApproach(const PlacedBuilding* blueprint, const SettlerAgent* builder,
                                     WorldTile*& approachTile) const;
    // One frame's work. False: the claim is no longer valid.
    bool ContributeConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, float effort, bool& completed);
    void ReleaseConstruction(PlacedBuilding* blueprint, SettlerAgent* builder);
    SettlerAgent* FindAssignedBuilder(const PlacedBuilding* blueprint) const;
    std::string GetAssignedBuilderName(const PlacedBuilding* blueprint) const;
    static std::string BuildingStatusName(const PlacedBuilding* building);

    // ---- Defenses: what they are worth, what they suffer, what mending costs
    int DamagedDefenseCount() const;
    float AverageDefenseCondition() const;
    int DefenseEffectivenessScore() const;
    bool TryFindGateBlockingStep(const Vector3& routePoint, PlacedBuilding*& gate) const;
    bool TryFindNearestBreachableWall(const Vector3& from, PlacedBuilding*& defense) const;
    bool ApplyHostileBreachDamage(PlacedBuilding* defense, float amount, bool& destroyed);
    // How many hits took effect.
    int ApplyFrontierDamage(int territoryTier, int waveSize);
    static void GetRepairCost(const PlacedBuilding* building, int& woodCost, int& stoneCost);
    bool TryRepair(PlacedBuilding* building, std::string& message);
    void GetAllDefenseRepairCost(int& woodCost, int& stoneCost) const;
    bool TryRepairAllDefenses(std::string& message);

    // ---- Roofs, and the ground that wild growth must leave free
    virtual bool HasRoofSupportNear(const GridPosition&, int) const { return false; }
    virtual bool IsRoomBoundaryAt(const GridPosition&) const { return false; }
    virtual int AutomaticRegrowthProtectionRadius(const GridPosition&, int minimumRadius, int maximumRadius) const
    {
        return std::clamp(minimumRadius, 0, std::max(0, maximumRadius));
    }
    virtual bool WouldNaturalResourceOverlapAnyBuilding(const Vector3&, ResourceKind) const { return false; }

protected:
    std::vector<std::shared_ptr<BuildingSaveData>> buildings;
    std::vector<Handle<PlacedBuilding>> placedBuildings;
    std::optional<BuildingKind> selectedBuilding;
    Handle<PlacedBuilding> movingBuilding;
    PlacementPreviewState activePlacementPreviewState = PlacementPreviewState::None;
    int activePlacementPreviewNaturalCount = 0;
};
}
