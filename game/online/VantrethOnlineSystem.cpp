#include "game/online/VantrethOnlineSystem.h"

#include "engine/core/Time.h"
#include "engine/data/Credentials.h"
#include "engine/data/Preferences.h"
#include "engine/data/WebPage.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "game/online/OnlineShared.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveService.h"

#include <algorithm>

// State, stored keys and the periodic tasks.
namespace Vantreth
{
namespace
{
std::string serviceOption;

std::string WithoutEndSlashes(std::string_view address)
{
    std::string text = Trim(address);
    while (text.ends_with('/')) text.pop_back();
    return text;
}

// A release talks neither to the device itself nor in the clear, whatever an old setting says.
bool IsRefused(const std::string& address)
{
    const std::string lower = ToLower(address);
    return !lower.starts_with("https://") || lower.starts_with("https://127.0.0.1") ||
           lower.starts_with("https://localhost");
}

std::string ReadServerUrl()
{
    if (!serviceOption.empty()) return serviceOption;
    const std::string stored = WithoutEndSlashes(Preferences::GetText(OnlineKeys::ServerUrl, VANTRETH_SERVICE_ADDRESS));
    if (stored.empty() || !IsRefused(stored)) return stored;
    Preferences::Delete(OnlineKeys::ServerUrl);
    return VANTRETH_SERVICE_ADDRESS;
}

std::string ReadInstallationId()
{
    std::string id = Preferences::GetText(OnlineKeys::InstallationId);
    if (LengthOf(id) > 15) return id;
    id = NewGuid();
    Preferences::SetText(OnlineKeys::InstallationId, id);
    return id;
}

std::string ReadRememberedToken(bool rememberLogin)
{
    // Older builds kept it among the plain preferences.
    if (const std::string plain = Preferences::GetText(OnlineKeys::Token); !plain.empty())
        Credentials::Set(OnlineKeys::Token, plain);
    Preferences::Delete(OnlineKeys::Token);
    if (rememberLogin) return Credentials::Get(OnlineKeys::Token);
    Credentials::Delete(OnlineKeys::Token);
    return {};
}
}

#if !defined(__ANDROID__)
void VantrethOnlineSystem::UseService(const std::string& baseAddress)
{
    serviceOption = WithoutEndSlashes(baseAddress);
}
#endif

bool VantrethOnlineSystem::UsesServiceOption() { return !serviceOption.empty(); }

bool VantrethOnlineSystem::IsWebPage(const std::string& address)
{
    return IsWebAddress(address, UsesServiceOption() && address.starts_with(serviceOption));
}

void VantrethOnlineSystem::Configure(VantrethGame* root)
{
    game = root;
    serverUrl = ReadServerUrl();
    installationId = ReadInstallationId();
    sessionToken = ReadRememberedToken(RememberLoginByDefault());
    isKeptSignedIn = !IsBlank(sessionToken);
    Preferences::Delete(OnlineKeys::OldUsername);
    Preferences::Delete(OnlineKeys::OldGuestSecret);
    VantrethSaveService::CompleteEarlierClaim();
    Preferences::Flush();

    if (serverUrl.empty())
        return SetState(OnlineConnectionState::Disabled, "The account service has not been configured for this build.");
    if (bootstrapStarted) return;
    bootstrapStarted = true;
    StartRoutine(Bootstrap());
}

// ---- State

void VantrethOnlineSystem::SetState(OnlineConnectionState newState, std::string message, Gates gates)
{
    // What is played from now on could not be saved, so nothing opens the colony again.
    if (IsRestartPending())
    {
        newState = OnlineConnectionState::Offline;
        message = OnlineSentences::Restart;
        gates = Gates::CloseBoth;
    }
    statusMessage = std::move(message);
    if (gates != Gates::Keep) accountGateSatisfied = gates == Gates::OpenBoth;
    if (gates == Gates::OpenBoth || gates == Gates::CloseBoth) colonyReady = gates == Gates::OpenBoth;
    state = newState;
    Changed.Raise();
}

bool VantrethOnlineSystem::IsBootComplete() const { return game && game->BootstrapComplete(); }

bool VantrethOnlineSystem::IsRestartPending() const
{
    return IsBootComplete() && VantrethSaveService::WritesBlockedByPendingCloudRestore();
}

bool VantrethOnlineSystem::WouldChangeRunningColony(const std::string& accountId) const
{
    // The root begins to load as soon as the colony is ready.
    const bool isColonyOpen = IsBootComplete() || (game && colonyReady);
    return isColonyOpen && Trim(accountId) != VantrethSaveService::ActiveAccountId();
}

bool VantrethOnlineSystem::HasAccount() const { return account && !IsBlank(account->id); }

bool VantrethOnlineSystem::RequiresEmailVerification() const
{
    return HasAccount() && !IsBlank(account->email) && !account->emailVerified;
}

std::string VantrethOnlineSystem::AccountSummary() const
{
    if (!HasAccount()) return state == OnlineConnectionState::Connecting ? "Connecting account..." : "Account required";
    const std::string clanPart = IsBlank(account->clanName) ? "" : "  •  " + account->clanName;
    return Fill("{0}  •  {1} server gold{2}", account->displayName, wallet ? wallet->gold : 0, clanPart);
}

std::string VantrethOnlineSystem::UpdateDownloadUrl() const
{
    if (clientConfiguration && IsWebPage(clientConfiguration->downloadUrl)) return clientConfiguration->downloadUrl;
    return VANTRETH_DOWNLOAD_PAGE;
}

bool VantrethOnlineSystem::RememberLoginByDefault() const
{
    return Preferences::GetInteger(OnlineKeys::RememberLogin, 1) == 1;
}

std::string VantrethOnlineSystem::RememberedUsername() const
{
    return Preferences::GetText(OnlineKeys::RememberedUsername);
}

// ---- Periodic tasks

void VantrethOnlineSystem::OnUpdate()
{
    if (!IsOnline() || IsBusy()) return;
    if (IsRestartPending()) return SetStatus(OnlineSentences::Restart);

    const double now = Time::Unscaled();
    // At most one a frame, the most urgent first.
    if (now >= nextHeartbeatTime)
    {
        nextHeartbeatTime = now + HeartbeatSeconds;
        StartRoutine(Heartbeat());
    }
    else if (now >= nextProfileSyncTime)
    {
        nextProfileSyncTime = now + ProfileSyncSeconds;
        StartRoutine(PublishPublicProfile(false));
    }
    else if (now >= nextCloudCheckTime)
    {
        nextCloudCheckTime = now + CloudCheckSeconds;
        StartRoutine(CheckCloud());
    }
}

void VantrethOnlineSystem::ScheduleTasks()
{
    const double now = Time::Unscaled();
    nextHeartbeatTime = now + HeartbeatSeconds;
    nextCloudCheckTime = now + CloudCheckSeconds;
    nextProfileSyncTime = now + ProfileSyncSeconds;
}

void VantrethOnlineSystem::NotifyLocalSave(std::int64_t)
{
    constexpr double SoonSeconds = 8;
    nextCloudCheckTime = std::min(nextCloudCheckTime, Time::Unscaled() + SoonSeconds);
    nextProfileSyncTime = std::min(nextProfileSyncTime, Time::Unscaled() + SoonSeconds);
}

void VantrethOnlineSystem::TryFlushLatestSaveBeforeSuspend()
{
    if (IsOnline() && HasAccount() && IsBootComplete() && !IsRestartPending() && !isFlushWaiting)
        StartRoutine(FlushBeforeSuspend());
}
}
