#include "service/Secrets.h"
#include "service/Service.h"
#include "service/Text.h"

namespace Online
{

namespace
{

constexpr int LeaseSeconds = 90, HeartbeatSeconds = 30;
constexpr size_t LongestPayload = 16 << 20;
constexpr const char* PlaysElsewhere =
    "Your colony is open on another device. Sign out there or try again in two minutes.";

void RequireDevice(const Call& call)
{
    if (call.DeviceId.empty()) throw Refusal{400, "The request does not name its device."};
}

}

long long Service::LeaseEnd() const { return Now() + LeaseSeconds; }
long long Service::OnlineSince() const { return Now() - LeaseSeconds; }

Answer Service::AcquirePlaySession(Call& call)
{
    RequireDevice(call);
    if (IsPlayedElsewhere(call)) throw Refusal{409, PlaysElsewhere};
    database.Run("UPDATE accounts SET leaseDevice = ?, leaseUntilUnix = ?, heartbeatUnix = ? WHERE id = ?",
                 call.DeviceId, LeaseEnd(), Now(), call.Account);
    return Json{{"active", true}, {"leaseUntilUnix", LeaseEnd()}, {"heartbeatSeconds", HeartbeatSeconds}};
}

// A machine that slept past the end of its lease goes on playing, unless another device has taken the lease meanwhile.
Answer Service::Heartbeat(Call& call)
{
    const long long now = Now(), until = LeaseEnd();
    database.Run("UPDATE accounts SET heartbeatUnix = ? WHERE id = ?", now, call.Account);
    const bool isHeld = !call.DeviceId.empty() &&
                        database.Run("UPDATE accounts SET leaseUntilUnix = ? WHERE id = ? AND leaseDevice = ?", until,
                                     call.Account, call.DeviceId) == 1;
    return Json{{"serverUnix", now}, {"onlineUntilUnix", until}, {"playSessionLeaseUntilUnix", isHeld ? until : 0}};
}

Answer Service::CloudMetadata(Call& call) { return Cloud(call.Account); }

Answer Service::CloudSave(Call& call)
{
    Json record = Cloud(call.Account);
    Database::Rows rows = database.Query("SELECT payload FROM cloud WHERE account = ?", call.Account);
    record["payload"] = rows.Next() ? rows.Text(0) : "";
    return record;
}

// The payload is somebody's whole colony: it is stored to the character and never looked into.
Answer Service::StoreCloudSave(Call& call)
{
    const std::string& payload = call.Body.Text("payload");
    if (payload.empty()) throw Refusal{400, "The save is empty."};
    if (payload.size() > LongestPayload) throw Refusal{413, "The save is too long."};
    if (Sha256(payload) != LowerCase(call.Body.Text("checksum")))
        throw Refusal{400, "The save was damaged on its way. Try again."};
    const int expectedRevision = call.Body.Integer("expectedRevision");
    const long long sequence = call.Body.Long("sequence");

    return InTransaction(
        [&]() -> Answer {
            // Whoever plays never loses anything to a device that slept meanwhile. While nobody does, it goes on.
            if (IsPlayedElsewhere(call)) throw Refusal{409, PlaysElsewhere};
            if (Cloud(call.Account)["revision"] != expectedRevision)
                throw Refusal{409, "The cloud colony has changed on another device."};
            ReplaceCloud(call.Account, payload, sequence, Sha256(payload));
            return Cloud(call.Account);
        },
        true);
}

// A lease that ends much later than any can was taken under a wrong clock. Clocks that are only put right by some
// seconds let no second device in.
bool Service::IsPlayedElsewhere(const Call& call)
{
    return database
        .Query("SELECT 1 FROM accounts WHERE id = ? AND leaseDevice <> ? AND leaseUntilUnix > ? AND leaseUntilUnix < ?",
               call.Account, call.DeviceId, Now(), LeaseEnd() + LeaseSeconds)
        .Next();
}

Json Service::Cloud(const std::string& account)
{
    Database::Rows rows = database.Query(
        "SELECT 1 AS hasPayload, revision, sequence, checksum, updatedUnix, 'none' AS compression, length(payload) AS "
        "storedBytes, length(payload) AS uncompressedBytes FROM cloud WHERE account = ?",
        account);
    if (rows.Next()) return rows.Record({"hasPayload"});
    return {{"hasPayload", false}, {"revision", 0},         {"sequence", 0},    {"checksum", ""},
            {"updatedUnix", 0},    {"compression", "none"}, {"storedBytes", 0}, {"uncompressedBytes", 0}};
}

void Service::ReplaceCloud(const std::string& account, const std::string& payload, long long sequence,
                           const std::string& checksum)
{
    database.Run("INSERT INTO cloud (account, revision, sequence, checksum, updatedUnix, payload) "
                 "VALUES (?1, 1, ?2, ?3, ?4, ?5) ON CONFLICT (account) DO UPDATE SET "
                 "revision = revision + 1, sequence = ?2, checksum = ?3, updatedUnix = ?4, payload = ?5",
                 account, sequence, checksum, Now(), Opaque{payload});
}

}
