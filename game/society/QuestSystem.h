#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The story chain. Whatever it is told, it measures its current quest anew from the colony's live counters.
namespace Vantreth
{
enum class BuildingKind : int;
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
    void NotifyBuildingPlaced(BuildingKind) { ReconcileProgress(); }
    void NotifyResidentPlanChanged() { ReconcileProgress(); }
    void NotifyFarmLabor() { ReconcileProgress(); }
    void NotifyWorkshopLabor() { ReconcileProgress(); }
    void NotifyResourceSiteLabor() { ReconcileProgress(); }
    void NotifyCookingLabor() { ReconcileProgress(); }
    void NotifyWaterLabor() { ReconcileProgress(); }

    // ---- For the panels: the current quest
    int Stage() const;
    int Progress() const;
    int Target() const;
    int TotalCount() const;
    int CurrentNumber() const;
    bool IsComplete() const { return Stage() >= TotalCount(); }
    std::string Title() const;
    std::string Description() const;
    std::string Reward() const;
    // Storage is full in a task that needs room.
    bool IsStorageBlocked() const;
};
}
