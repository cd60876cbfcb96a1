#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/WebPage.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "game/economy/ResourceInventory.h"
#include "game/online/AccountForm.h"
#include "game/online/AccountScreenLook.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "tests/game/hud/shell/HudFixture.h"
#include "tests/support/ServiceDevice.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace Vantreth
{
struct GatewayTest : HudFixture
{
    // No text lies on another or leaves the screen.
    static void ExpectTidy(const std::string& where)
    {
        const std::vector<VisibleText> texts = VisibleTexts();
        EXPECT_GE(texts.size(), 4u) << where;
        for (std::size_t i = 0; i < texts.size(); ++i)
        {
            const Rect& a = texts[i].Box;
            EXPECT_TRUE(a.X >= 0 && a.Y >= 0 && a.Right() <= static_cast<float>(Screen::Width()) &&
                        a.Bottom() <= static_cast<float>(Screen::Height()))
                << where << ": " << texts[i].Text;
            for (std::size_t j = 0; j < i; ++j)
            {
                const Rect both = Intersection(a, texts[j].Box);
                EXPECT_FALSE(both.Width > 0.5f && both.Height > 0.5f)
                    << where << ": \"" << texts[i].Text << "\" lies on \"" << texts[j].Text << "\"";
            }
        }
    }

    // The client learns it when it connects.
    void PutOutbox(const std::string& folder)
    {
        tester.Post("/test/answer",
                    {{"method", "GET"}, {"path", "/v1/auth/providers"}, {"body", "{\"outbox\":\"" + folder + "\"}"}});
        client->RefreshOnlineData();
        Until([this] { return IsAtRest(); });
        Frames();
    }
    // All lines of it, in a place that is as wide as the page.
    static void ExpectWholeStatus(const char* beginning, const std::string& where)
    {
        const std::optional<VisibleText> status = Find(beginning);
        ASSERT_TRUE(status) << where;
        AccountScreenLook look;
        look.Begin(status->Box.Width / 502);
        const FontFace& face = look.Status.Face->Face(false);
        const float size = static_cast<float>(look.Status.FontSize);
        std::vector<TextLine> lines;
        BreakLines(status->Text, face, size, status->Box.Width, lines);
        EXPECT_LE(static_cast<float>(lines.size()) * face.LineHeight() * size, status->Box.Height) << where;
    }
    void AskForResetLink(const char* account)
    {
        FillIn("USERNAME OR VERIFIED EMAIL", account);
        Play(SecondsBetweenPresses);
        Tap("SEND PASSWORD RESET LINK");
        Until([this] { return IsAtRest(); });
        Frames();
    }
};

TEST_F(GatewayTest, ANewPlayerWalksThroughItIntoTheColony)
{
    TakeUp("phone");
    VantrethGame::CreateRuntime();
    game = VantrethGame::Instance();
    client = game->Online;
    Play(0.05);
    EXPECT_TRUE(Sees("THE NIGHT THE SKY CHANGED"));
    Play(6);
    EXPECT_TRUE(Sees("A NEW HOME BEGINS HERE"));
    EXPECT_FALSE(Scene::First<VantrethStartupAccountScreen>());
    Play(1);
    EXPECT_TRUE(Sees("WELCOME BACK"));

    Tap("CREATE ACCOUNT");
    EXPECT_TRUE(Sees("BEGIN YOUR LEGACY"));
    FillIn("DISPLAY NAME", "Rowan");
    FillIn("EMAIL ADDRESS", "rowan@frontier.example");
    FillIn("USERNAME", "rowan");
    FillIn("PASSWORD", "too short");
    Tap("CREATE MY ACCOUNT");
    EXPECT_TRUE(Sees("Use 12+ characters with upper-case, lower-case, and a number."));
    FillIn("PASSWORD", Password);
    Tap("CREATE MY ACCOUNT");
    EXPECT_TRUE(Sees("Verifying your account and cloud colony..."));
    EXPECT_TRUE(Find("CONNECTING...").has_value() && !Find("CONNECTING...")->IsEnabled);

    Until([&] { return client->ColonyReady(); });
    EXPECT_TRUE(Sees("YOUR COLONY IS VERIFIED"));
    EnterColony();
    Play(0.4);
    EXPECT_FALSE(Scene::First<VantrethStartupAccountScreen>());
    EXPECT_FALSE(Scene::First<VantrethLoadingScreen>());
    EXPECT_EQ(client->Account()->displayName, "Rowan");
}

TEST_F(GatewayTest, EveryPageIsTidyOnEveryScreen)
{
    StartOn("desktop");
    CreateAccount("rowan");
    struct Size
    {
        int Width, Height;
        Vector4 Insets;
    };
    // A phone with a notch, a small phone, a tablet, two desktops, a tiny screen, and the first one upright.
    for (const Size& size :
         {Size{2400, 1080, {96, 0, 0, 48}}, Size{1280, 720, {}}, Size{2048, 1536, {}}, Size{1920, 1080, {}},
          Size{3840, 2160, {}}, Size{800, 480, {}}, Size{1080, 2400, {0, 96, 0, 60}}})
    {
        const std::string where = std::to_string(size.Width);
        const float readable = 0.04f * static_cast<float>(std::min(size.Width, size.Height));
        SetScreen(size.Width, size.Height);
        Screen::SetSafeInsets(size.Insets.x, size.Insets.y, size.Insets.z, size.Insets.w);
        tester.Post("/test/config", {{"verifyEmail", false}, {"minimumVersionCode", 320}});
        StartOn("phone" + where + ", with a folder of a very long name" + std::string(150, 'm'));
        VantrethLoadingScreen::Create();
        Frames(1);
        ExpectTidy(where + " opening");
        EXPECT_GT(Find("THE NIGHT THE SKY CHANGED")->Box.Height, readable) << where;
        Scene::First<VantrethLoadingScreen>()->Object().Destroy();

        auto* const gateway = VantrethStartupAccountScreen::Create(client);
        Frames();
        ExpectTidy(where + " sign-in");
        EXPECT_GT(Find("WELCOME BACK")->Box.Height, readable) << where;
        Tap("CREATE ACCOUNT");
        ExpectTidy(where + " new account");
        EXPECT_TRUE(Sees("RETRY CONNECTION") && Sees("NO OFFLINE PLAY")) << where;
        Tap("SIGN IN");
        Tap("FORGOT YOUR PASSWORD?");
        EXPECT_TRUE(Sees("RESET YOUR PASSWORD"));
        ExpectTidy(where + " lost password");
        std::filesystem::create_directory(Files::PathOf("outbox"));
        PutOutbox(Files::PathOf("outbox"));
        AskForResetLink("nobody");
        ExpectTidy(where + " reset link");
        ExpectWholeStatus("If that account exists", where);

        tester.Post("/test/config", {{"verifyEmail", true}});
        CreateAccount("ada" + where);
        Frames(1);
        EXPECT_TRUE(Sees("VERIFY YOUR EMAIL"));
        ExpectTidy(where + " verification");
        // The page that the player chose comes back afterwards.
        tester.Post("/test/account", {{"account", "ada" + where}, {"emailVerified", true}});
        tester.Answer("POST", "/v1/play-session/acquire", 500);
        Tap("I VERIFIED IT  /  CHECK AGAIN");
        Until([this] { return IsAtRest(); });
        Frames(1);
        EXPECT_TRUE(Sees("RESET YOUR PASSWORD"));

        gateway->ShowColonyLoading("Shaping rivers and frontier...");
        Frames(1);
        EXPECT_TRUE(Sees("Shaping rivers and frontier..."));
        ExpectTidy(where + " loading");
        tester.Post("/test/config", {{"minimumVersionCode", 321}});
        client->RefreshOnlineData();
        Until([this] { return IsAtRest(); });
        Frames(1);
        EXPECT_TRUE(Sees("UPDATE REQUIRED"));
        ExpectTidy(where + " update");
    }
}

TEST_F(GatewayTest, WhoeverForgotThePasswordGetsBackByWhatTheScreenSays)
{
    StartOn("phone");
    CreateAccount("rowan");
    SaveColony(77);
    client->SignOut();
    Until([this] { return IsAtRest(); });
    PlayOn("phone");
    Tap("FORGOT YOUR PASSWORD?");
    EXPECT_FALSE(Sees("that account's email"));
    AskForResetLink("nobody");
    const std::string answer = Find("If that account exists, its reset link lies in ")->Text;
    const std::filesystem::path outbox = service.Data() / "outbox";
    EXPECT_TRUE(std::filesystem::is_empty(outbox));
    AskForResetLink("rowan");
    EXPECT_EQ(Find("If that account exists")->Text, answer) << "nobody learns from it who has an account";
    const std::size_t start = answer.find('/');
    EXPECT_TRUE(std::filesystem::equivalent(answer.substr(start, answer.find(". Open") - start), outbox)) << answer;

    Online::Device browser(service, "browser");
    const std::string link = service.MailedLink();
    ASSERT_EQ(browser.Get(link).Status, 200);
    const std::string form = link.substr(link.find("token=")) + "&password=Spring+is+2+months+away";
    ASSERT_EQ(browser.Send("POST", "/reset", form).Status, 200);
    Tap("BACK TO SIGN IN");
    FillIn("PASSWORD", "Spring is 2 months away");
    Tap("OPEN MY COLONY");
    EnterColony();
    EXPECT_EQ(game->Inventory->Get(ResourceKind::Wood), 77);
}

TEST_F(GatewayTest, OnlyWhoeverRunsTheServiceIsSentToItsOutbox)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    PutOutbox("/home/somebody/else");
    Tap("FORGOT YOUR PASSWORD?");
    AskForResetLink("rowan");
    EXPECT_TRUE(Sees("If that account exists, its reset link lies in /home/somebody/else. Ask whoever runs the online "
                     "service for it within an hour."));
}

TEST_F(GatewayTest, WhoeverTapsTwiceAsksForNoLinkYet)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    FillIn("USERNAME OR VERIFIED EMAIL", "rowan");
    tester.Requests();
    const Point place = *FindControl("FORGOT YOUR PASSWORD?");
    for (int tap = 0; tap < 2; ++tap)
    {
        Tap(place);
        Frames();
    }
    EXPECT_TRUE(Sees("SEND PASSWORD RESET LINK"));
    EXPECT_EQ(tester.Requests(), std::vector<std::string>());
    Play(SecondsBetweenPresses);
    Tap(place);
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(tester.Requests().size(), 1u);
}

TEST_F(GatewayTest, ALostAnswerDoesNotLockANewPlayerOut)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    Tap("CREATE ACCOUNT");
    FillIn("DISPLAY NAME", "Rowan");
    FillIn("EMAIL ADDRESS", "rowan@frontier.example");
    FillIn("USERNAME", "rowan");
    FillIn("PASSWORD", Password);
    tester.Post("/test/answer",
                {{"method", "POST"}, {"path", "/v1/auth/register"}, {"drop", true}, {"carryOut", true}});
    for (int attempt = 0; attempt < 2; ++attempt)
    {
        Tap("CREATE MY ACCOUNT");
        Until([this] { return IsAtRest(); });
        Frames();
    }
    EXPECT_TRUE(Sees("This user name is taken. If it is yours, sign in."));
    Tap("SIGN IN");
    Tap("OPEN MY COLONY");
    Until([this] { return client->ColonyReady(); });
}

TEST_F(GatewayTest, ANewcomerBeginsWithNothingThatWasTriedBefore)
{
    StartOn("phone");
    CreateAccount("ada");
    tester.Answer("GET", "/v1/me", 401);
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    FillIn("PASSWORD", Password);
    Tap("CREATE ACCOUNT");
    EXPECT_FALSE(Sees("ada"));
    Tap("SIGN IN");
    EXPECT_TRUE(Sees("ada"));
    Tap("CREATE ACCOUNT");
    FillIn("DISPLAY NAME", "Rowan");
    FillIn("EMAIL ADDRESS", "rowan@frontier.example");
    // Behind whatever stands there.
    for (const auto& [field, text] : {std::pair("USERNAME", "rowan"), {"PASSWORD", Password}})
    {
        FillIn(field, "");
        PressKey(Key::End);
        Type(text);
    }
    Tap("CREATE MY ACCOUNT");
    Until([&] { return client->ColonyReady(); });
    EXPECT_EQ(Online::Device(service, "browser").SignIn("rowan", Password).Status, 200);
}

TEST_F(GatewayTest, AMistypedAddressIsNoTrap)
{
    tester.Post("/test/config", {{"verifyEmail", true}});
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    CreateAccount("rowan");
    Frames(1);
    tester.Requests();
    Tap("USE ANOTHER ACCOUNT");
    EXPECT_TRUE(Sees("WELCOME BACK"));
    EXPECT_TRUE(Sees("Create a Vantreth account or sign in before entering the colony."));
    EXPECT_EQ(tester.Requests(), std::vector<std::string>());
    StartOn("phone");
    EXPECT_FALSE(client->HasAccount());
}

TEST_F(GatewayTest, ThePlayerSeesTheCodeToCompareInTheBrowser)
{
    std::string opened;
    SetWebPageOpener([&](const std::string& address) {
        opened = address;
        return true;
    });
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    EXPECT_FALSE(Find("GOOGLE  /  COMING SOON")->IsEnabled) << "the service that comes with the game has none";

    tester.Post("/test/config", {{"google", true}});
    Tap("RETRY CONNECTION");
    Until([this] { return IsAtRest(); });
    Tap("CONTINUE WITH GOOGLE");
    Until([&] { return !opened.empty(); });
    Frames(1);
    EXPECT_TRUE(Sees("Code: " + opened.substr(opened.find("code=") + 5))) << opened;

    // Whoever has closed the browser needs no patience.
    Tap("CREATE ACCOUNT");
    EXPECT_TRUE(Find("CREATE MY ACCOUNT")->IsEnabled);
    EXPECT_TRUE(Find("CONTINUE WITH GOOGLE")->IsEnabled);
    SetWebPageOpener({});
}

TEST_F(GatewayTest, AKeyboardIsEnough)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    // Backwards from the first field.
    PressKey(Key::Tab);
    EXPECT_EQ(Gui::FocusedName(), "vantreth-username");
    PressKey(Key::Tab, false, true);
    PressKey(Key::Return);
    Frames();
    EXPECT_TRUE(Sees("BEGIN YOUR LEGACY"));
    for (const char* word : {"Rowan", "rowan@frontier.example", "rowan", Password})
    {
        PressKey(Key::Tab);
        Type(word);
    }

    // The first Escape ends the typing and loses nothing.
    PressKey(Key::Escape);
    EXPECT_FALSE(Input::IsTyping());
    tester.Requests();
    HoldKey(Key::Return, 1);
    Until([&] { return client->ColonyReady(); });
    EXPECT_EQ(client->Account()->displayName, "Rowan");
    EXPECT_EQ(std::ranges::count(tester.Requests(), "POST /v1/auth/register"), 1);
}

TEST_F(GatewayTest, KeysLeadToALostPasswordAndBack)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    FillIn("USERNAME OR VERIFIED EMAIL", "rowan");
    // Past the password.
    for (int i = 0; i < 2; ++i) PressKey(Key::Tab);
    PressKey(Key::Return);
    Frames();
    EXPECT_TRUE(Sees("RESET YOUR PASSWORD"));
    EXPECT_FALSE(Sees("Enter the password for this Vantreth account."));
    FillIn("USERNAME OR VERIFIED EMAIL", "rowan");
    PressKey(Key::Escape);
    EXPECT_TRUE(Sees("RESET YOUR PASSWORD")) << "no press does two things";
    PressKey(Key::Escape);
    EXPECT_TRUE(Sees("WELCOME BACK"));
    EXPECT_TRUE(Sees("rowan"));
}

TEST_F(GatewayTest, APasswordTypedAfterARefusalIsNotAddedToTheOldOne)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    const auto enter = [this](const char* password) {
        EXPECT_FALSE(client->ColonyReady());
        Type(password);
        PressKey(Key::Return);
        Until([this] { return IsAtRest(); });
        Frames();
    };
    Tap("CREATE ACCOUNT");
    FillIn("DISPLAY NAME", "Rowan");
    FillIn("EMAIL ADDRESS", "rowan@frontier.example");
    FillIn("USERNAME", "ro");
    PressKey(Key::Tab);
    enter("too simple");
    // Only the name is refused now, however often.
    enter(Password);
    enter(Password);
    FillIn("USERNAME", "rowan");
    enter("");
    EXPECT_TRUE(client->ColonyReady());

    StartOn("tablet");
    tester.Post("/test/lease", {{"account", "rowan"}});
    VantrethStartupAccountScreen::Create(client);
    Frames();
    FillIn("USERNAME OR VERIFIED EMAIL", "rowan");
    PressKey(Key::Tab);
    enter("Mistyped 1 time");
    // This one nobody has refused.
    tester.Answer("POST", "/v1/auth/login", 500);
    enter(Password);
    enter("");
    EXPECT_TRUE(client->ColonyReady());
}

TEST_F(GatewayTest, WhoeverHasSignedOutAtADeskFindsTheWayOut)
{
    StartOn("desktop");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    Tap("QUIT GAME");
    EXPECT_TRUE(Application::IsQuitRequested());
}

TEST_F(GatewayTest, OnlyAKeyringKeepsAnybodySignedIn)
{
    StartOn("phone");
    for (const bool hasKeyring : {false, true})
    {
        if (hasKeyring) setenv("SECRET_BACKEND", "file", 1);
        Handle<VantrethStartupAccountScreen> screen = VantrethStartupAccountScreen::Create(client);
        Frames();
        EXPECT_TRUE(Sees("[X]  REMEMBER USERNAME"));
        EXPECT_EQ(Sees("KEEP ME SIGNED IN"), hasKeyring);
        screen->Object().Destroy();
    }
    unsetenv("SECRET_BACKEND");
}

TEST_F(GatewayTest, ATapBesideTheFieldsClosesTheKeyboard)
{
    StartOn("phone");
    VantrethStartupAccountScreen::Create(client);
    Frames();
    FillIn("USERNAME OR VERIFIED EMAIL", "row");
    FillIn("PASSWORD", "secret");
    EXPECT_EQ(Gui::FocusedName(), "vantreth-password");
    Tap({20, 20});
    EXPECT_EQ(Gui::FocusedName(), "");
    EXPECT_FALSE(Sees("TYPING"));
    EXPECT_FALSE(Input::IsTyping());

    // The field is empty then, as if nothing had been typed.
    Tap("OPEN MY COLONY");
    EXPECT_TRUE(Sees("That is too short: passwords have 12 or more characters."));
    Tap("OPEN MY COLONY");
    EXPECT_TRUE(Sees("Enter the password for this Vantreth account."));
}

TEST(AccountFormTest, RefusesInOrder)
{
    const std::string name = "Username must be 3-24 letters, numbers, or underscores.";
    const std::string display = "Display name must be 2-24 characters.";
    const std::string email = "Enter a valid email address for verification and account recovery.";
    const std::string password = "Use 12+ characters with upper-case, lower-case, and a number.";
    struct Case
    {
        AccountForm Form;
        std::string Problem;
    };
    const std::string good = "Winter is 1 road";
    const Case cases[] = {
        {{" Zoë_Łuk_1 ", good, "a@b.c", " Zoë "}, ""},
        {{"ab", "", "", ""}, name},
        {{std::string(25, 'a'), good, "a@b.c", "Zoë"}, name},
        {{"zo-e", good, "a@b.c", "Zoë"}, name},
        {{"zo e", good, "a@b.c", "Zoë"}, name},
        {{"zoe", "", "", "Z"}, display},
        {{"zoe", good, "a@.bc", "Zoë"}, email},
        {{"zoe", good, "@a.bc", "Zoë"}, email},
        {{"zoe", good, "ab@c.", "Zoë"}, email},
        {{"zoe", good, "a.b@c", "Zoë"}, email},
        {{"zoe", "Winter is1r", "a@b.c", "Zoë"}, password},
        {{"zoe", "Winter is a road", "a@b.c", "Zoë"}, password},
        {{"zoe", "winter is 1 road", "a@b.c", "Zoë"}, password},
    };
    for (const Case& one : cases)
        EXPECT_EQ(one.Form.ProblemWithNewAccount(), one.Problem) << one.Form.Username << " " << one.Form.Email;

    EXPECT_EQ((AccountForm{"zo", "0123456789", "", ""}.ProblemWithSignIn()),
              "Enter your username or verified email address.");
    EXPECT_EQ((AccountForm{"zoe", "", "", ""}.ProblemWithSignIn()), "Enter the password for this Vantreth account.");
    EXPECT_EQ((AccountForm{"zoe", "012345678", "", ""}.ProblemWithSignIn()),
              "That is too short: passwords have 12 or more characters.");
    EXPECT_EQ((AccountForm{"zoe", "0123456789", "", ""}.ProblemWithSignIn()), "");
}
}
