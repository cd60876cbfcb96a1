// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/AgricultureSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED std::span<const CropDefinition> AgricultureSystem::Crops() { return {}; }
AWAITED const CropDefinition& AgricultureSystem::DefinitionFor(CropKind)
{
    static const std::remove_cvref_t<const CropDefinition&> none{};
    return none;
}
AWAITED CropKind AgricultureSystem::CurrentCrop() const { return {}; }
AWAITED bool AgricultureSystem::AutoReplant() const { return {}; }
AWAITED int AgricultureSystem::FarmCount() const { return {}; }
AWAITED int AgricultureSystem::FallowCount() const { return {}; }
AWAITED int AgricultureSystem::PlantingCount() const { return {}; }
AWAITED int AgricultureSystem::GrowingCount() const { return {}; }
AWAITED int AgricultureSystem::ReadyCount() const { return {}; }
AWAITED int AgricultureSystem::AssignedCount() const { return {}; }
AWAITED std::int64_t AgricultureSystem::NextHarvestUnix() const { return {}; }
AWAITED std::string AgricultureSystem::Countdown() const { return {}; }
AWAITED int AgricultureSystem::HarvestsCompleted() const { return {}; }
AWAITED int AgricultureSystem::FoodHarvestedLifetime() const { return {}; }
AWAITED int AgricultureSystem::LaborActionsCompleted() const { return {}; }
AWAITED std::string AgricultureSystem::PlotStatus(const PlacedBuilding*) const { return {}; }
AWAITED std::string AgricultureSystem::FarmerName(const std::string&) const { return {}; }
AWAITED float AgricultureSystem::WorkProgress(const PlacedBuilding*) const { return {}; }
AWAITED float AgricultureSystem::GrowthProgress(const PlacedBuilding*) const { return {}; }
AWAITED bool AgricultureSystem::TrySelectCrop(int, std::string&) { return {}; }
AWAITED void AgricultureSystem::ToggleAutoReplant(std::string&) {}
AWAITED void AgricultureSystem::OnFarmLayoutChanged() {}
AWAITED void AgricultureSystem::OnFarmRemoved(BuildingSaveData&) {}
AWAITED bool AgricultureSystem::TryClaimWork(SettlerAgent*, PlacedBuilding*&, WorldTile*&) { return {}; }
AWAITED bool AgricultureSystem::TryFindApproach(const PlacedBuilding*, const SettlerAgent*, WorldTile*&) const
{
    return {};
}
AWAITED bool AgricultureSystem::IsClaimValid(const PlacedBuilding*, const SettlerAgent*) const { return {}; }
AWAITED bool AgricultureSystem::ContributeWork(PlacedBuilding*, SettlerAgent*, float, bool&, std::string&, int&,
                                               CropKind&)
{
    return {};
}
AWAITED void AgricultureSystem::ReleaseWork(PlacedBuilding*, const SettlerAgent*) {}
}
