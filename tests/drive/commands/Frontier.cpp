/*
 * Tells a script what goes on around the colony: animals, raiders, and the boards of guild and
 * caravan. Each command asks the systems of the open colony and writes one row for each thing,
 * with places given as map tiles, the same unit that the tile command takes. The animal and raider
 * lists only look; the boards are first brought up to date, which can change what the guild asks
 * for. No frame is played, so the rows of one answer belong to the same moment.
 */
#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/Commands.h"

using namespace Vantreth;

namespace
{
Answer ListAnimals(Play&)
{
    const VantrethGame& game = OpenColony();
    Answer answer;
    for (const WildlifeAgent* animal : game.Wildlife->Animals())
    {
        // The list can hold empty entries, and the agent is used without a further test below.
        if (!animal) continue;
        // Agents stand anywhere in the world; the grid turns that into the tile they are on, which
        // can change with the next frame.
        const GridPosition tile = WorldGrid::WorldToGrid(animal->Object().Position());
        answer.Rows.push_back(
            Fill("{0} at {1},{2}, health {3}", animal->DisplayName, tile.X, tile.Z, RoundToInt(animal->Health())));
    }
    for (const WildlifeCarcass* carcass : game.Wildlife->Carcasses())
        if (carcass)
            answer.Rows.push_back(Fill("{0}, {1} food, fresh for {2} s", carcass->DisplayName(), carcass->FoodYield,
                                       carcass->FreshnessSeconds()));
    // Comes last and even without a single animal, so the answer is never empty.
    answer.Rows.push_back(Fill("frontier: {0}, {1}", game.Threats->RiskName(), game.Threats->Countdown()));
    return answer;
}

Answer ListRaiders(Play&)
{
    const RaiderIncursionSystem& system = *OpenColony().Raiders;
    Answer answer;
    for (const RaiderAgent* raider : system.Raiders())
    {
        if (!raider) continue;
        const GridPosition tile = WorldGrid::WorldToGrid(raider->Object().Position());
        // The last placeholder is filled with an empty text unless the raider is on its way out,
        // so the row needs no second form.
        answer.Rows.push_back(Fill("{0} at {1},{2}, health {3}{4}", raider->DisplayName, tile.X, tile.Z,
                                   RoundToInt(raider->Health()), raider->IsRetreating ? ", retreats" : ""));
    }
    // Stands outside the loop, so the state of the raids is told in quiet times too.
    answer.Rows.push_back(Fill("raids: {0}, {1}. {2}", system.StatusName(), system.Countdown(), system.LastOutcome()));
    return answer;
}

Answer ListBoards(Play&)
{
    BeaconNetworkSystem& beacon = *OpenColony().Beacon;
    const TradeCaravanSystem& caravan = *OpenColony().Trade;
    // These must come before the first row. Otherwise the rows could show an aid call, a rally or
    // a mobilization whose time has run out.
    beacon.RefreshGuildAidIfDue();
    beacon.RefreshGuildRallyIfDue();
    beacon.RefreshGuildMobilizationIfDue();

    Answer answer;
    // A row can read "Name (not founded), level 1, 3/10, 0 favour": the pair is progress and
    // target, and the guild's name is followed by a remark as long as there is no guild.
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
    // Counted by index because GetCost and IsPurchased ask for the place of an offer, not for the
    // offer itself. ssize keeps the comparison between signed numbers.
    for (int i = 0; i < std::ssize(caravan.Offers()); ++i)
    {
        const TradeOffer& offer = caravan.Offers()[static_cast<std::size_t>(i)];
        // The cost is asked of the caravan, the reward is read from the offer. Cost 20 and reward
        // 5 give "NAME: 20 KIND for 5 KIND", with ", traded" added once it is purchased.
        answer.Rows.push_back(Fill("{0}: {1} {2} for {3} {4}{5}", offer.Name, caravan.GetCost(i),
                                   ColonyLogisticsSystem::ShortName(offer.CostKind), offer.RewardAmount,
                                   ColonyLogisticsSystem::ShortName(offer.RewardKind),
                                   caravan.IsPurchased(i) ? ", traded" : ""));
    }
    return answer;
}

constexpr Command Rows[] = {
    {"raiders", "", "lists all raiders, when the next ones come and how the last raid ended", ListRaiders},
    {"animals", "", "lists all animals and carcasses, and what the frontier threatens with", ListAnimals},
    {"boards", "", "lists what guild and caravan have to offer, and how far the colony has come", ListBoards},
};
const TablePart<Command> frontier("Frontier", Rows);
}
