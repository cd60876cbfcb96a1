#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"
#include "tests/game/online/OnlineFixture.h"
#include "tests/support/FullColony.h"

#include <malloc.h>

namespace Vantreth
{
// Two players take turns at one device, without ever ending the program.
struct SharedDeviceTest : OnlineFixture
{
    SharedDeviceTest() { Step = 0.05; }

    void SignOut()
    {
        Until([this] { return IsAtRest(); });
        client->SignOut();
        Until([&] { return !game && VantrethGame::Instance(); });
        game = VantrethGame::Instance();
        client = game->Online;
        Until([this] { return IsAtRest() && Scene::First<VantrethStartupAccountScreen>(); });
        // Whatever ends in the frames after that.
        Play(5);
    }

    static double Megabytes()
    {
        Application::CollectGarbage();
        const struct mallinfo2 memory = mallinfo2();
        return static_cast<double>(memory.uordblks + memory.hblkhd) / 1e6;
    }

    LogCapture log;
};

TEST_F(SharedDeviceTest, EachFindsTheirOwnColonyAndLeavesNothingBehind)
{
    const std::string names[] = {"rowan", "ada"};
    int gold[] = {1000, 2000};
    for (int player = 0; player < 2; ++player)
    {
        tester.Register(names[player]);
        VantrethSaveData colony = FullColony(12345 + player, Clock.UtcSeconds());
        colony.Gold = gold[player];
        tester.Post("/test/cloud", {{"account", names[player]}, {"payload", WriteSaveText(colony)}, {"sequence", 1}});
    }

    PlayOn("phone");
    std::vector<int> objects;
    std::vector<double> memory;
    for (int turn = 0; turn < 12; ++turn)
    {
        SCOPED_TRACE("turn " + std::to_string(turn));
        const int player = turn % 2;
        SignIn(names[player]);
        EnterColony();
        EXPECT_EQ(game->Inventory->Get(ResourceKind::Gold), gold[player]);
        game->Inventory->Add(ResourceKind::Gold, 1, true);
        Play(10);
        gold[player] = game->Inventory->Get(ResourceKind::Gold);
        SignOut();
        objects.push_back(Scene::ObjectCount());
        memory.push_back(Megabytes());
    }
    for (std::size_t turn = 1; turn < objects.size(); ++turn) EXPECT_EQ(objects[turn], objects[0]) << turn;
    std::string all;
    for (const double megabytes : memory) all += std::to_string(megabytes) + " ";
    // What is kept for the next time has come together in the first turns.
    EXPECT_LT(memory.back() - memory[3], 0.5) << all;
}
}
