#include "game/online/AccountForm.h"

#include "engine/text/Text.h"
#include "game/Engine.h"

namespace Vantreth
{
namespace
{
bool HasLength(const std::string& text, int least, int most)
{
    const int length = LengthOf(text);
    return length >= least && length <= most;
}

template <class Test>
bool HasAny(const std::string& text, Test test)
{
    for (std::size_t at = 0; at < text.size();)
        if (test(ReadCharacter(text, at))) return true;
    return false;
}

bool IsEmailAddress(const std::string& text)
{
    const std::size_t at = text.find('@'), dot = text.rfind('.');
    return HasLength(text, 5, 320) && at != std::string::npos && at > 0 && dot != std::string::npos && dot >= at + 2 &&
           dot + 1 < text.size();
}
}

std::string AccountForm::ProblemWithNewAccount() const
{
    const std::string name = Trim(Username);
    const auto isForeign = [](char32_t character) { return !IsLetterOrDigit(character) && character != '_'; };
    if (!HasLength(name, 3, 24) || HasAny(name, isForeign))
        return "Username must be 3-24 letters, numbers, or underscores.";
    if (!HasLength(Trim(DisplayName), 2, 24)) return "Display name must be 2-24 characters.";
    if (!IsEmailAddress(Trim(Email))) return "Enter a valid email address for verification and account recovery.";
    return ProblemWithNewPassword();
}

std::string AccountForm::ProblemWithSignIn() const
{
    if (!HasLength(Trim(Username), 3, 320)) return "Enter your username or verified email address.";
    return ProblemWithPassword();
}

std::string AccountForm::ProblemWithNewPassword() const
{
    if (LengthOf(Password) < 12 || !HasAny(Password, IsUpper) || !HasAny(Password, IsLower) ||
        !HasAny(Password, IsDigit))
        return "Use 12+ characters with upper-case, lower-case, and a number.";
    return {};
}

std::string AccountForm::ProblemWithPassword() const
{
    if (Password.empty()) return "Enter the password for this Vantreth account.";
    if (LengthOf(Password) < 10) return "That is too short: passwords have 12 or more characters.";
    return {};
}
}
