#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct SocialActionsTest : testing::Test, SmallColony
{
    ScriptedResident& ada = AddResident("Ada", {0, 0, 0});
    ScriptedResident& rowan = AddResident("Rowan", {1, 0, 0});
    ScriptedRelationships& bonds = Add<ScriptedRelationships>(Game.Relationships);
    BeginnerTutorialSystem& tutorial = Teach(BeginnerTutorialSystem::CompleteStage);

    void Pair()
    {
        bonds.First = &ada;
        bonds.Second = &rowan;
    }
    // Servings of root stew, which both like best.
    CookingSystem& Stock(int servings)
    {
        VantrethSaveData record;
        record.KitchenPreparedServings = {servings};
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
    bool CareWasSeen() const
    {
        VantrethSaveData record;
        tutorial.Capture(record);
        return record.TutorialDirectCareObserved;
    }
    int Food() const { return Game.Inventory->Get(ResourceKind::Food); }
    void SetFood(int amount)
    {
        Game.Inventory->SpendUpTo(ResourceKind::Food, 1000);
        Game.Inventory->Add(ResourceKind::Food, amount, false);
    }
};
}

TEST_F(SocialActionsTest, AResidentAloneIsHeard)
{
    ada.Warmth = 1.125f;
    Game.TryTalk(&ada);
    EXPECT_EQ(Toast(), "You listened to Ada talk about music and humor. Trust +4.");
    EXPECT_EQ(ada.Told(), "Talking about music and humor 16.00, trust 4.50, happiness 5.00, "
                          "Heard and Understood: Someone listened while Ada talked about music and humor. 5.00, ");
    EXPECT_TRUE(CareWasSeen());
    EXPECT_TRUE(WantsSave());
}

TEST_F(SocialActionsTest, TwoFoundersWithOneInterestGrowCloser)
{
    Pair();
    FounderBond() = 97;
    Game.TryTalk(&ada);
    EXPECT_EQ(Toast(), "Ada shared music and humor with Rowan. Shared interest! Bond +5 • Friends 40%.");
    EXPECT_EQ(bonds.Told(), "talk 5.40, ");
    EXPECT_EQ(Game.FounderBond(), 100);
    EXPECT_EQ(rowan.Told(), "Listening to Ada talk about music and humor 18.00, trust 1.00, happiness 3.00, "
                            "Listening to Ada: Ada opened up about music and humor. 7.00, ");
}

TEST_F(SocialActionsTest, WhoNeedsSpaceIsLeftAloneExceptWhileItIsTaught)
{
    ada.Cooldown = 7;
    Game.TryTalk(&ada);
    EXPECT_EQ(Toast(), "Ada needs a little space. Talk again in 7s.");
    Game.TryShareMeal(&ada);
    EXPECT_EQ(Toast(), "Ada is busy. Share a meal in 7s.");
    Pair();
    rowan.Cooldown = 9;
    Game.TryTalk(&ada);
    EXPECT_EQ(Toast(), "They need a little space. Talk again in 9s.");
    Game.TryShareMeal(&ada);
    EXPECT_EQ(Toast(), "They are busy. Share a meal in 9s.");
    EXPECT_EQ(ada.Told() + rowan.Told(), "");
    EXPECT_FALSE(WantsSave());

    Teach(5);
    Game.TryTalk(&ada);
    EXPECT_NE(ada.Told(), "");
}

TEST_F(SocialActionsTest, AMealComesFromThePantryFirstAndARefusalCostsNothing)
{
    const CookingSystem& pantry = Stock(1);
    SetFood(0);
    Game.TryGiveFood(&ada);
    EXPECT_EQ(Toast(), "Ada loved the food. Trust +6.");
    EXPECT_EQ(pantry.TotalPreparedServings(), 0);
    ada.Told();

    Game.TryGiveFood(&ada);
    EXPECT_EQ(Toast(), "You need a prepared serving or 1 raw food.");
    SetFood(1);
    Game.TryShareMeal(&ada);
    EXPECT_EQ(Toast(), "A shared meal needs a prepared serving or 2 raw food.");
    Pair();
    Game.TryShareMeal(&ada);
    EXPECT_EQ(Toast(), "A shared meal needs 2 prepared servings or 2 raw food.");
    EXPECT_EQ(Food(), 1);
    EXPECT_EQ(ada.Told() + rowan.Told() + bonds.Told(), "");
}

TEST_F(SocialActionsTest, ASingleServingIsNotEnoughForTwo)
{
    Pair();
    const CookingSystem& pantry = Stock(1);
    const ColonyWelfareSystem& table = SetTable();
    SetFood(2);
    Game.TryShareMeal(&ada);
    EXPECT_EQ(pantry.TotalPreparedServings(), 1);
    EXPECT_EQ(Food(), 0);
    EXPECT_EQ(table.MealsServed(), 2);
    EXPECT_EQ(table.PreparedMealsServed(), 0);
    EXPECT_EQ(Toast(), "They shared simple plain field ration by the fire. Bond +7 • Friends 40%.");
    const std::string told = ada.Told();
    EXPECT_NE(told.find("hunger 50.00, energy 8.00, A Meal with Rowan: They shared plain field ration and an unhurried "
                        "moment together. 7.00, "),
              std::string::npos)
        << told;
    EXPECT_FALSE(CareWasSeen());

    Stock(2);
    Game.TryShareMeal(&ada);
    EXPECT_EQ(table.PreparedMealsServed(), 2);
    EXPECT_EQ(Toast(), "They shared comforting root stew by the fire. A favorite for both! Bond +7 • Friends 40%.");
}

TEST_F(SocialActionsTest, AGiftOfFoodReachesThePartnerToo)
{
    Pair();
    SetTable();
    Stock(1);
    Game.TryGiveFood(&ada);
    EXPECT_EQ(Toast(), "Ada loved the comforting root stew. Trust +6 • Bond +2.");
    EXPECT_EQ(bonds.Told(), "gift 2.50, ");
    EXPECT_EQ(rowan.Told(), "trust 0.50, ");
    EXPECT_NE(ada.Told().find("The colony remembered Ada's love of root stew."), std::string::npos);
    EXPECT_TRUE(CareWasSeen());
}
