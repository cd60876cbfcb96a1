#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/Engine.h"
#include "game/online/OnlineRecords.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Vantreth
{
class VantrethGame;

enum class OnlineConnectionState : int
{
    Disabled = 0,
    Connecting = 1,
    Online = 2,
    Offline = 3,
    // Never entered: the service resolves conflicts itself.
    Conflict = 4,
    UpdateRequired = 5
};

// The outcome of one request.
struct OnlineHttpResult
{
    bool Success = false;
    // 0 when no answer arrived.
    std::int64_t Status = 0;
    std::string Body;
    // Never empty after a failure, and fit to be shown.
    std::string Message;
};

// How an operation ended, with one sentence for the player. Called exactly once for each call, but for a browser
// sign-in that has given way to another one: its end is of no interest any more.
using OnlineCompletion = std::function<void(bool success, const std::string& sentence)>;

// The one client of the online service. The root owns it as the child "Vantreth Online"; it ends with the root at a
// sign-out. It signs the player in, makes this device the one that plays the account's colony, brings the colony's copy
// on the service and the one on the device together before the colony opens, and keeps both gates below up to date.
//
// What must never happen: that an upload replaces a copy which this device has not taken over, or that a password or
// token reaches a file or a log.
//
// All of it runs on the main thread, in routines that wait for their answers. Every request goes through Send, and
// every change of the state or of a gate through SetState.
class VantrethOnlineSystem : public Component
{
public:
    static constexpr int ClientVersionCode = 320;
    static constexpr double HeartbeatSeconds = 30;
    static constexpr double ProfileSyncSeconds = 60;
    static constexpr double CloudCheckSeconds = 90;

    // The root is absent in some tests.
    void Configure(VantrethGame* root);
    void Configure(VantrethGame& root) { Configure(&root); }

#if !defined(__ANDROID__)
    // The start option --service: talks to this address instead of the stored or built-in one, over plain http as well.
    // Nothing that is stored changes. An empty text takes it back.
    static void UseService(const std::string& baseAddress);
#endif

    // ---- State
    // Raised whenever the state or the data below have changed.
    Event<> Changed;

    OnlineConnectionState State() const { return state; }
    const std::string& StatusMessage() const { return statusMessage; }
    const std::string& ServerUrl() const { return serverUrl; }
    bool IsOnline() const { return state == OnlineConnectionState::Online; }
    // At least one request is under way, or the colony is being read or stored for one.
    bool IsBusy() const { return runningRequests > 0; }
    // The player has a sign-in to finish in the browser. Any other one can begin meanwhile, and ends this when it gets
    // in.
    bool IsAwaitingBrowser() const { return !awaitedHandOff.empty(); }
    // The service demands a newer build.
    bool UpdateRequired() const { return updateRequired; }
    // The root may load the colony.
    bool ColonyReady() const { return colonyReady; }
    // This device is the one that plays the account's colony.
    bool PlaySessionActive() const { return playSessionActive; }
    // The colony is paused as long as this holds.
    bool RequiresAccountGate() const { return !accountGateSatisfied || !IsOnline(); }

    bool HasAccount() const;
    bool RequiresEmailVerification() const;
    // The service knows this sign-in no more. An open colony goes on as soon as its player has signed in again.
    bool HasSessionExpired() const { return hasSessionExpired; }
    // The last sign-in with a name and a password was answered, and one of them was wrong.
    bool HasRefusedPassword() const { return hasRefusedPassword; }
    // Nobody has signed in since the start: whoever played last chose to stay signed in.
    bool IsKeptSignedIn() const { return isKeptSignedIn; }
    // A server copy was staged under the running colony. Nothing goes on until the next start.
    bool IsRestartPending() const;
    std::string AccountSummary() const;
    std::string UpdateDownloadUrl() const;
    bool RememberLoginByDefault() const;
    std::string RememberedUsername() const;
    // Where the service that comes with the game leaves its letters, since it sends none: in a folder that only whoever
    // started it can read. Empty with any other service.
    std::string Outbox() const { return providerConfiguration ? providerConfiguration->outbox : ""; }

    // ---- What the service told last
    const std::optional<OnlineAccount>& Account() const { return account; }
    const std::optional<OnlineWallet>& Wallet() const { return wallet; }
    const std::optional<OnlineCloudMetadata>& Cloud() const { return cloud; }
    const std::vector<OnlineOwnedSettler>& OwnedSettlers() const { return ownedSettlers; }
    const std::vector<OnlineStoreOffer>& StoreOffers() const { return storeOffers; }
    const std::vector<OnlinePlayerProfile>& Friends() const { return friends; }
    const std::optional<OnlineClanDetailsResponse>& Clan() const { return clan; }
    const std::vector<OnlineClanMessage>& ClanMessages() const { return clanMessages; }
    const std::vector<OnlineMarketListing>& MarketListings() const { return marketListings; }
    const std::vector<OnlineSupportTicket>& SupportTickets() const { return supportTickets; }
    const std::vector<OnlineAnnouncement>& Announcements() const { return announcements; }
    const std::optional<OnlineProviderConfiguration>& ProviderConfiguration() const { return providerConfiguration; }

    // ---- The backup
    // "Your colony is not backed up. " and the reason, from a backup that failed until one has arrived.
    const std::string& BackupWarning() const { return backupWarning; }
    // In a row, without one that arrived in between.
    int FailedBackups() const { return failedBackups; }
    // Whether the colony that has opened took the place of play on this device that the service never got. True once.
    bool TakeNewsOfReplacedPlay();

    // ---- For the root
    void RefreshAfterColonyLoaded();
    void NotifyLocalSave(std::int64_t sequence);
    // As soon as what is under way allows. It goes on while the application is paused or ends.
    void TryFlushLatestSaveBeforeSuspend();

    // ---- The account. A refused call has changed nothing.
    // While online it reads everything anew, otherwise it connects again.
    void RefreshOnlineData();
    void CreateAccount(std::string username, std::string password, std::string email, std::string displayName,
                       OnlineCompletion completed = {});
    void SignIn(std::string username, std::string password, bool rememberLogin, OnlineCompletion completed = {});
    void SignIn(std::string username, std::string password, OnlineCompletion completed = {});
    void BeginBrowserProviderSignIn(OnlineCompletion completed = {});
    void ResendAccountVerification(OnlineCompletion completed = {});
    void CheckAccountVerification(OnlineCompletion completed = {});
    void RequestPasswordReset(std::string usernameOrEmail, OnlineCompletion completed = {});
    void SignOut();
    // From an account whose address is not verified back to the form. Nothing is saved or uploaded.
    void UseAnotherAccount();
    void OpenRequiredUpdatePage();

    // ---- Friends, clan, market, support
    void SendFriendRequest(std::string playerId, OnlineCompletion completed = {});
    void CreateClan(std::string name, std::string description, OnlineCompletion completed = {});
    void SendClanMessage(std::string message, OnlineCompletion completed = {});
    void DonateClanGold(int amount, OnlineCompletion completed = {});
    void PurchaseOnlineSettler(std::string offerId, OnlineCompletion completed = {});
    void ListSettler(std::string settlerId, int askingGold, OnlineCompletion completed = {});
    void BuyMarketListing(std::string listingId, OnlineCompletion completed = {});
    void CreateSupportTicket(std::string subject, std::string message, OnlineCompletion completed = {});

    // ---- Callbacks of the engine
    void OnUpdate() override;

private:
    enum class Gates
    {
        Keep,
        CloseAccount,
        CloseBoth,
        OpenBoth
    };

    struct LocalSnapshot;
    struct SeenCopy;

    // How a step ended, with the sentence for whoever asked.
    struct Outcome
    {
        bool Success = false;
        std::string Sentence;
        // The service holds a colony that this device may not replace.
        bool IsConflict = false;
        // It took this one for outdated, or another device plays.
        bool IsRefused = false;
    };

    // ---- State and transport
    void SetState(OnlineConnectionState newState, std::string message, Gates gates = Gates::Keep);
    void SetStatus(std::string message) { SetState(state, std::move(message)); }
    bool IsBootComplete() const;
    // The colony that is open, or about to, belongs to another account than this one.
    bool WouldChangeRunningColony(const std::string& accountId) const;
    // An authenticated request that finds no answer or no session closes the gate before the caller goes on. One that
    // doesn't keep the client busy keeps nobody from beginning something else.
    Routine Send(const char* method, std::string path, std::string body, bool authenticated, OnlineHttpResult& result,
                 bool keepsBusy = true);
    void ScheduleTasks();
    static bool UsesServiceOption();
    // Whether an address that the service names may be opened.
    static bool IsWebPage(const std::string& address);

    // ---- Account flows
    Routine Bootstrap();
    Routine RefreshClientConfiguration(bool& succeeded);
    Routine RefreshProviderConfiguration();
    Routine ContinueToColony();
    void TellOfColony(const OnlineCompletion& completed, const char* success) const;
    Routine CreateOrSignIn(bool creates, OnlineAuthRequest request, bool rememberLogin, std::string typedName,
                           OnlineCompletion completed);
    Routine BrowserProviderSignIn(OnlineCompletion completed);
    Routine ResendVerification(OnlineCompletion completed);
    Routine CheckVerification(OnlineCompletion completed);
    Routine RequestPasswordResetRoutine(std::string usernameOrEmail, OnlineCompletion completed);
    Routine SignOutConnectedSession();
    // None when the answer was taken in, else the sentence that says why nothing has changed.
    std::optional<std::string> ApplyAuth(const OnlineAuthResponse& answer, bool rememberLogin,
                                         const std::string& rememberedUsername);
    bool TryApplyMe(const OnlineHttpResult& result);
    void ClearLocalSession(const char* sentence);
    std::string VerifyFirstSentence() const;

    // ---- Play session
    Routine AcquirePlaySession();
    // The same in play: nobody notices, unless another device plays by now.
    Routine RenewPlaySession();
    Routine Heartbeat();
    Routine PublishPublicProfile(bool force);
    OnlinePublicColony BuildPublicColonyProfile() const;

    // ---- Cloud copy. The three that begin a piece of work take the lane; the others run while the caller holds it.
    Routine PrepareStartupColony();
    void MarkStartupColonyReady(const char* sentence);
    Routine CheckCloud();
    Routine BackUpInPlay(Outcome& outcome);
    Routine FlushBeforeSuspend();
    Routine FlushLatestSnapshot(Outcome& outcome);
    Routine BackUp(LocalSnapshot& snapshot, Outcome& outcome);
    Routine Upload(LocalSnapshot& snapshot, int expectedRevision, Outcome& outcome);
    Routine DownloadAndStageCloud(bool applyingBeforeWorldLoad, Outcome& outcome);
    Routine StageCanonicalCloudForRestart();
    Routine WaitForCloudLane();
    Routine ReadLocalSnapshot(LocalSnapshot& snapshot);
    Routine ReadCloudMetadata(OnlineHttpResult& result, std::optional<OnlineCloudMetadata>& copy);
    SeenCopy LastSeenCopy() const;
    void RememberCloudCopy(const OnlineCloudMetadata& copy);
    Routine NoteReplacedPlay(const OnlineCloudMetadata& copy);
    void NoteBackup(const Outcome& outcome);

    // ---- Shared world
    Routine RefreshFoundation();
    Routine PerformMutation(std::string path, std::string json, std::string success, OnlineCompletion completed);
    Routine PurchaseSettler(std::string json, OnlineCompletion completed);
    void ImportOwnedSettlers();
    // The account's clan as last reported, or none.
    const OnlineClan* KnownClan() const;

    Handle<VantrethGame> game;
    OnlineConnectionState state = OnlineConnectionState::Disabled;
    std::string statusMessage = "Online services are not configured.";
    std::string serverUrl;
    std::string sessionToken;
    std::string installationId;

    int runningRequests = 0;
    bool bootstrapStarted = false;
    bool updateRequired = false;
    bool accountGateSatisfied = false;
    bool colonyReady = false;
    bool playSessionActive = false;
    bool hasSessionExpired = false;
    bool hasRefusedPassword = false;
    bool isKeptSignedIn = false;
    // The request that the player finishes in the browser; empty when there is none.
    std::string awaitedHandOff;
    // Cloud check, upload, staging and flush never overlap: a later one begins when the first has ended.
    bool cloudLaneTaken = false;
    // It will find the newest save, so a second one would have nothing to do.
    bool isFlushWaiting = false;

    std::string backupWarning;
    int failedBackups = 0;

    // Unscaled time.
    double nextHeartbeatTime = 0;
    double nextProfileSyncTime = 0;
    double nextCloudCheckTime = 0;
    std::string lastPublishedProfile;

    std::optional<OnlineAccount> account;
    std::optional<OnlineWallet> wallet;
    std::optional<OnlineCloudMetadata> cloud;
    std::vector<OnlineOwnedSettler> ownedSettlers;
    std::vector<OnlineStoreOffer> storeOffers;
    std::vector<OnlinePlayerProfile> friends;
    std::optional<OnlineClanDetailsResponse> clan;
    std::vector<OnlineClanMessage> clanMessages;
    std::vector<OnlineMarketListing> marketListings;
    std::vector<OnlineSupportTicket> supportTickets;
    std::vector<OnlineAnnouncement> announcements;
    std::optional<OnlineProviderConfiguration> providerConfiguration;
    std::optional<OnlineClientConfiguration> clientConfiguration;
};
}
