#include "engine/core/Time.h"
#include "engine/ui/Element.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerState.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

// The cards of residents and buildings: what they say, and what can be done through them.
namespace Vantreth
{
namespace
{
using enum BuildingKind;

struct HudCardsTest : testing::Test, PlayedPages
{
    // Nobody acts but the player.
    VantrethHud& OpenHud()
    {
        Settle();
        for (SettlerAgent* resident : Game->Settlers()) resident->SetUpdating(false);
        return PlayedPages::OpenHud();
    }
    void LetQuarrel(const SettlerAgent& one, const SettlerAgent& other) const
    {
        VantrethSaveData record;
        ResidentRelationshipSaveData& pair = record.ResidentRelationships.emplace_back();
        pair.FirstSettlerId = one.SettlerId();
        pair.SecondSettlerId = other.SettlerId();
        pair.UnresolvedConflict = true;
        Game->Relationships->Configure(*Game, record);
    }
    void ExpectToSee(std::string_view text) const { EXPECT_TRUE(Sees(text)) << text << "\n" << Shown(); }
    static std::string Shown()
    {
        std::string all;
        for (const auto& text : Texts()) all += text.Text + "\n--\n";
        return all;
    }
};

TEST_F(HudCardsTest, EveryBuildingSaysHowItDoesAndWhatItsButtonWillDo)
{
    const struct
    {
        const char *Name, *Details, *Action;
    } cards[BuildingKindCount] = {
        {"SHELTER", "2 protected sleeping places\n2/2 residents housed  -  0 without a bed\nResidents: Ada / Rowan",
         "MANAGE HOMES\n2/2 residents housed"},
        {"STOCKPILE", "Level 1/5  -  0/140 organized  -  Normal priority\nwood, stone, food, iron ore, iron, water",
         "MANAGE STOCKPILE\nLevel 1  -  0/140 used"},
        {"FARM PLOT", "Fallow plot\nPreferred crop: Root Vegetables", "MANAGE CROPS\nRoot Vegetables"},
        {"LUMBER CAMP", "Ready for Wood Duty", "PAUSE EXTRACTION\nKeep this site idle"},
        {"STONE QUARRY", "Ready for Stone Duty", "PAUSE EXTRACTION\nKeep this site idle"},
        {"WORKSHOP", "No active project\nResident projects completed  0", "OPEN WORKSHOP\nNo active project"},
        {"WOODEN WALL", "Condition  100%\nPerimeter defense ready", "DEFENSE READY\n100% condition"},
        {"GUARD TOWER", "Condition  42%\nRepair cost  ", "REPAIR DEFENSE\n"},
        {"SPIKE TRAP", "Condition  99%\nRepair cost  ", "REPAIR DEFENSE\n"},
        {"COMMUNITY KITCHEN", "\nBatches 0  •  suppers 0", "OPEN KITCHEN\nPantry 0 prepared"},
        {"FIELD CLINIC", "Patients treated  0  -  ill residents  0\nMedicine cures illness",
         "OPEN COLONY SERVICES\nTreat injuries and illness"},
        {"WATER WELL", "Clean water stored  7\n", "RESUME WATER WELL\nAllow Water Duty"},
        {"COLONY HEARTH", "The hearth is cold\nAverage resident warmth  ", "STOKE HEARTH\nNeed 2 wood"},
        {"BEDROLL", "Needs a roof. Move it within two tiles of a finished", nullptr},
        {"DINING TABLE", "Nothing supports its roof. Finish a Shelter,", nullptr},
        {"WOODEN GATE", "Condition  100%\nPerimeter defense ready", "DEFENSE READY\n100% condition"},
        {"RESEARCH TABLE", "Table ready for discovery\n14 Insight available", "OPEN RESEARCH\nChoose a discovery"},
        {"CLAN TOWN HALL", "Tap ACCOUNT, then CLAN.", nullptr},
    };
    for (int i = 0; i < BuildingKindCount; ++i)
    {
        const auto kind = static_cast<BuildingKind>(i);
        ASSERT_TRUE(cards[i].Name) << "What does the card of a " << BuildingSystem::DisplayName(kind)
                                   << " say? Add its row above.";
        Build(kind, {22 + 3 * (i % 6), 24 + 3 * (i / 6)});
    }
    Record.Buildings[static_cast<int>(GuardTower)]->Condition = 41.5f;
    Record.Buildings[static_cast<int>(SpikeTrap)]->Condition = 98.6f;
    Record.Buildings[static_cast<int>(Well)]->WellPaused = true;
    // Of what once carried it nothing is left.
    const BuildingSaveData& table = *Record.Buildings[static_cast<int>(DiningTable)];
    Record.RoofZoneIds = {WorldGrid::ToTileId({table.X, table.Z})};
    Record.Wood = 1;
    Record.Water = 7;
    Record.FarmAutoReplant = false;
    VantrethHud& hud = OpenHud();
    const auto look = [&](BuildingKind kind) {
        hud.SelectBuilding(&Building(static_cast<std::size_t>(kind)));
        Frames(2);
    };
    for (int i = 0; i < BuildingKindCount; ++i)
    {
        look(static_cast<BuildingKind>(i));
        ExpectToSee(cards[i].Name);
        ExpectToSee(cards[i].Details);
        if (cards[i].Action) ExpectToSee(cards[i].Action);
        else
            EXPECT_EQ(std::ranges::count_if(
                          Texts(), [](const auto& text) { return text.Text.find("\nSelect") != std::string::npos; }),
                      0)
                << "nothing can be done with it";
    }

    // What has lost its system says where it stands.
    Game->Warmth = nullptr;
    Game->Hydration = nullptr;
    Game->Services = nullptr;
    Game->Agriculture = nullptr;
    Game->Extraction = nullptr;
    for (const BuildingKind kind : {Hearth, Well, Kitchen, Clinic, Farm, LumberCamp, Quarry})
    {
        look(kind);
        ExpectToSee("Position  ");
    }
}

TEST_F(HudCardsTest, AGateThatLeadsNowhereSaysSo)
{
    struct Case
    {
        const char* Where;
        // Around the gate, from the north-west: a wall, a planned one, a tower, or open land.
        const char* Around[3];
        bool LeadsNowhere;
        GridPosition Place;
    };
    const Case cases[] = {
        {"in a line", {"...", "#G#", "..."}, false, {22, 24}},
        {"in a corner", {"...", ".G#", ".#."}, true, {26, 24}},
        {"in a corner, with a house across", {"...", "#G.", "#T."}, true, {30, 24}},
        {"before a tower", {".T.", "#G#", "..."}, true, {34, 24}},
        {"where the wall bends", {"..#", "#G.", ".#."}, false, {22, 28}},
        {"where the wall will bend", {"..p", "#G.", ".#."}, false, {26, 28}},
        {"where the wall runs diagonally", {"#..", ".G.", "..#"}, false, {30, 28}},
        {"before a planned wall", {".p.", "#G#", "..."}, false, {34, 28}},
        {"alone", {"...", ".G.", "..."}, false, {38, 24}},
    };
    std::vector<std::size_t> gates;
    for (const Case& row : cases)
        for (int i = 0; i < 9; ++i)
        {
            const GridPosition tile{row.Place.X - 1 + i % 3, row.Place.Z + 1 - i / 3};
            const char what = row.Around[i / 3][i % 3];
            if (what == '.') continue;
            if (what == 'G') gates.push_back(Record.Buildings.size());
            BuildingSaveData& building = Build(what == 'G' ? WoodenGate : what == 'T' ? GuardTower : WoodenWall, tile);
            if (what != 'p') continue;
            building.ConstructionStartedUnix = 1;
            building.ConstructionComplete = false;
        }
    VantrethHud& hud = OpenHud();
    for (std::size_t i = 0; i < gates.size(); ++i)
    {
        SCOPED_TRACE(cases[i].Where);
        hud.SelectBuilding(&Building(gates[i]));
        Frames(2);
        ExpectToSee(cases[i].LeadsNowhere ? "Leads nowhere. Move it along the wall." : "Perimeter defense ready");
        EXPECT_EQ(Sees("DEFENSE READY"), !cases[i].LeadsNowhere);
    }

    // What is broken is repaired first.
    Data(gates[1]).Condition = 40;
    hud.SelectBuilding(&Building(gates[1]));
    Frames(2);
    ExpectToSee("REPAIR DEFENSE\n");
}

// On an island, or behind a wall without a gate.
TEST_F(HudCardsTest, WhatNobodyReachesSaysSo)
{
    Build(Kitchen, {30, 26});
    VantrethHud& hud = OpenHud();
    Game->Inventory->Add(ResourceKind::Wood, 100, true);
    Game->Buildings->Select(Shelter);
    WorldTile* tile = Game->World->GetTile({24, 24});
    Vector3 position = tile->Object().Position();
    ASSERT_TRUE(Game->Buildings->TryPlaceFlexible(tile, position, tile, position, said)) << said;
    hud.SelectBuilding(Game->Buildings->PlacedBuildings().back());
    Frames(2);
    ExpectToSee("Awaiting a builder");

    CloseAround(tile->Grid());
    Play(1);
    ExpectToSee("Nobody can reach it now");

    hud.SelectBuilding(&Building(0));
    Play(1);
    EXPECT_FALSE(Sees("Nobody can reach it now"));
    CloseAround({30, 26});
    Play(1);
    ExpectToSee("Nobody can reach it now\n");
}

TEST_F(HudCardsTest, WhatNobodyBuildsSaysSo)
{
    Build(Stockpile, {30, 26});
    Build(Bedroll, {32, 26});
    BuildingSaveData& plan = Build(Shelter, {34, 30});
    plan.ConstructionStartedUnix = 1;
    plan.ConstructionComplete = false;
    Record.Wood = 20;
    VantrethHud& hud = OpenHud();
    Play(4);
    const auto expect = [&](const char* ofPlan, const char* ofRoof) {
        hud.SelectBuilding(&Building(2));
        Frames(2);
        ExpectToSee(ofPlan);
        hud.SelectBuilding(&Building(1));
        Frames(2);
        ExpectToSee(ofRoof);
    };
    const auto turn = [this](std::size_t resident) {
        Resident(resident).CycleJobPriority(ResidentJobKind::Construction);
    };
    turn(0);
    expect("Awaiting a builder", "Free residents will build its roof.");
    turn(1);
    expect("\nBUILD is off in everybody's routine", "Its roof waits: BUILD is off in everybody's routine.");

    // Whoever is sent there builds all the same.
    ASSERT_TRUE(Resident(0).TryAssignConstruction(&Building(2), said)) << said;
    ASSERT_TRUE(Resident(1).TryAssignRoofPlan(Building(1).Tile, said)) << said;
    expect("\nAda", "Free residents will build its roof.");
}

TEST_F(HudCardsTest, AResearchTableOffersNoDiscoveryAfterTheLastOne)
{
    Build(ResearchTable, {30, 26});
    Record.ResearchCompletedMask = 0b111111;
    OpenHud().SelectBuilding(&Building(0));
    Frames(2);
    ExpectToSee("Nothing is left to discover\n");
    ExpectToSee("OPEN RESEARCH\nSee all discoveries");
}

TEST_F(HudCardsTest, ABuildingIsRemovedByASecondTapOnItsOwnCard)
{
    for (int i = 0; i < 3; ++i) Build(Shelter, {24 + 3 * i, 26});
    VantrethHud& hud = OpenHud();
    Touch("TIME");
    Touch("TIME");
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    Touch("DEMOLISH\n50%");
    EXPECT_EQ(said, "Tap Confirm Demolish within 5 seconds. This cannot be undone.");
    ExpectToSee("CONFIRM DEMOLISH\nTap again now");
    Play(5);
    ExpectToSee("DEMOLISH\n50% refund");
    EXPECT_EQ(Time::Scale(), 0) << "the player's clock runs on in a colony that is paused";

    Touch("DEMOLISH\n50%");
    hud.SelectBuilding(&Building(1));
    Play(0.3);
    Touch("DEMOLISH\n50%");
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 3u) << "asked for another one";
    Touch("CONFIRM DEMOLISH");
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 2u);
    EXPECT_FALSE(hud.SelectedBuilding());

    hud.SelectBuilding(&Building(0));
    Play(0.3);
    const Rect button = Find("DEMOLISH")->Control;
    for (int i = 0; i < 2; ++i) Tap({button.X + 20, button.Y + 20});
    Play(0.3);
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 2u) << "a double tap is no second thought";
}

TEST_F(HudCardsTest, AMovedBuildingKeepsItsCard)
{
    Build(Shelter, {30, 26});
    Build(Stockpile, {26, 26});
    VantrethHud& hud = OpenHud();
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    Touch("MOVE\n");
    EXPECT_FALSE(Sees("MANAGE HOMES"));
    ExpectToSee("MOVING SHELTER\n");
    Tap({640, 300});
    Play(0.3);
    EXPECT_FALSE(Game->Buildings->MovingBuilding());
    EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
    ExpectToSee("MANAGE HOMES");
}

TEST_F(HudCardsTest, WhoeverMovesOrRemovesABuildingSeesTheTown)
{
    Build(Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    const auto look = [&] {
        hud.SelectBuilding(&Building(0));
        Game->Inspection->FocusCameraOn(&Building(0).Object(), "Shelter");
        Play(2);
        ASSERT_TRUE(Game->CameraController->IsInspectionViewActive());
    };
    look();
    Touch("MOVE\n");
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive());
    Game->Buildings->Cancel();

    look();
    Touch("DEMOLISH");
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive()) << "it stands yet";
    Touch("CONFIRM DEMOLISH");
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive());
}

TEST_F(HudCardsTest, ThePageOfHomesLeadsBackToTheHouse)
{
    Build(Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    // Out of sight.
    for (SettlerAgent* resident : Game->Settlers()) Stand(*resident, {50, 50});
    for (const bool isClose : {false, true})
    {
        hud.SelectBuilding(&Building(0));
        if (isClose) Game->Inspection->FocusCameraOn(&Building(0).Object(), "Shelter");
        Play(2);
        const Vector3 before = Game->CameraController->Object().Position();
        Touch("MANAGE HOMES");
        ExpectToSee("ASSIGNING ADA");
        Touch("NEXT RESIDENT");
        ExpectToSee("ASSIGNING ROWAN");
        Touch("NEXT RESIDENT");
        ExpectToSee("ASSIGNING ADA");
        Touch("CLOSE");
        Play(1);
        EXPECT_FALSE(hud.SelectedSettler());
        EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
        EXPECT_LT(glm::distance(Game->CameraController->Object().Position(), before), 0.01f);
        ExpectToSee("MANAGE HOMES");
    }
    Touch("MANAGE HOMES");
    Touch("VIEW HOME");
    EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
    EXPECT_EQ(said, "Ada's home is selected.");
}

TEST_F(HudCardsTest, BadgesMakeRoomForACard)
{
    VantrethHud& hud = OpenHud();
    std::string message;
    ASSERT_TRUE(Game->Store->TrySimulatePurchase("boost_frontier", message)) << message;
    Play(0.3);
    EXPECT_GT(Find("FRONTIER WARD")->Box.X, 640);
    hud.SelectSettler(&Resident(0));
    Play(0.3);
    EXPECT_LT(Find("FRONTIER WARD")->Box.X, 640);
}

TEST_F(HudCardsTest, WhoeverIsHurtOrColdGetsWhatHelps)
{
    Build(Shelter, {30, 26});
    Record.Food = 1;
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    ada.Record.Health = 30;
    hud.SelectSettler(&ada);
    Play(0.3);
    ExpectToSee("HEALTH 30%");
    ExpectToSee("NEEDS 2 FOOD\nFor shelter recovery");
    SetStock(ResourceKind::Food, 5);
    Play(0.3);
    Touch("REST IN BED\n2 food - +18 health");
    EXPECT_EQ(Stock(ResourceKind::Food), 3);

    ada.Record.Health = 100;
    ada.Record.Warmth = 30;
    Play(0.3);
    ExpectToSee("ADA IS COLD  -  REST IN SHELTER BELOW");
    Touch("REST IN SHELTER\nWarmth 30% - Recover");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_NE(said, "");
}

TEST_F(HudCardsTest, WhoeverNeedsABedIsToldOnce)
{
    // More than one hearth needs, so that a home can be assigned.
    for (int i = 0; i < 5; ++i) Build(Stockpile, {22 + 3 * i, 26});
    VantrethHud& hud = OpenHud();
    Resident(0).Record.Health = 60;
    // With a duty six buttons fill their rows, and a seventh needs another one.
    Resident(0).SetWorkFocus(SettlerWorkFocus::Wood);
    hud.SelectSettler(&Resident(0));
    Play(0.3);
    ExpectToSee("NEEDS A HOME");
    EXPECT_FALSE(Sees("NEEDS A BED"));
    const auto cardHeight = [&] {
        return hud.Find<HudDisclosure>()->Find(HudControl::ResidentPanel)->ResolvedHeight();
    };
    const float height = cardHeight();

    VantrethSaveData workshop;
    workshop.CraftedMedicinePacks = 1;
    Game->Production->Configure(*Game, workshop);
    Play(0.3);
    ExpectToSee("NEEDS A HOME");
    ExpectToSee("FIRST AID");
    EXPECT_GT(cardHeight(), height);
}

TEST_F(HudCardsTest, AQuarrelTakesThePlaceOfTalkUntilItIsMended)
{
    Build(Stockpile, {22, 26});
    VantrethHud& hud = OpenHud();
    Resident(0).SetWorkFocus(SettlerWorkFocus::Wood);
    LetQuarrel(Resident(0), Resident(1));
    hud.SelectSettler(&Resident(0));
    SettlerState::Of(Resident(1)).NextSocialTime = Time::Scaled() + 42;
    Play(0.3);
    ExpectToSee("QUARREL: ROWAN\nReady in 42s");
    EXPECT_THROW(Press("QUARREL"), std::exception);
    SettlerState::Of(Resident(1)).NextSocialTime = 0;
    Play(0.3);
    Touch("QUARREL: ROWAN\nTap to mend");
    EXPECT_EQ(Game->Relationships->GetOpponent(Resident(0)), nullptr);
    Play(0.3);
    ExpectToSee("TALK IN ");
}

TEST_F(HudCardsTest, ADoubleTapMendsAQuarrelAndChoosesNoOtherCompany)
{
    VantrethHud& hud = OpenHud();
    for (const char* name : {"Mira", "Finn"}) Welcome(name, {32, 32});
    LetQuarrel(Resident(0), Resident(1));
    hud.SelectSettler(&Resident(0));
    Play(0.3);
    Touch("JOBS & MORE");
    const Point button = FindControl("MEND WITH ROWAN").value();
    const auto tapTwice = [&] {
        for (int i = 0; i < 2; ++i) Tap(button);
        Play(SecondsBetweenPresses);
    };
    tapTwice();
    EXPECT_EQ(Game->Relationships->ActiveConflictCount(), 0);
    ExpectToSee("SOCIAL: ROWAN");
    tapTwice();
    ExpectToSee("SOCIAL: FINN");
}

TEST_F(HudCardsTest, ATaskLeadsAFounderBackFromOtherCompany)
{
    Record.QuestStage = 3;
    VantrethHud& hud = OpenHud();
    const SettlerAgent& mira = Welcome("Mira", {32, 32});
    hud.SelectSettler(&Resident(0));
    Play(0.3);
    Touch("TASKS\n");
    ExpectToSee("use Talk or Give Food");
    Touch("JOBS & MORE");
    Touch("SOCIAL: ROWAN");
    const char* advice = "In Ada's Jobs & More, tap that name until it says Rowan.";
    ExpectToSee(advice);
    Touch("BACK TO BASIC");
    Touch("CHOOSE COMPANY");
    EXPECT_TRUE(said.ends_with(advice)) << said;
    Touch("TASKS\n");

    // A quarrel gives the same button another word.
    LetQuarrel(Resident(0), mira);
    Play(0.3);
    for (const char* button : {"MEND WITH MIRA", "SOCIAL: MIRA"})
    {
        ExpectToSee(advice);
        Touch(button);
    }
    ExpectToSee("SOCIAL: ROWAN");
    ExpectToSee("use Talk or Give Food");
}

TEST_F(HudCardsTest, NobodyIsSentToPayForRoomWhereOnlyTheWayIsMissing)
{
    Build(Stockpile, {30, 26});
    VantrethHud& hud = OpenHud();
    Resident(0).Record.CarriedResourceAmount = 3;
    SettlerState::Of(Resident(0)).Resource.Failure = DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path;
    // With room, in full stores while food is short, and beside a heap.
    for (const auto& [food, wood] : {std::pair(12, 0), std::pair(0, 500), std::pair(12, 5000)})
    {
        SetStock(ResourceKind::Food, food);
        SetStock(ResourceKind::Wood, wood);
        hud.SelectSettler(&Resident(0));
        Play(3);
        Game->Inspection->FocusCameraOn(&Resident(0));
        Play(1);
        Touch("DELIVERY BLOCKED");
        EXPECT_FALSE(hud.IsOpen(HudOverlay::Stockpile));
        EXPECT_FALSE(Game->CameraController->IsInspectionViewActive()) << "it would clear the walls away";
        EXPECT_EQ(said, "No way to the Stockpile: open a gate or path.") << wood;
    }
    SetStock(ResourceKind::Wood, 0);
    SettlerState::Of(Resident(0)).Resource.Failure = DeliveryFailureKind::Stockpile_Filter_Blocks_This_Resource;
    Play(0.3);
    Touch("DELIVERY BLOCKED");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Stockpile));
    EXPECT_EQ(said, "No Stockpile accepts this resource.");
}

TEST_F(HudCardsTest, DutiesWaitForTheirBuildingAndForHealth)
{
    for (int i = 0; i < 5; ++i) Build(Stockpile, {22 + 3 * i, 26});
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    hud.SelectSettler(&ada);
    Play(0.3);
    Touch("JOBS & MORE");
    Touch("STONE DUTY\n");
    EXPECT_EQ(said, "Ada will keep gathering stone and take happiness breaks.");
    EXPECT_EQ(ada.WorkFocus(), SettlerWorkFocus::Stone);
    Touch("BACK TO BASIC");
    ExpectToSee("STOP STONE DUTY");
    Touch("JOBS & MORE");
    EXPECT_THROW(Press("FARM DUTY LOCKED"), std::exception);

    SetStock(ResourceKind::Wood, 1000);
    ada.Record.CarriedResourceAmount = 4;
    ada.SetUpdating(true);
    Play(3);
    ada.SetUpdating(false);
    Touch("WOOD DUTY\n");
    EXPECT_EQ(ada.WorkFocus(), SettlerWorkFocus::Wood);
    EXPECT_EQ(said, "Ada holds 4 wood, and storage is full. Tap STORAGE to make room.");
    Touch("STONE DUTY\n");

    ada.Record.Health = 20;
    Touch("WOOD DUTY\n");
    EXPECT_EQ(ada.WorkFocus(), SettlerWorkFocus::Stone);
    EXPECT_EQ(said, ada.UnsafeWorkReason(false));
    Touch("STOP DUTY\n");
    EXPECT_EQ(ada.WorkFocus(), SettlerWorkFocus::None) << "stopping is never refused";
    ExpectToSee("FREE WORK\n");

    Touch("NEXT");
    EXPECT_EQ(hud.SelectedSettler(), &Resident(1));
    ExpectToSee("JOBS & MORE");
}
}
}
