#pragma once

#include "service/Call.h"
#include "service/Database.h"
#include "service/DatabaseCopy.h"
#include "service/FolderLock.h"
#include "service/Hooks.h"

#include <filesystem>
#include <functional>
#include <mutex>
#include <string>

namespace Online
{

// The online service that the game is played and tested against: accounts, play sessions, cloud copies and the shared
// world, behind the routes in Service.cpp. A route is a member function that reads its Call and answers or throws a
// Refusal; it runs under the lock and in one transaction, so a refused or killed request has changed nothing.
class Service
{
public:
    struct Options
    {
        std::filesystem::path Data;
        bool VerifyEmail = false;
        bool Test = false;
    };

    // Every address that is handed out begins with the service's own.
    Service(const Options& options, const std::string& address);

    // Of a longer body only as much is kept as it takes to refuse it.
    static constexpr size_t LongestBody = 64 << 10;
    // Asked before such a body is kept: only a known player sends a whole colony.
    bool MayBeLong(const Call& call);

    Answer Serve(Call& call);

    // Waits for the running transaction and keeps the lock for good: the program is about to end. A copy of all that
    // there is stays beside the database.
    void Close();

private:
    enum class Caller
    {
        Anyone,
        Account,
        // Reads its body as a form and gets every refusal as a page.
        Browser,
        Test
    };

    struct Route
    {
        const char* Method;
        const char* Path;
        Caller For;
        Answer (Service::*Handle)(Call&);
        // The record that comes as its body, declared as in Fields; nullptr when there is none.
        const char* Fields;
        // It has long work to do before it needs the lock.
        bool LocksItself = false;
    };

    static const Route Routes[];

    struct Settings
    {
        int MinimumVersionCode = 320, LatestVersionCode = 320;
        std::string Message, DownloadUrl;
        bool Google = false, Apple = false, VerifyEmail = false;
        int PollSeconds = 2;
        long long ClockShift = 0;
    };

    // Service.cpp
    const Route* Find(Call& call) const;
    Answer CarryOut(Call& call);
    Answer InTransaction(const std::function<Answer()>& work, bool isFlushed = false);
    Answer InCopiedTransaction(const std::function<Answer()>& work);
    void CheckVersion(const Call& call, const Route* route);
    void Authorize(Call& call);
    std::string AccountOfToken(const std::string& token);
    std::string UserNameOfToken(const std::string& token);
    std::string NewToken(const std::string& account);
    long long TokenExpiry() const;
    void SetEmailVerification(bool isAsked);
    long long Now() const;

    // Accounts.cpp
    Answer ClientConfig(Call& call);
    Answer Providers(Call& call);
    Answer Register(Call& call);
    Answer Login(Call& call);
    Answer Logout(Call& call);
    Answer Me(Call& call);
    Answer UpdateProfile(Call& call);
    Answer RequestVerification(Call& call);
    Answer RequestPasswordReset(Call& call);
    Answer StartHandOff(Call& call);
    Answer HandOffStatus(Call& call);
    void FinishHandOff(const std::string& userCode, const std::string& account);
    void SendLink(const std::string& account, const std::string& purpose);
    Answer WithPassword(const std::string& name, const std::string& password,
                        const std::function<Answer(const std::string& account)>& work);
    static Json Colony(const Json& published);
    Json Account(const std::string& account);
    Json Wallet(const std::string& account);

    // PlaySession.cpp
    Answer AcquirePlaySession(Call& call);
    Answer Heartbeat(Call& call);
    Answer CloudMetadata(Call& call);
    Answer CloudSave(Call& call);
    Answer StoreCloudSave(Call& call);
    long long LeaseEnd() const;
    // Who was last seen alive after this moment is online.
    long long OnlineSince() const;
    // Another device holds a lease that has not run out.
    bool IsPlayedElsewhere(const Call& call);
    Json Cloud(const std::string& account);
    void ReplaceCloud(const std::string& account, const std::string& payload, long long sequence,
                      const std::string& checksum);

    // Pages.cpp
    Answer LinkPage(Call& call);
    Answer FinishLink(Call& call);
    Answer VerifyPage(Call& call);
    Answer ResetPage(Call& call);
    Answer FinishReset(Call& call);
    Answer DownloadPage(Call& call);
    std::string UseLink(const std::string& token, const std::string& purpose, bool isSpent);

    // Economy.cpp
    Answer StoreOffers(Call& call);
    Answer PurchaseSettler(Call& call);
    Answer OwnedSettlers(Call& call);
    Answer Market(Call& call);
    Answer ListSettler(Call& call);
    Answer BuyListing(Call& call);
    Answer Once(Call& call, const std::string& endpoint, const std::function<Answer()>& work);
    void ChangeGold(const std::string& account, long long change);
    std::string AddSettler(const std::string& account, const Json& settler, const std::string& source);
    Json Settler(const std::string& id);
    void EndListings();

    // Social.cpp
    Answer Friends(Call& call);
    Answer RequestFriend(Call& call);
    Answer MyClan(Call& call);
    Answer FoundOrJoinClan(Call& call);
    Answer ClanMessages(Call& call);
    Answer SendClanMessage(Call& call);
    Answer DonateToClan(Call& call);
    Answer Tickets(Call& call);
    Answer CreateTicket(Call& call);
    Answer Announcements(Call& call);
    std::string ClanOf(const std::string& account);
    std::string ClanNamed(const std::string& name);
    bool IsFriendOfOwner(const std::string& account, const std::string& clan);
    void RequireOwnClan(const Call& call);
    void JoinClan(const std::string& account, const std::string& clan, const std::string& role);

    // TestHooks.cpp
    Answer Configure(Call& call);
    Answer ChangeAccount(Call& call);
    Answer GiveHandOff(Call& call);
    Answer GiveNotice(Call& call);
    Answer Reset(Call& call);
    Answer PrepareAnswer(Call& call);
    Answer ClearAnswers(Call& call);
    Answer GiveLease(Call& call);
    Answer GiveCloud(Call& call);
    Answer Requests(Call& call);
    Answer ClearRequests(Call& call);
    std::string HookAccount(Call& call);

    const Options options;
    const FolderLock folderLock;
    const std::string address;
    DatabaseCopy databaseCopy;
    std::mutex mutex;
    // Guarded by the mutex, as is everything that a route touches.
    Database database;
    Settings settings;
    // Has its own lock, since it is asked before a request reaches its route.
    Hooks hooks;
};

}
