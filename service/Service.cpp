#include "service/Service.h"

#include "service/Pages.h"
#include "service/Secrets.h"
#include "service/Tables.h"
#include "service/Text.h"

#include <charconv>
#include <chrono>
#include <cstdio>
#include <thread>

namespace Online
{

namespace
{

constexpr long long TokenSeconds = 30 * 86400;

const std::filesystem::path& PrepareFolder(const std::filesystem::path& folder)
{
    const std::filesystem::path outbox = folder / "outbox";
    std::filesystem::create_directories(outbox);
    // Whoever reads a link there gets into the account. The folder may come from elsewhere, open to all.
    std::error_code unimportant;
    std::filesystem::permissions(outbox, std::filesystem::perms::owner_all, unimportant);
    return folder;
}

}

const Service::Route Service::Routes[] = {
    {"GET", "/v1/client-config", Caller::Anyone, &Service::ClientConfig, nullptr},
    {"GET", "/v1/auth/providers", Caller::Anyone, &Service::Providers, nullptr},
    {"POST", "/v1/auth/register", Caller::Anyone, &Service::Register, "username:s password:s email:s displayName:s",
     true},
    {"POST", "/v1/auth/login", Caller::Anyone, &Service::Login, "username:s password:s email:s displayName:s", true},
    {"POST", "/v1/auth/device/start", Caller::Anyone, &Service::StartHandOff, ""},
    {"POST", "/v1/auth/device/status", Caller::Anyone, &Service::HandOffStatus, "requestId:s"},
    {"POST", "/v1/auth/password-reset/request", Caller::Anyone, &Service::RequestPasswordReset, "account:s"},
    {"GET", "/v1/me", Caller::Account, &Service::Me, nullptr},
    {"POST", "/v1/me/email/verify-request", Caller::Account, &Service::RequestVerification, "email:s"},
    {"POST", "/v1/auth/logout", Caller::Account, &Service::Logout, "", true},
    {"POST", "/v1/play-session/acquire", Caller::Account, &Service::AcquirePlaySession, ""},
    {"POST", "/v1/presence/heartbeat", Caller::Account, &Service::Heartbeat, ""},
    {"PUT", "/v1/me/profile", Caller::Account, &Service::UpdateProfile, "displayName:s bio:s publicColony:r"},
    {"GET", "/v1/cloud-save/metadata", Caller::Account, &Service::CloudMetadata, nullptr},
    {"GET", "/v1/cloud-save", Caller::Account, &Service::CloudSave, nullptr},
    {"PUT", "/v1/cloud-save", Caller::Account, &Service::StoreCloudSave,
     "payload:s sequence:l expectedRevision:i checksum:s", true},

    {"GET", "/v1/store/settlers", Caller::Anyone, &Service::StoreOffers, nullptr},
    {"GET", "/v1/announcements", Caller::Anyone, &Service::Announcements, nullptr},
    {"GET", "/v1/settlers/owned", Caller::Account, &Service::OwnedSettlers, nullptr},
    {"GET", "/v1/friends", Caller::Account, &Service::Friends, nullptr},
    {"GET", "/v1/clans/mine", Caller::Account, &Service::MyClan, nullptr},
    {"GET", "/v1/clans/{id}/messages", Caller::Account, &Service::ClanMessages, nullptr},
    {"GET", "/v1/market", Caller::Account, &Service::Market, nullptr},
    {"GET", "/v1/tickets", Caller::Account, &Service::Tickets, nullptr},
    {"POST", "/v1/store/purchase-settler", Caller::Account, &Service::PurchaseSettler, "offerId:s idempotencyKey:s"},
    {"POST", "/v1/friends/request", Caller::Account, &Service::RequestFriend, "playerId:s"},
    {"POST", "/v1/clans", Caller::Account, &Service::FoundOrJoinClan, "name:s description:s"},
    {"POST", "/v1/clans/{id}/messages", Caller::Account, &Service::SendClanMessage, "message:s"},
    {"POST", "/v1/clans/{id}/donations", Caller::Account, &Service::DonateToClan, "amount:i idempotencyKey:s"},
    {"POST", "/v1/market", Caller::Account, &Service::ListSettler, "settlerId:s askingGold:i idempotencyKey:s"},
    {"POST", "/v1/market/{id}/buy", Caller::Account, &Service::BuyListing, "idempotencyKey:s"},
    {"POST", "/v1/tickets", Caller::Account, &Service::CreateTicket, "subject:s message:s category:s priority:s"},

    {"GET", "/link", Caller::Browser, &Service::LinkPage, nullptr},
    {"POST", "/link", Caller::Browser, &Service::FinishLink, nullptr, true},
    {"GET", "/verify", Caller::Browser, &Service::VerifyPage, nullptr},
    {"GET", "/reset", Caller::Browser, &Service::ResetPage, nullptr},
    {"POST", "/reset", Caller::Browser, &Service::FinishReset, nullptr, true},
    {"GET", "/download", Caller::Browser, &Service::DownloadPage, nullptr},

    {"POST", "/test/answer", Caller::Test, &Service::PrepareAnswer,
     "method:s path:s times:i delayMs:i status:i message:s body:s drop:b carryOut:b"},
    {"DELETE", "/test/answer", Caller::Test, &Service::ClearAnswers, nullptr},
    {"POST", "/test/config", Caller::Test, &Service::Configure,
     "minimumVersionCode:i latestVersionCode:i message:s downloadUrl:s google:b apple:b verifyEmail:b pollSeconds:i "
     "utc:l"},
    {"POST", "/test/account", Caller::Test, &Service::ChangeAccount,
     "account:s gold:i emailVerified:b clan:s settler:r"},
    {"POST", "/test/lease", Caller::Test, &Service::GiveLease, "account:s deviceId:s"},
    {"POST", "/test/cloud", Caller::Test, &Service::GiveCloud, "account:s payload:s sequence:l checksum:s"},
    {"POST", "/test/handoff", Caller::Test, &Service::GiveHandOff, "userCode:s account:s"},
    {"POST", "/test/notice", Caller::Test, &Service::GiveNotice,
     "id:s title:s body:s severity:s active:i startsUnix:l endsUnix:l createdBy:s createdUnix:l ticket:s reply:s"},
    {"GET", "/test/requests", Caller::Test, &Service::Requests, nullptr},
    {"DELETE", "/test/requests", Caller::Test, &Service::ClearRequests, nullptr},
    {"POST", "/test/reset", Caller::Test, &Service::Reset, nullptr},
};

Service::Service(const Options& options, const std::string& address)
    : options(options), folderLock(PrepareFolder(options.Data)), address(address),
      databaseCopy(options.Data / "service.sqlite"), database(options.Data / "service.sqlite")
{
    UpdateTables(database);
    SetEmailVerification(options.VerifyEmail);
    // The last end may have been a sudden one.
    databaseCopy.Renew();
    // The start script looks for this line: it then tells how to get back to a colony that has lost its account.
    if (!database.Query("SELECT 1 FROM accounts").Next()) std::fputs("There is no account yet.\n", stderr);
}

bool Service::MayBeLong(const Call& call)
{
    const std::string path = call.Target.substr(0, call.Target.find('?'));
    if (options.Test && path.starts_with("/test/")) return true;
    if (call.Method != "PUT" || path != "/v1/cloud-save") return false;
    const std::lock_guard lock(mutex);
    return !AccountOfToken(call.Token).empty();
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
    databaseCopy.Finish();
    database.Close();
}

// The order of the checks is part of what the game relies on: version code, token, body, and only then the rules.
Answer Service::CarryOut(Call& call)
{
    const Route* const route = Find(call);
    try
    {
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
        if (route && route->For == Caller::Browser) return Page(refusal);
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
    const char* const end = call.Version.data() + call.Version.size();
    if (std::from_chars(call.Version.data(), end, version).ec != std::errc()) return;
    const std::lock_guard lock(mutex);
    if (version >= settings.MinimumVersionCode) return;
    throw Refusal{426, settings.Message.empty() ? "A newer Vantreth is needed to play online." : settings.Message};
}

void Service::Authorize(Call& call)
{
    const std::lock_guard lock(mutex);
    call.Account = AccountOfToken(call.Token);
    if (call.Account.empty()) throw Refusal{401, "Your sign-in has expired. Sign in again."};
    database.Run("UPDATE tokens SET usedUnix = ?1 WHERE hash = ?2 AND usedUnix <> ?1", Now(), Sha256(call.Token));
    database.Run("UPDATE accounts SET lastSeenUnix = ?1 WHERE id = ?2 AND lastSeenUnix <> ?1", Now(), call.Account);
}

std::string Service::AccountOfToken(const std::string& token)
{
    Database::Rows rows = database.Query("SELECT account FROM tokens WHERE hash = ? AND usedUnix > ?", Sha256(token),
                                         Now() - TokenSeconds);
    return rows.Next() ? rows.Text(0) : "";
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
        database.RollBack();
        if (isFlushed) database.RunScript("PRAGMA synchronous = NORMAL");
        throw;
    }
}

// For what must last when the database is lost: a colony is found by its account only, and neither a password that was
// reset nor a sign-in that has ended may come back.
Answer Service::InCopiedTransaction(const std::function<Answer()>& work)
{
    const Answer answer = InTransaction(work);
    databaseCopy.Renew();
    return answer;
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
    database.Run("INSERT INTO tokens (hash, account, usedUnix) VALUES (?, ?, ?)", Sha256(token), account, Now());
    return token;
}

// Where nobody is asked to verify an address, every address counts as verified.
void Service::SetEmailVerification(bool isAsked)
{
    settings.VerifyEmail = isAsked;
    if (!isAsked) database.Run("UPDATE accounts SET emailVerified = 1 WHERE emailVerified = 0");
}

long long Service::TokenExpiry() const { return Now() + TokenSeconds; }

}
