#include "tests/support/ServiceDevice.h"

#include <ctime>
#include <gtest/gtest.h>
#include <thread>

namespace Online
{

TEST(PlaySession, LetsOneDevicePlayUntilItSignsOut)
{
    RunningService service;
    Device phone(service, "phone"), tablet(service, "tablet");
    phone.Register("Mara");
    tablet.SignIn("Mara");

    EXPECT_EQ(phone.Post("/v1/play-session/acquire").Record["active"], true);
    EXPECT_EQ(phone.Post("/v1/play-session/acquire").Status, 200);
    EXPECT_EQ(tablet.Post("/v1/play-session/acquire").Status, 409);
    EXPECT_EQ(tablet.Post("/v1/presence/heartbeat").Record["playSessionLeaseUntilUnix"], 0);
    EXPECT_GT(phone.Post("/v1/presence/heartbeat").Record["playSessionLeaseUntilUnix"], 0);

    EXPECT_EQ(phone.Post("/v1/auth/logout").Status, 200);
    EXPECT_EQ(phone.Get("/v1/me").Status, 401);
    EXPECT_EQ(tablet.Post("/v1/play-session/acquire").Status, 200);
}

TEST(PlaySession, ForgetsALeaseFromAWrongClock)
{
    RunningService service;
    Device phone(service, "phone"), tablet(service, "tablet");
    phone.Post("/test/config", {{"utc", std::time(nullptr) + 365 * 86400}});
    phone.Register("Mara");
    phone.Post("/v1/play-session/acquire");
    phone.Post("/test/config", {{"utc", std::time(nullptr)}});
    tablet.SignIn("Mara");
    EXPECT_EQ(tablet.Post("/v1/play-session/acquire").Status, 200);
    EXPECT_EQ(phone.Post("/v1/play-session/acquire").Status, 409);

    // Every clock is put right by a little now and then.
    phone.Post("/test/config", {{"utc", std::time(nullptr) - 30}});
    EXPECT_EQ(phone.Post("/v1/play-session/acquire").Status, 409);
}

TEST(CloudSave, ComesBackToTheCharacter)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Ivo");
    EXPECT_EQ(phone.Get("/v1/cloud-save/metadata").Record["hasPayload"], false);

    const std::string payload = std::string("  {\"Name\":\"Ünal\\u00e9 \\\"한국\\\" 😀\"}\r\n\t") + '\0' + " \n";
    const Reply stored = phone.Upload(payload, 0, 5'000'000'000);
    ASSERT_EQ(stored.Status, 200) << stored.Text;
    EXPECT_EQ(stored.Record["revision"], 1);

    const Json copy = phone.Get("/v1/cloud-save").Record;
    EXPECT_EQ(copy["payload"], payload);
    EXPECT_EQ(copy["sequence"], 5'000'000'000);
    EXPECT_EQ(copy["checksum"], Checksum(payload));

    EXPECT_EQ(phone.Upload("newer", 0).Status, 409);
    Json damaged = {{"payload", "newer"}, {"sequence", 6}, {"expectedRevision", 1}, {"checksum", Checksum("other")}};
    EXPECT_EQ(phone.Put("/v1/cloud-save", damaged).Status, 400);
    EXPECT_EQ(phone.Get("/v1/cloud-save").Record["payload"], payload);
}

TEST(CloudSave, TakesNothingFromADeviceThatSleptWhileAnotherOnePlays)
{
    RunningService service;
    Device laptop(service, "laptop"), tablet(service, "tablet");
    laptop.Register("Mara");
    laptop.Post("/v1/play-session/acquire");
    EXPECT_EQ(laptop.Upload("before the sleep", 0).Status, 200);

    // Nobody has played meanwhile: it goes on as if nothing had been.
    laptop.Post("/test/config", {{"utc", std::time(nullptr) + 100}});
    EXPECT_EQ(laptop.Upload("after a nap", 1).Status, 200);

    tablet.SignIn("Mara");
    EXPECT_EQ(tablet.Post("/v1/play-session/acquire").Status, 200);
    const Reply refused = laptop.Upload("after a long sleep", 2);
    EXPECT_EQ(refused.Status, 409);
    EXPECT_EQ(refused.Message(), "Your colony is open on another device. Sign out there or try again in two minutes.");
    EXPECT_EQ(tablet.Upload("from the tablet", 2).Status, 200);

    // The tablet's lease runs out as well.
    laptop.Post("/test/config", {{"utc", std::time(nullptr) + 200}});
    EXPECT_EQ(laptop.Upload("much later", 3).Status, 200);
}

TEST(CloudSave, TakesOneOfTwoUploadsOfTheSameMoment)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Voss");
    for (int revision = 0; revision < 10; ++revision)
    {
        int statuses[2];
        std::thread devices[2];
        for (int i = 0; i < 2; ++i)
            devices[i] = std::thread([&, i] {
                Device device(service, "device");
                device.Token = phone.Token;
                statuses[i] = device.Upload("from device " + std::to_string(i), revision).Status;
            });
        for (std::thread& device : devices) device.join();
        EXPECT_EQ(std::min(statuses[0], statuses[1]), 200);
        EXPECT_EQ(std::max(statuses[0], statuses[1]), 409);
    }
}

}
