#include "game/frontier/guild/TradeCaravanSystem.h"

#include "game/society/ColonyChronicleSystem.h"
#include "game/society/visitors/VisitorAgent.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

namespace Vantreth
{
namespace
{
struct TradeCaravanTest : testing::Test, SmallColony
{
    TradeCaravanSystem& Caravan = Add<TradeCaravanSystem>(Game.Trade);
    VantrethSaveData Saved;
    std::string Message;

    TradeCaravanTest()
    {
        Saved.CaravanCycle = 5;
        Saved.CaravanNextRefreshUnix = Clock.UtcSeconds() + 100;
        Saved.CaravanPurchasedMask = 0b010;
    }
    // Three buildings are what brings the first caravan.
    void Develop()
    {
        for (const float x : {20.0f, 24.0f, 28.0f}) AddBuilding(BuildingKind::Shelter, {x, 0, 20});
        ASSERT_TRUE(Caravan.TradersUnlocked());
    }
    const TradeOffer& Offer(std::size_t index) const { return Caravan.Offers().at(index); }
    // All that tells one caravan from another.
    std::string Wares() const
    {
        std::string names = Caravan.TraderName();
        for (const TradeOffer& offer : Caravan.Offers()) names += std::string(", ") + offer.Name;
        return names;
    }
    int Stock(ResourceKind kind) const { return Game.Inventory->Get(kind); }
    void SetStock(ResourceKind kind, int amount) { Game.Inventory->Add(kind, amount - Stock(kind), false); }
};
}

TEST_F(TradeCaravanTest, EachOfferIsTradedOnceForExactlyItsPrice)
{
    Game.Chronicle = &Game.Object().Add<ColonyChronicleSystem>();
    Caravan.Configure(Game, Saved);
    EXPECT_FALSE(Caravan.TryTrade(0, Message));
    EXPECT_EQ(Message, "Caravans arrive after the tutorial and three completed colony buildings.");

    Develop();
    EXPECT_FALSE(Caravan.TryTrade(1, Message));
    EXPECT_EQ(Message, "That limited caravan lot has already been traded.");
    for (const int missing : {-1, 3})
    {
        EXPECT_FALSE(Caravan.TryTrade(missing, Message));
        EXPECT_EQ(Message, "That caravan offer is no longer available.");
        EXPECT_EQ(Caravan.GetCost(missing), 0);
    }

    const TradeOffer offer = Offer(0);
    const int gold = Stock(ResourceKind::Gold);
    SetStock(offer.CostKind, offer.BaseCost - 1);
    EXPECT_FALSE(Caravan.TryTrade(0, Message));
    EXPECT_TRUE(Message.ends_with("The caravan will wait.")) << Message;
    EXPECT_EQ(Stock(offer.CostKind), offer.BaseCost - 1);
    SetStock(offer.CostKind, offer.BaseCost);
    EXPECT_TRUE(Caravan.TryTrade(0, Message));
    EXPECT_EQ(Stock(offer.CostKind), 0);
    EXPECT_EQ(Stock(ResourceKind::Gold), gold + offer.RewardAmount);
    EXPECT_TRUE(Message.ends_with("Caravan reputation is now 1.")) << Message;
    EXPECT_EQ(Game.Chronicle->Entries().back().Title, offer.Name);
    EXPECT_FALSE(Caravan.TryTrade(0, Message));
    EXPECT_EQ(Caravan.TradesCompleted(), 1);
}

TEST_F(TradeCaravanTest, ReputationLowersPricesUpToALimit)
{
    struct
    {
        int Reputation, Discount;
        const char* Rank;
    } const cases[] = {{0, 0, "Newcomer"}, {3, 3, "Familiar"},  {7, 7, "Familiar"},
                       {8, 8, "Trusted"},  {15, 15, "Honored"}, {20, 15, "Honored"}};
    for (const auto& [reputation, discount, rank] : cases)
    {
        Saved.CaravanReputation = reputation;
        Caravan.Configure(Game, Saved);
        EXPECT_EQ(Caravan.DiscountPercent(), discount);
        EXPECT_EQ(Caravan.ReputationRank(), rank);
    }

    // By the price without a discount, what it is at 10 and at 15 percent.
    const std::map<int, std::pair<int, int>> prices = {{42, {38, 36}}, {34, {31, 29}}, {22, {20, 19}}, {12, {11, 11}},
                                                       {7, {7, 6}},    {8, {8, 7}},    {9, {9, 8}},    {14, {13, 12}},
                                                       {6, {6, 6}},    {16, {15, 14}}};
    std::set<int> seen;
    for (Saved.CaravanCycle = 0; Saved.CaravanCycle < 60; ++Saved.CaravanCycle)
        for (const bool isFull : {false, true})
        {
            Saved.CaravanReputation = isFull ? 15 : 10;
            Caravan.Configure(Game, Saved);
            for (int i = 0; i < 3; ++i)
            {
                const int base = Offer(static_cast<std::size_t>(i)).BaseCost;
                EXPECT_EQ(Caravan.GetCost(i), isFull ? prices.at(base).second : prices.at(base).first) << base;
                seen.insert(base);
            }
        }
    EXPECT_EQ(seen.size(), prices.size());
}

TEST_F(TradeCaravanTest, CaravansKeepTheirHours)
{
    Caravan.Configure(Game, Saved);
    const std::string fifth = Wares();
    EXPECT_EQ(Caravan.RefreshCountdown(), "01m 40s");
    EXPECT_EQ(Offer(0).RewardKind, ResourceKind::Gold);
    EXPECT_STRNE(Offer(1).Name, Offer(2).Name);

    // While nobody trades the caravan stays.
    Clock.SkipUtc(100);
    Play(2);
    EXPECT_EQ(Caravan.Cycle(), 5);

    Develop();
    Toast();
    Time::SetScale(0);
    Play(2);
    Time::SetScale(1);
    EXPECT_EQ(Caravan.Cycle(), 6);
    EXPECT_FALSE(Caravan.IsPurchased(1));
    EXPECT_EQ(Toast(), Caravan.TraderName() + " has arrived with fresh gold offers and practical stock.");
    EXPECT_NE(Wares(), fifth);

    // Days later: on the old grid, and not further than it should.
    VantrethSaveData record;
    Caravan.Capture(record);
    Clock.SkipUtc(7200);
    Caravan.Configure(Game, record);
    EXPECT_EQ(Caravan.Cycle(), 30);
    Caravan.Capture(record);
    EXPECT_EQ((record.CaravanNextRefreshUnix - Saved.CaravanNextRefreshUnix) % 300, 0);
    Clock.SkipUtc(60 * 86'400);
    Caravan.Configure(Game, record);
    EXPECT_EQ(Caravan.Cycle(), 10'030);

    Caravan.Configure(Game, Saved);
    Saved.CaravanNextRefreshUnix = Clock.UtcSeconds() + 3700;
    Caravan.Configure(Game, Saved);
    EXPECT_EQ(Wares(), fifth);
    EXPECT_EQ(Caravan.RefreshCountdown(), "05m 00s") << "the clock was set back";
}

TEST_F(TradeCaravanTest, EachMerchantCampsBesideADevelopingColony)
{
    Caravan.Configure(Game, Saved);
    EXPECT_FALSE(Caravan.Trader());
    Develop();
    Play(1.1f);
    ASSERT_TRUE(Caravan.Trader());
    const auto look = [&] {
        const SceneObject* merchant = Caravan.Object().FindContaining("trader_");
        return merchant ? merchant->Get<VisitorAgent>()->AppearanceSeed() : 0;
    };
    const int first = look();
    EXPECT_NE(first, 0);
    Clock.SkipUtc(200);
    Play(1.1f);
    EXPECT_NE(look(), 0);
    EXPECT_NE(look(), first);
}
}
