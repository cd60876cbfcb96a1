#include "game/economy/store/ColonyStoreSystem.h"
#include "game/economy/store/SettlerRoster.h"
#include "game/online/OnlineRecords.h"
#include "tests/support/SettledColony.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

namespace Vantreth
{
namespace
{
struct StoreTest : testing::Test, SettledColony
{
    ColonyStoreSystem& Store() const { return *Game->Store; }
    std::string Buy(const std::string& product) const
    {
        std::string message;
        Store().TrySimulatePurchase(product, message);
        return message;
    }
    std::string TakeGift() const
    {
        std::string message;
        Store().TryClaimDailyGift(message);
        return message;
    }
    int ResidentsNamed(const std::string& name) const
    {
        return static_cast<int>(std::ranges::count_if(
            Game->Settlers(), [&](const SettlerAgent* resident) { return resident->DisplayName() == name; }));
    }
};

// Other devices have drawn these: the sequence must never change.
TEST(SettlerRosterTest, EveryDeviceOffersTheSameSettlers)
{
    const auto tell = [](int seed, std::int64_t day) {
        std::string all;
        for (const RotatingSettlerOffer& offer : SettlerRoster::ForDay(seed, day))
            all += Fill("{0} {1}, {2}, {3} {4}%, {5}\n", offer.OfferId, offer.DisplayName, offer.Title,
                        ColonyStoreSystem::RarityName(offer.Rarity), offer.BonusPercent, offer.GoldValue);
        return all;
    };
    EXPECT_EQ(tell(12345, 19675), "settler_19675_0_26cb40ee Rhea Cross, Precision Builder, UNCOMMON 10%, 239\n"
                                  "settler_19675_1_0eb09c12 Lena Oakley, Master Sawyer, RARE 16%, 588\n"
                                  "settler_19675_2_213c4425 Nia West, Trail Guardian, LEGENDARY 32%, 1872\n");
    EXPECT_EQ(tell(-7, 19676), "settler_19676_0_0578521e Pia Grey, Precision Builder, UNCOMMON 14%, 263\n"
                               "settler_19676_1_20bb8ba5 Vale Thorne, Beast Tracker, RARE 17%, 536\n"
                               "settler_19676_2_05c84e72 Nia Hale, Field Medic, EPIC 23%, 900\n");
}

TEST_F(StoreTest, ASettlerOfTheDayJoinsOnceAndItsTalentCounts)
{
    Settle();
    const RotatingSettlerOffer lena = Store().CurrentSettlerOffers()[1];
    EXPECT_EQ(Buy(lena.OfferId), "Lena Oakley joined the colony. RARE talent active: +16% colony wood output.");
    EXPECT_EQ(Buy(lena.OfferId), "Lena Oakley is already part of this colony.");
    EXPECT_FLOAT_EQ(Store().WoodSpecialistMultiplier(), 1.16f);
    const std::string tomorrow = Store().CurrentSettlerOffers()[0].OfferId;
    ASSERT_TRUE(Game->SaveNow());
    Clock.SkipUtc(86400);
    Game = &Reopen();
    EXPECT_EQ(ResidentsNamed("Lena Oakley"), 1);
    EXPECT_TRUE(Store().IsOwned(lena.OfferId));
    EXPECT_EQ(Buy(tomorrow), "That settler's roster has expired. A new daily roster is ready.");
}

TEST_F(StoreTest, NobodyIsOfferedUnderTheNameOfAResident)
{
    Settle();
    std::string message;
    const auto lena = [this] { return Store().CurrentSettlerOffers()[1]; };
    ASSERT_TRUE(Game->Settlers()[0]->TryRename("Lena Oakley", message)) << message;
    EXPECT_EQ(lena().DisplayName, "Lena Pike");
    EXPECT_EQ(Buy(lena().OfferId), "Lena Pike joined the colony. RARE talent active: +16% colony wood output.");
    ASSERT_TRUE(Game->SaveNow());
    Game = &Reopen();
    EXPECT_EQ(lena().DisplayName, "Lena Pike");
}

TEST_F(StoreTest, ASettlerOfTheAccountIsLinkedOnce)
{
    Settle();
    OnlineOwnedSettler wren;
    wren.id = "s1";
    wren.displayName = "Wren Ashby";
    wren.rarity = "EPIC";
    wren.bonusKind = "frontier_defense";
    wren.bonusPercent = 2'000'000'000;
    std::string message;
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Store().TryImportAuthoritativeSettler(wren, message)) << message;
    EXPECT_EQ(message, "Wren Ashby is already linked to this colony.");
    EXPECT_EQ(ResidentsNamed("Wren Ashby"), 1);
    EXPECT_EQ(Store().OwnedSettlers()[0].Rarity, StoreSettlerRarity::Epic);
    wren.id = " ";
    EXPECT_FALSE(Store().TryImportAuthoritativeSettler(wren, message));
    EXPECT_EQ(message, "The online settler record was incomplete.");

    // However much they know together, there are limits.
    wren.id = "s2";
    EXPECT_TRUE(Store().TryImportAuthoritativeSettler(wren, message));
    EXPECT_FLOAT_EQ(Store().PredatorDamageMultiplier(), 0.45f);
    for (const char* id : {"s3", "s4"})
    {
        wren.id = id;
        wren.bonusKind = "workshop";
        EXPECT_TRUE(Store().TryImportAuthoritativeSettler(wren, message));
    }
    EXPECT_FLOAT_EQ(Store().WorkshopSpeedMultiplier(), 2.5f);
    Buy("boost_workshop");
    EXPECT_FLOAT_EQ(Store().WorkshopSpeedMultiplier(), 2.5f * 1.25f);
}

TEST_F(StoreTest, BoostsAddUpAndRunByTheRealClock)
{
    Record.FrontierWardEndsUnix = std::numeric_limits<std::int64_t>::max();
    Settle();
    EXPECT_EQ(Store().BoostTimeRemaining("boost_harvest"), "00m 00s");
    EXPECT_EQ(Buy("boost_harvest"), "Harvest Surge activated for 2 hours. Gathering is 30% faster.");
    Buy("boost_harvest");
    EXPECT_EQ(Store().BoostTimeRemaining("boost_harvest"), "4h 00m");
    EXPECT_FLOAT_EQ(Store().HarvestMultiplier(), 1.3f);
    Clock.SkipUtc(4 * 3600 - 59);
    EXPECT_EQ(Store().BoostTimeRemaining("boost_harvest"), "00m 59s");
    Clock.SkipUtc(59);
    EXPECT_FALSE(Store().IsBoostActive("boost_harvest"));
    EXPECT_EQ(Store().HarvestMultiplier(), 1);
    Buy("boost_frontier");
    EXPECT_TRUE(Store().IsBoostActive("boost_frontier"));

    const int wood = Stock(ResourceKind::Wood);
    EXPECT_EQ(Buy("resources_starter"), "Starter Supplies delivered with wood, stone, food, and clean water.");
    EXPECT_EQ(Stock(ResourceKind::Wood), wood + 1000);
    EXPECT_EQ(Buy("castle"), "That store product is unavailable. The daily roster may have refreshed.");
}

TEST_F(StoreTest, TheGiftGrowsWithEveryDayInARow)
{
    Settle();
    EXPECT_EQ(Store().DailyGiftPreview(), "60 wood | 25 food");
    EXPECT_EQ(TakeGift(), "Beacon drop day 1/7 collected: 60 wood | 25 food. No ad required.");
    EXPECT_TRUE(TakeGift().starts_with("Today's supply drop was already collected. Next drop in 01h 46m."));
    for (int day = 2; day <= 8; ++day)
    {
        Clock.SkipUtc(86400);
        const int shown = Store().DailyGiftDay();
        EXPECT_EQ(shown, day == 8 ? 1 : day);
        EXPECT_TRUE(TakeGift().starts_with(Fill("Beacon drop day {0}/7", shown)));
    }
    Clock.SkipUtc(86400);
    TakeGift();
    Clock.SkipUtc(2 * 86400);
    EXPECT_EQ(Store().DailyGiftDay(), 1) << "a day was missed";
}

TEST_F(StoreTest, EarlySpecialistsKeepTheirTalents)
{
    Record.PremiumSpecialistMask = 5;
    Settle();
    ASSERT_TRUE(Game->SaveNow());
    Game = &Reopen();
    ASSERT_EQ(Store().OwnedSettlerCount(), 2);
    EXPECT_FLOAT_EQ(Store().WoodSpecialistMultiplier(), 1.25f);
    EXPECT_FLOAT_EQ(Store().RecoverySpecialistMultiplier(), 1.3f);
    EXPECT_TRUE(Store().IsOwned("specialist_voss"));
    EXPECT_FALSE(Store().IsOwned("specialist_ivo"));
}

TEST_F(StoreTest, TheStoreOutlivesARestart)
{
    const std::string lost =
        Loses({"OwnedStoreSettlers", "HarvestBoostEndsUnix", "WorkshopBoostEndsUnix", "FrontierWardEndsUnix",
               "DailyGiftLastClaimDay", "DailyGiftStreak", "DailyGiftsClaimed"},
              [this](VantrethGame& game) {
                  Game = &game;
                  Buy(Store().CurrentSettlerOffers()[2].OfferId);
                  for (const char* boost : {"boost_harvest", "boost_workshop", "boost_frontier"}) Buy(boost);
                  TakeGift();
              });
    EXPECT_EQ(lost, "");
}
}
}
