#pragma once

#include "engine/text/Text.h"
#include "game/online/VantrethOnlineSystem.h"

#include <optional>
#include <string>

// What the source files of the online client share, and nobody else uses.
namespace Vantreth
{
namespace OnlineKeys
{
constexpr const char* ServerUrl = "Vantreth.Online.ServerUrl";
constexpr const char* Token = "Vantreth.Online.Token";
constexpr const char* RememberLogin = "Vantreth.Online.RememberLogin";
constexpr const char* RememberedUsername = "Vantreth.Online.RememberedUsername";
constexpr const char* InstallationId = "Vantreth.Online.InstallationId";
// Followed by the account's id.
constexpr const char* CloudRevision = "Vantreth.Online.CloudRevision.";
// Likewise: the checksum of the copy that was sent last, whether or not it arrived.
constexpr const char* CloudUpload = "Vantreth.Online.CloudUpload.";
// Likewise: the checksum of the service's copy that this device saw last, and when that copy was stored there.
constexpr const char* CloudArrived = "Vantreth.Online.CloudArrived.";
constexpr const char* CloudStored = "Vantreth.Online.CloudStored.";
// From an earlier way to sign in: only ever deleted.
constexpr const char* OldUsername = "Vantreth.Online.Username";
constexpr const char* OldGuestSecret = "Vantreth.Online.GuestSecret";
// Likewise: 1 from the moment in which play on this device gives way to the service's copy until the player knows.
constexpr const char* ReplacedPlay = "Vantreth.Online.ReplacedPlay.";
}

namespace OnlineSentences
{
constexpr const char* Restart =
    "Your colony was updated securely from the server. Fully close and reopen Vantreth to continue.";
constexpr const char* RestartBeforeAccountChange = "Fully close and reopen Vantreth before changing accounts.";
// With an open colony, which waits behind the form.
constexpr const char* SessionExpired = "Your session expired. Type your password and tap SIGN IN to play on.";
constexpr const char* SignOutBeforeAccountChange = "This colony belongs to another account. Tap SIGN OUT first.";
constexpr const char* SignInFirst = "Create a Vantreth account or sign in before entering the colony.";
constexpr const char* IncompleteAccount = "The account response was incomplete.";
constexpr const char* StillFinishing = "Another online action is still finishing.";
}

inline void Tell(const OnlineCompletion& completed, bool success, const std::string& sentence)
{
    if (completed) completed(success, sentence);
}

// Whether the operation has to be refused, with its one answer given.
inline bool Refused(bool condition, const OnlineCompletion& completed, const char* sentence)
{
    if (condition) Tell(completed, false, sentence);
    return condition;
}

// None when the answer's text holds no such record.
template <class Record>
std::optional<Record> ReadAnswer(const OnlineHttpResult& result)
{
    Record record;
    if (!ReadJson(result.Body, record)) return std::nullopt;
    return record;
}

// Counts or marks something for as long as a routine needs it, also when the routine is abandoned.
class RunningRequest
{
public:
    explicit RunningRequest(int& count) : count(count) { ++count; }
    ~RunningRequest() { --count; }
    RunningRequest(const RunningRequest&) = delete;
    RunningRequest& operator=(const RunningRequest&) = delete;

private:
    int& count;
};

class CloudLane
{
public:
    explicit CloudLane(bool& taken) : taken(taken) { taken = true; }
    ~CloudLane() { taken = false; }
    CloudLane(const CloudLane&) = delete;
    CloudLane& operator=(const CloudLane&) = delete;

private:
    bool& taken;
};
}
