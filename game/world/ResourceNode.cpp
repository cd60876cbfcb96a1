#include "game/world/ResourceNode.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/text/Format.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/world/Heights.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Vantreth
{
namespace
{
constexpr float TreeImpactLeanDegrees = 3.4f;
constexpr float StoneImpactLeanDegrees = 1.15f;
}

void ResourceNode::Configure(int tileId, ResourceKind resourceKind, int amount, WorldTile& standsOn)
{
    tile = &standsOn;
    id = tileId;
    kind = resourceKind;
    remaining = amount;
    initialAmount = std::max(1, amount);
    standsOn.SetResource(this);

    const bool isTree = kind == ResourceKind::Wood;
    Object().SetName(Fill("{0}_Node_{1}", isTree ? "Wood" : "Stone", id));
    Object().SetPosition(standsOn.Object().Position() + Vector3(0, Heights::Resource, 0));
    besideMiddle = BesideMiddle(id, kind, standsOn);
    // Only a stroke needs frames.
    SetUpdating(false);

    if (isTree) CreateTree();
    else CreateStone();
    // On the slope of a bank a large one would hang in the air.
    const Vector2 stoneShadow = standsOn.IsAtShore() ? Vector2(1.15f, 0.76f) : Vector2(1.5f, 1.25f);
    VantrethVisualUtility::CreateSoftShadow(&Object(), besideMiddle - Vector3(0, 0.164f, 0),
                                            isTree ? Vector2(1.28f, 0.9f) : stoneShadow, isTree ? 1.3f : 0.5f);
}

std::uint32_t ResourceNode::Scattered(int id)
{
    std::uint32_t hash = static_cast<std::uint32_t>(id) * 0x9E3779B1u;
    hash = (hash ^ (hash >> 15)) * 0x85EBCA77u;
    return hash ^ (hash >> 13);
}

Vector3 ResourceNode::BesideMiddle(int id, ResourceKind kind, const WorldTile& tile)
{
    const std::uint32_t hash = Scattered(id);
    // Stones are so wide that they would grow into each other.
    const float reach = kind == ResourceKind::Wood ? 0.25f : 0.15f;
    const auto shift = [&](std::uint32_t byte) { return (static_cast<float>(byte & 255) / 127.5f - 1) * reach; };
    const float x = shift(hash), z = shift(hash >> 8);
    // Never towards water, where roots would stand in it.
    return {tile.IsAtShore(x < 0 ? -1 : 1, 0) ? 0 : x, 0, tile.IsAtShore(0, z < 0 ? -1 : 1) ? 0 : z};
}

int ResourceNode::Harvest(int amount)
{
    const int taken = std::clamp(amount, 0, std::max(0, remaining));
    remaining -= taken;
    if (taken > 0)
    {
        if (!harvestWearRoot) CreateHarvestWear();
        UpdateHarvestWear();
    }
    restingScale = Vector3(HarvestVisualScale(kind, initialAmount, remaining));
    Object().SetLocalScale(restingScale);
    return taken;
}

// ---- The reaction to a stroke

float ResourceNode::HarvestReactionStrength(float progress)
{
    const float left = 1 - progress;
    return Clamp01(left * left * (0.82f + 0.18f * std::cos(4 * std::numbers::pi_v<float> * progress)));
}

Vector3 ResourceNode::HarvestReactionScaleMultiplier(ResourceKind kind, float strength)
{
    const float wider = kind == ResourceKind::Wood ? 0.016f : 0.0368f;
    const float lower = kind == ResourceKind::Wood ? 0.034f : 0.08f;
    return {1 + wider * strength, 1 - lower * strength, 1 + wider * strength};
}

float ResourceNode::HarvestReactionAngleDegrees(ResourceKind kind, float strength)
{
    return strength * (kind == ResourceKind::Wood ? TreeImpactLeanDegrees : StoneImpactLeanDegrees);
}

void ResourceNode::PulseWorkImpact(const Vector3& workerPosition)
{
    if (!impactRoot) CreateImpactChips();

    Vector3 direction = Object().DirectionToLocal(workerPosition - DrawnPosition());
    direction.y = 0;
    if (glm::dot(direction, direction) < 0.01f) direction = {0, 0, -1};
    impactDirection = Normalized(direction);

    // The chips leave the side that the worker strikes.
    const bool isTree = kind == ResourceKind::Wood;
    const Vector3 place = impactDirection * (isTree ? 0.22f : 0.4f) + Vector3(0, isTree ? 0.48f : 0.34f, 0);
    impactRoot->SetLocalPosition(besideMiddle + place - Vector3(0, Heights::ResourceDepth, 0));
    impactRoot->SetLocalRotation(LookRotation(impactDirection));
    impactRoot->SetActive(true);
    impactStartedAt = Time::Scaled();
    SetUpdating(true);
    OnUpdate();
}

void ResourceNode::OnUpdate()
{
    if (!impactRoot || !impactRoot->IsActiveSelf()) return;
    const float progress = Clamp01(static_cast<float>((Time::Scaled() - impactStartedAt) / HarvestImpactDuration));
    const float strength = HarvestReactionStrength(progress);

    // The top leans towards the worker.
    const Vector3 axis = Normalized(glm::cross(Vector3(0, 1, 0), impactDirection));
    const Quaternion lean = FromAxisAngle(axis, HarvestReactionAngleDegrees(kind, strength));
    Object().SetLocal(Object().LocalPosition(), lean, restingScale * HarvestReactionScaleMultiplier(kind, strength));

    constexpr float aside[] = {-1, 1, 0.25f};
    for (int i = 0; i < HarvestImpactChipCount; ++i)
    {
        const float number = static_cast<float>(i), k = progress * aside[i];
        const float rise = std::sin(std::numbers::pi_v<float> * progress) * (0.13f + 0.035f * number);
        impactChips[i].Object->SetLocal(
            {(0.12f + 0.025f * number) * k, rise - 0.08f * progress * progress, progress * (0.08f + 0.025f * number)},
            FromEuler((43 * number + 120) * progress, (61 * number + 75) * progress, 95 * k),
            impactChips[i].BaseScale * (1 - 0.88f * progress));
    }

    if (progress < 1) return;
    Object().SetLocal(Object().LocalPosition(), Quaternion(1, 0, 0, 0), restingScale);
    impactRoot->SetActive(false);
    SetUpdating(false);
}
}
