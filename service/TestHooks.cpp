#include "service/Secrets.h"
#include "service/Service.h"
#include "service/Text.h"

namespace Online
{

Answer Service::PrepareAnswer(Call& call)
{
    const Fields& body = call.Body;
    Hooks::PreparedAnswer prepared;
    prepared.Method = body.Text("method");
    prepared.Path = body.Text("path");
    if (prepared.Method.empty() || prepared.Path.empty()) throw Refusal{400, "Name the method and the path."};
    if (body.Has("times")) prepared.Times = body.Integer("times");
    prepared.Delay = std::chrono::milliseconds(body.Integer("delayMs"));
    prepared.CarriesOut = body.Flag("carryOut");

    if (body.Flag("drop") || body.Has("status") || body.Has("body"))
    {
        const int status = body.Has("status") ? body.Integer("status") : 200;
        Answer reply;
        if (status >= 400) reply = Refusal{status, body.Text("message")};
        reply.Status = status;
        if (body.Has("body")) reply.Body = body.Text("body");
        reply.IsLost = body.Flag("drop");
        prepared.Reply = reply;
    }
    hooks.Prepare(prepared);
    return {};
}

Answer Service::ClearAnswers(Call&)
{
    hooks.ClearPrepared();
    return {};
}

Answer Service::Configure(Call& call)
{
    const Fields& body = call.Body;
    if (body.Has("minimumVersionCode")) settings.MinimumVersionCode = body.Integer("minimumVersionCode");
    if (body.Has("latestVersionCode")) settings.LatestVersionCode = body.Integer("latestVersionCode");
    if (body.Has("message")) settings.Message = body.Text("message");
    if (body.Has("downloadUrl")) settings.DownloadUrl = body.Text("downloadUrl");
    if (body.Has("google")) settings.Google = body.Flag("google");
    if (body.Has("apple")) settings.Apple = body.Flag("apple");
    if (body.Has("verifyEmail")) SetEmailVerification(body.Flag("verifyEmail"));
    if (body.Has("pollSeconds")) settings.PollSeconds = body.Integer("pollSeconds");
    if (body.Has("utc")) settings.ClockShift += body.Long("utc") - Now();
    return {};
}

Answer Service::ChangeAccount(Call& call)
{
    const Fields& body = call.Body;
    const std::string account = HookAccount(call);
    if (body.Has("gold"))
    {
        if (body.Integer("gold") < 0) throw Refusal{400, "No balance is below 0."};
        database.Run("UPDATE accounts SET gold = ?, walletRevision = walletRevision + 1 WHERE id = ?",
                     body.Integer("gold"), account);
    }
    if (body.Has("emailVerified"))
        database.Run("UPDATE accounts SET emailVerified = ? WHERE id = ?", body.Flag("emailVerified"), account);
    if (body.Has("clan"))
    {
        const std::string clan = ClanNamed(body.Text("clan"));
        if (clan.empty()) throw Refusal{404, "No clan has this name."};
        JoinClan(account, clan, "member");
    }
    if (body.Has("settler")) AddSettler(account, body.Record("settler"), "reward");
    return {};
}

Answer Service::GiveLease(Call& call)
{
    const std::string& device = call.Body.Text("deviceId");
    database.Run("UPDATE accounts SET leaseDevice = ?, leaseUntilUnix = ? WHERE id = ?", device,
                 device.empty() ? 0 : LeaseEnd(), HookAccount(call));
    return {};
}

Answer Service::GiveCloud(Call& call)
{
    const std::string account = HookAccount(call), &payload = call.Body.Text("payload");
    ReplaceCloud(account, payload, call.Body.Long("sequence"),
                 call.Body.Has("checksum") ? call.Body.Text("checksum") : Sha256(payload));
    return Cloud(account);
}

Answer Service::GiveHandOff(Call& call)
{
    FinishHandOff(call.Body.Text("userCode"), HookAccount(call));
    return {};
}

Answer Service::GiveNotice(Call& call)
{
    const Fields& body = call.Body;
    if (body.Has("ticket"))
    {
        const int answered =
            database.Run("UPDATE tickets SET status = 'in_progress', assignedStaff = 'Vantreth team', updatedUnix = ?, "
                         "staffReplyCount = staffReplyCount + 1, lastStaffReply = ? WHERE id = ?",
                         Now(), body.Text("reply"), body.Text("ticket"));
        if (answered == 0) throw Refusal{404, "There is no such ticket."};
        return {};
    }
    database.Run("INSERT OR REPLACE INTO announcements (id, title, body, severity, active, startsUnix, endsUnix, "
                 "createdBy, createdUnix) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                 body.Has("id") ? body.Text("id") : NewId(), body.Text("title"), body.Text("body"),
                 body.Text("severity"), body.Has("active") ? body.Integer("active") : 1, body.Long("startsUnix"),
                 body.Long("endsUnix"), body.Has("createdBy") ? body.Text("createdBy") : "Vantreth team",
                 body.Has("createdUnix") ? body.Long("createdUnix") : Now());
    return {};
}

Answer Service::Reset(Call&)
{
    const Json tables = database.Query("SELECT name FROM sqlite_master WHERE type = 'table'").Records();
    for (const Json& table : tables) database.Run("DELETE FROM " + table["name"].get<std::string>());
    for (const auto& mail : std::filesystem::directory_iterator(options.Data / "outbox")) std::filesystem::remove(mail);
    settings = Settings{};
    settings.VerifyEmail = options.VerifyEmail;
    hooks.ClearPrepared();
    hooks.ClearNoted();
    return {};
}

Answer Service::Requests(Call&) { return hooks.Noted(); }

Answer Service::ClearRequests(Call&)
{
    hooks.ClearNoted();
    return {};
}

std::string Service::HookAccount(Call& call)
{
    Database::Rows rows =
        database.Query("SELECT id FROM accounts WHERE usernameKey = ?", LowerCase(call.Body.Text("account")));
    if (!rows.Next()) throw Refusal{404, "No account has this name."};
    return rows.Text(0);
}

}
