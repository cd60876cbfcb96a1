#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/support/SettledColony.h"

#include <gtest/gtest.h>

// What each page clears away as it opens: whoever is in the middle of something loses no more of it than must be.
namespace Vantreth
{
namespace
{
struct PageOpeningTest : testing::Test, SettledColony
{
    PageOpeningTest()
    {
        Record.TutorialStage = BeginnerTutorialSystem::CompleteStage;
        // A decision waits.
        Record.ActiveColonyEvent = 1;
        Build(BuildingKind::Workshop, {24, 24});
        Build(BuildingKind::Farm, {28, 24});
        Build(BuildingKind::Shelter, {32, 24});
    }
};

TEST_F(PageOpeningTest, EachPageClearsAwayOnlyWhatStandsInItsWay)
{
    using enum HudOverlay;
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    BuildingSystem& buildings = *Game->Buildings;
    const struct
    {
        HudOverlay Page;
        bool KeepsPlacement;
        bool KeepsBuilding;
        bool KeepsResident;
    } cases[] = {
        {Store, false, true, true},          {Requests, false, false, false},
        {Beacon, false, false, false},       {Trade, false, false, false},
        {GuildAid, true, true, true},        {Visitor, false, false, false},
        {Frontier, false, false, false},     {Research, false, false, false},
        {Production, true, false, true},     {Agriculture, true, false, true},
        {Family, false, true, true},         {Welfare, false, false, false},
        {Services, true, false, true},       {ColonyEvent, false, false, false},
        {Expedition, false, false, false},   {ResidentRoster, false, false, false},
        {ResidentPlanner, true, true, true}, {ResidentProfile, true, true, true},
        {NameEditor, true, true, true},      {Chronicle, true, true, true},
        {Settings, false, false, false},
    };
    for (const auto& now : cases)
    {
        SCOPED_TRACE(static_cast<int>(now.Page));
        buildings.Cancel();
        buildings.Select(BuildingKind::Shelter);
        hud.SelectSettler(&Resident(1), false);
        hud.Open(now.Page);
        EXPECT_TRUE(hud.IsOpen(now.Page));
        EXPECT_EQ(buildings.SelectedBuilding().has_value(), now.KeepsPlacement);
        EXPECT_EQ(hud.SelectedSettler() != nullptr, now.KeepsResident);
        hud.Close(now.Page);

        hud.SelectBuilding(&Building(0), false);
        hud.Open(now.Page);
        EXPECT_EQ(hud.SelectedBuilding() != nullptr, now.KeepsBuilding);
        hud.Close(now.Page);
    }
}
}
}
