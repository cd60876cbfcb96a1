#include "service/Secrets.h"
#include "service/Service.h"
#include "service/Text.h"

#include <chrono>
#include <fstream>
#include <utility>

namespace Online
{

namespace
{

constexpr int LongestBio = 300;
constexpr long long HandOffSeconds = 300, VerifyLinkSeconds = 86400, ResetLinkSeconds = 3600;

constexpr std::pair<const char*, char> ColonyFields[] = {
    {"name", 's'},   {"summary", 's'},      {"level", 'i'},         {"population", 'i'},        {"daysSurvived", 'i'},
    {"season", 's'}, {"founderNames", 't'}, {"buildingCount", 'i'}, {"familyGenerations", 'i'}, {"beaconLevel", 'i'},
};

void RefuseFault(const std::string& sentence)
{
    if (!sentence.empty()) throw Refusal{400, sentence};
}

}

Answer Service::ClientConfig(Call&)
{
    return Json{{"platform", "android"},
                {"minimumVersionCode", settings.MinimumVersionCode},
                {"latestVersionCode", settings.LatestVersionCode},
                {"downloadUrl", settings.DownloadUrl.empty() ? address + "/download" : settings.DownloadUrl},
                {"message", settings.Message},
                {"serverUnix", Now()}};
}

Answer Service::Providers(Call&)
{
    return Json{{"providers", {{"password", true}, {"google", settings.Google}, {"apple", settings.Apple}}},
                {"googleClientId", ""},
                {"emailDelivery", false},
                {"outbox", std::filesystem::absolute(options.Data / "outbox").lexically_normal().string()}};
}

Answer Service::Register(Call& call)
{
    const std::string &userName = call.Body.Text("username"), &email = call.Body.Text("email");
    const std::string& password = call.Body.Text("password");
    const std::string displayName = OneLine(call.Body.Text("displayName"));
    RefuseFault(UserNameFault(userName));
    RefuseFault(DisplayNameFault(displayName));
    RefuseFault(EmailFault(email));
    RefuseFault(PasswordFault(password));

    const std::string userNameKey = LowerCase(userName), emailKey = LowerCase(email);
    const PasswordHash hash = HashPassword(password);
    return InCopiedTransaction([&]() -> Answer {
        if (database.Query("SELECT 1 FROM accounts WHERE usernameKey = ?", userNameKey).Next())
            throw Refusal{409, "This user name is taken. If it is yours, sign in."};
        if (database.Query("SELECT 1 FROM accounts WHERE emailKey = ?", emailKey).Next())
            throw Refusal{409, "This e-mail address already belongs to an account."};

        const std::string account = NewId();
        database.Run(
            "INSERT INTO accounts (id, username, usernameKey, displayName, email, emailKey, emailVerified, salt, "
            "password, createdUnix, lastSeenUnix) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?10, ?10)",
            account, userName, userNameKey, displayName, email, emailKey, !settings.VerifyEmail, hash.Salt, hash.Hash,
            Now());
        if (settings.VerifyEmail) SendLink(account, "verify");
        return Json{{"token", NewToken(account)}, {"expiresUnix", TokenExpiry()}, {"account", Account(account)}};
    });
}

Answer Service::Login(Call& call)
{
    return WithPassword(
        call.Body.Text("username"), call.Body.Text("password"), [&](const std::string& account) -> Answer {
            return Json{{"token", NewToken(account)}, {"expiresUnix", TokenExpiry()}, {"account", Account(account)}};
        });
}

// An unknown name takes as long as a wrong password and gets the same answer, so that nobody can search for names.
Answer Service::WithPassword(const std::string& name, const std::string& password,
                             const std::function<Answer(const std::string& account)>& work)
{
    std::string account;
    PasswordHash stored = {std::string(32, '0'), ""};
    {
        const std::lock_guard lock(mutex);
        Database::Rows rows = database.Query(
            "SELECT id, salt, password FROM accounts WHERE usernameKey = ?1 OR (emailKey = ?1 AND emailVerified = 1)",
            LowerCase(name));
        if (rows.Next())
        {
            account = rows.Text(0);
            stored = {rows.Text(1), rows.Text(2)};
        }
    }

    const Refusal refusal{401, "The name or the password is wrong."};
    if (!IsPassword(password, stored)) throw refusal;
    return InTransaction([&] {
        // The password may have been reset while it was being compared.
        if (!database.Query("SELECT 1 FROM accounts WHERE id = ? AND password = ?", account, stored.Hash).Next())
            throw refusal;
        return work(account);
    });
}

// The browser page finishes a hand-off; the game asks for its token with an id that the browser never sees.
Answer Service::StartHandOff(Call&)
{
    const std::string requestId = NewSecret(), userCode = NewUserCode();
    const long long expires = Now() + HandOffSeconds;
    database.Run("DELETE FROM handOffs WHERE expiresUnix <= ?", Now());
    database.Run("INSERT INTO handOffs (hash, userCode, account, expiresUnix) VALUES (?, ?, '', ?)", Sha256(requestId),
                 userCode, expires);
    return Json{{"requestId", requestId},
                {"userCode", userCode},
                {"verificationUrl", address + "/link?code=" + userCode},
                {"expiresUnix", expires},
                {"pollSeconds", settings.PollSeconds}};
}

Answer Service::HandOffStatus(Call& call)
{
    const std::string hash = Sha256(call.Body.Text("requestId"));
    std::string account;
    long long expires = 0;
    {
        Database::Rows rows =
            database.Query("SELECT account, expiresUnix FROM handOffs WHERE hash = ? AND expiresUnix > ?", hash, Now());
        if (!rows.Next())
            throw Refusal{410, "This sign-in code has expired or was used already. Start the sign-in again."};
        account = rows.Text(0);
        expires = rows.Integer(1);
    }
    if (account.empty())
        return Json{{"pending", true},
                    {"expiresUnix", expires},
                    {"token", ""},
                    {"expiresUnixSession", 0},
                    {"account", nullptr}};

    database.Run("DELETE FROM handOffs WHERE hash = ?", hash);
    return Json{{"pending", false},
                {"expiresUnix", expires},
                {"token", NewToken(account)},
                {"expiresUnixSession", TokenExpiry()},
                {"account", Account(account)}};
}

void Service::FinishHandOff(const std::string& userCode, const std::string& account)
{
    const int finished =
        database.Run("UPDATE handOffs SET account = ? WHERE userCode = ? AND account = '' AND expiresUnix > ?", account,
                     userCode, Now());
    if (finished == 0)
        throw Refusal{410, "This code has expired or was used already. Start the sign-in in the game again."};
}

Answer Service::RequestVerification(Call& call)
{
    const Json account = Account(call.Account);
    if (LowerCase(call.Body.Text("email")) != LowerCase(account["email"].get<std::string>()))
        throw Refusal{403, "This is not the e-mail address of your account."};
    if (account["emailVerified"] == true) throw Refusal{409, "Your e-mail address is verified already."};
    SendLink(call.Account, "verify");
    return {};
}

// Nobody learns from the answer whether an account exists.
Answer Service::RequestPasswordReset(Call& call)
{
    const std::string name = LowerCase(call.Body.Text("account"));
    if (Length(name) < 3 || Length(name) > 320)
        throw Refusal{400, "Enter your user name or your verified e-mail address."};
    std::string account;
    {
        Database::Rows rows = database.Query(
            "SELECT id FROM accounts WHERE (usernameKey = ?1 OR emailKey = ?1) AND emailVerified = 1", name);
        if (rows.Next()) account = rows.Text(0);
    }
    if (!account.empty()) SendLink(account, "reset");
    return {};
}

// Nothing is sent anywhere: a mail is a text file in the outbox.
void Service::SendLink(const std::string& account, const std::string& purpose)
{
    const bool isReset = purpose == "reset";
    const std::string token = NewSecret();
    database.Run("DELETE FROM links WHERE expiresUnix <= ?", Now());
    database.Run("INSERT INTO links (hash, account, purpose, expiresUnix) VALUES (?, ?, ?, ?)", Sha256(token), account,
                 purpose, Now() + (isReset ? ResetLinkSeconds : VerifyLinkSeconds));

    const auto moment = std::chrono::system_clock::now().time_since_epoch() / std::chrono::microseconds(1);
    std::ofstream mail(options.Data / "outbox" / (std::to_string(moment) + "-" + purpose + ".txt"));
    mail << "To: " << OneLine(Account(account)["email"].get<std::string>())
         << "\nSubject: " << (isReset ? "Choose a new Vantreth password" : "Confirm your Vantreth e-mail address")
         << "\n\n"
         << address << "/" << purpose << "?token=" << token << "\n";
    if (!mail.flush()) throw std::runtime_error("The outbox cannot be written.");
}

Answer Service::Logout(Call& call)
{
    return InCopiedTransaction([&]() -> Answer {
        database.Run("DELETE FROM tokens WHERE hash = ?", Sha256(call.Token));
        database.Run("UPDATE accounts SET leaseDevice = '', leaseUntilUnix = 0, heartbeatUnix = 0 WHERE id = ? AND "
                     "leaseDevice = ?",
                     call.Account, call.DeviceId);
        return {};
    });
}

Answer Service::Me(Call& call) { return Json{{"account", Account(call.Account)}, {"wallet", Wallet(call.Account)}}; }

Answer Service::UpdateProfile(Call& call)
{
    const std::string& bio = call.Body.Text("bio");
    const std::string displayName = OneLine(call.Body.Text("displayName"));
    RefuseFault(DisplayNameFault(displayName));
    if (Length(bio) > LongestBio) throw Refusal{400, "A biography has up to 300 characters."};

    database.Run("UPDATE accounts SET displayName = ?, bio = ?, publicColony = ? WHERE id = ?", displayName, bio,
                 Colony(call.Body.Record("publicColony")).dump(), call.Account);
    return {};
}

// The colony with exactly the fields that others may see.
Json Service::Colony(const Json& published)
{
    Json colony;
    for (const auto& [name, kind] : ColonyFields)
    {
        const auto field = published.find(name);
        if (field == published.end() || field->is_null())
        {
            colony[name] = kind == 's' ? Json("") : kind == 'i' ? Json(0) : Json::array();
            continue;
        }
        RequireKind(name, *field, kind);
        colony[name] = kind == 's' ? Json(OneLine(field->get<std::string>())) : *field;
    }
    return colony;
}

Json Service::Account(const std::string& account)
{
    Json record;
    {
        Database::Rows rows = database.Query(
            "SELECT accounts.id, username, displayName, email, emailVerified, bio, accounts.createdUnix, "
            "lastSeenUnix, clanId, clans.name AS clanName, role AS clanRole, publicColony FROM accounts "
            "LEFT JOIN members ON userId = accounts.id LEFT JOIN clans ON clans.id = clanId "
            "WHERE accounts.id = ?",
            account);
        rows.Next();
        record = rows.Record({"emailVerified"});
    }
    record["publicColony"] = Colony(Json::parse(record["publicColony"].get<std::string>()));
    record["cloud"] = Cloud(account);
    return record;
}

Json Service::Wallet(const std::string& account)
{
    Database::Rows rows =
        database.Query("SELECT gold, 0 AS premium, walletRevision AS revision FROM accounts WHERE id = ?", account);
    rows.Next();
    return rows.Record();
}

}
