#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/hud/panels/HudOnlinePages.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"

#include <algorithm>
#include <ranges>

// The pages that need an account: friends, clan, market and support. Each button acts on the record that its row was
// built from. Whether the player may do something, the service decides; its refusals come back as toasts.
namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr std::size_t ShownFriends = 8;
constexpr std::size_t ShownMessages = 3;
constexpr std::size_t ShownOffers = 6;
constexpr std::size_t ShownListings = 8;
constexpr std::size_t ShownTickets = 4;
constexpr int Donation = 10;
constexpr float RowLabelWidth = 720;

void AddRowLabel(Element& row, std::string_view text)
{
    row.Add(CreateLabel(text, 14, VantrethPalette::Cream, true)).SetWidth(RowLabelWidth).SetShrink(1);
}

// "EPIC  •  Mira Stone  •  +25% frontier defense", of an offer or a settler on the market.
template <class Settler>
std::string Describe(const Settler& settler)
{
    return Fill("{0}  •  {1}  •  +{2}% {3}", ToUpper(settler.rarity), settler.displayName, settler.bonusPercent,
                Replace(settler.bonusKind, "_", " "));
}

// Whoever was asked answers with a request of their own.
std::string FriendshipOf(const OnlinePlayerProfile& profile)
{
    if (profile.friendStatus != "pending") return profile.friendStatus;
    return profile.direction == "incoming" ? Fill("wants to be friends: send {0} a request back", profile.username)
                                           : "request sent";
}

// Only friends see each other's colony, and nobody sees one that was not published yet.
std::string ColonyOf(const OnlinePlayerProfile& profile)
{
    const OnlinePublicColony colony = profile.publicColony.value_or(OnlinePublicColony());
    if (IsBlank(colony.name)) return {};
    return Fill("{0}  •  {1} resident{1:|s}  •  {2} building{2:|s}  •  day {3}  •  {4}", colony.name, colony.population,
                colony.buildingCount, colony.daysSurvived, ToLower(colony.season));
}

bool CanPay(const VantrethOnlineSystem& online, int gold) { return online.Wallet() && online.Wallet()->gold >= gold; }
}

// ---- Friends

void HudOnlinePages::BuildFriends(VantrethOnlineSystem& online)
{
    Element& card = CreateOnlineCard(OnlinePage::Friends, "FRIENDS & COLONY VISITS",
                                     "Friend profiles show activity and a sanitized read-only colony summary. Visiting "
                                     "can never alter another player's settlement.");
    if (online.Friends().empty())
        AddNote(card, "No friends are linked yet. Enter another player's user name to send a request.");
    for (const OnlinePlayerProfile& profile : online.Friends() | std::views::take(ShownFriends))
    {
        AddNote(card,
                Fill("{0}  •  {1}  •  {2}", profile.displayName, profile.online ? "ONLINE" : "OFFLINE",
                     FriendshipOf(profile)),
                profile.online ? VantrethPalette::Gold : HudColors::MutedText, profile.online);
        if (const std::string colony = ColonyOf(profile); !colony.empty()) AddNote(card, colony);
    }

    Element& row = CreateOnlineActionRow(card);
    TextField& player = CreateInlineOnlineInput(row, "Player's user name", 480);
    AddOrder(row, "SEND REQUEST", 190, 44, OrderState::Ready, {&player},
             [&online, &player](Answered answered) { online.SendFriendRequest(player.Text(), answered); });
}

// ---- Clan

void HudOnlinePages::BuildClan(VantrethOnlineSystem& online)
{
    const auto& details = online.Clan();
    const bool isMember = details && details->clan;
    std::string description = "Build and complete a Clan Town Hall to unlock clans for this colony.";
    if (showsClanHall && isMember)
        description = Fill("{0}  •  {1}/50 members  •  {2} shared gold", details->clan->name, details->members.size(),
                           details->clan->goldBank);
    else if (showsClanHall)
        description = "Found a clan for chat, donations, and cooperative goals, or join a friend's clan by its name.";

    Element& card = CreateOnlineCard(OnlinePage::Clan, "CLANS", description);
    if (!showsClanHall)
    {
        AddLine(card,
                "LOCKED  •  The Clan Town Hall appears in Buildings after the colony reaches the developed settlement "
                "stage.",
                VantrethPalette::Gold, true)
            .SetMargin(Side::Top, 10);
        return;
    }
    if (isMember) return BuildClanLife(card, online, *details);

    TextField& name = CreateOnlineInput(card, "New clan name", false);
    AddOrder(CreateOnlineActionRow(card), "FOUND CLAN", 210, 44, OrderState::Ready, {&name},
             [&online, &name](Answered answered) {
                 online.CreateClan(name.Text(), "A new Vantreth survivor clan.", answered);
             });
}

void HudOnlinePages::BuildClanLife(Element& card, VantrethOnlineSystem& online, const OnlineClanDetailsResponse& clan)
{
    if (!clan.goals.empty())
    {
        const OnlineClanGoal& goal = clan.goals.front();
        AddLine(card, Fill("COOPERATIVE GOAL  {0}  •  {1}/{2}", ToUpper(goal.title), goal.progress, goal.target),
                VantrethPalette::Gold, true);
    }
    const auto& messages = online.ClanMessages();
    const std::size_t unseen = messages.size() - std::min(messages.size(), ShownMessages);
    for (const OnlineClanMessage& message : messages | std::views::drop(unseen))
        AddNote(card, message.displayName + ": " + message.body);

    Element& row = CreateOnlineActionRow(card);
    TextField& chat = CreateInlineOnlineInput(row, "Clan message", 520);
    AddOrder(row, "SEND", 125, 44, OrderState::Ready, {&chat}, [&online, &chat](Answered answered) {
        online.SendClanMessage(chat.Text(), answered);
    }).SetMargin(Side::Right, 8);
    AddOrder(row, Fill("DONATE {0} SERVER GOLD", Donation), 230, 44,
             CanPay(online, Donation) ? OrderState::Ready : OrderState::Open, {},
             [&online](Answered answered) { online.DonateClanGold(Donation, answered); });
}

// ---- Market

void HudOnlinePages::BuildDailySettlers(VantrethOnlineSystem& online)
{
    Element& card = CreateOnlineCard(OnlinePage::Market, "DAILY SERVER SETTLERS",
                                     "These offers refresh every 24 hours. Purchased settlers are tied to the account, "
                                     "join the colony, keep their permanent bonus, and cannot be resold.");
    for (const OnlineStoreOffer& offer : online.StoreOffers() | std::views::take(ShownOffers))
    {
        const auto isThis = [&](const OnlineOwnedSettler& owned) { return owned.offerId == offer.offerId; };
        const bool isReady = CanPay(online, offer.priceGold) && std::ranges::none_of(online.OwnedSettlers(), isThis);
        Element& row = CreateOnlineActionRow(card);
        AddRowLabel(row, Describe(offer));
        AddOrder(row, Fill("BUY  {0} SERVER GOLD", offer.priceGold), 200, 42,
                 isReady ? OrderState::Ready : OrderState::Open, {},
                 [&online, id = offer.offerId](Answered answered) { online.PurchaseOnlineSettler(id, answered); });
    }
}

void HudOnlinePages::BuildMarket(VantrethOnlineSystem& online)
{
    Element& card = CreateOnlineCard(OnlinePage::Market, "SETTLER MARKET",
                                     "Only settlers explicitly earned as tradeable gameplay rewards can be listed. "
                                     "Listings lock ownership, charge a 2% listing fee, and complete atomically with a "
                                     "10% sale fee.");
    if (online.MarketListings().empty()) AddNote(card, "No matching listings are active right now.");
    for (const OnlineMarketListing& listing : online.MarketListings() | std::views::take(ShownListings))
    {
        const bool isOwn = online.Account() && listing.sellerId == online.Account()->id;
        const OrderState others = CanPay(online, listing.askingGold) ? OrderState::Ready : OrderState::Open;
        Element& row = CreateOnlineActionRow(card);
        AddRowLabel(row,
                    Describe(listing.settler.value_or(OnlineMarketSettlerSummary())) + "  •  " + listing.sellerName);
        AddOrder(row, Fill("BUY  {0} SERVER GOLD", listing.askingGold), 200, 42, isOwn ? OrderState::Closed : others,
                 {}, [&online, id = listing.id](Answered answered) { online.BuyMarketListing(id, answered); });
    }
    BuildNextToList(card, online);
}

// One settler at a time is offered for listing.
void HudOnlinePages::BuildNextToList(Element& card, VantrethOnlineSystem& online)
{
    const auto settler = std::ranges::find_if(
        online.OwnedSettlers(), [](const OnlineOwnedSettler& owned) { return owned.tradeable && !owned.listed; });
    if (settler == online.OwnedSettlers().end()) return;

    Element& row = CreateOnlineActionRow(card);
    AddLine(row, "LIST " + settler->displayName, VantrethPalette::Gold, true).SetMargin(Side::Right, 9);
    TextField& price = CreateInlineOnlineInput(row, "Price in server gold", 220);
    // Beside another settler it would be the wrong price.
    price.SetName("PriceOf" + settler->id);
    AddOrder(row, "CREATE LISTING", 190, 44, OrderState::Ready, {&price},
             [&online, &price, id = settler->id](Answered answered) {
                 const std::optional<std::int32_t> askingGold = ParseInt(price.Text());
                 if (askingGold) online.ListSettler(id, *askingGold, answered);
                 else answered(false, "Enter a whole-number gold price.");
             });
}

// ---- Support

void HudOnlinePages::BuildSupport(VantrethOnlineSystem& online)
{
    Element& card = CreateOnlineCard(OnlinePage::Support, "PLAYER SUPPORT",
                                     "Send a problem or question directly to the Vantreth team. Replies and ticket "
                                     "status appear here after refresh.");
    if (online.SupportTickets().empty()) AddNote(card, "No support tickets are open for this account.");
    for (const OnlineSupportTicket& ticket : online.SupportTickets() | std::views::take(ShownTickets))
    {
        const bool isOpen = ticket.status == "open" || ticket.status == "in_progress";
        const char* reply = ticket.staffReplyCount > 0 ? "  •  STAFF REPLIED" : "";
        AddNote(card, ToUpper(Replace(ticket.status, "_", " ")) + "  •  " + ticket.subject + reply,
                isOpen ? VantrethPalette::Gold : HudColors::MutedText, true);
        if (!IsBlank(ticket.lastStaffReply))
            AddLine(card, "Latest staff reply: " + ticket.lastStaffReply, HudColors::MutedText, false)
                .SetMargin(Side::Bottom, 6);
    }

    TextField& subject = CreateOnlineInput(card, "Ticket subject", false);
    TextField& message = CreateOnlineInput(card, "Describe what happened", false);
    AddOrder(CreateOnlineActionRow(card), "SEND TO SUPPORT", 220, 44, OrderState::Ready, {&subject, &message},
             [&online, &subject, &message](Answered answered) {
                 online.CreateSupportTicket(subject.Text(), message.Text(), answered);
             });
}
}
