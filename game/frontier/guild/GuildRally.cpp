#include "engine/text/Format.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/GuildTimes.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/sound/VantrethAudio.h"

// All camps hunt one beast of the frontier together, a quarter of an hour each.
namespace Vantreth
{
namespace
{
constexpr int BaseHealth = 650, HealthForEachLevel = 150;
constexpr int PowerForEachDamage = 5, LeastDamage = 30, MostDamage = 140;
// However high the beacon, the strongest colony wins within its quarter of an hour: it has time for twenty strikes.
constexpr int MostHealth = 19 * MostDamage;
constexpr int StrikeExperience = 5;
constexpr int RewardEmbers = 12, RewardIron = 4, RewardFood = 18, RewardFavor = 20, RewardProgress = 10;

constexpr const char* BeastNames[] = {"Ashmaw",        "The Pale Tusker", "Ironhide",
                                      "The Thornback", "Greyfang",        "The Hollow Stag"};
}

void BeaconNetworkSystem::RefreshGuildRallyIfDue()
{
    GuildTimes::KeepWithin(GuildTimes::RallySeconds, guildRallyEndsUnix);
    GuildTimes::KeepWithin(0, guildRallyLastStrikeUnix);
    if (Time::Utc() < guildRallyEndsUnix) return;
    // The next hunt begins when somebody looks, however long the last one has been over.
    guildRallyCycle = CappedSum(guildRallyCycle, 1);
    guildRallyDamage = 0;
    guildRallyLastStrikeUnix = 0;
    guildRallyRewardClaimed = false;
    guildRallyEndsUnix = Time::Utc() + GuildTimes::RallySeconds;
    game->RequestSave();
}

std::string BeaconNetworkSystem::GuildRallyName() const
{
    return BeastNames[ChosenPlace(Seed() + 7LL * guildRallyCycle, static_cast<int>(std::size(BeastNames)))];
}

int BeaconNetworkSystem::GuildRallyTarget() const
{
    return std::min(MostHealth, CappedSum(BaseHealth, std::int64_t{HealthForEachLevel} * beaconLevel));
}

std::string BeaconNetworkSystem::GuildRallyCountdown() const
{
    return FormatShortCountdown(GuildTimes::SecondsUntil(guildRallyEndsUnix));
}

std::int64_t BeaconNetworkSystem::GuildRallyStrikeCooldown() const
{
    return GuildTimes::SecondsUntil(CappedTimeSum(guildRallyLastStrikeUnix, GuildTimes::RallyStrikeCooldownSeconds));
}

bool BeaconNetworkSystem::TryGuildRally(std::string& message)
{
    if (!hasGuild) return Refuse(message, "Found a Beacon Guild before joining a rally hunt.");
    RefreshGuildRallyIfDue();
    if (!GuildRallyComplete()) return StrikeRallyBeast(message);
    if (guildRallyRewardClaimed)
        return Refuse(message, "{0} is defeated. A new guild hunt begins in {1}.", GuildRallyName(),
                      GuildRallyCountdown());

    guildRallyRewardClaimed = true;
    GainFavor(RewardFavor);
    Gain(ResourceKind::Embers, RewardEmbers);
    Gain(ResourceKind::Iron, RewardIron);
    Gain(ResourceKind::Food, RewardFood);
    AddBeaconProgress(RewardProgress);
    Tell(GuildRallyName() + " Defeated",
         Fill("The colony joined {0} rally strike{0:|s} and helped the Beacon Guild secure the frontier.",
              guildRallyContributions));
    if (game->Audio) game->Audio->PlayReward();
    ReconcileQuests();
    game->RequestSave();
    message = Fill("Guild rally reward claimed: {0} embers, {1} iron, {2} food, {3} favour, and {4} Beacon progress.",
                   RewardEmbers, RewardIron, RewardFood, RewardFavor, RewardProgress);
    return true;
}

bool BeaconNetworkSystem::StrikeRallyBeast(std::string& message)
{
    if (const std::int64_t seconds = GuildRallyStrikeCooldown(); seconds > 0)
        return Refuse(message, "The rally party regroups for {0}s.", seconds);

    const int damage = std::clamp(ColonyPower() / PowerForEachDamage, LeastDamage, MostDamage);
    guildRallyLastStrikeUnix = Time::Utc();
    guildRallyDamage = std::min(GuildRallyTarget(), CappedSum(guildRallyDamage, damage));
    guildRallyContributions = CappedSum(guildRallyContributions, 1);
    for (SettlerAgent* resident : game->Settlers())
        if (resident) resident->AddExperience(StrikeExperience);
    if (game->Audio) game->Audio->PlayCombat();
    ReconcileQuests();
    game->RequestSave();
    message = GuildRallyComplete()
                  ? Fill("The rally defeated {0}! Tap again to claim the guild reward.", GuildRallyName())
                  : Fill("Rally strike dealt {0} damage to {1}. {2}/{3} shared damage.", damage, GuildRallyName(),
                         guildRallyDamage, GuildRallyTarget());
    return true;
}
}
