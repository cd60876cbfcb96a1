#include "game/economy/store/ColonyStoreSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

// The colony's store, played by touch.
namespace Vantreth
{
namespace
{
struct StorePageTest : testing::Test, PlayedPages
{
    VantrethHud& OpenStore()
    {
        OpenHud();
        Touch("COLONY STORE\n");
        EXPECT_TRUE(Game->Hud->IsOpen(HudOverlay::Store));
        return *Game->Hud;
    }
};

TEST_F(StorePageTest, ASettlerJoinsOnceAndABoostIsExtended)
{
    VantrethHud& hud = OpenStore();
    const std::size_t residents = Game->Settlers().size();
    EXPECT_EQ(Count("RECRUIT"), 3);
    Touch("RECRUIT", 2);
    EXPECT_EQ(Game->Settlers().size(), residents + 1) << said;
    EXPECT_GE(Find(said)->Box.Y, Find("RECRUIT")->Control.Bottom()) << "the answer leaves the other buttons free";
    EXPECT_EQ(Count("RECRUIT"), 2);
    EXPECT_TRUE(Sees("1 owned"));
    EXPECT_THROW(Press("OWNED  |  ACTIVE"), std::exception);

    Touch("BOOSTS");
    Touch("BUY");
    Play(0.6);
    const std::string once = Game->Store->BoostTimeRemaining("boost_harvest");
    Touch("BUY");
    EXPECT_NE(Game->Store->BoostTimeRemaining("boost_harvest"), once);
    EXPECT_EQ(Count("BUY"), 3);

    Touch("CLOSE");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    Touch("COLONY STORE\n");
    EXPECT_TRUE(Sees("Harvest Surge")) << "the last tab is remembered";
    PressKey(Key::Escape);
    EXPECT_FALSE(hud.IsAnyPageOpen());
}

TEST_F(StorePageTest, ADoubleTapBuysOnce)
{
    OpenStore();
    Touch("RESOURCES");
    const Rect buy = Find("BUY")->Control;
    const Point middle(buy.X + buy.Width / 2, buy.Y + buy.Height / 2);
    const int before = Stock(ResourceKind::Stone);
    for (const double pause : {0.3, 0.6})
    {
        Tap(middle);
        Play(pause);
    }
    EXPECT_EQ(Stock(ResourceKind::Stone), before + 600) << said;
    Tap(middle);
    EXPECT_EQ(Stock(ResourceKind::Stone), before + 1200) << "by now it is another tap";
}

TEST_F(StorePageTest, MidnightBringsNewSettlersAndTheNextGift)
{
    OpenStore();
    Touch("DAILY BEACON DROP  •  READY  •  DAY 1/7");
    EXPECT_FALSE(Game->Store->DailyGiftReady());
    EXPECT_TRUE(Sees("DAILY BEACON DROP  •  COLLECTED  •  DAY "));

    Touch("RECRUIT");
    EXPECT_TRUE(Sees("OWNED  |  ACTIVE"));
    const std::size_t residents = Game->Settlers().size();
    Clock.SkipUtc(86400);
    Play(0.3);
    EXPECT_EQ(Count("RECRUIT"), 3);
    Press("RECRUIT");
    EXPECT_EQ(Game->Settlers().size(), residents) << "whoever taps just then has seen somebody else";
    for (const RotatingSettlerOffer& offer : Game->Store->CurrentSettlerOffers()) EXPECT_TRUE(Sees(offer.DisplayName));
    EXPECT_TRUE(Sees("READY  •  DAY 2/7"));
}
}
}
