#include "game/camera/VantrethCameraController.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyAlertSystem.h"
#include "tests/support/PlayedPages.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

// The pages on which the player builds, gives people their beds and manages a stockpile.
namespace Vantreth
{
namespace
{
struct ColonyPagesTest : testing::Test, PlayedPages
{
    // A small colony, whose stage follows its buildings.
    ColonyPagesTest() { Record.UnlockRadius = 5; }

    bool IsPlacing(BuildingKind kind) const { return Game->Buildings->SelectedBuilding() == kind; }
};

std::string OffersAt(int stage)
{
    std::string text;
    for (const auto category : {BuildingCategory::Resources, BuildingCategory::Buildings, BuildingCategory::Defenses})
    {
        text += HudBuildMenu::IsUnlocked(category, stage) ? "|" : "|locked ";
        for (const BuildingKind kind : HudBuildMenu::Offers(category, stage))
            text += BuildingSystem::DisplayName(kind) + " ";
    }
    return text;
}

TEST_F(ColonyPagesTest, TheBuildMenuGrowsWithTheColony)
{
    const struct
    {
        int Stage;
        const char* Offers;
    } cases[] = {
        {0, "|locked Water Well |Stockpile |locked Wooden Wall Wooden Gate "},
        {4, "|locked Water Well |Shelter Stockpile |locked Wooden Wall Wooden Gate "},
        {8, "|Water Well Farm Plot |Shelter Stockpile Bedroll Dining Table |locked Wooden Wall Wooden Gate "},
        {10, "|Water Well Farm Plot |Shelter Stockpile Bedroll Dining Table Colony Hearth |locked Wooden Wall Wooden "
             "Gate "},
        {12, "|Water Well Farm Plot |Shelter Stockpile Bedroll Dining Table Colony Hearth |Wooden Wall Wooden Gate "},
        {15, "|Water Well Farm Plot |Shelter Stockpile Bedroll Dining Table Colony Hearth Workshop Research Table "
             "|Wooden Wall Wooden Gate Guard Tower Spike Trap "},
        {18, "|Water Well Farm Plot Lumber Camp Stone Quarry |Shelter Stockpile Bedroll Dining Table Colony Hearth "
             "Workshop Research Table |Wooden Wall Wooden Gate Guard Tower Spike Trap "},
        {28, "|Water Well Farm Plot Lumber Camp Stone Quarry |Shelter Stockpile Bedroll Dining Table Colony Hearth "
             "Workshop Research Table Community Kitchen Field Clinic Clan Town Hall |Wooden Wall Wooden Gate Guard "
             "Tower Spike Trap "},
    };
    for (const auto& now : cases) EXPECT_EQ(OffersAt(now.Stage), now.Offers) << now.Stage;
}

TEST_F(ColonyPagesTest, ACardBeginsAPlacementAndADragOnlyScrolls)
{
    VantrethHud& hud = OpenHud();
    Touch("BUILD\nChoose");
    EXPECT_TRUE(Sees("RESOURCE SITES"));
    EXPECT_FALSE(Sees("DEFENSES")) << "there is nothing to defend yet";
    Touch("BUILDINGS");
    const float before = Find("DINING TABLE")->Box.X;
    Drag({900, 400}, {300, 400}, 0.3);
    Play(1);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::BuildingMenu));
    EXPECT_LT(Find("DINING TABLE")->Box.X, before - 200);
    EXPECT_FALSE(Game->Buildings->SelectedBuilding());

    hud.SelectSettler(&Resident(0));
    Touch("DINING TABLE");
    EXPECT_TRUE(IsPlacing(BuildingKind::DiningTable));
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_FALSE(hud.SelectedSettler());
    EXPECT_EQ(said, "Dining Table: tap a clear spot. The gold button below cancels. The right mouse button moves the "
                    "land.");

    Touch("PLACING DINING TABLE");
    EXPECT_FALSE(Game->Buildings->SelectedBuilding());
    Touch("BUILD\nChoose");
    EXPECT_TRUE(Sees("COLONY BUILDINGS")) << "where the player left it";
}

TEST_F(ColonyPagesTest, TheDefensesOpenWhileSomethingIsPlacedOrMoved)
{
    for (int i = 0; i < 4; ++i) Build(BuildingKind::Shelter, {26 + 2 * i, 26});
    VantrethHud& hud = OpenHud();
    auto& menu = *hud.Find<HudBuildMenu>();
    Game->Buildings->BeginMove(&Building(0));
    menu.OpenOn(BuildingCategory::Defenses);
    Play(0.3);
    Touch("WOODEN WALL");
    EXPECT_FALSE(Game->Buildings->MovingBuilding()) << "the next tap would move the shelter";
    EXPECT_TRUE(IsPlacing(BuildingKind::WoodenWall));
    EXPECT_EQ(said, "Wooden Wall: tap each adjoining tile. The line stays active; tap the gold button below when "
                    "finished. The right mouse button moves the land.");

    menu.OpenOn(BuildingCategory::Defenses);
    Play(0.3);
    said.clear();
    Touch("WOODEN WALL");
    EXPECT_FALSE(Game->Buildings->SelectedBuilding()) << "it was being placed already";
    EXPECT_EQ(said, "");

    std::string message;
    menu.OpenOn(BuildingCategory::Defenses);
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    Play(0.3);
    EXPECT_TRUE(Sees("RESOURCE SITES")) << "too small again for defenses";
}

TEST_F(ColonyPagesTest, PeopleSwapBedsAndThePageLeadsHome)
{
    Build(BuildingKind::Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    hud.Open(HudOverlay::Housing);
    EXPECT_FALSE(hud.IsAnyPageOpen()) << "nobody is selected";
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::Housing);
    Play(0.3);
    EXPECT_TRUE(Sees("2/2 residents housed  -  2 total beds  -  0 residents still need a home"));
    EXPECT_TRUE(Sees("ASSIGNING ADA  -  Shelter 1 - Bed A"));

    const Rect swap = Find("SWAP WITH\nROWAN")->Control;
    for (int tap = 0; tap < 2; ++tap) Tap({swap.X + swap.Width / 2, swap.Y + swap.Height / 2});
    Play(0.6);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Housing)) << "the second tap doesn't mean VIEW HOME";
    EXPECT_EQ(said, "Ada and Rowan swapped homes.");
    EXPECT_TRUE(Sees("ASSIGNING ADA  -  Shelter 1 - Bed B"));
    Touch("NEXT RESIDENT");
    EXPECT_TRUE(Sees("ASSIGNING ROWAN  -  Shelter 1 - Bed A"));

    // Another shelter is finished meanwhile.
    BuildingSaveData shelter = Data(0);
    shelter.BuildingId = "new";
    shelter.X = 26;
    Game->Buildings->Restore(shelter, Record.Version);
    Play(1);
    Touch("ASSIGN\nROWAN", 2);
    EXPECT_EQ(Game->Housing->HomeSummary(Resident(1)), "Shelter 2 - Bed B");

    Touch("VIEW HOME");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive());
    EXPECT_EQ(said, "Rowan's home is selected.");
}

TEST_F(ColonyPagesTest, AmongManyBedsThePageOpensAtTheOwnOneOrAtTheSelectedHouse)
{
    for (int x = 18; x <= 38; x += 4) Build(BuildingKind::Shelter, {x, 26});
    SetScreen(1080, 2400);
    VantrethHud& hud = OpenHud();
    const auto manage = [&](std::size_t house) {
        hud.SelectBuilding(&Building(house));
        Play(0.3);
        Touch("MANAGE HOMES");
    };
    manage(5);
    EXPECT_TRUE(Sees("Shelter 6 - Bed A") && Sees("Shelter 6 - Bed B")) << "nobody lives there";
    Touch("CLOSE");

    std::string message;
    ASSERT_TRUE(Game->Housing->TryAssign(&Resident(0), "b5", 1, message)) << message;
    manage(0);
    EXPECT_TRUE(Sees("Shelter 1 - Bed A"));
    Touch("CLOSE");
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::Housing);
    Play(0.3);
    Touch("VIEW HOME");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(5));
}

TEST_F(ColonyPagesTest, WithoutBedsThePageSaysWhatHelps)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::Housing);
    Play(0.3);
    EXPECT_TRUE(Sees("NO SLEEPING PLACES"));
    EXPECT_TRUE(Sees("0 total beds  -  2 residents still need a home"));
}

TEST_F(ColonyPagesTest, AnAlertLeadsToItsRemedy)
{
    Build(BuildingKind::Stockpile, {26, 26});
    VantrethHud& hud = OpenHud();
    hud.OpenAlerts();
    Play(0.3);
    EXPECT_TRUE(Sees("highest-priority problem."));
    Resident(1).Record.Health = 12;
    Play(1);
    const ColonyAlertEntry worst = *Game->Alerts->PrimaryAlert();
    EXPECT_TRUE(Sees("CRITICAL"));
    EXPECT_TRUE(Sees(worst.Title));
    Touch(worst.Action);
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_EQ(hud.SelectedSettler(), &Resident(1));
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive());
}

// Nobody moves by itself: one more Shelter would stay as empty.
TEST_F(ColonyPagesTest, WhoeverFreezesInABedrollIsLedToAFreeShelterBed)
{
    const GridPosition place{30, 26};
    // The free ones don't stand beside the own one in the list.
    for (int z = 26; z <= 38; z += 4) Build(BuildingKind::Shelter, {26, z});
    Build(BuildingKind::Bedroll, place);
    Build(BuildingKind::WoodenWall, {31, 26});
    Record.RoofPlans.push_back({WorldGrid::ToTileId(place), 0, {}});
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    int plan = -1;
    WorldTile* approach = nullptr;
    bool isRoofed = false;
    ASSERT_TRUE(Game->World->TryClaimClosestRoofPlan(&ada, plan, approach));
    ASSERT_TRUE(Game->World->ContributeRoofWork(plan, &ada, 4, isRoofed));
    std::string message;
    ASSERT_TRUE(Game->Housing->TryAssign(&ada, "b4", 0, message)) << message;

    ada.Record.Warmth = 15;
    hud.OpenAlerts();
    Play(0.3);
    EXPECT_TRUE(Sees("A Shelter has a free bed. Among the homes, tap ASSIGN beside it."));
    Touch("VIEW HOMES");
    Touch("ASSIGN\nADA");
    EXPECT_EQ(Game->Housing->HomeSummary(ada), "Shelter 1 - Bed A");

    hud.OpenAlerts();
    Play(0.3);
    EXPECT_TRUE(Sees("choose Rest in Shelter"));
    Touch("VIEW RESIDENT");
    EXPECT_EQ(hud.SelectedSettler(), &ada);
}

// A second one would be paid for, too.
TEST_F(ColonyPagesTest, WhatIsPlannedAlreadyIsShownAndNotPlacedAgain)
{
    for (int i = 0; i < 7; ++i) Build(BuildingKind::Farm, {22 + 2 * i, 36});
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 200);
    SetStock(ResourceKind::Stone, 200);
    for (SettlerAgent* resident : Game->Settlers()) resident->Record.Warmth = 40;
    const struct
    {
        BuildingKind Kind;
        const char* Action;
    } cases[] = {{BuildingKind::Stockpile, "BUILD STOCKPILE"},
                 {BuildingKind::Hearth, "BUILD HEARTH"},
                 {BuildingKind::Shelter, "BUILD SHELTER"}};
    const auto press = [&](const char* action) {
        hud.OpenAlerts();
        Play(0.3);
        Touch(action);
    };
    int x = 24;
    for (const auto& [kind, action] : cases)
    {
        SCOPED_TRACE(action);
        press(action);
        EXPECT_TRUE(IsPlacing(kind));
        const PlacedBuilding& plan = Plan(*Game->Buildings, kind, {x += 3, 26});
        press(action);
        EXPECT_FALSE(IsPlacing(kind));
        EXPECT_EQ(hud.SelectedBuilding(), &plan);
    }
    Welcome("Mira", {28, 30});
    press("BUILD SHELTER");
    EXPECT_TRUE(IsPlacing(BuildingKind::Shelter)) << "for three people";
}

TEST_F(ColonyPagesTest, TheAlertOpensTheStockpileThatCanGrow)
{
    Build(BuildingKind::Stockpile, {26, 26}).StockpileLevel = 5;
    Build(BuildingKind::Stockpile, {30, 26});
    for (int i = 0; i < 3; ++i) Build(BuildingKind::Shelter, {26 + 2 * i, 32});
    Record.Wood = 5000;
    VantrethHud& hud = OpenHud();
    Game->Logistics->OnBuildingLayoutChanged();
    hud.OpenAlerts();
    Play(0.3);
    Touch("UPGRADE STORAGE");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));

    Building(1).Data->StockpileLevel = 3;
    Game->Logistics->OnBuildingLayoutChanged();
    hud.OpenAlerts();
    Play(1);
    Touch("BUILD STOCKPILE");
    EXPECT_TRUE(IsPlacing(BuildingKind::Stockpile)) << "without research none can grow";
}

TEST_F(ColonyPagesTest, FullStoresWarnUntilAnotherStockpileIsPlanned)
{
    Build(BuildingKind::Stockpile, {30, 26});
    for (int i = 0; i < 3; ++i) Build(BuildingKind::Shelter, {26 + 2 * i, 32});
    Record.Wood = 400;
    VantrethHud& hud = OpenHud();
    Game->Logistics->OnBuildingLayoutChanged();
    Play(1);
    EXPECT_TRUE(Sees("STORAGE\nOPEN"));
    EXPECT_EQ(Game->Alerts->WarningCount(), 1);
    Building(0).Data->StockpileLevel = 3;
    Game->Logistics->OnBuildingLayoutChanged();
    Touch("STORAGE\nOPEN");
    EXPECT_TRUE(IsPlacing(BuildingKind::Stockpile)) << "without research it cannot grow";
    EXPECT_NE(said.find("Build another Stockpile"), std::string::npos) << said;
    Game->Buildings->Cancel();
    const PlacedBuilding& plan = Plan(*Game->Buildings, BuildingKind::Stockpile, {26, 26});
    hud.OpenAlerts();
    Play(0.3);
    EXPECT_EQ(Game->Alerts->WarningCount(), 0);
    EXPECT_FALSE(Sees("STORAGE\nOPEN"));
    Touch("VIEW PLAN");
    EXPECT_EQ(hud.SelectedBuilding(), &plan);
}

TEST_F(ColonyPagesTest, FullStoresHideNoOtherWarning)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Build(BuildingKind::WoodenWall, {26, 26});
    Build(BuildingKind::Shelter, {30, 30});
    Record.ResearchCompletedMask = 1;
    Record.Wood = 400;
    VantrethHud& hud = OpenHud();
    Game->Logistics->OnBuildingLayoutChanged();
    Play(1);
    EXPECT_TRUE(Sees("STORAGE\nOPEN"));
    Building(1).SetCondition(60);
    Play(1);
    EXPECT_FALSE(Sees("STORAGE\nOPEN"));
    Touch("+1 MORE");
    EXPECT_TRUE(Sees("Organized storage is full"));

    Touch("VIEW DAMAGE");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive());
    Touch("CLOSE");
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive()) << "nobody goes on looking at a wall";
}

TEST_F(ColonyPagesTest, AStockpileIsManagedAtOnceAndGivesTheCameraBack)
{
    Build(BuildingKind::Shelter, {26, 26});
    Build(BuildingKind::Stockpile, {30, 26});
    Record.Wood = Record.Stone = Record.Food = 20;
    VantrethHud& hud = OpenHud();
    Game->Logistics->OnBuildingLayoutChanged();
    Touch("STORAGE");
    EXPECT_EQ(said, "Stockpile opened. Upgrade it or build another to create more storage.");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive());

    Touch("FOOD\nACCEPT");
    EXPECT_TRUE(Sees("FOOD\nBLOCK"));
    EXPECT_TRUE(Sees("20 loose colony supplies"));
    EXPECT_EQ(Stock(ResourceKind::Food), 20);
    for (const char* priority : {"NORMAL", "HIGH", "CRITICAL", "LOW"}) Touch(std::string("PRIORITY  ") + priority);
    EXPECT_TRUE(Sees("PRIORITY  NORMAL"));

    Touch("UPGRADE TO LEVEL 2\n12 wood + 4 stone");
    EXPECT_EQ(Data(1).StockpileLevel, 2);
    EXPECT_TRUE(Sees("LEVEL 3 NEEDS\n"));
    Data(1).StockpileLevel = 3;
    Play(0.3);
    EXPECT_TRUE(Sees("LEVEL 4 LOCKED\nResearch Trail Logistics"));
    Data(1).StockpileLevel = 5;
    Play(0.3);
    EXPECT_TRUE(Sees("MAX LEVEL 5\n640 capacity"));

    // It stays with its stockpile, also when that is gone.
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    EXPECT_TRUE(Sees("Stockpile at 30, 26"));
    Building(1).Object().Destroy();
    Play(0.3);
    Touch("PRIORITY");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    Touch("CLOSE");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive());
}

TEST_F(ColonyPagesTest, ADoubleTapEnlargesAStockpileByOneLevel)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.Wood = Record.Stone = 60;
    OpenHud();
    Game->Logistics->OnBuildingLayoutChanged();
    Touch("STORAGE");
    const Rect upgrade = Find("UPGRADE TO LEVEL 2")->Control;
    const Point middle(upgrade.X + upgrade.Width / 2, upgrade.Y + upgrade.Height / 2);
    for (const double pause : {0.1, 0.6})
    {
        Tap(middle);
        Play(pause);
    }
    EXPECT_EQ(Data(0).StockpileLevel, 2);
    Tap(middle);
    EXPECT_EQ(Data(0).StockpileLevel, 3) << "by now it is another tap";
}
}
}
