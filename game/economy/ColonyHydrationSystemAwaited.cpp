// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ColonyHydrationSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED int ColonyHydrationSystem::WellCount() const { return {}; }
AWAITED int ColonyHydrationSystem::LaborActionsCompleted() const { return {}; }
AWAITED int ColonyHydrationSystem::WaterProduced() const { return {}; }
AWAITED float ColonyHydrationSystem::ProgressOf(const PlacedBuilding*) const { return {}; }
AWAITED std::string ColonyHydrationSystem::SiteStatus(const PlacedBuilding*) const { return {}; }
AWAITED bool ColonyHydrationSystem::ToggleWell(PlacedBuilding*, std::string&) { return {}; }
AWAITED bool ColonyHydrationSystem::HasAvailableWork() const { return {}; }
AWAITED bool ColonyHydrationSystem::TryClaimWork(SettlerAgent*, PlacedBuilding*&, WorldTile*&, std::string&)
{
    return {};
}
AWAITED bool ColonyHydrationSystem::TryFindApproach(const PlacedBuilding*, const SettlerAgent*, WorldTile*&) const
{
    return {};
}
AWAITED bool ColonyHydrationSystem::IsClaimValid(const PlacedBuilding*, const SettlerAgent*) const { return {}; }
AWAITED bool ColonyHydrationSystem::ContributeWork(PlacedBuilding*, SettlerAgent*, float, bool&, int&, std::string&)
{
    return {};
}
AWAITED void ColonyHydrationSystem::ReleaseWork(PlacedBuilding*, const SettlerAgent*) {}
}
