#include "engine/core/Time.h"
#include "engine/data/Credentials.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/WebPage.h"
#include "engine/text/Format.h"
#include "game/online/OnlineShared.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveService.h"

#include <algorithm>
#include <filesystem>

// Release check, sign-in, verification, password reset and sign-out. Each accepted operation ends with exactly one call
// of its completion, and none leaves the client connecting.
namespace Vantreth
{
// ---- Operations

void VantrethOnlineSystem::RefreshOnlineData()
{
    if (state == OnlineConnectionState::Disabled) return;
    if (IsRestartPending()) return SetStatus(OnlineSentences::Restart);
    if (IsBusy()) return;
    StartRoutine(IsOnline() ? RefreshFoundation() : Bootstrap());
}

void VantrethOnlineSystem::RefreshAfterColonyLoaded()
{
    if (HasAccount() && IsOnline() && !IsBusy()) StartRoutine(RefreshFoundation());
}

void VantrethOnlineSystem::CreateAccount(std::string username, std::string password, std::string email,
                                         std::string displayName, OnlineCompletion completed)
{
    // A new account is always another one than that of the running colony.
    if (Refused(IsBootComplete(), completed, OnlineSentences::RestartBeforeAccountChange)) return;
    if (Refused(IsBusy(), completed, OnlineSentences::StillFinishing)) return;
    OnlineAuthRequest request{Trim(username), std::move(password), Trim(email), Trim(displayName)};
    StartRoutine(CreateOrSignIn(true, std::move(request), true, std::move(username), std::move(completed)));
}

void VantrethOnlineSystem::SignIn(std::string username, std::string password, OnlineCompletion completed)
{
    SignIn(std::move(username), std::move(password), true, std::move(completed));
}

void VantrethOnlineSystem::SignIn(std::string username, std::string password, bool rememberLogin,
                                  OnlineCompletion completed)
{
    if (Refused(IsRestartPending(), completed, OnlineSentences::RestartBeforeAccountChange)) return;
    if (Refused(IsBusy(), completed, OnlineSentences::StillFinishing)) return;
    OnlineAuthRequest request{Trim(username), std::move(password), {}, Trim(username)};
    StartRoutine(CreateOrSignIn(false, std::move(request), rememberLogin, std::move(username), std::move(completed)));
}

void VantrethOnlineSystem::BeginBrowserProviderSignIn(OnlineCompletion completed)
{
    if (Refused(IsRestartPending(), completed, OnlineSentences::RestartBeforeAccountChange)) return;
    if (Refused(IsBusy(), completed, OnlineSentences::StillFinishing)) return;
    const bool isEnabled =
        providerConfiguration && (providerConfiguration->providers.google || providerConfiguration->providers.apple);
    if (Refused(!isEnabled, completed, "Google sign-in is not enabled for this release yet.")) return;
    StartRoutine(BrowserProviderSignIn(std::move(completed)));
}

void VantrethOnlineSystem::ResendAccountVerification(OnlineCompletion completed)
{
    if (Refused(IsRestartPending(), completed, OnlineSentences::Restart)) return;
    if (Refused(IsBusy(), completed, OnlineSentences::StillFinishing)) return;
    if (Refused(!RequiresEmailVerification(), completed, "This account does not need email verification.")) return;
    StartRoutine(ResendVerification(std::move(completed)));
}

void VantrethOnlineSystem::CheckAccountVerification(OnlineCompletion completed)
{
    if (Refused(IsRestartPending(), completed, OnlineSentences::Restart)) return;
    if (Refused(!HasAccount() || IsBusy(), completed, "Wait for the current account request to finish.")) return;
    StartRoutine(CheckVerification(std::move(completed)));
}

void VantrethOnlineSystem::RequestPasswordReset(std::string usernameOrEmail, OnlineCompletion completed)
{
    if (Refused(IsRestartPending(), completed, OnlineSentences::Restart)) return;
    if (Refused(IsBusy(), completed, "Another account request is still finishing.")) return;
    StartRoutine(RequestPasswordResetRoutine(std::move(usernameOrEmail), std::move(completed)));
}

void VantrethOnlineSystem::SignOut()
{
    if (IsRestartPending()) return SetStatus(OnlineSentences::Restart);
    if (IsBusy()) return SetStatus("Please wait for the current online action to finish before signing out.");
    StartRoutine(SignOutConnectedSession());
}

void VantrethOnlineSystem::UseAnotherAccount()
{
    if (RequiresEmailVerification() && !IsBusy() && !IsBootComplete()) ClearLocalSession(OnlineSentences::SignInFirst);
}

void VantrethOnlineSystem::OpenRequiredUpdatePage() { OpenWebPage(UpdateDownloadUrl(), UsesServiceOption()); }

// ---- Connecting

Routine VantrethOnlineSystem::Bootstrap()
{
    updateRequired = false;
    SetState(OnlineConnectionState::Connecting, "Connecting to the Vantreth network...", Gates::CloseBoth);

    bool isReleaseKnown = false;
    co_await RefreshClientConfiguration(isReleaseKnown);
    if (!isReleaseKnown || updateRequired) co_return;
    co_await RefreshProviderConfiguration();

    const char* const signInFirst = IsBootComplete() ? OnlineSentences::SessionExpired : OnlineSentences::SignInFirst;
    if (IsBlank(sessionToken)) co_return SetState(OnlineConnectionState::Offline, signInFirst);
    OnlineHttpResult result;
    co_await Send("GET", "/v1/me", {}, true, result);
    if (!TryApplyMe(result))
    {
        // An open colony may also wait for other reasons, which were told.
        if (IsBootComplete()) co_return;
        co_return SetState(OnlineConnectionState::Offline, signInFirst);
    }
    if (RequiresEmailVerification()) co_return SetState(OnlineConnectionState::Offline, VerifyFirstSentence());
    co_await ContinueToColony();
}

Routine VantrethOnlineSystem::RefreshClientConfiguration(bool& succeeded)
{
    OnlineHttpResult result;
    co_await Send("GET", "/v1/client-config", {}, false, result);
    if (!result.Success) co_return SetState(OnlineConnectionState::Offline, result.Message);
    const auto answer = ReadAnswer<OnlineClientConfiguration>(result);
    if (!answer) co_return SetState(OnlineConnectionState::Offline, "The release information was incomplete.");
    clientConfiguration = answer;

    succeeded = true;
    updateRequired = clientConfiguration->minimumVersionCode > ClientVersionCode;
    if (!updateRequired) co_return;
    const std::string& message = clientConfiguration->message;
    SetState(OnlineConnectionState::UpdateRequired,
             IsBlank(message) ? "A new Vantreth update is required before you can continue." : message);
}

Routine VantrethOnlineSystem::RefreshProviderConfiguration()
{
    OnlineHttpResult result;
    co_await Send("GET", "/v1/auth/providers", {}, false, result);
    if (!result.Success) co_return;
    providerConfiguration = ReadAnswer<OnlineProviderConfiguration>(result);
    Changed.Raise();
}

// While a colony runs, everything is read anew; before that, the colony is made ready to open.
Routine VantrethOnlineSystem::ContinueToColony()
{
    if (IsBootComplete()) co_await RefreshFoundation();
    else co_await PrepareStartupColony();
}

// While the colony stays closed, the player hears why, and not that all went well.
void VantrethOnlineSystem::TellOfColony(const OnlineCompletion& completed, const char* success) const
{
    Tell(completed, accountGateSatisfied, accountGateSatisfied ? success : statusMessage);
}

// ---- Signing in

Routine VantrethOnlineSystem::CreateOrSignIn(bool creates, OnlineAuthRequest request, bool rememberLogin,
                                             std::string typedName, OnlineCompletion completed)
{
    std::string body = WriteJson(request);
    request.password.clear();
    OnlineHttpResult result;
    co_await Send("POST", creates ? "/v1/auth/register" : "/v1/auth/login", std::move(body), false, result);
    hasRefusedPassword = result.Status == 401;
    if (!result.Success) co_return Tell(completed, false, result.Message);

    const OnlineAuthResponse answer = ReadAnswer<OnlineAuthResponse>(result).value_or(OnlineAuthResponse());
    // A browser sign-in may be preparing its colony. The account must not change under it.
    co_await WaitForCloudLane();
    if (const auto refusal = ApplyAuth(answer, rememberLogin, typedName)) co_return Tell(completed, false, *refusal);
    if (!HasAccount()) co_return Tell(completed, false, OnlineSentences::IncompleteAccount);
    if (RequiresEmailVerification())
    {
        const std::string email = account->email;
        SetState(OnlineConnectionState::Offline,
                 Fill("Verification sent to {0}. Open the email link, then check again.", email), Gates::CloseBoth);
        co_return Tell(completed, false, Fill("Check {0} for the verification link.", email));
    }
    co_await ContinueToColony();
    TellOfColony(completed, creates ? "Account created." : "Signed in.");
}

Routine VantrethOnlineSystem::BrowserProviderSignIn(OnlineCompletion completed)
{
    OnlineHttpResult result;
    co_await Send("POST", "/v1/auth/device/start", "{}", false, result);
    if (!result.Success) co_return Tell(completed, false, result.Message);
    const auto start = ReadAnswer<OnlineDeviceAuthStartResponse>(result);
    if (!start || IsBlank(start->requestId) || !IsWebPage(start->verificationUrl))
        co_return Tell(completed, false, "The browser sign-in response was incomplete.");

    awaitedHandOff = start->requestId;
    SetState(OnlineConnectionState::Connecting, Fill("Finish sign-in in your browser. Code: {0}", start->userCode));
    OpenWebPage(start->verificationUrl, UsesServiceOption());

    const int pollSeconds = std::clamp(start->pollSeconds, 2, 8);
    const std::string statusRequest = WriteJson(OnlineDeviceAuthStatusRequest{start->requestId});
    std::optional<OnlineDeviceAuthStatusResponse> answer;
    std::optional<std::string> refusal;
    while (!refusal && (!answer || answer->pending))
    {
        const bool isExpired = Time::Utc() >= start->expiresUnix;
        if (!isExpired)
        {
            co_await RealSeconds(pollSeconds);
            co_await Send("POST", "/v1/auth/device/status", statusRequest, false, result, false);
            answer = result.Success ? ReadAnswer<OnlineDeviceAuthStatusResponse>(result) : std::nullopt;
        }
        // Whoever signs in another way meanwhile has the word first. The account must not change under its colony.
        co_await Until([this] { return !IsBusy() && !cloudLaneTaken; });
        if (awaitedHandOff != start->requestId) co_return;

        if (IsRestartPending()) refusal = OnlineSentences::RestartBeforeAccountChange;
        else if (isExpired) refusal = "The browser sign-in code expired. Start Google sign-in again.";
        else if (result.Status == 409 || result.Status == 410) refusal = result.Message;
    }

    awaitedHandOff.clear();
    if (!refusal && (IsBlank(answer->token) || !answer->account))
        refusal = "The completed browser sign-in was invalid.";
    // Whoever has a colony open has chosen before.
    const bool staysSignedIn = !IsBootComplete() || RememberLoginByDefault();
    if (!refusal)
        refusal = ApplyAuth({answer->token, answer->expiresUnixSession, answer->account}, staysSignedIn,
                            answer->account->username);
    if (refusal)
    {
        SetState(OnlineConnectionState::Offline, *refusal);
        co_return Tell(completed, false, *refusal);
    }
    co_await ContinueToColony();
    TellOfColony(completed, "Provider account connected to Vantreth.");
}

std::optional<std::string> VantrethOnlineSystem::ApplyAuth(const OnlineAuthResponse& answer, bool rememberLogin,
                                                           const std::string& rememberedUsername)
{
    const std::string accountId = answer.account ? answer.account->id : "";
    if (IsRestartPending()) return OnlineSentences::RestartBeforeAccountChange;
    if (WouldChangeRunningColony(accountId))
        return IsBlank(accountId) ? OnlineSentences::IncompleteAccount : OnlineSentences::SignOutBeforeAccountChange;

    awaitedHandOff.clear();
    sessionToken = answer.token;
    account = answer.account;
    playSessionActive = false;
    hasSessionExpired = false;
    isKeptSignedIn = false;
    if (HasAccount()) VantrethSaveService::SetAccountScope(account->id);

    Preferences::SetInteger(OnlineKeys::RememberLogin, rememberLogin ? 1 : 0);
    if (rememberLogin)
    {
        Credentials::Set(OnlineKeys::Token, sessionToken);
        if (!IsBlank(rememberedUsername))
            Preferences::SetText(OnlineKeys::RememberedUsername, Trim(rememberedUsername));
    }
    else
    {
        Credentials::Delete(OnlineKeys::Token);
        Preferences::Delete(OnlineKeys::RememberedUsername);
    }
    Preferences::Delete(OnlineKeys::OldUsername);
    Preferences::Delete(OnlineKeys::OldGuestSecret);
    Preferences::Flush();
    SetState(OnlineConnectionState::Online, "Account connected. Syncing colony data...", Gates::CloseBoth);
    return std::nullopt;
}

bool VantrethOnlineSystem::TryApplyMe(const OnlineHttpResult& result)
{
    if (!result.Success)
    {
        if (result.Status == 401)
        {
            sessionToken.clear();
            Credentials::Delete(OnlineKeys::Token);
            Preferences::Flush();
        }
        SetState(OnlineConnectionState::Offline, result.Message);
        return false;
    }
    const auto answer = ReadAnswer<OnlineMeResponse>(result);
    if (!answer || !answer->account || IsBlank(answer->account->id))
    {
        SetState(OnlineConnectionState::Offline, OnlineSentences::IncompleteAccount);
        return false;
    }
    if (IsRestartPending() || WouldChangeRunningColony(answer->account->id))
    {
        SetState(OnlineConnectionState::Offline, OnlineSentences::RestartBeforeAccountChange);
        return false;
    }
    awaitedHandOff.clear();
    account = answer->account;
    wallet = answer->wallet;
    VantrethSaveService::SetAccountScope(account->id);
    SetState(OnlineConnectionState::Online, "Online account connected.");
    return true;
}

// ---- Verification and lost password

std::string VantrethOnlineSystem::VerifyFirstSentence() const
{
    return Fill("Verify {0} before entering your colony.", account->email);
}

Routine VantrethOnlineSystem::ResendVerification(OnlineCompletion completed)
{
    const std::string email = account->email;
    const std::string body = WriteJson(OnlineEmailVerificationRequest{email});
    OnlineHttpResult result;
    co_await Send("POST", "/v1/me/email/verify-request", body, true, result);
    const std::string sentence =
        result.Success ? Fill("A fresh verification link was sent to {0}.", email) : result.Message;
    // The gate stays closed until the address is verified.
    SetState(OnlineConnectionState::Offline, sentence);
    Tell(completed, result.Success, sentence);
}

Routine VantrethOnlineSystem::CheckVerification(OnlineCompletion completed)
{
    OnlineHttpResult result;
    co_await Send("GET", "/v1/me", {}, true, result);
    if (!TryApplyMe(result))
    {
        // The reason of an incomplete answer stands in the status line alone.
        const bool isIncomplete = statusMessage == OnlineSentences::IncompleteAccount;
        co_return Tell(completed, false, isIncomplete ? result.Message : statusMessage);
    }
    if (RequiresEmailVerification())
    {
        const std::string sentence = Fill("{0} is not verified yet. Open the email link first.", account->email);
        SetState(OnlineConnectionState::Offline, sentence);
        co_return Tell(completed, false, sentence);
    }
    co_await ContinueToColony();
    TellOfColony(completed, "Email verified. Opening your colony...");
}

Routine VantrethOnlineSystem::RequestPasswordResetRoutine(std::string usernameOrEmail, OnlineCompletion completed)
{
    const std::string name = Trim(usernameOrEmail);
    if (LengthOf(name) < 3 || LengthOf(name) > 320)
        co_return Tell(completed, false, "Enter your account username or verified email address.");
    const std::string body = WriteJson(OnlinePasswordResetRequest{name});
    OnlineHttpResult result;
    co_await Send("POST", "/v1/auth/password-reset/request", body, false, result);
    if (!result.Success) co_return Tell(completed, false, result.Message);
    // The same sentence whether or not there is such an account.
    const std::string outbox = Outbox();
    if (outbox.empty())
        co_return Tell(completed, true,
                       "If that verified account exists, a password reset link was sent to its registered email.");
    // Where several people share a service, it runs under the name of one of them.
    std::error_code refusal;
    const std::filesystem::directory_iterator letters(outbox, refusal);
    Tell(completed, true,
         Fill("If that account exists, its reset link lies in {0}. {1}", outbox,
              refusal ? "Ask whoever runs the online service for it within an hour."
                      : "Open it in your browser within an hour, while Vantreth runs."));
}

// ---- Signing out

Routine VantrethOnlineSystem::SignOutConnectedSession()
{
    // Whoever closes the program meanwhile has still signed out.
    co_await GoOnWhilePaused();
    SetState(OnlineConnectionState::Connecting, "Saving your colony before sign-out...");
    if (game && !game->SaveBeforeAccountExit())
        co_return SetState(OnlineConnectionState::Online,
                           "Sign-out paused because the colony could not be saved. Try again in a moment.");

    // Whose session has expired can't upload anything. The colony stays on the device until the next sign-in.
    if (!IsBlank(sessionToken) && HasAccount() && !hasSessionExpired)
    {
        // Held to the end: no later save may reach the service after the last one.
        co_await WaitForCloudLane();
        const CloudLane lane(cloudLaneTaken);
        Outcome flush;
        co_await FlushLatestSnapshot(flush);
        NoteBackup(flush);
        // Whoever plays the colony elsewhere keeps nobody at this device from signing out. What was played here stays
        // on it until the next sign-in.
        bool isPlayedElsewhere = false;
        if (flush.IsConflict || flush.IsRefused)
        {
            OnlineHttpResult lease;
            co_await Send("POST", "/v1/play-session/acquire", "{}", true, lease);
            isPlayedElsewhere = lease.Status == 409;
        }
        if (flush.IsRefused) flush.Sentence = "The cloud colony changed while saving. Reconnect before signing out.";
        if (!flush.Success && !hasSessionExpired && !isPlayedElsewhere)
            co_return SetState(OnlineConnectionState::Online, flush.Sentence);
        OnlineHttpResult result;
        co_await Send("POST", "/v1/auth/logout", "{}", true, result);
    }
    ClearLocalSession("Signed out safely. Returning to secure login...");
    if (game) game->ReturnToAccountLogin();
}

void VantrethOnlineSystem::ClearLocalSession(const char* sentence)
{
    playSessionActive = false;
    hasSessionExpired = false;
    sessionToken.clear();
    account.reset();
    wallet.reset();
    cloud.reset();
    lastPublishedProfile.clear();
    Credentials::Delete(OnlineKeys::Token);
    Preferences::Delete(OnlineKeys::OldUsername);
    Preferences::Delete(OnlineKeys::OldGuestSecret);
    Preferences::Flush();
    SetState(OnlineConnectionState::Offline, sentence, Gates::CloseBoth);
}
}
