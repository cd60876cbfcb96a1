#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/data/WebPage.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/residents/SettlerAgent.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"
#include "tests/game/online/OnlineFixture.h"
#include "tests/support/SavedColonies.h"
#include "tests/support/ServiceDevice.h"

#include <algorithm>
#include <chrono>

// The whole game with its online client: what happens while a colony runs.
namespace Vantreth
{
using Lines = std::vector<std::string>;

namespace
{
constexpr const char* Restart =
    "Your colony was updated securely from the server. Fully close and reopen Vantreth to continue.";
constexpr const char* RestartBeforeAccountChange = "Fully close and reopen Vantreth before changing accounts.";
constexpr const char* SignOutBeforeAccountChange = "This colony belongs to another account. Tap SIGN OUT first.";
}

struct ColonyOnlineTest : OnlineFixture
{
    ColonyOnlineTest()
    {
        tester.Post("/test/config", {{"google", true}});
        PlayOn("phone");
        CreateAccount("rowan");
        EnterColony();
        tester.Requests();
    }

    // Refused saves are part of the game here.
    LogCapture log;

    // Another device stores a colony with this much wood, whatever this one has seen.
    void StoreElsewhere(int wood) { Store(TextFromElsewhere(wood)); }
    void Store(const std::string& text)
    {
        tester.Post("/test/cloud", {{"account", "rowan"}, {"payload", text}, {"sequence", 1}});
    }
    static std::string TextFromElsewhere(int wood)
    {
        VantrethSaveData colony = *VantrethSaveService::Load();
        const std::string account = VantrethSaveService::ActiveAccountId();
        VantrethSaveService::SetAccountScope("elsewhere");
        colony.Wood = wood;
        EXPECT_TRUE(VantrethSaveService::Save(colony));
        const std::string text = Files::ReadText(VantrethSaveService::SavePath());
        VantrethSaveService::SetAccountScope(account);
        return text;
    }
};

TEST_F(ColonyOnlineTest, ANewColonyIsBackedUpAndShownToFriends)
{
    EXPECT_FALSE(client->RequiresAccountGate());
    EXPECT_EQ(client->StatusMessage(), "Online account and cloud save are synchronized.");
    Play(11);
    EXPECT_EQ(tester.Requests(), Lines({"GET /v1/cloud-save/metadata", "PUT /v1/cloud-save"}));
    const OnlinePublicColony& shown = *client->Account()->publicColony;
    EXPECT_EQ(shown.name, "rowan's Colony");
    EXPECT_EQ(shown.season, "Spring");
    EXPECT_EQ(shown.daysSurvived, 1);

    // An unchanged profile stays where it is; the heartbeat goes on, and so do backups while people live there.
    Play(25);
    Lines requests = tester.Requests();
    std::erase_if(requests,
                  [](const std::string& request) { return request.find("/v1/cloud-save") != std::string::npos; });
    EXPECT_EQ(requests, Lines({"POST /v1/presence/heartbeat"}));
}

TEST_F(ColonyOnlineTest, TheLastSaveReachesTheServiceWhileTheGameIsPaused)
{
    Play(11);
    tester.Requests();
    // It may end without ever waking again.
    Application::SetPaused(true);
    Until([this] { return !client->IsBusy(); });
    EXPECT_EQ(tester.Requests(), Lines({"GET /v1/cloud-save/metadata", "PUT /v1/cloud-save"}));
    EXPECT_EQ(client->Cloud()->sequence, VantrethSaveService::Load()->SaveSequence);
}

TEST_F(ColonyOnlineTest, ClosingTheWindowUploadsTheLastSaveAfterWhatIsUnderWay)
{
    Play(11);
    tester.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"delayMs", 300}});
    ASSERT_TRUE(game->SaveNow());
    Until([this] { return client->IsBusy(); });
    Play(0.5);
    game->Inventory->Add(ResourceKind::Wood, 500, false);
    const int wood = game->Inventory->Get(ResourceKind::Wood);
    End();
    Online::Device eye(service, "eye");
    eye.SignIn("rowan");
    const std::string copy = eye.Get("/v1/cloud-save").Record["payload"];
    EXPECT_EQ(Online::Json::parse(copy)["Wood"], wood);
    EXPECT_EQ(copy, Files::ReadText(VantrethSaveService::SavePath())) << "nothing was saved after the upload";

    // The player goes on elsewhere once the lease has run out.
    tester.Post("/test/lease", {{"account", "rowan"}});
    PlayOn("tablet");
    SignIn("rowan");
    EnterColony();
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), wood);
}

TEST_F(ColonyOnlineTest, TheEndWaitsForNoAnswerThatDoesNotCome)
{
    using RealClock = std::chrono::steady_clock;
    const auto secondsToEnd = [this] {
        const RealClock::time_point start = RealClock::now();
        End();
        return std::chrono::duration<double>(RealClock::now() - start).count();
    };
    Play(11);
    tester.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"times", 0}, {"delayMs", 6000}});
    const double slow = secondsToEnd();
    EXPECT_TRUE(slow > 2.9 && slow < 5) << slow;
    tester.AnswerAgain();

    // Offline there is nothing to wait for.
    PlayOn("phone");
    tester.Drop("POST", "/v1/presence/heartbeat");
    Play(31);
    tester.Requests();
    secondsToEnd();
    EXPECT_EQ(tester.Requests(), Lines());
}

TEST_F(ColonyOnlineTest, APlayerHearsThatNothingIsBackedUp)
{
    Play(11);
    std::vector<std::string> said;
    game->Hud->Said.Subscribe(*game, [&](const std::string& line) {
        if (line.starts_with("Your colony is not backed up. ")) said.push_back(line.substr(30));
    });
    struct Case
    {
        Online::TestRecord Hook;
        const char* Reason;
    };
    const std::string metadata = "/v1/cloud-save/metadata", copy = "/v1/cloud-save";
    const std::string incomplete = "The cloud backup response was incomplete.";
    const Case cases[] = {
        {{{"method", "GET"}, {"path", metadata}, {"times", 0}, {"status", 500}, {"message", "It snows."}}, "It snows."},
        {{{"method", "GET"}, {"path", metadata}, {"times", 0}, {"body", "{}"}}, incomplete.c_str()},
        {{{"method", "GET"}, {"path", metadata}, {"times", 0}, {"body", "snow"}}, incomplete.c_str()},
        {{{"method", "PUT"}, {"path", copy}, {"times", 0}, {"status", 413}, {"message", "Too long."}}, "Too long."},
        {{{"method", "PUT"}, {"path", copy}, {"times", 0}, {"status", 409}, {"message", "Not now."}}, "Not now."},
        {{{"method", "PUT"}, {"path", copy}, {"times", 0}, {"body", "{}"}},
         "The cloud upload confirmation was incomplete."},
    };
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.Reason);
        const std::string warning = std::string("Your colony is not backed up. ") + one.Reason;
        tester.Post("/test/answer", one.Hook);
        ASSERT_TRUE(game->SaveNow());
        Play(9);
        EXPECT_EQ(client->StatusMessage(), warning);
        EXPECT_FALSE(client->RequiresAccountGate()) << "the colony runs on";
        EXPECT_EQ(said, Lines()) << "once may be chance";

        client->RefreshOnlineData();
        Until([this] { return IsAtRest(); });
        EXPECT_EQ(client->StatusMessage(), warning);
        Play(290);
        EXPECT_EQ(said, Lines({one.Reason}));
        Play(20);
        EXPECT_EQ(said, Lines({one.Reason, one.Reason}));

        tester.AnswerAgain();
        Play(60);
        EXPECT_EQ(client->BackupWarning(), "");
        client->RefreshOnlineData();
        Until([this] { return IsAtRest(); });
        EXPECT_EQ(client->StatusMessage(), "Online account and cloud save are synchronized.");
        said.clear();
    }

    // What arrives without its answer is found again by the next check.
    tester.Post("/test/answer", {{"method", "PUT"}, {"path", copy}, {"times", 0}, {"carryOut", true}, {"body", "{}"}});
    Play(400);
    EXPECT_EQ(said, Lines());
}

TEST_F(ColonyOnlineTest, ADeviceThatSleptTakesNothingFromTheOneThatPlays)
{
    Play(11);
    // Nobody else has played: the lease comes back without a word.
    tester.Post("/test/lease", {{"account", "rowan"}});
    tester.Requests();
    std::vector<OnlineConnectionState> states;
    client->Changed.Subscribe(*game, [&] { states.push_back(client->State()); });
    Play(100);
    const Lines seen = tester.Requests();
    EXPECT_EQ(std::ranges::count(seen, "POST /v1/play-session/acquire"), 1);
    EXPECT_TRUE(client->PlaySessionActive());
    EXPECT_EQ(std::ranges::count(states, OnlineConnectionState::Online), std::ssize(states));

    // This time the tablet plays, and this device's first act is an upload.
    const int revision = client->Cloud()->revision;
    tester.Post("/test/lease", {{"account", "rowan"}, {"deviceId", "tablet"}});
    ASSERT_TRUE(game->SaveNow());
    Play(9);
    EXPECT_EQ(client->StatusMessage(),
              "Your colony is open on another device. Sign out there or try again in two minutes.");
    EXPECT_TRUE(client->RequiresAccountGate());
    EXPECT_FALSE(VantrethSaveService::WritesBlockedByPendingCloudRestore());

    // The tablet stores its colony and ends. Only now it takes this one's place.
    EXPECT_EQ(client->Cloud()->revision, revision);
    StoreElsewhere(777);
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_FALSE(VantrethSaveService::WritesBlockedByPendingCloudRestore());
    tester.Post("/test/lease", {{"account", "rowan"}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->StatusMessage(), Restart);

    // What was played here last is gone, and the player hears of it, once.
    const auto opensWithNews = [this] {
        bool hasNews = false;
        TakeUp("phone");
        VantrethGame::CreateRuntime();
        game = VantrethGame::Instance();
        client = game->Online;
        Until([this] { return bool(game->Hud); });
        game->Hud->Said.Subscribe(*game, [&](const std::string& line) {
            hasNews |=
                line == "Your colony was played on another device. What was not backed up here has been replaced.";
        });
        EnterColony();
        Play(11);
        return hasNews;
    };
    EXPECT_TRUE(opensWithNews());
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), 777);
    EXPECT_FALSE(opensWithNews());
    // Nor is there any when all had been backed up before.
    const std::string text = TextFromElsewhere(778);
    CloseProgram();
    Store(text);
    EXPECT_FALSE(opensWithNews());
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), 778);
}

TEST_F(ColonyOnlineTest, TheRefreshReadsEverythingInItsOrder)
{
    tester.Post("/test/account", {{"account", "rowan"}, {"gold", 500}});
    Do([&](OnlineCompletion done) { client->CreateClan("Oak", "By the river.", std::move(done)); });
    tester.Requests();
    client->RefreshOnlineData();
    // The next request leaves as soon as an answer is there: the first frame without one is the end.
    Until([this] { return !client->IsBusy(); });
    EXPECT_EQ(client->StatusMessage(), "Online account and cloud save are synchronized.");
    const Lines seen = tester.Requests();
    const std::string clan = "GET /v1/clans/" + client->Clan()->clan->id + "/messages?limit=40";
    EXPECT_EQ(Lines(seen.begin(), seen.begin() + 10),
              Lines({"GET /v1/me", "GET /v1/store/settlers", "GET /v1/announcements", "GET /v1/settlers/owned",
                     "GET /v1/friends", "GET /v1/clans/mine", clan, "GET /v1/market?limit=50", "GET /v1/tickets",
                     "GET /v1/cloud-save/metadata"}));
    EXPECT_EQ(seen.back(), "PUT /v1/me/profile");
}

TEST_F(ColonyOnlineTest, ABoughtSettlerJoinsTheColonyOnce)
{
    tester.Post("/test/account", {{"account", "rowan"}, {"gold", 50000}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    const OnlineStoreOffer offer = client->StoreOffers().at(0);
    EXPECT_EQ(Do([&](OnlineCompletion done) { client->PurchaseOnlineSettler(offer.offerId, std::move(done)); }),
              "yes: " + offer.displayName + " now belongs to this account.");
    const auto expectThere = [&] {
        EXPECT_EQ(std::ranges::count(game->Settlers(), offer.displayName,
                                     [](const SettlerAgent* resident) { return resident->DisplayName(); }),
                  1);
        ASSERT_EQ(game->Store->OwnedSettlerCount(), 1);
        const OwnedStoreSettlerSaveData& talent = game->Store->OwnedSettlers()[0];
        EXPECT_EQ(game->Store->PermanentBonusTotal(talent.BonusKind), offer.bonusPercent);
    };
    expectThere();
    // Saved and backed up, so that another phone opens the same colony.
    Play(20);
    PlayOn("phone");
    EnterColony();
    expectThere();
    tester.Post("/test/lease", {{"account", "rowan"}});
    PlayOn("tablet");
    SignIn("rowan");
    EnterColony();
    expectThere();
}

TEST_F(ColonyOnlineTest, AnotherDevicesColonyWaitsForTheNextStart)
{
    Play(10);
    StoreElsewhere(777);
    // This device has played on and saved more often.
    for (int i = 0; i < 5; ++i) ASSERT_TRUE(game->SaveNow());
    Play(9);
    EXPECT_EQ(client->StatusMessage(), Restart);
    EXPECT_TRUE(client->RequiresAccountGate());
    EXPECT_FALSE(game->SaveNow());
    tester.Requests();

    // Nothing opens the gate again, and nothing is sent.
    client->RefreshOnlineData();
    client->SignOut();
    EXPECT_EQ(Do([&](OnlineCompletion done) { client->CheckAccountVerification(std::move(done)); }),
              std::string("no: ") + Restart);
    EXPECT_EQ(Do([&](OnlineCompletion done) { client->SendFriendRequest("ada", std::move(done)); }),
              std::string("no: ") + Restart);
    EXPECT_EQ(Do([&](OnlineCompletion done) { client->PurchaseOnlineSettler("offer", std::move(done)); }),
              std::string("no: ") + Restart);
    EXPECT_EQ(SignIn("rowan"), std::string("no: ") + RestartBeforeAccountChange);
    EXPECT_EQ(CreateAccount("ada"), std::string("no: ") + RestartBeforeAccountChange);
    Play(100);
    EXPECT_EQ(tester.Requests(), Lines());
    EXPECT_EQ(client->StatusMessage(), Restart);
    EXPECT_TRUE(client->RequiresAccountGate());

    // The next start takes the other device's colony, although this one's has the higher number.
    PlayOn("phone");
    EXPECT_EQ(VantrethSaveService::LastLoadSource(), "downloaded cloud save");
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), 777);
}

TEST_F(ColonyOnlineTest, NoOtherAccountGetsTheRunningColony)
{
    tester.Register("ada");
    const std::string account = VantrethSaveService::ActiveAccountId();
    tester.Answer("POST", "/v1/presence/heartbeat", 401);
    Play(31);
    EXPECT_EQ(client->State(), OnlineConnectionState::Offline);
    EXPECT_EQ(SignIn("ada"), std::string("no: ") + SignOutBeforeAccountChange);
    EXPECT_EQ(CreateAccount("bo"), std::string("no: ") + RestartBeforeAccountChange);

    SetWebPageOpener([](const std::string&) { return true; });
    EXPECT_EQ(Do([&](OnlineCompletion done) {
                  client->BeginBrowserProviderSignIn(std::move(done));
                  const std::string start = "Finish sign-in in your browser. Code: ";
                  Until([&] { return client->StatusMessage().starts_with(start); });
                  const std::string code = client->StatusMessage().substr(start.size());
                  tester.Post("/test/handoff", {{"userCode", code}, {"account", "ada"}});
              }),
              std::string("no: ") + SignOutBeforeAccountChange);
    SetWebPageOpener({});
    EXPECT_EQ(client->State(), OnlineConnectionState::Offline);
    EXPECT_EQ(client->StatusMessage(), SignOutBeforeAccountChange);
    EXPECT_EQ(VantrethSaveService::ActiveAccountId(), account);
    EXPECT_EQ(client->Account()->username, "rowan");
    EXPECT_EQ(client->RememberedUsername(), "rowan");

    EXPECT_EQ(SignIn("rowan"), "yes: Signed in.");
    EXPECT_FALSE(client->RequiresAccountGate());
}

TEST_F(ColonyOnlineTest, ChecksAndUploadsNeverOverlap)
{
    Play(11);
    // Uploads take their time. Meanwhile the player sends a ticket, whose refresh ends with a check of its own.
    tester.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"times", 0}, {"delayMs", 200}});
    ASSERT_TRUE(game->SaveNow());
    tester.Requests();
    Until([this] { return client->IsBusy(); });
    int answers = 0;
    client->CreateSupportTicket("Rain", "It rains.", [&](bool success, const std::string&) { answers += success; });
    ASSERT_TRUE(game->SaveNow());
    Until([&] { return answers == 1; });

    Lines checks;
    for (const std::string& line : tester.Requests())
        if (line.find("cloud-save") != std::string::npos) checks.push_back(line);
    const Lines check = {"GET /v1/cloud-save/metadata", "PUT /v1/cloud-save"};
    EXPECT_EQ(checks, Lines({check[0], check[1], check[0], check[1]}));
    EXPECT_FALSE(client->RequiresAccountGate()) << client->StatusMessage();
}

TEST_F(ColonyOnlineTest, AnUploadWhoseAnswerIsLostIsNoConflict)
{
    Play(11);
    tester.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"carryOut", true}, {"drop", true}});
    ASSERT_TRUE(game->SaveNow());
    Play(9);
    EXPECT_EQ(client->StatusMessage(), "Connection lost. Your colony is paused until you reconnect.");
    // Checkpoints go on while the colony waits.
    ASSERT_TRUE(game->SaveNow());
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_FALSE(client->RequiresAccountGate()) << client->StatusMessage();
    EXPECT_EQ(client->Cloud()->sequence, VantrethSaveService::Load()->SaveSequence);

    // Nor is it one when the program ends meanwhile.
    tester.Post("/test/answer", {{"method", "PUT"}, {"path", "/v1/cloud-save"}, {"carryOut", true}, {"drop", true}});
    ASSERT_TRUE(game->SaveNow());
    Play(9);
    game->Inventory->Add(ResourceKind::Wood, 7, true);
    const int wood = game->Inventory->Get(ResourceKind::Wood);
    PlayOn("phone");
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), wood);
}

TEST_F(ColonyOnlineTest, WhoeverComesNextSeesWhoseColonyItIs)
{
    EXPECT_FALSE(Sees("Signed in as ")) << "who has just said so knows it";
    PlayOn("phone");
    Play(1);
    EXPECT_TRUE(Sees("Signed in as rowan."));
}

TEST_F(ColonyOnlineTest, WhoeverPlaysElsewhereKeepsNobodyFromSigningOut)
{
    constexpr int FromElsewhere = 4711;
    for (const bool isStoredElsewhere : {false, true})
    {
        SCOPED_TRACE(isStoredElsewhere);
        game->Inventory->Add(ResourceKind::Wood, 7, false);
        const int wood = game->Inventory->Get(ResourceKind::Wood);
        tester.Post("/test/lease", {{"account", "rowan"}, {"deviceId", "tablet"}});
        client->SignOut();
        Until([&] { return !game; });
        if (isStoredElsewhere) StoreElsewhere(FromElsewhere);

        PlayOn("phone");
        EXPECT_EQ(SignIn("rowan"),
                  "no: Your colony is open on another device. Sign out there or try again in two minutes.");
        tester.Post("/test/lease", {{"account", "rowan"}});
        SignIn("rowan");
        EnterColony();
        Play(1);
        EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), isStoredElsewhere ? FromElsewhere : wood);
        EXPECT_EQ(Sees("What was not backed up here has been replaced."), isStoredElsewhere);
        const int backup = SavedColonies::WoodIn(VantrethSaveService::BackupPath());
        EXPECT_TRUE(!isStoredElsewhere || backup == wood) << "neither is lost: " << backup;
    }
}

TEST_F(ColonyOnlineTest, SigningOutLeadsBackToTheLogin)
{
    client->SignOut();
    Until([&] { return !game && VantrethGame::Instance(); });
    game = VantrethGame::Instance();
    client = game->Online;
    Until([this] { return IsAtRest() && Scene::First<VantrethStartupAccountScreen>(); });
    EXPECT_FALSE(client->HasAccount());
    EXPECT_EQ(Scene::All<VantrethGame>(true).size(), 1u);
    EXPECT_EQ(Scene::All<VantrethStartupAccountScreen>(true).size(), 1u);

    SignIn("rowan");
    EnterColony();
    EXPECT_TRUE(game->BootstrapComplete());
}
}
