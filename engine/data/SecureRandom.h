#pragma once

#include <cstdint>
#include <span>
#include <string>

// Random bytes that nobody can foresee, for identities and keys; never for the rules of a game.
namespace Engine
{
void FillSecureRandom(std::span<std::uint8_t> bytes);

// 32 lower-case hexadecimal digits without separators.
std::string NewGuid();
}
