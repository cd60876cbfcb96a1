#include "game/camera/VantrethCameraController.h"
#include "game/economy/CraftRecipeId.h"
#include "game/economy/ProductionSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

// The pages on which the player looks after single residents: roster, profile and routine.
namespace Vantreth
{
namespace
{
struct PeoplePagesTest : testing::Test, PlayedPages
{};

TEST_F(PeoplePagesTest, TheRosterLeadsToEverybodyAndShowsNewcomersAtOnce)
{
    VantrethHud& hud = OpenHud();
    Touch("RESIDENTS  2\nOpen roster");
    ASSERT_TRUE(hud.IsOpen(HudOverlay::ResidentRoster));
    EXPECT_TRUE(Sees("2 residents  -  colony morale"));
    SettlerAgent& mira = Welcome("Mira", {31, 28});
    Play(0.3);
    EXPECT_TRUE(Sees("3 residents  -  colony morale"));
    EXPECT_TRUE(Sees("MIRA   LEVEL 1"));

    Resident(1).SetOnExpedition(true);
    Play(0.3);
    EXPECT_THROW(Press("AWAY ON EXPEDITION"), std::exception);
    said.clear();
    Touch("PROFILE\nName & gear", 2);
    EXPECT_EQ(hud.SelectedSettler(), &Resident(1));
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ResidentProfile));
    EXPECT_FALSE(hud.IsOpen(HudOverlay::ResidentRoster));
    EXPECT_EQ(said, "") << "no prompt over the page";
    EXPECT_THROW(Press("VIEW CHARACTER"), std::exception) << "there is nobody to look at";
    Touch("CLOSE");

    hud.Open(HudOverlay::ResidentRoster);
    Play(0.3);
    EXPECT_FALSE(hud.SelectedSettler());
    Touch("ROUTINE");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ResidentPlanner));
    EXPECT_FALSE(hud.IsOpen(HudOverlay::ResidentRoster));
    EXPECT_EQ(said, "");
    Touch("NEXT RESIDENT");
    EXPECT_EQ(hud.SelectedSettler(), &mira) << "passes over whoever is away";
    EXPECT_EQ(said, "");
    Touch("NEXT RESIDENT");
    EXPECT_EQ(hud.SelectedSettler(), &Resident(0));
}

TEST_F(PeoplePagesTest, TheRosterStandsStillWhileItsTextsGrow)
{
    SetScreen(1080, 2400);
    VantrethHud& hud = OpenHud();
    hud.Open(HudOverlay::ResidentRoster);
    Play(0.3);
    const float before = Find("PROFILE\nName & gear")->Box.Y;
    Resident(1).Record.DisplayName = "Somebody with a name that takes another line of the card of her friend Ada";
    Play(0.5);
    EXPECT_EQ(Find("PROFILE\nName & gear")->Box.Y, before);
}

TEST_F(PeoplePagesTest, NobodyWhoIsAwayIsShownFromNear)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    SettlerAgent& rowan = Resident(1);
    rowan.Record.Health = 30;
    rowan.Record.CarriedResourceAmount = 4;
    rowan.SetCaptured("AshVeil", Clock.UtcSeconds());

    Touch("Ada  -");
    EXPECT_TRUE(hud.IsSelectedResidentInspectionActive());
    Touch("NEXT");
    ASSERT_EQ(hud.SelectedSettler(), &rowan);
    EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());
    EXPECT_FALSE(Sees("REST IN BED") || Sees("NEEDS A"));
    Touch("Captured by Ash Veil. Open Beacon to organize a rescue.");
    EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());
    Touch("CLOSE");
    Touch("Rowan  -");
    ASSERT_EQ(hud.SelectedSettler(), &rowan);
    EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());

    Touch("CLOSE");
    Touch("Ada  -");
    EXPECT_TRUE(hud.IsSelectedResidentInspectionActive());
    ada.SetOnExpedition(true);
    Play(0.3);
    EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());
    EXPECT_TRUE(Sees("Away on expedition."));
}

TEST_F(PeoplePagesTest, TheLandStandsStillBehindAPage)
{
    VantrethHud& hud = OpenHud();
    Stand(Resident(0), {36, 36});
    Stand(Resident(1), {24, 24});
    for (SettlerAgent* resident : Game->Settlers()) resident->SetUpdating(false);
    Game->CameraController->SetWorldFrame({-20, 0, 20}, 3, 45);
    const auto expectView = [&](const char* after) {
        Play(1);
        const CameraFrame view = *Game->CameraController->CaptureWorldFrame();
        EXPECT_EQ(view.FocusX, -20) << after;
        EXPECT_EQ(view.FocusZ, 20) << after;
    };
    hud.Open(HudOverlay::ResidentRoster);
    Play(0.3);
    Touch("ROUTINE");
    expectView("the routine of somebody out of sight");
    Touch("NEXT RESIDENT");
    expectView("the next one");
    Touch("CLOSE");
    hud.Open(HudOverlay::ResidentRoster);
    Play(0.3);
    Touch("PROFILE\nName & gear");
    expectView("a profile");
}

TEST_F(PeoplePagesTest, ANewcomerMovesNoListUnderAFinger)
{
    VantrethHud& hud = OpenHud();
    for (const char* name : {"Mira", "Sable", "Jonas", "Iris", "Kian", "Dara", "Otto", "Nia"}) Welcome(name, {31, 28});
    hud.Open(HudOverlay::ResidentRoster);
    Play(0.3);
    Drag({400, 500}, {400, 250}, 0.3);
    Play(2);
    const float before = Find("IRIS   LEVEL 1")->Box.Y;
    Welcome("Yara", {31, 28});
    Play(0.3);
    EXPECT_TRUE(Sees("11 residents  -"));
    EXPECT_EQ(Find("IRIS   LEVEL 1")->Box.Y, before);

    const Rect button = Find("SELECT / COMMAND")->Control;
    const Point middle(button.X + button.Width / 2, button.Y + button.Height / 2);
    Player::Touch(middle);
    Welcome("Emrys", {31, 28});
    Play(0.3);
    Lift(middle);
    EXPECT_TRUE(hud.SelectedSettler()) << "the press counts, though somebody has joined meanwhile";
}

TEST_F(PeoplePagesTest, TheResidentsCardLeadsToProfileAndRoutine)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0), false);
    hud.showResidentJobControls = true;
    Play(0.3);
    Touch("GEAR / PROFILE");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ResidentProfile));
    // Cancelling a new name leads back.
    Touch("RENAME\nOne change");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
    EXPECT_FALSE(hud.IsOpen(HudOverlay::ResidentProfile));
    Touch("CANCEL");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ResidentProfile));
    hud.Close(HudOverlay::ResidentProfile);
    Play(0.3);
    Touch("ROUTINE / JOBS");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ResidentPlanner));
}

TEST_F(PeoplePagesTest, ARoutineIsPlannedByTouch)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    hud.SelectSettler(&ada, false);
    hud.Open(HudOverlay::ResidentPlanner);
    Play(0.3);
    EXPECT_TRUE(Sees("Balanced starter plan"));
    const std::string night = SettlerAgent::ScheduleSlotLabel(0);
    Touch(night + "\nSLEEP");
    EXPECT_TRUE(Sees(night + "\nANYTHING"));
    EXPECT_TRUE(Sees("Custom plan saved"));

    const int before = ada.GetJobPriority(ResidentJobKind::Wood);
    Touch("WOOD");
    EXPECT_EQ(ada.GetJobPriority(ResidentJobKind::Wood), (before + 1) % 4);
    const std::vector<int> priorities = ada.Record.JobPriorities;
    Touch("FLEXIBLE");
    EXPECT_EQ(ada.Record.ScheduleBlocks, std::vector<int>(ScheduleSlotCount, 0));
    EXPECT_EQ(ada.Record.JobPriorities, priorities);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::ResidentPlanner));
}

TEST_F(PeoplePagesTest, WhoeverSpendsSkillPointsInHasteSendsNobodyAway)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    ada.Record.SkillPoints = 3;
    ada.SetWorkFocus(SettlerWorkFocus::Wood);
    hud.SelectSettler(&ada, false);
    hud.Open(HudOverlay::ResidentProfile);
    Play(0.3);
    const Rect button = Find("UPGRADE")->Control;
    for (int i = 0; i < 3; ++i)
    {
        Tap({button.X + 20, button.Y + 20});
        Play(0.4);
    }
    EXPECT_EQ(ada.SkillPoints(), 2);
    EXPECT_EQ(ada.WorkFocus(), SettlerWorkFocus::Wood);
    EXPECT_EQ(said, "Ada upgraded Industry to rank 1. The bonus is permanent.");
}

TEST_F(PeoplePagesTest, PerksAndGearAnswerAndCloseTheProfile)
{
    Record.CraftedHuntingBows = 1;
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    ada.Record.SkillPoints = 1;
    ada.Record.GuardianRank = 5;
    hud.SelectSettler(&ada, false);
    hud.Open(HudOverlay::ResidentProfile);
    Play(0.3);
    EXPECT_TRUE(Sees("MAXIMUM RANK"));
    EXPECT_THROW(Press("IRON SWORD\nForge"), std::exception);
    Touch("UPGRADE\n1 skill point");
    EXPECT_EQ(ada.PerkRank(SettlerPerkKind::Industry), 1);
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_NE(said, "");

    hud.Open(HudOverlay::ResidentProfile);
    Play(0.3);
    EXPECT_TRUE(Sees("LEVEL UP TO EARN"));
    Touch("EQUIP HUNTING BOW\n1 in Workshop stock");
    EXPECT_TRUE(ada.HasHuntingBow());
    EXPECT_EQ(Game->Production->CraftedCount(CraftRecipeId::HuntingBow), 0);
    EXPECT_FALSE(hud.IsAnyPageOpen());

    hud.Open(HudOverlay::ResidentProfile);
    Play(0.3);
    EXPECT_TRUE(Sees("HUNTING BOW EQUIPPED"));
    hud.SelectSettler(nullptr);
    Play(0.3);
    EXPECT_FALSE(hud.IsAnyPageOpen()) << "it is about nobody any more";
}
}
}
