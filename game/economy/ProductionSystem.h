/*
 * Declares the Workshop's recipes, its queue and the operations by which residents work on it.
 * Panels read the state and place orders through TryQueue; a worker goes from TryClaimWork through
 * repeated ContributeWork calls, with ReleaseWork to step away. Configure and Capture carry the
 * state between the game and its saves.
 */
#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/CraftRecipeId.h"
#include "game/economy/ResearchId.h"

#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>

// The workshop: a queue of projects that are paid at once and worked off by residents, and the stock of crafted things.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
struct VantrethSaveData;

// Filled by position in the recipe table, so a moved field shifts the costs without an error. Iron
// comes before ore here.
struct CraftRecipeDefinition
{
    CraftRecipeId Id;
    const char* Name;
    const char* Description;
    const char* OutputText;
    int WoodCost;
    int StoneCost;
    int FoodCost;
    int IronCost;
    int IronOreCost;
    int DurationSeconds;
    // Empty when the recipe is open from the start.
    std::optional<ResearchId> RequiredResearch;

    std::string CostText() const;
};

class ProductionSystem : public Component
{
public:
    // The active project counts, too.
    static constexpr int MaximumQueuedProjects = 6;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    static std::span<const CraftRecipeDefinition> Recipes();
    // Waiting projects and the active one.
    int QueueCount() const;
    float ActiveProgress() const { return activeWork; }
    std::string ActiveRecipeName() const;
    std::string ActiveWorkerName() const;
    const std::string& ActiveWorkerId() const { return activeWorkerId; }
    std::string ActiveCountdown() const;
    std::string QueueSummary() const;
    static bool IsValidRecipe(int index);
    bool IsRecipeUnlocked(int index) const;
    std::string RecipeRequirementText(int index) const;
    bool CanAfford(const CraftRecipeDefinition& recipe) const;
    int IngotsOfOneProject() const;
    // The message is set on success as well as on refusal.
    bool TryQueue(int recipeIndex, std::string& message);
    int LaborActionsCompleted() const { return laborActionsCompleted; }
    int ProjectsCompleted() const { return projectsCompleted; }

    // ---- Crafted things
    int CraftedCount(CraftRecipeId id) const;
    bool TrySpendCrafted(CraftRecipeId id, int amount);
    void GrantCrafted(CraftRecipeId id, int amount);
    bool TryUseMedicine();
    float ToolWorkMultiplier() const;

    // ---- The worker's side
    bool HasAvailableWork() const;
    // The two pointers are outputs and are null after a refusal.
    bool TryClaimWork(SettlerAgent* worker, PlacedBuilding*& workshop, WorldTile*& approach, std::string& message);
    bool IsClaimValid(const SettlerAgent* worker) const;
    bool ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result);
    void ReleaseWork(const SettlerAgent* worker);

private:
    const CraftRecipeDefinition* Active() const;
    bool HasWorkshop() const;
    void Produce(const CraftRecipeDefinition& recipe);
    void Begin(int recipe);
    void BeginNext();
    void FinishTimedProjects(std::int64_t endsUnix);
    void Finish(SettlerAgent& worker, std::string& result);

    // Empty until Configure has run.
    Handle<VantrethGame> game;
    // By recipe. Refined iron lies in the colony's stock.
    std::array<int, 8> crafted{};
    // Recipes behind the active one.
    std::deque<int> waiting;
    // -1 for none.
    int activeRecipe = -1;
    // A share from 0 to 1, not seconds, so its meaning depends on the recipe's duration.
    float activeWork = 0;
    // Empty while nobody holds the project.
    std::string activeWorkerId;
    // Counts only what residents finished.
    int laborActionsCompleted = 0;
    // Also counts projects that ran out by the clock, so it is at least laborActionsCompleted.
    int projectsCompleted = 0;
};
}
