#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The story chain. Whatever it is told, it measures its current quest anew from the colony's live counters.
namespace Vantreth
{
enum class ResourceKind : int;

class QuestSystem : public Component
{
public:
    virtual void ReconcileProgress() {}
    virtual void NotifyResourceGathered(ResourceKind, int) { ReconcileProgress(); }
    virtual void NotifyExpanded() { ReconcileProgress(); }
    virtual void NotifyWildlifeDefeated() { ReconcileProgress(); }
    virtual void NotifyHappinessBreak() { ReconcileProgress(); }
    virtual void NotifyRelationshipChanged() { ReconcileProgress(); }
    virtual void NotifyZoneChanged() { ReconcileProgress(); }
};
}
