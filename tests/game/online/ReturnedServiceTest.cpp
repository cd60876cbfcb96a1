#include "game/save/VantrethSaveService.h"
#include "tests/game/online/OnlineFixture.h"

#include <csignal>
#include <filesystem>

namespace Vantreth
{
// The service is restored from a backup: it knows nothing any more of what came after it.
struct ReturnedServiceTest : OnlineFixture
{
    ReturnedServiceTest()
    {
        tester.Register("rowan");
        PlayOn("tablet", 1);
        PlayOn("phone", 2);
        PassAnHour([this] { std::filesystem::copy(service.Data(), backup, Everything); });
    }

    void RestoreBackup()
    {
        PassAnHour([this] {
            std::filesystem::remove_all(service.Data());
            std::filesystem::copy(backup, service.Data(), Everything);
        });
    }

    void PassAnHour(const std::function<void()>& whileStopped)
    {
        const std::string port = service.Address().substr(service.Address().rfind(':') + 1);
        service.End(SIGTERM);
        whileStopped();
        service.Restart({"--test", "--port", port});
        tester.Post("/test/config", {{"utc", Clock.UtcSeconds() + 3600 * ++hours}});
    }

    void Open(const std::string& device)
    {
        StartOn(device);
        if (!client->ColonyReady()) SignIn("rowan");
        ASSERT_TRUE(client->ColonyReady()) << client->StatusMessage();
    }

    // Saves a colony with this much wood, which reaches the service.
    void PlayOn(const std::string& device, int wood)
    {
        tester.Post("/test/lease", {{"account", "rowan"}});
        Open(device);
        GoOn(wood);
    }

    void GoOn(int wood)
    {
        SaveColony(wood);
        Play(9);
        ASSERT_EQ(client->StatusMessage(), "Colony backed up to the cloud.");
    }

    static constexpr auto Everything = std::filesystem::copy_options::recursive;
    const std::filesystem::path backup = Folder.Path + "/backup";
    int hours = 0;
};

TEST_F(ReturnedServiceTest, GetsTheNewerColonyBackFromItsDevice)
{
    PlayOn("phone", 3);
    GoOn(4);
    CloseProgram();
    RestoreBackup();
    Open("phone");
    EXPECT_EQ(WoodOfColony(), 4);
    EXPECT_FALSE(client->TakeNewsOfReplacedPlay());

    // In play as well, and every other device goes on from there.
    GoOn(5);
    GoOn(6);
    RestoreBackup();
    GoOn(7);
    tester.Post("/test/lease", {{"account", "rowan"}});
    Open("tablet");
    EXPECT_EQ(WoodOfColony(), 7);
}

TEST_F(ReturnedServiceTest, KeepsWhatAnotherDeviceHasPlayedSince)
{
    struct Case
    {
        const char* What;
        int SavesElsewhere;
        bool HasSavedSince;
        bool HasNews;
    };
    // The phone saw the service's revision rise by three.
    const Case cases[] = {{"fewer saves than were lost", 2, false, true},
                          {"as many", 3, false, true},
                          {"as many, and one here that was never sent", 3, true, true},
                          {"more, as after any play elsewhere", 4, false, false}};
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.What);
        CloseProgram();
        RestoreBackup();
        // Both begin with what the service has.
        std::filesystem::remove_all(Folder.Path + "/phone");
        std::filesystem::remove_all(Folder.Path + "/tablet");
        PlayOn("phone", 10);
        GoOn(11);
        GoOn(12);
        if (one.HasSavedSince) SaveColony(13);
        CloseProgram();
        RestoreBackup();
        PlayOn("tablet", 20);
        for (int save = 1; save < one.SavesElsewhere; ++save) GoOn(20 + save);
        tester.Post("/test/lease", {{"account", "rowan"}});
        Open("phone");
        EXPECT_EQ(WoodOfColony(), 19 + one.SavesElsewhere);
        EXPECT_EQ(client->TakeNewsOfReplacedPlay(), one.HasNews);
    }
}
}
