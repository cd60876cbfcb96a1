#include "engine/core/SceneObject.h"
#include "engine/data/Credentials.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/WebPage.h"
#include "tests/game/online/OnlineFixture.h"

#include <filesystem>

namespace Vantreth
{
using AccountFlowsTest = OnlineFixture;
using Lines = std::vector<std::string>;

TEST_F(AccountFlowsTest, ANewPlayerReachesTheColony)
{
    StartOn("phone");
    EXPECT_EQ(client->State(), OnlineConnectionState::Offline);
    EXPECT_EQ(client->StatusMessage(), "Create a Vantreth account or sign in before entering the colony.");
    EXPECT_EQ(client->AccountSummary(), "Account required");
    EXPECT_FALSE(client->ColonyReady());

    bool hasAnswer = false;
    client->CreateAccount("rowan", Password, "rowan@frontier.example", "Rowan",
                          [&](bool success, const std::string& sentence) {
                              EXPECT_TRUE(success);
                              EXPECT_EQ(sentence, "Account created.");
                              hasAnswer = true;
                          });
    // Not one frame passes between an answer and the next request.
    Until([this] { return !client->IsBusy(); });
    EXPECT_TRUE(hasAnswer);
    EXPECT_TRUE(client->ColonyReady() && client->IsOnline() && client->PlaySessionActive());
    EXPECT_FALSE(client->RequiresAccountGate());
    EXPECT_EQ(client->StatusMessage(), "Account ready. A new colony will be created.");
    EXPECT_EQ(tester.Requests(), Lines({"GET /v1/client-config", "GET /v1/auth/providers", "POST /v1/auth/register",
                                        "POST /v1/play-session/acquire", "GET /v1/cloud-save/metadata"}));
}

TEST_F(AccountFlowsTest, ARememberedLoginNeedsNoPassword)
{
    StartOn("phone");
    CreateAccount("rowan");
    StartOn("phone");
    EXPECT_TRUE(client->ColonyReady());
    EXPECT_EQ(client->Account()->username, "rowan");

    // Not remembered: the next start asks, and knows nobody.
    Do([&](OnlineCompletion completed) { client->SignIn("rowan", Password, false, std::move(completed)); });
    StartOn("phone");
    EXPECT_FALSE(client->HasAccount());
    EXPECT_EQ(client->RememberedUsername(), "");
    EXPECT_FALSE(client->RememberLoginByDefault());

    // The service has ended the session: the token is thrown away, the name stays.
    SignIn("Rowan");
    tester.Answer("GET", "/v1/me", 401);
    StartOn("phone");
    EXPECT_EQ(client->StatusMessage(), "Create a Vantreth account or sign in before entering the colony.");
    EXPECT_EQ(client->RememberedUsername(), "Rowan");
    EXPECT_EQ(Credentials::Get("Vantreth.Online.Token"), "");
}

TEST_F(AccountFlowsTest, NoFileHoldsPasswordOrToken)
{
    // An older build kept the token in the open.
    StartOn("phone");
    CreateAccount("rowan");
    const std::string token = Credentials::Get("Vantreth.Online.Token");
    ASSERT_GE(token.size(), 32u);
    CloseProgram();
    Preferences::SetText("Vantreth.Online.Token", token);
    Preferences::Flush();

    StartOn("phone");
    EXPECT_TRUE(client->ColonyReady());
    for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Folder()))
    {
        if (!file.is_regular_file()) continue;
        const std::string text = Files::ReadText(file.path());
        EXPECT_EQ(text.find(token), std::string::npos) << file.path();
        EXPECT_EQ(text.find(Password), std::string::npos) << file.path();
    }
}

TEST_F(AccountFlowsTest, AFailedStepLeavesItsSentenceAndAWayOn)
{
    StartOn("phone");
    CreateAccount("rowan");
    struct Case
    {
        const char* Method;
        const char* Path;
        int Status;
        const char* Sentence;
    };
    const Case cases[] = {
        {"GET", "/v1/client-config", 500, "It snows."},
        {"GET", "/v1/me", 500, "Create a Vantreth account or sign in before entering the colony."},
        {"POST", "/v1/play-session/acquire", 409, "It snows."},
        {"GET", "/v1/cloud-save/metadata", 503, "It snows."},
    };
    for (const Case& one : cases)
    {
        tester.Answer(one.Method, one.Path, one.Status, "It snows.");
        StartOn("phone");
        EXPECT_EQ(client->State(), OnlineConnectionState::Offline) << one.Path;
        EXPECT_EQ(client->StatusMessage(), one.Sentence) << one.Path;
        EXPECT_FALSE(client->ColonyReady()) << one.Path;
        client->RefreshOnlineData();
        Until([this] { return IsAtRest(); });
        EXPECT_TRUE(client->ColonyReady()) << one.Path;
    }

    // The provider list alone is not worth a stop.
    tester.Answer("GET", "/v1/auth/providers", 500);
    StartOn("phone");
    EXPECT_TRUE(client->ColonyReady());
}

TEST_F(AccountFlowsTest, WrongPasswordChangesNothing)
{
    StartOn("phone");
    CreateAccount("rowan");
    StartOn("tablet");
    const std::string before = client->StatusMessage();
    const std::string answer = SignIn("rowan", "not the password");
    EXPECT_TRUE(answer.starts_with("no: ")) << answer;
    EXPECT_GT(answer.size(), 10u);
    EXPECT_EQ(client->StatusMessage(), before);
    EXPECT_FALSE(client->HasAccount());
}

TEST_F(AccountFlowsTest, OneActionAtATime)
{
    StartOn("phone");
    int refusals = 0;
    const auto refused = [&](const std::string& expected) {
        return [&refusals, expected](bool success, const std::string& sentence) {
            EXPECT_FALSE(success);
            EXPECT_EQ(sentence, expected);
            ++refusals;
        };
    };
    const std::string stillFinishing = "Another online action is still finishing.";
    Do([&](OnlineCompletion completed) {
        client->SignIn("rowan", Password, std::move(completed));
        client->SignIn("rowan", Password, refused(stillFinishing));
        client->CreateAccount("ada", Password, "", "ada", refused(stillFinishing));
        client->BeginBrowserProviderSignIn(refused(stillFinishing));
        client->ResendAccountVerification(refused(stillFinishing));
        client->CheckAccountVerification(refused("Wait for the current account request to finish."));
        client->RequestPasswordReset("rowan", refused("Another account request is still finishing."));
        client->SignOut();
        EXPECT_EQ(client->StatusMessage(), "Please wait for the current online action to finish before signing out.");
    });
    EXPECT_EQ(refusals, 6);
}

TEST_F(AccountFlowsTest, AnOldBuildIsSentToTheUpdate)
{
    tester.Post("/test/config", {{"minimumVersionCode", 321}, {"message", "Winter needs a new build."}});
    StartOn("phone");
    EXPECT_TRUE(client->UpdateRequired());
    EXPECT_EQ(client->State(), OnlineConnectionState::UpdateRequired);
    EXPECT_EQ(client->StatusMessage(), "Winter needs a new build.");

    std::string opened;
    SetWebPageOpener([&](const std::string& address) {
        opened = address;
        return true;
    });
    client->OpenRequiredUpdatePage();
    EXPECT_EQ(opened, service.Address() + "/download");

    // An address that is no web page is replaced by the build's own page.
    tester.Post("/test/config", {{"downloadUrl", "file:///etc/passwd"}});
    StartOn("phone");
    client->OpenRequiredUpdatePage();
    EXPECT_EQ(opened, "https://vantreth.invalid/download");
    SetWebPageOpener({});

    // Later requests can say it as well.
    tester.Post("/test/config", {{"minimumVersionCode", 320}});
    StartOn("phone");
    tester.Post("/test/config", {{"minimumVersionCode", 321}});
    const std::string answer = CreateAccount("rowan");
    EXPECT_TRUE(answer.starts_with("no: ")) << answer;
    EXPECT_TRUE(client->UpdateRequired());
}

TEST_F(AccountFlowsTest, AnUnverifiedAddressKeepsTheColonyClosed)
{
    tester.Post("/test/config", {{"verifyEmail", true}});
    StartOn("phone");
    EXPECT_EQ(CreateAccount("rowan"), "no: Check rowan@frontier.example for the verification link.");
    EXPECT_EQ(client->StatusMessage(),
              "Verification sent to rowan@frontier.example. Open the email link, then check again.");
    EXPECT_TRUE(client->RequiresEmailVerification() && client->RequiresAccountGate());

    const auto resend = [&](OnlineCompletion done) { client->ResendAccountVerification(std::move(done)); };
    const auto check = [&](OnlineCompletion done) { client->CheckAccountVerification(std::move(done)); };
    EXPECT_EQ(Do(resend), "yes: A fresh verification link was sent to rowan@frontier.example.");
    EXPECT_EQ(Do(check), "no: rowan@frontier.example is not verified yet. Open the email link first.");
    StartOn("phone");
    EXPECT_EQ(client->StatusMessage(), "Verify rowan@frontier.example before entering your colony.");

    tester.Post("/test/account", {{"account", "rowan"}, {"emailVerified", true}});
    EXPECT_EQ(Do(check), "yes: Email verified. Opening your colony...");
    EXPECT_TRUE(client->ColonyReady());
    EXPECT_EQ(Do(resend), "no: This account does not need email verification.");
}

TEST_F(AccountFlowsTest, LostPasswordsAreAskedForByNameOrAddress)
{
    StartOn("phone");
    const std::string sent = "yes: If that account exists, its reset link lies in " +
                             (service.Data() / "outbox").string() +
                             ". Open it in your browser within an hour, while Vantreth runs.";
    const std::string refused = "no: Enter your account username or verified email address.";
    const std::pair<std::string, std::string> cases[] = {
        {" ab ", refused}, {"abc", sent}, {std::string(320, 'a'), sent}, {std::string(321, 'a'), refused}};
    for (const auto& [name, expected] : cases)
        EXPECT_EQ(Do([&](OnlineCompletion done) { client->RequestPasswordReset(name, std::move(done)); }), expected);
}

TEST_F(AccountFlowsTest, TheBrowserFinishesASignIn)
{
    tester.Post("/test/config", {{"google", true}});
    std::string opened;
    SetWebPageOpener([&](const std::string& address) {
        opened = address;
        return true;
    });
    StartOn("phone");
    CreateAccount("rowan");
    StartOn("tablet");
    const auto begin = [&](OnlineCompletion done) { client->BeginBrowserProviderSignIn(std::move(done)); };

    // A lost poll is no reason to stop.
    tester.Drop("POST", "/v1/auth/device/status");
    std::string answer;
    begin([&](bool success, const std::string& sentence) { answer = (success ? "yes: " : "no: ") + sentence; });
    Until([&] { return !opened.empty(); });
    EXPECT_TRUE(opened.starts_with(service.Address())) << opened;
    const std::string status = client->StatusMessage(), start = "Finish sign-in in your browser. Code: ";
    ASSERT_TRUE(status.starts_with(start)) << status;
    Play(5);
    EXPECT_EQ(answer, "");
    tester.AnswerAgain();
    tester.Post("/test/lease", {{"account", "rowan"}});
    tester.Post("/test/handoff", {{"userCode", status.substr(start.size())}, {"account", "rowan"}});
    Until([&] { return !answer.empty(); });
    EXPECT_EQ(answer, "yes: Provider account connected to Vantreth.");
    EXPECT_EQ(client->RememberedUsername(), "rowan");

    // None of the ways to fail leaves the client connecting.
    const auto fail = [&](const Online::TestRecord& hook, const std::string& sentence) {
        StartOn("desktop");
        tester.Post("/test/answer", hook);
        EXPECT_EQ(Do(begin), "no: " + sentence);
        tester.Delete("/test/answer");
        return client->StatusMessage();
    };
    const std::string path = "/v1/auth/device/status";
    EXPECT_EQ(fail({{"method", "POST"}, {"path", path}, {"status", 410}, {"message", "Used up."}}, "Used up."),
              "Used up.");
    const std::string invalid = "The completed browser sign-in was invalid.";
    EXPECT_EQ(fail({{"method", "POST"}, {"path", path}, {"body", "{\"pending\":false}"}}, invalid), invalid);
    const std::string expired = "The browser sign-in code expired. Start Google sign-in again.";
    const std::string startPath = "/v1/auth/device/start";
    EXPECT_EQ(fail({{"method", "POST"},
                    {"path", startPath},
                    {"body", "{\"requestId\":\"r\",\"verificationUrl\":\"https://a.example\",\"expiresUnix\":1}"}},
                   expired),
              expired);
    opened.clear();
    fail({{"method", "POST"},
          {"path", startPath},
          {"body", "{\"requestId\":\"r\",\"verificationUrl\":\"http://a.example\",\"expiresUnix\":9999999999}"}},
         "The browser sign-in response was incomplete.");
    EXPECT_EQ(opened, "");
    SetWebPageOpener({});
}

TEST_F(AccountFlowsTest, WhoeverGetsInAnotherWayNeedsNoBrowser)
{
    SetWebPageOpener([](const std::string&) { return true; });
    tester.Post("/test/config", {{"google", true}});
    tester.Register("ada");
    tester.Register("rowan");
    const std::string start = "Finish sign-in in your browser. Code: ";
    // The browser answers before the other sign-in has begun to work, while it is under way, or after it.
    for (const char* moment : {"before", "during", "after"})
    {
        SCOPED_TRACE(moment);
        StartOn(std::string("phone ") + moment);
        int answers = 0;
        client->BeginBrowserProviderSignIn([&](bool, const std::string&) { ++answers; });
        Until([&] { return client->StatusMessage().starts_with(start); });
        const std::string code = client->StatusMessage().substr(start.size());
        const auto finishInBrowser = [&] {
            tester.Post("/test/handoff", {{"userCode", code}, {"account", "rowan"}});
            Clock.Advance(3);
        };
        // Each question to the service takes a while, and stands in nobody's way.
        tester.Post("/test/answer",
                    {{"method", "POST"}, {"path", "/v1/auth/device/status"}, {"times", 0}, {"delayMs", 100}});
        tester.Requests();
        Until([&] { return !tester.Requests().empty(); });
        EXPECT_FALSE(client->IsBusy());
        std::string answer;
        const auto hear = [&](bool, const std::string& sentence) { answer = sentence; };
        client->SignIn("ada", "not the password", hear);
        Until([&] { return !answer.empty(); });
        EXPECT_TRUE(client->IsAwaitingBrowser()) << answer;

        const std::string_view when = moment;
        if (when == "before") finishInBrowser();
        tester.Post("/test/answer", {{"method", "POST"}, {"path", "/v1/auth/login"}, {"delayMs", 300}});
        answer.clear();
        client->SignIn("ada", Password, hear);
        if (when == "during") finishInBrowser();
        Until([&] { return !answer.empty() && IsAtRest(); });
        if (when == "after") finishInBrowser();
        const std::string message = client->StatusMessage();
        for (int i = 0; i < 5; ++i) Play(3);

        EXPECT_EQ(answer, "Signed in.");
        EXPECT_EQ(client->Account()->username, "ada");
        EXPECT_EQ(client->StatusMessage(), message);
        EXPECT_TRUE(client->ColonyReady());
        EXPECT_EQ(answers, 0) << "its end is of no interest any more";
        EXPECT_FALSE(client->IsAwaitingBrowser());
        tester.Delete("/test/answer");
        tester.Post("/test/lease", {{"account", "ada"}});
    }
    SetWebPageOpener({});
}

TEST_F(AccountFlowsTest, SigningOutKeepsTheColonyAndForgetsTheLogin)
{
    StartOn("phone");
    CreateAccount("rowan");
    const std::string text = SaveColony(77);
    tester.Requests();

    // Nobody leaves while the service could not take the colony.
    tester.Answer("PUT", "/v1/cloud-save", 500, "It snows.");
    client->SignOut();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->StatusMessage(), "It snows.");
    EXPECT_TRUE(client->HasAccount() && client->IsOnline());

    client->SignOut();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->StatusMessage(), "Signed out safely. Returning to secure login...");
    EXPECT_FALSE(client->HasAccount() || client->ColonyReady() || client->PlaySessionActive());
    EXPECT_EQ(tester.Requests().back(), "POST /v1/auth/logout");
    EXPECT_EQ(client->RememberedUsername(), "rowan");

    // The lease went with it, so another device can play on at once.
    StartOn("tablet");
    EXPECT_EQ(SignIn("rowan"), "yes: Signed in.");
    EXPECT_EQ(WoodOfColony(), 77);
}

TEST(OnlineAddressTest, OnlySecureAddressesElsewhereCount)
{
    const std::string production = "https://online.vantreth.invalid";
    const std::pair<std::string, std::string> cases[] = {
        {"https://play.example//", "https://play.example"},
        {"http://play.example", production},
        {"HTTPS://LocalHost:8320", production},
        {"http://127.0.0.1:8320/", production},
        {" / ", ""},
    };
    for (const auto& [stored, expected] : cases)
    {
        const PrivateFolder folder;
        Preferences::SetText("Vantreth.Online.ServerUrl", stored);
        auto& client = SceneObject::Create("Vantreth Online").Add<VantrethOnlineSystem>();
        client.Configure(nullptr);
        EXPECT_EQ(client.ServerUrl(), expected);
        EXPECT_EQ(Preferences::Has("Vantreth.Online.ServerUrl"), expected != production) << stored;
        EXPECT_EQ(client.State() == OnlineConnectionState::Disabled, expected.empty());
        client.Object().Destroy();
    }
}
}
