#include "service/Pages.h"

#include "service/Secrets.h"
#include "service/Service.h"
#include "service/Text.h"

namespace Online
{

namespace
{

constexpr const char* Frame = R"(<!DOCTYPE html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Vantreth</title><style>
body { max-width: 26em; margin: 12vh auto; padding: 0 1em; font: 1.1em/1.5 sans-serif; color: #f1e6cf; background: #10201a }
h1 { color: #ffb049; font-size: 1.4em } strong { font-size: 1.8em; letter-spacing: .15em }
label, input, button { display: block; width: 100%; box-sizing: border-box; font: inherit } input, button { margin: .2em 0 1em; padding: .5em }
</style></head><body><h1>Vantreth</h1>
)";

std::string Paragraph(const std::string& text) { return text.empty() ? "" : "<p>" + EscapeHtml(text) + "</p>\n"; }

std::string Hidden(const std::string& name, const std::string& value)
{
    return "<input type=\"hidden\" name=\"" + name + "\" value=\"" + EscapeHtml(value) + "\">\n";
}

Answer LinkForm(const std::string& userCode, const Refusal& fault = {200, ""})
{
    return Page(
        "<p>Sign in only if the game shows you this code:</p>\n<p><strong>" + EscapeHtml(userCode) + "</strong></p>\n" +
            Paragraph(fault.Sentence) + "<form method=\"post\" action=\"/link\">\n" + Hidden("code", userCode) +
            "<label>User name or e-mail address<input name=\"name\" autocomplete=\"username\" required></label>\n"
            "<label>Password<input name=\"password\" type=\"password\" autocomplete=\"current-password\" "
            "required></label>\n"
            "<button>Sign in</button></form>",
        fault.Status);
}

Answer ResetForm(const std::string& token, const Refusal& fault = {200, ""})
{
    return Page(Paragraph(fault.Sentence) + "<form method=\"post\" action=\"/reset\">\n" + Hidden("token", token) +
                    "<label>New password<input name=\"password\" type=\"password\" autocomplete=\"new-password\" "
                    "required></label>\n"
                    "<button>Change my password</button></form>",
                fault.Status);
}

}

Answer Page(const std::string& content, int status)
{
    Answer answer;
    answer.Status = status;
    answer.Type = "text/html; charset=utf-8";
    answer.Body = Frame + content + "</body></html>\n";
    return answer;
}

Answer Page(const Refusal& refusal) { return Page(Paragraph(refusal.Sentence), refusal.Status); }

Answer Service::LinkPage(Call& call)
{
    const std::string& userCode = call.Query["code"];
    if (!database
             .Query("SELECT 1 FROM handOffs WHERE userCode = ? AND account = '' AND expiresUnix > ?", userCode, Now())
             .Next())
        throw Refusal{410, "This code has expired or was used already. Start the sign-in in the game again."};
    return LinkForm(userCode);
}

Answer Service::FinishLink(Call& call)
{
    std::map<std::string, std::string> form = DecodeForm(call.RawBody);
    try
    {
        return WithPassword(form["name"], form["password"], [&](const std::string& account) {
            FinishHandOff(form["code"], account);
            return Page(Paragraph("You are signed in. Go back to the game."));
        });
    }
    catch (const Refusal& refusal)
    {
        if (refusal.Status != 401) throw;
        return LinkForm(form["code"], refusal);
    }
}

Answer Service::VerifyPage(Call& call)
{
    database.Run("UPDATE accounts SET emailVerified = 1 WHERE id = ?", UseLink(call.Query["token"], "verify", true));
    return Page(Paragraph("Your e-mail address is verified. Go back to the game and check again."));
}

Answer Service::ResetPage(Call& call)
{
    UseLink(call.Query["token"], "reset", false);
    return ResetForm(call.Query["token"]);
}

Answer Service::FinishReset(Call& call)
{
    std::map<std::string, std::string> form = DecodeForm(call.RawBody);
    const std::string fault = PasswordFault(form["password"]);
    if (!fault.empty()) return ResetForm(form["token"], {400, fault});

    {
        // Whoever has no valid link must not make the service work for a tenth of a second.
        const std::lock_guard lock(mutex);
        UseLink(form["token"], "reset", false);
    }
    const PasswordHash hash = HashPassword(form["password"]);
    return InCopiedTransaction([&] {
        const std::string account = UseLink(form["token"], "reset", true);
        database.Run("UPDATE accounts SET salt = ?, password = ?, leaseUntilUnix = 0 WHERE id = ?", hash.Salt,
                     hash.Hash, account);
        // Whoever knew the old password may have begun a sign-in in a browser, or have an older link.
        database.Run("DELETE FROM tokens WHERE account = ?", account);
        database.Run("DELETE FROM handOffs WHERE account = ?", account);
        database.Run("DELETE FROM links WHERE account = ?", account);
        return Page(Paragraph("Your password is changed. Every device has to sign in again."));
    });
}

Answer Service::DownloadPage(Call&)
{
    return Page(Paragraph("The newest Vantreth is the one that you build from its newest sources."));
}

// Returns the account that the link was written for.
std::string Service::UseLink(const std::string& token, const std::string& purpose, bool isSpent)
{
    const std::string hash = Sha256(token);
    std::string account;
    {
        Database::Rows rows = database.Query(
            "SELECT account FROM links WHERE hash = ? AND purpose = ? AND expiresUnix > ?", hash, purpose, Now());
        if (!rows.Next())
            throw Refusal{410, "This link has expired or was used already. Ask for a new one in the game."};
        account = rows.Text(0);
    }
    if (isSpent) database.Run("DELETE FROM links WHERE hash = ?", hash);
    return account;
}

}
