// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ResearchSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void ResearchSystem::AddInsight(int) {}
AWAITED std::span<const ResearchDefinition> ResearchSystem::Definitions() { return {}; }
AWAITED int ResearchSystem::Insight() const { return {}; }
AWAITED int ResearchSystem::ActivityProgress() const { return {}; }
AWAITED int ResearchSystem::CompletedMask() const { return {}; }
AWAITED bool ResearchSystem::HasResearchTable() const { return {}; }
AWAITED bool ResearchSystem::HasActiveProject() const { return {}; }
AWAITED int ResearchSystem::ActiveProjectIndex() const { return {}; }
AWAITED float ResearchSystem::ActiveProgress() const { return {}; }
AWAITED std::string ResearchSystem::ActiveProjectName() const { return {}; }
AWAITED std::string ResearchSystem::ActiveWorkerName() const { return {}; }
AWAITED const std::string& ResearchSystem::ActiveWorkerId() const
{
    static const std::remove_cvref_t<const std::string&> none{};
    return none;
}
AWAITED bool ResearchSystem::IsComplete(int) const { return {}; }
AWAITED bool ResearchSystem::IsAvailable(int) const { return {}; }
AWAITED std::string ResearchSystem::RequirementText(int) const { return {}; }
AWAITED float ResearchSystem::ResearchDurationSeconds(int) { return {}; }
AWAITED bool ResearchSystem::TryUnlock(int, std::string&) { return {}; }
AWAITED float ResearchSystem::RecoveryMultiplier() const { return 1; }
AWAITED float ResearchSystem::FarmYieldMultiplier() const { return 1; }
AWAITED float ResearchSystem::IndustryYieldMultiplier() const { return 1; }
AWAITED float ResearchSystem::DefenseDamageMultiplier() const { return 1; }
AWAITED int ResearchSystem::WorkshopRefiningBonus() const { return {}; }
AWAITED int ResearchSystem::RaidPowerBonus() const { return {}; }
AWAITED bool ResearchSystem::HasAvailableWork() const { return {}; }
AWAITED bool ResearchSystem::TryClaimWork(SettlerAgent*, PlacedBuilding*&, WorldTile*&, std::string&) { return {}; }
AWAITED bool ResearchSystem::IsClaimValid(const SettlerAgent*) const { return {}; }
AWAITED bool ResearchSystem::ContributeWork(SettlerAgent*, float, bool&, std::string&) { return {}; }
AWAITED void ResearchSystem::ReleaseWork(const SettlerAgent*) {}
}
