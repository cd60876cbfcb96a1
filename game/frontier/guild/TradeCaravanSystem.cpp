#include "game/frontier/guild/TradeCaravanSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "engine/text/Format.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/FrontierWalker.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/visitors/RingWalk.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
using enum ResourceKind;

constexpr int OfferCount = 3;
constexpr int HighestDiscount = 15;
// After the longest absence the number still grows by no more than this.
constexpr std::int64_t MostMissedRotations = 10'000;

// The merchant leaves the colony's middle to its people.
constexpr int NearestCamp = 3, FarthestCamp = 5;

constexpr const char* TraderNames[] = {"Mara's Road Cart", "Old Fen's Pack Train", "The Suntrail Merchant",
                                       "Kestrel Exchange", "The Lantern Peddler"};

constexpr TradeOffer Sales[] = {
    {"Sell Seasoned Timber", "The merchant pays coin for straight, dry building timber.", Wood, 42, Gold, 9},
    {"Sell Cut Stone", "Road crews pay well for sorted foundation stone.", Stone, 34, Gold, 10},
    {"Sell Preserved Food", "A distant camp needs sealed rations for the road.", Food, 22, Gold, 11},
    {"Sell Iron Ore", "A travelling foundry buys promising ore by weight.", IronOre, 12, Gold, 13},
};
constexpr TradeOffer Purchases[] = {
    {"Emergency Provisions", "Sealed meals for a hungry settlement.", Gold, 7, Food, 34},
    {"Builder's Timber", "A compact wagonload of prepared logs.", Gold, 8, Wood, 64},
    {"Mason's Stone", "Squared stone ready for walls and foundations.", Gold, 9, Stone, 54},
    {"Foundry Bars", "A small bundle of refined iron for advanced work.", Gold, 14, Iron, 7},
    {"Clean Water Casks", "Covered casks for a dry season emergency.", Gold, 6, Water, 30},
    {"Signal Embers", "Rare fuel crystals for specialist projects.", Gold, 16, Embers, 4},
};

std::string NameOf(ResourceKind kind) { return ColonyLogisticsSystem::ShortName(kind); }
}

// ---- Loading and saving

void TradeCaravanSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    cycle = std::max(loaded.CaravanCycle, 0);
    nextRefreshUnix = loaded.CaravanNextRefreshUnix;
    purchasedMask = std::max(loaded.CaravanPurchasedMask, 0);
    reputation = std::max(loaded.CaravanReputation, 0);
    tradesCompleted = std::max(loaded.CaravanTradesCompleted, 0);
    RemoveTrader();
    RefreshIfNeeded(false);
    GenerateOffers();
    if (TradersUnlocked() && !trader) PlaceTrader();
}

void TradeCaravanSystem::Capture(VantrethSaveData& record) const
{
    record.CaravanCycle = cycle;
    record.CaravanNextRefreshUnix = nextRefreshUnix;
    record.CaravanPurchasedMask = purchasedMask;
    record.CaravanReputation = reputation;
    record.CaravanTradesCompleted = tradesCompleted;
}

// ---- Who comes, and when

bool TradeCaravanSystem::TradersUnlocked() const
{
    return ColonyProgression::CurrentStage(game) >= ColonyProgression::DevelopingColonyStage;
}

std::string TradeCaravanSystem::TraderName() const
{
    return TraderNames[ChosenPlace(cycle, static_cast<int>(std::size(TraderNames)))];
}

std::string TradeCaravanSystem::RefreshCountdown() const
{
    const std::int64_t seconds = std::max<std::int64_t>(0, CappedTimeDifference(nextRefreshUnix, Time::Utc()));
    return Fill("{0:00}m {1:00}s", seconds / 60 % 60, seconds % 60);
}

void TradeCaravanSystem::OnUpdate()
{
    if (!game || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    if (!TradersUnlocked()) return RemoveTrader();
    RefreshIfNeeded(true);
    if (!trader) PlaceTrader();
}

void TradeCaravanSystem::RefreshIfNeeded(bool announce)
{
    const std::int64_t now = Time::Utc();
    // None stays longer than that, even where the clock was set back.
    if (nextRefreshUnix <= 0 || nextRefreshUnix > now + RotationSeconds) nextRefreshUnix = now + RotationSeconds;
    if (now < nextRefreshUnix) return;

    // Caravans keep to their old hours, however many went by unseen.
    const std::int64_t rotations = (now - nextRefreshUnix) / RotationSeconds + 1;
    cycle = CappedSum(cycle, std::min(rotations, MostMissedRotations));
    nextRefreshUnix += RotationSeconds * rotations;
    purchasedMask = 0;
    GenerateOffers();
    game->RequestSave();
    if (!TradersUnlocked()) return;
    PlaceTrader();
    if (!announce) return;
    game->Announce(TraderName() + " has arrived with fresh gold offers and practical stock.");
    if (game->Audio) game->Audio->PlaySocial();
}

// ---- The merchant's figure

void TradeCaravanSystem::RemoveTrader()
{
    if (trader) trader->Object().Destroy();
    trader = nullptr;
}

void TradeCaravanSystem::PlaceTrader()
{
    RemoveTrader();
    const WorldGrid* const world = game->World;
    if (!world) return;

    // Each caravan has a look of its own, and keeps it.
    const int seed = static_cast<int>(static_cast<std::uint32_t>(cycle) * 7919u +
                                      static_cast<std::uint32_t>(world->Seed()) * 97u + 18349u);
    const GridPosition middle = ColonyCenterOf(*world);
    const int wanted = world->HasBaseCenter() ? std::max(world->BaseRadius() + 2, 4) : 5;
    const int radius = std::min(wanted, std::max(world->UnlockRadius() - 1, 3));
    const GridPosition start =
        FindOnRing(middle, radius, ChosenPlace(seed, RingLength(radius)), [&](GridPosition grid) {
            return IsFreeForStrangers(*world, grid);
        }).value_or(middle);
    const GridPosition camp =
        VisitorAgent::FindPlace(*game, true, middle, NearestCamp, FarthestCamp, ChosenPlace(seed / 7, 8));

    SceneObject& object = SceneObject::Create(TraderName(), &Object());
    object.SetPosition(world->GetStandingPosition(start));
    trader = &object.Add<VisitorAgent>();
    trader->Configure(*game, TraderName(), seed, world->GetStandingPosition(camp), VisitorAgent::TraderRole);
}

// ---- Trade

void TradeCaravanSystem::GenerateOffers()
{
    const std::uint32_t worldSeed = game->World ? static_cast<std::uint32_t>(game->World->Seed()) : 0;
    SeededRandom random(
        static_cast<std::int32_t>(static_cast<std::uint32_t>(cycle) * 7919u + worldSeed * 313u + 20903u));
    offers = {Sales[random.Next(static_cast<int>(std::size(Sales)))]};
    for (unsigned drawn = 0; offers.size() < OfferCount;)
    {
        const int index = random.Next(static_cast<int>(std::size(Purchases)));
        if (drawn & 1u << index) continue;
        drawn |= 1u << index;
        offers.push_back(Purchases[index]);
    }
}

int TradeCaravanSystem::DiscountPercent() const { return std::min(reputation, HighestDiscount); }

std::string TradeCaravanSystem::ReputationRank() const
{
    if (reputation >= 15) return "Honored";
    if (reputation >= 8) return "Trusted";
    return reputation >= 3 ? "Familiar" : "Newcomer";
}

int TradeCaravanSystem::GetCost(int index) const
{
    if (!HasOffer(index)) return 0;
    const auto base = static_cast<float>(offers[static_cast<std::size_t>(index)].BaseCost);
    return std::max(1, CeilToInt(base * (1 - static_cast<float>(DiscountPercent()) / 100)));
}

bool TradeCaravanSystem::IsPurchased(int index) const { return HasOffer(index) && (purchasedMask >> index & 1) != 0; }

bool TradeCaravanSystem::TryTrade(int index, std::string& message)
{
    if (!TradersUnlocked())
        return Refuse(message, "Caravans arrive after the tutorial and three completed colony buildings.");
    // Nobody has seen what the next caravan offers.
    const int wanted = cycle;
    RefreshIfNeeded(false);
    if (cycle != wanted || !HasOffer(index)) return Refuse(message, "That caravan offer is no longer available.");
    if (IsPurchased(index)) return Refuse(message, "That limited caravan lot has already been traded.");
    const TradeOffer& offer = offers[static_cast<std::size_t>(index)];
    const int cost = GetCost(index);
    if (game->Inventory->Get(offer.CostKind) < cost)
        return Refuse(message, "Needs {0} {1}. The caravan will wait.", cost, NameOf(offer.CostKind));

    game->Inventory->Add(offer.CostKind, -cost, false);
    game->Inventory->Add(offer.RewardKind, offer.RewardAmount, true);
    purchasedMask |= 1 << index;
    reputation = CappedSum(reputation, 1);
    tradesCompleted = CappedSum(tradesCompleted, 1);
    if (game->Chronicle)
        game->Chronicle->Record(offer.Name,
                                Fill("The colony traded {0} {1} for {2} {3}.", cost, NameOf(offer.CostKind),
                                     offer.RewardAmount, NameOf(offer.RewardKind)),
                                ChronicleCategory::Community, true);
    game->RequestSave();
    if (game->Audio) game->Audio->PlayBuild();
    message = Fill("Trade complete: +{0} {1}. Caravan reputation is now {2}.", offer.RewardAmount,
                   NameOf(offer.RewardKind), reputation);
    return true;
}
}
