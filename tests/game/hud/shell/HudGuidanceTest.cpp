#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/ui/UiDocument.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/hud/shell/HudBuildDock.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/residents/SettlerState.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/story/Lesson.h"
#include "game/world/ResourceNode.h"
#include "tests/game/hud/shell/HudLook.h"
#include "tests/support/Lessons.h"
#include "tests/support/PlayedPages.h"
#include "tests/support/StillAnimals.h"

#include <gtest/gtest.h>

// Coach and quest guide: they lead to what helps now, and never to what is done.
namespace Vantreth
{
namespace
{
struct HudGuidanceTest : testing::Test, PlayedPages
{
    VantrethHud& OpenHud(Lesson lesson)
    {
        Record.TutorialStage = StageOf(lesson);
        Settle();
        for (SettlerAgent* resident : Game->Settlers()) resident->SetUpdating(false);
        return PlayedPages::OpenHud();
    }
};

TEST_F(HudGuidanceTest, TheCoachNeverPlacesWhatHasJustBeenFinished)
{
    OpenHud(Lesson::Storage);
    ASSERT_TRUE(Sees("PLACE\nSTOCKPILE"));
    BuildingSaveData stockpile;
    stockpile.Kind = BuildingKind::Stockpile;
    stockpile.X = 30;
    stockpile.Z = 26;
    Game->Buildings->Restore(stockpile, Record.Version);
    // The lessons notice it a moment later by themselves.
    Press("PLACE\nSTOCKPILE");
    EXPECT_EQ(Game->CurrentLesson(), Lesson::Wood);
    EXPECT_FALSE(Game->Buildings->SelectedBuilding());
}

TEST_F(HudGuidanceTest, TheCoachStepsAsideAndComesBack)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.Wood = Record.Stone = 50;
    VantrethHud& hud = OpenHud(Lesson::Shelter);
    EXPECT_TRUE(Sees("BUILD A PLACE TO SLEEP"));
    hud.BeginAlertBuildingPlacement(BuildingKind::Stockpile);
    Play(0.3);
    EXPECT_FALSE(Sees("TUTORIAL")) << "not the building of this lesson";
    EXPECT_TRUE(Sees("PLACING STOCKPILE\n"));
    Touch("PLACING STOCKPILE\n");
    EXPECT_TRUE(Sees("BUILD A PLACE TO SLEEP"));
    Touch("PLACE\nSHELTER");
    EXPECT_TRUE(Sees("PLACING SHELTER - GREEN SITE")) << "the coach has it, with its own way back";
    EXPECT_FALSE(Sees("PLACING SHELTER\n"));
    Touch("CANCEL");
    EXPECT_TRUE(Sees("BUILD A PLACE TO SLEEP"));
}

TEST_F(HudGuidanceTest, WhoeverIsChosenByNameComesIntoSight)
{
    VantrethHud& hud = OpenHud(Lesson::Over);
    SettlerAgent& resident = *Game->Settlers().front();
    Game->CameraController->SetWorldFrame(resident.Object().Position() + Vector3(20, 0, 0), 6, 45);
    Play(0.1);
    const auto place = [&] { return Camera::Main()->ToViewport(resident.Object().Position()); };
    ASSERT_LT(place().x, 0);
    hud.SelectSettler(&resident);
    Play(3);
    EXPECT_NEAR(place().x, 0.5f, 0.05f);
    // Whoever is seen already is tapped once more, perhaps, and must stay below the finger.
    Game->CameraController->SetWorldFrame(resident.Object().Position() + Vector3(2, 0, 0), 6, 45);
    Play(0.1);
    const float before = place().x;
    hud.SelectSettler(nullptr);
    hud.SelectSettler(&resident);
    Play(1);
    EXPECT_NEAR(place().x, before, 0.01f);
}

TEST_F(HudGuidanceTest, OnlySomebodyFitIsSentToWork)
{
    Build(BuildingKind::Stockpile, {30, 26});
    OpenHud(Lesson::Wood);
    // They would be the first to speak.
    Game->Alerts->SetUpdating(false);
    Resident(0).Record.Health = 20;
    Touch("SELECT");
    EXPECT_EQ(Game->Hud->SelectedSettler(), &Resident(1));
    EXPECT_TRUE(Sees("TREE READY"));

    ContextualOrderPulse::ClearGuide();
    Resident(1).Record.Health = 22;
    Play(0.3);
    Touch("SELECT");
    EXPECT_EQ(said, Resident(1).UnsafeWorkReason(false)) << "the healthier one tells why";
    EXPECT_FALSE(Sees("TREE READY"));
}

TEST_F(HudGuidanceTest, OnlyAYoungColonyIsToldAtEachSelectionWhatToTap)
{
    Record.UnlockRadius = 7;
    VantrethHud& hud = OpenHud(Lesson::Over);
    hud.SelectSettler(&Resident(0));
    EXPECT_TRUE(said.starts_with("Ada selected. Tap ground to move")) << said;
    hud.SelectSettler(nullptr);
    SetStock(ResourceKind::Wood, 100);
    SetStock(ResourceKind::Stone, 100);
    Game->TryExpandTerritory();
    said.clear();
    hud.SelectSettler(&Resident(0));
    EXPECT_EQ(said, "");
}

TEST_F(HudGuidanceTest, InALessonTheWorstTroubleComesFirst)
{
    Build(BuildingKind::Stockpile, {30, 26});
    VantrethHud& hud = OpenHud(Lesson::Wood);
    Resident(1).Record.Health = 12;
    Play(1.5);
    EXPECT_FALSE(Sees("TUTORIAL"));
    Touch("ROWAN\nTAP TO CARE");
    EXPECT_EQ(hud.SelectedSettler(), &Resident(1));
    EXPECT_NE(said, "") << "without a bed or medicine it says what is missing";

    Resident(1).Record.Health = 100;
    Play(1.5);
    EXPECT_FALSE(Sees("TAP TO CARE"));
    Touch("BACK");
    EXPECT_TRUE(Sees("TREE READY"));
}

TEST_F(HudGuidanceTest, TheTreeOfTheLessonStaysMarkedUntilItIsTapped)
{
    Build(BuildingKind::Stockpile, {30, 26});
    const VantrethHud& hud = OpenHud(Lesson::Wood);
    const auto marked = [] {
        SceneObject* tree = nullptr;
        ContextualOrderKind kind{};
        return ContextualOrderPulse::TryGetActiveGuideTarget(tree, kind) ? tree : nullptr;
    };
    // Beside the card, with the coach below.
    const auto isInSight = [](const SceneObject& object) {
        const Vector3 point = Camera::Main()->ToScreen(object.Position());
        return point.x > 100 && point.x < 1280 - 364 && point.y > 92 && point.y < 648;
    };
    for (SettlerAgent* resident : Game->Settlers())
    {
        Touch(resident->DisplayName() + "  -");
        Play(3);
        // In this colony the next one is more than ten tiles away.
        const SceneObject* tree = marked();
        ASSERT_TRUE(tree);
        EXPECT_TRUE(isInSight(*tree) && isInSight(resident->Object()));

        Game->CameraController->Pan(300, 50);
        const CameraFrame view = *Game->CameraController->CaptureWorldFrame();
        Play(60);
        EXPECT_EQ(marked(), tree);
        EXPECT_EQ(Game->CameraController->CaptureWorldFrame()->FocusX, view.FocusX) << "who looks around isn't called";

        ContextualOrderPulse::ShowLabeledConfirmation(&resident->Object(), ContextualOrderKind::Blocked, nullptr,
                                                      "no route", 1);
        Play(2);
        EXPECT_FALSE(marked()) << "an answer keeps its time";
        EXPECT_TRUE(Sees("TREE READY"));
        Play(2);
        EXPECT_TRUE(marked());

        Touch("TAP THE GLOWING TREE");
        Play(3);
        EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());
        EXPECT_TRUE(marked() && isInSight(*marked()));
        Touch("CLOSE");
        EXPECT_FALSE(marked());
    }
}

TEST_F(HudGuidanceTest, WhoeverAsksForATreeGetsOneAtOnce)
{
    Build(BuildingKind::Stockpile, {30, 26});
    VantrethHud& hud = OpenHud(Lesson::Wood);
    const auto findsTree = [&] {
        // Or it would be the second half of a double tap.
        Play(0.6);
        Press("SELECT &\nFIND TREE");
        SceneObject* tree = nullptr;
        ContextualOrderKind kind{};
        return ContextualOrderPulse::TryGetActiveGuideTarget(tree, kind);
    };
    ContextualOrderPulse::ShowLabeledConfirmation(&Resident(0).Object(), ContextualOrderKind::Move, nullptr, "MOVE", 1);
    EXPECT_TRUE(findsTree()) << "the answer to an order was still shown";

    hud.SelectSettler(nullptr);
    std::vector<ResourceNode*> wild;
    for (const auto& [id, node] : Game->World->ActiveResourceNodes()) wild.push_back(node);
    for (ResourceNode* node : wild) Game->World->MarkResourceDepleted(node);
    EXPECT_FALSE(findsTree());
    EXPECT_EQ(said, "Ada selected. No available tree could be reached.");
    Game->World->CreateResourceNode(WorldGrid::ToTileId({33, 30}), ResourceKind::Wood, 3,
                                    *Game->World->GetTile({33, 30}), true);
    EXPECT_TRUE(findsTree()) << "the last search was a moment ago";
}

TEST_F(HudGuidanceTest, InALessonOnlyWhatItNeedsIsGolden)
{
    Build(BuildingKind::Stockpile, {30, 26});
    VantrethHud& hud = OpenHud(Lesson::Introduction);
    using Texts = std::vector<std::string>;
    const auto golden = [&] { return GoldenTexts(hud.Document()->Root()); };
    EXPECT_EQ(golden(), Texts{"SELECT\nRESIDENT"});

    // The way into lesson 4: the stockpile's card would hide the names.
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    Teach(*Game, Lesson::Wood);
    Play(0.3);
    EXPECT_EQ(hud.SelectedBuilding(), nullptr);
    EXPECT_EQ(golden(), Texts{"SELECT &\nFIND TREE"});
    Touch("Ada  -");
    EXPECT_EQ(golden(), (Texts{"TAP THE GLOWING TREE\nStarts continuous Wood Duty.", "TAP TREE\nIN WORLD"}));

    Teach(*Game, Lesson::Shelter);
    SetStock(ResourceKind::Wood, 50);
    Play(0.3);
    Touch("PLACE\nSHELTER");
    EXPECT_TRUE(Sees("CANCEL"));
    EXPECT_EQ(golden(), Texts()) << "who cancels gets no further";
}

TEST_F(HudGuidanceTest, WhoeverHasABedIsNotToldToBuildOne)
{
    Build(BuildingKind::Shelter, {30, 26});
    VantrethHud& hud = OpenHud(Lesson::Over);
    Play(80);
    EXPECT_TRUE(hud.TryShowUnhousedSleepToast(&Resident(0)));
    EXPECT_EQ(said, "Ada cannot reach the assigned bed. Move it, or open a gate or path.");
}

TEST_F(HudGuidanceTest, ALineOfWallsNamesThePriceOfItsNewPieces)
{
    for (int i = 0; i < 4; ++i) Build(BuildingKind::Stockpile, {22 + 3 * i, 20});
    Build(BuildingKind::WoodenWall, {30, 28});
    VantrethHud& hud = OpenHud(Lesson::Over);
    int wood = 0, stone = 0;
    BuildingSystem::GetCost(BuildingKind::WoodenWall, wood, stone);
    SetStock(ResourceKind::Wood, 2 * wood);
    BuildingSystem& town = *Game->Buildings;
    town.Select(BuildingKind::WoodenWall);
    town.UpdateWallLinePlacementPreview(Game->World->GetTile({30, 28}), Game->World->GetTile({33, 28}));
    EXPECT_EQ(hud.Find<HudBuildDock>()->Shortage(), Fill("Needs {0} wood. Gather more, then place it.", 3 * wood));
}

TEST_F(HudGuidanceTest, WhoeverAsksForWallsAgainGoesOnPlacingThem)
{
    Build(BuildingKind::Stockpile, {30, 26});
    constexpr int HoldTheLine = 11;
    Record.QuestStage = HoldTheLine;
    OpenHud(Lesson::Over);
    for (int i = 0; i < 2; ++i)
    {
        if (!Sees("PLACE WALL")) Touch("TASKS");
        Touch("PLACE WALL");
        EXPECT_EQ(Game->Buildings->SelectedBuilding(), BuildingKind::WoodenWall) << i;
    }
}

TEST_F(HudGuidanceTest, WithoutAStockpileTheCoachAndTheGoldenButtonNameIt)
{
    VantrethHud& hud = OpenHud(Lesson::Shelter);
    SetStock(ResourceKind::Wood, 19);
    SetStock(ResourceKind::Stone, 8);
    hud.BeginAlertBuildingPlacement(BuildingKind::Shelter);
    Play(0.3);
    EXPECT_TRUE(Sees("MORE SUPPLIES NEEDED\nBuild a Stockpile first, or nobody can gather much."));
    Touch("CANCEL");
    Teach(*Game, Lesson::Over);
    Play(0.3);
    hud.BeginAlertBuildingPlacement(BuildingKind::Shelter);
    Play(0.3);
    EXPECT_TRUE(Sees("PLACING SHELTER\nBuild a Stockpile first  •  Cancel"));
    SetStock(ResourceKind::Stone, 7);
    Play(0.3);
    EXPECT_FALSE(Sees("Build a Stockpile first"));
}

TEST_F(HudGuidanceTest, WhoeverCanGoIsSentHunting)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.QuestStage = 7;
    Record.WildlifeDefeatedLifetime = 0;
    VantrethHud& hud = OpenHud(Lesson::Over);
    for (int i = 0; i < 10; ++i)
        PutAnimal(*Game, WildlifeKind::Chicken, Game->World->GetStandingPosition({24 + i, 24}));
    Resident(1).Record.Health = 90;
    // What Ada holds finds no place.
    Resident(0).Record.CarriedResourceAmount = 4;
    SettlerState::Of(Resident(0)).Resource.Failure = DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path;
    Touch("SEND A HUNTER");
    EXPECT_EQ(hud.SelectedSettler(), &Resident(1)) << "the healthier one holds a load: " << said;
    EXPECT_TRUE(Resident(1).HasActiveHuntOrder());
}

TEST_F(HudGuidanceTest, AHuntTakesNobodyFromADutyWithoutAWord)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.QuestStage = 7;
    Record.WildlifeDefeatedLifetime = 0;
    OpenHud(Lesson::Over);
    for (int i = 0; i < 10; ++i)
        PutAnimal(*Game, WildlifeKind::Chicken, Game->World->GetStandingPosition({24 + i, 24}));
    Resident(0).SetWorkFocus(SettlerWorkFocus::Wood);
    Resident(1).Record.Health = 80;
    Touch("SEND A HUNTER");
    EXPECT_TRUE(Resident(1).HasActiveHuntOrder()) << "the less healthy one has no duty";
    EXPECT_EQ(Resident(0).WorkFocus(), SettlerWorkFocus::Wood);

    Resident(1).Record.Health = 10;
    SettlerState::Of(Resident(1)).CombatTarget = nullptr;
    Touch("TASKS");
    Touch("SEND A HUNTER");
    EXPECT_TRUE(Resident(0).HasActiveHuntOrder());
    EXPECT_EQ(said, "Ada is hunting a chicken. The wood duty is over.");
}

TEST_F(HudGuidanceTest, FromACloseUpTheNextTasksLeadBackToTheLand)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.QuestStage = 3;
    VantrethHud& hud = OpenHud(Lesson::Over);
    const auto follow = [&](int task, const char* advice) {
        VantrethSaveData record;
        record.QuestStage = task;
        Game->Quests->Configure(*Game, record);
        Touch("TASKS");
        Touch(advice);
    };
    const auto marked = [] {
        SceneObject* target = nullptr;
        ContextualOrderKind kind{};
        return ContextualOrderPulse::TryGetActiveGuideTarget(target, kind);
    };
    hud.SelectSettler(&Resident(0));
    Play(0.3);
    Touch("JOBS & MORE");
    ASSERT_FALSE(Sees("GIVE ADA FOOD"));

    struct Next
    {
        int Task;
        const char* Caption;
        bool Marks;
    };
    for (const Next& next :
         {Next{1, "SELECT & FIND TREE", true}, {5, "SELECT & FIND ROCK", true}, {6, "START A DUTY", false}})
    {
        follow(3, "TALK OR GIVE FOOD");
        EXPECT_TRUE(hud.IsSelectedResidentInspectionActive());
        EXPECT_TRUE(Sees("TALK TO ROWAN") && Sees("GIVE ADA FOOD"));
        Play(2);
        follow(next.Task, next.Caption);
        EXPECT_FALSE(hud.IsSelectedResidentInspectionActive()) << next.Caption;
        EXPECT_EQ(marked(), next.Marks) << next.Caption;
    }
}

TEST_F(HudGuidanceTest, ACloseUpGoesOnWithWhoeverAButtonChooses)
{
    Build(BuildingKind::Shelter, {30, 26});
    Record.UnlockRadius = 7;
    VantrethHud& hud = OpenHud(Lesson::Over);
    SetStock(ResourceKind::Food, 20);
    hud.SelectSettler(&Resident(0));
    Game->Inspection->FocusCameraOn(&Resident(0));
    Play(1);
    hud.Open(HudOverlay::ResidentPlanner);
    Play(0.3);
    Touch("NEXT RESIDENT");
    Touch("CLOSE");
    ASSERT_EQ(hud.SelectedSettler(), &Resident(1));
    EXPECT_EQ(Game->Inspection->InspectedResident(), &Resident(1));

    Resident(0).Record.Health = 12;
    Play(1.5);
    Touch("ADA\nTAP TO CARE");
    ASSERT_TRUE(said.starts_with("Ada recovered ")) << said;
    EXPECT_EQ(Game->Inspection->InspectedResident(), &Resident(0));
}

TEST_F(HudGuidanceTest, WhomATaskSelectsFellsTheTreeThoughAHouseWasBeingPlaced)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.QuestStage = 1;
    VantrethHud& hud = OpenHud(Lesson::Over);
    SetStock(ResourceKind::Wood, 50);
    Game->Buildings->Select(BuildingKind::Shelter);
    Play(0.3);
    Touch("SELECT & FIND TREE");
    Play(3);
    SceneObject* tree = nullptr;
    ContextualOrderKind kind{};
    ASSERT_TRUE(ContextualOrderPulse::TryGetActiveGuideTarget(tree, kind)) << said;
    const Vector3 place = Camera::Main()->ToScreen(tree->Position() + Vector3(0, 0.6f, 0));
    Tap({place.x, static_cast<float>(Screen::Height()) - place.y});
    ASSERT_TRUE(hud.SelectedSettler());
    EXPECT_EQ(hud.SelectedSettler()->WorkFocus(), SettlerWorkFocus::Wood) << said;
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 1u);
}

TEST_F(HudGuidanceTest, AFullStockpileIsOpenedBeforeMoreIsGathered)
{
    // The one that can still be upgraded.
    BuildingSaveData& large = Build(BuildingKind::Stockpile, {30, 22});
    large.StockpileConfigured = true;
    large.StockpileLevel = 5;
    large.StockpileFilterMask = -1;
    Build(BuildingKind::Stockpile, {30, 26});
    Record.QuestStage = 1;
    Record.Wood = 800;
    VantrethHud& hud = OpenHud(Lesson::Over);
    Game->Logistics->OnBuildingLayoutChanged();
    Play(0.3);
    EXPECT_TRUE(Sees("Storage is full. Open the Stockpile below"));
    // Room for other goods makes no difference.
    Game->Logistics->ToggleFilter(*Game->Buildings->PlacedBuildings().front()->Data, ResourceKind::Wood);
    Play(0.3);
    EXPECT_TRUE(Sees("Storage is full. Open the Stockpile below"));
    Touch("STORAGE FULL  /  OPEN STOCKPILE");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    EXPECT_TRUE(Sees("Level 1/5"));
}

TEST_F(HudGuidanceTest, WhereTheOnlyRoomIsOutOfReachItsStockpileIsShown)
{
    for (const GridPosition tile : {GridPosition{30, 22}, {30, 26}, {30, 34}}) Build(BuildingKind::Stockpile, tile);
    VantrethHud& hud = OpenHud(Lesson::Over);
    CloseAround({30, 26});
    for (const std::size_t number : {0, 2}) Data(number).StoredStone = 140;
    Touch("STORAGE\n");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(1)) << said;
    Play(0.3);
    EXPECT_TRUE(Sees("Nobody can reach it now"));
    EXPECT_TRUE(Sees("MOVE\n"));

    // Elsewhere is room again, but not for all that more of it costs.
    Data(2).StoredStone = 0;
    Game->Logistics->ToggleFilter(Data(2), ResourceKind::Stone);
    Resident(0).Record.CarriedResourceAmount = 3;
    SettlerState::Of(Resident(0)).Resource.Failure = DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path;
    hud.SelectSettler(&Resident(0));
    Play(0.3);
    Touch("DELIVERY BLOCKED");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
    EXPECT_EQ(said, "Nobody can reach this Stockpile. Move it, or open a gate or path.");

    // Elsewhere is room for both, but not for what somebody holds.
    Game->Logistics->ToggleFilter(Data(2), ResourceKind::Stone);
    for (const ResourceKind kind : {ResourceKind::Water, ResourceKind::Food})
    {
        Resident(0).Record.CarriedResourceKind = ResourceKind::Water;
        Resident(0).Record.CarriedGameFood = kind == ResourceKind::Food ? 8 : 0;
        Game->Logistics->ToggleFilter(Data(2), kind);
        hud.SelectBuilding(nullptr);
        Touch("STORAGE\n");
        EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
        // One sees what closes it in.
        EXPECT_FALSE(Game->CameraController->IsInspectionViewActive());
        Game->Logistics->ToggleFilter(Data(2), kind);
    }
    Touch("STORAGE\n");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    Touch("CLOSE");
    // Nor for what somebody holds who is away, nor while every Stockpile takes every load.
    Game->Logistics->ToggleFilter(Data(2), ResourceKind::Food);
    Resident(0).SetOnExpedition(true);
    Touch("STORAGE\n");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    Touch("CLOSE");
    Resident(0).SetOnExpedition(false);
    SetStock(ResourceKind::Food, 0);
    Touch("STORAGE\n");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    Touch("CLOSE");

    // Nobody is sent to pay for more room where nobody gets to any.
    for (const GridPosition tile : {GridPosition{30, 22}, {30, 34}}) CloseAround(tile);
    for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food, ResourceKind::Water})
        SetStock(kind, 300);
    Play(0.3);
    Touch("STORAGE FULL\n");
    EXPECT_FALSE(hud.IsOpen(HudOverlay::Stockpile));
    EXPECT_TRUE(Sees("Nobody can reach it now"));
}

TEST_F(HudGuidanceTest, NobodyIsSentToUpgradeWhatRefusesWood)
{
    Build(BuildingKind::Stockpile, {30, 26});
    Record.QuestStage = 1;
    VantrethHud& hud = OpenHud(Lesson::Over);
    Game->Logistics->ToggleFilter(*Game->Buildings->PlacedBuildings().front()->Data, ResourceKind::Wood);
    Play(0.3);
    EXPECT_TRUE(Sees("No Stockpile accepts wood. Open the Stockpile below and let it accept wood again."));
    EXPECT_FALSE(Sees("STORAGE FULL"));
    Touch("OPEN STOCKPILE");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    EXPECT_TRUE(Sees("No Stockpile accepts this resource."));
    Touch("WOOD\nBLOCK");
    EXPECT_FALSE(Game->Quests->IsStorageBlocked());
}
}
}
