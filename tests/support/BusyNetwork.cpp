#include "tests/support/BusyNetwork.h"

#include "engine/data/Json.h"
#include "game/Engine.h"
#include "game/online/OnlineRecords.h"

namespace Vantreth
{
namespace
{
constexpr const char* Names[] = {
    "Bartholomew Ashdown",   "Ines", "Marguerite Oakenfield", "Quinn Everett", "王小明", "{0} %s <b>Tom</b>", "Søren",
    "Theodora Winterbourne", "Ada"};
constexpr const char* Rarities[] = {"Common", "Uncommon", "Rare", "Epic", "Legendary", "Mythic"};
constexpr const char* Bonuses[] = {"woodwork", "frontier_defense", "recovery"};

template <class Settler>
Settler MakeSettler(int number)
{
    Settler settler;
    settler.displayName = Names[number % std::size(Names)];
    settler.rarity = Rarities[number % std::size(Rarities)];
    settler.bonusKind = Bonuses[number % std::size(Bonuses)];
    settler.bonusPercent = 6 + 5 * number;
    return settler;
}

OnlineFriendsResponse Friends()
{
    OnlineFriendsResponse answer;
    for (const char* name : Names)
    {
        OnlinePlayerProfile& profile = answer.friends.emplace_back();
        profile.id = profile.displayName = name;
        profile.username = "the_longest_of_all_names";
        profile.online = answer.friends.size() % 3 == 1;
        profile.friendStatus = answer.friends.size() > 6 ? "pending" : "friends";
        profile.direction = answer.friends.size() > 7 ? "incoming" : "outgoing";
        if (profile.friendStatus != "friends") continue;
        OnlinePublicColony& colony = profile.publicColony.emplace();
        colony.name = profile.displayName + "'s Colony";
        colony.population = 112;
        colony.buildingCount = 340;
        colony.daysSurvived = 1204;
        colony.season = "Autumn";
    }
    return answer;
}

OnlineClanDetailsResponse Clan()
{
    OnlineClanDetailsResponse answer;
    answer.clan.emplace();
    answer.clan->id = "oak";
    answer.clan->name = "Keepers of the Old Oak by the River";
    answer.clan->goldBank = 12480;
    answer.members.resize(48);
    OnlineClanGoal& goal = answer.goals.emplace_back();
    goal.title = "Fill the clan chest";
    goal.progress = 340;
    goal.target = 500;
    return answer;
}

OnlineClanMessagesResponse Messages()
{
    OnlineClanMessagesResponse answer;
    const auto say = [&](const char* name, const char* body) {
        OnlineClanMessage& message = answer.messages.emplace_back();
        message.displayName = name;
        message.body = body;
    };
    say("Ines", "An early one, which nobody reads any more.");
    say("Ines", "Wolves at the north fence tonight. Bring everybody in before dusk.");
    say("王小明", "谢谢！ {0} stones are on their way, 100 %d percent.");
    say("Theodora Winterbourne",
        "We had the first frost this morning, and half of the barley was still on the field. Whoever has bread to "
        "spare: our kitchen is down to the last two loaves, and the little one eats like a grown woodcutter.");
    return answer;
}

OnlineStoreOffersResponse Offers()
{
    OnlineStoreOffersResponse answer;
    for (int i = 0; i < 7; ++i)
    {
        auto& offer = answer.offers.emplace_back(MakeSettler<OnlineStoreOffer>(i));
        offer.offerId = "offer" + std::to_string(i);
        offer.priceGold = 110 << i;
    }
    return answer;
}

OnlineMarketResponse Market(const std::string& accountId)
{
    OnlineMarketResponse answer;
    for (int i = 0; i < 50; ++i)
    {
        OnlineMarketListing& listing = answer.listings.emplace_back();
        listing.id = "listing" + std::to_string(i);
        listing.settler = MakeSettler<OnlineMarketSettlerSummary>(i % 9);
        listing.sellerName = Names[(i + 3) % std::size(Names)];
        listing.sellerId = i == 2 ? accountId : listing.sellerName;
        listing.askingGold = 90 + 700 * i;
    }
    return answer;
}

OnlineOwnedSettlersResponse Owned()
{
    OnlineOwnedSettlersResponse answer;
    auto& settler = answer.settlers.emplace_back(MakeSettler<OnlineOwnedSettler>(2));
    settler.id = "marguerite";
    settler.tradeable = true;
    return answer;
}

OnlineSupportTicketsResponse Tickets()
{
    OnlineSupportTicketsResponse answer;
    const auto ask = [&](const char* subject, const char* status, const char* reply) {
        OnlineSupportTicket& ticket = answer.tickets.emplace_back();
        ticket.subject = subject;
        ticket.status = status;
        ticket.staffReplyCount = *reply ? 1 : 0;
        ticket.lastStaffReply = reply;
    };
    ask("The merchant left without my wood", "in_progress",
        "Thank you for writing. Merchants keep what they have paid for until their next visit, so your wood comes back "
        "with the caravan on the third day. If it does not, answer here and we look into your colony's history.");
    ask("It rains into the hut", "open", "");
    ask("How do I rename my second founder?", "resolved", "Tap the name in the resident's profile.");
    ask("A wolf in the kitchen", "closed", "");
    ask("An old question", "closed", "");
    return answer;
}
}

std::vector<NetworkAnswer> BusyNetwork(const std::string& accountId)
{
    return {{"/v1/friends", WriteJson(Friends())},
            {"/v1/clans/mine", WriteJson(Clan())},
            {"/v1/clans/oak/messages", WriteJson(Messages())},
            {"/v1/store/settlers", WriteJson(Offers())},
            {"/v1/market", WriteJson(Market(accountId))},
            {"/v1/settlers/owned", WriteJson(Owned())},
            {"/v1/tickets", WriteJson(Tickets())}};
}
}
