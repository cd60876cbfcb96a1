// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ColonyLogisticsSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void ColonyLogisticsSystem::OnBuildingLayoutChanged() {}
AWAITED int ColonyLogisticsSystem::LooseStorage() const { return {}; }
AWAITED bool ColonyLogisticsSystem::CanStore(ResourceKind) const { return {}; }
AWAITED bool ColonyLogisticsSystem::IsUsableStockpile(const PlacedBuilding*) { return {}; }
AWAITED int ColonyLogisticsSystem::CapacityFor(const BuildingSaveData&) { return {}; }
AWAITED int ColonyLogisticsSystem::CapacityForLevel(int) { return {}; }
AWAITED int ColonyLogisticsSystem::RemainingCapacity(const BuildingSaveData&) const { return {}; }
AWAITED int ColonyLogisticsSystem::StoredTotal(const BuildingSaveData&) const { return {}; }
AWAITED int ColonyLogisticsSystem::Stored(const BuildingSaveData&, ResourceKind) const { return {}; }
AWAITED void ColonyLogisticsSystem::SetStored(BuildingSaveData&, ResourceKind, int) const {}
AWAITED bool ColonyLogisticsSystem::Accepts(const BuildingSaveData&, ResourceKind) const { return {}; }
AWAITED bool ColonyLogisticsSystem::IsStorable(ResourceKind) { return {}; }
AWAITED bool ColonyLogisticsSystem::RequiresResearchForLevel(int) { return {}; }
AWAITED void ColonyLogisticsSystem::GetUpgradeCost(int, int&, int&, int&) {}
AWAITED std::string ColonyLogisticsSystem::UpgradeCostText(int) { return {}; }
AWAITED bool ColonyLogisticsSystem::CanUpgradeStockpile(const PlacedBuilding*, std::string&) const { return {}; }
AWAITED bool ColonyLogisticsSystem::TryUpgradeStockpile(PlacedBuilding*, std::string&) { return {}; }
AWAITED void ColonyLogisticsSystem::CyclePriority(BuildingSaveData&) {}
AWAITED void ColonyLogisticsSystem::ToggleFilter(BuildingSaveData&, ResourceKind) {}
AWAITED bool ColonyLogisticsSystem::TryFindDelivery(const SettlerAgent*, ResourceKind, PlacedBuilding*&, WorldTile*&,
                                                    DeliveryFailureKind&) const
{
    return {};
}
AWAITED int ColonyLogisticsSystem::RecordDelivery(ResourceKind, int, const SettlerAgent*, PlacedBuilding*)
{
    return {};
}
AWAITED std::string ColonyLogisticsSystem::ShortName(ResourceKind) { return {}; }
AWAITED std::string ColonyLogisticsSystem::FilterSummary(const BuildingSaveData&) const { return {}; }
AWAITED std::string ColonyLogisticsSystem::StoredSummary(const BuildingSaveData&) const { return {}; }
AWAITED std::string ColonyLogisticsSystem::LastDeliverySummary(const BuildingSaveData&) const { return {}; }
AWAITED std::string ColonyLogisticsSystem::FormatAge(std::int64_t) { return {}; }
}
