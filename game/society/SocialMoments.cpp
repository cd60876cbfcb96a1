#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/residents/Activity.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/story/Lesson.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"
#include "game/sound/VantrethAudio.h"
#include "game/surface/VantrethAtmosphere.h"

#include <algorithm>
#include <cmath>

// What residents do with each other by themselves, and how a quarrel ends. Who meets whom follows from where they are,
// and what comes of it from how they feel and how well they get along.
namespace Vantreth
{
namespace
{
constexpr float MeetingDistance = 11;
// Who is already that much at odds has nothing new to quarrel about.
constexpr float QuarrelTensionLimit = 58;
constexpr float AwaitedQuarrelChance = 0.5f;

bool Chance(float share) { return Random::Range(0.0f, 1.0f) < share; }

float MeanWarmth(const SettlerAgent& first, const SettlerAgent& second)
{
    return (first.SocialBondMultiplier() + second.SocialBondMultiplier()) * 0.5f;
}

std::string Both(const SettlerAgent& first, const SettlerAgent& second)
{
    return first.DisplayName() + " and " + second.DisplayName();
}

float SquaredDistance(const SettlerAgent& first, const SettlerAgent& second)
{
    const Vector3 way = second.Object().Position() - first.Object().Position();
    return glm::dot(way, way);
}

struct Pause
{
    float Seconds;
    float Cooldown;
};
void Meet(SettlerAgent& first, const Activity& firstActivity, SettlerAgent& second, const Activity& secondActivity,
          Pause pause)
{
    first.BeginSocial(firstActivity, second.Object().Position(), pause.Seconds, pause.Cooldown);
    second.BeginSocial(secondActivity, first.Object().Position(), pause.Seconds, pause.Cooldown);
}

void RememberEachOther(SettlerAgent& first, SettlerAgent& second, const std::string& title, const std::string& detail,
                       int mood)
{
    first.RecordMemory(title + second.DisplayName(), detail, mood);
    second.RecordMemory(title + first.DisplayName(), detail, mood);
}

bool NeedsFavor(const SettlerAgent& resident)
{
    return resident.Health() < 68 || resident.Happiness() < 48 || resident.SocialNeed() < 42 ||
           resident.Comfort() < 38 || resident.Safety() < 36 || resident.IsIll();
}

float NeedScore(const SettlerAgent& resident)
{
    return (100 - resident.Health()) + (100 - resident.Happiness()) + 0.35f * (100 - resident.Comfort()) +
           0.7f * (100 - resident.SocialNeed()) + 0.35f * (100 - resident.Safety()) + (resident.IsIll() ? 35 : 0);
}

float QuarrelChance(const SettlerAgent& first, const SettlerAgent& second)
{
    float stress = 120;
    for (const SettlerAgent* resident : {&first, &second})
        stress += 0.2f * (100 - resident->Safety()) + 0.12f * (100 - resident->Comfort()) - resident->Happiness();
    const int compatibility = ResidentRelationshipSystem::GetCompatibility(first, second);
    return 0.025f + 0.11f * Clamp01(static_cast<float>(72 - compatibility) / 44) + 0.08f * Clamp01(stress / 120);
}
}

// ---- Who meets whom

void ResidentRelationshipSystem::OnUpdate()
{
    const double now = Time::Scaled();
    if (!game || now < nextAmbientSocialMoment) return;
    const auto waitFor = [&](float least, float most) { nextAmbientSocialMoment = now + Random::Range(least, most); };

    const auto& residents = game->Settlers();
    if (residents.size() < 2) return waitFor(90, 90);
    if (game->Threats && game->Threats->HasActiveThreat()) return waitFor(15, 24);
    if (game->Atmosphere && game->Atmosphere->IsNight()) return waitFor(30, 45);

    const auto isFree = [](const SettlerAgent* resident) { return resident && resident->CanJoinAmbientSocial(); };
    // Whoever has to make up goes before all others. In a large town two would hardly ever be the closest again.
    constexpr float Farthest = MeetingDistance * MeetingDistance;
    const auto closeness = [this](const SettlerAgent& one, const SettlerAgent& other) {
        const float distance = SquaredDistance(one, other);
        return distance < Farthest && HasUnresolvedConflict(one, other) ? distance - Farthest : distance;
    };
    SettlerAgent* first = nullptr;
    SettlerAgent* second = nullptr;
    float nearest = Farthest;
    const std::size_t count = residents.size();
    const auto start = static_cast<std::size_t>(Random::Range(0, static_cast<int>(count)));
    for (std::size_t i = 0; i < count; ++i)
    {
        SettlerAgent* candidate = residents[(start + i) % count];
        if (!isFree(candidate)) continue;
        const auto choose = [&](SettlerAgent* other, float distance) {
            first = candidate;
            second = other;
            nearest = distance;
        };
        // At the same distance partners come before all others.
        if (SettlerAgent* partner = GetPartner(*candidate); isFree(partner))
            if (const float distance = closeness(*candidate, *partner); distance <= nearest) choose(partner, distance);
        for (SettlerAgent* other : residents)
        {
            if (!other || other == candidate) continue;
            const float distance = closeness(*candidate, *other);
            if (distance < nearest && isFree(other)) choose(other, distance);
        }
    }
    if (!first) return waitFor(18, 28);
    waitFor(58, 88);
    BeginAmbientSocialMoment(*first, *second);
}

void ResidentRelationshipSystem::BeginAmbientSocialMoment(SettlerAgent& first, SettlerAgent& second)
{
    const Pair& pair = GetOrCreate(first, second);
    if (pair.UnresolvedConflict)
    {
        std::string message;
        if (Chance(0.24f)) ResolveConflict(first, second, false, message);
        else nextAmbientSocialMoment = Time::Scaled() + Random::Range(20.0f, 34.0f);
        return;
    }
    // A happy colony would keep the story waiting for hours.
    const QuestSystem* story = game->Quests;
    const bool isAwaited =
        story && !story->IsComplete() && ActiveConflictCount() == 0 &&
        Quests()[static_cast<std::size_t>(story->Stage())].Objective == QuestObjective::RelationshipRepair;
    const float quarrelChance = std::max(QuarrelChance(first, second), isAwaited ? AwaitedQuarrelChance : 0);
    const bool areFriendsInHighSpirits = pair.Bond >= 25 && first.Happiness() >= 72 && second.Happiness() >= 72;
    if (pair.Tension < QuarrelTensionLimit && Chance(quarrelChance)) BeginDisagreement(first, second);
    else if ((NeedsFavor(first) || NeedsFavor(second)) && Chance(0.52f)) BeginFavor(first, second);
    else if (areFriendsInHighSpirits && Chance(0.28f)) BeginCelebration(first, second);
    else BeginAmbientConversation(first, second);
}

void ResidentRelationshipSystem::EndMoment(const std::string& ambientUpdate)
{
    if (game->Audio) game->Audio->PlaySocial();
    if (!ambientUpdate.empty()) game->TellNews(ambientUpdate);
    game->RequestSave();
}

// ---- The moments

void ResidentRelationshipSystem::BeginAmbientConversation(SettlerAgent& first, SettlerAgent& second)
{
    const float oldBond = GetBond(first, second);
    const bool isShared = first.TopicPreferenceIndex() == second.TopicPreferenceIndex();
    const std::string topic = isShared || Chance(0.5f) ? first.FavoriteTopic() : second.FavoriteTopic();

    Meet(first, {Doing::Chatting, Fill("Chatting with {0} about {1}", second.DisplayName(), topic)}, second,
         {Doing::Chatting, Fill("Chatting with {0} about {1}", first.DisplayName(), topic)}, {4.4f, 34});
    for (SettlerAgent* resident : {&first, &second})
    {
        resident->AddHappiness(isShared ? 3 : 2);
        resident->AddTrust(0.5f);
    }
    const float gain = first.ConversationCompatibility(&second) * MeanWarmth(first, second) * 1.8f;
    RecordConversation(first, second, gain);
    TellBondChange(first, second, gain);

    const std::string stage = StageName(GetBond(first, second));
    const bool isNewStage = stage != StageName(oldBond);
    if (oldBond <= 0.01f || isNewStage)
        RememberEachOther(first, second,
                          !isNewStage          ? "An Easy Talk with "
                          : stage == "Trusted" ? "Trusted by "
                                               : stage + " with ",
                          Fill("A spontaneous conversation about {0} brought them closer.", topic), isShared ? 6 : 4);
    EndMoment(
        Fill("{0} paused to talk about {1}. Bond +{2}.", Both(first, second), topic, std::max(1, RoundToInt(gain))));
}

void ResidentRelationshipSystem::BeginFavor(SettlerAgent& first, SettlerAgent& second)
{
    const bool isFirstBetterOff = NeedScore(first) <= NeedScore(second);
    SettlerAgent& giver = isFirstBetterOff ? first : second;
    SettlerAgent& recipient = isFirstBetterOff ? second : first;
    const std::string &helper = giver.DisplayName(), &helped = recipient.DisplayName();
    const std::string deed = recipient.IsIll()            ? Fill("checked on {0}'s recovery", helped)
                             : recipient.Happiness() < 48 ? Fill("made time to listen to {0}", helped)
                                                          : Fill("helped {0} through a difficult day", helped);
    const float gain = MeanWarmth(giver, recipient) * 2.8f;

    Meet(giver, {Doing::Helping, "Helping " + helped}, recipient,
         {Doing::Confiding, "Talking things through with " + helper}, {4.6f, 36});
    giver.AddTrust(0.6f);
    giver.AddHappiness(2);
    recipient.AddTrust(1);
    recipient.AddHappiness(5);
    recipient.AddSocialNeed(12);
    recipient.AddComfort(5);
    recipient.AddSafety(4);
    giver.RecordMemory("A Favor for " + helped, Fill("{0} {1}.", helper, deed), 5);
    recipient.RecordMemory("Supported by " + helper, Fill("{0} noticed and {1}.", helper, deed), 7);
    Share(first, second, {&Pair::Favors, gain, 4, helper + " " + deed, 2});
    TellBondChange(first, second, gain);
    EndMoment(Fill("{0} {1}. Bond +{2}.", helper, deed, RoundToInt(gain)));
}

void ResidentRelationshipSystem::BeginCelebration(SettlerAgent& first, SettlerAgent& second)
{
    const float gain = MeanWarmth(first, second) * 2.2f;
    Meet(first, {Doing::Celebrating, "Celebrating with " + second.DisplayName()}, second,
         {Doing::Celebrating, "Celebrating with " + first.DisplayName()}, {4.8f, 38});
    for (SettlerAgent* resident : {&first, &second}) resident->AddHappiness(5);
    RememberEachOther(first, second, "A Hopeful Day with ",
                      "They celebrated a good day and the work that made it possible.", 7);
    Share(first, second, {&Pair::Celebrations, gain, 5, "Celebrated a hopeful day together", 2});
    TellBondChange(first, second, gain);
    EndMoment(Fill("{0} celebrated together. Bond +{1}.", Both(first, second), RoundToInt(gain)));
}

void ResidentRelationshipSystem::BeginDisagreement(SettlerAgent& first, SettlerAgent& second)
{
    const std::string topic = first.TopicPreferenceIndex() == second.TopicPreferenceIndex()
                                  ? "how the colony should spend its time"
                                  : first.FavoriteTopic() + " and " + second.FavoriteTopic();
    const float ease = Clamp01(static_cast<float>(GetCompatibility(first, second) - 28) / 64);
    const float loss = 4.2f - 2 * ease;

    Pair& pair = GetOrCreate(first, second);
    pair.Disagreements = CappedSum(pair.Disagreements, 1);
    pair.UnresolvedConflict = true;
    pair.ConflictStartedUnix = Time::Utc();
    pair.Bond = std::max(0.0f, pair.Bond - loss);
    pair.Tension = std::min(100.0f, pair.Tension + 22 - 10 * ease);
    SetLastMoment(pair, "Disagreed about " + topic, -std::max(2, RoundToInt(loss)));

    Meet(first, {Doing::Arguing, "Disagreeing with " + second.DisplayName()}, second,
         {Doing::Arguing, "Arguing with " + first.DisplayName()}, {4.8f, 42});
    for (SettlerAgent* resident : {&first, &second}) resident->AddHappiness(-4);
    RememberEachOther(first, second, "A Disagreement with ",
                      Fill("They left a difficult conversation about {0} unresolved.", topic), -7);
    if (game->Residents->IsFounder(&first) && game->Residents->IsFounder(&second)) game->AddFounderBond(-0.35f * loss);
    if (game->Chronicle)
        game->Chronicle->Record(Both(first, second) + " Disagreed",
                                Fill("A disagreement about {0} created tension. Select either one and tap the "
                                     "quarrel to mend it.",
                                     topic),
                                ChronicleCategory::Community, true);
    // In the lessons their cards have no button for it.
    game->Say(Fill("{0} disagreed. Bond -{1}.", Both(first, second), RoundToInt(loss)) +
              (game->CurrentLesson() == Lesson::Over ? " Select either one and tap the quarrel to mend it." : ""));
    if (game->Quests) game->Quests->NotifyRelationshipChanged();
    EndMoment({});
}

// ---- Making amends

bool ResidentRelationshipSystem::ResolveConflict(SettlerAgent& first, SettlerAgent& second, bool isPlayerGuided,
                                                 std::string& message)
{
    Pair& pair = GetOrCreate(first, second);
    if (!pair.UnresolvedConflict) return Refuse(message, "There is no unresolved conflict to mend.");
    pair.UnresolvedConflict = false;
    pair.ConflictStartedUnix = 0;
    const float relief = isPlayerGuided ? 42 : 28;
    const float gain = MeanWarmth(first, second) * (isPlayerGuided ? 4.5f : 2.8f);

    Meet(first, {Doing::Apologizing, "Making amends with " + second.DisplayName()}, second,
         {Doing::Forgiving, Fill("Accepting {0}'s apology", first.DisplayName())}, {5.2f, 38});
    for (SettlerAgent* resident : {&first, &second})
    {
        resident->AddHappiness(6);
        resident->AddComfort(5);
        resident->AddSafety(3);
        resident->AddTrust(1);
    }
    RememberEachOther(first, second, "Making Amends with ",
                      "They listened, apologized, and chose to keep building trust.", 9);
    Share(first, second,
          {&Pair::Apologies, gain, relief,
           isPlayerGuided ? "Made amends with the colony's encouragement" : "Found the courage to apologize", 3});
    if (game->Residents->IsFounder(&first) && game->Residents->IsFounder(&second)) game->AddFounderBond(gain);
    if (game->Chronicle)
        game->Chronicle->Record(
            Both(first, second) + " Made Amends",
            "A difficult moment became part of their shared history instead of silently disappearing.",
            ChronicleCategory::Community, true);
    if (game->Quests) game->Quests->NotifyRelationshipChanged();
    EndMoment({});
    message =
        Fill("{0} made amends. Tension -{1}, bond +{2}.", Both(first, second), RoundToInt(relief), RoundToInt(gain));
    return true;
}

SettlerAgent* ResidentRelationshipSystem::GetOpponent(const SettlerAgent& selected) const
{
    SettlerAgent* opponent = nullptr;
    std::int64_t oldest = 0;
    for (SettlerAgent* other : game->Settlers())
    {
        if (!other || other == &selected || other->IsOnExpedition()) continue;
        const Pair* pair = Find(selected, *other);
        if (!pair || !pair->UnresolvedConflict || (opponent && pair->ConflictStartedUnix >= oldest)) continue;
        opponent = other;
        oldest = pair->ConflictStartedUnix;
    }
    return opponent;
}

bool ResidentRelationshipSystem::TryMendConflict(SettlerAgent& selected, SettlerAgent* partner, std::string& message)
{
    if (selected.IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", selected.DisplayName());
    if (!partner) return Refuse(message, "Another resident is needed before a bond can be mended.");
    if (!HasUnresolvedConflict(selected, *partner))
        return Refuse(message, "{0} have no unresolved conflict.", Both(selected, *partner));
    if (!selected.CanSocialize() || !partner->CanSocialize())
        return Refuse(message, "They need a little time before making amends. Try again in {0}s.",
                      std::max(selected.SocialCooldownSeconds(), partner->SocialCooldownSeconds()));
    return ResolveConflict(selected, *partner, true, message);
}
}
