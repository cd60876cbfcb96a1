#include "service/Offers.h"

#include <array>
#include <random>
#include <set>
#include <string>

namespace Online
{

namespace
{

struct Rarity
{
    const char* Name;
    int LeastBonus, MostBonus, GoldValue;
};

constexpr std::array Rarities = {Rarity{"Common", 6, 9, 100},       Rarity{"Uncommon", 10, 14, 220},
                                 Rarity{"Rare", 15, 20, 480},       Rarity{"Epic", 21, 27, 900},
                                 Rarity{"Legendary", 28, 36, 1700}, Rarity{"Mythic", 38, 48, 3200}};

struct Bonus
{
    const char* Kind;
    std::array<const char*, 3> Titles;
};

constexpr std::array Bonuses = {
    Bonus{"woodwork", {"Timberwright", "Canopy Forester", "Master Sawyer"}},
    Bonus{"mining", {"Deep Prospector", "Quarrymaster", "Stone Reader"}},
    Bonus{"recovery", {"Field Medic", "Herbal Physician", "Trauma Keeper"}},
    Bonus{"workshop", {"Master Artisan", "Workshop Engineer", "Precision Builder"}},
    Bonus{"frontier_defense", {"Frontier Warden", "Trail Guardian", "Beast Tracker"}},
};

constexpr std::array FirstNames = {"Ari",   "Briar", "Cass",  "Dara", "Eli",  "Faye", "Galen", "Hana",
                                   "Imani", "Jules", "Kai",   "Lena", "Milo", "Nia",  "Orin",  "Pia",
                                   "Quinn", "Rhea",  "Soren", "Tala", "Uma",  "Vale", "Wren",  "Zara"};
constexpr std::array Surnames = {"Alder", "Ashby", "Bennett", "Cross",  "Dawn", "Everett", "Flint",  "Grey",
                                 "Hale",  "Ives",  "Juniper", "Keene",  "Lark", "Morrow",  "North",  "Oakley",
                                 "Pike",  "Reed",  "Stone",   "Thorne", "Vale", "West",    "Yarrow", "Zephyr"};
static_assert(FirstNames.size() == 24 && Surnames.size() == 24);

}

Json OffersOfDay(int utcDay)
{
    std::mt19937 random(utcDay);
    const auto draw = [&](int count) { return static_cast<int>(random() % count); };

    Json offers = Json::array();
    std::set<std::string> names;
    for (const Rarity& rarity : Rarities)
    {
        std::string name;
        do {
            const char* const firstName = FirstNames[draw(FirstNames.size())];
            name = std::string(firstName) + " " + Surnames[draw(Surnames.size())];
        } while (!names.insert(name).second);

        const Bonus& bonus = Bonuses[draw(Bonuses.size())];
        const char* const title = bonus.Titles[draw(bonus.Titles.size())];
        const int percent = rarity.LeastBonus + draw(rarity.MostBonus - rarity.LeastBonus + 1);
        const int goldValue = rarity.GoldValue + draw(rarity.GoldValue / 3 + 1);
        const int appearanceSeed = draw(899900000) + 100000;
        offers.push_back({{"offerId", "offer_" + std::to_string(utcDay) + "_" + rarity.Name},
                          {"displayName", name},
                          {"title", title},
                          {"appearanceSeed", appearanceSeed},
                          {"rarity", rarity.Name},
                          {"bonusKind", bonus.Kind},
                          {"bonusPercent", percent},
                          {"goldValue", goldValue},
                          {"priceGold", goldValue},
                          {"tradeable", false}});
    }
    return offers;
}

}
