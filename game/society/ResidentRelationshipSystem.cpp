#include "game/society/ResidentRelationshipSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/visitors/VisitorSpecialty.h"

#include <algorithm>
#include <map>
#include <utility>

namespace Vantreth
{
namespace
{
constexpr float Most = 100;
constexpr float FriendBond = 25;
// Company is fresh for so long, and afterwards missed from then on.
constexpr std::int64_t RecentSeconds = 600;
constexpr std::int64_t LonelySeconds = 1200;

using Pair = ResidentRelationshipSaveData;

// The same whoever is named first.
std::pair<std::string, std::string> KeyOf(const std::string& first, const std::string& second)
{
    return {std::min(first, second), std::max(first, second)};
}

template <class Value>
struct Step
{
    float From;
    Value Result;
};
template <class Value, std::size_t Count>
Value AtLeast(const Step<Value> (&steps)[Count], float value, Value otherwise)
{
    for (const Step<Value>& step : steps)
        if (value >= step.From) return step.Result;
    return otherwise;
}
}

void ResidentRelationshipSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    nextAmbientSocialMoment = Time::Scaled() + Random::Range(34.0f, 48.0f);
    pairs.clear();
    index = {};

    std::map<std::pair<std::string, std::string>, std::size_t> places;
    for (Pair pair : loaded.ResidentRelationships)
    {
        if (IsBlank(pair.FirstSettlerId) || IsBlank(pair.SecondSettlerId) ||
            pair.FirstSettlerId == pair.SecondSettlerId)
            continue;
        pair.Bond = std::clamp(pair.Bond, 0.0f, Most);
        pair.Tension = std::clamp(pair.Tension, 0.0f, Most);
        for (int Pair::*counter : {&Pair::Conversations, &Pair::SharedMeals, &Pair::Favors, &Pair::Disagreements,
                                   &Pair::Apologies, &Pair::Rescues, &Pair::Celebrations})
            pair.*counter = std::max(0, pair.*counter);
        pair.ConflictStartedUnix = std::max<std::int64_t>(0, pair.ConflictStartedUnix);
        // What happened under a clock that was ahead would stay recent.
        pair.LastInteractionUnix = std::clamp<std::int64_t>(pair.LastInteractionUnix, 0, Time::Utc());
        pair.LastImpact = std::clamp(pair.LastImpact, -20, 20);

        const auto [place, isNew] = places.try_emplace(KeyOf(pair.FirstSettlerId, pair.SecondSettlerId), pairs.size());
        if (isNew) pairs.push_back(std::move(pair));
        else pairs[place->second] = std::move(pair);
    }
}

void ResidentRelationshipSystem::Capture(VantrethSaveData& record) const { record.ResidentRelationships = pairs; }

// ---- Finding a pair. Every resident's pace and mood ask for it in every frame, so nothing here compares texts

const ResidentRelationshipSystem::Index& ResidentRelationshipSystem::UpToDateIndex() const
{
    const auto& residents = game->Settlers();
    if (!std::equal(residents.begin(), residents.end(), index.Residents.begin(), index.Residents.end(),
                    [](const Handle<SettlerAgent>& now, const SettlerAgent* then) { return now.Get() == then; }))
        MakeIndex();
    return index;
}

void ResidentRelationshipSystem::MakeIndex() const
{
    index = {};
    std::map<std::string, int> places;
    for (const SettlerAgent* resident : game->Settlers())
    {
        if (resident) places.try_emplace(resident->SettlerId(), static_cast<int>(index.Residents.size()));
        index.Residents.push_back(resident);
    }
    const std::size_t count = index.Residents.size();
    index.Pairs.assign(count * count, -1);
    index.Own.resize(count);
    for (std::size_t i = 0; i < pairs.size(); ++i)
    {
        const auto first = places.find(pairs[i].FirstSettlerId), second = places.find(pairs[i].SecondSettlerId);
        for (const auto& place : {first, second})
            if (place != places.end())
                index.Own[static_cast<std::size_t>(place->second)].push_back(static_cast<int>(i));
        if (first == places.end() || second == places.end()) continue;
        const auto a = static_cast<std::size_t>(first->second), b = static_cast<std::size_t>(second->second);
        index.Pairs[a * count + b] = index.Pairs[b * count + a] = static_cast<int>(i);
    }
}

int ResidentRelationshipSystem::PlaceOf(const SettlerAgent& resident) const
{
    if (!game) return -1;
    const auto& residents = UpToDateIndex().Residents;
    const auto place = std::find(residents.begin(), residents.end(), &resident);
    return place == residents.end() ? -1 : static_cast<int>(place - residents.begin());
}

const Pair* ResidentRelationshipSystem::Find(const SettlerAgent& first, const SettlerAgent& second) const
{
    const int a = PlaceOf(first), b = PlaceOf(second);
    if (a < 0 || b < 0) return nullptr;
    const int pair = index.Pairs[static_cast<std::size_t>(a) * index.Residents.size() + static_cast<std::size_t>(b)];
    return pair < 0 ? nullptr : &pairs[static_cast<std::size_t>(pair)];
}

Pair& ResidentRelationshipSystem::GetOrCreate(const SettlerAgent& first, const SettlerAgent& second)
{
    if (const Pair* known = Find(first, second)) return pairs[static_cast<std::size_t>(known - pairs.data())];
    Pair& pair = pairs.emplace_back();
    std::tie(pair.FirstSettlerId, pair.SecondSettlerId) = KeyOf(first.SettlerId(), second.SettlerId());
    index = {};
    return pair;
}

// ---- What two are to each other

float ResidentRelationshipSystem::GetBond(const SettlerAgent& first, const SettlerAgent& second) const
{
    const Pair* pair = Find(first, second);
    return pair ? pair->Bond : 0;
}
float ResidentRelationshipSystem::GetTension(const SettlerAgent& first, const SettlerAgent& second) const
{
    const Pair* pair = Find(first, second);
    return pair ? pair->Tension : 0;
}
bool ResidentRelationshipSystem::HasUnresolvedConflict(const SettlerAgent& first, const SettlerAgent& second) const
{
    const Pair* pair = Find(first, second);
    return pair && pair->UnresolvedConflict;
}

int ResidentRelationshipSystem::GetCompatibility(const SettlerAgent& first, const SettlerAgent& second)
{
    const int topics[] = {first.TopicPreferenceIndex(), second.TopicPreferenceIndex()};
    const int specialties[] = {SettlerAgent::SpecialtyFromSeed(first.AppearanceSeed()),
                               SettlerAgent::SpecialtyFromSeed(second.AppearanceSeed())};
    constexpr int Kind = static_cast<int>(VisitorSpecialty::Kindhearted);

    int compatibility = topics[0] == topics[1] ? 77 : topics[0] % 2 == topics[1] % 2 ? 61 : 49;
    compatibility += first.MealPreferenceIndex() == second.MealPreferenceIndex() ? 14 : -2;
    if (specialties[0] == specialties[1]) compatibility += 4;
    if (specialties[0] == Kind || specialties[1] == Kind) compatibility += 6;
    const std::uint32_t mixed = static_cast<std::uint32_t>(first.AppearanceSeed()) * 397u ^
                                static_cast<std::uint32_t>(second.AppearanceSeed()) * 7919u;
    compatibility += static_cast<int>((mixed & 0x7fffffffu) % 11u) - 5;
    return std::clamp(compatibility, 28, 96);
}

std::string ResidentRelationshipSystem::StageName(float bond)
{
    constexpr Step<const char*> Stages[] = {
        {75, "Kindred"}, {50, "Trusted"}, {FriendBond, "Friends"}, {10, "Acquainted"}};
    return AtLeast(Stages, bond, "New faces");
}

std::string ResidentRelationshipSystem::StateName(float bond, float tension, bool isConflict)
{
    if (isConflict) return "Conflict";
    return tension >= 42 ? "Strained" : tension >= 20 ? "Uneasy" : StageName(bond);
}

std::string ResidentRelationshipSystem::CompatibilityLabel(int compatibility)
{
    constexpr Step<const char*> Labels[] = {{82, "Natural fit"}, {66, "Easy company"}, {48, "Mixed rhythm"}};
    return AtLeast(Labels, static_cast<float>(compatibility), "Different outlooks");
}

// ---- The partner

SettlerAgent* ResidentRelationshipSystem::GetPartner(const SettlerAgent& selected) const
{
    if (!game || game->Settlers().size() < 2) return nullptr;
    const auto suits = [&](const SettlerAgent* other) {
        return other && other != &selected && !other->IsOnExpedition();
    };
    const auto& residents = game->Settlers();
    if (const std::string& chosen = selected.Record.SocialPartnerId; !chosen.empty())
        for (SettlerAgent* other : residents)
            if (suits(other) && other->SettlerId() == chosen) return other;
    // Founders stand first in the list, so the other one comes before everybody else.
    for (SettlerAgent* other : residents)
        if (suits(other)) return other;
    return nullptr;
}

std::string ResidentRelationshipSystem::GetSummary(const SettlerAgent& selected) const
{
    const SettlerAgent* partner = GetPartner(selected);
    if (!partner) return "No partner";
    const float bond = GetBond(selected, *partner);
    return Fill("{0} • {1} {2}%", partner->DisplayName(), StageName(bond), FloorToInt(bond));
}

bool ResidentRelationshipSystem::CyclePartner(SettlerAgent& selected, std::string& message)
{
    if (selected.IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", selected.DisplayName());
    if (!game || game->Settlers().size() < 2)
        return Refuse(message, "Another resident is needed before choosing a social partner.");

    const auto& residents = game->Settlers();
    const SettlerAgent* current = GetPartner(selected);
    const auto start = current ? std::find(residents.begin(), residents.end(), current) - residents.begin() : -1;
    SettlerAgent* next = nullptr;
    SettlerAgent* quarrelled = nullptr;
    for (std::ptrdiff_t step = 1; step <= std::ssize(residents); ++step)
    {
        SettlerAgent* other = residents[static_cast<std::size_t>((start + step) % std::ssize(residents))];
        if (!other || other == &selected || other->IsOnExpedition()) continue;
        if (!next) next = other;
        if (!quarrelled && other != current && HasUnresolvedConflict(selected, *other)) quarrelled = other;
    }
    if (quarrelled) next = quarrelled;
    if (!next) return Refuse(message, "No social partner is available.");

    selected.SetSocialPartner(next->SettlerId());
    message = Fill("{0} will now spend social time with {1}. Bond: {2}.", selected.DisplayName(), next->DisplayName(),
                   StageName(GetBond(selected, *next)));
    game->RequestSave();
    return true;
}

// ---- What company does to a resident

int ResidentRelationshipSystem::TeamworkBonusPercent(float bond)
{
    constexpr Step<int> Bonuses[] = {{75, 12}, {50, 8}, {FriendBond, 5}, {10, 2}};
    return AtLeast(Bonuses, bond, 0);
}

float ResidentRelationshipSystem::GetNearbyTeamworkMultiplier(const SettlerAgent& selected, float range) const
{
    const int own = PlaceOf(selected);
    if (own < 0) return 1;
    const std::size_t count = index.Residents.size();
    const int* const row = &index.Pairs[static_cast<std::size_t>(own) * count];
    const Vector3 place = selected.Object().Position();
    float best = 0;
    for (std::size_t i = 0; i < count; ++i)
    {
        // Strangers are no help, wherever they are.
        if (row[i] < 0) continue;
        const Pair& pair = pairs[static_cast<std::size_t>(row[i])];
        const float warmth = pair.Bond - 0.7f * pair.Tension;
        if (warmth <= best || index.Residents[i]->IsOnExpedition()) continue;
        const Vector3 way = index.Residents[i]->Object().Position() - place;
        if (glm::dot(way, way) <= range * range) best = warmth;
    }
    return 1 + static_cast<float>(TeamworkBonusPercent(best)) / 100;
}

ResidentRelationshipSystem::Connections ResidentRelationshipSystem::ConnectionsOf(const SettlerAgent& resident) const
{
    Connections all;
    const int place = PlaceOf(resident);
    if (place < 0) return all;
    for (const int i : index.Own[static_cast<std::size_t>(place)])
    {
        const Pair& pair = pairs[static_cast<std::size_t>(i)];
        all.StrongestBond = std::max(all.StrongestBond, pair.Bond);
        all.HighestTension = std::max(all.HighestTension, pair.Tension);
        all.HasConflict |= pair.UnresolvedConflict;
        all.LastInteractionUnix = std::max(all.LastInteractionUnix, pair.LastInteractionUnix);
    }
    return all;
}

float ResidentRelationshipSystem::GetConnectionMoodModifier(const SettlerAgent& selected) const
{
    const Connections all = ConnectionsOf(selected);
    if (all.HasConflict) return -6;
    if (all.LastInteractionUnix == 0) return -2;
    const std::int64_t alone = CappedTimeDifference(Time::Utc(), all.LastInteractionUnix);
    if (alone > RecentSeconds) return alone < LonelySeconds ? 0 : -2;
    constexpr Step<float> Comfort[] = {{50, 5}, {FriendBond, 4}, {10, 3}};
    return AtLeast(Comfort, all.StrongestBond, 2.0f) - 3 * Clamp01((all.HighestTension - 10) / 50);
}

std::string ResidentRelationshipSystem::GetConnectionMoodReason(const SettlerAgent& selected) const
{
    const Connections all = ConnectionsOf(selected);
    if (all.HasConflict) return "hurt by an unresolved disagreement";
    if (all.HighestTension >= 35) return "uneasy after recent friction";
    if (all.LastInteractionUnix == 0) return "wanting someone to talk to";
    const std::int64_t alone = CappedTimeDifference(Time::Utc(), all.LastInteractionUnix);
    if (alone <= RecentSeconds)
        return all.StrongestBond >= FriendBond ? "supported by a trusted friend" : "glad for recent company";
    return alone < LonelySeconds ? "" : "feeling socially isolated";
}

// ---- What happens between two

void ResidentRelationshipSystem::SetLastMoment(Pair& pair, const std::string& summary, int impact)
{
    pair.LastMoment = summary;
    pair.LastImpact = std::clamp(impact, -20, 20);
    pair.LastInteractionUnix = Time::Utc();
}

void ResidentRelationshipSystem::Share(const SettlerAgent& first, const SettlerAgent& second, const Moment& moment)
{
    Pair& pair = GetOrCreate(first, second);
    const float oldBond = pair.Bond;
    pair.*moment.Counter = CappedSum(pair.*moment.Counter, 1);
    pair.Bond = std::min(Most, pair.Bond + std::max(0.0f, moment.Gain));
    pair.Tension = std::max(0.0f, pair.Tension - moment.Relief);
    SetLastMoment(pair, moment.Summary, std::max(moment.LeastImpact, RoundToInt(moment.Gain)));
    TellMilestone(first, second, oldBond, pair.Bond);
    if (game) game->RequestSave();
}

void ResidentRelationshipSystem::TellMilestone(const SettlerAgent& first, const SettlerAgent& second, float oldBond,
                                               float newBond)
{
    const std::string stage = StageName(newBond);
    if (newBond < FriendBond || stage == StageName(oldBond) || !game || !game->Chronicle) return;
    const std::string names = first.DisplayName() + " and " + second.DisplayName();
    game->Chronicle->Record(
        names + ": " + stage,
        Fill("A growing history of conversations, meals, and shared hardship made {0} {1}.", names, ToLower(stage)),
        ChronicleCategory::Community, true);
}

void ResidentRelationshipSystem::TellBondChange(const SettlerAgent& first, const SettlerAgent& second, float change)
{
    if (game->Residents->IsFounder(&first) && game->Residents->IsFounder(&second)) game->AddFounderBond(change);
    else if (game->Quests) game->Quests->NotifyRelationshipChanged();
}

void ResidentRelationshipSystem::RecordConversation(SettlerAgent& first, SettlerAgent& second, float gain)
{
    Share(first, second, {&Pair::Conversations, gain, 1.5f, "Talked about " + first.FavoriteTopic()});
}

void ResidentRelationshipSystem::RecordSharedMeal(SettlerAgent& first, SettlerAgent& second, float gain)
{
    Share(first, second, {&Pair::SharedMeals, gain, 3, "Shared " + first.ComfortMeal()});
}

void ResidentRelationshipSystem::RecordCareGift(SettlerAgent& caredFor, SettlerAgent& partner, float gain)
{
    Share(caredFor, partner,
          {&Pair::Favors, gain, 2.5f,
           Fill("{0} helped set aside food for {1}", partner.DisplayName(), caredFor.DisplayName())});
}

void ResidentRelationshipSystem::RecordRescue(SettlerAgent* rescuer, SettlerAgent* protectedResident,
                                              const std::string& threatName)
{
    if (!game || !rescuer || !protectedResident || rescuer == protectedResident) return;
    SettlerAgent &hero = *rescuer, &saved = *protectedResident;
    const std::string &hers = hero.DisplayName(), &his = saved.DisplayName();
    const float gain = (hero.SocialBondMultiplier() + saved.SocialBondMultiplier()) * 5 * 0.5f;

    hero.RecordMemory("Defended " + his, Fill("{0} brought down {1} after it struck {2}.", hers, threatName, his), 9);
    saved.RecordMemory("Protected by " + hers, Fill("{0} brought down {1} after it struck.", hers, threatName), 12);
    saved.AddTrust(2);
    saved.AddHappiness(5);
    saved.AddSafety(18);
    saved.AddComfort(4);
    hero.AddSafety(5);
    Share(hero, saved, {&Pair::Rescues, gain, 10, Fill("{0} protected {1} from {2}", hers, his, threatName), 5});
    TellBondChange(hero, saved, gain);

    if (game->Chronicle)
        game->Chronicle->Record(Fill("{0} Protected {1}", hers, his),
                                Fill("{0} defeated {1} after it attacked {2}.", hers, threatName, his),
                                ChronicleCategory::Frontier, true);
    game->TellNews(Fill("{0} protected {1} from {2}. Their bond grew.", hers, his, threatName));
}

void ResidentRelationshipSystem::EstablishFamilyBond(SettlerAgent* parent, SettlerAgent* child, float upbringingBond)
{
    if (!parent || !child || parent == child) return;
    Pair& pair = GetOrCreate(*parent, *child);
    pair.Tension = 0;
    pair.UnresolvedConflict = false;
    pair.ConflictStartedUnix = 0;
    pair.Bond = std::max(pair.Bond, std::clamp(std::max(0.0f, upbringingBond) * 0.42f + 48, 48.0f, 92.0f));
    pair.Favors = CappedSum(pair.Favors, 1);
    SetLastMoment(pair, Fill("{0} helped raise {1}", parent->DisplayName(), child->DisplayName()), 10);
    if (game) game->RequestSave();
}

// ---- For the colony's pages and tasks

std::vector<ResidentRelationshipOverview> ResidentRelationshipSystem::GetOverview() const
{
    std::vector<ResidentRelationshipOverview> rows;
    if (!game) return rows;
    const auto find = [this](const std::string& id) -> const SettlerAgent* {
        for (const SettlerAgent* resident : game->Settlers())
            if (resident && resident->SettlerId() == id) return resident;
        return nullptr;
    };
    for (const Pair& pair : pairs)
    {
        const SettlerAgent *first = find(pair.FirstSettlerId), *second = find(pair.SecondSettlerId);
        if (!first || !second) continue;
        const int compatibility = GetCompatibility(*first, *second);
        rows.push_back({first->DisplayName(), second->DisplayName(), pair.Bond, pair.Tension, compatibility,
                        CompatibilityLabel(compatibility), pair.Conversations, pair.SharedMeals, pair.Favors,
                        pair.Disagreements, pair.Apologies, pair.Rescues, pair.Celebrations, pair.UnresolvedConflict,
                        pair.LastMoment, pair.LastImpact, pair.LastInteractionUnix});
    }
    std::ranges::sort(rows, std::greater(), [](const ResidentRelationshipOverview& row) {
        return std::pair(row.Bond, row.LastInteractionUnix);
    });
    return rows;
}

int ResidentRelationshipSystem::ActiveConflictCount() const
{
    return static_cast<int>(std::ranges::count_if(pairs, &Pair::UnresolvedConflict));
}

int ResidentRelationshipSystem::ResolvedConflictsLifetime() const
{
    int sum = 0;
    for (const Pair& pair : pairs) sum = CappedSum(sum, pair.Apologies);
    return sum;
}

int ResidentRelationshipSystem::StoryMomentCount() const
{
    int sum = 0;
    for (const Pair& pair : pairs)
        for (int Pair::*counter :
             {&Pair::Favors, &Pair::Disagreements, &Pair::Apologies, &Pair::Rescues, &Pair::Celebrations})
            sum = CappedSum(sum, pair.*counter);
    return sum;
}
}
