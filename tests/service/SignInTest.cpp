#include "tests/support/ServiceDevice.h"

#include <chrono>
#include <gtest/gtest.h>

namespace Online
{

namespace
{

constexpr const char* NewPassword = "Spring is 2 months away";

std::string Token(const std::string& link) { return link.substr(link.find('=') + 1); }

httplib::Result SubmitForm(const RunningService& service, const std::string& path, const httplib::Params& form)
{
    return httplib::Client(service.Address()).Post(path, form);
}

}

TEST(HandOff, SignsInThroughTheBrowserOnce)
{
    RunningService service;
    Device phone(service, "phone"), laptop(service, "laptop");
    laptop.Register("Orin");

    const Json start = phone.Post("/v1/auth/device/start").Record;
    const std::string userCode = start["userCode"], url = start["verificationUrl"];
    const Json poll = {{"requestId", start["requestId"]}};
    ASSERT_TRUE(url.starts_with(service.Address() + "/"));
    EXPECT_EQ(phone.Post("/v1/auth/device/status", poll).Record["pending"], true);

    EXPECT_NE(laptop.Get(url.substr(service.Address().size())).Text.find(userCode), std::string::npos);
    EXPECT_EQ(SubmitForm(service, "/link", {{"code", userCode}, {"name", "Orin"}, {"password", "wrong"}})->status, 401);
    EXPECT_EQ(
        SubmitForm(service, "/link", {{"code", userCode}, {"name", "Orin"}, {"password", Device::Password}})->status,
        200);
    EXPECT_EQ(
        SubmitForm(service, "/link", {{"code", userCode}, {"name", "Orin"}, {"password", Device::Password}})->status,
        410);

    const Reply done = phone.Post("/v1/auth/device/status", poll);
    EXPECT_EQ(done.Record["pending"], false);
    phone.Token = done.Record["token"];
    EXPECT_EQ(phone.Get("/v1/me").Record["account"]["username"], "Orin");
    EXPECT_EQ(phone.Post("/v1/auth/device/status", poll).Status, 410);
}

TEST(HandOff, ExpiresAfterFiveMinutes)
{
    RunningService service;
    Device phone(service, "phone");
    const Json start = phone.Post("/v1/auth/device/start").Record;
    phone.Post("/test/config", {{"utc", start["expiresUnix"]}});
    EXPECT_EQ(phone.Post("/v1/auth/device/status", {{"requestId", start["requestId"]}}).Status, 410);
    EXPECT_EQ(phone.Get("/link?code=" + start["userCode"].get<std::string>()).Status, 410);
}

TEST(Email, VerifiesAnAddressThroughTheMailedLink)
{
    RunningService service({"--test", "--verify-email"});
    Device phone(service, "phone");
    EXPECT_EQ(phone.Register("Tala").Record["account"]["emailVerified"], false);
    EXPECT_EQ(phone.SignIn("Tala@frontier.example").Status, 401);

    const std::string first = service.MailedLink();
    EXPECT_EQ(phone.Post("/v1/me/email/verify-request", {{"email", "other@frontier.example"}}).Status, 403);
    EXPECT_EQ(phone.Post("/v1/me/email/verify-request", {{"email", "tala@frontier.example"}}).Status, 200);
    EXPECT_NE(service.MailedLink(), first);

    EXPECT_EQ(phone.Get(first).Status, 200);
    EXPECT_EQ(phone.Get(first).Status, 410);
    EXPECT_EQ(phone.Get("/v1/me").Record["account"]["emailVerified"], true);
    EXPECT_EQ(phone.Post("/v1/me/email/verify-request", {{"email", "Tala@frontier.example"}}).Status, 409);
    EXPECT_EQ(phone.SignIn("Tala@frontier.example").Status, 200);
}

TEST(Email, ResetsAPasswordAndEndsTheOldSignIns)
{
    RunningService service;
    Device phone(service, "phone"), laptop(service, "laptop");
    phone.Register("Wren");
    EXPECT_EQ(laptop.Post("/v1/auth/password-reset/request", {{"account", "Nobody"}}).Status, 200);
    EXPECT_TRUE(std::filesystem::is_empty(service.Data() / "outbox"));
    EXPECT_EQ(laptop.Post("/v1/auth/password-reset/request", {{"account", "wren"}}).Status, 200);

    const std::string link = service.MailedLink();
    EXPECT_EQ(laptop.Get(link).Status, 200);
    EXPECT_EQ(SubmitForm(service, "/reset", {{"token", Token(link)}, {"password", "short"}})->status, 400);
    EXPECT_EQ(SubmitForm(service, "/reset", {{"token", Token(link)}, {"password", NewPassword}})->status, 200);
    EXPECT_EQ(SubmitForm(service, "/reset", {{"token", Token(link)}, {"password", NewPassword}})->status, 410);

    EXPECT_EQ(phone.Get("/v1/me").Status, 401);
    EXPECT_EQ(phone.SignIn("Wren").Status, 401);
    EXPECT_EQ(phone.SignIn("Wren", NewPassword).Status, 200);

    phone.Post("/v1/auth/password-reset/request", {{"account", "wren"}});
    phone.Post("/test/config", {{"utc", phone.Get("/v1/client-config").Record["serverUnix"].get<long long>() + 3601}});
    EXPECT_EQ(phone.Get(service.MailedLink()).Status, 410);
}

TEST(Email, AResetEndsWhateverTheOldPasswordOpened)
{
    RunningService service;
    Device owner(service, "phone"), intruder(service, "stranger");
    owner.Register("Wren");
    intruder.SignIn("Wren");
    intruder.Post("/v1/play-session/acquire");
    const Json handOff = intruder.Post("/v1/auth/device/start").Record;
    SubmitForm(service, "/link", {{"code", handOff["userCode"]}, {"name", "Wren"}, {"password", Device::Password}});
    intruder.Post("/v1/auth/password-reset/request", {{"account", "wren"}});
    const std::string earlier = service.MailedLink();

    owner.Post("/v1/auth/password-reset/request", {{"account", "wren"}});
    const httplib::Params form = {{"token", Token(service.MailedLink())}, {"password", NewPassword}};
    EXPECT_EQ(SubmitForm(service, "/reset", form)->status, 200);
    EXPECT_EQ(intruder.Get("/v1/me").Status, 401);
    EXPECT_EQ(intruder.Post("/v1/auth/device/status", {{"requestId", handOff["requestId"]}}).Status, 410);
    EXPECT_EQ(intruder.Get(earlier).Status, 410);
    EXPECT_EQ(owner.SignIn("Wren", NewPassword).Status, 200);
    EXPECT_EQ(owner.Post("/v1/play-session/acquire").Status, 200);
}

TEST(Email, AFalseLinkIsRefusedAtOnce)
{
    RunningService service;
    Device stranger(service, "stranger");
    const auto timeOfFive = [](const auto& attempt) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < 5; ++i) attempt();
        return std::chrono::steady_clock::now() - start;
    };
    const httplib::Params form = {{"token", "false"}, {"password", NewPassword}};
    const auto reset = timeOfFive([&] { EXPECT_EQ(SubmitForm(service, "/reset", form)->status, 410); });
    const auto signIn = timeOfFive([&] { EXPECT_EQ(stranger.SignIn("Nobody").Status, 401); });
    EXPECT_LT(reset, signIn / 2);
}

TEST(Pages, ShowTextFromOutsideAsText)
{
    RunningService service;
    const auto page = SubmitForm(service, "/link", {{"code", "<script>\"'&"}, {"name", "x"}, {"password", "x"}});
    EXPECT_EQ(page->body.find("<script"), std::string::npos);
    EXPECT_NE(page->body.find("&lt;script&gt;&quot;&#39;&amp;"), std::string::npos);
}

}
