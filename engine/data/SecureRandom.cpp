/*
 * Fills buffers from OpenSSL's generator and makes GUIDs out of such bytes; a failure throws
 * instead of leaving the buffer to be used.
 */
#include "engine/data/SecureRandom.h"

#include "engine/data/Hash.h"

#include <array>
#include <openssl/rand.h>
#include <stdexcept>

namespace Engine
{
void FillSecureRandom(std::span<std::uint8_t> bytes)
{
    if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1)
        throw std::runtime_error("The system gives no secure random bytes.");
}

std::string NewGuid()
{
    std::array<std::uint8_t, 16> bytes;
    FillSecureRandom(bytes);
    // The marks of a random GUID: version 4 of the common variant.
    bytes[6] = static_cast<std::uint8_t>((bytes[6] & 0x0F) | 0x40);
    // The 13th digit is thus 4 and the 17th 8, 9, a or b.
    bytes[8] = static_cast<std::uint8_t>((bytes[8] & 0x3F) | 0x80);
    return ToHex(bytes.data(), bytes.size());
}
}
