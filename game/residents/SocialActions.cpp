#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

// How the player looks after a resident: talk, a shared meal, a gift of food, another partner. Everything is checked
// before anything changes, and each act ends in one toast.
namespace Vantreth
{
namespace
{
// The step of the tutorial that teaches to care for a resident.
constexpr int DirectCareStage = 5;
// What half of a pair's common warmth gives.
constexpr float PairShare = 0.5f;

// Alone, a resident goes on facing the way it faces.
Vector3 Ahead(const SettlerAgent& resident) { return resident.Object().Position() + resident.Object().Forward(); }

float PairWarmth(const SettlerAgent& first, const SettlerAgent& second)
{
    return first.SocialBondMultiplier() + second.SocialBondMultiplier();
}

int LongerCooldown(const SettlerAgent& first, const SettlerAgent& second)
{
    return std::max(first.SocialCooldownSeconds(), second.SocialCooldownSeconds());
}

using Meal = std::optional<MealExperience>;

std::string NameOf(const Meal& meal, const char* otherwise) { return meal ? meal->Name : otherwise; }
const char* FavoriteMark(const Meal& meal) { return meal && meal->IsFavorite ? "favorite " : ""; }
std::string QualityMark(const Meal& meal) { return meal ? ToLower(meal->QualityName()) + " " : std::string(); }
float Fullness(const Meal& meal) { return meal ? meal->FullnessBonus : 0; }
}

void VantrethGame::Say(const std::string& toast)
{
    if (Hud) Hud->ShowToast(toast);
}

void VantrethGame::CelebrateSocialAct(const std::string& toast)
{
    if (Audio) Audio->PlaySocial();
    if (Quests) Quests->NotifyRelationshipChanged();
    Say(toast);
    RequestSave();
}

bool VantrethGame::SayIfAway(const SettlerAgent& resident)
{
    // A captive stays selected.
    if (resident.IsOnExpedition()) Say(resident.DisplayName() + " is not in the colony.");
    return resident.IsOnExpedition();
}

SettlerAgent* VantrethGame::PartnerOf(const SettlerAgent& resident) const
{
    return Relationships ? Relationships->GetPartner(resident) : nullptr;
}

void VantrethGame::GrowFounderBond(const SettlerAgent& resident, const SettlerAgent& partner, float gain)
{
    if (IsFounder(&resident) && IsFounder(&partner)) founderBond = std::min(100.0f, founderBond + gain);
}

// ---- Talking

bool VantrethGame::CanUseTalkAction(int tutorialStage, bool selectedCanSocialize, bool partnerCanSocialize)
{
    return tutorialStage == DirectCareStage || (selectedCanSocialize && partnerCanSocialize);
}

void VantrethGame::TryTalk(SettlerAgent* selected)
{
    if (!selected || SayIfAway(*selected)) return;

    SettlerAgent* partner = PartnerOf(*selected);
    const int stage = Tutorial ? Tutorial->Stage() : BeginnerTutorialSystem::CompleteStage;
    if (!CanUseTalkAction(stage, selected->CanSocialize(), !partner || partner->CanSocialize()))
        return Say(partner ? Fill("They need a little space. Talk again in {0}s.", LongerCooldown(*selected, *partner))
                           : Fill("{0} needs a little space. Talk again in {1}s.", selected->DisplayName(),
                                  selected->SocialCooldownSeconds()));

    if (partner) TalkTogether(*selected, *partner);
    else TalkAlone(*selected);
    if (Tutorial) Tutorial->NotifyDirectCareAction(selected);
}

void VantrethGame::TalkAlone(SettlerAgent& resident)
{
    const std::string& name = resident.DisplayName();
    const std::string topic = resident.FavoriteTopic();
    const float trust = 4 * resident.SocialBondMultiplier();

    resident.BeginSocial("Talking about " + topic, Ahead(resident), 3.5f, 16);
    resident.AddTrust(trust);
    resident.AddHappiness(5);
    resident.RecordMemory("Heard and Understood", Fill("Someone listened while {0} talked about {1}.", name, topic), 5);
    CelebrateSocialAct(Fill("You listened to {0} talk about {1}. Trust +{2}.", name, topic, RoundToInt(trust)));
}

void VantrethGame::TalkTogether(SettlerAgent& resident, SettlerAgent& partner)
{
    const std::string& name = resident.DisplayName();
    const std::string& other = partner.DisplayName();
    const std::string topic = resident.FavoriteTopic();
    const bool isShared = resident.TopicPreferenceIndex() == partner.TopicPreferenceIndex();

    resident.BeginSocial(Fill("Discussing {0} with {1}", topic, other), partner.Object().Position(), 3.5f, 18);
    partner.BeginSocial(Fill("Listening to {0} talk about {1}", name, topic), resident.Object().Position(), 3.5f, 18);
    resident.AddTrust(2);
    partner.AddTrust(1);
    resident.AddHappiness(4);
    partner.AddHappiness(3);
    resident.RecordMemory("A Talk with " + other, Fill("They shared thoughts about {0}.", topic), isShared ? 7 : 4);
    partner.RecordMemory("Listening to " + name, Fill("{0} opened up about {1}.", name, topic), isShared ? 7 : 3);

    const float bond = resident.ConversationCompatibility(&partner) * PairWarmth(resident, partner) * 4 * PairShare;
    if (Relationships) Relationships->RecordConversation(resident, partner, bond);
    GrowFounderBond(resident, partner, bond);
    CelebrateSocialAct(Fill("{0} talked about {1} with {2}. {3}Bond +{4} • {5}.", name, topic, other,
                            isShared ? "Shared interest! " : "", RoundToInt(bond),
                            Relationships ? Relationships->GetSummary(resident) : ""));
}

// ---- Meals

bool VantrethGame::TryServeAvailableMeal(SettlerAgent* resident, int rawFallbackCost, Meal& experience, bool& prepared)
{
    experience.reset();
    prepared = false;
    if (!resident) return false;

    std::string meal;
    prepared = Cooking && Cooking->TryTakePreparedServing(resident->ComfortMeal(), meal);
    if (!prepared && !Inventory->Spend(0, 0, rawFallbackCost, 0, 0)) return false;

    if (Welfare) experience = Welfare->RecordMeal(*resident, false, meal, prepared);
    return true;
}

void VantrethGame::TryShareMeal(SettlerAgent* selected)
{
    if (!selected || SayIfAway(*selected)) return;

    if (SettlerAgent* partner = PartnerOf(*selected)) EatTogether(*selected, *partner);
    else EatAlone(*selected);
}

void VantrethGame::EatAlone(SettlerAgent& resident)
{
    const std::string& name = resident.DisplayName();
    if (!resident.CanSocialize())
        return Say(Fill("{0} is busy. Share a meal in {1}s.", name, resident.SocialCooldownSeconds()));
    Meal meal;
    bool prepared = false;
    if (!TryServeAvailableMeal(&resident, 2, meal, prepared))
        return Say("A shared meal needs a prepared serving or 2 raw food.");

    const float trust = 7 * resident.SocialBondMultiplier();
    resident.BeginSocial(Fill("Enjoying {0}{1}", FavoriteMark(meal), NameOf(meal, "meal")), Ahead(resident), 4.5f, 26);
    resident.AddTrust(trust);
    resident.AddHappiness(3);
    resident.AddHunger(48 + Fullness(meal));
    resident.AddEnergy(8);
    resident.RecordMemory("Comfort by the Fire", NameOf(meal, "A meal") + " made the colony feel like home.",
                          prepared ? 8 : 5);
    CelebrateSocialAct(Fill("{0} ate {1} {2}. Trust +{3}.", name, NameOf(meal, "a meal"),
                            prepared ? "from the prepared pantry" : "from raw stores", RoundToInt(trust)));
}

void VantrethGame::EatTogether(SettlerAgent& resident, SettlerAgent& partner)
{
    const std::string& name = resident.DisplayName();
    const std::string& other = partner.DisplayName();
    if (!resident.CanSocialize() || !partner.CanSocialize())
        return Say(Fill("They are busy. Share a meal in {0}s.", LongerCooldown(resident, partner)));

    // Both eat from the pantry or both from raw stores.
    std::string ownServing, partnerServing;
    const bool prepared = Cooking && Cooking->HasEnoughServings(2);
    if (prepared)
    {
        Cooking->TryTakePreparedServing(resident.ComfortMeal(), ownServing);
        Cooking->TryTakePreparedServing(partner.ComfortMeal(), partnerServing);
    }
    else if (!Inventory->Spend(0, 0, 2, 0, 0)) return Say("A shared meal needs 2 prepared servings or 2 raw food.");

    Meal ownMeal, partnerMeal;
    if (Welfare)
    {
        ownMeal = Welfare->RecordMeal(resident, false, ownServing, prepared);
        partnerMeal = Welfare->RecordMeal(partner, false, partnerServing, prepared);
    }
    const std::string own = NameOf(ownMeal, "a meal");
    const std::string shared = NameOf(partnerMeal, "a meal");
    const bool isFavorite = ownMeal && partnerMeal && ownMeal->IsFavorite && partnerMeal->IsFavorite;

    resident.BeginSocial(Fill("Sharing {0} with {1}", own, other), partner.Object().Position(), 4.5f, 28);
    partner.BeginSocial(Fill("Sharing {0}{1} with {2}", FavoriteMark(partnerMeal), shared, name),
                        resident.Object().Position(), 4.5f, 28);
    for (SettlerAgent* eater : {&resident, &partner})
    {
        eater->AddTrust(3);
        eater->AddHappiness(2);
        eater->AddHunger(48 + Fullness(eater == &resident ? ownMeal : partnerMeal));
        eater->AddEnergy(8);
    }
    const int mood = isFavorite ? 10 : 7;
    resident.RecordMemory("A Meal with " + other, Fill("They shared {0} and an unhurried moment together.", own), mood);
    partner.RecordMemory("A Meal with " + name, Fill("They shared {0} and an unhurried moment together.", shared),
                         mood);

    const float bond = resident.MealCompatibility(&partner) * PairWarmth(resident, partner) * 7 * PairShare;
    if (Relationships) Relationships->RecordSharedMeal(resident, partner, bond);
    GrowFounderBond(resident, partner, bond);
    CelebrateSocialAct(Fill("They shared {0}{1}{2} by the fire. {3}Bond +{4} • {5}.", QualityMark(ownMeal), own,
                            own == shared ? "" : " and " + shared, isFavorite ? "A favorite for both! " : "",
                            RoundToInt(bond), Relationships ? Relationships->GetSummary(resident) : ""));
}

void VantrethGame::TryGiveFood(SettlerAgent* selected)
{
    if (!selected || SayIfAway(*selected)) return;
    SettlerAgent& resident = *selected;
    const std::string& name = resident.DisplayName();
    Meal meal;
    bool prepared = false;
    if (!TryServeAvailableMeal(selected, 1, meal, prepared)) return Say("You need a prepared serving or 1 raw food.");

    const std::string food = NameOf(meal, "food");
    const float trust = 6 * resident.SocialBondMultiplier();
    resident.BeginSocial(Fill("Enjoying {0}{1}", FavoriteMark(meal), food), Ahead(resident), 2.5f, 8);
    resident.AddTrust(trust);
    resident.AddHappiness(2);
    resident.AddHunger(42 + Fullness(meal));
    resident.AddEnergy(4);
    resident.RecordMemory("A Gift of Food",
                          meal && meal->IsFavorite ? Fill("The colony remembered {0}'s love of {1}.", name, food)
                                                   : Fill("{0} received {1} when it was needed.", name, food),
                          prepared ? 7 : 4);

    float bond = 0;
    if (SettlerAgent* partner = PartnerOf(resident))
    {
        bond = PairWarmth(resident, *partner) * 2.5f * PairShare;
        Relationships->RecordCareGift(resident, *partner, bond);
        partner->AddTrust(0.5f);
        GrowFounderBond(resident, *partner, bond);
    }
    CelebrateSocialAct(Fill("{0} loved the {1}{2}. Trust +{3}{4}.", name, QualityMark(meal), food, RoundToInt(trust),
                            bond > 0 ? Fill(" • Bond +{0}", RoundToInt(bond)) : ""));
    if (Tutorial) Tutorial->NotifyDirectCareAction(selected);
}

// ---- Company

void VantrethGame::CycleSocialPartner(SettlerAgent* selected)
{
    if (!selected || !Relationships || SayIfAway(*selected)) return;

    SettlerAgent* partner = Relationships->GetPartner(*selected);
    std::string message;
    if (partner && Relationships->HasUnresolvedConflict(*selected, *partner))
        Relationships->TryMendConflict(*selected, message);
    else Relationships->CyclePartner(*selected, message);
    Say(message);
}
}
