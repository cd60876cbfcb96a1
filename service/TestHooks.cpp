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
