/*
 * Checks the three things a player can start with a resident: a talk, a gift of food and a shared
 * meal. Each test calls SocialActions and then compares the message on screen with what the
 * residents felt, did and remembered. The helper Told reports those changes as one text and sets
 * the resident back to a known start, so its calls mark the steps of a test. Kitchen, welfare
 * table and relationships are added only where needed, and adding relationships turns an action
 * with one resident into one between Ada and Rowan.
 */
#include "game/residents/SocialActions.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/residents/SettlerState.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
// The members are set up in this order, so both residents exist before the lessons are marked as
// over and the constructor levels their values.
struct SocialActionsTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    SettlerAgent& rowan = AddResident("Rowan", {1, 0, 0});
    BeginnerTutorialSystem& tutorial = Teach(Lesson::Over);

    // What it feels has changed by so much, and what it does and remembers now, since the last call. It has rested
    // then.
    std::string Told(SettlerAgent& resident)
    {
        SettlerSaveData& now = resident.Record;
        // Takes the text and leaves it empty, so an activity is reported only once.
        std::string told = std::exchange(SettlerState::Of(resident).CurrentActivity.Text, "");
        const auto tell = [&](const char* what, float value) {
            // A value still at its usual level is left out, so an untouched resident gives an
            // empty text.
            if (value != Usual) told += Fill(", {0} {1}", what, Decimals(value - Usual, 1));
        };
        tell("trust", now.Trust);
        tell("happiness", now.Happiness);
        tell("hunger", now.Hunger);
        tell("energy", now.Energy);
        // Only the latest memory is told.
        if (!now.Memories.empty())
            told += Fill(", {0}: {1} {2}", now.Memories.back().Title, now.Memories.back().Detail,
                         now.Memories.back().MoodImpact);
        now.Memories.clear();
        // Ends the wait between social actions, so the next one is not refused for coming too
        // soon.
        SettlerState::Of(resident).NextSocialTime = 0;
        now.Trust = now.Happiness = now.Hunger = now.Energy = Usual;
        return told;
    }
    // In the middle of nothing extreme: 20 leaves room for a change in either direction.
    static constexpr float Usual = 20;
    SocialActionsTest()
    {
        // Brings both to the usual level; without it the first report would contain their starting
        // values.
        Told(ada);
        Told(rowan);
    }

    // Without this system there is no partner, and the player is the one who listens.
    void Pair() { Add<ResidentRelationshipSystem>(Game.Relationships).Configure(Game, {}); }
    float Bond() const { return Game.Relationships->GetBond(ada, rowan); }
    // Servings of mushroom broth, which both like best.
    CookingSystem& Stock(int servings)
    {
        // The stock is loaded as if from a save. A second call uses the same kitchen again and
        // sets the number instead of adding to it.
        VantrethSaveData record;
        record.KitchenPreparedServings = {0, 0, 0, 0, 0, 0, 0, servings};
        CookingSystem& kitchen = Game.Cooking ? *Game.Cooking : Add<CookingSystem>(Game.Cooking);
        kitchen.Configure(Game, record);
        return kitchen;
    }
    ColonyWelfareSystem& SetTable()
    {
        ColonyWelfareSystem& table = Add<ColonyWelfareSystem>(Game.Welfare);
        table.Configure(Game, {});
        return table;
    }
    // The tutorial is asked by way of its save record, into which it writes what it has observed.
    bool CareWasSeen() const
    {
        VantrethSaveData record;
        tutorial.Capture(record);
        return record.TutorialDirectCareObserved;
    }
    int Food() const { return Game.Inventory->Get(ResourceKind::Food); }
    void SetFood(int amount)
    {
        // Empties the stock first, so that the amount afterwards is exact whatever was there.
        Game.Inventory->SpendUpTo(ResourceKind::Food, 1000);
        Game.Inventory->Add(ResourceKind::Food, amount, false);
    }
};
}

TEST_F(SocialActionsTest, AResidentAloneIsHeard)
{
    // The multiplier turns 4 trust into 4.5. The message shows it as 4, while the report below has
    // the exact gain.
    SettlerState::Of(ada).SocialBondMultiplier = 1.125f;
    SocialActions::TryTalk(Game, &ada);
    EXPECT_EQ(Toast(), "You listened to Ada talk about craft and invention. Trust +4.");
    EXPECT_EQ(Told(ada), "Talking about craft and invention, trust 4.5, happiness 5.0, "
                         "Heard and Understood: Someone listened while Ada talked about craft and invention. 5");
    EXPECT_TRUE(CareWasSeen());
    EXPECT_TRUE(WantsSave());
}

TEST_F(SocialActionsTest, TwoFoundersWithOneInterestGrowCloser)
{
    Pair();
    // So close to the top that the talk would carry it past 100, where it stops.
    FounderBond() = 97;
    SocialActions::TryTalk(Game, &ada);
    EXPECT_EQ(Toast(),
              "Ada talked about craft and invention with Rowan. Shared interest! Bond +5 • Rowan • New faces 5%.");
    // The message gives a whole 5, but the bond keeps its fraction.
    EXPECT_FLOAT_EQ(Bond(), 5.4f);
    EXPECT_EQ(Game.FounderBond(), 100);
    // The listener gains too, though in other amounts and with a memory told from Rowan's side.
    EXPECT_EQ(Told(rowan), "Listening to Ada talk about craft and invention, trust 1.0, happiness 3.0, "
                           "Listening to Ada: Ada opened up about craft and invention. 7");
}

TEST_F(SocialActionsTest, WhoNeedsSpaceIsLeftAloneExceptWhileItIsTaught)
{
    // The wait is counted from the current game time, so the message can name the seconds left.
    SettlerState::Of(ada).NextSocialTime = Time::Scaled() + 7;
    SocialActions::TryTalk(Game, &ada);
    EXPECT_EQ(Toast(), "Ada needs a little space. Talk again in 7s.");
    SocialActions::TryShareMeal(Game, &ada);
    EXPECT_EQ(Toast(), "Ada is busy. Share a meal in 7s.");
    Pair();
    // Now Ada has 7 seconds to go and Rowan 9. The pair has to wait for the longer of the two.
    SettlerState::Of(rowan).NextSocialTime = Time::Scaled() + 9;
    SocialActions::TryTalk(Game, &ada);
    EXPECT_EQ(Toast(), "They need a little space. Talk again in 9s.");
    SocialActions::TryShareMeal(Game, &ada);
    EXPECT_EQ(Toast(), "They are busy. Share a meal in 9s.");
    // A refusal leaves no trace on either of them, and there is nothing new to save.
    EXPECT_EQ(Told(ada) + Told(rowan), "");
    EXPECT_FALSE(WantsSave());

    Teach(Lesson::Trust);
    SocialActions::TryTalk(Game, &ada);
    EXPECT_NE(Told(ada), "");
}

TEST_F(SocialActionsTest, AMealComesFromThePantryFirstAndARefusalCostsNothing)
{
    const CookingSystem& pantry = Stock(1);
    // With no raw food, the gift can come only from the one prepared serving.
    SetFood(0);
    SocialActions::TryGiveFood(Game, &ada);
    EXPECT_EQ(Toast(), "Ada loved the food. Trust +6.");
    EXPECT_EQ(pantry.TotalPreparedServings(), 0);
    // Clears Ada's wait, so that the next refusals are about food and not about time.
    Told(ada);

    SocialActions::TryGiveFood(Game, &ada);
    EXPECT_EQ(Toast(), "You need a prepared serving or 1 raw food.");
    // One raw food would do for a gift, but a shared meal takes two.
    SetFood(1);
    SocialActions::TryShareMeal(Game, &ada);
    EXPECT_EQ(Toast(), "A shared meal needs a prepared serving or 2 raw food.");
    // With a partner the meal needs two prepared servings instead of one; the raw amount stays the
    // same.
    Pair();
    SocialActions::TryShareMeal(Game, &ada);
    EXPECT_EQ(Toast(), "A shared meal needs 2 prepared servings or 2 raw food.");
    // After both refusals the single food is still there, and neither feelings nor bond have
    // moved.
    EXPECT_EQ(Food(), 1);
    EXPECT_EQ(Told(ada) + Told(rowan), "");
    EXPECT_EQ(Bond(), 0);
}

TEST_F(SocialActionsTest, ASingleServingIsNotEnoughForTwo)
{
    Pair();
    const CookingSystem& pantry = Stock(1);
    const ColonyWelfareSystem& table = SetTable();
    // Exactly two raw food, enough for both, next to one serving that is not.
    SetFood(2);
    SocialActions::TryShareMeal(Game, &ada);
    // Prepared and raw are not mixed: the serving stays, and both eat raw food.
    EXPECT_EQ(pantry.TotalPreparedServings(), 1);
    EXPECT_EQ(Food(), 0);
    // The table counts each eater, so one shared meal makes two.
    EXPECT_EQ(table.MealsServed(), 2);
    EXPECT_EQ(table.PreparedMealsServed(), 0);
    EXPECT_EQ(Toast(), "They shared simple field rations by the fire. Bond +9 • Rowan • New faces 9%.");
    const std::string told = Told(ada);
    EXPECT_NE(told.find("hunger 50.0, energy 8.0, A Meal with Rowan: They shared field rations and an unhurried "
                        "moment together. 7"),
              std::string::npos)
        << told;
    // A meal between two residents does not count as care given by the player.
    EXPECT_FALSE(CareWasSeen());

    // Ada was set back when her report was read; Rowan needs it too before they can eat together
    // again.
    Told(rowan);
    Stock(2);
    SocialActions::TryShareMeal(Game, &ada);
    EXPECT_EQ(table.PreparedMealsServed(), 2);
    // The second meal adds another 9 to the first, which makes 18, and two servings let both have
    // their favorite.
    EXPECT_EQ(
        Toast(),
        "They shared comforting mushroom broth by the fire. A favorite for both! Bond +9 • Rowan • Acquainted 18%.");
}

TEST_F(SocialActionsTest, AGiftOfFoodReachesThePartnerToo)
{
    Pair();
    SetTable();
    Stock(1);
    SocialActions::TryGiveFood(Game, &ada);
    EXPECT_EQ(Toast(), "Ada loved the comforting mushroom broth. Trust +6 • Bond +2.");
    // The message rounds the bond down to 2, while the full 2.5 is kept.
    EXPECT_EQ(Bond(), 2.5f);
    // Rowan's report begins with the comma because there is no activity: Rowan gains a little
    // trust but is not taken away from anything.
    EXPECT_EQ(Told(rowan), ", trust 0.5");
    EXPECT_NE(Told(ada).find("The colony remembered Ada's love of mushroom broth."), std::string::npos);
    // Unlike the shared meal, a gift comes from the player and counts as care even when there is a
    // partner.
    EXPECT_TRUE(CareWasSeen());
}
