#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/BuildingsByTile.h"
#include "game/buildings/PlacementPreviewState.h"
#include "game/world/GridPosition.h"

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

// Owns every building of the colony, and answers whatever there is to know about the town: what stands where, what may
// be placed, what is being built, how strong the defenses are. One source file for each topic: BuildingSystem (the list
// and its queries), BuildingPlacementRules, BuildingPlacementPreviewing, BuildingPlacing, BuildingWalls,
// BuildingMoving, BuildingRestoring, BuildingConstruction, BuildingDefenses, BuildingRoofs; the models lie in models/.
//
// "Finished" is a building whose construction is complete; a blueprint is none.
namespace Vantreth
{
class BuildingPlacementPreview;
class PlacedBuilding;
class ResourceNode;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class ResourceKind : int;
struct BuildingSaveData;
struct Paint;
struct VantrethSaveData;

class BuildingSystem final : public Component
{
public:
    // Before the systems that read the list of buildings.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // ---- Kinds: the fixed facts, from the table in BuildingKinds.cpp. An unknown kind costs nothing
    static void GetCost(BuildingKind kind, int& woodCost, int& stoneCost);
    static std::string DisplayName(BuildingKind kind);
    // Seconds of a builder's effort.
    static float GetConstructionDuration(BuildingKind kind);
    static bool IsDefense(BuildingKind kind);
    static bool IsRoofSupportKind(BuildingKind kind);
    static bool HasVisibleEntrance(BuildingKind kind);
    static bool IsWallLineKind(BuildingKind kind);
    static bool IsFurnitureKind(BuildingKind kind);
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

    // ---- Finished buildings, in order of placement. A destroyed one reads as none here, too
    const std::vector<Handle<PlacedBuilding>>& FinishedBuildings(BuildingKind kind) const;
    int CountBuildings(BuildingKind kind) const { return static_cast<int>(FinishedBuildings(kind).size()); }
    bool HasBuilding(BuildingKind kind) const { return CountBuildings(kind) > 0; }
    int CompletedBuildingCount() const { return finishedCount; }
    int ShelterCapacity() const;
    int TotalBedCapacity() const;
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

    // ---- Placement: a kind is chosen, or a building is being moved
    std::optional<BuildingKind> SelectedBuilding() const { return selectedBuilding; }
    PlacedBuilding* MovingBuilding() const { return movingBuilding; }
    // The same kind again ends the placement.
    void Select(BuildingKind kind);
    void BeginMove(PlacedBuilding* building);
    void Cancel();

    PlacementPreviewState ActivePlacementPreviewState() const { return activePlacementPreviewState; }
    // Trees and stones that would be cleared.
    int ActivePlacementPreviewNaturalCount() const { return activePlacementPreviewNaturalCount; }
    // New pieces of a line of walls; 1 for everything else.
    int ActivePlacementPreviewSegmentCount() const { return activePlacementPreviewSegmentCount; }
    void UpdatePlacementPreview(WorldTile* requestedTile, const Vector3& requestedPoint);
    // From one tile to the other, while a wooden wall is selected.
    void UpdateWallLinePlacementPreview(WorldTile* startTile, WorldTile* endTile);
    void HidePlacementPreview();

    // At the point itself, else after clearing trees and stones away, else on the nearest clear ground. The tile is
    // none after a refusal for want of a site.
    bool TryPlaceFlexible(WorldTile* requestedTile, const Vector3& requestedPoint, WorldTile*& resolvedTile,
                          Vector3& resolvedPosition, std::string& message);
    bool TryMoveSelectedFlexible(WorldTile* requestedTile, const Vector3& requestedPoint, WorldTile*& resolvedTile,
                                 Vector3& resolvedPosition, std::string& message);
    bool TryPlaceWallLine(WorldTile* startTile, WorldTile* endTile, int& placedCount, std::string& message);
    // Without a stockpile nobody gathers more than its price. While none stands or is planned, all other plans leave
    // that in store, if it is there.
    bool HasStockpileOrPlan(const PlacedBuilding* ignored = nullptr) const;
    bool MustKeepForStockpile(BuildingKind kind, int pieces = 1) const;
    bool MustKeepForStockpile(int wood, int stone) const;
    // Gives part of the materials back.
    bool Demolish(PlacedBuilding* building, std::string& message);

    // ---- Walls and gates join those on the four tiles beside them
    static constexpr int WallEastBit = 1;
    static constexpr int WallWestBit = 2;
    static constexpr int WallNorthBit = 4;
    static constexpr int WallSouthBit = 8;
    // Which neighbours hold a wall or a gate, blueprints included.
    int WallConnectionMask(GridPosition tile) const;
    bool HasWallLineAt(GridPosition tile) const;
    bool HasGateAt(GridPosition tile) const;
    // Nobody steps diagonally: in a corner, or right before something else, a gate shuts people in like a wall.
    bool LeadsNowhere(const PlacedBuilding& gate) const;
    bool HasFinishedTrapAt(GridPosition tile) const;

    // ---- Blueprints, and who builds them
    int PendingConstructionCount() const;
    bool HasPendingConstruction(BuildingKind kind) const;
    bool CanAssignConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, std::string& message) const;
    bool TryAssignConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, std::string& message);
    // False if somebody else has it, or there is no way.
    bool TryClaimConstruction(SettlerAgent* builder, PlacedBuilding& blueprint);
    bool TryClaimClosestConstruction(SettlerAgent* builder, PlacedBuilding*& blueprint);
    bool TryClaimClosestConstructionOfKind(SettlerAgent* builder, BuildingKind kind, PlacedBuilding*& blueprint);
    bool TryFindConstructionApproach(const PlacedBuilding* blueprint, const SettlerAgent* builder,
                                     WorldTile*& approachTile) const;
    // A plan or a finished one: others may have been built all around it.
    bool CanAnybodyReach(const PlacedBuilding& building) const;
    // One frame's work. False: the claim is no longer valid.
    bool ContributeConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, float effort, bool& completed);
    void ReleaseConstruction(PlacedBuilding* blueprint, SettlerAgent* builder);
    SettlerAgent* FindAssignedBuilder(const PlacedBuilding* blueprint) const;
    std::string GetAssignedBuilderName(const PlacedBuilding* blueprint) const;
    // Or whether BUILD is off in everybody's routine. Then a plan may wait for ever, unless somebody is sent to it.
    bool DoesAnybodyBuild() const;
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
    // What furniture without a roof waits for.
    std::string RoofStatus(const PlacedBuilding& furniture) const;
    // Finished buildings only, by the tile on which they are anchored.
    bool HasRoofSupportNear(const GridPosition& position, int maximumGridDistance) const;
    bool IsRoomBoundaryAt(const GridPosition& position) const;
    // Whether a building over this tile is so high that a roof there could not be drawn.
    bool RisesThroughRoofAt(const GridPosition& position) const;
    int AutomaticRegrowthProtectionRadius(const GridPosition& center, int minimumRadius, int maximumRadius) const;
    bool WouldNaturalResourceOverlapAnyBuilding(const Vector3& resourcePosition, ResourceKind resourceKind) const;

    // Brings back a building that this version or an earlier one saved; on the nearest free ground if its own is taken,
    // none if there is no place for it.
    PlacedBuilding* Restore(const BuildingSaveData& saved, int saveVersion);

    // ---- What finished buildings look like, below the object that holds the model. An unknown kind has only its sign.
    // Houses of one kind differ a little; the building's id decides
    static void CreateModel(BuildingKind kind, const std::string& buildingId, SceneObject& root);
    static void CreateShelter(SceneObject& root);
    static void CreateStockpile(SceneObject& root);
    static void CreateFarm(SceneObject& root);
    static void CreateLumberCamp(SceneObject& root);
    static void CreateQuarry(SceneObject& root);
    static void CreateWorkshop(SceneObject& root);
    static void CreateResearchTable(SceneObject& root);
    static void CreateKitchen(SceneObject& root);
    static void CreateClinic(SceneObject& root);
    static void CreateClanTownHall(SceneObject& root);
    static void CreateWell(SceneObject& root);
    static void CreateHearth(SceneObject& root);
    static void CreateBedroll(SceneObject& root);
    static void CreateDiningTable(SceneObject& root);
    static void CreateWoodenWall(SceneObject& root);
    static void CreateWoodenGate(SceneObject& root);
    static void CreateGuardTower(SceneObject& root);
    static void CreateSpikeTrap(SceneObject& root);
    // Before the door, wherever it is.
    static void CreateEntranceThreshold(SceneObject& root, BuildingKind kind);
    // Two slopes that meet in a ridge along z.
    static void CreateGabledRoof(SceneObject& root, const std::string& prefix, float centerY, float width, float depth,
                                 const Paint& paint, float centerZ);
    static void CreateShelterWallShell(SceneObject& root, const Paint& paint);

    void OnStart() override;
    void OnUpdate() override;

private:
    // Where a building can go, and what is in its way.
    struct Site
    {
        // None off the map.
        WorldTile* Tile = nullptr;
        Vector3 Position{0, 0, 0};
        int Facing = 0;
        // Clear, AutoClear, Nearby or Blocked.
        PlacementPreviewState State = PlacementPreviewState::Blocked;
        // Why the requested point cannot be used as it is.
        std::string Refusal;
        // Trees and stones that must go first.
        std::vector<ResourceNode*> InTheWay;
    };

    // ---- The rules of placing. The ignored building is the one that moves: it never stands in its own way
    // The point itself, or just beside the building that it hardly touches, else the nearest clear ground.
    Site FindSite(BuildingKind kind, WorldTile* tile, const Vector3& point, const PlacedBuilding* ignored) const;
    Site CheckSite(BuildingKind kind, WorldTile* tile, const Vector3& point, const PlacedBuilding* ignored) const;
    Site StandAside(BuildingKind kind, const Site& site, const PlacedBuilding* ignored) const;
    WorldTile* FindNearbyPlacement(BuildingKind kind, GridPosition requested, const PlacedBuilding* ignored) const;
    // Toward the settlement, walls and gates along their line.
    int DetermineFacing(BuildingKind kind, GridPosition tile, const PlacedBuilding* ignored) const;
    int FacingTowardSettlement(GridPosition tile) const;
    // Why the footprint cannot lie there, or none.
    const char* RefusalOfGround(BuildingKind kind, const Vector3& position, int facing) const;
    // Whether another building covers part of the footprint.
    bool IsTaken(BuildingKind kind, GridPosition tile, const Vector3& position, int facing,
                 const PlacedBuilding* ignored) const;
    std::vector<ResourceNode*> FindNaturalResources(BuildingKind kind, GridPosition tile, const Vector3& position,
                                                    int facing) const;
    bool CanStandAt(BuildingKind kind, GridPosition tile, const Vector3& position, int facing) const;
    bool CanAfford(int wood, int stone) const;
    bool CanAfford(BuildingKind kind, int pieces = 1) const;
    bool RefuseCost(BuildingKind kind, std::string& message) const;

    void ShowPlacementPreview(const Vector3& position, const Vector2& footprint, BuildingKind kind, int facing,
                              PlacementPreviewState state, int naturalCount);

    // ---- Placing
    // Pays for a blueprint on a site that was found free, and creates it.
    PlacedBuilding& Place(BuildingKind kind, const Site& site);
    // Clears the site's trees and stones, and says what they gave; nothing without any.
    std::string ClearSite(const Site& site);
    PlacedBuilding& CreateBuilding(std::shared_ptr<BuildingSaveData> data, WorldTile& tile, const Vector3& position);
    std::string ResolveBuildingId(const std::string& requestedId, BuildingKind kind, int x, int z) const;
    void Record(const std::string& title, const std::string& detail) const;

    // ---- Restoring
    void RestoreAll(const VantrethSaveData& loaded);
    // While buildings come back the free ground only shrinks: a footprint that has found none finds none later.
    using FootprintsWithoutGround = std::vector<Vector2>;
    PlacedBuilding* Restore(const BuildingSaveData& saved, int saveVersion, FootprintsWithoutGround& withoutGround);
    WorldTile* FindFreeGroundAround(const BuildingSaveData& data, FootprintsWithoutGround& withoutGround) const;

    // ---- Walls
    // A lone neighbour turns to continue the new piece's line.
    void AlignNewWallLineEndpoint(const PlacedBuilding& piece);
    void RefreshWallConnections();
    void TurnWallPiece(PlacedBuilding& piece, int facing);

    // ---- Construction
    bool ClaimClosestConstruction(SettlerAgent* builder, std::optional<BuildingKind> kind, PlacedBuilding*& blueprint);
    void CompleteConstruction(PlacedBuilding& building, const SettlerAgent& builder);

    // ---- Defenses and roofs
    void UpdateDefenses() const;
    void StrikeFrom(const PlacedBuilding& defense, float reach, float damage) const;
    void Break(PlacedBuilding& defense);
    void PlanFurnitureRoofs();

    // ---- The list
    void Enlist(PlacedBuilding& building);
    bool Owns(const PlacedBuilding* building) const;
    // Whoever adds, removes or finishes a building lists them anew.
    void ListFinished();
    // Paths avoid the anchors of finished buildings, gates excepted.
    void RefreshTileOccupancy(WorldTile* tile);
    // Only the tile itself: whoever creates buildings opens plots and beds once all of them stand.
    void MarkTile(WorldTile& tile);
    static void GetRefund(const PlacedBuilding& building, int& wood, int& stone);
    bool IsIrreplaceable(const PlacedBuilding& building, int refundWood, int refundStone) const;
    // Takes the building out of the game and tells everybody who keeps something about it.
    void Remove(PlacedBuilding& building);
    void TellLayoutChanged();
    // Nothing grows through a floor.
    void ClearGround();

    Handle<VantrethGame> game;
    Handle<SceneObject> buildingRoot;
    Handle<BuildingPlacementPreview> placementPreview;

    // A building and its record enter and leave the two lists together.
    std::vector<std::shared_ptr<BuildingSaveData>> buildings;
    std::vector<Handle<PlacedBuilding>> placedBuildings;
    BuildingsByTile byTile;
    std::unordered_map<std::string, Handle<PlacedBuilding>> byId;
    // Everybody asks in every frame.
    int finishedCount = 0;
    std::array<std::vector<Handle<PlacedBuilding>>, BuildingKindCount> finishedByKind;
    std::vector<Handle<PlacedBuilding>> finishedDefenses;

    PlacementPreviewState activePlacementPreviewState = PlacementPreviewState::None;
    int activePlacementPreviewNaturalCount = 0;
    int activePlacementPreviewSegmentCount = 1;

    std::optional<BuildingKind> selectedBuilding;
    // The first piece of a line tells everything, the others only that they stand.
    bool hasBegunWallLine = false;
    Handle<PlacedBuilding> movingBuilding;

    bool groundIsCleared = true;

    // Game time.
    double nextDefenseCheck = 0;
    double nextRoofRound = 0;
};
}
