#include "game/hud/shell/HudOverlay.h"
#include "game/residents/SettlerAgent.h"
#include "tests/game/hud/shell/HudPictures.h"

namespace Vantreth
{
namespace
{
TEST_F(HudPictures, PeoplePages)
{
    VantrethHud& hud = OpenHud();
    std::string message;
    SettlerAgent* ada = game->Settlers().front();
    hud.Open(HudOverlay::ResidentRoster);
    Look("roster-two");
    hud.Close(HudOverlay::ResidentRoster);
    hud.SelectSettler(ada, false);
    hud.Open(HudOverlay::ResidentProfile);
    Look("profile-founder");
    hud.Close(HudOverlay::ResidentProfile);

    for (const char* name : {"Mira", "Tobias", "Quinn Everett", "Ines", "Marguerite Oak", "Bartholomew"})
        ASSERT_TRUE(game->RecruitVisitor(1, name, 5, 50, ada->Object().Position(), message)) << message;
    game->Settlers()[1]->SetOnExpedition(true);
    hud.Open(HudOverlay::ResidentRoster);
    Look("roster-many");
    hud.Close(HudOverlay::ResidentRoster);

    SettlerAgent* veteran = game->Settlers().back();
    veteran->Record.Level = 20;
    veteran->Record.SkillPoints = 3;
    veteran->Record.GuardianRank = 5;
    veteran->Record.IndustryRank = 2;
    veteran->Record.HasHuntingBow = true;
    veteran->Record.NameChangeUsed = true;
    veteran->RecordMemory("A long way home", "Came back from the far ridge with more stories than game.", 8);
    hud.SelectSettler(veteran, false);
    hud.Open(HudOverlay::ResidentProfile);
    Look("profile-veteran");

    for (int i = 0; i < 4; ++i)
        for (int taps = 0; taps < i; ++taps) veteran->CycleJobPriority(static_cast<ResidentJobKind>(i));
    veteran->CycleScheduleBlock(0);
    hud.Open(HudOverlay::ResidentPlanner);
    Look("planner");
    hud.Close(HudOverlay::ResidentPlanner);
}
}
}
