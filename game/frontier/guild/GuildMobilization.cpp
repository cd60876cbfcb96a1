#include "engine/text/Format.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/GuildTimes.h"
#include "game/root/VantrethGame.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

// Ordinary work of the colony counts for all camps, twelve minutes at a time. Only what is done meanwhile counts.
namespace Vantreth
{
namespace
{
constexpr int RewardEmbers = 8, RewardFavor = 15, RewardProgress = 8;
constexpr int ClaimsWorthTelling = 5;
// However high the beacon, no endeavour asks for more than at this level. That is six answered calls, and in its twelve
// minutes the aid board is sure to bring no more than six.
constexpr int HardestLevel = 8;

struct EndeavourRow
{
    const char* Name;
    const char* Description;
    // The amount of work grows with the beacon's level: by so much with each so many levels.
    int BaseTarget, Growth, Levels;
};
constexpr EndeavourRow Endeavours[] = {
    {"Timber Relief", "Gather wood through normal colony work.", 30, 10, 1},
    {"Stoneward Repairs", "Gather stone through normal colony work.", 20, 8, 1},
    {"Frontier Provisioning", "Hunt wildlife to provision nearby camps.", 3, 1, 1},
    {"Answer the Beacons", "Send supplies through the Guild Aid board.", 2, 1, 2},
};
}

void BeaconNetworkSystem::BeginGuildMobilization()
{
    guildMobilizationKind =
        ChosenPlace(Seed() + 13LL * guildMobilizationCycle, static_cast<int>(std::size(Endeavours)));
    const EndeavourRow& row = Endeavours[guildMobilizationKind];
    guildMobilizationTarget = row.BaseTarget + row.Growth * (std::min(beaconLevel, HardestLevel) / row.Levels);
    guildMobilizationStartValue = GuildMobilizationCounter();
    guildMobilizationRewardClaimed = false;
    guildMobilizationEndsUnix = Time::Utc() + GuildTimes::MobilizationSeconds;
}

void BeaconNetworkSystem::RefreshGuildMobilizationIfDue()
{
    GuildTimes::KeepWithin(GuildTimes::MobilizationSeconds, guildMobilizationEndsUnix);
    if (Time::Utc() < guildMobilizationEndsUnix) return;
    const std::int64_t periods = GuildTimes::PeriodsSince(guildMobilizationEndsUnix, GuildTimes::MobilizationSeconds);
    guildMobilizationCycle = CappedSum(guildMobilizationCycle, std::min(periods, GuildTimes::MostMissedPeriods));
    BeginGuildMobilization();
    game->RequestSave();
}

int BeaconNetworkSystem::GuildMobilizationCounter() const
{
    switch (guildMobilizationKind)
    {
    case 0: return game->WoodGatheredLifetime;
    case 1: return game->StoneGatheredLifetime;
    case 2: return game->WildlifeDefeatedLifetime;
    default: return guildAidContributions;
    }
}

std::string BeaconNetworkSystem::GuildMobilizationName() const { return Endeavours[guildMobilizationKind].Name; }
std::string BeaconNetworkSystem::GuildMobilizationDescription() const
{
    return Endeavours[guildMobilizationKind].Description;
}

int BeaconNetworkSystem::GuildMobilizationProgress() const
{
    return std::clamp(CappedSum(GuildMobilizationCounter(), -std::int64_t{guildMobilizationStartValue}), 0,
                      guildMobilizationTarget);
}

std::string BeaconNetworkSystem::GuildMobilizationCountdown() const
{
    return FormatShortCountdown(GuildTimes::SecondsUntil(guildMobilizationEndsUnix));
}

bool BeaconNetworkSystem::TryClaimGuildMobilization(std::string& message)
{
    if (!hasGuild) return Refuse(message, "Found a Beacon Guild before joining shared endeavours.");
    RefreshGuildMobilizationIfDue();
    if (guildMobilizationRewardClaimed)
        return Refuse(message, "This guild endeavour is complete. A new one begins in {0}.",
                      GuildMobilizationCountdown());
    if (!GuildMobilizationComplete())
        return Refuse(message, "{0}: {1}/{2}. {3}", GuildMobilizationName(), GuildMobilizationProgress(),
                      guildMobilizationTarget, GuildMobilizationDescription());

    guildMobilizationRewardClaimed = true;
    guildMobilizationsClaimed = CappedSum(guildMobilizationsClaimed, 1);
    GainFavor(RewardFavor);
    Gain(ResourceKind::Embers, RewardEmbers);
    AddBeaconProgress(RewardProgress);
    if (guildMobilizationsClaimed == 1 || guildMobilizationsClaimed % ClaimsWorthTelling == 0)
        Tell(guildMobilizationsClaimed == 1 ? "The Colony Pulled Together" : "A Reliable Beacon",
             Fill("Normal colony work completed {0} for {1}. {2} shared endeavour{2:|s} claimed.",
                  GuildMobilizationName(), guildName, guildMobilizationsClaimed));
    if (game->Audio) game->Audio->PlayReward();
    ReconcileQuests();
    game->RequestSave();
    message = Fill("Guild endeavour claimed: +{0} embers, +{1} favour, and +{2} Beacon progress.", RewardEmbers,
                   RewardFavor, RewardProgress);
    return true;
}
}
