#pragma once

#include "engine/core/Component.h"
#include "engine/core/OrderedMap.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/economy/ResourceKind.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/surface/SeasonKind.h"
#include "game/world/TileMap.h"

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

// The colony's map: 60 x 60 tiles around the origin of the world, made from the colony's seed, with the changes that
// play has made laid over them. Every system asks it what ground a tile has, where trees and stones stand and how to
// walk somewhere. The root makes the only one at boot; the terrain never changes afterwards.
//
// One source file for each topic: WorldGrid (generation and tiles), WorldResources, WorldPaths, WorldRegrowth,
// WorldTerritory, WorldRoofs, and in game/surface/ the ground, the water and the decoration.
namespace Engine
{
class Material;
class Mesh;
}

namespace Vantreth
{
class GroundSurface;
class ResourceInventory;
class ResourceNode;
class RoofTileVisual;
class SettlerAgent;
class VantrethGame;
class WaterSurface;
class WaterSurfaceVisual;
class WorldTile;
struct ResourceNodeSaveData;
struct VantrethSaveData;

class WorldGrid final : public Component
{
public:
    static constexpr int DefaultSize = SeededWorld::Size;
    static constexpr int MinimumUnlockRadius = 5;
    static constexpr int MaxUnlockRadius = DefaultSize / 2 - 1;
    static constexpr int DefaultGatherRadius = 4;
    static constexpr int SurroundingOceanPadding = 72;
    static constexpr float SurroundingOceanHalfExtent = DefaultSize * 0.5f + SurroundingOceanPadding;
    static constexpr double RegrowthDelay = 45;

    // The tiles around a tree, a stone or a planned roof from which a resident works.
    static constexpr std::array<GridPosition, 8> ResourceWorkOffsets{
        {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};

    WorldGrid();
    ~WorldGrid() override;

    // Once. The two parts that take longest can be made in earlier frames, one after the other; otherwise it makes
    // them.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void LayTiles(VantrethGame& owner, const VantrethSaveData& loaded);
    void LayGround();
    void Capture(VantrethSaveData& record) const;

    int Size() const { return DefaultSize; }
    int Seed() const { return seed; }

    // ---- Tiles. A place outside the map has none.
    WorldTile* GetTile(GridPosition grid) const;
    // A point that is not finite or far outside gives (-1, -1).
    static GridPosition WorldToGrid(const Vector3& point);
    static constexpr int ToTileId(GridPosition grid) { return grid.X + grid.Z * DefaultSize; }
    static constexpr GridPosition FromTileId(int id) { return {id % DefaultSize, id / DefaultSize}; }
    static constexpr Vector3 CenterWorld() { return {0.5f, 0, 0.5f}; }
    // To the centre tile, along the longer axis.
    static int GridDistanceFromCenter(GridPosition grid);
    // Where a resident or an animal stands on a tile.
    Vector3 GetStandingPosition(GridPosition grid) const;

    // ---- Territory
    int UnlockRadius() const { return unlockRadius; }
    bool TryExpand(ResourceInventory& inventory, std::string& message);
    void GetExpansionCost(int& woodCost, int& stoneCost) const;

    // ---- The town and the gather area; the latter is never switched on
    bool HasBaseCenter() const { return hasBaseCenter; }
    // The nearest tile of the map, wherever an old save has put it.
    GridPosition BaseCenter() const
    {
        return {std::clamp(baseCenter.X, 0, DefaultSize - 1), std::clamp(baseCenter.Z, 0, DefaultSize - 1)};
    }
    int BaseRadius() const { return baseRadius; }
    bool HasGatherArea() const { return false; }
    GridPosition GatherCenter() const { return {DefaultSize / 2, DefaultSize / 2}; }
    int GatherRadius() const { return gatherRadius; }

    // ---- Trees and stones
    using ResourceRegistry = OrderedMap<int, ResourceNode*>;
    // Every live one under its tile's id, in the order in which they came.
    const ResourceRegistry& ActiveResourceNodes() const { return resourceNodes; }
    // Tiles whose seeded node is gone for good.
    const OrderedSet<int>& DepletedResourceIds() const { return depletedResourceIds; }
    int PendingWoodRegrowth() const { return pendingWoodRegrowth; }
    int PendingStoneRegrowth() const { return pendingStoneRegrowth; }
    // So much is still to grow back that whoever needs nothing leaves the rest alone.
    bool IsRecovering() const;

    ResourceNode& CreateResourceNode(int id, ResourceKind kind, int amount, WorldTile& tile, bool dynamicResource);
    // The node is used up or cleared away: it goes, and one of its kind will grow elsewhere.
    void MarkResourceDepleted(ResourceNode* node);
    std::vector<ResourceNodeSaveData> CaptureDynamicResources() const;

    static bool IsAvailableResource(const ResourceNode* node, ResourceKind kind);
    // The nearest one that can be reached from there; if there is none, the nearest of all.
    ResourceNode* FindClosestAvailableResource(ResourceKind kind, const Vector3& position) const;
    // The same for the player, who is led to trees and stones that stand alone and are easy to pick out. Those that
    // residents have only chosen themselves are free for his orders.
    ResourceNode* FindBestGuidedResource(ResourceKind kind, const Vector3& position) const;

    // ---- Ways. One point for each tile after the start up to the goal: its middle or, on the way, beside a tree or
    // rock. Empty if there is no way, or none to go.
    std::vector<Vector3> FindPath(const Vector3& start, GridPosition goal, bool avoidResourceTiles = false) const;
    // The same for those who walk again and again: it is written over their last way.
    void FindPath(const Vector3& start, GridPosition goal, std::vector<Vector3>& way) const;
    // Whether FindPath would find one, for almost nothing: ask for all goals, then search the way to the chosen one.
    // The tile on which somebody stands counts as reached. Closed says who asks: see TileMap.
    bool HasWay(const Vector3& start, GridPosition goal, std::uint8_t closed = TileMap::Closed) const
    {
        return map.HasWay(WorldToGrid(start), goal, closed);
    }
    // For whoever is shut in where no gate can be put: past whatever stands there to open land, but not over water.
    // Empty for all others.
    std::vector<Vector3> FindWayOutOfGap(const Vector3& start) const;
    // Whether one leads to a free tile next to a tree or stone, around the others or between them.
    bool HasWayToWork(const Vector3& start, const ResourceNode& resource) const;
    // The best free tile next to a tree or stone, and the way to it. Workers spread by their variant, and go between
    // other trees only where that saves more than half of the way.
    bool TryFindResourceWorkPath(const Vector3& start, const ResourceNode* resource, int workerVariant,
                                 GridPosition& workGrid, std::vector<Vector3>& route) const;
    // Where this resident works or rests beside a place: the first of its sides to which a way leads. Where trees,
    // rocks or crops stand only if no other side is free.
    WorldTile* FindSide(GridPosition place, std::span<const GridPosition> sides, const SettlerAgent* resident) const;
    // All eight, so that whoever has another number begins with another one.
    static std::array<GridPosition, 8> SidesFrom(std::int64_t number);
    const TileMap& Map() const { return map; }

    // ---- Roofs: tiles that carry one, and plans of roofs that are paid for but not built. One resident at a time
    // works on a plan; what it has done stays when it leaves.
    static constexpr int RoofWoodCost = 1;
    // Units of effort for a whole roof.
    static constexpr float RoofBuildDuration = 4;

    const OrderedSet<int>& RoofZoneIds() const { return roofZoneIds; }
    bool HasBuiltRoof(int id) const { return roofZoneIds.Contains(id); }
    bool IsRoofedAt(const Vector3& position) const;
    int PendingRoofCount() const { return static_cast<int>(roofPlans.Count()); }
    bool TryGetRoofPlan(const WorldTile* tile, RoofPlanSaveData& plan) const;
    // None without a plan on the tile of this id. Valid until plans change.
    const RoofPlanSaveData* FindRoofPlan(int id) const { return roofPlans.Find(id); }
    std::vector<RoofPlanSaveData> CaptureRoofPlans() const;
    // All models over tiles, of roofs and of plans, and the one of a plan, if there is one.
    void CollectRoofModels(std::vector<const SceneObject*>& models) const;
    const SceneObject* RoofPlanModel(int planId) const;

    // Pays for a roof over this tile and leaves it to the residents. Nothing happens where there is one, or no room for
    // one, or no wood.
    bool TryPlanRoof(WorldTile& tile);

    bool IsReachableFor(const SettlerAgent* builder, const WorldTile* tile) const;
    // The tile from which this resident can work on the plan: the plan's own if it is free, else one beside it.
    bool TryFindRoofApproach(int planId, const SettlerAgent* builder, WorldTile*& approachTile) const;
    bool CanAssignRoofPlan(const WorldTile* tile, const SettlerAgent* builder, RoofPlanSaveData& plan,
                           std::string& message) const;
    bool TryAssignRoofPlan(const WorldTile* tile, const SettlerAgent* builder, std::string& message);
    // False if somebody else has it, or there is no way.
    bool TryClaimRoofPlan(const SettlerAgent* builder, int planId);
    bool TryClaimClosestRoofPlan(const SettlerAgent* builder, int& planId, WorldTile*& approachTile);
    // False tells the builder to give the plan up.
    bool ContributeRoofWork(int planId, const SettlerAgent* builder, float effort, bool& completed);
    void ReleaseRoofPlan(int planId, const SettlerAgent* builder);
    // The cover of roofs, or what stands below them, has been looked at anew.
    void RefreshRoofVisualStatuses();

    // ---- The surface
    // Where feet touch the drawn ground; outside the map, the height at the nearest edge.
    float GetTerrainSurfaceHeight(const Vector3& position) const;
    void RefreshTerrainColors();
    void ApplySeasonVisuals(SeasonKind season);
    // The same in play, part by part: all of it at once would hold a frame up.
    void TurnTo(SeasonKind season);
    // Grass, flowers and the like grow only where no building lies, each given along x and z.
    void ClearGroundUnder(const std::vector<Rect>& footprints);
    SeasonKind VisualSeason() const { return visualSeason; }

    void OnUpdate() override { UpdateRegrowth(); }

private:
    Routine TurnLand(SeasonKind season);
    void RecolorGround();
    void RecolorWater();
    void CreateTiles(const SeededWorld::Terrain& terrain);
    void RestoreDynamicResources(const std::vector<ResourceNodeSaveData>& saved);
    void CreateSurface();
    void CreateTerrainSurface();
    void CreateWaterSurface();
    void CreateSurroundingOcean(Engine::Material& waterMaterial);
    std::vector<Vector3> StandingPositions(const std::vector<GridPosition>& tiles) const;

    void RestoreRoofs(const VantrethSaveData& loaded);
    void CompleteRoof(int planId, const SettlerAgent& builder);
    // What is seen of a roof, of a plan and of the progress on it.
    void CreateRoofVisual(WorldTile& tile, int id);
    void CreateRoofPlanVisual(WorldTile& tile, const RoofPlanSaveData& plan);
    // The roof grows plank by plank.
    static int PlanksAt(float work);
    void RefreshRoofPlanVisual(int planId);
    void RemoveRoofPlanVisual(int planId);

    void UpdateRegrowth();
    bool TryRespawnResource(ResourceKind kind);

    Handle<VantrethGame> game;
    int seed = 0;
    int unlockRadius = MinimumUnlockRadius;
    TileMap map;
    // By tile id. The tiles are this object's own children and end with it.
    std::vector<WorldTile*> tiles;
    Handle<SceneObject> tileRoot;
    Handle<SceneObject> resourceRoot;

    // Only MarkResourceDepleted destroys a node, and takes it out first.
    ResourceRegistry resourceNodes;
    OrderedSet<int> depletedResourceIds;
    // Grown during play: saved one by one.
    OrderedSet<int> dynamicResourceIds;

    OrderedSet<int> roofZoneIds;
    OrderedMap<int, RoofPlanSaveData> roofPlans;
    // Never removed while the world stands.
    std::vector<RoofTileVisual*> roofVisuals;
    OrderedMap<int, Handle<SceneObject>> roofPlanVisuals;

    bool hasBaseCenter = false;
    GridPosition baseCenter;
    int baseRadius = 6;
    int gatherRadius = DefaultGatherRadius;

    int pendingWoodRegrowth = 0;
    int pendingStoneRegrowth = 0;
    // Game time.
    double nextRegrowthTime = 0;

    SeasonKind visualSeason = SeasonKind::Spring;
    std::unique_ptr<GroundSurface> ground;
    std::unique_ptr<WaterSurface> water;
    Handle<Mesh> terrainMesh;
    Handle<Mesh> waterMesh;
    Handle<Mesh> surroundingOceanMesh;
    Handle<WaterSurfaceVisual> waterSurfaceVisual;
    Handle<SceneObject> groundDetails;
};
}
