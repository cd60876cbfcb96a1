#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/save/ResidentRelationshipSaveData.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The bonds between residents. Each pair that has shared a moment has one record of it, which outlives those who leave.
// Friends work faster side by side, and good or bad company shows in everybody's mood.
//
// By themselves residents who are free and near each other chat, help, celebrate or quarrel now and then; that stands
// in SocialMoments.cpp. A quarrel stays open until the two have made amends.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct VantrethSaveData;

// A row of the overview of all bonds.
struct ResidentRelationshipOverview
{
    std::string FirstName;
    std::string SecondName;
    float Bond = 0;
    float Tension = 0;
    int Compatibility = 0;
    std::string CompatibilityLabel;
    int Conversations = 0;
    int SharedMeals = 0;
    int Favors = 0;
    int Disagreements = 0;
    int Apologies = 0;
    int Rescues = 0;
    int Celebrations = 0;
    bool UnresolvedConflict = false;
    std::string LastMoment;
    int LastImpact = 0;
    std::int64_t LastInteractionUnix = 0;
};

class ResidentRelationshipSystem final : public Component
{
public:
    using Pair = ResidentRelationshipSaveData;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // ---- What two are to each other, whichever is named first. Strangers have no record, and asking makes none
    const Pair* Find(const SettlerAgent& first, const SettlerAgent& second) const;
    // Both 0..100.
    float GetBond(const SettlerAgent& first, const SettlerAgent& second) const;
    float GetTension(const SettlerAgent& first, const SettlerAgent& second) const;
    bool HasUnresolvedConflict(const SettlerAgent& first, const SettlerAgent& second) const;
    // 28..96, from tastes and character alone. Each sees the other a little differently.
    static int GetCompatibility(const SettlerAgent& first, const SettlerAgent& second);

    static std::string StageName(float bond);
    static std::string StateName(float bond, float tension, bool isConflict);
    static std::string CompatibilityLabel(int compatibility);

    // ---- With whom a resident spends its social time: the player's choice, or whoever suggests itself. Never somebody
    // who is away
    SettlerAgent* GetPartner(const SettlerAgent& selected) const;
    std::string GetSummary(const SettlerAgent& selected) const;
    // Those with whom it has quarrelled come first.
    bool CyclePartner(SettlerAgent& selected, std::string& message);

    // ---- What company does to a resident. Work and mood ask all the time
    float GetNearbyTeamworkMultiplier(const SettlerAgent& selected, float range) const;
    static int TeamworkBonusPercent(float bond);
    // Mood points, and a short phrase for them.
    float GetConnectionMoodModifier(const SettlerAgent& selected) const;
    std::string GetConnectionMoodReason(const SettlerAgent& selected) const;

    // ---- What happens between two. The gain is in points of the bond
    void RecordConversation(SettlerAgent& first, SettlerAgent& second, float gain);
    void RecordSharedMeal(SettlerAgent& first, SettlerAgent& second, float gain);
    void RecordCareGift(SettlerAgent& caredFor, SettlerAgent& partner, float gain);
    // One brought down what had struck the other. The threat is named in lower case. Either may be missing.
    void RecordRescue(SettlerAgent* rescuer, SettlerAgent* protectedResident, const std::string& threatName);
    void EstablishFamilyBond(SettlerAgent* parent, SettlerAgent* child, float upbringingBond);
    // With whom it has the oldest open quarrel of all who are here, or none.
    SettlerAgent* GetOpponent(const SettlerAgent& selected) const;
    // The player's wish that two residents make up.
    bool TryMendConflict(SettlerAgent& selected, SettlerAgent* other, std::string& message);

    // ---- For the colony's pages and tasks
    std::vector<ResidentRelationshipOverview> GetOverview() const;
    int ActiveConflictCount() const;
    int ResolvedConflictsLifetime() const;
    int StoryMomentCount() const;

private:
    // What a shared moment does to a pair.
    struct Moment
    {
        int Pair::*Counter;
        float Gain;
        float Relief;
        std::string Summary;
        int LeastImpact = 1;
    };
    // Where the records of the present residents are, by their places in the colony's list.
    struct Index
    {
        std::vector<const SettlerAgent*> Residents;
        // One row for each resident; -1 for strangers.
        std::vector<int> Pairs;
        // Also those with somebody who has left.
        std::vector<std::vector<int>> Own;
    };
    // How a resident stands with everybody it knows.
    struct Connections
    {
        float StrongestBond = 0;
        float HighestTension = 0;
        bool HasConflict = false;
        std::int64_t LastInteractionUnix = 0;
    };

    const Index& UpToDateIndex() const;
    void MakeIndex() const;
    int PlaceOf(const SettlerAgent& resident) const;
    Connections ConnectionsOf(const SettlerAgent& resident) const;

    Pair& GetOrCreate(const SettlerAgent& first, const SettlerAgent& second);
    static void SetLastMoment(Pair& pair, const std::string& summary, int impact);
    void Share(const SettlerAgent& first, const SettlerAgent& second, const Moment& moment);
    void TellMilestone(const SettlerAgent& first, const SettlerAgent& second, float oldBond, float newBond);
    // The founders' own bond grows along; for all others the story only looks again.
    void TellBondChange(const SettlerAgent& first, const SettlerAgent& second, float change);
    void EndMoment(const std::string& ambientUpdate);

    void BeginAmbientSocialMoment(SettlerAgent& first, SettlerAgent& second);
    void BeginAmbientConversation(SettlerAgent& first, SettlerAgent& second);
    void BeginFavor(SettlerAgent& first, SettlerAgent& second);
    void BeginCelebration(SettlerAgent& first, SettlerAgent& second);
    void BeginDisagreement(SettlerAgent& first, SettlerAgent& second);
    bool ResolveConflict(SettlerAgent& first, SettlerAgent& second, bool isPlayerGuided, std::string& message);

    Handle<VantrethGame> game;
    std::vector<Pair> pairs;
    mutable Index index;
    // In scaled game time.
    double nextAmbientSocialMoment = 0;
};
}
