#pragma once

#include <map>
#include <string>
#include <string_view>

// What the service has to know about text: lengths as the game counts them, letters and cases of every script, and the
// two ways in which browsers wrap text up.
namespace Online
{

// UTF-16 units, since that is how the game measures names and messages.
int Length(std::string_view text);

// The form under which names and e-mail addresses are compared, so that case makes no difference.
std::string LowerCase(std::string_view text);
std::string Trim(std::string_view text);
// With blanks for whatever breaks a line or turns the direction of its rest: nobody can write what looks like somebody
// else's line. The length stays the same.
std::string OneLine(std::string_view text);

// Empty when the text is acceptable, otherwise the sentence for the player.
std::string UserNameFault(std::string_view name);
std::string DisplayNameFault(std::string_view name);
std::string EmailFault(std::string_view email);
std::string PasswordFault(std::string_view password);

std::string DecodeUrl(std::string_view text, bool plusIsBlank);
std::map<std::string, std::string> DecodeForm(std::string_view text);
std::string EscapeHtml(std::string_view text);

}
