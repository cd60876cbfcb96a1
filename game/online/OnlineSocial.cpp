#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/online/OnlineShared.h"
#include "game/root/VantrethGame.h"

#include <utility>

// The account's shared world: offers, settlers, friends, clan, market and support. Balances and ownership belong to the
// service; the client shows what it reported last and reads everything anew after each deed.
namespace Vantreth
{
namespace
{
// Every call is an order of its own, also when a player tries again.
std::string NewIdempotencyKey(const char* prefix) { return std::string(prefix) + "-" + NewGuid(); }

std::string EscapePathPart(std::string_view text)
{
    constexpr std::string_view Plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    constexpr const char* Digits = "0123456789ABCDEF";
    std::string escaped;
    for (const char letter : text)
    {
        const auto byte = static_cast<unsigned char>(letter);
        if (Plain.find(letter) != std::string_view::npos) escaped += letter;
        else escaped.append({'%', Digits[byte >> 4], Digits[byte & 15]});
    }
    return escaped;
}

std::string ClanPath(const OnlineClan* clan, const char* end)
{
    return "/v1/clans/" + EscapePathPart(clan ? clan->id : "") + end;
}

// A failed read keeps the list; an answer without one empties it.
template <class Response, class List>
void TakeList(const OnlineHttpResult& result, List Response::*list, List& target)
{
    if (!result.Success) return;
    Response answer = ReadAnswer<Response>(result).value_or(Response());
    target = std::move(answer.*list);
}
}

const OnlineClan* VantrethOnlineSystem::KnownClan() const { return clan && clan->clan ? &*clan->clan : nullptr; }

Routine VantrethOnlineSystem::RefreshFoundation()
{
    OnlineHttpResult result;
    co_await Send("GET", "/v1/me", {}, true, result);
    if (!TryApplyMe(result)) co_return;
    if (RequiresEmailVerification())
        co_return SetState(OnlineConnectionState::Offline, VerifyFirstSentence(), Gates::CloseBoth);
    co_await AcquirePlaySession();
    if (!playSessionActive) co_return;

    co_await Send("GET", "/v1/store/settlers", {}, false, result);
    TakeList(result, &OnlineStoreOffersResponse::offers, storeOffers);
    co_await Send("GET", "/v1/announcements", {}, false, result);
    TakeList(result, &OnlineAnnouncementsResponse::announcements, announcements);
    co_await Send("GET", "/v1/settlers/owned", {}, true, result);
    TakeList(result, &OnlineOwnedSettlersResponse::settlers, ownedSettlers);
    if (result.Success) ImportOwnedSettlers();
    co_await Send("GET", "/v1/friends", {}, true, result);
    TakeList(result, &OnlineFriendsResponse::friends, friends);

    co_await Send("GET", "/v1/clans/mine", {}, true, result);
    if (IsRestartPending()) co_return;
    clan = result.Success ? ReadAnswer<OnlineClanDetailsResponse>(result) : std::nullopt;
    if (const OnlineClan* known = KnownClan())
    {
        co_await Send("GET", ClanPath(known, "/messages?limit=40"), {}, true, result);
        TakeList(result, &OnlineClanMessagesResponse::messages, clanMessages);
    }
    co_await Send("GET", "/v1/market?limit=50", {}, true, result);
    TakeList(result, &OnlineMarketResponse::listings, marketListings);
    co_await Send("GET", "/v1/tickets", {}, true, result);
    TakeList(result, &OnlineSupportTicketsResponse::tickets, supportTickets);

    co_await CheckCloud();
    co_await PublishPublicProfile(true);
    ScheduleTasks();
    const std::string sentence =
        backupWarning.empty() ? "Online account and cloud save are synchronized." : backupWarning;
    if (IsOnline()) SetState(OnlineConnectionState::Online, sentence, Gates::OpenBoth);
    else Changed.Raise();
}

// Each joins the colony once, however often this is repeated.
void VantrethOnlineSystem::ImportOwnedSettlers()
{
    // A colony that is still opening asks for them again at its end.
    if (!game || !game->BootstrapComplete() || !game->Store) return;
    std::string message;
    for (const OnlineOwnedSettler& settler : ownedSettlers)
        if (!game->Store->TryImportAuthoritativeSettler(settler, message)) LogWarning(message);
}

// ---- Deeds

Routine VantrethOnlineSystem::PerformMutation(std::string path, std::string json, std::string success,
                                              OnlineCompletion completed)
{
    if (IsRestartPending()) co_return Tell(completed, false, OnlineSentences::Restart);
    if (!IsOnline()) co_return Tell(completed, false, "Connect the account before using this feature.");
    OnlineHttpResult result;
    co_await Send("POST", std::move(path), std::move(json), true, result);
    if (!result.Success) co_return Tell(completed, false, result.Message);
    co_await RefreshFoundation();
    Tell(completed, true, success);
}

void VantrethOnlineSystem::SendFriendRequest(std::string playerId, OnlineCompletion completed)
{
    StartRoutine(PerformMutation("/v1/friends/request", WriteJson(OnlineFriendRequest{std::move(playerId)}),
                                 "Friend request sent.", std::move(completed)));
}

void VantrethOnlineSystem::CreateClan(std::string name, std::string description, OnlineCompletion completed)
{
    const OnlineClanCreateRequest request{std::move(name), std::move(description)};
    // The name of a friend's clan leads into that one.
    const auto tell = [this, completed = std::move(completed)](bool success, const std::string& sentence) {
        const OnlineClan* const known = KnownClan();
        const bool hasJoined = success && known && account && known->ownerId != account->id;
        Tell(completed, success, hasJoined ? "You have joined " + known->name + "." : sentence);
    };
    StartRoutine(PerformMutation("/v1/clans", WriteJson(request), "Clan founded.", tell));
}

void VantrethOnlineSystem::SendClanMessage(std::string message, OnlineCompletion completed)
{
    if (Refused(!KnownClan() && !IsRestartPending(), completed, "Join a clan before using clan chat.")) return;
    StartRoutine(PerformMutation(ClanPath(KnownClan(), "/messages"),
                                 WriteJson(OnlineClanMessageRequest{std::move(message)}), "Message sent.",
                                 std::move(completed)));
}

void VantrethOnlineSystem::DonateClanGold(int amount, OnlineCompletion completed)
{
    if (Refused(!KnownClan() && !IsRestartPending(), completed, "Join a clan before donating.")) return;
    const OnlineClanDonationRequest request{amount, NewIdempotencyKey("donate")};
    StartRoutine(PerformMutation(ClanPath(KnownClan(), "/donations"), WriteJson(request),
                                 Fill("Donated {0} server gold.", amount), std::move(completed)));
}

void VantrethOnlineSystem::ListSettler(std::string settlerId, int askingGold, OnlineCompletion completed)
{
    const OnlineMarketListRequest request{std::move(settlerId), askingGold, NewIdempotencyKey("list")};
    StartRoutine(
        PerformMutation("/v1/market", WriteJson(request), "Settler listed on the market.", std::move(completed)));
}

void VantrethOnlineSystem::BuyMarketListing(std::string listingId, OnlineCompletion completed)
{
    const OnlineIdempotentRequest request{NewIdempotencyKey("buy")};
    StartRoutine(PerformMutation("/v1/market/" + EscapePathPart(listingId) + "/buy", WriteJson(request),
                                 "Market trade completed.", std::move(completed)));
}

void VantrethOnlineSystem::CreateSupportTicket(std::string subject, std::string message, OnlineCompletion completed)
{
    const OnlineCreateTicketRequest request{std::move(subject), std::move(message), "gameplay", "normal"};
    StartRoutine(PerformMutation("/v1/tickets", WriteJson(request), "Support ticket sent to the Vantreth team.",
                                 std::move(completed)));
}

// ---- Buying from the service

void VantrethOnlineSystem::PurchaseOnlineSettler(std::string offerId, OnlineCompletion completed)
{
    const OnlinePurchaseSettlerRequest request{std::move(offerId), NewIdempotencyKey("store")};
    StartRoutine(PurchaseSettler(WriteJson(request), std::move(completed)));
}

Routine VantrethOnlineSystem::PurchaseSettler(std::string json, OnlineCompletion completed)
{
    if (IsRestartPending()) co_return Tell(completed, false, OnlineSentences::Restart);
    OnlineHttpResult result;
    co_await Send("POST", "/v1/store/purchase-settler", std::move(json), true, result);
    if (!result.Success) co_return Tell(completed, false, result.Message);
    const auto answer = ReadAnswer<OnlinePurchaseSettlerResponse>(result);
    if (answer) wallet = answer->wallet;
    co_await RefreshFoundation();
    const bool isNamed = answer && answer->settler;
    Tell(completed, true,
         isNamed ? answer->settler->displayName + " now belongs to this account." : "Settler purchased.");
}
}
