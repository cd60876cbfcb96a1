#include "engine/data/Hash.h"

#include <new>
#include <openssl/evp.h>
#include <stdexcept>

namespace Engine
{
std::string ToHex(const std::uint8_t* bytes, std::size_t count)
{
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(count * 2);
    for (std::size_t i = 0; i < count; ++i)
    {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 15];
    }
    return text;
}

Sha256::Sha256() : context(EVP_MD_CTX_new())
{
    if (!context) throw std::bad_alloc();
    if (!EVP_DigestInit_ex(context, EVP_sha256(), nullptr)) throw std::runtime_error("SHA-256 is not available.");
}

Sha256::~Sha256() { EVP_MD_CTX_free(context); }

void Sha256::Add(std::string_view bytes)
{
    if (!EVP_DigestUpdate(context, bytes.data(), bytes.size())) throw std::runtime_error("SHA-256 failed.");
}

Sha256::Digest Sha256::Finish()
{
    Digest digest;
    if (!EVP_DigestFinal_ex(context, digest.data(), nullptr)) throw std::runtime_error("SHA-256 failed.");
    return digest;
}

Sha256::Digest Sha256::Of(std::string_view bytes)
{
    Sha256 hash;
    hash.Add(bytes);
    return hash.Finish();
}

std::string Sha256::HexOf(std::string_view bytes)
{
    const Digest digest = Of(bytes);
    return ToHex(digest.data(), digest.size());
}
}
