#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <cstdint>
#include <string>
#include <vector>

// The beacon that joins the colony to a guild of other camps. The player founds the guild once; from then on whatever
// is done for it makes the beacon burn brighter, level by level. The other camps are a tale told by the world's seed
// and the clock: no network takes part.
//
// Three things go on side by side, each with a source file of its own: neighbours who call for help and send some
// (GuildAid), a beast that all camps hunt together (GuildRally), and an endeavour that ordinary work counts for
// (GuildMobilization). They keep to UTC and move on only when somebody looks: at a start, when the player acts, and
// when the interface calls the three refreshes.
namespace Vantreth
{
class VantrethGame;
enum class ResourceKind : int;
struct VantrethSaveData;

// A camp that asks for goods.
struct GuildAidProfile
{
    const char* CampName;
    const char* Story;
    ResourceKind Kind;
    int Amount;
    int FavorReward;
};

class BeaconNetworkSystem final : public Component
{
public:
    static constexpr int BeaconTarget = 100;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // ---- The guild and its beacon
    bool HasGuild() const { return hasGuild; }
    // Also before it is founded.
    const std::string& GuildName() const { return guildName; }
    int BeaconLevel() const { return beaconLevel; }
    // Towards the next level, below BeaconTarget.
    int BeaconProgress() const { return beaconProgress; }
    int GuildFavor() const { return guildFavor; }
    // Founds the guild, or gives the beacon some wood and stone.
    bool TryGuildAction(std::string& message);
    // What the colony is worth in a fight.
    int ColonyPower() const;

    static std::string CreateGuildName(int seed);
    static std::string FormatShortCountdown(std::int64_t seconds);

    // ---- Aid: three calls at a time, and supplies in return
    void RefreshGuildAidIfDue();
    const std::vector<GuildAidProfile>& AidRequests() const { return aidRequests; }
    bool IsAidSent(int requestIndex) const { return (guildAidFulfilledMask >> requestIndex & 1) != 0; }
    std::string AidRefreshCountdown() const;
    bool TrySendGuildAid(int requestIndex, std::string& message);
    // 0..3: the more favour, the more supplies.
    int NetworkTier() const;
    bool CanRequestGuildAid() const;
    std::string AidRequestCountdown() const;
    bool TryRequestGuildAid(std::string& message);
    // Calls answered over the colony's life.
    int GuildAidContributions() const { return guildAidContributions; }

    // ---- The rally hunt
    void RefreshGuildRallyIfDue();
    std::string GuildRallyName() const;
    int GuildRallyDamage() const { return guildRallyDamage; }
    int GuildRallyTarget() const;
    bool GuildRallyComplete() const { return guildRallyDamage >= GuildRallyTarget(); }
    bool GuildRallyRewardClaimed() const { return guildRallyRewardClaimed; }
    std::string GuildRallyCountdown() const;
    // Seconds until the colony can strike again.
    std::int64_t GuildRallyStrikeCooldown() const;
    // Strikes the beast, or takes the reward once it has fallen.
    bool TryGuildRally(std::string& message);
    // Strikes over the colony's life.
    int GuildRallyContributions() const { return guildRallyContributions; }

    // ---- The shared endeavour
    void RefreshGuildMobilizationIfDue();
    std::string GuildMobilizationName() const;
    std::string GuildMobilizationDescription() const;
    int GuildMobilizationProgress() const;
    int GuildMobilizationTarget() const { return guildMobilizationTarget; }
    bool GuildMobilizationComplete() const { return GuildMobilizationProgress() >= guildMobilizationTarget; }
    bool GuildMobilizationRewardClaimed() const { return guildMobilizationRewardClaimed; }
    std::string GuildMobilizationCountdown() const;
    bool TryClaimGuildMobilization(std::string& message);
    // Endeavours over the colony's life.
    int GuildMobilizationsClaimed() const { return guildMobilizationsClaimed; }

private:
    int Seed() const;
    void AddBeaconProgress(int amount);
    void RaiseBeaconLevel(const char* story);
    void GainFavor(int amount);
    void Gain(ResourceKind kind, int amount);
    void Tell(const std::string& title, const std::string& detail);
    // After what tasks may be waiting for.
    void ReconcileQuests();

    void GenerateAidRequests();
    bool Pay(const GuildAidProfile& request);
    bool StrikeRallyBeast(std::string& message);
    void BeginGuildMobilization();
    // The counter of the work that the endeavour is about.
    int GuildMobilizationCounter() const;

    Handle<VantrethGame> game;
    bool hasGuild = false;
    std::string guildName;
    int beaconLevel = 1;
    int beaconProgress = 0;
    int guildFavor = 0;

    // All times are seconds of UTC, and all cycles count what is over: with the seed they decide what comes.
    int guildAidCycle = 0;
    std::vector<GuildAidProfile> aidRequests;
    // A bit for each call that was answered.
    int guildAidFulfilledMask = 0;
    int guildAidContributions = 0;
    std::int64_t guildAidNextRefreshUnix = 0;
    std::int64_t guildAidRequestReadyUnix = 0;

    int guildRallyCycle = 0;
    int guildRallyDamage = 0;
    int guildRallyContributions = 0;
    std::int64_t guildRallyEndsUnix = 0;
    // 0 before the first strike at a beast.
    std::int64_t guildRallyLastStrikeUnix = 0;
    bool guildRallyRewardClaimed = false;

    int guildMobilizationCycle = 0;
    int guildMobilizationKind = 0;
    int guildMobilizationTarget = 1;
    int guildMobilizationStartValue = 0;
    std::int64_t guildMobilizationEndsUnix = 0;
    bool guildMobilizationRewardClaimed = false;
    int guildMobilizationsClaimed = 0;
};
}
