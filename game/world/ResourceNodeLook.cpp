#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "game/look/VantrethPalette.h"
#include "game/world/ResourceNode.h"

#include <algorithm>

// How a tree or a stone shows that it is being used up, and what the seasons do to the trees.
namespace Vantreth
{
namespace
{
constexpr Color AutumnLeafPalette[] = {Hex("7F7840"), Hex("A77B37"), Hex("B16735"), Hex("96503A"), Hex("B28A48")};

std::uint32_t LeafHash(int nodeId, int clusterIndex, std::uint32_t salt)
{
    std::uint32_t hash = static_cast<std::uint32_t>(std::max(clusterIndex, 0)) * 0x85EBCA77u +
                         static_cast<std::uint32_t>(nodeId) * 0x9E3779B1u + salt;
    hash ^= hash >> 13;
    hash *= 0xC2B2AE3Du;
    return hash ^ (hash >> 16);
}

struct LeafLook
{
    Color Target;
    float Share;
    float Volume;
};

LeafLook LookOf(SeasonKind season, bool isEvergreen, int nodeId, int cluster)
{
    switch (season)
    {
    case SeasonKind::Spring: return {Hex("6E985B"), isEvergreen ? 0.12f : 0.34f, isEvergreen ? 0.96f : 0.82f};
    case SeasonKind::Summer: return {Hex("355F3C"), 0.18f, 1};
    case SeasonKind::Autumn:
        if (isEvergreen) return {Hex("3D6244"), 0.2f, ResourceNode::AutumnCanopyVolume(nodeId, true, cluster)};
        // One hue for a tree, which its clusters vary: each with its own, they would look like fruit.
        return {Blend(ResourceNode::AutumnLeafTargetColor(nodeId, 0),
                      ResourceNode::AutumnLeafTargetColor(nodeId, cluster), 0.35f),
                ResourceNode::AutumnLeafBlend(nodeId, 0), ResourceNode::AutumnCanopyVolume(nodeId, false, cluster)};
    case SeasonKind::Winter:
        return isEvergreen ? LeafLook{Hex("718A7E"), 0.38f, 0.82f} : LeafLook{Hex("B9C1B5"), 0.72f, 0.12f};
    }
    return {{}, 0, 1};
}
}

// ---- Wear

float ResourceNode::HarvestVisualScale(ResourceKind kind, int initial, int remaining)
{
    if (remaining <= 0) return 0.01f;
    return kind == ResourceKind::Wood ? 1
                                      : Blend(MinimumWornStoneScale, 1,
                                              static_cast<float>(remaining) / static_cast<float>(std::max(initial, 1)));
}

float ResourceNode::HarvestWearProgress(int initial, int remaining)
{
    return 1 - Clamp01(static_cast<float>(std::max(remaining, 0)) / static_cast<float>(std::max(initial, 1)));
}

void ResourceNode::UpdateHarvestWear()
{
    constexpr float treeThresholds[] = {0, 0, 0.45f}, stoneThresholds[] = {0, 0.28f, 0.55f};
    const float progress = HarvestWearProgress(initialAmount, remaining);
    harvestWearRoot->SetActive(progress > 0.001f && remaining > 0);
    for (int i = 0; i < HarvestWearPartCount; ++i)
    {
        const ScaledPart& part = harvestWearParts[i];
        part.Object->SetActive(progress >= (kind == ResourceKind::Wood ? treeThresholds : stoneThresholds)[i]);
        part.Object->SetLocalScale(part.BaseScale * (0.86f + 0.32f * progress));
    }
}

// ---- Seasons

Color ResourceNode::AutumnLeafTargetColor(int nodeId, int clusterIndex)
{
    return AutumnLeafPalette[LeafHash(nodeId, clusterIndex, 0x85EBCA77u) % std::size(AutumnLeafPalette)];
}

float ResourceNode::AutumnLeafBlend(int nodeId, int clusterIndex)
{
    return 0.56f + 0.055f * static_cast<float>(LeafHash(nodeId, clusterIndex + 7, 0x2E3DC0AEu) & 3);
}

float ResourceNode::AutumnCanopyVolume(int nodeId, bool evergreen, int clusterIndex)
{
    if (evergreen) return 0.98f;
    return 0.84f + 0.1f * static_cast<float>(LeafHash(nodeId, clusterIndex + 13, 0xEDA5175Au) % 6) / 5;
}

void ResourceNode::ApplySeasonVisuals(SeasonKind season)
{
    if (kind != ResourceKind::Wood) return;
    const bool isBare = season == SeasonKind::Winter && !isEvergreen;
    for (std::size_t i = 0; i < leafClusters.size(); ++i)
    {
        const LeafCluster& cluster = leafClusters[i];
        const LeafLook look = LookOf(season, isEvergreen, id, static_cast<int>(i));
        const Engine::Material* material = cluster.Renderer->Material();
        cluster.Renderer->SetColor(
            Blend(material ? material->MainColor() : VantrethPalette::Pine, look.Target, look.Share));
        cluster.Renderer->Object().SetLocalScale(cluster.BaseScale * look.Volume);
        cluster.Renderer->Object().SetActive(!isBare);
    }
    if (winterSnowTrace) winterSnowTrace->SetActive(isBare);
    // Leaves hide the fine branches; only their tips would stick out.
    if (fineCrown) fineCrown->SetActive(isBare);
    for (SceneObject* branch : leafyBranches) branch->SetActive(!isBare);

    constexpr float SnowDepth = 0.075f;
    for (SceneObject* root : roots)
    {
        const Vector3 place = root->LocalPosition();
        root->SetLocalPosition({place.x, season == SeasonKind::Winter ? rootLevel - SnowDepth : rootLevel, place.z});
    }
}
}
