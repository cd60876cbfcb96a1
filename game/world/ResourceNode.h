#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Color.h"
#include "game/Engine.h"
#include "game/economy/ResourceKind.h"
#include "game/surface/SeasonKind.h"

#include <array>
#include <cstdint>
#include <vector>

// One tree or one stone outcrop that residents harvest unit by unit. The world grid makes it, keeps it under its tile's
// id and destroys it when it is used up; a node never removes itself.
//
// One source file for each topic: ResourceNode (state and the reaction to a stroke), ResourceNodeModel (how it is
// built), ResourceNodeLook (wear and seasons).
namespace Engine
{
class Material;
class Mesh;
class MeshRenderer;
class SeededRandom;
}

namespace Vantreth
{
class WorldTile;

class ResourceNode final : public Component
{
public:
    static constexpr double HarvestImpactDuration = 0.48;
    static constexpr int HarvestImpactChipCount = 3;
    static constexpr int HarvestWearPartCount = 3;
    static constexpr float MinimumWornStoneScale = 0.84f;

    void Configure(int id, ResourceKind kind, int amount, WorldTile& tile);

    // The id of its tile.
    int Id() const { return id; }
    ResourceKind Kind() const { return kind; }
    int Remaining() const { return remaining; }
    bool IsDepleted() const { return remaining <= 0; }
    WorldTile* Tile() const { return tile; }
    // Rows of trees would show the grid, so the model stands beside the middle of the tile. Whoever works on it turns
    // there; all rules and touches keep to the object's own place.
    Vector3 DrawnPosition() const { return Object().Position() + besideMiddle; }

    // How many of the wanted units there were.
    int Harvest(int amount);

    // Marked for gathering: kept by the gather job board. Shows the gold marker.
    bool IsQueued() const { return isQueued; }
    void SetQueued(bool queued);

    // Lean or squash, with flying chips, for a worker who stands there and has just taken a unit.
    void PulseWorkImpact(const Vector3& workerPosition);
    void OnUpdate() override;

    // Each look starts from the colours and sizes as built, so nothing adds up over the years.
    void ApplySeasonVisuals(SeasonKind season);

    // ---- The rules behind the looks
    // 1 at the stroke, 0 at the end.
    static float HarvestReactionStrength(float progress);
    static Vector3 HarvestReactionScaleMultiplier(ResourceKind kind, float strength);
    static float HarvestReactionAngleDegrees(ResourceKind kind, float strength);
    static float HarvestVisualScale(ResourceKind kind, int initial, int remaining);
    static float HarvestWearProgress(int initial, int remaining);
    static Color AutumnLeafTargetColor(int nodeId, int clusterIndex);
    static float AutumnLeafBlend(int nodeId, int clusterIndex);
    static float AutumnCanopyVolume(int nodeId, bool evergreen, int clusterIndex);

private:
    struct LeafCluster
    {
        MeshRenderer* Renderer;
        Vector3 BaseScale;
    };
    // A small part that is shown only now and then.
    struct ScaledPart
    {
        SceneObject* Object = nullptr;
        Vector3 BaseScale{1, 1, 1};
    };

    // What looks random but is the same whenever the world is made, without a draw.
    static std::uint32_t Scattered(int id);
    static Vector3 BesideMiddle(int id, ResourceKind kind, const WorldTile& tile);
    void CreateTree();
    void CreateStone();
    void CreateQuartzSeam(const SceneObject& rock, int side, float degrees, Engine::Material& material);
    void CreateCanopy(SeededRandom& random, float height, float turned, const Color& leaf);
    MeshRenderer& CreateMeshPart(const char* name, Engine::Mesh& mesh, Engine::Material& material,
                                 const Vector3& position, const Vector3& scale, const Vector3& degrees,
                                 SceneObject* parent = nullptr);
    SceneObject& CreateTaperedSegment(const char* name, const Vector3& start, const Vector3& end, float width,
                                      Engine::Material& material);
    void AddLeafCluster(Engine::Mesh& mesh, Engine::Material& material, const Vector3& position, const Vector3& scale,
                        const Vector3& degrees);
    void CreateImpactChips();
    void CreateHarvestWear();
    void UpdateHarvestWear();

    int id = 0;
    ResourceKind kind = ResourceKind::Wood;
    int remaining = 0;
    int initialAmount = 1;
    Handle<WorldTile> tile;
    bool isQueued = false;
    Vector3 besideMiddle{0, 0, 0};

    Vector3 restingScale{1, 1, 1};

    // All parts below are this object's own children and end with it. Marker, chips and wear are made when they are
    // first needed: most nodes never are.
    std::vector<LeafCluster> leafClusters;
    std::array<SceneObject*, 3> roots{};
    // Of their middle; snow rises above it.
    float rootLevel = 0;
    // Up among the leaves of a broadleaf tree; its bare crown has others.
    std::vector<SceneObject*> leafyBranches;
    SceneObject* fineCrown = nullptr;
    SceneObject* winterSnowTrace = nullptr;
    bool isEvergreen = false;
    SceneObject* queuedMarker = nullptr;

    SceneObject* impactRoot = nullptr;
    std::array<ScaledPart, HarvestImpactChipCount> impactChips;
    double impactStartedAt = -1;
    Vector3 impactDirection{0, 0, -1};

    SceneObject* harvestWearRoot = nullptr;
    std::array<ScaledPart, HarvestWearPartCount> harvestWearParts;
};
}
