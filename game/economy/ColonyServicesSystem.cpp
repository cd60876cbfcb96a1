#include "game/economy/ColonyServicesSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/PresentResidents.h"
#include "game/economy/ProductionSystem.h"
#include "game/residents/Activity.h"
#include "game/residents/BedRest.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <optional>

namespace Vantreth
{
namespace
{
constexpr std::int64_t SupperCooldownSeconds = 180;
constexpr int RestFoodCost = ColonyServicesSystem::ShelterRestFoodCost;

constexpr float ClinicHealth = 48;
constexpr float FirstAidHealth = 30;
constexpr float ShelterRestHealth = ColonyServicesSystem::ShelterRestHealthRecovery;
constexpr float ClinicRestHealth = 16;

constexpr float WellFromHealth = 99.5f;
constexpr float LeastScoreForCare = 0.5f;

Vector3 Ahead(const SettlerAgent& resident) { return resident.Object().Position() + resident.Object().Forward(); }

// As it is told: what the cap of health leaves of it, whole.
int Restore(SettlerAgent& patient, float health)
{
    const float before = patient.Health();
    patient.RestoreHealth(health);
    return RoundToInt(patient.Health() - before);
}

bool HasMedicine(const ProductionSystem* production)
{
    return production && production->CraftedCount(CraftRecipeId::MedicinePack) > 0;
}

// How many percent of the illness the rest took away.
float Ease(SettlerAgent& patient) { return patient.IsIll() ? patient.ReceiveSupportedRest() : 0; }

// Whoever is ill may be in full health.
std::string HealthNews(int gained) { return gained > 0 ? Fill(" and recovered {0} health", gained) : ""; }

std::string SeverityNews(float reduction)
{
    return RoundToInt(reduction) > 0 ? Fill(" Illness severity fell by {0}%.", RoundToInt(reduction)) : "";
}

std::string RestAfterMeal(SettlerAgent& patient, int gained, float reduction)
{
    const std::string helped = gained > 0 ? Fill("recovered {0} health for", gained) : "ate";
    return Fill("{0} {1} {2} food and {3}.{4}", patient.DisplayName(), helped, RestFoodCost, SendToBed(patient),
                SeverityNews(reduction));
}
}

void ColonyServicesSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    communalSuppers = std::max(0, loaded.CommunalSuppers);
    patientsTreated = std::max(0, loaded.ClinicPatientsTreated);
    nextSupperUnix = std::max<std::int64_t>(0, loaded.NextCommunalSupperUnix);
}

void ColonyServicesSystem::Capture(VantrethSaveData& record) const
{
    record.CommunalSuppers = communalSuppers;
    record.ClinicPatientsTreated = patientsTreated;
    record.NextCommunalSupperUnix = nextSupperUnix;
}

bool ColonyServicesSystem::HasKitchen() const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::Kitchen);
}
bool ColonyServicesSystem::HasClinic() const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::Clinic);
}

void ColonyServicesSystem::Record(const std::string& title, const std::string& detail) const
{
    if (game->Chronicle) game->Chronicle->Record(title, detail, ChronicleCategory::Community, true);
}

// ---- The supper

bool ColonyServicesSystem::SupperReady() const
{
    // A longer wait comes from a clock that was set back since, and is over.
    const std::int64_t left = nextSupperUnix - Time::Utc();
    return HasKitchen() && (left <= 0 || left > SupperCooldownSeconds);
}

std::string ColonyServicesSystem::SupperCountdown() const
{
    const std::int64_t left = std::max<std::int64_t>(0, nextSupperUnix - Time::Utc());
    return Fill("{0:00}m {1:00}s", left / 60 % 60, left % 60);
}

int ColonyServicesSystem::SupperServingCost() const
{
    int count = 0;
    ForEachPresent(game, [&](const SettlerAgent&) { ++count; });
    return std::max(1, count);
}

bool ColonyServicesSystem::TryHostSupper(std::string& message)
{
    if (!HasKitchen()) return Refuse(message, "Build a Kitchen before preparing a communal supper.");
    if (!SupperReady()) return Refuse(message, "The Kitchen can host another supper in {0}.", SupperCountdown());
    bool isAnybodyHere = false;
    ForEachPresent(game, [&](const SettlerAgent&) { isAnybodyHere = true; });
    if (!isAnybodyHere) return Refuse(message, "Nobody is here to eat.");
    const int cost = SupperServingCost();
    CookingSystem* const kitchen = game->Cooking;
    if (!kitchen || !kitchen->HasEnoughServings(cost))
        return Refuse(message, "A communal supper needs {0} prepared servings. The Kitchen pantry has {1}.", cost,
                      kitchen ? kitchen->TotalPreparedServings() : 0);

    const bool hasTable = game->Buildings->HasFunctionalDiningTable();
    int eaters = 0, favorites = 0;
    ForEachPresent(game, [&](SettlerAgent& resident) {
        std::string serving;
        kitchen->TryTakePreparedServing(resident.ComfortMeal(), serving);
        std::optional<MealExperience> meal;
        if (game->Welfare) meal = game->Welfare->RecordMeal(resident, true, serving, true);
        const bool isFavorite = meal && meal->IsFavorite;
        resident.AddHunger(32 + (meal ? meal->FullnessBonus : 0));
        resident.AddHappiness(4);
        resident.AddTrust(2 * resident.SocialBondMultiplier());
        resident.BeginSocial({isFavorite ? Doing::Relishing : Doing::Eating,
                              meal ? Fill("Sharing {0}{1} at a colony feast", isFavorite ? "favorite " : "", meal->Name)
                                   : "Sharing a communal supper"},
                             WorldGrid::CenterWorld(), 5, 8);
        ++eaters;
        favorites += isFavorite;
    });

    game->AddFounderBond(6);
    communalSuppers = CappedSum(communalSuppers, 1);
    nextSupperUnix = Time::Utc() + SupperCooldownSeconds;
    if (game->Chronicle)
        game->Chronicle->Record(
            "Supper by the Hearth",
            Fill("{0} resident{0:|s} shared resident-cooked dishes and stories together. {1} received a "
                 "favorite comfort meal.{2}",
                 eaters, favorites, hasTable ? " The colony gathered around a proper indoor table." : ""),
            ChronicleCategory::Family, true);
    if (game->Audio) game->Audio->PlaySocial();
    if (game->Quests) game->Quests->ReconcileProgress();
    game->RequestSave();

    message = Fill("A feast of resident-cooked dishes was served to {0} resident{0:|s}", eaters);
    if (favorites > 0) message += Fill("; {0} favorite meal{0:|s}", favorites);
    if (hasTable) message += "; table comfort bonus active";
    message += ". Comfort and social need restored, trust +2, settler bond +6.";
    return true;
}

// ---- Who needs care

int ColonyServicesSystem::IllResidentCount() const
{
    int count = 0;
    ForEachPresent(game, [&](const SettlerAgent& resident) { count += resident.IsIll(); });
    return count;
}

SettlerAgent* ColonyServicesSystem::FindMostInjured() const
{
    SettlerAgent* found = nullptr;
    float highest = LeastScoreForCare;
    ForEachPresent(game, [&](SettlerAgent& resident) {
        // Any illness comes before any injury.
        const float illness = resident.IsIll() ? resident.IllnessSeverity() + 120 : 0;
        const float score = illness + (100 - resident.Health());
        if (!(score > highest)) return;
        highest = score;
        found = &resident;
    });
    return found;
}

bool ColonyServicesSystem::TryFindPatient(const char* withoutClinic, SettlerAgent*& patient, std::string& message) const
{
    if (!HasClinic()) return Refuse(message, "{0}", withoutClinic);
    patient = FindMostInjured();
    return patient || Refuse(message, "Every resident is already at full health.");
}

// ---- Care

bool ColonyServicesSystem::TryTreatMostInjured(std::string& message)
{
    SettlerAgent* patient = nullptr;
    return TryFindPatient("Build a Clinic before treating serious injuries.", patient, message) &&
           TryTreatResident(patient, message);
}

bool ColonyServicesSystem::TryTreatResident(SettlerAgent* patient, std::string& message)
{
    if (!game || !patient || patient->IsOnExpedition())
        return Refuse(message, "Select an available resident before choosing treatment.");
    if (patient->Health() >= WellFromHealth && !patient->IsIll())
        return Refuse(message, "{0} is already healthy.", patient->DisplayName());
    if (!game->Production || !game->Production->TrySpendCrafted(CraftRecipeId::MedicinePack, 1))
        return TryProvideShelterRecovery(patient, message);

    if (HasClinic()) TreatInClinic(*patient, message);
    else GiveFirstAid(*patient, message);
    game->RequestSave();
    return true;
}

void ColonyServicesSystem::TreatInClinic(SettlerAgent& patient, std::string& message)
{
    const std::string& name = patient.DisplayName();
    std::string illness;
    const bool isCured = patient.ApplyClinicTreatment(illness);
    illness = ToLower(illness);
    const int gained = Restore(patient, ClinicHealth);
    patient.AddHappiness(6);
    if (!IsBoundForBed(patient))
        patient.BeginSocial({Doing::Other, "Receiving clinic treatment"}, Ahead(patient), 7, 10);
    patientsTreated = CappedSum(patientsTreated, 1);

    const std::string restored = Fill("restored {0} health", gained);
    Record(name + " Treated",
           Fill("The Clinic {0} with a medicine pack.", !isCured     ? restored
                                                        : gained > 0 ? Fill("cured the {0} and {1}", illness, restored)
                                                                     : "cured the " + illness));
    if (game->Audio) game->Audio->PlaySocial();
    if (game->Quests) game->Quests->ReconcileProgress();
    if (!isCured) message = Fill("{0} received clinic treatment{1}.", name, HealthNews(gained));
    else
        message =
            Fill("{0}'s {1} was cured.", name, illness) + (gained > 0 ? Fill(" Recovered {0} health.", gained) : "");
}

void ColonyServicesSystem::GiveFirstAid(SettlerAgent& patient, std::string& message)
{
    const std::string& name = patient.DisplayName();
    const float reduction = Ease(patient);
    const int gained = Restore(patient, FirstAidHealth);
    patient.AddHappiness(3);
    if (!IsBoundForBed(patient)) patient.BeginSocial({Doing::Other, "Receiving first aid"}, Ahead(patient), 5, 7);

    Record("First Aid for " + name,
           Fill("{0} received field first aid{1}.{2}", name, HealthNews(gained), SeverityNews(reduction)));
    if (game->Audio) game->Audio->PlaySocial();
    message =
        Fill("{0} received first aid{1}.{2}", name, HealthNews(gained), gained > 0 ? "" : SeverityNews(reduction));
}

bool ColonyServicesSystem::TryProvideShelterRecovery(SettlerAgent* patient, std::string& message)
{
    if (!game || !patient) return Refuse(message, "Select an available resident before choosing treatment.");
    const std::string& name = patient->DisplayName();
    if (!game->Residents->IsResidentHoused(patient))
        return Refuse(message,
                      "{0} needs an assigned shelter bed for basic recovery, or 1 medicine pack for field treatment.",
                      name);
    if (!game->Inventory->Spend(0, 0, RestFoodCost, 0, 0))
        return Refuse(message, "Shelter recovery for {0} needs {1} food.", name, RestFoodCost);

    const float reduction = Ease(*patient);
    const int gained = Restore(*patient, ShelterRestHealth);
    patient->AddEnergy(16);
    patient->AddHappiness(2);
    Record("Shelter Rest for " + name, Fill("{0} received food, warmth, and basic wound care at an assigned bed{1}.",
                                            name, gained > 0 ? Fill(", recovering {0} health", gained) : ""));
    game->RequestSave();
    message = RestAfterMeal(*patient, gained, reduction);
    return true;
}

bool ColonyServicesSystem::TryRestMostInjured(std::string& message)
{
    SettlerAgent* patient = nullptr;
    if (!TryFindPatient("Build a Clinic before assigning medical rest.", patient, message)) return false;
    if (!game->Inventory->Spend(0, 0, RestFoodCost, 0, 0))
        return Refuse(message, "Supported clinic rest needs 2 food.");

    const float reduction = Ease(*patient);
    const int gained = Restore(*patient, ClinicRestHealth);
    patient->AddEnergy(28);
    game->RequestSave();
    message = RestAfterMeal(*patient, gained, reduction);
    return true;
}

// ---- What the player reads before choosing

std::string ColonyServicesSystem::WhatBlocksCare(const SettlerAgent& patient) const
{
    if (HasMedicine(game->Production)) return "";
    if (!game->Residents->IsResidentHoused(&patient))
        return "Care is blocked: assign a shelter bed or craft 1 medicine pack.";
    if (!game->Inventory->CanAfford(0, 0, RestFoodCost, 0, 0))
        return Fill("Care is blocked: bed recovery needs {0} food, or craft 1 medicine pack.", RestFoodCost);
    return "";
}

std::string ColonyServicesSystem::ResidentCareActionHint(const SettlerAgent* patient) const
{
    if (!patient || !game) return "CARE - SELECT AN INJURED RESIDENT";
    if (const std::string obstacle = WhatBlocksCare(*patient); !obstacle.empty()) return obstacle;
    if (!HasMedicine(game->Production))
        return Fill("Tap REST IN BED below: {0} food restores up to {1} health.", RestFoodCost,
                    RoundToInt(ShelterRestHealth));
    return HasClinic() ? "Tap CLINIC TREATMENT below: 1 medicine restores up to 48 health."
                       : "Tap FIRST AID below: 1 medicine restores up to 30 health.";
}

std::string ColonyServicesSystem::ResidentCarePrompt(const SettlerAgent* patient) const
{
    if (!patient) return "Select an injured resident to see available care.";
    return Fill("{0} has {1}% health. {2}", patient->DisplayName(), CeilToInt(patient->Health()),
                ResidentCareActionHint(patient));
}
}
