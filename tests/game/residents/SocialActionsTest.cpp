#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
class Pantry final : public CookingSystem
{
public:
    int Servings = 0;
    bool HasEnoughServings(int amount) const override { return amount > 0 && Servings >= amount; }
    bool TryTakePreparedServing(const std::string& preferred, std::string& meal) override
    {
        if (Servings == 0) return false;
        --Servings;
        meal = preferred;
        return true;
    }
};

class Table final : public ColonyWelfareSystem
{
public:
    bool Favorites = false;
    int PreparedMeals = 0;
    MealExperience RecordMeal(SettlerAgent&, bool, const std::string& meal, bool prepared) override
    {
        PreparedMeals += prepared;
        return {
            .Name = meal.empty() ? "berry porridge" : meal, .Quality = 3, .IsFavorite = Favorites, .FullnessBonus = 2};
    }
};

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
    Pantry& pantry = Add<Pantry>(Game.Cooking);
    pantry.Servings = 1;
    SetFood(0);
    Game.TryGiveFood(&ada);
    EXPECT_EQ(Toast(), "Ada loved the food. Trust +6.");
    EXPECT_EQ(pantry.Servings, 0);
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
    Pantry& pantry = Add<Pantry>(Game.Cooking);
    Table& table = Add<Table>(Game.Welfare);
    pantry.Servings = 1;
    SetFood(2);
    Game.TryShareMeal(&ada);
    EXPECT_EQ(pantry.Servings, 1);
    EXPECT_EQ(Food(), 0);
    EXPECT_EQ(table.PreparedMeals, 0);
    EXPECT_EQ(Toast(), "They shared comforting berry porridge by the fire. Bond +7 • Friends 40%.");
    EXPECT_EQ(ada.Told(),
              "Sharing berry porridge with Rowan 28.00, trust 3.00, happiness 2.00, hunger 50.00, "
              "energy 8.00, A Meal with Rowan: They shared berry porridge and an unhurried moment together. "
              "7.00, ");
    EXPECT_FALSE(CareWasSeen());

    pantry.Servings = 2;
    table.Favorites = true;
    Game.TryShareMeal(&ada);
    EXPECT_EQ(table.PreparedMeals, 2);
    EXPECT_EQ(Toast(), "They shared comforting root stew by the fire. A favorite for both! Bond +7 • Friends 40%.");
}

TEST_F(SocialActionsTest, AGiftOfFoodReachesThePartnerToo)
{
    Pair();
    Add<Table>(Game.Welfare).Favorites = true;
    SetFood(5);
    Game.TryGiveFood(&ada);
    EXPECT_EQ(Toast(), "Ada loved the comforting berry porridge. Trust +6 • Bond +2.");
    EXPECT_EQ(bonds.Told(), "gift 2.50, ");
    EXPECT_EQ(rowan.Told(), "trust 0.50, ");
    EXPECT_NE(ada.Told().find("The colony remembered Ada's love of berry porridge."), std::string::npos);
    EXPECT_TRUE(CareWasSeen());
}
