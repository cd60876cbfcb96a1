/*
 * Carries out what the player does for a selected resident. The player's actions first turn away a
 * null selection and a resident on an expedition. Talks and shared meals then look up the partner
 * and run as a pair or alone; they check that the residents are free, and a meal takes its food
 * before needs, trust or memories change. A pair's bond goes to the relationship system and,
 * between two founders, to the game root as well. A completed talk, meal or gift ends in
 * CelebrateSocialAct, which announces it and asks for a save.
 */
#include "game/residents/SocialActions.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/residents/Activity.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/Lesson.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
// What half of a pair's common warmth gives.
constexpr float PairShare = 0.5f;

// Alone, a resident goes on facing the way it faces.
Vector3 Ahead(const SettlerAgent& resident) { return resident.Object().Position() + resident.Object().Forward(); }

// The plain sum of both multipliers; the bond formulas multiply it by PairShare, which makes it
// the average. Multipliers of 1.0 and 1.4 give 2.4, and half of that is 1.2.
float PairWarmth(const SettlerAgent& first, const SettlerAgent& second)
{
    return first.SocialBondMultiplier() + second.SocialBondMultiplier();
}

// The pair can act only when both are free, so the player is told the longer of the two waits.
int LongerCooldown(const SettlerAgent& first, const SettlerAgent& second)
{
    return std::max(first.SocialCooldownSeconds(), second.SocialCooldownSeconds());
}

using Meal = std::optional<MealExperience>;

// An empty meal means that no welfare system recorded it. These four helpers turn that case into
// neutral words or a zero bonus, so the acts need no branches of their own.
std::string NameOf(const Meal& meal, const char* otherwise) { return meal ? meal->Name : otherwise; }
// Carries its own trailing space, as QualityMark does, so that a pattern such as "{0}{1}" reads
// well with and without the mark.
const char* FavoriteMark(const Meal& meal) { return meal && meal->IsFavorite ? "favorite " : ""; }
std::string QualityMark(const Meal& meal) { return meal ? ToLower(meal->QualityName()) + " " : std::string(); }
float Fullness(const Meal& meal) { return meal ? meal->FullnessBonus : 0; }

// Called last in an act, after trust, memories and bond have changed, so that the quests are told
// about the finished state.
void CelebrateSocialAct(VantrethGame& game, const std::string& toast)
{
    if (game.Audio) game.Audio->PlaySocial();
    if (game.Quests) game.Quests->NotifyRelationshipChanged();
    game.Say(toast);
    game.RequestSave();
}

// Returns true when the caller has to stop, and has then already told the player why. It
// dereferences the resident, so callers test for null before it in the same condition.
bool SayIfAway(VantrethGame& game, const SettlerAgent& resident)
{
    // A captive stays selected.
    if (resident.IsOnExpedition()) game.Say(resident.DisplayName() + " is not in the colony.");
    return resident.IsOnExpedition();
}

// With a heart, if it is what it likes best.
Doing EatingOf(const Meal& meal) { return meal && meal->IsFavorite ? Doing::Relishing : Doing::Eating; }

// Null stands both for a missing relationship system and for a resident without a partner. A
// partner that is not null therefore proves that game.Relationships is set.
SettlerAgent* PartnerOf(VantrethGame& game, const SettlerAgent& resident)
{
    return game.Relationships ? game.Relationships->GetPartner(resident) : nullptr;
}

// Does nothing unless both are founders. The root's method of the same name neither tells the
// quests nor asks for a save; the acts do both afterwards through CelebrateSocialAct.
void GrowFounderBond(VantrethGame& game, const SettlerAgent& resident, const SettlerAgent& partner, float gain)
{
    if (game.Residents->IsFounder(&resident) && game.Residents->IsFounder(&partner)) game.GrowFounderBond(gain);
}

// Does not ask whether the resident is free, because TryTalk has done so. With a multiplier of
// 1.25 the trust gained is 4 * 1.25 = 5, and the toast shows it rounded.
void TalkAlone(VantrethGame& game, SettlerAgent& resident)
{
    const std::string& name = resident.DisplayName();
    const std::string topic = resident.FavoriteTopic();
    const float trust = 4 * resident.SocialBondMultiplier();

    resident.BeginSocial({Doing::Talking, "Talking about " + topic}, Ahead(resident), 3.5f, 16);
    resident.AddTrust(trust);
    resident.AddHappiness(5);
    resident.RecordMemory("Heard and Understood", Fill("Someone listened while {0} talked about {1}.", name, topic), 5);
    CelebrateSocialAct(game, Fill("You listened to {0} talk about {1}. Trust +{2}.", name, topic, RoundToInt(trust)));
}

// The selected resident speaks about its own favorite topic and the partner listens, which is why
// the two get different trust, happiness and memories. TryTalk has already checked that they may
// talk.
void TalkTogether(VantrethGame& game, SettlerAgent& resident, SettlerAgent& partner)
{
    const std::string& name = resident.DisplayName();
    const std::string& other = partner.DisplayName();
    const std::string topic = resident.FavoriteTopic();
    // In this method a shared topic only strengthens both memories to 7 and adds a remark to the
    // toast; the bond below comes from ConversationCompatibility.
    const bool isShared = resident.TopicPreferenceIndex() == partner.TopicPreferenceIndex();

    resident.BeginSocial({Doing::Chatting, Fill("Discussing {0} with {1}", topic, other)}, partner.Object().Position(),
                         3.5f, 18);
    partner.BeginSocial({Doing::Talking, Fill("Listening to {0} talk about {1}", name, topic)},
                        resident.Object().Position(), 3.5f, 18);
    resident.AddTrust(2);
    partner.AddTrust(1);
    resident.AddHappiness(4);
    partner.AddHappiness(3);
    resident.RecordMemory("A Talk with " + other, Fill("They shared thoughts about {0}.", topic), isShared ? 7 : 4);
    partner.RecordMemory("Listening to " + name, Fill("{0} opened up about {1}.", name, topic), isShared ? 7 : 3);

    // With a compatibility of 1 and multipliers of 1.0 and 1.2 this is 1 * 2.2 * 4 * 0.5 = 4.4.
    // The full value is recorded, and only the toast rounds it to 4.
    const float bond = resident.ConversationCompatibility(&partner) * PairWarmth(resident, partner) * 4 * PairShare;
    if (game.Relationships) game.Relationships->RecordConversation(resident, partner, bond);
    GrowFounderBond(game, resident, partner, bond);
    CelebrateSocialAct(game, Fill("{0} talked about {1} with {2}. {3}Bond +{4} • {5}.", name, topic, other,
                                  isShared ? "Shared interest! " : "", RoundToInt(bond),
                                  game.Relationships ? game.Relationships->GetSummary(resident) : ""));
}

void EatAlone(VantrethGame& game, SettlerAgent& resident)
{
    const std::string& name = resident.DisplayName();
    // Unlike a talk, a meal checks the cooldown here. It must come before the serving is taken, or
    // a refusal would cost food.
    if (!resident.CanSocialize())
        return game.Say(Fill("{0} is busy. Share a meal in {1}s.", name, resident.SocialCooldownSeconds()));
    Meal meal;
    bool prepared = false;
    // The last point at which the meal can be refused. From here on the food is gone, so the rest
    // has to run to the end.
    if (!SocialActions::TryServeAvailableMeal(game, &resident, 2, meal, prepared))
        return game.Say("A shared meal needs a prepared serving or 2 raw food.");

    const float trust = 7 * resident.SocialBondMultiplier();
    resident.BeginSocial({EatingOf(meal), Fill("Enjoying {0}{1}", FavoriteMark(meal), NameOf(meal, "meal"))},
                         Ahead(resident), 4.5f, 26);
    resident.AddTrust(trust);
    resident.AddHappiness(3);
    resident.AddHunger(48 + Fullness(meal));
    resident.AddEnergy(8);
    resident.RecordMemory("Comfort by the Fire", NameOf(meal, "A meal") + " made the colony feel like home.",
                          prepared ? 8 : 5);
    CelebrateSocialAct(game, Fill("{0} ate {1} {2}. Trust +{3}.", name, NameOf(meal, "a meal"),
                                  prepared ? "from the prepared pantry" : "from raw stores", RoundToInt(trust)));
}

// Feeds the pair from one source, then gives each its own dish, fullness and memory while the bond
// is worked out once for both.
void EatTogether(VantrethGame& game, SettlerAgent& resident, SettlerAgent& partner)
{
    const std::string& name = resident.DisplayName();
    const std::string& other = partner.DisplayName();
    if (!resident.CanSocialize() || !partner.CanSocialize())
        return game.Say(Fill("They are busy. Share a meal in {0}s.", LongerCooldown(resident, partner)));

    // Both eat from the pantry or both from raw stores.
    std::string ownServing, partnerServing;
    // Both servings are asked for before either is taken. With a single serving left the pantry
    // stays untouched and the pair needs 2 raw food instead, so nobody eats while the other goes
    // without.
    const bool prepared = game.Cooking && game.Cooking->HasEnoughServings(2);
    if (prepared)
    {
        game.Cooking->TryTakePreparedServing(resident.ComfortMeal(), ownServing);
        game.Cooking->TryTakePreparedServing(partner.ComfortMeal(), partnerServing);
    }
    else if (!game.Inventory->Spend(0, 0, 2, 0, 0))
        return game.Say("A shared meal needs 2 prepared servings or 2 raw food.");

    Meal ownMeal, partnerMeal;
    // Without a welfare system both meals stay empty: the texts say "a meal", there is no fullness
    // bonus and no favorite.
    if (game.Welfare)
    {
        ownMeal = game.Welfare->RecordMeal(resident, false, ownServing, prepared);
        partnerMeal = game.Welfare->RecordMeal(partner, false, partnerServing, prepared);
    }
    const std::string own = NameOf(ownMeal, "a meal");
    const std::string shared = NameOf(partnerMeal, "a meal");
    // Counts only if both eat their favorite. It lifts the memory value from 7 to 10 and adds the
    // remark to the toast.
    const bool isFavorite = ownMeal && partnerMeal && ownMeal->IsFavorite && partnerMeal->IsFavorite;

    resident.BeginSocial({EatingOf(ownMeal), Fill("Sharing {0} with {1}", own, other)}, partner.Object().Position(),
                         4.5f, 28);
    partner.BeginSocial(
        {EatingOf(partnerMeal), Fill("Sharing {0}{1} with {2}", FavoriteMark(partnerMeal), shared, name)},
        resident.Object().Position(), 4.5f, 28);
    for (SettlerAgent* eater : {&resident, &partner})
    {
        eater->AddTrust(3);
        eater->AddHappiness(2);
        // The meal must match its eater, since the dishes can differ: with bonuses of 6 and 0 the
        // selected resident gains 54 and the partner 48.
        eater->AddHunger(48 + Fullness(eater == &resident ? ownMeal : partnerMeal));
        eater->AddEnergy(8);
    }
    const int mood = isFavorite ? 10 : 7;
    resident.RecordMemory("A Meal with " + other, Fill("They shared {0} and an unhurried moment together.", own), mood);
    partner.RecordMemory("A Meal with " + name, Fill("They shared {0} and an unhurried moment together.", shared),
                         mood);

    // At a compatibility of 1 and two multipliers of 1 the bond is 2 * 7 * 0.5 = 7.
    const float bond = resident.MealCompatibility(&partner) * PairWarmth(resident, partner) * 7 * PairShare;
    if (game.Relationships) game.Relationships->RecordSharedMeal(resident, partner, bond);
    GrowFounderBond(game, resident, partner, bond);
    // Two dishes of the same name are mentioned once. The quality mark describes the selected
    // resident's dish.
    CelebrateSocialAct(game,
                       Fill("They shared {0}{1}{2} by the fire. {3}Bond +{4} • {5}.", QualityMark(ownMeal), own,
                            own == shared ? "" : " and " + shared, isFavorite ? "A favorite for both! " : "",
                            RoundToInt(bond), game.Relationships ? game.Relationships->GetSummary(resident) : ""));
}
}

// ---- Talking

bool SocialActions::CanUseTalkAction(Lesson lesson, bool selectedCanSocialize, bool partnerCanSocialize)
{
    // During the Trust lesson the cooldowns of both are ignored; in any other lesson one busy
    // resident is enough to refuse.
    return lesson == Lesson::Trust || (selectedCanSocialize && partnerCanSocialize);
}

void SocialActions::TryTalk(VantrethGame& game, SettlerAgent* selected)
{
    if (!selected || SayIfAway(game, *selected)) return;

    SettlerAgent* partner = PartnerOf(game, *selected);
    // A missing partner counts as free, so a resident alone is held back only by its own cooldown.
    if (!CanUseTalkAction(game.CurrentLesson(), selected->CanSocialize(), !partner || partner->CanSocialize()))
        return game.Say(partner
                            ? Fill("They need a little space. Talk again in {0}s.", LongerCooldown(*selected, *partner))
                            : Fill("{0} needs a little space. Talk again in {1}s.", selected->DisplayName(),
                                   selected->SocialCooldownSeconds()));

    if (partner) TalkTogether(game, *selected, *partner);
    else TalkAlone(game, *selected);
    // Reached only after a talk has taken place, so a refused attempt does not count for the
    // tutorial.
    if (game.Tutorial) game.Tutorial->NotifyDirectCareAction(selected);
}

// ---- Meals

bool SocialActions::TryServeAvailableMeal(VantrethGame& game, SettlerAgent* resident, int rawFallbackCost,
                                          Meal& experience, bool& prepared, std::optional<RationPolicy> served)
{
    // Both results are cleared before the first return, so a caller that reuses its variables
    // finds no earlier meal in them after a failure.
    experience.reset();
    prepared = false;
    if (!resident) return false;

    std::string meal;
    // The resident's comfort meal is passed to the pantry, and meal receives the name of the
    // serving. Raw food is spent only if this fails, so one call never uses both.
    prepared = game.Cooking && game.Cooking->TryTakePreparedServing(resident->ComfortMeal(), meal);
    if (!prepared && !game.Inventory->Spend(0, 0, rawFallbackCost, 0, 0)) return false;

    // Recording is not needed for success: without a welfare system the food is still used, the
    // method returns true and experience stays empty.
    if (game.Welfare) experience = game.Welfare->RecordMeal(*resident, false, meal, prepared, served);
    return true;
}

void SocialActions::TryShareMeal(VantrethGame& game, SettlerAgent* selected)
{
    if (!selected || SayIfAway(game, *selected)) return;

    if (SettlerAgent* partner = PartnerOf(game, *selected)) EatTogether(game, *selected, *partner);
    else EatAlone(game, *selected);
}

// Costs 1 raw food where a shared meal costs 2, and does not ask CanSocialize, so a cooldown does
// not hold up a gift.
void SocialActions::TryGiveFood(VantrethGame& game, SettlerAgent* selected)
{
    if (!selected || SayIfAway(game, *selected)) return;
    SettlerAgent& resident = *selected;
    const std::string& name = resident.DisplayName();
    Meal meal;
    bool prepared = false;
    if (!SocialActions::TryServeAvailableMeal(game, selected, 1, meal, prepared))
        return game.Say("You need a prepared serving or 1 raw food.");

    const std::string food = NameOf(meal, "food");
    const float trust = 6 * resident.SocialBondMultiplier();
    resident.BeginSocial({EatingOf(meal), Fill("Enjoying {0}{1}", FavoriteMark(meal), food)}, Ahead(resident), 2.5f, 8);
    resident.AddTrust(trust);
    resident.AddHappiness(2);
    resident.AddHunger(42 + Fullness(meal));
    resident.AddEnergy(4);
    resident.RecordMemory("A Gift of Food",
                          meal && meal->IsFavorite ? Fill("The colony remembered {0}'s love of {1}.", name, food)
                                                   : Fill("{0} received {1} when it was needed.", name, food),
                          prepared ? 7 : 4);

    // Stays 0 without a partner, and the toast then leaves out the bond. Two multipliers of 1 give
    // 2 * 2.5 * 0.5 = 2.5.
    float bond = 0;
    if (SettlerAgent* partner = PartnerOf(game, resident))
    {
        bond = PairWarmth(resident, *partner) * 2.5f * PairShare;
        game.Relationships->RecordCareGift(resident, *partner, bond);
        partner->AddTrust(0.5f);
        GrowFounderBond(game, resident, *partner, bond);
    }
    CelebrateSocialAct(game, Fill("{0} loved the {1}{2}. Trust +{3}{4}.", name, QualityMark(meal), food,
                                  RoundToInt(trust), bond > 0 ? Fill(" • Bond +{0}", RoundToInt(bond)) : ""));
    if (game.Tutorial) game.Tutorial->NotifyDirectCareAction(selected);
}

// ---- Company

void SocialActions::TryMendQuarrel(VantrethGame& game, SettlerAgent* selected)
{
    // The relationship system is used directly below, so without it the request ends silently
    // here.
    if (!selected || !game.Relationships || SayIfAway(game, *selected)) return;

    std::string message;
    // The outcome is not looked at, because message is what the player gets to read in either
    // case.
    game.Relationships->TryMendConflict(*selected, game.Relationships->GetOpponent(*selected), message);
    game.Say(message);
}

void SocialActions::CycleSocialPartner(VantrethGame& game, SettlerAgent* selected)
{
    if (!selected || !game.Relationships || SayIfAway(game, *selected)) return;

    SettlerAgent* partner = game.Relationships->GetPartner(*selected);
    std::string message;
    // An open quarrel with the current partner comes first: the same action then tries to mend it
    // and does not move on to another partner.
    if (partner && game.Relationships->HasUnresolvedConflict(*selected, *partner))
        game.Relationships->TryMendConflict(*selected, partner, message);
    else game.Relationships->CyclePartner(*selected, message);
    game.Say(message);
}
}
