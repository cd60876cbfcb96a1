#include "service/Secrets.h"

#include <mutex>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>
#include <vector>

namespace Online
{

namespace
{

constexpr int SaltBytes = 16, SecretBytes = 32, IdBytes = 16;
constexpr uint64_t ScryptN = 32768, ScryptR = 8, ScryptP = 1;
// The library's own limit refuses the values above.
constexpr uint64_t ScryptMemory = 64 << 20;

std::string Hex(const unsigned char* bytes, size_t count)
{
    std::string text;
    for (size_t i = 0; i < count; ++i)
    {
        text += "0123456789abcdef"[bytes[i] >> 4];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

std::vector<unsigned char> RandomBytes(int count)
{
    std::vector<unsigned char> bytes(count);
    if (RAND_bytes(bytes.data(), count) != 1) throw std::runtime_error("No random numbers are available.");
    return bytes;
}

std::string Scrypt(std::string_view password, std::string_view salt)
{
    // One at a time: each takes 32 MB, and sign-ins must not crowd out the small requests.
    static std::mutex turn;
    const std::lock_guard lock(turn);
    unsigned char key[SecretBytes];
    if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                       salt.size(), ScryptN, ScryptR, ScryptP, ScryptMemory, key, sizeof key) != 1)
        throw std::runtime_error("The password could not be hashed.");
    return Hex(key, sizeof key);
}

}

std::string RandomHex(int bytes) { return Hex(RandomBytes(bytes).data(), bytes); }
std::string NewId() { return RandomHex(IdBytes); }
std::string NewSecret() { return RandomHex(SecretBytes); }

std::string NewUserCode()
{
    constexpr std::string_view unmistakable = "ABCDEFGHJKMNPQRSTUVWXYZ23456789";
    std::string code;
    for (const unsigned char byte : RandomBytes(8)) code += unmistakable[byte % unmistakable.size()];
    return code;
}

std::string Sha256(std::string_view data)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (EVP_Digest(data.data(), data.size(), digest, &size, EVP_sha256(), nullptr) != 1)
        throw std::runtime_error("The checksum could not be computed.");
    return Hex(digest, size);
}

PasswordHash HashPassword(std::string_view password)
{
    const std::string salt = RandomHex(SaltBytes);
    return {salt, Scrypt(password, salt)};
}

bool IsPassword(std::string_view password, const PasswordHash& stored)
{
    const std::string hash = Scrypt(password, stored.Salt);
    return hash.size() == stored.Hash.size() && CRYPTO_memcmp(hash.data(), stored.Hash.data(), hash.size()) == 0;
}

}
