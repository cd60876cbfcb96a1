// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/buildings/BuildingSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED bool BuildingSystem::TryFindClosestBuilding(BuildingKind, const Vector3&, PlacedBuilding*&) const { return {}; }
AWAITED bool BuildingSystem::HasBuildingNear(BuildingKind, const Vector3&, float) const { return {}; }
AWAITED bool BuildingSystem::IsFunctionalFurniture(const PlacedBuilding*) const { return {}; }
AWAITED int BuildingSystem::CountFunctionalFurniture(BuildingKind) const { return {}; }
AWAITED std::array<GridPosition, 8> BuildingSystem::GetApproachOffsets(int, int) { return {}; }
AWAITED bool BuildingSystem::TryFindApproachTile(BuildingKind, const Vector3&, int, WorldTile*&) const { return {}; }
AWAITED void BuildingSystem::Select(BuildingKind) {}
AWAITED void BuildingSystem::BeginMove(PlacedBuilding*) {}
AWAITED bool BuildingSystem::Demolish(PlacedBuilding*, std::string&) { return {}; }
AWAITED int BuildingSystem::PendingConstructionCount() const { return {}; }
AWAITED bool BuildingSystem::HasPendingConstruction(BuildingKind) const { return {}; }
AWAITED bool BuildingSystem::CanAssignConstruction(PlacedBuilding*, SettlerAgent*, std::string&) const { return {}; }
AWAITED bool BuildingSystem::TryAssignConstruction(PlacedBuilding*, SettlerAgent*, std::string&) { return {}; }
AWAITED bool BuildingSystem::TryClaimClosestConstruction(SettlerAgent*, PlacedBuilding*&) { return {}; }
AWAITED bool BuildingSystem::TryClaimClosestConstructionOfKind(SettlerAgent*, BuildingKind, PlacedBuilding*&)
{
    return {};
}
AWAITED bool BuildingSystem::TryFindConstructionApproach(const PlacedBuilding*, const SettlerAgent*, WorldTile*&) const
{
    return {};
}
AWAITED bool BuildingSystem::ContributeConstruction(PlacedBuilding*, SettlerAgent*, float, bool&) { return {}; }
AWAITED void BuildingSystem::ReleaseConstruction(PlacedBuilding*, SettlerAgent*) {}
AWAITED SettlerAgent* BuildingSystem::FindAssignedBuilder(const PlacedBuilding*) const { return {}; }
AWAITED std::string BuildingSystem::GetAssignedBuilderName(const PlacedBuilding*) const { return {}; }
AWAITED std::string BuildingSystem::BuildingStatusName(const PlacedBuilding*) { return {}; }
AWAITED int BuildingSystem::DamagedDefenseCount() const { return {}; }
AWAITED float BuildingSystem::AverageDefenseCondition() const { return {}; }
AWAITED int BuildingSystem::DefenseEffectivenessScore() const { return {}; }
AWAITED bool BuildingSystem::TryFindGateBlockingStep(const Vector3&, PlacedBuilding*&) const { return {}; }
AWAITED bool BuildingSystem::TryFindNearestBreachableWall(const Vector3&, PlacedBuilding*&) const { return {}; }
AWAITED bool BuildingSystem::ApplyHostileBreachDamage(PlacedBuilding*, float, bool&) { return {}; }
AWAITED int BuildingSystem::ApplyFrontierDamage(int, int) { return {}; }
AWAITED void BuildingSystem::GetRepairCost(const PlacedBuilding*, int&, int&) {}
AWAITED bool BuildingSystem::TryRepair(PlacedBuilding*, std::string&) { return {}; }
AWAITED void BuildingSystem::GetAllDefenseRepairCost(int&, int&) const {}
AWAITED bool BuildingSystem::TryRepairAllDefenses(std::string&) { return {}; }
}
