#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace Engine
{
// Two lower-case digits a byte.
std::string ToHex(const std::uint8_t* bytes, std::size_t count);

// SHA-256 of bytes that may come piece by piece.
class Sha256
{
public:
    using Digest = std::array<std::uint8_t, 32>;

    Sha256();
    ~Sha256();
    Sha256(const Sha256&) = delete;
    Sha256& operator=(const Sha256&) = delete;

    void Add(std::string_view bytes);
    // Ends the hash; nothing can be added afterwards.
    Digest Finish();

    static Digest Of(std::string_view bytes);
    // 64 lower-case digits.
    static std::string HexOf(std::string_view bytes);

private:
    evp_md_ctx_st* const context;
};
}
