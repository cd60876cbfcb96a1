/*
 * Brings the guild's beacon and the trade caravan to the driver: six orders that act, and one
 * command that shows what there is to act on. Each order is one call on Beacon or Trade, whose
 * bool and sentence become the result. List first brings the guild's boards up to date and then
 * describes the guild, the calls for help, the hunt, the endeavour and the caravan, in that order.
 */
#include "engine/text/Format.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
// The same call serves both uses of the order, founding the guild and giving to its beacon. Which
// of them happens is decided in TryGuildAction.
bool Found(VantrethGame& game, Arguments&, std::string& sentence) { return game.Beacon->TryGuildAction(sentence); }
bool SendAid(VantrethGame& game, Arguments& values, std::string& sentence)
{
    // The number is handed on as it was typed, so the answer to a wrong one comes from the beacon
    // as well.
    return game.Beacon->TrySendGuildAid(values.Whole(), sentence);
}
bool Signal(VantrethGame& game, Arguments&, std::string& sentence) { return game.Beacon->TryRequestGuildAid(sentence); }
bool Strike(VantrethGame& game, Arguments&, std::string& sentence) { return game.Beacon->TryGuildRally(sentence); }
bool Claim(VantrethGame& game, Arguments&, std::string& sentence)
{
    return game.Beacon->TryClaimGuildMobilization(sentence);
}
bool Trade(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Trade->TryTrade(values.Whole(), sentence);
}

constexpr Order Rows[] = {
    {"guild", "", "founds the guild, or gives its beacon some wood and stone", Found},
    {"aid", "0..2", "answers a camp's call for help", SendAid},
    {"signal", "", "asks the other camps for supplies", Signal},
    {"strike", "", "strikes the beast that all camps hunt, or takes the reward", Strike},
    {"endeavour", "", "takes the reward of the shared endeavour", Claim},
    {"trade", "0..2", "takes an offer of the caravan", Trade},
};
const TablePart<Order> guild("Guild and trade", Rows);

Answer List(Play&)
{
    // Not const, unlike the caravan, because the refreshing below may change the beacon's state.
    BeaconNetworkSystem& beacon = *OpenColony().Beacon;
    const TradeCaravanSystem& caravan = *OpenColony().Trade;
    // These calls must come before any row is built. Otherwise the list could show aid, a rally or
    // a mobilization that is already due to be replaced.
    beacon.RefreshGuildAidIfDue();
    beacon.RefreshGuildRallyIfDue();
    beacon.RefreshGuildMobilizationIfDue();

    Answer answer;
    // Progress is shown against the fixed target: 3 of 5 reads as 3/5. The name is printed even
    // before the guild is founded, with a note that it is not.
    answer.Rows.push_back(Fill("{0}{1}, level {2}, {3}/{4}, {5} favour", beacon.GuildName(),
                               beacon.HasGuild() ? "" : " (not founded)", beacon.BeaconLevel(), beacon.BeaconProgress(),
                               BeaconNetworkSystem::BeaconTarget, beacon.GuildFavor()));
    for (const GuildAidProfile& call : beacon.AidRequests())
        answer.Rows.push_back(
            Fill("{0} needs {1} {2}", call.CampName, call.Amount, ColonyLogisticsSystem::ShortName(call.Kind)));
    answer.Rows.push_back(Fill("{0}: {1}/{2}, {3}", beacon.GuildRallyName(), beacon.GuildRallyDamage(),
                               beacon.GuildRallyTarget(), beacon.GuildRallyCountdown()));
    answer.Rows.push_back(Fill("{0}: {1}/{2}, {3}", beacon.GuildMobilizationName(), beacon.GuildMobilizationProgress(),
                               beacon.GuildMobilizationTarget(), beacon.GuildMobilizationCountdown()));
    answer.Rows.push_back(Fill("{0}, {1}", caravan.TraderName(), caravan.RefreshCountdown()));
    // The loop counts with an index instead of walking the offers, because the cost and the traded
    // mark are asked of the caravan by index. The first offer listed has index 0.
    for (int i = 0; i < std::ssize(caravan.Offers()); ++i)
    {
        const TradeOffer& offer = caravan.Offers()[static_cast<std::size_t>(i)];
        answer.Rows.push_back(Fill("{0}: {1} {2} for {3} {4}{5}", offer.Name, caravan.GetCost(i),
                                   ColonyLogisticsSystem::ShortName(offer.CostKind), offer.RewardAmount,
                                   ColonyLogisticsSystem::ShortName(offer.RewardKind),
                                   caravan.IsPurchased(i) ? ", traded" : ""));
    }
    return answer;
}

constexpr Command Commands[] = {
    {"boards", "", "lists what guild and caravan have to offer, and how far the colony has come", List}};
const TablePart<Command> boards("Guild and trade", Commands);
}
