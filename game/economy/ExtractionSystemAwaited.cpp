// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ExtractionSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED int ExtractionSystem::SiteCount() const { return {}; }
AWAITED int ExtractionSystem::AssignedCount() const { return {}; }
AWAITED float ExtractionSystem::ProgressOf(const PlacedBuilding*) const { return {}; }
AWAITED std::string ExtractionSystem::SiteStatus(const PlacedBuilding*) const { return {}; }
AWAITED bool ExtractionSystem::IsExtractionSite(const PlacedBuilding*) { return {}; }
AWAITED bool ExtractionSystem::IsExtractionKind(BuildingKind) { return {}; }
AWAITED int ExtractionSystem::LaborActionsCompleted() const { return {}; }
AWAITED bool ExtractionSystem::ToggleSite(PlacedBuilding*, std::string&) { return {}; }
AWAITED bool ExtractionSystem::TryClaimWork(SettlerAgent*, ResourceKind, PlacedBuilding*&, WorldTile*&, std::string&)
{
    return {};
}
AWAITED bool ExtractionSystem::TryFindApproach(const PlacedBuilding*, const SettlerAgent*, WorldTile*&) const
{
    return {};
}
AWAITED bool ExtractionSystem::IsClaimValid(const PlacedBuilding*, const SettlerAgent*) const { return {}; }
AWAITED bool ExtractionSystem::ContributeWork(PlacedBuilding*, SettlerAgent*, float, bool&, ResourceKind&, int&,
                                              std::string&)
{
    return {};
}
AWAITED void ExtractionSystem::ReleaseWork(PlacedBuilding*, const SettlerAgent*) {}
}
