#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "tests/support/BootedColony.h"
#include "tests/support/OtherValues.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ColonyBootTest : testing::Test, BootedColony
{
    static std::string Trees(const VantrethGame& game)
    {
        std::string text;
        for (const auto& [id, node] : game.World->ActiveResourceNodes())
            text += std::to_string(id) + ":" + std::to_string(node->Remaining()) + " ";
        return text;
    }
};

TEST_F(ColonyBootTest, ANewColonyOpensIsSavedAndComesBackTheSame)
{
    VantrethGame& first = Open();
    ASSERT_TRUE(first.BootstrapComplete());
    EXPECT_EQ(first.Inventory->Get(ResourceKind::Embers), 25);
    EXPECT_EQ(first.World->UnlockRadius(), 7);
    EXPECT_FALSE(Files::Exists(Service::SavePath())) << "a burst of changes gives one save, two seconds later";
    Play(2.2);
    const auto record = Saved();
    ASSERT_TRUE(record);
    EXPECT_GE(record->Seed, 10000);
    EXPECT_LT(record->Seed, 999999);
    EXPECT_EQ(record->LastRaidDefenseMessage, "Player raids retired in v59.");
    const std::string trees = Trees(first);

    VantrethGame& second = Reopen();
    EXPECT_EQ(Trees(second), trees);
    Play(2.2);
    const auto again = Saved();
    const std::vector<std::string> expected = {"SaveSequence", "IntegrityHash", "LastSaveUnix"};
    std::vector<std::string> differences = Differences(*record, *again);
    // Day and night go on, and so do people's needs.
    std::erase(differences, "WorldTimeOfDay");
    std::erase(differences, "Settlers");
    // Nobody comes to a small colony within ten minutes of its opening.
    std::erase(differences, "NextVisitorUnix");
    EXPECT_EQ(differences, expected);
}

TEST_F(ColonyBootTest, WhatPlayChangesComesBack)
{
    const auto play = [](VantrethGame& game) {
        for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Gold})
            game.Inventory->Add(kind, 500, false);
        std::string message;
        game.World->TryExpand(*game.Inventory, message);
        game.World->MarkResourceDepleted(game.World->FindClosestAvailableResource(ResourceKind::Stone, {}));
        game.CameraController->Rotate(30);
    };
    EXPECT_EQ(Loses({"Wood", "Gold", "UnlockRadius", "DepletedResourceIds", "CameraYaw"}, play), "");
    EXPECT_EQ(Loses({"Gold", "Seed"}, play), "Seed was never changed. ");
}

TEST_F(ColonyBootTest, NoSavedNumberDoesHarm)
{
    for (const bool isLargest : {true, false})
    {
        VantrethSaveData colony = ColonyOfExtremes(isLargest);
        colony.Seed = isLargest ? std::numeric_limits<int>::max() : 1;
        colony.UnlockRadius = isLargest ? 128 : 1;
        colony.WorldSize = 60;
        for (int* stock : {&colony.Wood, &colony.Stone, &colony.Food, &colony.IronOre, &colony.Iron, &colony.Embers,
                           &colony.Water, &colony.Gold})
            *stock = std::max(0, *stock);
        colony.Settlers.resize(1);
        colony.SaveSequence = std::max<std::int64_t>(0, colony.SaveSequence);
        End();
        Enter(isLargest ? "largest" : "smallest");
        ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();

        VantrethGame& game = Open();
        ASSERT_TRUE(game.BootstrapComplete());
        for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone})
        {
            game.ReceiveGatheredResource(kind, 5, true);
            game.World->MarkResourceDepleted(game.World->FindClosestAvailableResource(kind, {}));
        }
        game.TryExpandTerritory();
        EXPECT_GT(game.World->PendingWoodRegrowth(), 0);
        Play(60);
        EXPECT_TRUE(game.SaveNow()) << Service::LastFailureReason();
        EXPECT_TRUE(Saved());
    }
}

TEST_F(ColonyBootTest, OlderColoniesGetWhatTheirVersionMeant)
{
    struct Case
    {
        int Version;
        int Water;
        int Gold;
        int Tigers;
    };
    for (const Case& expected : {Case{25, 18, 5, 4}, Case{37, 40, 5, 4}, Case{38, 40, 5, 1}, Case{59, 40, 90, 1}})
    {
        VantrethSaveData colony = Colony(12);
        colony.Water = 40;
        colony.Gold = 90;
        colony.TigersDefeatedLifetime = 1;
        colony.HostileWildlifeDefeatedLifetime = 4;
        End();
        Enter("colony of version " + std::to_string(expected.Version));
        Files::WriteText(Service::SavePath(), TextOfVersion(colony, expected.Version));

        VantrethGame& game = Open();
        SCOPED_TRACE(expected.Version);
        ASSERT_TRUE(game.BootstrapComplete());
        EXPECT_EQ(game.Inventory->Get(ResourceKind::Water), expected.Water);
        EXPECT_EQ(game.Inventory->Get(ResourceKind::Gold), expected.Gold);
        EXPECT_EQ(game.TigersDefeatedLifetime, expected.Tigers);
    }
}

TEST_F(ColonyBootTest, ColoniesOfTheFirstFormatGetTheirCounters)
{
    struct Case
    {
        int QuestStage;
        int WoodGathered;
        int StoneGathered;
    };
    for (const Case& expected : {Case{-1, 9, 5}, Case{0, 12, 5}, Case{1, 20, 5}, Case{2, 20, 12}, Case{3, 20, 15}})
    {
        VantrethSaveData colony = Colony(9);
        colony.Stone = 5;
        colony.WoodGatheredLifetime = colony.RabbitsHuntedLifetime = -3;
        colony.QuestStage = expected.QuestStage;
        colony.QuestProgress = 12;
        End();
        Enter("quest stage " + std::to_string(expected.QuestStage));
        Files::WriteText(Service::SavePath(), TextOfVersion(colony, 1));

        const VantrethGame& game = Open();
        EXPECT_EQ(game.WoodGatheredLifetime, expected.WoodGathered) << expected.QuestStage;
        EXPECT_EQ(game.StoneGatheredLifetime, expected.StoneGathered) << expected.QuestStage;
        EXPECT_EQ(game.RabbitsHuntedLifetime, 0);
    }
}

TEST_F(ColonyBootTest, SavesFollowChangesAndTimeAlsoWhilePaused)
{
    VantrethGame& game = Open();
    Play(3);
    const auto sequence = [] { return Saved()->SaveSequence; };
    const std::int64_t atStart = sequence();

    Time::SetScale(0);
    game.Inventory->Add(ResourceKind::Wood, 1, true);
    Play(1.5);
    game.Inventory->Add(ResourceKind::Wood, 1, true);
    Play(0.7);
    EXPECT_EQ(sequence(), atStart + 1) << "a later change does not move a save that is due";
    Play(46);
    const std::int64_t later = sequence();
    EXPECT_GE(later, atStart + 2) << "at least every 45 seconds";

    Application::SetFocused(false);
    EXPECT_EQ(sequence(), later + 1) << "before the event returns";
    Application::SetFocused(true);
    Application::WarnLowMemory();
    EXPECT_EQ(sequence(), later + 2);
}

TEST_F(ColonyBootTest, APlayerHearsThatTheColonyIsNotSaved)
{
    VantrethGame& game = Open();
    Play(3);
    int warnings = 0;
    game.Hud->Said.Subscribe(game, [&](const std::string& line) {
        warnings += line == "Your colony is not being saved. The disk is full.";
    });

    Files::SetWatcher(
        [](Files::Change, const std::string&, const std::string&) { throw FileError("The disk is full."); });
    game.RequestSave();
    Play(12);
    EXPECT_EQ(warnings, 1);
    Play(300);
    EXPECT_EQ(warnings, 2);

    Files::SetWatcher({});
    const std::int64_t before = Saved()->SaveSequence;
    Play(6);
    EXPECT_GT(Saved()->SaveSequence, before) << "nothing was dropped";
}

// The online client, a part of the tree that goes, leaves in the middle of a routine. Twice, as a second tap would.
Routine LeaveFromInside(VantrethGame* game, int* steps)
{
    game->ReturnToAccountLogin();
    game->ReturnToAccountLogin();
    ++*steps;
    co_await NextFrame();
    ++*steps;
}

TEST_F(ColonyBootTest, ASignOutFromInsideEndsInOneFreshRoot)
{
    VantrethGame& left = Open();
    const Handle<VantrethGame> old = &left;
    Play(3);
    int steps = 0;
    left.World->StartRoutine(LeaveFromInside(&left, &steps));
    Play(0.5);
    EXPECT_FALSE(old);
    EXPECT_EQ(steps, 1) << "what is gone does not go on";
    EXPECT_EQ(Scene::All<VantrethGame>(true).size(), 1u);
    EXPECT_EQ(Scene::All<Camera>(true).size(), 0u) << "the camera belonged to the colony that was left";
    VantrethGame* fresh = VantrethGame::Instance();
    ASSERT_TRUE(fresh);
    EXPECT_FALSE(fresh->BootstrapComplete());
    EXPECT_EQ(Scene::All<VantrethLoadingScreen>(true).size(), 1u);

    SmallColony::Boot(*fresh);
    Play(1);
    EXPECT_TRUE(fresh->BootstrapComplete());
    EXPECT_EQ(Scene::All<Camera>(true).size(), 1u);
}
}
}
