#include "engine/text/Text.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/support/PlayedPages.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

// The pages from which the player runs the economy: rations, crops, the workshop and discoveries.
namespace Vantreth
{
namespace
{
struct EconomyPagesTest : testing::Test, PlayedPages
{};

TEST_F(EconomyPagesTest, OneRationPolicyHoldsAndThePageStays)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::Welfare);
    Play(0.3);
    EXPECT_FALSE(hud.SelectedSettler());
    EXPECT_EQ(Count("ACTIVE POLICY"), 1);

    Touch("SET RATION POLICY", 2);
    EXPECT_EQ(Game->Welfare->CurrentDefinition().Policy, RationPolicy::Strict);
    EXPECT_EQ(said, "Strict Rations are now in effect for every resident.");
    EXPECT_EQ(Count("ACTIVE POLICY"), 1);
    EXPECT_EQ(Count("SET RATION POLICY"), 2);
    EXPECT_TRUE(Sees("2 residents"));
    Touch("CLOSE");
    EXPECT_FALSE(hud.IsAnyPageOpen());
}

TEST_F(EconomyPagesTest, ThePageFollowsTheMood)
{
    OpenHud().Open(HudOverlay::Welfare);
    for (const auto& [need, morale] : {std::pair(100.0f, "MORALE INSPIRED  •  95%  •  +10% work pace"),
                                       {60.0f, "MORALE STEADY  •  57%  •  normal work pace"},
                                       {10.0f, "MORALE CRITICAL  •  10%  •  -18% work pace"}})
    {
        for (SettlerAgent* resident : Game->Settlers())
        {
            resident->SetUpdating(false);
            SettlerSaveData& r = resident->Record;
            r.Happiness = r.Health = r.Hunger = r.Thirst = r.Warmth = r.Trust = r.Comfort = r.SocialNeed = r.Safety =
                need;
        }
        Play(0.3);
        EXPECT_TRUE(Sees(morale)) << morale;
    }
    EXPECT_TRUE(Sees("2 need care"));
}

TEST_F(EconomyPagesTest, CropsAreChosenAndQueuedOnAPageThatStays)
{
    Build(BuildingKind::Farm, {30, 26});
    Record.Food = Record.Water = 50;
    Record.FarmAutoReplant = false;
    VantrethHud& hud = OpenHud();
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    Touch("MANAGE CROPS");
    EXPECT_FALSE(hud.SelectedBuilding());
    EXPECT_TRUE(Sees("1 farm plot  -  "));
    EXPECT_TRUE(Sees("1 fallow"));
    EXPECT_TRUE(Sees("QUEUE FALLOW PLOTS"));
    EXPECT_TRUE(Sees("Ripens soonest: quick food for a young colony."));

    Touch("SELECT / QUEUE CROP", 1);
    EXPECT_EQ(Game->Agriculture->CurrentCrop(), CropKind::Grain);
    EXPECT_TRUE(Sees("PREFERRED • ")) << "nothing is fallow any more";
    EXPECT_THROW(Press("PREFERRED"), std::exception);
    Touch("AUTO-REPLANT\nOFF");
    EXPECT_TRUE(Sees("AUTO-REPLANT\nON"));
    EXPECT_TRUE(Game->Agriculture->AutoReplant());

    std::string message;
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    Play(0.3);
    EXPECT_TRUE(Sees("Build a Farm Plot on grass or fertile soil."));
    EXPECT_THROW(Press("SELECT / QUEUE CROP"), std::exception);
    Touch("CLOSE");
    hud.Open(HudOverlay::Agriculture);
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_EQ(said, "Build and select a Farm Plot to manage crops.");
}

TEST_F(EconomyPagesTest, TheWorkshopTakesProjectsUntilItsQueueIsFull)
{
    Build(BuildingKind::Workshop, {30, 26});
    Record.Wood = 48;
    Record.ResearchCompletedMask = 1 << static_cast<int>(ResearchId::BloomeryMethods);
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Stone, 0);
    SetStock(ResourceKind::Iron, 0);
    for (int i = 1; i <= ProductionSystem::MaximumQueuedProjects; ++i)
    {
        hud.SelectBuilding(&Building(0));
        Play(0.3);
        Touch("OPEN WORKSHOP");
        EXPECT_TRUE(Sees("2 iron ingots for tools"));
        EXPECT_TRUE(Sees("NEEDS 6 STONE"));
        EXPECT_TRUE(Sees("NEEDS 4 WOOD + 1 IRON"));
        Touch("RESERVE PROJECT");
        EXPECT_EQ(Game->Production->QueueCount(), i);
        EXPECT_FALSE(hud.IsAnyPageOpen());
    }
    EXPECT_EQ(Stock(ResourceKind::Wood), 0);

    hud.Open(HudOverlay::Production);
    Play(0.3);
    EXPECT_TRUE(Sees("QUEUE 6 / 6"));
    EXPECT_EQ(Count("QUEUE FULL"), 6);
    EXPECT_TRUE(Sees("RESEARCH TRAIL LOGISTICS")) << "what is missing first";
    std::string message;
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    Play(0.3);
    EXPECT_EQ(Count("BUILD A WORKSHOP"), 6);
    EXPECT_TRUE(Sees("RESEARCH TRAIL LOGISTICS"));
    Touch("CLOSE");
    hud.Open(HudOverlay::Production);
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_EQ(said, "Build and select a Workshop to use production.");
}

TEST_F(EconomyPagesTest, OverAPageOnlyThoseBuildingsAreToldThatChangeMore)
{
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 100);
    SetStock(ResourceKind::Stone, 100);
    const auto finish = [&](BuildingKind kind, GridPosition tile) {
        said.clear();
        PlacedBuilding& plan = Plan(*Game->Buildings, kind, tile);
        std::string message;
        bool isComplete = false;
        Game->Buildings->TryAssignConstruction(&plan, &Resident(0), message);
        while (!isComplete && Game->Buildings->ContributeConstruction(&plan, &Resident(0), 1000, isComplete))
        {}
        return said.find(" completed the ") != std::string::npos;
    };
    EXPECT_TRUE(finish(BuildingKind::WoodenWall, {24, 26}));
    hud.Open(HudOverlay::ResidentRoster);
    EXPECT_FALSE(finish(BuildingKind::WoodenWall, {26, 26}));
    EXPECT_TRUE(finish(BuildingKind::Shelter, {30, 26})) << "somebody moves in";
}

TEST_F(EconomyPagesTest, WhatTheWorkshopMakesIsToldUnlessAPageIsOpen)
{
    Build(BuildingKind::Workshop, {30, 26});
    Record.Wood = 100;
    VantrethHud& hud = OpenHud();
    Resident(0).SetWorkFocus(SettlerWorkFocus::Industry);
    for (const bool isReading : {false, true})
    {
        std::string message;
        ASSERT_TRUE(Game->Production->TryQueue(0, message)) << message;
        if (isReading) hud.Open(HudOverlay::ResidentRoster);
        bool isTold = false;
        for (int seconds = 0; seconds < 120 && Game->Production->QueueCount() > 0; ++seconds)
        {
            // Somebody reads an answer.
            hud.ShowToast("Ada is here.");
            Play(1);
            isTold = said.ends_with(" completed Timber Parts.");
        }
        EXPECT_EQ(Game->Production->QueueCount(), 0);
        EXPECT_NE(isTold, isReading) << said;
    }
}

TEST_F(EconomyPagesTest, ADiscoveryIsStartedFromTheResourceBar)
{
    Record.ResearchInsight = 30;
    VantrethHud& hud = OpenHud();
    Touch("RESEARCH\n30 insight");
    EXPECT_EQ(Count("Build a Research Table"), 7) << "whatever else is missing";
    EXPECT_THROW(Press("START PROJECT"), std::exception);

    Vantreth::Build(*Game->Buildings, BuildingKind::ResearchTable, {30, 26});
    Play(0.3);
    EXPECT_TRUE(Sees("RESEARCH READY\n30 insight"));
    EXPECT_TRUE(Sees("Requires Hearthkeeping"));
    Touch("START PROJECT - 10 INSIGHT");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_EQ(Game->Research->Insight(), 20);
    EXPECT_TRUE(Sees("%\nHearthkeeping"));

    Touch("%\nHearthkeeping");
    EXPECT_TRUE(Sees("RESEARCHING - "));
    EXPECT_TRUE(Sees("IN PROGRESS - "));
    EXPECT_THROW(Press("RESEARCHING"), std::exception);
}

TEST_F(EconomyPagesTest, TheKitchenCooksByTouchAndFeedsEverybody)
{
    Build(BuildingKind::Kitchen, {30, 26});
    Record.KitchenPreparedServings = {1};
    // Nobody can begin a batch.
    Record.Food = 0;
    VantrethHud& hud = OpenHud();
    for (SettlerAgent* resident : Game->Settlers()) resident->SetUpdating(false);
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    Touch("OPEN KITCHEN");
    EXPECT_FALSE(hud.SelectedBuilding());
    EXPECT_TRUE(Sees("MENU  ROOT STEW"));
    EXPECT_TRUE(Sees("NEEDS 2 PREPARED SERVINGS\n1 in pantry"));
    EXPECT_THROW(Press("NEEDS 2"), std::exception);

    Touch("MENU  ROOT STEW");
    EXPECT_EQ(Game->Welfare->CurrentMenuIndex(), 1);
    EXPECT_FALSE(Sees("MENU  ROOT STEW"));
    Touch("PAUSE COOKING");
    EXPECT_TRUE(Sees("RESUME COOKING\nPantry remains available"));
    Touch("PANTRY TARGET  12");
    EXPECT_TRUE(Sees("PANTRY TARGET  20\n1 prepared"));
    EXPECT_EQ(said, "Kitchen pantry target set to 20 servings.");
    Touch("CLOSE");

    End();
    Record.KitchenPreparedServings = {3};
    OpenHud().OpenServices();
    for (SettlerAgent* resident : Game->Settlers()) resident->SetUpdating(false);
    Play(0.3);
    Touch("HOST COMMUNAL SUPPER\n2 prepared servings");
    EXPECT_EQ(Game->Services->SuppersHosted(), 1);
    EXPECT_EQ(Game->Cooking->TotalPreparedServings(), 1);
    EXPECT_TRUE(Sees("KITCHEN RECOVERING\n"));

    std::string message;
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    Play(0.3);
    EXPECT_EQ(Count("BUILD A COMMUNITY KITCHEN"), 4);
    EXPECT_TRUE(Sees("PANTRY TARGET LOCKED"));
}

TEST_F(EconomyPagesTest, WhoeverTapsTwiceTreatsOnePatient)
{
    Build(BuildingKind::Clinic, {30, 26});
    Build(BuildingKind::Kitchen, {26, 26});
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Food, 10);
    Game->Production->GrantCrafted(CraftRecipeId::MedicinePack, 2);
    for (SettlerAgent* resident : Game->Settlers())
    {
        resident->SetUpdating(false);
        resident->Record.Health = 40;
    }
    hud.OpenServices();
    Play(0.3);
    const auto tapTwice = [this](std::string_view caption) {
        const Point button = *FindControl(caption);
        for (int i = 0; i < 2; ++i)
        {
            Tap(button);
            Play(0.3);
        }
        Play(0.3);
    };
    tapTwice("USE MEDICINE PACK");
    EXPECT_EQ(Game->Production->CraftedCount(CraftRecipeId::MedicinePack), 1);
    tapTwice("SUPPORTED REST");
    EXPECT_EQ(Stock(ResourceKind::Food), 8);
    const int target = Game->Cooking->TargetServings();
    Touch("PANTRY TARGET");
    const int next = Game->Cooking->TargetServings();
    tapTwice("PANTRY TARGET");
    EXPECT_NE(next, target);
    EXPECT_NE(Game->Cooking->TargetServings(), next) << "it steps on with each tap";
}

TEST_F(EconomyPagesTest, TheClinicTreatsWhoeverNeedsItMost)
{
    VantrethHud& hud = OpenHud();
    for (SettlerAgent* resident : Game->Settlers())
    {
        resident->SetUpdating(false);
        resident->Record.Health = 100;
    }
    hud.OpenServices();
    Play(0.3);
    EXPECT_TRUE(Sees("Build a Field Clinic to unlock treatment and safer recovery."));
    EXPECT_TRUE(Sees("ALL RESIDENTS HEALTHY"));

    Vantreth::Build(*Game->Buildings, BuildingKind::Clinic, {30, 26});
    SettlerAgent& patient = Resident(1);
    patient.Record.Health = 40;
    SetStock(ResourceKind::Food, 1);
    Play(0.3);
    EXPECT_TRUE(Sees("Priority patient: " + patient.DisplayName()));
    EXPECT_TRUE(Sees("CRAFT A MEDICINE PACK"));
    EXPECT_THROW(Press("SUPPORTED REST"), std::exception) << "one food is not enough";
    SetStock(ResourceKind::Food, 2);
    Play(0.3);
    Touch("SUPPORTED REST  -  2 FOOD");
    EXPECT_EQ(Stock(ResourceKind::Food), 0);
    EXPECT_GT(patient.Health(), 40);

    patient.Record.Illness = IllnessKind::Fever;
    patient.Record.IllnessSeverity = 50;
    Game->Production->GrantCrafted(CraftRecipeId::MedicinePack, 1);
    Play(0.3);
    EXPECT_TRUE(Sees("SUPPORTED SICK REST  -  2 FOOD\nReduce illness severity"));
    Touch("TREAT " + ToUpper(patient.IllnessName()) + "\nCure illness and restore health");
    EXPECT_FALSE(patient.IsIll());
    EXPECT_EQ(Game->Production->CraftedCount(CraftRecipeId::MedicinePack), 0);
}
}
}
