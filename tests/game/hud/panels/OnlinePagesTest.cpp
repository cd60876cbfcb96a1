#include "engine/input/Input.h"
#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/family/FamilySystem.h"
#include "tests/game/hud/shell/HudFixture.h"
#include "tests/support/ServiceDevice.h"
#include "tests/support/SmallTown.h"

// Friends, clan, market and support, played by touch against the real service.
namespace Vantreth
{
namespace
{
struct OnlinePagesTest : HudFixture
{
    void OpenPage(const char* tab)
    {
        OpenHud();
        tester.Post("/test/account", {{"account", "ada"}, {"gold", 5000}});
        Build(*game->Buildings, BuildingKind::ClanTownHall, {24, 36});
        game->Hud->Open(HudOverlay::Online);
        Synchronize();
        Tap(tab);
    }
    void Synchronize()
    {
        client->RefreshOnlineData();
        Rest();
        // Nobody buys what has not been read.
        Play(0.5);
    }
    void Rest()
    {
        Until([&] { return IsAtRest(); });
        Frames();
    }
    void Give(const char* account, const char* name)
    {
        const Online::TestRecord settler = {
            {"displayName", name}, {"rarity", "Rare"}, {"tradeable", true}, {"bonusKind", "frontier_defense"}};
        tester.Post("/test/account", {{"account", account}, {"settler", settler}});
    }
    // Puts somebody on the market whom it has given to the seller before.
    void List(Online::Device& seller, const char* account, const char* name, int price)
    {
        Give(account, name);
        const Online::Reply owned = seller.Get("/v1/settlers/owned");
        for (const Online::Json& settler : owned.Record["settlers"])
            if (settler["displayName"] == name)
                seller.Post("/v1/market",
                            {{"settlerId", settler["id"]}, {"askingGold", price}, {"idempotencyKey", name}});
    }
    // The market's page, where a seller offers each of them; the last one stands first.
    void OpenMarketOf(Online::Device& seller, std::initializer_list<std::pair<const char*, int>> settlers)
    {
        OpenPage("MARKET");
        seller.Register("rowan");
        tester.Post("/test/account", {{"account", "rowan"}, {"gold", 100}});
        for (const auto& [name, price] : settlers) List(seller, "rowan", name, price);
        Synchronize();
        Wheel(-100, {640, 400});
        Frames();
    }
    // Where the finger meets the control that says so.
    static Point PlaceOf(std::string_view caption)
    {
        const Rect control = Find(caption)->Control;
        return {control.X + 9, control.Y + 9};
    }
};

TEST_F(OnlinePagesTest, OnlyFriendsSeeEachOthersColony)
{
    OpenPage("FRIENDS");
    Online::Device rowan(service, "rowan's");
    rowan.Register("rowan");
    const Online::Json colony = {
        {"name", "Rowan's Rest"}, {"population", 1}, {"buildingCount", 3}, {"daysSurvived", 9}, {"season", "Winter"}};
    rowan.Put("/v1/me/profile", {{"displayName", "rowan"}, {"publicColony", colony}});
    rowan.Post("/v1/friends/request", {{"playerId", "ada"}});
    Synchronize();
    EXPECT_TRUE(Sees("rowan  •  OFFLINE  •  wants to be friends"));
    EXPECT_FALSE(Sees("Rowan's Rest"));

    client->SendFriendRequest("rowan");
    Rest();
    EXPECT_TRUE(Sees("Rowan's Rest  •  1 resident  •  3 buildings  •  day 9  •  winter"));
}

TEST_F(OnlinePagesTest, ADoubleTapBuysOnce)
{
    OpenPage("MARKET");
    tester.Requests();
    tester.Post("/test/answer", {{"method", "POST"}, {"path", "/v1/store/purchase-settler"}, {"delayMs", 200}});
    const std::string buy = "BUY  " + std::to_string(client->StoreOffers()[0].priceGold) + " SERVER GOLD";
    const Rect button = Find(buy)->Control;
    Tap({button.X + 9, button.Y + 9});
    Tap({button.X + 9, button.Y + 9});
    // Whatever else arrives meanwhile builds the pages anew.
    client->Changed.Raise();
    Frames();
    ASSERT_TRUE(client->IsBusy());
    EXPECT_THROW(Press("BUY"), std::exception);
    Rest();
    EXPECT_EQ(std::ranges::count(tester.Requests(), "POST /v1/store/purchase-settler"), 1);
    EXPECT_EQ(client->OwnedSettlers().size(), 1u);
    EXPECT_EQ(game->Settlers().back()->DisplayName(), client->OwnedSettlers()[0].displayName);

    // A refusal opens them as well.
    Play(0.5);
    Said();
    Tap(buy);
    Rest();
    EXPECT_EQ(Said(), std::vector{client->OwnedSettlers()[0].displayName + " belongs to your account already."});
    EXPECT_TRUE(Find("BUY")->IsEnabled);
}

TEST_F(OnlinePagesTest, ATouchBuysTheSettlerThatItBeganOn)
{
    Online::Device seller(service, "seller");
    OpenMarketOf(seller, {{"Mira {0}", 70}});
    EXPECT_TRUE(Sees("RARE  •  Mira {0}  •  +0% frontier defense  •  rowan"));

    const Point place = PlaceOf("BUY  70");
    Touch(place);
    // The newest stands first.
    List(seller, "rowan", "Tobias", 71);
    Synchronize();
    Lift(place);
    Rest();
    ASSERT_EQ(client->OwnedSettlers().size(), 1u);
    EXPECT_EQ(client->OwnedSettlers()[0].displayName, "Mira {0}");
    EXPECT_TRUE(Sees("BUY  71"));
}

TEST_F(OnlinePagesTest, NobodyBuysWhoHasJustComeUpUnderTheFinger)
{
    Online::Device seller(service, "seller");
    OpenMarketOf(seller, {{"Ines", 900}, {"Mira", 70}});

    // The next one takes the row of whoever is bought.
    const Point place = PlaceOf("BUY  70");
    const auto buyAgain = [&] {
        Tap(place);
        Rest();
        return client->OwnedSettlers().size();
    };
    EXPECT_EQ(buyAgain(), 1u);
    EXPECT_EQ(buyAgain(), 1u);
    EXPECT_EQ(client->Wallet()->gold, 5000 - 70);

    Play(0.5);
    Wheel(-100, {640, 400});
    Frames();
    Tap("BUY  900");
    Rest();
    EXPECT_EQ(client->OwnedSettlers().size(), 2u);
}

TEST_F(OnlinePagesTest, WhoeverIsGoneLeavesTheList)
{
    Online::Device seller(service, "seller"), rival(service, "rival");
    OpenMarketOf(seller, {{"Mira", 70}});
    rival.Register("bea");
    tester.Post("/test/account", {{"account", "bea"}, {"gold", 100}});

    rival.Post("/v1/market/" + client->MarketListings()[0].id + "/buy", {{"idempotencyKey", "first"}});
    List(seller, "rowan", "Tobias", 71);
    Tap("BUY  70");
    Rest();
    EXPECT_EQ(Said(), std::vector<std::string>{"This settler is no longer on the market."});
    EXPECT_FALSE(Sees("BUY  70"));
    EXPECT_TRUE(Sees("BUY  71"));
    EXPECT_EQ(client->Wallet()->gold, 5000);
}

TEST_F(OnlinePagesTest, NoWordIsLostWhileTheColonyIsSaved)
{
    OpenPage("CLAN");
    Tap("New clan name");
    Type("Oak & Ash");
    PressKey(Key::Return);
    Rest();
    EXPECT_TRUE(Sees("Oak & Ash  •  1/50 members  •  0 shared gold"));

    Tap("Clan message");
    Type("First frost. ");
    Compose("谢");
    ASSERT_TRUE(game->SaveNow());
    Play(10);
    Synchronize();
    // Whoever taps elsewhere takes the word as it is.
    Tap({640, 620});
    Synchronize();
    EXPECT_TRUE(Sees("First frost. 谢"));

    // A clan that cannot be read for a moment takes no text along.
    tester.Answer("GET", "/v1/clans/mine", 500);
    Synchronize();
    EXPECT_FALSE(Sees("First frost. 谢"));
    Synchronize();
    Tap("First frost. 谢");
    PressKey(Key::End);
    Compose("谢");
    PressKey(Key::Return);
    EXPECT_FALSE(client->IsBusy()) << "that word is still being written";
    Tap("SEND");
    Rest();
    EXPECT_EQ(client->ClanMessages().back().body, "First frost. 谢谢");
    EXPECT_TRUE(Sees("ada: First frost. 谢谢"));
    EXPECT_TRUE(Sees("Clan message")) << "what was sent is gone from the field";

    // Nor does a hidden field keep the keys of the camera.
    Tap("Clan message");
    game->Hud->Close(HudOverlay::Online);
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(OnlinePagesTest, ADoubleTapSendsATextOnce)
{
    OpenPage("SUPPORT");
    Tap("Ticket subject");
    Type("Rain");
    Tap("Describe what happened");
    Type("It never stops.");
    Said();
    const Point place = PlaceOf("SEND TO SUPPORT");
    Tap(place);
    Rest();
    Tap(place);
    Rest();
    EXPECT_EQ(Said(), std::vector<std::string>{"Support ticket sent to the Vantreth team."});

    // A clan's message field comes up where the button was.
    Tap("CLAN");
    Tap("New clan name");
    Type("Oak");
    Tap(PlaceOf("FOUND CLAN"));
    Rest();
    const Rect field = Find("Clan message")->Control;
    Tap({field.X + 9, field.Y + field.Height - 2});
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(OnlinePagesTest, ANewbornTakesNoTapThatEndsAText)
{
    OpenPage("SUPPORT");
    Tap("Ticket subject");
    Type("Rain");
    VantrethSaveData record;
    record.FamilyStage = FamilyLifeStage::Baby;
    game->Family->Configure(*game, record);
    Play(1);
    const Rect button = Find("CLOSE")->Control;
    const Point place(button.X + 9, button.Y + 9);
    Touch(place);
    Frames();
    EXPECT_FALSE(game->Hud->IsOpen(HudOverlay::NameEditor));
    Lift(place);
    Frames();
    EXPECT_FALSE(game->Hud->IsOpen(HudOverlay::Online)) << "the tap has closed it";
    EXPECT_TRUE(game->Hud->IsOpen(HudOverlay::NameEditor));
}

TEST_F(OnlinePagesTest, APriceBelongsToItsSettler)
{
    OpenPage("MARKET");
    Give("ada", "Ines");
    Synchronize();
    Wheel(-100, {640, 400});
    Frames();
    Tap("Price in server gold");
    Type("25.5");
    Said();
    Tap("CREATE LISTING");
    EXPECT_EQ(Said(), std::vector<std::string>{"Enter a whole-number gold price."});
    // Longer than a double tap takes.
    Play(0.5);
    Tap("25.5");
    PressKey(Key::A, true);
    Type(" +25 ");
    tester.Post("/test/answer",
                {{"method", "POST"}, {"path", "/v1/market"}, {"status", 503}, {"message", "It snows."}});
    Tap("CREATE LISTING");
    Rest();
    EXPECT_TRUE(Sees(" +25 "));

    // Ines is listed from elsewhere, and another one takes her row.
    Online::Device tablet(service, "phone");
    tablet.SignIn("ada");
    tablet.Post("/v1/market",
                {{"settlerId", client->OwnedSettlers()[0].id}, {"askingGold", 40}, {"idempotencyKey", "1"}});
    Give("ada", "Tobias");
    Synchronize();
    EXPECT_TRUE(Sees("LIST Tobias"));
    EXPECT_FALSE(Sees("+25 "));
    EXPECT_THROW(Press("BUY  40"), std::exception) << "nobody buys from oneself";
}
}
}
