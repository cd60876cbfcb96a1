#include "tests/game/online/OnlineFixture.h"
#include "tests/support/ServiceDevice.h"

namespace Vantreth
{
// Two players: rowan with the game, ada with another one.
struct OnlineSocialTest : OnlineFixture
{
    OnlineSocialTest() : ada(service, "her phone")
    {
        adaId = ada.Register("ada").Record["account"]["id"];
        StartOn("phone");
        CreateAccount("rowan");
        tester.Post("/test/account", {{"account", "rowan"}, {"gold", 5000}});
        tester.Post("/test/account", {{"account", "ada"}, {"gold", 5000}});
    }

    void Expect(const std::string& answer, const Operation& operation) { EXPECT_EQ(Do(operation), answer); }
    void ExpectRefusal(const Operation& operation)
    {
        const std::string answer = Do(operation);
        EXPECT_TRUE(answer.starts_with("no: ") && answer.size() > 12) << answer;
        EXPECT_TRUE(client->IsOnline());
    }

    Online::Device ada;
    std::string adaId;
};

TEST_F(OnlineSocialTest, PlayersBecomeFriends)
{
    Expect("yes: Friend request sent.", [&](auto done) { client->SendFriendRequest(adaId, done); });
    ASSERT_EQ(client->Friends().size(), 1u);
    EXPECT_EQ(client->Friends()[0].displayName, "ada");
    EXPECT_EQ(client->Friends()[0].friendStatus, "pending");
    ada.Post("/v1/friends/request", {{"playerId", client->Account()->id}});
    ada.Post("/v1/presence/heartbeat");
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->Friends()[0].friendStatus, "friends");

    ExpectRefusal([&](auto done) { client->SendFriendRequest(client->Account()->id, done); });
    ExpectRefusal([&](auto done) { client->SendFriendRequest("nobody", done); });

    // A failed read keeps the list, one without a list empties it.
    tester.Answer("GET", "/v1/friends", 500);
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->Friends().size(), 1u);
    tester.Post("/test/answer", {{"method", "GET"}, {"path", "/v1/friends"}, {"body", "{}"}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->Friends().size(), 0u);
}

TEST_F(OnlineSocialTest, AClanTalksAndSaves)
{
    Expect("no: Join a clan before using clan chat.", [&](auto done) { client->SendClanMessage("Hello?", done); });
    Expect("no: Join a clan before donating.", [&](auto done) { client->DonateClanGold(10, done); });
    Expect("yes: Clan founded.", [&](auto done) { client->CreateClan("Oak & Ash", "By the river.", done); });
    ExpectRefusal([&](auto done) { client->CreateClan("Another", "", done); });
    EXPECT_EQ(client->AccountSummary(), "rowan  •  5000 server gold  •  Oak & Ash");

    Expect("yes: Message sent.", [&](auto done) { client->SendClanMessage("The first frost \"bites\".", done); });
    EXPECT_EQ(client->ClanMessages().back().body, "The first frost \"bites\".");
    Expect("yes: Donated 120 server gold.", [&](auto done) { client->DonateClanGold(120, done); });
    EXPECT_EQ(client->Clan()->clan->goldBank, 120);
    EXPECT_EQ(client->Clan()->goals[0].progress, 120);
    EXPECT_EQ(client->Wallet()->gold, 4880);
    ExpectRefusal([&](auto done) { client->DonateClanGold(999999, done); });

    tester.Answer("GET", "/v1/clans/mine", 500);
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_FALSE(client->Clan());
    EXPECT_EQ(client->ClanMessages().size(), 1u);
}

TEST_F(OnlineSocialTest, AFriendsClanIsJoinedByItsName)
{
    ada.Post("/v1/clans", {{"name", "Oak & Ash"}, {"description", ""}});
    ExpectRefusal([&](auto done) { client->CreateClan("oak & ash", "", done); });
    ada.Post("/v1/friends/request", {{"playerId", "rowan"}});
    Expect("yes: Friend request sent.", [&](auto done) { client->SendFriendRequest("ada", done); });
    Expect("yes: You have joined Oak & Ash.", [&](auto done) { client->CreateClan("oak & ash", "", done); });
    EXPECT_EQ(client->Clan()->members.size(), 2u);
}

TEST_F(OnlineSocialTest, SettlersAreBoughtAndTraded)
{
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    ASSERT_EQ(client->StoreOffers().size(), 6u);
    const OnlineStoreOffer offer = client->StoreOffers()[0];
    Expect("yes: " + offer.displayName + " now belongs to this account.",
           [&](auto done) { client->PurchaseOnlineSettler(offer.offerId, done); });
    ASSERT_EQ(client->OwnedSettlers().size(), 1u);
    EXPECT_EQ(client->Wallet()->gold, 5000 - offer.priceGold);
    ExpectRefusal([&](auto done) { client->PurchaseOnlineSettler(offer.offerId, done); });
    // What was bought from the store stays.
    const std::string bought = client->OwnedSettlers()[0].id;
    ExpectRefusal([&](auto done) { client->ListSettler(bought, 100, done); });

    const Online::TestRecord settler = {{"displayName", "Mira"}, {"title", "Smith"},      {"rarity", "Rare"},
                                        {"tradeable", true},     {"bonusKind", "mining"}, {"goldValue", 100}};
    tester.Post("/test/account", {{"account", "rowan"}, {"settler", settler}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    std::string tradeable;
    for (const OnlineOwnedSettler& one : client->OwnedSettlers())
        if (one.tradeable) tradeable = one.id;
    Expect("yes: Settler listed on the market.", [&](auto done) { client->ListSettler(tradeable, 300, done); });
    ASSERT_EQ(client->MarketListings().size(), 1u);
    const std::string listing = client->MarketListings()[0].id;
    EXPECT_EQ(client->MarketListings()[0].settler->displayName, "Mira");
    ExpectRefusal([&](auto done) { client->BuyMarketListing(listing, done); });

    EXPECT_EQ(ada.Post("/v1/market/" + listing + "/buy", {{"idempotencyKey", "buy-1"}}).Status, 200);
    const Online::Reply owned = ada.Get("/v1/settlers/owned");
    const std::string hers = owned.Record["settlers"][0]["id"];
    ada.Post("/v1/market", {{"settlerId", hers}, {"askingGold", 350}, {"idempotencyKey", "list-1"}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    const std::string back = client->MarketListings().at(0).id;
    Expect("yes: Market trade completed.", [&](auto done) { client->BuyMarketListing(back, done); });
    EXPECT_EQ(client->OwnedSettlers().size(), 2u);
}

TEST_F(OnlineSocialTest, SupportAnswers)
{
    Expect("yes: Support ticket sent to the Vantreth team.",
           [&](auto done) { client->CreateSupportTicket("Rain", "It rains into the hut.", done); });
    ASSERT_EQ(client->SupportTickets().size(), 1u);
    tester.Post("/test/notice", {{"ticket", client->SupportTickets()[0].id}, {"reply", "Build a roof."}});
    tester.Post("/test/notice", {{"title", "Frost"}, {"body", "Winter comes."}, {"severity", "important"}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->SupportTickets()[0].lastStaffReply, "Build a roof.");
    ASSERT_EQ(client->Announcements().size(), 1u);
    EXPECT_EQ(client->Announcements()[0].title, "Frost");

    // Each order has a key of its own, and none is sent while the client is offline.
    ExpectRefusal([&](auto done) { client->CreateSupportTicket("", "", done); });
    tester.Answer("GET", "/v1/me", 401);
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    tester.Requests();
    Expect("no: Connect the account before using this feature.",
           [&](auto done) { client->CreateSupportTicket("Rain", "Still.", done); });
    EXPECT_TRUE(tester.Requests().empty());
}
}
