#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/CraftRecipeId.h"
#include "game/economy/ResearchId.h"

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
    std::optional<ResearchId> RequiredResearch;

    std::string CostText() const;
};

class ProductionSystem : public Component
{
public:
    static std::span<const CraftRecipeDefinition> Recipes();
    // Waiting projects and the active one.
    int QueueCount() const;
    float ActiveProgress() const;
    std::string ActiveRecipeName() const;
    std::string ActiveWorkerName() const;
    std::string ActiveCountdown() const;
    std::string QueueSummary() const;
    static bool IsValidRecipe(int index);
    bool IsRecipeUnlocked(int index) const;
    std::string RecipeRequirementText(int index) const;
    bool CanAfford(const CraftRecipeDefinition& recipe) const;
    bool TryQueue(int recipeIndex, std::string& message);
    int LaborActionsCompleted() const;
    int ProjectsCompleted() const;

    // ---- Crafted things
    int CraftedCount(CraftRecipeId id) const;
    bool TrySpendCrafted(CraftRecipeId id, int amount);
    void GrantCrafted(CraftRecipeId id, int amount);
    bool TryUseMedicine();
    float ToolWorkMultiplier() const;

    // ---- The worker's side
    bool HasAvailableWork() const;
    bool TryClaimWork(SettlerAgent* worker, PlacedBuilding*& workshop, WorldTile*& approach, std::string& message);
    bool IsClaimValid(const SettlerAgent* worker) const;
    bool ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result);
    void ReleaseWork(const SettlerAgent* worker);
};
}
