#pragma once

#include <string>

// What the player types on the account gateway, and what has to be right before the service is asked. The password
// stays here and in the one request that needs it.
namespace Vantreth
{
struct AccountForm
{
    std::string Username;
    std::string Password;
    std::string Email;
    std::string DisplayName;
    bool RememberLogin = true;

    // The first thing that is wrong, as a sentence for the player; empty if all is well.
    std::string ProblemWithNewAccount() const;
    std::string ProblemWithSignIn() const;
    // The last of these, which are about the password alone.
    std::string ProblemWithNewPassword() const;
    std::string ProblemWithPassword() const;
};
}
