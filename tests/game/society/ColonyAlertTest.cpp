#include "game/society/ColonyAlertSystem.h"

#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ColonyAlertTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {});
    SettlerAgent& waters = AddResident("Waters", {});
    ColonyAlertSystem& alerts = Add<ColonyAlertSystem>(Game.Alerts);

    ColonyAlertTest()
    {
        for (SettlerAgent* resident : {&ada, &waters})
            resident->Record.Health = resident->Record.Hunger = resident->Record.Thirst = resident->Record.Warmth = 90;
        Teach(Lesson::Introduction);
        alerts.Configure(Game);
    }
    std::string Titles()
    {
        alerts.RefreshNow();
        std::string titles;
        for (const ColonyAlertEntry& alert : alerts.Alerts())
            titles += alert.Title + (alert.Severity == ColonyAlertSeverity::Critical ? "! " : ", ");
        return titles;
    }
};
}

TEST_F(ColonyAlertTest, TroubleIsNamedAsLongAsItLastsTheWorstFirst)
{
    EXPECT_EQ(Titles(), "");
    EXPECT_EQ(alerts.Summary(), "No urgent colony problems");
    ada.Record.Health = 43;
    EXPECT_EQ(Titles(), "");
    ada.Record.Health = 42;
    waters.Record.Hunger = waters.Record.Thirst = 16;
    EXPECT_EQ(Titles(), "Waters needs food! Ada needs medical care, ");
    EXPECT_EQ(alerts.PrimaryAlert()->Key, "need_waters");
    EXPECT_TRUE(alerts.PrimaryAlert()->Detail.ends_with("Give Food or make sure stocked meals are reachable."));
    Game.Inventory->Add(ResourceKind::Food, -Game.Inventory->Get(ResourceKind::Food), false);
    EXPECT_EQ(Titles(), "Waters needs food! Ada needs medical care, ");
    EXPECT_TRUE(alerts.PrimaryAlert()->Detail.ends_with("Nothing is left to eat: hunt, or harvest a field."));
    EXPECT_EQ(alerts.Summary(), "1 critical  -  1 warning");
    // His name is no trouble.
    EXPECT_EQ(ColonyAlertSystem::CompactHudButtonText(alerts.PrimaryAlert(), 0), "FOOD LOW\nOPEN");
    EXPECT_EQ(ColonyAlertSystem::CompactHudButtonText(&alerts.Alerts()[1], 0), "ADA\nCARE 42%");
    ada.Record.Health = 100;
    ada.Record.Illness = IllnessKind::Fever;
    ada.Record.IllnessSeverity = 45;
    alerts.RefreshNow();
    EXPECT_EQ(ColonyAlertSystem::CompactHudButtonText(&alerts.Alerts()[1], 0), "ADA\nIS ILL");
    ada.Record.Illness = IllnessKind::None;
    waters.SetOnExpedition(true);
    ada.Record.Health = 90;
    ada.Record.Warmth = 17;
    Play(0.8);
    ASSERT_EQ(alerts.Alerts().size(), 1u);
    EXPECT_EQ(alerts.Alerts()[0].Action, "VIEW RESIDENT");
    Teach(Lesson::Storage);
    AddBuilding(BuildingKind::Shelter, {2, 0, 2});
    alerts.RefreshNow();
    EXPECT_EQ(alerts.Alerts()[0].Action, "VIEW RESIDENT");
    AddBuilding(BuildingKind::Hearth, {4, 0, 2});
    alerts.RefreshNow();
    EXPECT_EQ(alerts.Alerts()[0].Action, "VIEW RESIDENT") << "also beside a hearth";
    Teach(Lesson::Over);
    ada.Record.Hunger = 5;
    alerts.RefreshNow();
    EXPECT_EQ(alerts.Summary(), "2 critical  -  0 warnings  -  1 notice") << "there is no Stockpile";
}

TEST_F(ColonyAlertTest, NobodyLacksAMealThatTheRationsPutOff)
{
    ColonyWelfareSystem& welfare = Add<ColonyWelfareSystem>(Game.Welfare);
    struct Case
    {
        RationPolicy Rations;
        int Food;
        float Hunger, Thirst;
        const char* Titles;
    };
    using enum RationPolicy;
    constexpr Case cases[] = {
        {Standard, 5, 30, 90, "Ada needs food, "},
        {Generous, 5, 31, 90, ""},
        {Strict, 5, 23, 90, ""},
        {Strict, 5, 21, 90, "Ada needs food, "},
        {Strict, 0, 30, 90, "Ada needs food, "},
        {Strict, 5, 23, 28, "Ada needs water, "},
        {Strict, 5, 21, 28, "Ada needs food, "},
        {Strict, 5, 21, 16, "Ada needs water! "},
    };
    for (const Case& now : cases)
    {
        VantrethSaveData record;
        record.ColonyRations = now.Rations;
        welfare.Configure(Game, record);
        Game.Inventory->Add(ResourceKind::Food, now.Food - Game.Inventory->Get(ResourceKind::Food), false);
        ada.Record.Hunger = now.Hunger;
        ada.Record.Thirst = now.Thirst;
        EXPECT_EQ(Titles(), now.Titles) << now.Food << " " << now.Hunger << " " << now.Thirst;
    }
}

TEST_F(ColonyAlertTest, TheThirstyHearOfWellsThatWerePausedAndForgotten)
{
    Add<ColonyHydrationSystem>(Game.Hydration).Configure(Game, {});
    ada.Record.Thirst = 20;
    const auto advice = [&] {
        alerts.RefreshNow();
        const std::string& detail = alerts.PrimaryAlert()->Detail;
        return detail.substr(detail.find(". ") + 2);
    };
    const std::string usual = "Build and work a Well or keep clean water stored.";
    EXPECT_EQ(advice(), usual);
    AddBuilding(BuildingKind::Well, {4, 0, 2}).Data->WellPaused = true;
    EXPECT_EQ(advice(), "The Water Well is paused. Tap it, then RESUME WATER WELL.");
    const PlacedBuilding& second = AddBuilding(BuildingKind::Well, {8, 0, 2});
    EXPECT_EQ(advice(), usual);
    second.Data->WellPaused = true;
    EXPECT_EQ(advice(), "The Water Wells are paused. Tap one, then RESUME WATER WELL.");
}
}
