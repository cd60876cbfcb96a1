// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ProductionSystem.h"

#include <type_traits>

// A weak definition gives way at link time to an ordinary one with the same signature, so the two
// don't clash. Without an ordinary one, the weak one is used.
#define AWAITED __attribute__((weak))

namespace Vantreth
{
// An empty span, so loops over the recipes simply do nothing.
AWAITED std::span<const CraftRecipeDefinition> ProductionSystem::Recipes() { return {}; }
AWAITED int ProductionSystem::QueueCount() const { return {}; }
AWAITED float ProductionSystem::ActiveProgress() const { return {}; }
AWAITED std::string ProductionSystem::ActiveRecipeName() const { return {}; }
AWAITED std::string ProductionSystem::ActiveWorkerName() const { return {}; }
AWAITED std::string ProductionSystem::ActiveCountdown() const { return {}; }
AWAITED std::string ProductionSystem::QueueSummary() const { return {}; }
AWAITED bool ProductionSystem::IsValidRecipe(int) { return {}; }
AWAITED bool ProductionSystem::IsRecipeUnlocked(int) const { return {}; }
AWAITED std::string ProductionSystem::RecipeRequirementText(int) const { return {}; }
AWAITED bool ProductionSystem::CanAfford(const CraftRecipeDefinition&) const { return {}; }
AWAITED bool ProductionSystem::TryQueue(int, std::string&) { return {}; }
AWAITED int ProductionSystem::LaborActionsCompleted() const { return {}; }
AWAITED int ProductionSystem::ProjectsCompleted() const { return {}; }
AWAITED int ProductionSystem::CraftedCount(CraftRecipeId) const { return {}; }
AWAITED bool ProductionSystem::TrySpendCrafted(CraftRecipeId, int) { return {}; }
AWAITED void ProductionSystem::GrantCrafted(CraftRecipeId, int) {}
AWAITED bool ProductionSystem::TryUseMedicine() { return {}; }
// One, not the zero that empty braces would give: as a factor, zero would wipe out the work it
// multiplies.
AWAITED float ProductionSystem::ToolWorkMultiplier() const { return 1; }
AWAITED bool ProductionSystem::HasAvailableWork() const { return {}; }
// Refuses without touching the outputs, so callers have to set the pointers and the message
// themselves beforehand.
AWAITED bool ProductionSystem::TryClaimWork(SettlerAgent*, PlacedBuilding*&, WorldTile*&, std::string&) { return {}; }
AWAITED bool ProductionSystem::IsClaimValid(const SettlerAgent*) const { return {}; }
// False reads as a lost claim. The completed flag and the result keep whatever the caller had in
// them.
AWAITED bool ProductionSystem::ContributeWork(SettlerAgent*, float, bool&, std::string&) { return {}; }
AWAITED void ProductionSystem::ReleaseWork(const SettlerAgent*) {}
}
