#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/GroundDistance.h"

#include <algorithm>
#include <cmath>

// Walls, gates, towers and traps: what wears them down, what breaks them, what mending costs, and how towers and traps
// strike back.
namespace Vantreth
{
namespace
{
constexpr double StrikeInterval = 1;
// A wall or gate that a blow brings this low breaks.
constexpr float BrokenCondition = 10;
constexpr float GateBlockingReach = 0.52f;

struct Strike
{
    float Reach;
    float Damage;
};
constexpr Strike TowerStrike{5.5f, 10};
constexpr Strike TrapStrike{0.9f, 24};

bool CanBeBreached(BuildingKind kind) { return kind == BuildingKind::WoodenWall || kind == BuildingKind::WoodenGate; }

bool IsFinishedDefense(const PlacedBuilding* building)
{
    return building && building->IsComplete() && BuildingSystem::IsDefense(building->Kind());
}

bool IsDamagedDefense(const PlacedBuilding* building)
{
    return IsFinishedDefense(building) && building->Condition() < PlacedBuilding::SoundCondition;
}
}

// ---- What they are worth

int BuildingSystem::DamagedDefenseCount() const
{
    return static_cast<int>(std::ranges::count_if(placedBuildings, IsDamagedDefense));
}

float BuildingSystem::AverageDefenseCondition() const
{
    float sum = 0;
    int count = 0;
    for (const PlacedBuilding* building : placedBuildings)
    {
        if (!IsFinishedDefense(building)) continue;
        sum += building->Condition();
        ++count;
    }
    if (count == 0) return 0;
    // Rounded, it would be 100 beside a damaged wall.
    return std::min(sum / static_cast<float>(count), DamagedDefenseCount() > 0 ? PlacedBuilding::SoundCondition : 100);
}

int BuildingSystem::DefenseEffectivenessScore() const
{
    // However long the palisade, it needs towers and traps behind it.
    constexpr float MostOfWalls = 20;
    float strikers = 0, walls = 0;
    for (const PlacedBuilding* building : finishedDefenses)
    {
        if (!building) continue;
        const float share = building->Condition() / 100;
        if (building->Kind() == BuildingKind::GuardTower) strikers += 25 * share;
        else if (building->Kind() == BuildingKind::SpikeTrap) strikers += 14 * share;
        else walls += 2 * share;
    }
    return RoundToInt(strikers + std::min(walls, MostOfWalls));
}

// ---- Striking back

void BuildingSystem::OnStart() { nextDefenseCheck = Time::Scaled() + StrikeInterval; }

void BuildingSystem::OnUpdate()
{
    if (!game) return;
    const double now = Time::Scaled();
    if (now >= nextDefenseCheck)
    {
        nextDefenseCheck = now + StrikeInterval;
        UpdateDefenses();
    }
    if (now >= nextRoofRound) PlanFurnitureRoofs();
    if (!groundIsCleared) ClearGround();
}

void BuildingSystem::UpdateDefenses() const
{
    if (!game->Wildlife || game->Wildlife->Animals().empty()) return;
    const float multiplier = game->Research ? game->Research->DefenseDamageMultiplier() : 1;
    for (const PlacedBuilding* defense : placedBuildings)
    {
        if (!defense || !defense->IsComplete()) continue;
        if (defense->Kind() == BuildingKind::GuardTower)
            StrikeFrom(*defense, TowerStrike.Reach, TowerStrike.Damage * multiplier);
        if (defense->Kind() == BuildingKind::SpikeTrap)
            StrikeFrom(*defense, TrapStrike.Reach, TrapStrike.Damage * multiplier);
    }
}

// At most one animal: the hostile one in reach that came last.
void BuildingSystem::StrikeFrom(const PlacedBuilding& defense, float reach, float damage) const
{
    const auto& animals = game->Wildlife->Animals();
    for (std::size_t i = animals.size(); i-- > 0;)
    {
        WildlifeAgent* animal = animals[i];
        if (!animal || animal->IsDefeated || !animal->IsHostile()) continue;
        if (glm::distance(animal->Object().Position(), defense.Object().Position()) > reach) continue;
        animal->TakeDamage(damage, nullptr);
        return;
    }
}

// ---- Attackers

bool BuildingSystem::TryFindGateBlockingStep(const Vector3& routePoint, PlacedBuilding*& gate) const
{
    gate = nullptr;
    float nearest = GateBlockingReach;
    for (PlacedBuilding* candidate : placedBuildings)
    {
        if (!candidate || candidate->Kind() != BuildingKind::WoodenGate || !candidate->IsComplete()) continue;
        const float distance = GroundDistance(candidate->Object().Position(), routePoint);
        if (distance > nearest) continue;
        nearest = distance;
        gate = candidate;
    }
    return gate;
}

bool BuildingSystem::TryFindNearestBreachableWall(const Vector3& from, PlacedBuilding*& defense) const
{
    defense = nullptr;
    float nearest = 0;
    for (PlacedBuilding* candidate : placedBuildings)
    {
        if (!candidate || !CanBeBreached(candidate->Kind()) || !candidate->IsComplete()) continue;
        const float distance = GroundDistance(candidate->Object().Position(), from);
        if (defense && distance >= nearest) continue;
        nearest = distance;
        defense = candidate;
    }
    return defense;
}

bool BuildingSystem::ApplyHostileBreachDamage(PlacedBuilding* defense, float amount, bool& destroyed)
{
    destroyed = false;
    if (!(amount > 0) || !Owns(defense) || !CanBeBreached(defense->Kind())) return false;

    destroyed = defense->Condition() - amount <= BrokenCondition;
    if (destroyed) Break(*defense);
    else defense->ApplyDamage(amount);
    game->RequestSave();
    return true;
}

void BuildingSystem::Break(PlacedBuilding& defense)
{
    const std::string name = ToLower(DisplayName(defense.Kind()));
    if (movingBuilding == &defense) Cancel();
    Remove(defense);
    if (game->Chronicle)
        game->Chronicle->Record("The Perimeter Was Breached", Fill("Attackers smashed through a {0}.", name),
                                ChronicleCategory::Frontier, true);
    game->Say(Fill("BREACH: attackers destroyed a {0}.", name));
}

int BuildingSystem::ApplyFrontierDamage(int territoryTier, int waveSize)
{
    std::vector<PlacedBuilding*> targets;
    for (const BuildingKind kind : {BuildingKind::WoodenWall, BuildingKind::SpikeTrap, BuildingKind::GuardTower})
        for (PlacedBuilding* building : FinishedBuildings(kind))
            if (building) targets.push_back(building);
    if (targets.empty()) return 0;

    const int hits = std::clamp(waveSize - 1 + territoryTier, 1, 6);
    const int start = territoryTier + std::max(0, waveSize - 1);
    int effective = 0;
    for (int hit = 0; hit < hits; ++hit)
    {
        PlacedBuilding& target = *targets[static_cast<std::size_t>(start + hit) % targets.size()];
        const int damage = 9 + 3 * territoryTier + (target.Kind() == BuildingKind::WoodenWall ? 3 : 0);
        if (target.ApplyDamage(static_cast<float>(damage))) ++effective;
    }
    if (effective > 0) game->RequestSave();
    return effective;
}

// ---- Mending

void BuildingSystem::GetRepairCost(const PlacedBuilding* building, int& woodCost, int& stoneCost)
{
    woodCost = stoneCost = 0;
    if (!IsDamagedDefense(building)) return;
    const int steps = CeilToInt((100 - building->Condition()) / 20);
    const BuildingKind kind = building->Kind();
    woodCost = steps * (kind == BuildingKind::GuardTower ? 3 : kind == BuildingKind::SpikeTrap ? 2 : 1);
    stoneCost = steps * (kind == BuildingKind::GuardTower ? 2 : kind == BuildingKind::SpikeTrap ? 1 : 0);
}

void BuildingSystem::GetAllDefenseRepairCost(int& woodCost, int& stoneCost) const
{
    woodCost = stoneCost = 0;
    for (const PlacedBuilding* building : placedBuildings)
    {
        int wood = 0, stone = 0;
        GetRepairCost(building, wood, stone);
        woodCost += wood;
        stoneCost += stone;
    }
}

bool BuildingSystem::TryRepair(PlacedBuilding* building, std::string& message)
{
    if (!Owns(building) || !building->IsComplete() || !IsDefense(building->Kind()))
        return Refuse(message, "Select a perimeter defense to repair.");
    const std::string name = DisplayName(building->Kind());
    int wood = 0, stone = 0;
    GetRepairCost(building, wood, stone);
    if (wood == 0 && stone == 0) return Refuse(message, "{0} is already at full condition.", name);
    if (!game->Inventory->Spend(wood, stone, 0, 0, 0))
        return Refuse(message, "Repairs need {0}.", PlacementRules::MaterialsText(wood, stone));

    building->SetCondition(100);
    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
    message = name + " restored to full condition.";
    return true;
}

bool BuildingSystem::TryRepairAllDefenses(std::string& message)
{
    std::vector<PlacedBuilding*> damaged;
    for (PlacedBuilding* building : placedBuildings)
        if (IsDamagedDefense(building)) damaged.push_back(building);
    if (damaged.empty()) return Refuse(message, "Every perimeter defense is already at full condition.");
    int wood = 0, stone = 0;
    GetAllDefenseRepairCost(wood, stone);
    if (!game->Inventory->Spend(wood, stone, 0, 0, 0))
        return Refuse(message, "Full perimeter repairs need {0}.", PlacementRules::MaterialsText(wood, stone));

    for (PlacedBuilding* building : damaged) building->SetCondition(100);
    if (game->Chronicle && damaged.size() > 2)
        game->Chronicle->Record("The Perimeter Restored",
                                Fill("{0} defenses were repaired before the next frontier attack.", damaged.size()),
                                ChronicleCategory::Building, true);
    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
    message = Fill("{0} defense{0:|s} restored for {1}.", damaged.size(), PlacementRules::MaterialsText(wood, stone));
    return true;
}
}
