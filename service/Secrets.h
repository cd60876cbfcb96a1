#pragma once

#include <string>
#include <string_view>

// Random ids and tokens, and the one-way forms in which secrets are stored. All results are lower-case hexadecimal.
namespace Online
{

std::string RandomHex(int bytes);
std::string NewId();
// 32 random bytes: a session token, a hand-off or the key in an e-mailed link. Only its Sha256 may be stored.
std::string NewSecret();
// Eight letters and digits that nobody mistakes for one another.
std::string NewUserCode();

std::string Sha256(std::string_view data);

struct PasswordHash
{
    std::string Salt, Hash;
};

// These take a tenth of a second on purpose. Never call them while the database is locked.
PasswordHash HashPassword(std::string_view password);
bool IsPassword(std::string_view password, const PasswordHash& stored);

}
