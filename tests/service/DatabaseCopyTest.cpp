#include "tests/support/ServiceDevice.h"

#include <csignal>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <optional>
#include <sqlite3.h>
#include <thread>

namespace Online
{

struct DatabaseCopyTest : testing::Test
{
    DatabaseCopyTest()
    {
        phone.Register("Mara");
        phone.Upload("{\"colony\":1}", 0);
        service.End(SIGTERM);
    }

    int SignIn(const std::string& name) { return Device(service, "phone").SignIn(name).Status; }
    // Whoever registers or signs out doesn't wait for the copy.
    void UntilCopyHas(const std::string& text, bool isThere = true)
    {
        const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while ((ReadFile(copy).find(text) != std::string::npos) != isThere)
        {
            ASSERT_LT(std::chrono::steady_clock::now(), patience);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    bool IsThere(const std::string& ending) { return std::filesystem::exists(database.string() + ending); }

    RunningService service;
    Device phone{service, "phone"};
    const std::filesystem::path database = service.Data() / "service.sqlite", copy = database.string() + ".copy";
};

TEST_F(DatabaseCopyTest, TakesThePlaceOfALostDatabase)
{
    const auto fill = [this](size_t from, char with) {
        std::string text = ReadFile(database);
        std::fill(text.begin() + static_cast<std::ptrdiff_t>(from), text.end(), with);
        std::ofstream(database, std::ios::binary) << text;
    };
    const struct
    {
        const char* What;
        std::function<void()> Happens;
    } cases[] = {
        {"missing", [&] { std::filesystem::remove(database); }},
        {"empty", [&] { std::filesystem::resize_file(database, 0); }},
        {"cut", [&] { std::filesystem::resize_file(database, 20000); }},
        {"nothing but zeros", [&] { fill(0, 0); }},
        {"damaged after its first pages", [&] { fill(12288, 'x'); }},
        {"without the last account", [&] { std::filesystem::resize_file(database.string() + "-wal", 0); }},
    };
    int number = 0;
    for (const auto& [what, happens] : cases)
    {
        SCOPED_TRACE(what);
        // A sudden end leaves a log of the last changes. It would damage the copy as well.
        service.Restart();
        Device(service, "phone").Register("Late" + std::to_string(number));
        UntilCopyHas("Late" + std::to_string(number));
        service.End(SIGKILL);
        ASSERT_TRUE(IsThere("-wal"));
        happens();

        service.Restart();
        Device again(service, "phone");
        EXPECT_EQ(again.SignIn("Mara").Status, 200);
        EXPECT_EQ(again.Get("/v1/cloud-save").Record["payload"], "{\"colony\":1}");
        EXPECT_EQ(SignIn("Late" + std::to_string(number)), 200);
        EXPECT_TRUE(IsThere(".aside" + std::to_string(++number) + "-wal"));
        EXPECT_EQ(IsThere(".aside" + std::to_string(number)), std::string(what) != "missing");
        EXPECT_NE(service.Log().find("Its copy has taken its place."), std::string::npos);
        EXPECT_TRUE(IsThere(".copy"));
        service.End(SIGKILL);
    }
}

TEST_F(DatabaseCopyTest, IsMadeAtTheStart)
{
    std::filesystem::remove(copy);
    service.Restart();
    UntilCopyHas("Mara");
}

TEST_F(DatabaseCopyTest, BringsNoSignInBackThatHasEnded)
{
    service.Restart();
    Device again(service, "phone");
    again.Token = phone.Token;
    EXPECT_EQ(again.Post("/v1/auth/logout").Status, 200);
    UntilCopyHas(Checksum(phone.Token), false);
    service.End(SIGKILL);
    std::filesystem::remove(database);
    service.Restart();
    Device stranger(service, "stranger");
    stranger.Token = phone.Token;
    EXPECT_EQ(stranger.Get("/v1/me").Status, 401);
    EXPECT_EQ(SignIn("Mara"), 200);
}

TEST_F(DatabaseCopyTest, BringsNoPasswordBackThatWasReset)
{
    service.Restart();
    Device again(service, "phone");
    again.Post("/v1/auth/password-reset/request", {{"account", "Mara"}});
    const std::string link = service.MailedLink(), token = link.substr(link.find('=') + 1);
    EXPECT_EQ(again.Send("POST", "/reset", "password=Spring+is+2+months+away&token=" + token).Status, 200);
    UntilCopyHas(Checksum(phone.Token), false);
    service.End(SIGKILL);
    std::filesystem::remove(database);
    service.Restart();
    EXPECT_EQ(SignIn("Mara"), 401);
    EXPECT_EQ(Device(service, "phone").SignIn("Mara", "Spring is 2 months away").Status, 200);
}

TEST_F(DatabaseCopyTest, LeavesAllAsItIsWhenNothingCanBeRead)
{
    const std::string older = ReadFile(database);
    service.Restart();
    Device(service, "phone").Register("Late");
    service.End(SIGTERM);
    const std::string whole = ReadFile(database), damaged = whole.substr(0, 12288) + std::string(20000, 'x');
    // Its accounts can still be read.
    const std::string damagedAtTheEnd = whole.substr(0, whole.size() - 4096) + std::string(4096, 'x');
    const std::string unreadable = "The accounts in " + database.string() + " cannot be read";
    const struct
    {
        const char* What;
        std::optional<std::string> Database, Copy;
        std::string Says;
    } cases[] = {
        {"both are damaged", damaged, damaged, unreadable},
        {"the copy of a lost one is damaged", std::nullopt, damaged, unreadable},
        {"there is no copy", damaged, std::nullopt, unreadable},
        {"the copy of an older one is damaged", older, damagedAtTheEnd, "To go on with them, move " + copy.string()},
    };
    const auto write = [](const std::filesystem::path& file, const std::optional<std::string>& text) {
        std::filesystem::remove(file);
        if (text) std::ofstream(file, std::ios::binary) << *text;
    };
    for (const auto& [what, ofDatabase, ofCopy, says] : cases)
    {
        SCOPED_TRACE(what);
        write(database, ofDatabase);
        write(copy, ofCopy);
        EXPECT_THROW(service.Restart(), std::runtime_error);
        EXPECT_EQ(ReadFile(database), ofDatabase.value_or(""));
        EXPECT_EQ(ReadFile(copy), ofCopy.value_or(""));
        const std::string log = service.Log();
        // ./play shows the last line.
        EXPECT_NE(log.find(says, log.rfind('\n', log.size() - 2)), std::string::npos);
    }
    write(copy, whole);
    service.Restart();
    EXPECT_EQ(SignIn("Mara"), 200);
}

TEST_F(DatabaseCopyTest, ReplacesNothingThatMayBeWell)
{
    service.Restart();
    EXPECT_EQ(Device(service, "phone").Register("Late").Status, 200);
    service.End(SIGKILL);

    // Somebody looks into it.
    sqlite3* other = nullptr;
    sqlite3_open(database.c_str(), &other);
    sqlite3_exec(other, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE; SELECT * FROM accounts", nullptr, nullptr,
                 nullptr);
    std::thread closing([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        sqlite3_close(other);
    });
    service.Restart();
    closing.join();
    EXPECT_EQ(SignIn("Late"), 200);
    service.End(SIGKILL);

    // The device gives something else than a file.
    std::filesystem::rename(database, database.string() + ".elsewhere");
    std::filesystem::create_directory(database);
    EXPECT_THROW(service.Restart(), std::runtime_error);
    std::filesystem::remove(database);
    std::filesystem::rename(database.string() + ".elsewhere", database);
    service.Restart();
    EXPECT_EQ(SignIn("Late"), 200);

    // Somebody brings another one along.
    service.End(SIGTERM);
    RunningService elsewhere;
    EXPECT_EQ(Device(elsewhere, "phone").Register("Ivo").Status, 200);
    elsewhere.End(SIGTERM);
    std::filesystem::copy_file(elsewhere.Data() / "service.sqlite", database,
                               std::filesystem::copy_options::overwrite_existing);
    service.Restart();
    EXPECT_EQ(SignIn("Ivo"), 200);
    EXPECT_FALSE(IsThere(".aside1"));
}

TEST_F(DatabaseCopyTest, StaysWhenThereCanBeNoNewOne)
{
    const std::string before = ReadFile(copy);
    std::filesystem::create_directories(copy.string() + ".new/in the way");
    service.Restart();
    Device(service, "phone").Register("Late");
    EXPECT_LT(service.End(SIGTERM), std::chrono::seconds(1));
    EXPECT_EQ(ReadFile(copy), before);
    EXPECT_NE(service.Log().find("No copy of the database could be made."), std::string::npos);
    service.Restart();
    EXPECT_EQ(SignIn("Late"), 200);
}

}
