#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/MealQualityKind.h"
#include "game/residents/SocialActions.h"
#include "tests/support/SettledColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
constexpr GridPosition Place{30, 26};

struct MealsTest : testing::Test, SettledColony
{
    MealsTest() { Build(BuildingKind::Kitchen, Place); }

    CookingSystem& Kitchen() const { return *Game->Cooking; }
    ColonyWelfareSystem& Welfare() const { return *Game->Welfare; }
    // A menu that this resident does not like best.
    static std::string Plain(const SettlerAgent& resident)
    {
        return resident.ComfortMeal() == "root stew" ? "fresh bread" : "root stew";
    }
    std::string Claim(std::size_t number) const
    {
        PlacedBuilding* kitchen;
        WorldTile* approach;
        std::string message;
        const bool hasClaimed = Kitchen().TryClaimWork(&Resident(number), kitchen, approach, message);
        EXPECT_EQ(hasClaimed, approach && kitchen);
        return message;
    }
    std::string Work(std::size_t number, float seconds) const
    {
        bool completed = false;
        std::string result;
        if (!Kitchen().ContributeWork(&Resident(number), seconds, completed, result)) return "no";
        return completed ? result : std::to_string(Kitchen().ActiveProgressPercent());
    }
};

TEST_F(MealsTest, AMealIsJudgedStepByStep)
{
    Settle();
    SettlerAgent& ada = Resident(0);
    enum
    {
        Raw,
        Other,
        Favorite,
        Communal
    };
    struct Case
    {
        RationPolicy Policy;
        int Meal;
        int Quality;
        float Fullness, Happiness, Comfort, Social;
    };
    using enum RationPolicy;
    for (const Case& c :
         {Case{Strict, Raw, 0, 0, -4, -1, 0}, Case{Standard, Raw, 1, 2, 2, 2, 0}, Case{Generous, Raw, 2, 8, 6, 6, 0},
          Case{Strict, Other, 1, 2, -2, 2, 0}, Case{Generous, Other, 3, 12, 9, 11, 0},
          Case{Strict, Favorite, 3, 12, 6, 14, 4}, Case{Strict, Communal, 4, 18, 6, 16, 34}})
    {
        std::string message;
        Welfare().TrySetPolicy(static_cast<int>(c.Policy), message);
        const std::string menu = c.Meal == Raw ? "" : c.Meal == Favorite ? ada.ComfortMeal() : Plain(ada);
        const MealExperience meal = Welfare().RecordMeal(ada, c.Meal == Communal, menu, c.Meal != Raw);
        const std::string which = Fill("{0} under policy {1}", meal.Name, static_cast<int>(c.Policy));
        EXPECT_EQ(meal.Name, c.Meal == Raw ? "field rations" : menu);
        EXPECT_EQ(meal.Quality, c.Quality) << which;
        EXPECT_EQ(meal.FullnessBonus, c.Fullness) << which;
        EXPECT_EQ(meal.HappinessChange, c.Happiness) << which;
        EXPECT_EQ(meal.ComfortChange, c.Comfort) << which;
        EXPECT_EQ(meal.SocialChange, c.Social) << which;
    }
    EXPECT_EQ(Welfare().MealsServed(), 7);
    EXPECT_EQ(Welfare().PoorMealsServed(), 1);
    EXPECT_EQ(Welfare().FavoriteMealsServed(), 1);
    EXPECT_EQ(Welfare().PreparedMealsServed(), 4);
}

TEST_F(MealsTest, TheLastFoodIsNoGenerousMeal)
{
    Settle();
    std::string message;
    Welfare().TrySetPolicy(static_cast<int>(RationPolicy::Generous), message);
    SetStock(ResourceKind::Food, 3);
    for (const auto quality : {MealQualityKind::Prepared, MealQualityKind::Simple})
    {
        Resident(0).Record.Hunger = 10;
        Play(20);
        EXPECT_EQ(Resident(0).Record.LastMealQuality, quality);
    }
    EXPECT_EQ(Welfare().PreparedMealsServed(), 1);
}

TEST_F(MealsTest, TwoStrictMealsTakeOneFoodWhateverComesBetween)
{
    Settle();
    std::string message;
    Kitchen().TryTogglePaused(message);
    SetStock(ResourceKind::Food, 10);
    const auto eats = [&](RationPolicy policy) {
        Welfare().TrySetPolicy(static_cast<int>(policy), message);
        Resident(0).Record.Hunger = 10;
        Resident(1).Record.Hunger = 100;
        const int served = Welfare().MealsServed();
        Play(20);
        return Welfare().MealsServed() > served;
    };
    using enum RationPolicy;
    const struct
    {
        RationPolicy Policy;
        int FoodLeft, MealsLeft;
    } meals[] = {{Strict, 9, 19},  {Strict, 9, 18}, {Strict, 8, 17}, {Standard, 7, 7},
                 {Generous, 5, 2}, {Strict, 5, 10}, {Strict, 4, 9}};
    for (const auto& meal : meals)
    {
        ASSERT_TRUE(eats(meal.Policy));
        EXPECT_EQ(Stock(ResourceKind::Food), meal.FoodLeft);
        EXPECT_EQ(Welfare().EstimatedMealsRemaining(), meal.MealsLeft);
    }
    // A whole food that is given away is no half.
    SocialActions::TryGiveFood(*Game, &Resident(0));
    EXPECT_EQ(Stock(ResourceKind::Food), 3);
    for (int restarts = 0; restarts < 2; ++restarts)
    {
        ASSERT_TRUE(Game->SaveNow());
        Game = &Reopen();
        EXPECT_EQ(Welfare().EstimatedMealsRemaining(), 7 - restarts);
        ASSERT_TRUE(eats(Strict));
        EXPECT_EQ(Stock(ResourceKind::Food), 3 - restarts);
    }

    // The half that is left is the last meal of all, also under other rations.
    SetStock(ResourceKind::Food, 0);
    EXPECT_TRUE(eats(Standard));
    EXPECT_EQ(Resident(0).Record.LastMealQuality, MealQualityKind::FieldRation);
    EXPECT_FALSE(eats(Standard));

    Kitchen().TryTogglePaused(message);
    Welfare().TrySetPolicy(static_cast<int>(Strict), message);
    EXPECT_EQ(Claim(0), "A 4-serving batch needs 2 raw food under Strict Rations.");
}

TEST_F(MealsTest, WhatTheFieldsGrowMakesGoodMealsOfIt)
{
    Build(BuildingKind::Farm, {26, 30});
    Settle();
    std::string message;
    Game->Agriculture->TrySelectCrop(static_cast<int>(CropKind::Grain), message);
    Welfare().TrySetPolicy(static_cast<int>(RationPolicy::Generous), message);
    const std::string bread = Resident(0).ComfortMeal() == "fresh bread" ? "grilled chicken" : "fresh bread";
    const MealExperience meal = Welfare().RecordMeal(Resident(0), false, bread, true);
    EXPECT_STREQ(meal.QualityName(), "Festive");
    EXPECT_EQ(meal.HappinessChange, 12);
}

TEST_F(MealsTest, ApprovalSetsThePaceOfAll)
{
    Build(BuildingKind::Shelter, {26, 30});
    Settle();
    struct Case
    {
        float Need;
        const char* Morale;
        float Pace;
    };
    for (const Case& c : {Case{100, "INSPIRED", 1.1f}, Case{70, "STRONG", 1.05f}, Case{68, "STEADY", 1},
                          Case{40, "UNEASY", 0.93f}, Case{5, "CRITICAL", 0.82f}})
    {
        for (const std::size_t number : {0, 1})
        {
            SettlerSaveData& r = Resident(number).Record;
            r.Happiness = r.Health = r.Hunger = r.Thirst = r.Warmth = r.Trust = r.Comfort = r.SocialNeed = r.Safety =
                c.Need;
        }
        EXPECT_NEAR(Welfare().Approval(), 0.95f * c.Need + 5, 1e-4);
        EXPECT_EQ(Welfare().MoraleName(), c.Morale);
        EXPECT_EQ(Welfare().WorkSpeedMultiplier(), c.Pace);
    }
}

TEST_F(MealsTest, AHalfDoneBatchWaitsForTheNextCook)
{
    Settle();
    SetStock(ResourceKind::Food, 5);
    EXPECT_EQ(Claim(0), "Ada claimed root stew at 0%.");
    EXPECT_EQ(Stock(ResourceKind::Food), 1);
    EXPECT_EQ(Work(0, 4), "50");
    EXPECT_EQ(Claim(1), "Ada is already preparing root stew.");
    EXPECT_EQ(Work(1, 4), "no");
    Kitchen().ReleaseWork(&Resident(1));
    EXPECT_EQ(Work(0, 0), "50") << "only who holds the claim can give it back";

    // The menu of the next batch. This one keeps its own.
    std::string message;
    ASSERT_TRUE(Welfare().TryCycleMenu(message));
    ASSERT_TRUE(Game->SaveNow());
    Game = &Reopen();
    EXPECT_EQ(Work(0, 1), "no") << "no claim outlives a restart";
    EXPECT_EQ(Claim(1), "Rowan claimed root stew at 50%.");
    ASSERT_TRUE(Kitchen().TryTogglePaused(message));
    EXPECT_EQ(message, "Cooking paused at 50%. Reserved food and work are saved.");
    EXPECT_EQ(Work(1, 1), "no");
    EXPECT_EQ(Claim(1), "Kitchen production is paused.");
    ASSERT_TRUE(Kitchen().TryTogglePaused(message));
    EXPECT_EQ(Claim(1), "Rowan claimed root stew at 50%.");
    EXPECT_EQ(Work(1, 3.9f), "99");
    EXPECT_EQ(Work(1, 0.1f), "Rowan prepared 4 servings of root stew.");
    EXPECT_EQ(Kitchen().PantrySummary(), "root stew 4");
    EXPECT_EQ(Claim(0), "A 4-serving batch needs 4 raw food under Standard Meals.");
    EXPECT_EQ(Kitchen().Status(), "Pantry 4/12 — awaiting a cook");
}

TEST_F(MealsTest, AKitchenThatNobodyCanReachIsRefused)
{
    Settle();
    SetStock(ResourceKind::Food, 5);
    // One tile beside it is free, but walled in.
    CloseAround(Place);
    Close({{30, 25}}, false);
    Close({{30, 24}});
    EXPECT_EQ(Claim(0), "No clear working space is reachable beside the Kitchen.");
    EXPECT_EQ(Kitchen().ActiveCookName(), "Awaiting a resident");
    Stand(Resident(1), {30, 25});
    EXPECT_EQ(Claim(1), "Rowan claimed root stew at 0%.");
    EXPECT_EQ(Stock(ResourceKind::Food), 1) << "the food was reserved once";
}

TEST_F(MealsTest, AKitchenThatIsTakenAwayFreesItsCook)
{
    Settle();
    SetStock(ResourceKind::Food, 50);
    Resident(0).SetWorkFocus(SettlerWorkFocus::Cooking);
    ASSERT_TRUE(Until([this] { return Kitchen().ActiveProgressPercent() > 0; }, 30)) << Resident(0).CurrentActivity();
    std::string message;
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    EXPECT_FALSE(Kitchen().IsClaimValid(&Resident(0)));
    EXPECT_TRUE(Until([this] { return Kitchen().ActiveCookId().empty(); }, 1)) << "nobody else could cook later";
    EXPECT_TRUE(Kitchen().HasActiveBatch());
}

TEST_F(MealsTest, ServingsGoToWhoLikesThemAndASupperNeedsOneForEach)
{
    Record.KitchenPreparedServings = {0, 1, 0, 1, 5000};
    Settle();
    EXPECT_EQ(Kitchen().TotalPreparedServings(), 1001);
    std::string meal;
    ASSERT_TRUE(Kitchen().TryTakePreparedServing("Roasted Rabbit", meal));
    EXPECT_EQ(meal, "roasted rabbit");
    ASSERT_TRUE(Kitchen().TryTakePreparedServing("Roasted Rabbit", meal));
    EXPECT_EQ(meal, "smoked venison") << "the first that is stocked";

    ColonyServicesSystem& services = *Game->Services;
    std::string message;
    ASSERT_TRUE(services.TryHostSupper(message));
    EXPECT_TRUE(message.starts_with("A feast of resident-cooked dishes was served to 2 residents")) << message;
    EXPECT_TRUE(message.ends_with(". Comfort and social need restored, trust +2, settler bond +6.")) << message;
    EXPECT_EQ(Kitchen().TotalPreparedServings(), 997);
    EXPECT_EQ(Game->FounderBond(), 6);
    EXPECT_FALSE(services.TryHostSupper(message));
    EXPECT_EQ(message, "The Kitchen can host another supper in 03m 00s.");
    Clock.SkipUtc(180);
    EXPECT_TRUE(services.SupperReady());
}

TEST_F(MealsTest, ASupperIsRefusedWithoutCost)
{
    Record.KitchenPreparedServings = {1};
    Settle();
    std::string message;
    EXPECT_FALSE(Game->Services->TryHostSupper(message));
    EXPECT_EQ(message, "A communal supper needs 2 prepared servings. The Kitchen pantry has 1.");
    EXPECT_EQ(Kitchen().TotalPreparedServings(), 1);
    EXPECT_TRUE(Game->Services->SupperReady());
}

TEST_F(MealsTest, AColonyOfAnySizeCanStockASupper)
{
    Record.KitchenPreparedServings = {32};
    Record.CookingTargetServings = 32;
    Settle();
    EXPECT_FALSE(Kitchen().HasAvailableWork());
    while (Game->Settlers().size() < 37) Welcome("Guest " + std::string(Game->Settlers().size(), 'x'), {28, 28});
    SetStock(ResourceKind::Food, 50);
    while (Kitchen().HasAvailableWork()) Claim(0), Work(0, 8);
    std::string message;
    EXPECT_TRUE(Game->Services->TryHostSupper(message)) << message;
}

TEST_F(MealsTest, MealsKitchenAndSuppersOutliveARestart)
{
    ASSERT_TRUE(Service::Save(Record));
    const std::string lost =
        Loses({"ColonyRations", "ColonyMealsServed", "ColonyMealMenuIndex", "ColonyPreparedMealsServed",
               "ColonyFavoriteMealsServed", "ColonyPoorMealsServed", "KitchenPreparedServings", "ActiveCookingMenu",
               "ActiveCookingWork", "ActiveCookingReservedFood", "CookingLaborActions", "CookingBatchesCompleted",
               "CookingPaused", "CookingTargetServings", "CommunalSuppers", "NextCommunalSupperUnix"},
              [this](VantrethGame& game) {
                  Game = &game;
                  SetStock(ResourceKind::Food, 50);
                  std::string message;
                  Welfare().TrySetPolicy(static_cast<int>(RationPolicy::Strict), message);
                  Welfare().RecordMeal(Resident(0), false, "", false);
                  Welfare().RecordMeal(Resident(0), false, Resident(0).ComfortMeal(), true);
                  Claim(0), Work(0, 8);
                  Game->Services->TryHostSupper(message);
                  Claim(1), Work(1, 3);
                  Kitchen().TryTogglePaused(message);
                  Kitchen().TryCycleTarget(message);
                  Welfare().TryCycleMenu(message);
              });
    EXPECT_EQ(lost, "");
}
}
}
