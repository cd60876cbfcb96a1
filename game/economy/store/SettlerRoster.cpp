#include "game/economy/store/SettlerRoster.h"

#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <string>

namespace Vantreth
{
namespace
{
constexpr const char* FirstNames[] = {"Ari",   "Briar", "Cass",  "Dara", "Eli",  "Faye", "Galen", "Hana",
                                      "Imani", "Jules", "Kai",   "Lena", "Milo", "Nia",  "Orin",  "Pia",
                                      "Quinn", "Rhea",  "Soren", "Tala", "Uma",  "Vale", "Wren",  "Zara"};
constexpr const char* Surnames[] = {"Alder", "Ashby", "Bennett", "Cross",  "Dawn", "Everett", "Flint",  "Grey",
                                    "Hale",  "Ives",  "Juniper", "Keene",  "Lark", "Morrow",  "North",  "Oakley",
                                    "Pike",  "Reed",  "Stone",   "Thorne", "Vale", "West",    "Yarrow", "Zephyr"};
constexpr int NameCount = SettlerRoster::FamilyCount;
static_assert(std::size(FirstNames) == NameCount && std::size(Surnames) == NameCount);

constexpr int TitleCount = 3;
constexpr const char* Titles[][TitleCount] = {
    {"Timberwright", "Canopy Forester", "Master Sawyer"},
    {"Deep Prospector", "Quarrymaster", "Stone Reader"},
    {"Field Medic", "Herbal Physician", "Trauma Keeper"},
    {"Master Artisan", "Workshop Engineer", "Precision Builder"},
    {"Frontier Warden", "Trail Guardian", "Beast Tracker"},
};
constexpr int BonusKindCount = std::size(Titles);

constexpr RarityRow Rarities[] = {
    {"Common", 6, 9, 100, "$4.99", "A8B0AA"},        {"Uncommon", 10, 14, 220, "$7.99", "77B783"},
    {"Rare", 15, 20, 480, "$12.99", "64A3D8"},       {"Epic", 21, 27, 900, "$19.99", "A77AD1"},
    {"Legendary", 28, 36, 1700, "$34.99", "E1B74F"}, {"Mythic", 38, 48, 3200, "$54.99", "E46E83"},
};
constexpr int RarityCount = std::size(Rarities);

// Of a hundred draws, those below the first number are common, then uncommon and so on. Later places are rarer.
constexpr std::uint32_t RarityLimits[SettlerRoster::Size][RarityCount] = {
    {45, 80, 95, 100, 100, 100},
    {0, 30, 65, 88, 98, 100},
    {0, 0, 25, 60, 85, 100},
};

class Draws
{
public:
    Draws(int colonySeed, std::int64_t utcDay)
        : state((static_cast<std::uint32_t>(colonySeed) * 747796405u) ^
                (static_cast<std::uint32_t>(utcDay) * 2891336453u) ^ 2776502765u)
    {}

    // 0 to count - 1.
    int Next(int count)
    {
        if (state == 0) state = 0x6D2B79F5u;
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return static_cast<int>(state % static_cast<std::uint32_t>(count));
    }

private:
    std::uint32_t state;
};

// The drawn one, or the next that this roster does not have yet.
template <std::size_t Count>
int TakeUnused(std::array<bool, Count>& used, int drawn)
{
    while (used[drawn]) drawn = (drawn + 1) % static_cast<int>(Count);
    used[drawn] = true;
    return drawn;
}
}

const RarityRow& RowOfRarity(StoreSettlerRarity rarity) { return RowOf(Rarities, rarity); }

StoreSettlerRarity RarityFromName(std::string_view name)
{
    const auto* row =
        std::ranges::find_if(Rarities, [&](const RarityRow& r) { return EqualIgnoringCase(r.Name, Trim(name)); });
    return row == std::end(Rarities) ? StoreSettlerRarity::Common
                                     : static_cast<StoreSettlerRarity>(row - std::begin(Rarities));
}

std::vector<RotatingSettlerOffer> SettlerRoster::ForDay(int colonySeed, std::int64_t utcDay)
{
    Draws draws(colonySeed, utcDay);
    std::array<bool, RarityCount> usedRarities{};
    std::array<bool, BonusKindCount> usedKinds{};
    std::vector<RotatingSettlerOffer> roster;
    for (int slot = 0; slot < Size; ++slot)
    {
        const std::uint32_t luck = static_cast<std::uint32_t>(draws.Next(100));
        const auto* limit = std::ranges::upper_bound(RarityLimits[slot], luck);
        const int rarity = TakeUnused(usedRarities, static_cast<int>(limit - RarityLimits[slot]));
        const int kind = TakeUnused(usedKinds, draws.Next(BonusKindCount));

        std::string name;
        do {
            const int first = draws.Next(NameCount);
            const int last = draws.Next(NameCount);
            name = Fill("{0} {1}", FirstNames[first], Surnames[last]);
        } while (std::ranges::find(roster, name, &RotatingSettlerOffer::DisplayName) != roster.end());

        const RarityRow& row = Rarities[rarity];
        const int bonus = row.LeastBonus + draws.Next(row.MostBonus - row.LeastBonus + 1);
        const int gold = row.GoldValue + draws.Next(row.GoldValue / 3 + 1);
        const int appearance = draws.Next(899'900'000) + 100'000;
        const char* title = Titles[kind][draws.Next(TitleCount)];
        roster.push_back({Fill("settler_{0}_{1}_{2:x8}", utcDay, slot, appearance), name, title, appearance,
                          static_cast<StoreSettlerRarity>(rarity), static_cast<StoreSettlerBonusKind>(kind), bonus,
                          gold, row.Price, ColorFromHex(row.Accent)});
    }
    return roster;
}

std::string SettlerRoster::NextName(const std::string& name)
{
    const std::size_t space = name.find(' ');
    const auto* surname = std::ranges::find(Surnames, std::string_view(name).substr(space + 1));
    return Fill("{0} {1}", name.substr(0, space), Surnames[(surname - Surnames + 1) % NameCount]);
}
}
