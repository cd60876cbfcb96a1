#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <iterator>
#include <span>

// What the store gives: boosts that run by the real clock, packs of supplies, and a gift for every day.
namespace Vantreth
{
struct ColonyStoreSystem::BoostProduct
{
    const char* Id;
    std::int64_t Seconds;
    const char* Message;
};

const ColonyStoreSystem::BoostProduct ColonyStoreSystem::BoostProducts[] = {
    {"boost_harvest", 2 * 3600, "Harvest Surge activated for 2 hours. Gathering is 30% faster."},
    {"boost_workshop", 2 * 3600, "Workshop Momentum activated for 2 hours. Workshop projects finish 25% faster."},
    {"boost_frontier", 24 * 3600, "Frontier Ward activated for 24 hours. Predator damage is reduced by 35%."},
};

namespace
{
struct Supply
{
    ResourceKind Kind;
    int Amount;
};

struct SupplyPack
{
    const char* Id;
    std::array<Supply, 5> Supplies;
    int MedicinePacks;
    const char* Message;
};

using enum ResourceKind;
constexpr SupplyPack SupplyPacks[] = {
    {"resources_starter",
     {{{Wood, 1000}, {Stone, 600}, {Food, 300}, {Water, 150}}},
     0,
     "Starter Supplies delivered with wood, stone, food, and clean water."},
    {"resources_builder",
     {{{Wood, 4000}, {Stone, 2500}, {Water, 250}}},
     0,
     "Builder Cache delivered with timber, stone, and clean water."},
    {"resources_frontier",
     {{{Wood, 5000}, {Stone, 3000}, {Food, 1200}, {Water, 800}, {Iron, 120}}},
     10,
     "Frontier Stockpile delivered with mixed resources, iron, and medicine."},
};

// By the day of the streak.
constexpr std::array<Supply, 4> GiftOf(int wood, int stone, int food, int embers)
{
    return {{{Wood, wood}, {Stone, stone}, {Food, food}, {Embers, embers}}};
}
constexpr int GiftDays = 7;
constexpr std::array<Supply, 4> Gifts[GiftDays] = {
    GiftOf(60, 0, 25, 0),   GiftOf(0, 45, 30, 0),  GiftOf(100, 50, 0, 0),     GiftOf(0, 0, 90, 10),
    GiftOf(180, 100, 0, 0), GiftOf(0, 0, 150, 20), GiftOf(300, 180, 220, 50),
};

std::span<const Supply> GiftOfDay(int day) { return Gifts[std::clamp(day, 1, GiftDays) - 1]; }

std::string RewardText(std::span<const Supply> supplies)
{
    constexpr const char* Names[] = {"wood", "stone", "food", "Embers"};
    std::string text;
    for (std::size_t i = 0; i < supplies.size(); ++i)
        if (supplies[i].Amount > 0) text += (text.empty() ? "" : " | ") + Fill("{0} {1}", supplies[i].Amount, Names[i]);
    return text;
}

void Deliver(ResourceInventory& inventory, std::span<const Supply> supplies)
{
    for (const Supply& supply : supplies) inventory.Add(supply.Kind, supply.Amount, true);
}
}

// ---- Boosts

int ColonyStoreSystem::BoostOf(const std::string& productId)
{
    return static_cast<int>(std::ranges::find(BoostProducts, productId, &BoostProduct::Id) - std::begin(BoostProducts));
}

bool ColonyStoreSystem::IsRunning(Boost boost) const { return Time::Utc() < boostEnds[boost]; }

bool ColonyStoreSystem::IsBoostActive(const std::string& productId) const
{
    const int boost = BoostOf(productId);
    return boost < BoostCount && IsRunning(static_cast<Boost>(boost));
}

std::string ColonyStoreSystem::BoostTimeRemaining(const std::string& productId) const
{
    const int boost = BoostOf(productId);
    const std::int64_t end = boost < BoostCount ? boostEnds[boost] : 0;
    const std::int64_t left = std::max<std::int64_t>(0, end - Time::Utc());
    if (left >= 3600) return Fill("{0}h {1:00}m", left / 3600, left / 60 % 60);
    return Fill("{0:00}m {1:00}s", left / 60, left % 60);
}

void ColonyStoreSystem::Start(Boost boost)
{
    boostEnds[boost] = CappedTimeSum(std::max(Time::Utc(), boostEnds[boost]), BoostProducts[boost].Seconds);
}

// ---- Products

bool ColonyStoreSystem::TrySimulatePurchase(const std::string& productId, std::string& message)
{
    if (!game) return Refuse(message, "The store is still loading.");
    if (productId.starts_with("settler_")) return TryRecruitRotatingSettler(productId, message);

    const int boost = BoostOf(productId);
    const auto* pack = std::ranges::find(SupplyPacks, productId, &SupplyPack::Id);
    if (boost < BoostCount)
    {
        Start(static_cast<Boost>(boost));
        message = BoostProducts[boost].Message;
    }
    else if (pack != std::end(SupplyPacks))
    {
        Deliver(*game->Inventory, pack->Supplies);
        if (pack->MedicinePacks > 0 && game->Production)
            game->Production->GrantCrafted(CraftRecipeId::MedicinePack, pack->MedicinePacks);
        message = pack->Message;
    }
    else return Refuse(message, "That store product is unavailable. The daily roster may have refreshed.");

    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
    return true;
}

// ---- The daily gift

bool ColonyStoreSystem::DailyGiftReady() const { return giftLastClaimDay != RosterUtcDay(); }

int ColonyStoreSystem::DailyGiftDay() const
{
    if (!DailyGiftReady()) return std::clamp(giftStreak, 1, GiftDays);
    return giftLastClaimDay == RosterUtcDay() - 1 ? giftStreak % GiftDays + 1 : 1;
}

std::string ColonyStoreSystem::DailyGiftPreview() const { return RewardText(GiftOfDay(DailyGiftDay())); }

bool ColonyStoreSystem::TryClaimDailyGift(std::string& message)
{
    if (!game) return Refuse(message, "The supply drop is still loading.");
    if (!DailyGiftReady())
        return Refuse(message, "Today's supply drop was already collected. Next drop in {0}.", DailyGiftCountdown());

    giftStreak = DailyGiftDay();
    giftLastClaimDay = static_cast<int>(RosterUtcDay());
    giftsClaimed = CappedSum(giftsClaimed, 1);
    Deliver(*game->Inventory, GiftOfDay(giftStreak));
    if (giftStreak == GiftDays && game->Chronicle)
        game->Chronicle->Record(
            "Seven Days at the Beacon",
            "The colony maintained a full supply-drop streak and welcomed the largest weekly shipment.",
            ChronicleCategory::Community, true);
    if (game->Audio) game->Audio->PlayReward();
    game->RequestSave();
    message =
        Fill("Beacon drop day {0}/7 collected: {1}. No ad required.", giftStreak, RewardText(GiftOfDay(giftStreak)));
    return true;
}
}
