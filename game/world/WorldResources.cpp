#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "game/residents/GatherJobBoard.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <limits>

// The registry of all trees and stones, and the searches that residents and the player's guidance ask.
namespace Vantreth
{
namespace
{
// Nodes within 2.4 crowd each other: no more than two tiles away on either axis.
constexpr float CrowdingDistanceSquared = 5.76f;
constexpr int CrowdingTiles = 2;
constexpr float CrowdingPenalty = 6;

float DistanceSquared(const Vector3& a, const Vector3& b)
{
    const Vector3 way = a - b;
    return glm::dot(way, way);
}

// Of those that are free, the one with the lowest score that can be reached; if there is none, the lowest of all. A
// score is the distance or more.
template <class Test, class Score>
ResourceNode* FindLowest(const WorldGrid& world, const Vector3& position, Test isFree, Score score)
{
    ResourceNode* lowest = nullptr;
    ResourceNode* lowestOfAll = nullptr;
    float least = std::numeric_limits<float>::infinity(), leastOfAll = least;
    for (const auto& [id, node] : world.ActiveResourceNodes())
    {
        const float distance = DistanceSquared(node->Object().Position(), position);
        if (distance >= least || !isFree(*node)) continue;
        const float points = score(*node, distance);
        if (points < leastOfAll)
        {
            leastOfAll = points;
            lowestOfAll = node;
        }
        if (points >= least || !world.HasWayToWork(position, *node)) continue;
        least = points;
        lowest = node;
    }
    return lowest ? lowest : lowestOfAll;
}
}

ResourceNode& WorldGrid::CreateResourceNode(int id, ResourceKind kind, int amount, WorldTile& tile,
                                            bool dynamicResource)
{
    ResourceNode& node =
        SceneObject::Create(kind == ResourceKind::Wood ? "Wood_Node" : "Stone_Node", resourceRoot).Add<ResourceNode>();
    node.Configure(id, kind, amount, tile);
    resourceNodes[id] = &node;
    if (dynamicResource)
    {
        dynamicResourceIds.Add(id);
        depletedResourceIds.Add(id);
    }
    return node;
}

void WorldGrid::RestoreDynamicResources(const std::vector<ResourceNodeSaveData>& saved)
{
    for (const ResourceNodeSaveData& record : saved)
    {
        WorldTile* tile = GetTile(FromTileId(record.Id));
        const bool isWild = record.Kind == ResourceKind::Wood || record.Kind == ResourceKind::Stone;
        if (!isWild || record.Remaining <= 0 || !tile || tile->Resource() || tile->IsWater()) continue;
        CreateResourceNode(record.Id, record.Kind, record.Remaining, *tile, true);
    }
}

std::vector<ResourceNodeSaveData> WorldGrid::CaptureDynamicResources() const
{
    std::vector<ResourceNodeSaveData> records;
    for (const int id : dynamicResourceIds)
    {
        ResourceNode* const* node = resourceNodes.Find(id);
        if (!node || (*node)->IsDepleted()) continue;
        ResourceNodeSaveData record;
        record.Id = id;
        record.Kind = (*node)->Kind();
        record.Remaining = (*node)->Remaining();
        records.push_back(record);
    }
    return records;
}

void WorldGrid::MarkResourceDepleted(ResourceNode* node)
{
    if (!node) return;
    depletedResourceIds.Add(node->Id());
    dynamicResourceIds.Remove(node->Id());
    resourceNodes.Remove(node->Id());
    int& owed = node->Kind() == ResourceKind::Stone ? pendingStoneRegrowth : pendingWoodRegrowth;
    owed = CappedSum(owed, 1);
    // A countdown that runs already is left alone.
    if (nextRegrowthTime <= Time::Scaled()) nextRegrowthTime = Time::Scaled() + RegrowthDelay;
    if (WorldTile* tile = node->Tile()) tile->SetResource(nullptr);
    node->Object().Destroy();
}

bool WorldGrid::IsAvailableResource(const ResourceNode* node, ResourceKind kind)
{
    return node && node->Kind() == kind && !node->IsDepleted() && !node->IsQueued() && node->Tile();
}

ResourceNode* WorldGrid::FindClosestAvailableResource(ResourceKind kind, const Vector3& position) const
{
    return FindLowest(
        *this, position, [&](const ResourceNode& node) { return IsAvailableResource(&node, kind); },
        [](const ResourceNode&, float distance) { return distance; });
}

ResourceNode* WorldGrid::FindBestGuidedResource(ResourceKind kind, const Vector3& position) const
{
    const auto isFree = [&](const ResourceNode& node) {
        return node.Kind() == kind && !node.IsDepleted() && !(game->JobBoard && game->JobBoard->IsWanted(node));
    };
    const auto countCrowd = [&](const ResourceNode& node) {
        const GridPosition grid = node.Tile()->Grid();
        const Vector3 place = node.Object().Position();
        int count = 0;
        for (int z = grid.Z - CrowdingTiles; z <= grid.Z + CrowdingTiles; ++z)
            for (int x = grid.X - CrowdingTiles; x <= grid.X + CrowdingTiles; ++x)
            {
                if (!map.Has({x, z}, TileMap::Resource)) continue;
                const ResourceNode* other = GetTile({x, z})->Resource();
                if (other != &node && IsAvailableResource(other, kind) &&
                    DistanceSquared(other->Object().Position(), place) <= CrowdingDistanceSquared)
                    ++count;
            }
        return count;
    };

    return FindLowest(*this, position, isFree, [&](const ResourceNode& node, float distance) {
        return distance + CrowdingPenalty * static_cast<float>(countCrowd(node));
    });
}
}
