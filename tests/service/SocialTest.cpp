#include "tests/support/ServiceDevice.h"

#include <ctime>
#include <gtest/gtest.h>

namespace Online
{

namespace
{

int Gold(Device& device) { return device.Get("/v1/me").Record["wallet"]["gold"]; }

Json Owned(Device& device) { return device.Get("/v1/settlers/owned").Record["settlers"]; }

}

TEST(Store, SellsEachOfferOnceToAnAccount)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Pia");
    EXPECT_TRUE(Owned(phone).empty());

    const Json store = phone.Get("/v1/store/settlers").Record;
    ASSERT_EQ(store["offers"].size(), 6u);
    const char* const rarities[] = {"Common", "Uncommon", "Rare", "Epic", "Legendary", "Mythic"};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(store["offers"][i]["rarity"], rarities[i]);

    const Json offer = store["offers"][0];
    const Json purchase = {{"offerId", offer["offerId"]}, {"idempotencyKey", "store-1"}};
    const Reply bought = phone.Post("/v1/store/purchase-settler", purchase);
    ASSERT_EQ(bought.Status, 200) << bought.Text;
    EXPECT_EQ(bought.Record["settler"]["displayName"], offer["displayName"]);
    EXPECT_EQ(bought.Record["wallet"]["gold"], 1000 - offer["priceGold"].get<int>());

    // The same request again is a lost answer, another one a second purchase.
    EXPECT_EQ(phone.Post("/v1/store/purchase-settler", purchase).Text, bought.Text);
    EXPECT_EQ(
        phone.Post("/v1/store/purchase-settler", {{"offerId", offer["offerId"]}, {"idempotencyKey", "store-2"}}).Status,
        409);
    EXPECT_EQ(phone
                  .Post("/v1/store/purchase-settler",
                        {{"offerId", store["offers"][5]["offerId"]}, {"idempotencyKey", "store-3"}})
                  .Status,
              409);
    EXPECT_EQ(Owned(phone).size(), 1u);
    EXPECT_EQ(Gold(phone), 1000 - offer["priceGold"].get<int>());
    EXPECT_EQ(phone
                  .Post("/v1/market",
                        {{"settlerId", Owned(phone)[0]["id"]}, {"askingGold", 10}, {"idempotencyKey", "list-1"}})
                  .Status,
              409);

    phone.Post("/test/config", {{"utc", store["refreshUnix"]}});
    const Json tomorrow = phone.Get("/v1/store/settlers").Record;
    EXPECT_EQ(tomorrow["day"], store["day"].get<int>() + 1);
    EXPECT_NE(tomorrow["offers"][0]["offerId"], offer["offerId"]);
}

TEST(Market, MovesSettlerAndGoldTogether)
{
    RunningService service;
    Device seller(service, "seller"), buyer(service, "buyer");
    seller.Register("Soren");
    buyer.Register("Buyer");
    seller.Post("/test/account",
                {{"account", "Soren"},
                 {"settler", {{"id", "uma"}, {"displayName", "Uma Vale"}, {"rarity", "Rare"}, {"tradeable", true}}}});

    const auto list = [](Device& device, int gold, const char* key) {
        return device.Post("/v1/market", {{"settlerId", "uma"}, {"askingGold", gold}, {"idempotencyKey", key}}).Status;
    };
    EXPECT_EQ(list(buyer, 333, "list-1"), 403);
    EXPECT_EQ(list(seller, 0, "list-2"), 400);
    EXPECT_EQ(list(seller, 1'000'001, "list-3"), 400);
    EXPECT_EQ(list(seller, 333, "list-4"), 200);
    EXPECT_EQ(list(seller, 333, "list-4"), 200);
    EXPECT_EQ(list(seller, 333, "list-5"), 409);
    EXPECT_EQ(Gold(seller), 1000 - 7);
    EXPECT_EQ(Owned(seller)[0]["listed"], true);

    const Json listing = buyer.Get("/v1/market?limit=50").Record["listings"][0];
    EXPECT_EQ(listing["sellerName"], "Soren");
    EXPECT_EQ(listing["settler"]["displayName"], "Uma Vale");
    const std::string buy = "/v1/market/" + listing["id"].get<std::string>() + "/buy";
    EXPECT_EQ(seller.Post(buy, {{"idempotencyKey", "buy-1"}}).Status, 409);
    buyer.Post("/test/account", {{"account", "Buyer"}, {"gold", 332}});
    EXPECT_EQ(buyer.Post(buy, {{"idempotencyKey", "buy-1"}}).Status, 409);
    buyer.Post("/test/account", {{"account", "Buyer"}, {"gold", 333}});
    EXPECT_EQ(buyer.Post(buy, {{"idempotencyKey", "buy-2"}}).Status, 200);
    EXPECT_EQ(buyer.Post(buy, {{"idempotencyKey", "buy-2"}}).Status, 200);

    EXPECT_EQ(Gold(buyer), 0);
    EXPECT_EQ(Gold(seller), 1000 - 7 + 333 - 34);
    EXPECT_TRUE(Owned(seller).empty());
    EXPECT_EQ(Owned(buyer)[0]["displayName"], "Uma Vale");
    EXPECT_EQ(Owned(buyer)[0]["listed"], false);
}

TEST(Market, ReturnsASettlerUnsoldAfterAWeek)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Kai");
    phone.Post("/test/account",
               {{"account", "Kai"}, {"settler", {{"id", "uma"}, {"displayName", "Uma Vale"}, {"tradeable", true}}}});
    phone.Post("/v1/market", {{"settlerId", "uma"}, {"askingGold", 5}, {"idempotencyKey", "list-1"}});
    phone.Post("/test/config", {{"utc", phone.Get("/v1/market").Record["listings"][0]["expiresUnix"]}});
    EXPECT_TRUE(phone.Get("/v1/market").Record["listings"].empty());
    EXPECT_EQ(Owned(phone)[0]["listed"], false);
}

TEST(Friends, BecomeFriendsWhenTheRequestIsReturned)
{
    RunningService service;
    Device mara(service, "mara"), ivo(service, "ivo");
    mara.Register("Mara");
    const std::string ivoId = ivo.Register("Ivo").Record["account"]["id"];
    const Json colony = {{"name", "Pine Hollow"}, {"level", 3}, {"founderNames", {"Ari", "Briar"}}, {"secret", "axe"}};
    EXPECT_EQ(ivo.Put("/v1/me/profile", {{"displayName", "Ivo"}, {"bio", "Miner"}, {"publicColony", colony}}).Status,
              200);

    const Json odd = {{"founderNames", {"Ari", 1}}};
    EXPECT_EQ(ivo.Put("/v1/me/profile", {{"displayName", "Ivo"}, {"bio", ""}, {"publicColony", odd}}).Status, 400);

    EXPECT_EQ(mara.Post("/v1/friends/request", {{"playerId", "mara"}}).Status, 400);
    EXPECT_EQ(mara.Post("/v1/friends/request", {{"playerId", "Nobody"}}).Status, 404);
    EXPECT_EQ(mara.Post("/v1/friends/request", {{"playerId", ivoId}}).Status, 200);

    const Json pending = mara.Get("/v1/friends").Record["friends"][0];
    EXPECT_EQ(pending["friendStatus"], "pending");
    EXPECT_EQ(pending["direction"], "outgoing");
    EXPECT_EQ(pending["publicColony"]["name"], "");
    EXPECT_EQ(ivo.Get("/v1/friends").Record["friends"][0]["direction"], "incoming");

    EXPECT_EQ(ivo.Post("/v1/friends/request", {{"playerId", "MARA"}}).Status, 200);
    ivo.Post("/v1/presence/heartbeat");
    const Json profile = mara.Get("/v1/friends").Record["friends"][0];
    EXPECT_EQ(profile["friendStatus"], "friends");
    EXPECT_EQ(profile["direction"], "mutual");
    EXPECT_EQ(profile["online"], true);
    EXPECT_EQ(profile["publicColony"]["founderNames"], colony["founderNames"]);
    EXPECT_FALSE(profile["publicColony"].contains("secret"));
    EXPECT_EQ(ivo.Get("/v1/friends").Record["friends"][0]["online"], false);
    EXPECT_EQ(ivo.Post("/v1/friends/request", {{"playerId", "MARA"}}).Status, 409);

    // Whoever waits for an answer stands above all friends.
    Device zora(service, "zora");
    zora.Register("Zora");
    zora.Post("/v1/friends/request", {{"playerId", "ivo"}});
    const Json friends = ivo.Get("/v1/friends").Record["friends"];
    EXPECT_EQ(friends[0]["username"], "Zora");
    EXPECT_EQ(friends[1]["username"], "Mara");
}

TEST(Friends, AreOnlineFromTheStartUntilTheySignOut)
{
    RunningService service;
    Device mara(service, "mara"), ivo(service, "ivo");
    mara.Register("Mara");
    ivo.Register("Ivo");
    mara.Post("/v1/friends/request", {{"playerId", "ivo"}});
    ivo.Post("/v1/friends/request", {{"playerId", "mara"}});
    const auto isOnline = [&] { return mara.Get("/v1/friends").Record["friends"][0]["online"]; };
    EXPECT_EQ(isOnline(), false);
    ivo.Post("/v1/play-session/acquire");
    EXPECT_EQ(isOnline(), true);
    ivo.Post("/v1/auth/logout");
    EXPECT_EQ(isOnline(), false);
}

TEST(Friends, AreOnlineNoLongerThanTheClockWasAhead)
{
    RunningService service;
    Device mara(service, "mara"), ivo(service, "ivo");
    mara.Post("/test/config", {{"utc", std::time(nullptr) + 86400}});
    mara.Register("Mara");
    ivo.Register("Ivo");
    mara.Post("/v1/friends/request", {{"playerId", "ivo"}});
    ivo.Post("/v1/friends/request", {{"playerId", "mara"}});
    ivo.Post("/v1/presence/heartbeat");
    EXPECT_EQ(mara.Get("/v1/friends").Record["friends"][0]["online"], true);
    mara.Post("/test/config", {{"utc", std::time(nullptr)}});
    EXPECT_EQ(mara.Get("/v1/friends").Record["friends"][0]["online"], false);
}

TEST(Clan, SharesChatBankAndWeeklyGoal)
{
    RunningService service;
    Device owner(service, "owner"), member(service, "member"), stranger(service, "stranger");
    owner.Register("Owner");
    member.Register("Member");
    stranger.Register("Stranger");
    EXPECT_TRUE(owner.Get("/v1/clans/mine").Record["clan"].is_null());

    EXPECT_EQ(owner.Post("/v1/clans", {{"name", "ab"}, {"description", ""}}).Status, 400);
    EXPECT_EQ(owner.Post("/v1/clans", {{"name", "Pine Hollow"}, {"description", "A new clan."}}).Status, 200);
    EXPECT_EQ(owner.Post("/v1/clans", {{"name", "Another"}, {"description", ""}}).Status, 409);
    EXPECT_EQ(stranger.Post("/v1/clans", {{"name", "PINE hollow"}, {"description", ""}}).Status, 409);
    EXPECT_EQ(member.Post("/test/account", {{"account", "Member"}, {"clan", "pine hollow"}}).Status, 200);

    const Json clan = owner.Get("/v1/clans/mine").Record;
    EXPECT_EQ(clan["members"].size(), 2u);
    EXPECT_EQ(member.Get("/v1/me").Record["account"]["clanName"], "Pine Hollow");
    const std::string path = "/v1/clans/" + clan["clan"]["id"].get<std::string>();

    EXPECT_EQ(stranger.Get(path + "/messages?limit=40").Status, 403);
    EXPECT_EQ(stranger.Post(path + "/messages", {{"message", "Hello"}}).Status, 403);
    EXPECT_EQ(stranger.Post(path + "/donations", {{"amount", 10}, {"idempotencyKey", "donate-1"}}).Status, 403);
    for (const char* const text : {"First", "Second", "Third"})
        EXPECT_EQ(member.Post(path + "/messages", {{"message", text}}).Status, 200);
    const Json messages = owner.Get(path + "/messages?limit=2").Record["messages"];
    EXPECT_EQ(messages[0]["body"], "Second");
    EXPECT_EQ(messages[1]["body"], "Third");

    EXPECT_EQ(member.Post(path + "/donations", {{"amount", -10}, {"idempotencyKey", "donate-1"}}).Status, 400);
    EXPECT_EQ(member.Post(path + "/donations", {{"amount", 1001}, {"idempotencyKey", "donate-2"}}).Status, 409);
    EXPECT_EQ(member.Post(path + "/donations", {{"amount", 500}, {"idempotencyKey", "donate-3"}}).Status, 200);
    EXPECT_EQ(member.Post(path + "/donations", {{"amount", 500}, {"idempotencyKey", "donate-3"}}).Status, 200);
    const Json after = owner.Get("/v1/clans/mine").Record;
    EXPECT_EQ(after["clan"]["goldBank"], 500);
    EXPECT_EQ(after["members"][1]["donatedGold"], 500);
    EXPECT_EQ(after["goals"][0]["progress"], 500);
    EXPECT_EQ(after["goals"][0]["completed"], 1);
    EXPECT_EQ(Gold(member), 500);

    owner.Post("/test/config", {{"utc", after["goals"][0]["endsUnix"]}});
    EXPECT_EQ(owner.Get("/v1/clans/mine").Record["goals"][0]["progress"], 0);
}

TEST(Clan, LetsFriendsOfItsOwnerInByItsName)
{
    RunningService service;
    Device owner(service, "owner"), guest(service, "guest"), other(service, "other");
    owner.Register("Owner");
    guest.Register("Guest");
    other.Register("Other");
    owner.Post("/v1/clans", {{"name", "Pine Hollow"}, {"description", ""}});
    const Json sameName = {{"name", " pine HOLLOW"}, {"description", ""}};

    owner.Post("/v1/friends/request", {{"playerId", "Guest"}});
    const Reply refused = guest.Post("/v1/clans", sameName);
    EXPECT_EQ(refused.Status, 409);
    EXPECT_EQ(refused.Message(), "Another clan has this name. To join it, become friends with its owner first.");
    guest.Post("/v1/friends/request", {{"playerId", "Owner"}});
    EXPECT_EQ(guest.Post("/v1/clans", sameName).Status, 200);
    EXPECT_EQ(guest.Post("/v1/clans", sameName).Status, 409);
    EXPECT_EQ(owner.Get("/v1/clans/mine").Record["members"][1]["username"], "Guest");
    EXPECT_EQ(guest.Get("/v1/me").Record["account"]["clanRole"], "member");

    // Nobody brings strangers in.
    guest.Post("/v1/friends/request", {{"playerId", "Other"}});
    other.Post("/v1/friends/request", {{"playerId", "Guest"}});
    EXPECT_EQ(other.Post("/v1/clans", sameName).Status, 409);
}

TEST(Support, ShowsRepliesAndAnnouncements)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Lena");
    const Json ticket = {
        {"subject", "Lost axe"}, {"message", "It was here."}, {"category", "gameplay"}, {"priority", "normal"}};
    EXPECT_EQ(phone.Post("/v1/tickets", ticket).Status, 200);
    Json second = ticket;
    second["subject"] = std::string(121, 'x');
    EXPECT_EQ(phone.Post("/v1/tickets", second).Status, 400);
    second["subject"] = "Found it";
    EXPECT_EQ(phone.Post("/v1/tickets", second).Status, 200);

    const Json tickets = phone.Get("/v1/tickets").Record["tickets"];
    EXPECT_EQ(tickets[0]["subject"], "Found it");
    phone.Post("/test/notice", {{"ticket", tickets[1]["id"]}, {"reply", "Look behind the well."}});
    const Json answered = phone.Get("/v1/tickets").Record["tickets"][1];
    EXPECT_EQ(answered["staffReplyCount"], 1);
    EXPECT_EQ(answered["lastStaffReply"], "Look behind the well.");

    phone.Post("/test/notice", {{"title", "Snow"}, {"body", "It will snow."}, {"severity", "important"}});
    EXPECT_EQ(phone.Get("/v1/announcements").Record["announcements"][0]["title"], "Snow");
}

}
