#pragma once

#include "game/Engine.h"
#include "game/economy/RotatingSettlerOffer.h"

#include <cstdint>
#include <string>
#include <vector>

// Which settlers the store offers on a day. The same colony sees the same three on every device, so the sequence of
// draws must never change.
namespace Vantreth
{
struct SettlerRoster
{
    static constexpr int Size = 3;

    static std::vector<RotatingSettlerOffer> ForDay(int colonySeed, std::int64_t utcDay);
    // Of the next family, for whoever shares a name with a resident. None comes twice in a round of so many.
    static std::string NextName(const std::string& name);
    static constexpr int FamilyCount = 24;
};

struct RarityRow
{
    const char* Name;
    // Percent.
    int LeastBonus;
    int MostBonus;
    int GoldValue;
    const char* Price;
    const char* Accent;
};

// A rarity that no table knows counts as common.
const RarityRow& RowOfRarity(StoreSettlerRarity rarity);
// Whatever a service calls it.
StoreSettlerRarity RarityFromName(std::string_view name);
}
