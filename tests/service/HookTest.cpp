#include "tests/support/ServiceDevice.h"

#include <chrono>
#include <gtest/gtest.h>

namespace Online
{

TEST(Hooks, FailTheComingRequestsAsAsked)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");

    phone.Post("/test/answer",
               {{"method", "GET"}, {"path", "/v1/*"}, {"status", 503}, {"message", "Away."}, {"times", 2}});
    EXPECT_EQ(phone.Get("/v1/me").Message(), "Away.");
    EXPECT_EQ(phone.Get("/v1/market?limit=50").Status, 503);
    EXPECT_EQ(phone.Get("/v1/me").Status, 200);

    phone.Post("/test/answer", {{"method", "GET"}, {"path", "/v1/me"}, {"body", "{\"account\":"}, {"times", 0}});
    for (int i = 0; i < 3; ++i) EXPECT_EQ(phone.Get("/v1/me").Text, "{\"account\":");
    phone.Delete("/test/answer");

    phone.Post("/test/answer", {{"method", "GET"}, {"path", "/v1/me"}, {"delayMs", 200}});
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(phone.Get("/v1/me").Status, 200);
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(200));
}

TEST(Hooks, LoseAnAnswerWhoseWorkWasDone)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");
    phone.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"drop", true}});
    EXPECT_EQ(phone.Upload("lost", 0).Status, 0);
    EXPECT_EQ(phone.Get("/v1/cloud-save/metadata").Record["revision"], 0);

    phone.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"drop", true}, {"carryOut", true}});
    EXPECT_EQ(phone.Upload("stored", 0).Status, 0);
    EXPECT_EQ(phone.Get("/v1/cloud-save").Record["payload"], "stored");
}

TEST(Hooks, PlayTheOtherDevice)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");
    phone.Post("/v1/play-session/acquire");
    phone.Upload("mine", 0);

    phone.Post("/test/lease", {{"account", "Mara"}, {"deviceId", "tablet"}});
    EXPECT_EQ(phone.Post("/v1/play-session/acquire").Status, 409);
    phone.Post("/test/cloud", {{"account", "Mara"}, {"payload", "theirs"}, {"sequence", 9}, {"checksum", "wrong"}});
    EXPECT_EQ(phone.Upload("mine again", 1).Status, 409);
    EXPECT_EQ(phone.Get("/v1/cloud-save").Record["checksum"], "wrong");

    // The tablet's lease runs out, and after a long sleep the phone's own is renewed.
    const long long now = phone.Get("/v1/client-config").Record["serverUnix"];
    phone.Post("/test/config", {{"utc", now + 91}});
    EXPECT_EQ(phone.Post("/v1/play-session/acquire").Status, 200);
    phone.Post("/test/config", {{"utc", now + 10000}});
    EXPECT_GT(phone.Post("/v1/presence/heartbeat").Record["playSessionLeaseUntilUnix"], now + 10000);
}

TEST(Hooks, TellWhatTheGameSent)
{
    RunningService service;
    Device phone(service, "0123456789abcdef0123456789abcdef");
    phone.Register("Mara");
    phone.Delete("/test/requests");
    phone.Get("/v1/market?limit=50");
    phone.Send("POST", "/v1/friends/request", "{ \"playerId\": \"Ivo\" }");

    const Json requests = phone.Get("/test/requests").Record["requests"];
    ASSERT_EQ(requests.size(), 2u);
    const Json market = {{"method", "GET"},
                         {"path", "/v1/market?limit=50"},
                         {"platform", "android"},
                         {"version", "320"},
                         {"deviceId", "0123456789abcdef0123456789abcdef"},
                         {"account", "Mara"},
                         {"body", ""}};
    EXPECT_EQ(requests[0], market);
    EXPECT_EQ(requests[1]["body"], "{ \"playerId\": \"Ivo\" }");

    phone.Post("/test/reset");
    EXPECT_EQ(phone.Get("/v1/me").Status, 401);
    EXPECT_EQ(phone.Register("Mara").Status, 200);
}

}
