#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "game/save/VantrethSaveService.h"
#include "tests/game/online/OnlineFixture.h"
#include "tests/support/ServiceDevice.h"

#include <map>
#include <random>

namespace Vantreth
{
// One player, three devices, and everything that can come between. The colony's wood is its number: each piece of play
// gives it a new one and notes the one before, so that every copy has a known descent.
struct TurnsTest : OnlineFixture
{
    TurnsTest() { eye.Register("rowan"); }

    int Draw(int count) { return static_cast<int>(random() % count); }
    int ColonyNumber() const { return game->Inventory->Get(ResourceKind::Wood); }

    void Advance()
    {
        const int last = ColonyNumber();
        game->Inventory->Add(ResourceKind::Wood, newest + 1 - last, false);
        ancestors[++newest] = last;
        ASSERT_TRUE(game->SaveNow()) << story;
        story += " plays " + std::to_string(last) + " to " + std::to_string(newest);
    }

    // What the service holds may only be replaced by what has grown out of it.
    void LookAtService()
    {
        const Online::Reply copy = eye.Get("/v1/cloud-save");
        if (copy.Record["hasPayload"] == false) return;
        const int number = Online::Json::parse(copy.Record["payload"].get<std::string>())["Wood"];
        int ancestor = number;
        while (ancestor > stored) ancestor = ancestors[ancestor];
        EXPECT_TRUE(stored == 0 || ancestor == stored) << number << " replaced " << stored << story;
        if (number != stored) story += " (stored " + std::to_string(number) + ")";
        stored = number;
    }

    void Act()
    {
        switch (Draw(5))
        {
        case 0: return Advance();
        case 1: return Play(Draw(12));
        case 2: story += " refreshes"; return client->RefreshOnlineData();
        case 3:
            story += " sleeps";
            Application::SetPaused(true);
            for (int i = 0; i < 10; ++i) Application::RunFrame();
            return Application::SetPaused(false);
        default:
            story += " loses an answer";
            tester.Post("/test/answer",
                        {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"carryOut", Draw(2) == 0}, {"drop", true}});
            Advance();
            Play(9);
            tester.AnswerAgain();
        }
    }

    Online::Device eye{service, "eye"};
    std::mt19937 random{4711};
    std::map<int, int> ancestors;
    int newest = 1000;
    int stored = 0;
    std::string story;
    LogCapture log;
};

TEST_F(TurnsTest, NoColonyIsLostWhateverComesBetween)
{
    std::string last;
    int left = 0;
    for (int turn = 0; turn < 16 && !HasFailure(); ++turn)
    {
        const std::string device = std::vector<std::string>{"phone", "tablet", "desktop"}[Draw(3)];
        tester.Post("/test/lease", {{"account", "rowan"}});
        PlayOn(device);
        if (!client->ColonyReady())
        {
            SignIn("rowan");
            EnterColony();
        }
        story += "\n" + device + " opens " + std::to_string(ColonyNumber());
        EXPECT_TRUE(device != last || ColonyNumber() == left) << left << " is lost" << story;
        for (int acts = Draw(6); acts >= 0 && !HasFailure(); --acts)
        {
            Act();
            LookAtService();
        }
        last = device;
        left = ColonyNumber();
        if (Draw(2) == 0 || !IsAtRest()) continue;
        story += " signs out while another device plays";
        tester.Post("/test/lease", {{"account", "rowan"}, {"deviceId", "another"}});
        client->SignOut();
        Until([&] { return !game; });
    }
}
}
