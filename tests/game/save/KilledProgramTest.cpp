#include "tests/support/BootedColony.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <random>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// The program is killed without warning while somebody plays, again and again on the same data. To do it more often
// than CI does:
//
//     VANTRETH_KILLS=500 build/release/game-tests --gtest_filter=KilledProgram*
namespace Vantreth
{
namespace
{
constexpr const char* PlaceVariable = "VANTRETH_KILLED_COLONY";
// Play earns a piece of gold in each of these steps.
constexpr double EarningSeconds = 0.1;

// What the killed program has earned. Each number is a write of its own, so none is lost with the program.
int ReadEarned(const std::string& path)
{
    int last = 0;
    std::ifstream file(path, std::ios::binary);
    for (int gold = 0; file.read(reinterpret_cast<char*>(&gold), sizeof gold);) last = gold;
    return last;
}
}

// Not a test by itself: this is the program that is killed.
TEST(KilledProgramTest, DISABLED_PlaysUntilItIsKilled)
{
    const char* const place = std::getenv(PlaceVariable);
    if (!place) GTEST_SKIP() << "The test below starts it.";
    BootedColony colony;
    // Nobody else will, once it is killed.
    std::filesystem::remove_all(colony.Folder.Path);
    Files::SetFolder(std::string(place) + "/data");
    SavedColonies::Enter("ada");
    VantrethGame& game = colony.Open();
    FILE* const earned = std::fopen((std::string(place) + "/earned").c_str(), "wb");
    std::setbuf(earned, nullptr);
    while (true)
    {
        game.Inventory->Add(ResourceKind::Gold, 1, true);
        const int gold = game.Inventory->Get(ResourceKind::Gold);
        std::fwrite(&gold, sizeof gold, 1, earned);
        colony.Play(EarningSeconds);
    }
}

TEST(KilledProgramTest, LosesNoMoreThanThreeSecondsOfPlay)
{
    const char* const wanted = std::getenv("VANTRETH_KILLS");
    const int kills = wanted ? std::atoi(wanted) : 6;
    PrivateFolder folder;
    setenv(PlaceVariable, folder.Path.c_str(), 1);
    std::mt19937 random{7};
    int kept = 0;
    for (int kill = 0; kill < kills && !testing::Test::HasFailure(); ++kill)
    {
        std::string program = "/proc/self/exe", filter = "--gtest_filter=KilledProgramTest.DISABLED_*",
                    disabled = "--gtest_also_run_disabled_tests", brief = "--gtest_brief=1";
        char* arguments[] = {program.data(), filter.data(), disabled.data(), brief.data(), nullptr};
        std::remove((folder.Path + "/earned").c_str());
        pid_t process = 0;
        ASSERT_EQ(posix_spawn(&process, program.c_str(), nullptr, nullptr, arguments, environ), 0);
        while (ReadEarned(folder.Path + "/earned") == 0 && waitpid(process, nullptr, WNOHANG) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 1'000'000));
        ::kill(process, SIGKILL);
        waitpid(process, nullptr, 0);

        const int earned = ReadEarned(folder.Path + "/earned");
        ASSERT_GT(earned, 0) << "it did not play";
        Files::SetFolder(folder.Path + "/data");
        SavedColonies::Enter("ada");
        const auto colony = Service::Load();
        const int found = colony ? colony->Gold : 0;
        EXPECT_GE(found, earned - std::lround(3 / EarningSeconds)) << "at kill " << kill;
        EXPECT_GE(found, kept) << "at kill " << kill;
        kept = found;
    }
    EXPECT_GT(kept, 0);
    unsetenv(PlaceVariable);
}
}
