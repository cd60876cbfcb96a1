// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ResidentHousingSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED int ResidentHousingSystem::UnhousedCount() const { return {}; }
AWAITED const ResidentHousingSlot* ResidentHousingSystem::FindSlot(const std::string&, int) const { return {}; }
AWAITED SettlerAgent* ResidentHousingSystem::FindOccupant(const std::string&, int) const { return {}; }
AWAITED std::string ResidentHousingSystem::SlotLabel(const ResidentHousingSlot&) const { return {}; }
AWAITED std::string ResidentHousingSystem::HomeSummary(const SettlerAgent&) const { return {}; }
AWAITED std::string ResidentHousingSystem::OccupancySummary(const BuildingSaveData&) const { return {}; }
AWAITED int ResidentHousingSystem::CapacityFor(BuildingKind) { return {}; }
AWAITED bool ResidentHousingSystem::IsHousingKind(BuildingKind) { return {}; }
AWAITED bool ResidentHousingSystem::TryAssign(SettlerAgent*, const std::string&, int, std::string&) { return {}; }
AWAITED std::string ResidentHousingSystem::OnHousingCompleted(const BuildingSaveData&) { return {}; }
AWAITED void ResidentHousingSystem::OnBuildingRemoved(const BuildingSaveData&) {}
AWAITED void ResidentHousingSystem::ReconcileAssignments(bool) {}
AWAITED bool ResidentHousingSystem::TryFindAssignedRestTile(const SettlerAgent&, WorldTile*&, bool&) const
{
    return {};
}
AWAITED bool ResidentHousingSystem::TryGetAssignedSleepVisualOffset(const SettlerAgent&, const WorldTile*,
                                                                    Vector3&) const
{
    return {};
}
}
