#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// Lumber camps and stone quarries. Each building keeps its own progress and its own worker.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class BuildingKind : int;
enum class ResourceKind : int;
struct VantrethSaveData;

class ExtractionSystem : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    int AssignedCount() const;
    float ProgressOf(const PlacedBuilding* site) const;
    // Two lines for the building's card.
    std::string SiteStatus(const PlacedBuilding* site) const;
    static bool IsExtractionSite(const PlacedBuilding* building);
    static bool IsExtractionKind(BuildingKind kind);
    int LaborActionsCompleted() const { return laborActionsCompleted; }
    // The player's pause switch.
    bool ToggleSite(PlacedBuilding* site, std::string& message);

    // ---- The worker's side: wood comes from lumber camps, stone from quarries
    bool TryClaimWork(SettlerAgent* worker, ResourceKind kind, PlacedBuilding*& site, WorldTile*& approach,
                      std::string& message);
    bool TryFindApproach(const PlacedBuilding* site, const SettlerAgent* worker, WorldTile*& approach) const;
    bool IsClaimValid(const PlacedBuilding* site, const SettlerAgent* worker) const;
    bool ContributeWork(PlacedBuilding* site, SettlerAgent* worker, float workSeconds, bool& completed,
                        ResourceKind& outputKind, int& outputAmount, std::string& result);
    void ReleaseWork(PlacedBuilding* site, const SettlerAgent* worker);

private:
    Handle<VantrethGame> game;
    int laborActionsCompleted = 0;
    int lumberCampCycles = 0;
    int quarryCycles = 0;
};
}
