#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/ResearchId.h"

#include <span>
#include <string>

// What the colony learns. Everyday work becomes insight, insight pays for discoveries, and a resident works each of
// them out at the Research Table. Their bonuses are read live.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
struct VantrethSaveData;

struct ResearchDefinition
{
    ResearchId Id;
    const char* Name;
    const char* Description;
    const char* Bonus;
    int Cost;
    int RequirementMask;
};

class ResearchSystem : public Component
{
public:
    static constexpr int ActivityPerInsight = 8;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    void RecordActivity(int workUnits);
    void AddInsight(int amount);
    int CompletedCount() const;

    static std::span<const ResearchDefinition> Definitions();
    int Insight() const { return insight; }
    int ActivityProgress() const { return activityProgress; }
    bool HasResearchTable() const;
    bool HasActiveProject() const;
    // -1 for none.
    int ActiveProjectIndex() const { return activeProject; }
    float ActiveProgress() const { return activeWork; }
    std::string ActiveProjectName() const;
    std::string ActiveWorkerName() const;
    const std::string& ActiveWorkerId() const { return activeWorkerId; }
    bool IsComplete(int index) const;
    bool IsComplete(ResearchId id) const { return IsComplete(static_cast<int>(id)); }
    bool IsAvailable(int index) const;
    std::string RequirementText(int index) const;
    static float ResearchDurationSeconds(int index);
    bool TryUnlock(int index, std::string& message);

    // ---- Bonuses
    float RecoveryMultiplier() const;
    float FarmYieldMultiplier() const;
    float IndustryYieldMultiplier() const;
    float DefenseDamageMultiplier() const;
    int WorkshopRefiningBonus() const;
    int RaidPowerBonus() const;

    // ---- The worker's side
    bool HasAvailableWork() const;
    bool TryClaimWork(SettlerAgent* worker, PlacedBuilding*& table, WorldTile*& approach, std::string& message);
    bool IsClaimValid(const SettlerAgent* worker) const;
    bool ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result);
    void ReleaseWork(const SettlerAgent* worker);

private:
    const ResearchDefinition* Active() const;
    bool IsHeldAgainst(const SettlerAgent& worker) const;
    void Discover(SettlerAgent& worker, std::string& result);

    Handle<VantrethGame> game;
    int insight = 0;
    int activityProgress = 0;
    int completedMask = 0;
    int projectsCompleted = 0;
    // -1 for none.
    int activeProject = -1;
    float activeWork = 0;
    std::string activeWorkerId;
    // On the scaled clock.
    double claimedAt = 0;
};
}
