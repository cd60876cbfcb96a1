#include "engine/math/SeededRandom.h"
#include "engine/text/Format.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/GuildTimes.h"
#include "game/root/VantrethGame.h"
#include "game/sound/VantrethAudio.h"

// Neighbours call for wood, stone and food, and send some when the colony calls.
namespace Vantreth
{
namespace
{
using enum ResourceKind;

constexpr int FavorBeyondAmount = 7;
constexpr int AidBeaconProgress = 5;
constexpr int StreakLength = 3, StreakEmbers = 2;
constexpr int AnswersWorthTelling = 10;
constexpr int FavorForEachTier = 60, HighestTier = 3;

constexpr const char* CampNames[] = {"Pinewatch", "Hollowmere", "Kestrel Camp", "Sunfen",
                                     "Mosslight", "Ashbrook",   "Stonewake",    "Willow Rest"};
constexpr int CampCount = std::size(CampNames);

struct CallRow
{
    ResourceKind Kind;
    // The second is excluded.
    int LeastAmount, EndOfAmounts;
    const char* Story;
};
constexpr CallRow Calls[] = {
    {Wood, 7, 13, "Storm damage has left families without dry shelter."},
    {Stone, 4, 8, "Their outer barricade needs urgent reinforcement."},
    {Food, 3, 7, "Hunters returned empty-handed and their pantry is low."},
};
}

// ---- The board

void BeaconNetworkSystem::GenerateAidRequests()
{
    const auto wrapping = [](int value) { return static_cast<std::uint32_t>(value); };
    SeededRandom random(static_cast<std::int32_t>(wrapping(Seed()) * 173u + wrapping(guildAidCycle) * 919u +
                                                  wrapping(beaconLevel) * 43u));
    aidRequests.clear();
    unsigned asking = 0;
    for (const CallRow& call : Calls)
    {
        int camp = random.Next(0, CampCount);
        while (asking & 1u << camp) camp = random.Next(0, CampCount);
        asking |= 1u << camp;
        const int amount = random.Next(call.LeastAmount, call.EndOfAmounts);
        aidRequests.push_back({CampNames[camp], call.Story, call.Kind, amount, amount + FavorBeyondAmount});
    }
}

void BeaconNetworkSystem::RefreshGuildAidIfDue()
{
    GuildTimes::KeepWithin(GuildTimes::AidRefreshSeconds, guildAidNextRefreshUnix);
    GuildTimes::KeepWithin(GuildTimes::AidRequestCooldownSeconds, guildAidRequestReadyUnix);
    if (Time::Utc() < guildAidNextRefreshUnix) return;
    // The board keeps to its old hours.
    const std::int64_t periods = GuildTimes::PeriodsSince(guildAidNextRefreshUnix, GuildTimes::AidRefreshSeconds);
    guildAidNextRefreshUnix += GuildTimes::AidRefreshSeconds * periods;
    guildAidCycle = CappedSum(guildAidCycle, std::min(periods, GuildTimes::MostMissedPeriods));
    guildAidFulfilledMask = 0;
    GenerateAidRequests();
    game->RequestSave();
}

std::string BeaconNetworkSystem::AidRefreshCountdown() const
{
    return FormatShortCountdown(GuildTimes::SecondsUntil(guildAidNextRefreshUnix));
}

bool BeaconNetworkSystem::Pay(const GuildAidProfile& request)
{
    const auto share = [&](ResourceKind kind) { return request.Kind == kind ? request.Amount : 0; };
    return game->Inventory->Spend(share(Wood), share(Stone), share(Food), 0, 0);
}

bool BeaconNetworkSystem::TrySendGuildAid(int requestIndex, std::string& message)
{
    RefreshGuildAidIfDue();
    if (!hasGuild) return Refuse(message, "Found a Beacon Guild before sending aid.");
    if (requestIndex < 0 || requestIndex >= std::ssize(aidRequests))
        return Refuse(message, "That aid call is no longer available.");
    if (IsAidSent(requestIndex)) return Refuse(message, "Your colony already answered that call.");
    const GuildAidProfile& request = aidRequests[static_cast<std::size_t>(requestIndex)];
    if (!Pay(request))
        return Refuse(message, "Sending aid needs {0} {1}.", request.Amount,
                      ColonyLogisticsSystem::ShortName(request.Kind));

    guildAidFulfilledMask |= 1 << requestIndex;
    GainFavor(request.FavorReward);
    guildAidContributions = CappedSum(guildAidContributions, 1);
    AddBeaconProgress(AidBeaconProgress);
    const bool isStreak = guildAidContributions % StreakLength == 0;
    if (isStreak) Gain(Embers, StreakEmbers);
    if (game->Audio) game->Audio->PlayReward();
    if (guildAidContributions == 1)
        Tell("A Signal Answered", Fill("The colony sent its first relief supplies to {0}.", request.CampName));
    else if (guildAidContributions % AnswersWorthTelling == 0)
        Tell("Trusted Neighbours", Fill("The guild has now answered {0} calls for help.", guildAidContributions));
    message = Fill("Aid reached {0}. +{1} favour, +{2} Beacon progress{3}", request.CampName, request.FavorReward,
                   AidBeaconProgress, isStreak ? Fill(", and +{0} embers for the aid streak.", StreakEmbers) : ".");
    ReconcileQuests();
    game->RequestSave();
    return true;
}

// ---- Supplies for the colony

int BeaconNetworkSystem::NetworkTier() const { return std::min(guildFavor / FavorForEachTier, HighestTier); }

bool BeaconNetworkSystem::CanRequestGuildAid() const { return Time::Utc() >= guildAidRequestReadyUnix; }

std::string BeaconNetworkSystem::AidRequestCountdown() const
{
    return FormatShortCountdown(GuildTimes::SecondsUntil(guildAidRequestReadyUnix));
}

bool BeaconNetworkSystem::TryRequestGuildAid(std::string& message)
{
    if (!hasGuild) return Refuse(message, "Found a Beacon Guild before requesting supplies.");
    if (!CanRequestGuildAid()) return Refuse(message, "The network can answer again in {0}.", AidRequestCountdown());

    const int strength = NetworkTier() + 1;
    const int wood = 3 * strength + 7, stone = 2 * strength + 3, food = strength + 2;
    Gain(Wood, wood);
    Gain(Stone, stone);
    Gain(Food, food);
    guildAidRequestReadyUnix = Time::Utc() + GuildTimes::AidRequestCooldownSeconds;
    if (game->Audio) game->Audio->PlayReward();
    game->RequestSave();
    message = Fill("{0} answered: +{1} wood, +{2} stone, +{3} food. Another supply signal can be sent in 4 minutes.",
                   CampNames[ChosenPlace(std::int64_t{Seed()} + guildAidCycle, CampCount)], wood, stone, food);
    return true;
}
}
