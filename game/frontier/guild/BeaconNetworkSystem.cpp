/*
 * Keeps the state of the colony's guild and its beacon between loading and saving, and carries out
 * what the player gives to it. Configure must come first, since the other steps reach stock,
 * chronicle and sound through the game it stores. Contributions and shared work fill the same
 * progress, and a full one raises the beacon's level, which pays embers and is told in the
 * chronicle. The colony's power is worked out afresh from its people, buildings, stock and crafts
 * whenever it is asked for.
 */
#include "game/frontier/guild/BeaconNetworkSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/guild/GuildTimes.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
constexpr int FoundingWood = 20, FoundingStone = 5;
constexpr int ContributionWood = 10, ContributionStone = 4;
constexpr int ContributionProgress = 10;
constexpr int LevelEmbers = 8;
// As much as a single settler counts for in ColonyPower.
constexpr int LeastPower = 12;

// The seed picks a place in this list, so a new order or length can give another name to a colony
// whose record holds none.
constexpr const char* GuildNames[] = {"Dawnward", "Northstar", "Hearthfire", "Greenwatch"};
}

// ---- Loading and saving

void BeaconNetworkSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    const auto positive = [](int value) { return std::max(value, 0); };
    // What was never planned begins now.
    const auto planned = [](std::int64_t unix, std::int64_t seconds) {
        // A moment already past is kept as it is, for the refreshes at the end of Configure to
        // deal with.
        return unix > 0 ? unix : Time::Utc() + seconds;
    };

    // Before the name below, because Seed() reaches the world through it.
    game = &owner;
    hasGuild = loaded.HasBeaconGuild;
    guildName = IsBlank(loaded.BeaconGuildName) ? CreateGuildName(Seed()) : loaded.BeaconGuildName;
    beaconLevel = std::max(loaded.BeaconLevel, 1);
    // One short of the target at most: loading never leaves a full beacon waiting, since levels
    // are raised only when something is added.
    beaconProgress = std::clamp(loaded.BeaconProgress, 0, BeaconTarget - 1);
    guildFavor = positive(loaded.GuildFavor);

    guildAidCycle = positive(loaded.GuildAidCycle);
    // Three bits at most. The number is cut, not its bits: 9 becomes 7, with all three set.
    guildAidFulfilledMask = std::clamp(loaded.GuildAidFulfilledMask, 0, 0b111);
    guildAidContributions = positive(loaded.GuildAidContributions);
    guildAidNextRefreshUnix = planned(loaded.GuildAidNextRefreshUnix, GuildTimes::AidRefreshSeconds);
    guildAidRequestReadyUnix = loaded.GuildAidRequestReadyUnix;

    guildRallyCycle = positive(loaded.GuildRallyCycle);
    guildRallyDamage = positive(loaded.GuildRallyDamage);
    guildRallyContributions = positive(loaded.GuildRallyContributions);
    guildRallyEndsUnix = planned(loaded.GuildRallyEndsUnix, GuildTimes::RallySeconds);
    guildRallyLastStrikeUnix = loaded.GuildRallyLastStrikeUnix;
    guildRallyRewardClaimed = loaded.GuildRallyRewardClaimed;

    guildMobilizationCycle = positive(loaded.GuildMobilizationCycle);
    guildMobilizationKind = std::clamp(loaded.GuildMobilizationKind, 0, 3);
    guildMobilizationTarget = std::max(loaded.GuildMobilizationTarget, 1);
    guildMobilizationStartValue = positive(loaded.GuildMobilizationStartValue);
    // Not planned like the ends above: 0 stays 0 here and makes Configure begin a whole new
    // mobilization, not just a new deadline.
    guildMobilizationEndsUnix = loaded.GuildMobilizationEndsUnix;
    guildMobilizationRewardClaimed = loaded.GuildMobilizationRewardClaimed;
    guildMobilizationsClaimed = positive(loaded.GuildMobilizationsClaimed);

    // From here on the loaded fields are put to work, so all of them must be read by now.
    GenerateAidRequests();
    RefreshGuildAidIfDue();
    RefreshGuildRallyIfDue();
    if (guildMobilizationEndsUnix <= 0) BeginGuildMobilization();
    RefreshGuildMobilizationIfDue();
}

// The counterpart of Configure: a field that is kept must stand in both, or it is lost with the
// next loading. The values go out unchecked, as their ranges are enforced on the way in.
void BeaconNetworkSystem::Capture(VantrethSaveData& record) const
{
    record.HasBeaconGuild = hasGuild;
    record.BeaconGuildName = guildName;
    record.BeaconLevel = beaconLevel;
    record.BeaconProgress = beaconProgress;
    record.GuildFavor = guildFavor;

    record.GuildAidCycle = guildAidCycle;
    record.GuildAidFulfilledMask = guildAidFulfilledMask;
    record.GuildAidContributions = guildAidContributions;
    record.GuildAidNextRefreshUnix = guildAidNextRefreshUnix;
    record.GuildAidRequestReadyUnix = guildAidRequestReadyUnix;

    record.GuildRallyCycle = guildRallyCycle;
    record.GuildRallyDamage = guildRallyDamage;
    record.GuildRallyContributions = guildRallyContributions;
    record.GuildRallyEndsUnix = guildRallyEndsUnix;
    record.GuildRallyLastStrikeUnix = guildRallyLastStrikeUnix;
    record.GuildRallyRewardClaimed = guildRallyRewardClaimed;

    record.GuildMobilizationCycle = guildMobilizationCycle;
    record.GuildMobilizationKind = guildMobilizationKind;
    record.GuildMobilizationTarget = guildMobilizationTarget;
    record.GuildMobilizationStartValue = guildMobilizationStartValue;
    record.GuildMobilizationEndsUnix = guildMobilizationEndsUnix;
    record.GuildMobilizationRewardClaimed = guildMobilizationRewardClaimed;
    record.GuildMobilizationsClaimed = guildMobilizationsClaimed;
}

// ---- The guild

int BeaconNetworkSystem::Seed() const { return game->World ? game->World->Seed() : 0; }

std::string BeaconNetworkSystem::CreateGuildName(int seed)
{
    // The length comes from the list itself, so a name can be added there alone. Place 1 gives
    // "Northstar Beacon".
    return std::string(GuildNames[ChosenPlace(seed, static_cast<int>(std::size(GuildNames)))]) + " Beacon";
}

// One button for two deeds: without a guild it founds one, with a guild it contributes to the
// beacon. The price is asked first, so a refusal leaves before guild, progress or level change.
bool BeaconNetworkSystem::TryGuildAction(std::string& message)
{
    if (!hasGuild)
    {
        if (!game->Inventory->Spend(FoundingWood, FoundingStone, 0, 0, 0))
            return Refuse(message, "Founding a Beacon Guild needs {0} wood and {1} stone.", FoundingWood,
                          FoundingStone);
        hasGuild = true;
        // The guild starts from nothing, whatever progress was counted before.
        beaconProgress = 0;
        Tell(guildName + " Founded", "The colony lit its Beacon and joined the wider survivor network.");
        if (game->Audio) game->Audio->PlayBuild();
        game->RequestSave();
        message = guildName + " was founded. Guild aid and rally hunts are open.";
        return true;
    }

    if (!game->Inventory->Spend(ContributionWood, ContributionStone, 0, 0, 0))
        return Refuse(message, "A Beacon contribution needs {0} wood and {1} stone.", ContributionWood,
                      ContributionStone);
    beaconProgress += ContributionProgress;
    // Remembered here, because the progress is set back before the message and the sound are
    // chosen.
    const bool isNewLevel = beaconProgress >= BeaconTarget;
    if (isNewLevel)
    {
        // What was given beyond the level is lost, other than what is earned.
        beaconProgress = 0;
        // Before the message, which names the new level.
        RaiseBeaconLevel("A shared guild project was completed and the signal burned brighter.");
        message = Fill("Beacon level {0} completed. The guild earned {1} embers.", beaconLevel, LevelEmbers);
    }
    else message = Fill("Contributed to the shared Beacon. {0}/{1}.", beaconProgress, BeaconTarget);
    if (game->Audio) isNewLevel ? game->Audio->PlayReward() : game->Audio->PlayBuild();
    game->RequestSave();
    return true;
}

// For progress that comes from other deeds than the paid contribution. It neither saves nor plays
// a sound.
void BeaconNetworkSystem::AddBeaconProgress(int amount)
{
    beaconProgress += amount;
    if (beaconProgress < BeaconTarget) return;
    // Here the surplus is kept, unlike in a paid contribution: with a target of 100, 95 and 10
    // more leave 5. One call raises the level once at most.
    beaconProgress %= BeaconTarget;
    RaiseBeaconLevel("Guild cooperation completed a shared Beacon project.");
}

void BeaconNetworkSystem::RaiseBeaconLevel(const char* story)
{
    // Asked before the level rises, because the target of the rally rises with it. If it went from
    // 500 to 600, a beast felled with 500 would otherwise stand again; its damage is set to 600
    // instead.
    const bool hasBeastFallen = GuildRallyComplete();
    beaconLevel = CappedSum(beaconLevel, 1);
    // A brighter beacon draws stronger beasts, but none back to life.
    if (hasBeastFallen) guildRallyDamage = GuildRallyTarget();
    Gain(ResourceKind::Embers, LevelEmbers);
    Tell(Fill("Beacon Level {0}", beaconLevel), story);
}

void BeaconNetworkSystem::GainFavor(int amount) { guildFavor = CappedSum(guildFavor, amount); }

void BeaconNetworkSystem::Gain(ResourceKind kind, int amount) { game->Inventory->Add(kind, amount, true); }

void BeaconNetworkSystem::Tell(const std::string& title, const std::string& detail)
{
    // The chronicle may be absent; the guild's deeds count all the same.
    if (game->Chronicle) game->Chronicle->Record(title, detail, ChronicleCategory::Community, true);
}

void BeaconNetworkSystem::ReconcileQuests()
{
    if (game->Quests) game->Quests->ReconcileProgress();
}

int BeaconNetworkSystem::ColonyPower() const
{
    // An empty colony counts as one settler. The sum has 64 bits, so that large stocks don't
    // overflow it on the way. For example 5 settlers, 2 shelters, a defense of 10 and 8 iron make
    // 60 + 8 + 10 + 16 = 94, before research and crafts.
    std::int64_t power = 12 * std::max<std::int64_t>(1, std::ssize(game->Settlers()));
    if (const BuildingSystem* buildings = game->Buildings)
        power += 4LL * buildings->CountBuildings(BuildingKind::Shelter) + buildings->DefenseEffectivenessScore();
    // Iron counts while it is in stock, so spending it lowers the power.
    power += 2LL * game->Inventory->Get(ResourceKind::Iron);
    // A system that is absent adds nothing.
    if (const ResearchSystem* research = game->Research) power += research->RaidPowerBonus();
    if (const ProductionSystem* workshop = game->Production)
        power += std::int64_t{workshop->CraftedCount(CraftRecipeId::TimberParts)} +
                 2LL * workshop->CraftedCount(CraftRecipeId::StoneBricks) +
                 workshop->CraftedCount(CraftRecipeId::ToolKit);
    // Adding 0 brings the long sum back into the range of the result. The settlers alone reach
    // LeastPower, so the lower bound matters only if another part is negative.
    return std::max(LeastPower, CappedSum(power, 0));
}

std::string BeaconNetworkSystem::FormatShortCountdown(std::int64_t seconds)
{
    // A moment already past shows as 00m 00s.
    seconds = std::max<std::int64_t>(seconds, 0);
    // From an hour on the seconds are dropped: 7384 becomes 2h 03m, while 3599 is still 59m 59s.
    if (seconds >= 3600) return Fill("{0}h {1:00}m", seconds / 3600, seconds / 60 % 60);
    return Fill("{0:00}m {1:00}s", seconds / 60, seconds % 60);
}
}
