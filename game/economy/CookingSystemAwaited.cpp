// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/CookingSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED bool CookingSystem::HasKitchen() const { return {}; }
AWAITED bool CookingSystem::HasActiveBatch() const { return {}; }
AWAITED int CookingSystem::TotalPreparedServings() const { return {}; }
AWAITED int CookingSystem::ServingsOf(int) const { return {}; }
AWAITED int CookingSystem::FirstStockedMenu() const { return {}; }
AWAITED int CookingSystem::TargetServings() const { return {}; }
AWAITED bool CookingSystem::Paused() const { return {}; }
AWAITED int CookingSystem::ActiveProgressPercent() const { return {}; }
AWAITED std::string CookingSystem::ActiveMenuName() const { return {}; }
AWAITED const std::string& CookingSystem::ActiveCookId() const
{
    static const std::string none;
    return none;
}
AWAITED std::string CookingSystem::ActiveCookName() const { return {}; }
AWAITED std::string CookingSystem::Status() const { return {}; }
AWAITED std::string CookingSystem::PantrySummary() const { return {}; }
AWAITED int CookingSystem::LaborActionsCompleted() const { return {}; }
AWAITED int CookingSystem::BatchesCompleted() const { return {}; }
AWAITED bool CookingSystem::TryTogglePaused(std::string&) { return {}; }
AWAITED bool CookingSystem::TryCycleTarget(std::string&) { return {}; }
AWAITED bool CookingSystem::HasAvailableWork() const { return {}; }
AWAITED bool CookingSystem::TryClaimWork(SettlerAgent*, PlacedBuilding*&, WorldTile*&, std::string&) { return {}; }
AWAITED bool CookingSystem::IsClaimValid(const SettlerAgent*) const { return {}; }
AWAITED bool CookingSystem::ContributeWork(SettlerAgent*, float, bool&, std::string&) { return {}; }
AWAITED void CookingSystem::ReleaseWork(const SettlerAgent*) {}
}
