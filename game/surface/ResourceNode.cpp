#include "game/surface/ResourceNode.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/root/WorldTile.h"

#include <algorithm>

namespace Vantreth
{
void ResourceNode::Configure(int tileId, ResourceKind resourceKind, int amount, WorldTile& standsOn)
{
    tile = &standsOn;
    id = tileId;
    kind = resourceKind;
    remaining = amount;
    standsOn.SetResource(this);

    Object().SetName(Fill("{0}_Node_{1}", kind == ResourceKind::Wood ? "Wood" : "Stone", id));
    Object().SetPosition(standsOn.Object().Position() + Vector3(0, 0.18f, 0));
    initialAmount = std::max(1, amount);
}

int ResourceNode::Harvest(int amount)
{
    const int taken = std::clamp(amount, 0, std::max(0, remaining));
    remaining -= taken;
    return taken;
}

void ResourceNode::SetQueued(bool queued) { isQueued = queued; }

void ResourceNode::PulseWorkImpact(const Vector3&) {}

void ResourceNode::ApplySeasonVisuals(SeasonKind) {}
}
