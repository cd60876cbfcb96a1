#include "game/society/ColonyAlertSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/surface/SeasonSystem.h"

#include <algorithm>
#include <tuple>

namespace Vantreth
{
namespace
{
using enum ColonyAlertSeverity;
using To = ColonyAlertDestination;

constexpr double RefreshSeconds = 0.75;
constexpr float LowNeed = 30;
constexpr int HousingStage = 2;
constexpr int StorageStage = 5;
constexpr int HearthStage = 10;

ColonyAlertSeverity CriticalIf(bool isCritical) { return isCritical ? Critical : Warning; }

PlacedBuilding* FirstOf(const BuildingSystem* town, BuildingKind kind)
{
    if (!town) return nullptr;
    const auto& all = town->FinishedBuildings(kind);
    return all.empty() ? nullptr : all.front();
}

bool AreDefensesDamaged(const VantrethGame& game)
{
    return game.Buildings && game.Buildings->DamagedDefenseCount() > 0;
}

std::string CareText(const SettlerAgent& resident)
{
    const std::string name =
        CutToLength(IsBlank(resident.DisplayName()) ? "RESIDENT" : ToUpper(Trim(resident.DisplayName())), 7);
    // A percentage helps only where health is the trouble.
    if (resident.Health() > SettlerAgent::PoorHealth) return name + "\nIS ILL";
    return Fill("{0}\nCARE {1}%", name, std::clamp(CeilToInt(resident.Health()), 0, 100));
}

bool HasFreeShelterBed(const VantrethGame& game)
{
    return game.Housing && std::ranges::any_of(game.Housing->Slots(), [](const ResidentHousingSlot& slot) {
               return slot.IsShelter && !slot.Occupant;
           });
}

std::string HowToGetWater(const VantrethGame& game)
{
    const ColonyHydrationSystem* wells = game.Hydration;
    if (!wells || !wells->AreAllWellsPaused()) return "Build and work a Well or keep clean water stored.";
    return Fill("The Water Well{0: is|s are} paused. Tap {0:it|one}, then RESUME WATER WELL.", wells->WellCount());
}
}

void ColonyAlertSystem::Configure(VantrethGame& owner)
{
    game = &owner;
    RefreshNow();
}

void ColonyAlertSystem::OnUpdate()
{
    if (!game || Time::Unscaled() < nextRefresh) return;
    nextRefresh = Time::Unscaled() + RefreshSeconds;
    RefreshNow();
}

void ColonyAlertSystem::RefreshNow()
{
    alerts.clear();
    if (!game) return;

    stage = ColonyProgression::CurrentStage(game);
    AddRaiders();
    AddFrontier();
    AddResidents();
    AddHousing();
    AddFamily();
    AddHearth();
    AddDefense();
    AddStorage();
    std::ranges::stable_sort(alerts, [](const ColonyAlertEntry& a, const ColonyAlertEntry& b) {
        return std::tie(b.Severity, a.Title) < std::tie(a.Severity, b.Title);
    });
}

// ---- Enemies

void ColonyAlertSystem::AddRaiders()
{
    if (const RaiderIncursionSystem* raiders = game->Raiders)
    {
        if (raiders->HasActiveThreat())
            alerts.push_back({"faction_attack", raiders->StatusName(),
                              Fill("{0}. Raid defense {1}. {2}", raiders->Countdown(), raiders->DefenseScore(),
                                   RaiderIncursionSystem::FactionTactics(raiders->CurrentFaction())),
                              "RALLY DEFENDERS", Critical, To::Beacon});
        else if (raiders->HasWarning())
            alerts.push_back({"faction_warning", "Enemy faction tracks found",
                              Fill("An AI faction incursion is expected in {0}. {1} defenses and ready residents.",
                                   raiders->Countdown(), AreDefensesDamaged(*game) ? "Repair" : "Build"),
                              "OPEN BEACON", Warning, To::Beacon});
    }
    else return;

    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || !resident->IsCaptured()) continue;
        alerts.push_back({"captive_" + resident->SettlerId(), resident->DisplayName() + " is being held captive",
                          Fill("{0} holds this resident. A rescue party needs {1} food and {2} wood.",
                               resident->CapturedByFactionName(), RaiderIncursionSystem::RescueFood,
                               RaiderIncursionSystem::RescueWood),
                          "ORGANIZE RESCUE", Critical, To::Beacon, resident});
        return;
    }
}

void ColonyAlertSystem::AddFrontier()
{
    const FrontierThreatSystem* threats = game->Threats;
    if (!threats) return;
    if (threats->HasActiveThreat())
        alerts.push_back({"frontier_active", "Predators inside the colony",
                          Fill("{0} dangerous animal{1} Predator defense {2}.", threats->HostileCount(),
                               threats->HostileCount() == 1 ? " remains." : "s remain.", threats->DefenseScore()),
                          "OPEN FRONTIER", Critical, To::Frontier});
    else if (threats->HasWarning())
        alerts.push_back({"frontier_warning", "Fresh tracks at the boundary",
                          Fill("A frontier attack is expected in {0}. Prepare residents and {1} defenses.",
                               threats->Countdown(), AreDefensesDamaged(*game) ? "repair" : "build"),
                          "PREPARE", Warning, To::Frontier});
}

// ---- People

void ColonyAlertSystem::AddResidents()
{
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || resident->IsOnExpedition()) continue;
        const float health = resident->Health();
        const float illness = resident->IllnessSeverity();
        if (resident->NeedsMedicalCare())
        {
            const std::string obstacle = game->Services ? game->Services->WhatBlocksCare(*resident) : "";
            alerts.push_back(
                {"health_" + resident->SettlerId(), resident->DisplayName() + " needs medical care",
                 Fill("Health {0}%  -  {1}. {2}", CeilToInt(health), resident->HealthCondition(),
                      obstacle.empty() ? "Their card offers bed rest, first aid, or Clinic treatment." : obstacle),
                 "VIEW & TREAT", CriticalIf(illness >= 70 || health <= 25), To::Resident, resident});
        }
        AddNeeds(*resident);
        AddCold(*resident);
    }
}

void ColonyAlertSystem::AddNeeds(SettlerAgent& resident)
{
    const float hunger = resident.Hunger(), thirst = resident.Thirst();
    const bool hasFood = game->Inventory->Get(ResourceKind::Food) > 0 ||
                         (game->Cooking && game->Cooking->TotalPreparedServings() > 0) ||
                         (game->Welfare && game->Welfare->IsHalfLeft());
    // Strict rations put the next meal off. Nobody lacks it before.
    const float mealtime = hasFood && game->Welfare ? game->Welfare->CurrentDefinition().MealThreshold : LowNeed;
    const bool isHungry = hunger <= std::min(mealtime, LowNeed), isThirsty = thirst <= LowNeed;
    if (!isHungry && !isThirsty) return;
    const bool needsFood = isHungry && (!isThirsty || hunger <= thirst);
    alerts.push_back({"need_" + resident.SettlerId(),
                      resident.DisplayName() + (needsFood ? " needs food" : " needs water"),
                      Fill("Food {0}%  -  Water {1}%. {2}", CeilToInt(hunger), CeilToInt(thirst),
                           !needsFood ? HowToGetWater(*game)
                           : hasFood  ? "Give Food or make sure stocked meals are reachable."
                                      : "Nothing is left to eat: hunt, or harvest a field."),
                      "VIEW RESIDENT", CriticalIf((needsFood ? hunger : thirst) <= 16), To::Resident, &resident});
}

void ColonyAlertSystem::AddCold(SettlerAgent& resident)
{
    if (resident.Warmth() > ColonyWarmthSystem::ColdWarmth) return;
    const bool canRest = game->Residents->IsResidentShelterHoused(&resident);
    const bool hasHearth = game->Warmth && game->Warmth->HearthCount() > 0;
    // People keep the home they have: whoever sleeps in a Bedroll would freeze beside any number of new Shelters.
    const bool canMove = !canRest && HasFreeShelterBed(*game);
    const bool mustBuild = !canRest && !canMove && stage > 1;
    const char* action = canMove ? "VIEW HOMES" : mustBuild ? "BUILD SHELTER" : "VIEW RESIDENT";
    const To remedy = canMove ? To::Homes : mustBuild ? To::BuildShelter : To::Resident;
    const char* guidance = canRest
                               ? "Select the resident and choose Rest in Shelter. Sheltered sleep restores safe warmth."
                           : canMove ? "A Shelter has a free bed. Among the homes, tap ASSIGN beside it."
                           : !hasHearth && stage < HearthStage
                               ? "Build and assign a Shelter first; residents recover warmth better indoors."
                               : "Provide shelter, a roof, and a fueled Colony Hearth.";
    alerts.push_back({"cold_" + resident.SettlerId(),
                      Fill("{0} is {1}", resident.DisplayName(), ToLower(resident.WarmthStatus())),
                      Fill("Warmth {0}%. {1}", CeilToInt(resident.Warmth()), guidance), action,
                      CriticalIf(resident.Warmth() <= 17), remedy, &resident});
}

void ColonyAlertSystem::AddHousing()
{
    const int count = game->Residents->UnhousedResidentCount();
    if (stage < HousingStage || count < 1) return;
    alerts.push_back({"housing", count == 1 ? "One resident has no bed" : Fill("{0} residents have no beds", count),
                      game->Residents->HousingSummary() +
                          ". Residents cannot sleep outdoors; build Shelters, or place Bedrolls close to them.",
                      "BUILD SHELTER", Warning, To::BuildShelter});
}

void ColonyAlertSystem::AddFamily()
{
    const FamilySystem* family = game->Family;
    if (!family || !family->HasYoungChild()) return;
    const float nutrition = family->ChildNutrition(), comfort = family->ChildComfort(),
                bond = family->ChildFamilyBond();
    if (std::min(nutrition, comfort) > 55 && bond > 45) return;
    const bool isInDanger = std::min({nutrition, comfort, bond}) <= 25;
    // In the pause after each moment of care its page could offer nothing.
    if (!isInDanger && family->CareCooldownRemaining() > 0) return;
    alerts.push_back({"family_care", family->ChildDisplayName() + " needs family care",
                      Fill("Nutrition {0}%  -  Comfort {1}%  -  family bond {2}%.", CeilToInt(nutrition),
                           CeilToInt(comfort), CeilToInt(bond)),
                      "OPEN FAMILY", CriticalIf(isInDanger), To::Family});
}

// ---- What stands, or should

void ColonyAlertSystem::AddHearth()
{
    const ColonyWarmthSystem* warmth = game->Warmth;
    if (!warmth) return;
    const bool isWinter = game->Seasons && game->Seasons->Current() == SeasonKind::Winter;
    const bool isCold = warmth->AverageResidentWarmth() < 55;
    if (!isWinter && !isCold) return;

    if (warmth->HearthCount() <= 0)
    {
        if (stage >= HearthStage)
            alerts.push_back({"hearth_missing", "The colony needs a source of warmth",
                              Fill("{0} makes shelter alone less reliable. Build a Colony Hearth before exposure "
                                   "spreads.",
                                   isWinter ? "Winter" : "Lasting cold"),
                              "BUILD HEARTH", CriticalIf(isCold), To::BuildHearth});
        return;
    }
    if (warmth->IsFueled()) return;
    PlacedBuilding* hearth = FirstOf(game->Buildings, BuildingKind::Hearth);
    alerts.push_back({"hearth_cold", "The Colony Hearth has gone cold",
                      Fill("Average warmth is {0}%. Stoking costs {1} wood.",
                           CeilToInt(warmth->AverageResidentWarmth()), warmth->FirewoodRequired()),
                      "VIEW HEARTH", CriticalIf(isCold), hearth ? To::Building : To::BuildHearth, nullptr, hearth});
}

void ColonyAlertSystem::AddDefense()
{
    const BuildingSystem* town = game->Buildings;
    const int count = town ? town->DamagedDefenseCount() : 0;
    if (count < 1) return;
    const auto& placed = town->PlacedBuildings();
    const auto damaged = std::ranges::find_if(placed, [](const PlacedBuilding* building) {
        return building && building->IsComplete() && BuildingSystem::IsDefense(building->Kind()) &&
               building->Condition() < PlacedBuilding::SoundCondition;
    });
    PlacedBuilding* building = damaged == placed.end() ? nullptr : damaged->Get();
    const float condition = town->AverageDefenseCondition();
    // Several are mended at once on the frontier's page.
    const bool isAlone = building && count == 1;
    alerts.push_back(
        {"defense_damage", count == 1 ? "A perimeter defense is damaged" : Fill("{0} defenses are damaged", count),
         Fill("Average defense condition {0}%. Repair damage before the next predator or faction attack.",
              CeilToInt(condition)),
         "VIEW DAMAGE", CriticalIf(condition <= 35), isAlone ? To::Building : To::Frontier, nullptr, building});
}

void ColonyAlertSystem::AddStorage()
{
    if (stage < StorageStage || !game->Buildings) return;
    PlacedBuilding* stockpile = FirstOf(game->Buildings, BuildingKind::Stockpile);
    const ColonyLogisticsSystem* storage = game->Logistics;
    if (!game->Buildings->HasBuilding(BuildingKind::Stockpile))
        alerts.push_back({"stockpile_missing", "Supplies have no organized storage",
                          "Build a Stockpile so residents can deliver gathered resources without leaving work "
                          "scattered across the settlement.",
                          "BUILD STOCKPILE", Notice, To::BuildStockpile});
    // Whoever drinks makes room for a cup. In a large town the warning would come and go all day.
    else if (storage && storage->TotalCapacity() - storage->TotalStored() < storage->TotalCapacity() / 1000.0)
    {
        const bool isPlanned = game->Buildings->HasPendingConstruction(BuildingKind::Stockpile);
        const bool canGrow = storage->CanAnyStockpileGrow();
        const bool isHeapedUp = storage->IsHeapedUp();
        alerts.push_back({"stockpile_full", "Organized storage is full",
                          Fill("{0}/{1} spaces are used. {2}", storage->TotalStored(), storage->TotalCapacity(),
                               isHeapedUp  ? "What people bring is laid beside the Stockpiles."
                               : isPlanned ? "The planned Stockpile makes room."
                               : canGrow   ? "Upgrade a Stockpile or build another before gathering more supplies."
                                           : "Build another Stockpile before gathering more supplies.") +
                              storage->WhatStillNeedsRoom(),
                          isPlanned ? "VIEW PLAN"
                          : canGrow ? "UPGRADE STORAGE"
                                    : "BUILD STOCKPILE",
                          isHeapedUp || isPlanned ? Notice : Warning,
                          isPlanned || !canGrow ? To::BuildStockpile : To::ManageStockpile, nullptr, stockpile});
    }
}

// ---- In few words

int ColonyAlertSystem::Count(ColonyAlertSeverity severity) const
{
    return static_cast<int>(std::ranges::count(alerts, severity, &ColonyAlertEntry::Severity));
}

std::string ColonyAlertSystem::Summary() const
{
    if (alerts.empty()) return "No urgent colony problems";
    const int critical = CriticalCount(), warnings = WarningCount();
    const int notices = static_cast<int>(alerts.size()) - critical - warnings;
    return (critical > 0 ? Fill("{0} critical  -  ", critical) : "") + Fill("{0} warning{0:|s}", warnings) +
           (notices > 0 ? Fill("  -  {0} notice{0:|s}", notices) : "");
}

std::string ColonyAlertSystem::CompactHudLabel(const ColonyAlertEntry* alert)
{
    if (!alert || IsBlank(alert->Key)) return "STATUS";
    if (alert->Key.starts_with("need_")) return alert->Title.ends_with("needs water") ? "WATER LOW" : "FOOD LOW";
    constexpr const char* Labels[][2] = {
        {"health_", "MEDICAL"},
        {"cold_", "TOO COLD"},
        {"housing", "NO BED"},
        {"family_care", "CHILD CARE"},
        {"hearth_", "HEARTH"},
        {"defense_damage", "REPAIR"},
        {"faction_", "ATTACK"},
        {"captive_", "CAPTURED"},
        {"frontier_", "PREDATOR"},
        {"stockpile_full", "STORAGE FULL"},
        {"stockpile_missing", "STORAGE"},
    };
    for (const auto& [key, label] : Labels)
        if (alert->Key.starts_with(key)) return label;
    return "ALERT";
}

std::string ColonyAlertSystem::CompactHudButtonText(const ColonyAlertEntry* alert, int additionalSamePriorityAlerts)
{
    if (!alert) return "STATUS\nOK";
    if (additionalSamePriorityAlerts > 0)
        return Fill("{0}\n+{1} MORE", CompactHudLabel(alert), additionalSamePriorityAlerts);
    if (const SettlerAgent* resident = alert->Resident; resident && alert->Key.starts_with("health_"))
        return CareText(*resident);
    return CompactHudLabel(alert) + "\nOPEN";
}
}
