#include "tests/support/ServiceDevice.h"

#include <gtest/gtest.h>

namespace Online
{

TEST(Account, SignsInByNameOrEmailWhateverTheirCase)
{
    RunningService service;
    Device phone(service, "phone"), tablet(service, "tablet");
    const Reply created = phone.Register("Élan_42");
    ASSERT_EQ(created.Status, 200) << created.Text;
    EXPECT_EQ(created.Record["account"]["username"], "Élan_42");
    EXPECT_EQ(created.Record["account"]["emailVerified"], true);

    const Json account = phone.Get("/v1/me").Record;
    EXPECT_EQ(account["wallet"]["gold"], 1000);
    for (const char* const name : {"Élan_42", "éLAN_42", "éLAN_42@Frontier.example"})
        EXPECT_EQ(tablet.SignIn(name).Record["account"]["id"], account["account"]["id"]) << name;

    const Reply wrong = tablet.SignIn("Élan_42", "Winter is 2 long road"), unknown = tablet.SignIn("Nobody");
    EXPECT_EQ(wrong.Status, 401);
    EXPECT_EQ(unknown.Status, 401);
    EXPECT_EQ(wrong.Text, unknown.Text);
}

TEST(Account, RefusesWhatThePlayerMustMend)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Taken");

    const struct
    {
        const char *Name, *Email, *DisplayName, *Password;
        int Status;
    } cases[] = {
        {"Åb", "a@b.c", "Åsa", Device::Password, 400},
        {"has-hyphen", "a@b.c", "Åsa", Device::Password, 400},
        {"seventeen_and_eight_more_", "a@b.c", "Åsa", Device::Password, 400},
        {"Åsa", "a@.cd", "Åsa", Device::Password, 400},
        {"Åsa", "@ab.c", "Åsa", Device::Password, 400},
        {"Åsa", "a@bcd.", "Åsa", Device::Password, 400},
        {"Åsa", "a@b.c", "Å", Device::Password, 400},
        {"Åsa", "a@b.c", "Åsa", "Winter 1 lon", 200},
        {"Åse", "a@b.d", "Åsa", "Winter 1 lo", 400},
        {"Åse", "a@b.d", "Åsa", "winter is 1 long road", 400},
        {"Åse", "a@b.d", "Åsa", "WINTER IS 1 LONG ROAD", 400},
        {"Åse", "a@b.d", "Åsa", "Winter is a long road", 400},
        {"tAKEN", "a@b.d", "Åsa", Device::Password, 409},
        {"Åse", "TAKEN@frontier.EXAMPLE", "Åsa", Device::Password, 409},
    };
    for (const auto& [name, email, displayName, password, status] : cases)
    {
        const Reply reply =
            phone.Post("/v1/auth/register",
                       {{"username", name}, {"password", password}, {"email", email}, {"displayName", displayName}});
        EXPECT_EQ(reply.Status, status) << name << " " << email << " " << displayName << " " << password;
        EXPECT_EQ(reply.Record.contains("error"), status != 200);
    }
}

// Others see them in a line, where one more would look like somebody else's.
TEST(Account, WritesNamesMessagesAndSubjectsInOneLine)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");
    for (const char* const mark : {"\n", "\r", "\x7F", "\xC2\x85", "\u2028", "\u2029", "\u202E", "\u2067"})
    {
        const std::string forged = std::string("Mara") + mark + "IVO: Hi", plain = "Mara IVO: Hi";
        phone.Put("/v1/me/profile", {{"displayName", forged}, {"publicColony", {{"name", forged}}}});
        const Json account = phone.Get("/v1/me").Record["account"];
        EXPECT_EQ(account["displayName"], plain);
        EXPECT_EQ(account["publicColony"]["name"], plain);

        phone.Post("/v1/clans", {{"name", forged}, {"description", ""}});
        const Json clan = phone.Get("/v1/clans/mine").Record["clan"];
        const std::string chat = "/v1/clans/" + clan["id"].get<std::string>() + "/messages";
        phone.Post(chat, {{"message", forged}});
        phone.Post("/v1/tickets", {{"subject", forged}, {"message", "Hello"}});
        EXPECT_EQ(clan["name"], plain);
        EXPECT_EQ(phone.Get(chat).Record["messages"].back()["body"], plain);
        EXPECT_EQ(phone.Get("/v1/tickets").Record["tickets"][0]["subject"], plain);
    }
}

}
