#include "game/online/VantrethStartupAccountScreen.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/data/Credentials.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/input/TapGuard.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/online/AccountScreenLook.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/online/VantrethOnlineSystem.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr int GuiDepth = -9000;
constexpr double KeyboardDelaySeconds = 0.05;
constexpr const char* OpeningBrowser = "Opening secure provider sign-in...";

constexpr ButtonColors ForgottenColors{{0.12f, 0.21f, 0.18f}, {0.39f, 0.62f, 0.5f}};
constexpr ButtonColors QuietColors{{0.1f, 0.24f, 0.2f}, {0.29f, 0.5f, 0.4f}};
constexpr ButtonColors SelectedTabColors{{0.46f, 0.29f, 0.13f}, {1, 0.68f, 0.27f}};
constexpr ButtonColors OtherTabColors{{0.1f, 0.22f, 0.19f}, {0.3f, 0.48f, 0.39f}};
constexpr ButtonColors RememberedColors{{0.34f, 0.23f, 0.12f}, {0.98f, 0.65f, 0.27f}};
constexpr ButtonColors NotRememberedColors{{0.09f, 0.2f, 0.17f}, {0.31f, 0.53f, 0.43f}};
constexpr ButtonColors RetryColors{{0.26f, 0.2f, 0.1f}, {0.94f, 0.58f, 0.22f}};
}

struct VantrethStartupAccountScreen::Column
{
    float X, Y, Width, Bottom, Scale;
    // Smaller than the scale where the safe area cuts the panel: the rows then move together.
    float RowScale;

    void Down(float units) { Y += units * RowScale; }
    Rect Line(float height) const { return {X, Y, Width, height * RowScale}; }
    // One of two that stand side by side.
    Rect Half(int index, float height) const
    {
        const float width = (Width - 8 * Scale) / 2;
        return {X + static_cast<float>(index) * (width + 8 * Scale), Y, width, height * RowScale};
    }
};

VantrethStartupAccountScreen::VantrethStartupAccountScreen() = default;
VantrethStartupAccountScreen::~VantrethStartupAccountScreen() = default;

VantrethStartupAccountScreen* VantrethStartupAccountScreen::Create(VantrethOnlineSystem* onlineSystem)
{
    auto& screen = SceneObject::Create("Vantreth Account Gateway").Add<VantrethStartupAccountScreen>();
    screen.online = onlineSystem;
    screen.canStaySignedIn = Credentials::AreKept();
    if (!onlineSystem) return &screen;
    screen.form.RememberLogin = onlineSystem->RememberLoginByDefault();
    if (screen.form.RememberLogin) screen.form.Username = onlineSystem->RememberedUsername();
    return &screen;
}

void VantrethStartupAccountScreen::OnCreated() { look = std::make_unique<AccountScreenLook>(); }

void VantrethStartupAccountScreen::ShowColonyLoading(const std::string& message)
{
    localStatus = IsBlank(message) ? "Opening your colony..." : message;
    buildingColony = true;
}

void VantrethStartupAccountScreen::Finish() { finishStartedAt = Time::Real(); }

void VantrethStartupAccountScreen::OnUpdate()
{
    const double now = Time::Real();
    if (dismissKeyboardAt >= 0 && now >= dismissKeyboardAt)
    {
        dismissKeyboardAt = -1;
        Input::HideSoftKeyboard();
    }
    if (finishStartedAt >= 0 && now >= finishStartedAt + FadeSeconds) Object().Destroy();
}

// ---- What shows

VantrethStartupAccountScreen::Page VantrethStartupAccountScreen::CurrentPage() const
{
    if (online && online->UpdateRequired()) return Page::Update;
    if (online && online->RequiresEmailVerification()) return Page::Verification;
    if (buildingColony || (online && online->ColonyReady() && online->IsOnline())) return Page::Loading;
    return recoveryMode ? Page::Recovery : Page::SignIn;
}

float VantrethStartupAccountScreen::PageHeight(Page page) const
{
    switch (page)
    {
    case Page::Update: return 430;
    case Page::Verification: return 500;
    case Page::Recovery: return 520;
    case Page::Loading:
        // The colony is ready, but the root has not begun: the form is still on its way out.
        if (buildingColony) return 330;
        if (recoveryMode) return 520;
        [[fallthrough]];
    case Page::SignIn: return createMode ? 750 : 710;
    }
    return 0;
}

void VantrethStartupAccountScreen::OnGui()
{
    Gui::SetDepth(GuiDepth);
    const float progress = static_cast<float>((Time::Real() - finishStartedAt) / FadeSeconds);
    const float opacity = finishStartedAt < 0 ? 1 : 1 - Clamp01(progress);
    if (opacity <= 0) return;

    // The fade spares the fills; they go with the object.
    Gui::SetTint(Color::White().WithAlpha(opacity));
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    if (look->Backdrop)
        Gui::Image(VantrethLoadingScreen::CoverAround({0, 0, width, height}, *look->Backdrop,
                                                      VantrethLoadingScreen::BackdropSubject),
                   *look->Backdrop, GuiFit::Cover);
    else Gui::Fill({0, 0, width, height}, {0.035f, 0.065f, 0.055f});
    Gui::Fill({0, 0, width, height}, {0.012f, 0.026f, 0.023f, 0.72f});

    const Rect safe = Screen::SafeArea();
    // Upright, the panel fills the width; or it would be too small to read and to type into.
    const bool isUpright = safe.Height > safe.Width;
    const float fineness = Screen::Fineness();
    look->Begin(isUpright ? std::clamp(std::min(safe.Width / 604, safe.Height / 780), 0.72f, 1.8f * fineness)
                          : std::clamp(std::min(safe.Width / 1180, safe.Height / 760), 0.72f, 1.2f * fineness));
    const Page page = CurrentPage();
    DrawPanel(page);
    // Whoever tapped FORGOT YOUR PASSWORD twice would have sent for the link, which is asked for where that was.
    if (CurrentPage() != page)
        TapGuard::Begin(HudPageStack::GuardRadius * look->Scale(), HudPageStack::DoubleTapSeconds);
    DismissKeyboardWhenDone();
}

void VantrethStartupAccountScreen::DrawPanel(Page page)
{
    const float scale = look->Scale();
    const Rect safe = Screen::SafeArea();
    const float width = std::min(safe.Width - 34 * scale, 570 * scale);
    const float height = std::min(safe.Height - 28 * scale, PageHeight(page) * scale);
    const float rowScale = height / PageHeight(page);
    const float top = static_cast<float>(Screen::Height()) - safe.Bottom();
    const Rect panel{safe.X + (safe.Width - width) / 2, top + (safe.Height - height) / 2, width, height};
    Gui::Fill(panel, {0.035f, 0.068f, 0.058f, 0.975f});
    Gui::Fill({panel.X, panel.Y, 5 * scale, panel.Height}, {0.93f, 0.58f, 0.24f});

    const Column column{panel.X + 34 * scale,
                        panel.Y + 27 * rowScale,
                        width - 68 * scale,
                        panel.Bottom() - 23 * rowScale,
                        scale,
                        rowScale};
    const float quitWidth = 100 * scale;
    Gui::Label({column.X, column.Y, column.Width - quitWidth, 24 * rowScale}, "VANTRETH  /  SECURE COLONY ACCESS",
               look->Title);
    // At a desk nothing else shows the way out of the whole screen. A phone has its own.
    const Rect corner{column.X + column.Width - quitWidth, column.Y - 5 * rowScale, quitWidth, 34 * rowScale};
    if (!Device::Current().IsMobile && look->Button(corner, "QUIT GAME", look->Secondary, QuietColors))
        Application::RequestQuit();
    switch (page)
    {
    case Page::Update: return DrawUpdatePage(column);
    case Page::Verification: return DrawVerificationPage(column);
    case Page::Loading: return DrawLoadingPage(column);
    case Page::Recovery: return DrawRecoveryPage(column);
    case Page::SignIn: return DrawSignInPage(column);
    }
}

// With a tap beside the fields, or with Enter: it would cover the answer. The field still takes what is typed then.
void VantrethStartupAccountScreen::DismissKeyboardWhenDone()
{
    const GuiEvent& event = Gui::Event();
    const bool isTapBeside = event.Kind == GuiEventKind::Press && event.IsPrimary && !look->IsInField(event.Position);
    if (Gui::FocusedName().empty() || !(isTapBeside || IsEnter(event.Key))) return;
    if (isTapBeside) Gui::ClearFocus();
    dismissKeyboardAt = Time::Real() + KeyboardDelaySeconds;
}

// ---- Pages

void VantrethStartupAccountScreen::DrawUpdatePage(Column column)
{
    column.Down(48);
    Gui::Label(column.Line(58), "UPDATE REQUIRED", look->Heading);
    column.Down(70);
    Gui::Label(column.Line(72), online->StatusMessage(), look->Body);
    column.Down(88);
    if (look->MainButton(column.Line(52), "DOWNLOAD THE LATEST VANTRETH")) online->OpenRequiredUpdatePage();
    column.Down(66);
    GuiStyle note = look->Small;
    note.Wraps = true;
    Gui::Label(column.Line(42),
               "Your colony remains protected in the cloud. Install the official update, then reopen the game.", note);
}

void VantrethStartupAccountScreen::DrawVerificationPage(Column column)
{
    const bool isIdle = !HasRunningRequest();
    column.Down(44);
    Gui::Label(column.Line(58), "VERIFY YOUR EMAIL", look->Heading);
    column.Down(68);
    Gui::Label(column.Line(70),
               Fill("We sent a secure verification link to {0}. Open it before entering your colony.",
                    online->Account()->email),
               look->Body);
    column.Down(86);
    if (look->MainButton(column.Line(48), isIdle ? "I VERIFIED IT  /  CHECK AGAIN" : "CHECKING...", isIdle))
    {
        localStatus = "Checking your verified email...";
        online->CheckAccountVerification(Answer(&VantrethStartupAccountScreen::SetResult));
    }
    column.Down(58);
    if (look->Button(column.Line(44), "RESEND VERIFICATION EMAIL", look->Secondary, QuietColors, isIdle))
    {
        localStatus = "Sending a fresh verification link...";
        online->ResendAccountVerification(Answer(&VantrethStartupAccountScreen::SetResult));
    }
    column.Down(54);
    if (look->Button(column.Line(44), "USE ANOTHER ACCOUNT", look->Secondary, QuietColors, isIdle))
    {
        localStatus.clear();
        online->UseAnotherAccount();
        return;
    }
    column.Down(54);
    Gui::Label(column.Line(54),
               IsBlank(localStatus)
                   ? "The email prevents duplicate Google or Apple accounts and protects account recovery."
                   : localStatus,
               look->Status);
}

void VantrethStartupAccountScreen::DrawLoadingPage(Column column)
{
    column.Down(58);
    Gui::Label(column.Line(52), "YOUR COLONY IS VERIFIED", look->Heading);
    column.Down(64);
    Gui::Label(column.Line(54), IsBlank(localStatus) ? "Preparing the frontier..." : localStatus, look->Body);
    column.Down(72);
    const float length = column.Width * (0.45f + Wave(0.55, 0.55f));
    Gui::Fill({column.X, column.Y, length, 4 * column.RowScale}, {0.96f, 0.61f, 0.25f});
    column.Down(20);
    Gui::Label(column.Line(24), "Keep Vantreth open while the colony is prepared.", look->Small);
}

void VantrethStartupAccountScreen::DrawRecoveryPage(Column column)
{
    const bool isIdle = online && !HasRunningRequest();
    const bool isMailed = !online || online->Outbox().empty();
    column.Down(40);
    Gui::Label(column.Line(48), "RESET YOUR PASSWORD", look->Heading);
    column.Down(58);
    Gui::Label(column.Line(58),
               Fill("Enter the username or verified email registered to your account. We will {0}.",
                    isMailed ? "send a secure reset link to that account's email"
                             : "leave a secure reset link in a folder on this device"),
               look->Body);
    column.Down(72);
    look->Field(column.Line(61), "USERNAME OR VERIFIED EMAIL", "vantreth-recovery-account", form.Username, 320);
    column.Down(69);
    if (look->MainButton(column.Line(48), isIdle ? "SEND PASSWORD RESET LINK" : "SENDING...", isIdle))
    {
        localStatus = Fill("Requesting a secure password reset {0}...", isMailed ? "email" : "link");
        online->RequestPasswordReset(Trim(form.Username), Answer(&VantrethStartupAccountScreen::SetRecoveryResult));
    }
    column.Down(60);
    // The name of a folder may be long.
    const float statusHeight = isMailed ? 58 : 118;
    if (!IsBlank(localStatus)) Gui::Label(column.Line(statusHeight), localStatus, look->Status);
    column.Down(statusHeight + 6);
    if (look->Button(column.Line(40), "BACK TO SIGN IN", look->Secondary, QuietColors) || Gui::TakeKey(Key::Escape))
    {
        recoveryMode = false;
        localStatus.clear();
    }
}

void VantrethStartupAccountScreen::DrawSignInPage(Column column)
{
    const bool isCreating = createMode;
    const bool isConnecting = online && online->State() == OnlineConnectionState::Connecting;
    const bool isBusy = !online || HasRunningRequest() || (isConnecting && !online->IsAwaitingBrowser());
    column.Down(33);
    Gui::Label(column.Line(48), isCreating ? "BEGIN YOUR LEGACY" : "WELCOME BACK", look->Heading);
    column.Down(54);
    Gui::Label(
        column.Line(46),
        "One account protects your colony, purchases, settlers, and community profile on every supported device.",
        look->Body);
    column.Down(55);
    const char* const tabs[] = {"SIGN IN", "CREATE ACCOUNT"};
    for (int i = 0; i < 2; ++i)
    {
        if (!look->Button(column.Half(i, 42), tabs[i], look->Tab,
                          isCreating == (i == 1) ? SelectedTabColors : OtherTabColors))
            continue;
        if (isCreating != (i == 1)) SwitchForm();
        localStatus.clear();
    }
    column.Down(54);

    const auto field = [&](const char* label, const char* name, std::string& text, int length,
                           bool isPassword = false) {
        look->Field(column.Line(61), label, name, text, length, isPassword);
        column.Down(69);
    };
    if (isCreating)
    {
        field("DISPLAY NAME", "vantreth-display-name", form.DisplayName, 24);
        field("EMAIL ADDRESS", "vantreth-email", form.Email, 320);
        field("USERNAME", "vantreth-username", form.Username, 24);
    }
    else field("USERNAME OR VERIFIED EMAIL", "vantreth-username", form.Username, 320);
    field("PASSWORD", "vantreth-password", form.Password, 128, true);

    if (!isCreating)
    {
        if (look->Button(column.Line(34), "FORGOT YOUR PASSWORD?", look->Secondary, ForgottenColors))
        {
            recoveryMode = true;
            form.Password.clear();
            localStatus.clear();
        }
        column.Down(41);
        const bool isOn = form.RememberLogin;
        const std::string caption =
            std::string(isOn ? "[X]" : "[ ]") + "  REMEMBER USERNAME" + (canStaySignedIn ? " & KEEP ME SIGNED IN" : "");
        if (look->Button(column.Line(36), caption, look->Secondary, isOn ? RememberedColors : NotRememberedColors))
            form.RememberLogin = !isOn;
        column.Down(43);
    }

    const char* const caption = isBusy ? "CONNECTING..." : isCreating ? "CREATE MY ACCOUNT" : "OPEN MY COLONY";
    if (look->MainButton(column.Line(48), caption, !isBusy)) SubmitAccount();
    column.Down(58);
    DrawProviders(column, isBusy);
    column.Down(51);
    // Once the browser is open, the client's line holds the code that the player has to compare there.
    const bool isInBrowser = online && online->IsAwaitingBrowser() && localStatus == OpeningBrowser;
    Gui::Label(column.Line(42), IsBlank(localStatus) || isInBrowser ? ClientStatus() : localStatus, look->Status);
    column.Down(46);
    if (online && online->State() == OnlineConnectionState::Offline && !HasRunningRequest())
    {
        if (look->Button(column.Line(39), "RETRY CONNECTION", look->Secondary, RetryColors))
        {
            localStatus.clear();
            online->RefreshOnlineData();
        }
    }
    const float footHeight = 20 * column.RowScale;
    Gui::Label({column.X, column.Bottom - footHeight, column.Width, footHeight},
               "ONLINE CONNECTION REQUIRED  /  NO OFFLINE PLAY", look->Small);
}

// Both lead to the same page in the browser.
void VantrethStartupAccountScreen::DrawProviders(const Column& column, bool isBusy)
{
    OnlineProviderFlags enabled;
    if (online && online->ProviderConfiguration()) enabled = online->ProviderConfiguration()->providers;
    const auto draw = [&](int index, bool isAvailable, const char* caption) {
        if (!look->Button(column.Half(index, 43), caption, look->Secondary, QuietColors, isAvailable && !isBusy))
            return;
        localStatus = OpeningBrowser;
        online->BeginBrowserProviderSignIn(Answer(&VantrethStartupAccountScreen::SetResult));
    };
    draw(0, enabled.google, enabled.google ? "CONTINUE WITH GOOGLE" : "GOOGLE  /  COMING SOON");
    draw(1, enabled.apple, enabled.apple ? "CONTINUE WITH APPLE" : "APPLE  /  COMING SOON");
}

// ---- Actions

bool VantrethStartupAccountScreen::HasRunningRequest() const { return online && online->IsBusy(); }

std::string VantrethStartupAccountScreen::ClientStatus() const
{
    return online && !IsBlank(online->StatusMessage()) ? online->StatusMessage() : "Connecting to Vantreth...";
}

// A newcomer begins with nothing of what was tried before: what is hidden in the password field would become a part of
// the new password.
void VantrethStartupAccountScreen::SwitchForm()
{
    createMode = !createMode;
    const std::string lastPlayer = online ? online->RememberedUsername() : "";
    if (createMode) form.Password.clear();
    if (createMode && form.Username == lastPlayer) form.Username.clear();
    else if (!createMode && form.Username.empty()) form.Username = lastPlayer;
}

void VantrethStartupAccountScreen::SubmitAccount()
{
    localStatus = createMode ? form.ProblemWithNewAccount() : form.ProblemWithSignIn();
    if (!localStatus.empty())
    {
        // Whoever types another password after a refusal would add it to the hidden one, and know neither.
        const std::string problem = createMode ? form.ProblemWithNewPassword() : form.ProblemWithPassword();
        if (!problem.empty()) form.Password.clear();
        return;
    }
    localStatus = "Verifying your account and cloud colony...";
    const auto answer = Answer(&VantrethStartupAccountScreen::SetResult);
    if (createMode)
        online->CreateAccount(Trim(form.Username), form.Password, Trim(form.Email), Trim(form.DisplayName), answer);
    else online->SignIn(Trim(form.Username), form.Password, form.RememberLogin, answer);
}

std::function<void(bool, const std::string&)> VantrethStartupAccountScreen::Answer(
    void (VantrethStartupAccountScreen::*handler)(bool success, const std::string& message))
{
    return [screen = Handle<VantrethStartupAccountScreen>(this), handler](bool success, const std::string& message) {
        if (screen) (screen.Get()->*handler)(success, message);
    };
}

void VantrethStartupAccountScreen::SetResult(bool success, const std::string& message)
{
    localStatus = !message.empty() ? message : success ? "Account connected." : "Sign-in failed.";
    if (success || (online && (online->HasRefusedPassword() || online->RequiresEmailVerification())))
        form.Password.clear();
}

void VantrethStartupAccountScreen::SetRecoveryResult(bool success, const std::string& message)
{
    localStatus = !message.empty() ? message
                  : success        ? "If the account exists, check its registered email."
                                   : "The reset email could not be requested.";
}
}
