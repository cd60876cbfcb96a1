#include "engine/data/Files.h"
#include "engine/ui/UiDocument.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/family/FamilySystem.h"
#include "tests/game/hud/shell/HudFixture.h"
#include "tests/game/hud/shell/HudLook.h"

#include <csignal>

namespace Vantreth
{
namespace
{
class HudAccountTest : public HudFixture
{
protected:
    // What the account page asks for.
    std::vector<std::string> GoldenOrders() const
    {
        return GoldenTexts(*game->Hud->Document()->Root().Find("VantrethOnlineScroll"));
    }

    void ExpireSession()
    {
        for (const auto& [method, path] : {std::pair("POST", "/v1/presence/heartbeat"),
                                           {"GET", "/v1/me"},
                                           {"GET", "/v1/cloud-save/metadata"},
                                           {"PUT", "/v1/cloud-save"}})
            tester.Answer(method, path, 401, "The session has ended.", 0);
        Until([&] { return client->RequiresAccountGate(); });
        Frames();
        EXPECT_TRUE(Sees("Your session expired. Type your password and tap SIGN IN to play on."));
    }
};

TEST_F(HudAccountTest, TheButtonSaysThatTheColonyIsNotSavedAndATapSaysWhy)
{
    OpenHud();
    Files::SetWatcher(
        [](Files::Change, const std::string&, const std::string&) { throw FileError("The disk is full."); });
    EXPECT_FALSE(game->SaveNow());
    Play(30);
    EXPECT_FALSE(Sees("The disk is full."));
    Said();
    Tap("ACCOUNT\nNOT SAVED");
    EXPECT_EQ(Said(), std::vector<std::string>{"Your colony is not being saved. The disk is full."});
    EXPECT_TRUE(Sees("VANTRETH NETWORK"));
    EXPECT_TRUE(Sees("The disk is full."));
    Tap("CLOSE");
    Play(0.6);
    Tap("ACCOUNT\nNOT SAVED");
    EXPECT_FALSE(Sees("The disk is full.\nYour colony")) << "once is enough";

    Files::SetWatcher({});
    Play(6);
    EXPECT_FALSE(Sees("NOT SAVED"));
}

TEST_F(HudAccountTest, WithoutTheServiceTheColonyWaitsBehindTheAccountPage)
{
    VantrethHud& hud = OpenHud();
    Tap("TIME\n1x");
    EXPECT_EQ(Time::Scale(), 2);
    const std::string port = service.Address().substr(service.Address().rfind(':') + 1);
    service.End(SIGTERM);
    Until([&] { return client->RequiresAccountGate(); });
    Frames();
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_TRUE(Sees("VANTRETH NETWORK"));
    EXPECT_EQ(GoldenOrders(), std::vector<std::string>{"RECONNECT"});

    // No way past it, and no further event makes it forget the speed.
    Said();
    PressKey(Key::Escape);
    EXPECT_EQ(Said(), std::vector<std::string>{"A Vantreth account is required before entering the colony."});
    EXPECT_FALSE(Sees("CLOSE"));
    EXPECT_TRUE(Sees("QUIT GAME")) << "the options, which have it as well, can't be reached";
    const Rect friends = Find("FRIENDS")->Control;
    Tap({friends.X + 5, friends.Y + 5});
    EXPECT_TRUE(Sees("PLAYER ACCOUNT"));
    EXPECT_TRUE(hud.IsPointerOverUi(5, 5));
    hud.Find<HudTimeControl>()->CycleSimulationSpeed();
    EXPECT_EQ(Said(), std::vector<std::string>{"Sign in or create an account before starting the colony."});
    Tap("RECONNECT");
    Until([&] { return !client->IsBusy(); });
    Play(1);
    EXPECT_EQ(Time::Scale(), 0);

    service.Restart({"--test", "--port", port});
    Tap("RECONNECT");
    Until([&] { return !client->RequiresAccountGate(); });
    Frames();
    EXPECT_EQ(Time::Scale(), 2);
    EXPECT_FALSE(Sees("VANTRETH NETWORK"));
    Play(1);
    EXPECT_TRUE(Sees("TIME\n2x"));
    Tap("ACCOUNT");
    EXPECT_TRUE(Sees("CLOSE"));
    EXPECT_FALSE(Sees("QUIT GAME"));
}

TEST_F(HudAccountTest, ANewbornWaitsForItsNameUntilThePlayerHasSignedIn)
{
    VantrethHud& hud = OpenHud();
    const std::string port = service.Address().substr(service.Address().rfind(':') + 1);
    service.End(SIGTERM);
    Until([&] { return client->RequiresAccountGate(); });
    VantrethSaveData record;
    record.FamilyStage = FamilyLifeStage::Baby;
    game->Family->Configure(*game, record);
    Play(1);
    EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor));

    service.Restart({"--test", "--port", port});
    Tap("RECONNECT");
    Until([&] { return !client->RequiresAccountGate(); });
    Frames();
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
}

TEST_F(HudAccountTest, EnterConfirmsNoNameThatStandsHalfTypedBelow)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& resident = *game->Settlers().front();
    hud.SelectSettler(&resident);
    hud.Open(HudOverlay::NameEditor);
    Play(0.3);
    Type("Fi");
    service.End(SIGTERM);
    Until([&] { return client->RequiresAccountGate(); });
    Frames();
    PressKey(Key::Return);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
    EXPECT_NE(resident.DisplayName(), "Fi");
}

TEST_F(HudAccountTest, ASignOutThatFailsTellsWhy)
{
    OpenHud();
    tester.Post("/test/answer", {{"method", "GET"}, {"path", "/v1/tickets"}, {"delayMs", 300}});
    Tap("ACCOUNT");
    Said();
    Tap("SIGN OUT");
    EXPECT_EQ(Said(),
              std::vector<std::string>{"Please wait for the current online action to finish before signing out."});
    Until([&] { return !client->IsBusy(); });
    Tap("CLOSE");

    tester.Answer("PUT", "/v1/cloud-save", 503, "The archive is being moved.", 0);
    game->SaveNow();
    Play(1);
    Tap("ACCOUNT");
    Until([&] { return !client->IsBusy(); });
    Said();
    Tap("SIGN OUT");
    Until([&] { return client->IsOnline() && !client->IsBusy(); });
    const std::vector<std::string> said = Said();
    ASSERT_EQ(said.size(), 1u);
    EXPECT_EQ(said[0], client->StatusMessage());
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(Sees("VANTRETH NETWORK"));
}

TEST_F(HudAccountTest, WhoseSessionHasExpiredSignsInAgainAndPlaysOn)
{
    tester.Register("rowan");
    OpenHud();
    // Others use this computer as well.
    Do([&](OnlineCompletion done) { client->SignIn("ada", Password, false, std::move(done)); });
    Tap("TIME\n1x");
    ExpireSession();
    const int wood = game->Inventory->Get(ResourceKind::Wood);
    const VantrethGame* const colony = &*game;
    EXPECT_EQ(GoldenOrders(), std::vector<std::string>{"SIGN IN"});
    EXPECT_TRUE(Sees("ada"));

    tester.AnswerAgain();
    const auto signIn = [&](const char* name, const char* password) {
        Play(SecondsBetweenPresses);
        Said();
        Tap("Username or verified email");
        PressKey(Key::A, true);
        Type(name);
        Tap("Password");
        Type(password);
        PressKey(Key::Return);
        Until([&] { return IsAtRest(); });
        Frames();
        return Said();
    };
    using Lines = std::vector<std::string>;
    EXPECT_EQ(signIn("ada", "Spring is 2 months away"), Lines{"The name or the password is wrong."});
    EXPECT_EQ(signIn("rowan", Password), Lines{"This colony belongs to another account. Tap SIGN OUT first."});
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_EQ(signIn("ADA@frontier.example", Password), Lines{"Signed in."});
    EXPECT_FALSE(Sees("VANTRETH NETWORK"));
    EXPECT_EQ(Time::Scale(), 2);
    EXPECT_EQ(&*game, colony);
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), wood);

    PlayOn("phone");
    EXPECT_TRUE(Sees("WELCOME BACK")) << "nobody asked to stay signed in";
}

TEST_F(HudAccountTest, WhoseSessionHasExpiredMaySignOut)
{
    OpenHud();
    ExpireSession();
    game->Inventory->Add(ResourceKind::Wood, 7, true);
    const int wood = game->Inventory->Get(ResourceKind::Wood);
    Tap("SIGN OUT");
    Until([&] { return !game; });

    tester.AnswerAgain();
    PlayOn("phone");
    SignIn("ada");
    EnterColony();
    Play(1);
    EXPECT_TRUE(Sees("TIME\n1x"));
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), wood) << "what was played meanwhile is kept";
}

TEST_F(HudAccountTest, WhoeverNeedsANewerBuildIsLedToIt)
{
    OpenHud();
    tester.Answer("POST", "/v1/presence/heartbeat", 426, "Winter has a build of its own.", 0);
    Until([&] { return client->RequiresAccountGate(); });
    Frames();
    EXPECT_TRUE(Sees("Winter has a build of its own."));
    EXPECT_EQ(GoldenOrders(), std::vector<std::string>{"DOWNLOAD THE LATEST VANTRETH"});

    // The service has taken it back.
    tester.AnswerAgain();
    Tap("RECONNECT");
    Until([&] { return !client->RequiresAccountGate(); });
    Frames();
    EXPECT_FALSE(Sees("VANTRETH NETWORK"));
}

TEST_F(HudAccountTest, TimeRunsAgainForWhoeverComesNext)
{
    OpenHud();
    Tap("TIME\n1x");
    Tap("TIME\n2x");
    EXPECT_EQ(Time::Scale(), 0);
    Tap("ACCOUNT");
    Until([&] { return !client->IsBusy(); });
    Tap("SIGN OUT");
    Until([&] { return !game; });
    EXPECT_EQ(Time::Scale(), 1);

    PlayOn("phone");
    SignIn("ada");
    EnterColony();
    Play(1);
    EXPECT_TRUE(Sees("TIME\n1x"));
}
}
}
