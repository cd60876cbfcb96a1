#include "service/Service.h"

#include "service/Secrets.h"
#include "service/Text.h"

#include <charconv>
#include <chrono>
#include <cstdio>
#include <thread>

namespace Online
{

namespace
{

constexpr size_t LongestBody = 64 << 10;
constexpr long long TokenSeconds = 30 * 86400;

constexpr const char* Schema = R"(
CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, username TEXT, usernameKey TEXT UNIQUE, displayName TEXT, email TEXT, emailKey TEXT UNIQUE,
    emailVerified INTEGER, bio TEXT DEFAULT '', salt TEXT, password TEXT, createdUnix INTEGER, lastSeenUnix INTEGER,
    heartbeatUnix INTEGER DEFAULT 0, gold INTEGER DEFAULT 1000, walletRevision INTEGER DEFAULT 1,
    leaseDevice TEXT DEFAULT '', leaseUntilUnix INTEGER DEFAULT 0, publicColony TEXT DEFAULT '{}');
CREATE TABLE IF NOT EXISTS tokens (hash TEXT PRIMARY KEY, account TEXT REFERENCES accounts, usedUnix INTEGER);
CREATE TABLE IF NOT EXISTS cloud (
    account TEXT PRIMARY KEY REFERENCES accounts, revision INTEGER, sequence INTEGER, checksum TEXT, updatedUnix INTEGER,
    payload BLOB);
)";

std::string Join(const std::filesystem::path& folder, const char* name)
{
    std::filesystem::create_directories(folder);
    return (folder / name).string();
}

}

const Service::Route Service::Routes[] = {
    {"GET", "/v1/client-config", Caller::Anyone, &Service::ClientConfig, nullptr},
    {"GET", "/v1/auth/providers", Caller::Anyone, &Service::Providers, nullptr},
    {"POST", "/v1/auth/register", Caller::Anyone, &Service::Register, "username password email displayName", true},
    {"POST", "/v1/auth/login", Caller::Anyone, &Service::Login, "username password email displayName", true},
    {"GET", "/v1/me", Caller::Account, &Service::Me, nullptr},
    {"POST", "/v1/auth/logout", Caller::Account, &Service::Logout, ""},
    {"POST", "/v1/play-session/acquire", Caller::Account, &Service::AcquirePlaySession, ""},
    {"POST", "/v1/presence/heartbeat", Caller::Account, &Service::Heartbeat, ""},
    {"PUT", "/v1/me/profile", Caller::Account, &Service::UpdateProfile, "displayName bio publicColony"},
    {"GET", "/v1/cloud-save/metadata", Caller::Account, &Service::CloudMetadata, nullptr},
    {"GET", "/v1/cloud-save", Caller::Account, &Service::CloudSave, nullptr},
    {"PUT", "/v1/cloud-save", Caller::Account, &Service::StoreCloudSave, "payload sequence expectedRevision checksum",
     true},

    {"POST", "/test/answer", Caller::Test, &Service::PrepareAnswer,
     "method path times delayMs status message body drop carryOut"},
    {"DELETE", "/test/answer", Caller::Test, &Service::ClearAnswers, nullptr},
    {"POST", "/test/lease", Caller::Test, &Service::GiveLease, "account deviceId"},
    {"POST", "/test/cloud", Caller::Test, &Service::GiveCloud, "account payload sequence checksum"},
    {"GET", "/test/requests", Caller::Test, &Service::Requests, nullptr},
    {"DELETE", "/test/requests", Caller::Test, &Service::ClearRequests, nullptr},
};

Service::Service(const Options& options, const std::string& address)
    : options(options), address(address), database(Join(options.Data, "service.sqlite"))
{
    settings.VerifyEmail = options.VerifyEmail;
    database.RunScript(std::string("BEGIN IMMEDIATE;") + Schema + "COMMIT;");
    if (!settings.VerifyEmail) database.Run("UPDATE accounts SET emailVerified = 1 WHERE emailVerified = 0");
}

Answer Service::Serve(Call& call)
{
    call.Path = call.Target.substr(0, call.Target.find('?'));
    if (call.Path.size() < call.Target.size()) call.Query = DecodeForm(call.Target.substr(call.Path.size() + 1));
    if (!options.Test || call.Path.starts_with("/test/")) return CarryOut(call);

    hooks.Note(call, UserNameOfToken(call.Token));
    const std::optional<Hooks::PreparedAnswer> prepared = hooks.Take(call);
    if (!prepared) return CarryOut(call);

    std::optional<Answer> reply = prepared->Reply;
    if (prepared->CarriesOut)
    {
        const Answer real = CarryOut(call);
        if (!reply) reply = real;
    }
    std::this_thread::sleep_for(prepared->Delay);
    return reply ? *reply : CarryOut(call);
}

void Service::Close()
{
    mutex.lock();
    database.Close();
}

// The order of the checks is part of what the game relies on: version code, token, body, and only then the rules.
Answer Service::CarryOut(Call& call)
{
    try
    {
        const Route* const route = Find(call);
        CheckVersion(call, route);
        if (!route) throw Refusal{404, "The service knows nothing under this address."};
        if (route->For == Caller::Account) Authorize(call);

        const bool mayBeLong = call.Path == "/v1/cloud-save" || route->For == Caller::Test;
        if (call.RawBody.size() > LongestBody && !mayBeLong) throw Refusal{413, "The request is too long."};
        if (route->Fields) call.Body = Fields(call.RawBody, route->Fields);

        if (route->LocksItself) return (this->*route->Handle)(call);
        return InTransaction([&] { return (this->*route->Handle)(call); });
    }
    catch (const Refusal& refusal)
    {
        return refusal;
    }
    catch (const std::exception& fault)
    {
        std::fprintf(stderr, "%s\n", fault.what());
        return Refusal{500, "The service could not do this. Try again in a moment."};
    }
}

const Service::Route* Service::Find(Call& call) const
{
    for (const Route& route : Routes)
    {
        if (call.Method != route.Method || (route.For == Caller::Test && !options.Test)) continue;
        const std::string_view pattern = route.Path, path = call.Path;
        const size_t start = pattern.find("{id}");
        if (start == pattern.npos)
        {
            if (path == pattern) return &route;
            continue;
        }
        const std::string_view rest = pattern.substr(start + 4);
        if (path.size() <= start + rest.size() || !path.starts_with(pattern.substr(0, start)) || !path.ends_with(rest))
            continue;
        const std::string_view id = path.substr(start, path.size() - start - rest.size());
        if (id.find('/') != id.npos) continue;
        call.Id = DecodeUrl(id, false);
        return &route;
    }
    return nullptr;
}

// A browser names no version, and the release information must reach every game.
void Service::CheckVersion(const Call& call, const Route* route)
{
    if (call.Version.empty() || (route && route->Handle == &Service::ClientConfig)) return;
    int version = 0;
    std::from_chars(call.Version.data(), call.Version.data() + call.Version.size(), version);
    const std::lock_guard lock(mutex);
    if (version >= settings.MinimumVersionCode) return;
    throw Refusal{426, settings.Message.empty() ? "A newer Vantreth is needed to play online." : settings.Message};
}

void Service::Authorize(Call& call)
{
    const std::lock_guard lock(mutex);
    const std::string hash = Sha256(call.Token);
    {
        Database::Rows rows =
            database.Query("SELECT account FROM tokens WHERE hash = ? AND usedUnix > ?", hash, Now() - TokenSeconds);
        if (!rows.Next()) throw Refusal{401, "Your sign-in has expired. Sign in again."};
        call.Account = rows.Text(0);
    }
    database.Run("UPDATE tokens SET usedUnix = ?1 WHERE hash = ?2 AND usedUnix <> ?1", Now(), hash);
    database.Run("UPDATE accounts SET lastSeenUnix = ?1 WHERE id = ?2 AND lastSeenUnix <> ?1", Now(), call.Account);
}

std::string Service::UserNameOfToken(const std::string& token)
{
    if (token.empty()) return "";
    const std::lock_guard lock(mutex);
    Database::Rows rows =
        database.Query("SELECT username FROM accounts JOIN tokens ON account = id WHERE hash = ?", Sha256(token));
    return rows.Next() ? rows.Text(0) : "";
}

Answer Service::InTransaction(const std::function<Answer()>& work, bool isFlushed)
{
    const std::lock_guard lock(mutex);
    if (isFlushed) database.RunScript("PRAGMA synchronous = FULL");
    database.Run("BEGIN IMMEDIATE");
    try
    {
        const Answer answer = work();
        database.Run("COMMIT");
        if (isFlushed) database.RunScript("PRAGMA synchronous = NORMAL");
        return answer;
    }
    catch (...)
    {
        database.RunScript("ROLLBACK; PRAGMA synchronous = NORMAL");
        throw;
    }
}

long long Service::Now() const
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(now).count() + settings.ClockShift;
}

std::string Service::NewToken(const std::string& account)
{
    const std::string token = NewSecret();
    database.Run("DELETE FROM tokens WHERE usedUnix <= ?", Now() - TokenSeconds);
    database.Run("INSERT INTO tokens VALUES (?, ?, ?)", Sha256(token), account, Now());
    return token;
}

long long Service::TokenExpiry() const { return Now() + TokenSeconds; }

}
