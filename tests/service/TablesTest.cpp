#include "tests/support/ServiceDevice.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sqlite3.h>

namespace Online
{

struct TablesTest : testing::Test
{
    TablesTest()
    {
        Device(service, "phone").Register("Mara");
        service.End(SIGTERM);
        sqlite3_open((service.Data() / "service.sqlite").c_str(), &database);
    }
    ~TablesTest() override { sqlite3_close(database); }

    std::vector<std::string> Ask(const std::string& sql)
    {
        std::vector<std::string> values;
        const auto take = [](void* values, int, char** row, char**) {
            static_cast<std::vector<std::string>*>(values)->emplace_back(row[0]);
            return 0;
        };
        EXPECT_EQ(sqlite3_exec(database, sql.c_str(), take, &values, nullptr), SQLITE_OK) << sql;
        return values;
    }

    RunningService service;
    sqlite3* database = nullptr;
};

// What some later version may bring.
TEST_F(TablesTest, MayGetNewColumns)
{
    for (const std::string& table : Ask("SELECT name FROM sqlite_master WHERE type = 'table'"))
        Ask("ALTER TABLE " + table + " ADD COLUMN later TEXT");
    service.Restart();
    Device mara(service, "phone"), ivo(service, "tablet");
    EXPECT_EQ(mara.SignIn("Mara").Status, 200);
    EXPECT_EQ(ivo.Register("Ivo").Status, 200);
    EXPECT_EQ(mara.Upload("{}", 0).Status, 200);
    const std::string offer = mara.Get("/v1/store/settlers").Record["offers"][0]["offerId"];
    mara.Post("/v1/clans", {{"name", "Pine Hollow"}, {"description", ""}});
    const std::string clan = "/v1/clans/" + mara.Get("/v1/clans/mine").Record["clan"]["id"].get<std::string>();
    const Json uma = {{"id", "uma"}, {"displayName", "Uma Vale"}, {"tradeable", true}};
    const struct
    {
        std::string Path;
        Json Record;
    } orders[] = {
        {"/v1/auth/device/start", Json::object()},
        {"/v1/auth/password-reset/request", {{"account", "Mara"}}},
        {"/v1/friends/request", {{"playerId", "Ivo"}}},
        {clan + "/messages", {{"message", "Hello"}}},
        {clan + "/donations", {{"amount", 1}, {"idempotencyKey", "1"}}},
        {"/v1/store/purchase-settler", {{"offerId", offer}, {"idempotencyKey", "2"}}},
        {"/test/account", {{"account", "Mara"}, {"settler", uma}}},
        {"/v1/market", {{"settlerId", "uma"}, {"askingGold", 5}, {"idempotencyKey", "3"}}},
        {"/v1/tickets", {{"subject", "Axe"}, {"message", "Lost."}}},
        {"/test/notice", {{"title", "Snow"}}},
    };
    for (const auto& [path, record] : orders) EXPECT_EQ(mara.Post(path, record).Status, 200) << path;
}

TEST_F(TablesTest, HaveAVersion)
{
    const std::string version = Ask("PRAGMA user_version")[0];
    EXPECT_NE(version, "0");

    const std::filesystem::path copy = service.Data() / "service.sqlite.copy";
    const std::string before = ReadFile(copy);
    Ask("PRAGMA user_version = 1000");
    EXPECT_THROW(service.Restart(), std::runtime_error);
    EXPECT_NE(service.Log().find("A newer Vantreth"), std::string::npos);
    EXPECT_EQ(ReadFile(copy), before);

    // As in the folders of the first players: no later step has added anything.
    Ask("CREATE TABLE first AS SELECT id, username, usernameKey, displayName, email, emailKey, emailVerified, bio, "
        "salt, password, createdUnix, lastSeenUnix, heartbeatUnix, gold, walletRevision, leaseDevice, leaseUntilUnix, "
        "publicColony FROM accounts");
    for (const std::string& table : Ask("SELECT name FROM sqlite_master WHERE type = 'table' AND name <> 'first'"))
        Ask("DROP TABLE " + table);
    Ask("ALTER TABLE first RENAME TO accounts");
    Ask("PRAGMA user_version = 0");
    service.Restart();
    EXPECT_EQ(Device(service, "phone").SignIn("Mara").Status, 200);
    EXPECT_EQ(Ask("PRAGMA user_version")[0], version);
}

}
