#include "game/society/story/QuestSystem.h"

#include "engine/sound/Sound.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/sound/SoundSynthesis.h"
#include "game/sound/VantrethAudio.h"
#include "tests/support/Loudness.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct QuestSystemTest : testing::Test, SmallColony
{
    QuestSystem& quests = Add<QuestSystem>(Game.Quests);

    void StartAt(int stage, int progress = 0)
    {
        VantrethSaveData record;
        record.QuestStage = stage;
        record.QuestProgress = progress;
        quests.Configure(Game, record);
        CompleteBoot();
    }
    int Stock(ResourceKind kind) const { return Game.Inventory->Get(kind); }
};
}

TEST_F(QuestSystemTest, EarlierWorkCountsAndEachTaskIsRewardedAndAnnounced)
{
    StartAt(0);
    const int wood = Stock(ResourceKind::Wood), stone = Stock(ResourceKind::Stone), food = Stock(ResourceKind::Food);
    AddBuilding(BuildingKind::Stockpile, {2, 0, 2});
    AddBuilding(BuildingKind::Shelter, {4, 0, 2});
    Game.WoodGatheredLifetime = 20;
    FounderBond() = 3.9f;
    quests.ReconcileProgress();

    EXPECT_EQ(quests.Stage(), 3);
    EXPECT_EQ(quests.Progress(), 3);
    EXPECT_EQ(quests.CurrentNumber(), 4);
    EXPECT_EQ(Stock(ResourceKind::Wood), wood + 12);
    EXPECT_EQ(Stock(ResourceKind::Stone), stone + 6);
    EXPECT_EQ(Stock(ResourceKind::Food), food + 4);
    EXPECT_TRUE(WantsSave());

    // Whoever reported it speaks first.
    Game.Hud->ShowToast("Shelter completed.");
    Toast();
    Frames(2);
    EXPECT_EQ(Toast(), "");
    for (const char* title : {"A Place for Supplies", "Wood Before Night", "A Roof Before Night"})
    {
        Play(4);
        EXPECT_EQ(Toast(), std::string("Quest complete: ") + title);
    }
    Play(4);
    EXPECT_EQ(Toast(), "");
}

TEST_F(QuestSystemTest, WhatNobodyCouldReadIsAnnouncedOnceMoreWithoutASound)
{
    Sound::OpenForReading(SoundSynthesis::SampleRate);
    VantrethAudio& audio = Add<VantrethAudio>(Game.Audio);
    while (audio.AmbienceLevel() > 0) audio.CycleAmbienceLevel();
    const auto isHeard = [] { return Loudest(Sound::Render(3 * SoundSynthesis::SampleRate)) > 0; };
    const auto interrupt = [&] {
        Game.Hud->ShowToast("Ada selected.");
        Toast();
        Play(4);
    };

    StartAt(0);
    AddBuilding(BuildingKind::Stockpile, {2, 0, 2});
    quests.ReconcileProgress();
    Play(0.5);
    EXPECT_EQ(Toast(), "Quest complete: A Place for Supplies");
    EXPECT_TRUE(isHeard());
    interrupt();
    EXPECT_EQ(Toast(), "Quest complete: A Place for Supplies");
    EXPECT_FALSE(isHeard());
    interrupt();
    EXPECT_EQ(Toast(), "") << "whoever taps on all the time has heard enough";

    Game.WoodGatheredLifetime = 20;
    quests.ReconcileProgress();
    Play(2);
    EXPECT_EQ(Toast(), "Quest complete: Wood Before Night");
    EXPECT_TRUE(isHeard());
    interrupt();
    EXPECT_EQ(Toast(), "") << "there was time to read it";
    End();
    Sound::Close();
}

TEST_F(QuestSystemTest, MeasuresNothingBeforeTheColonyIsOpen)
{
    VantrethSaveData record;
    record.QuestStage = 26;
    quests.Configure(Game, record);
    quests.ReconcileProgress();
    EXPECT_EQ(quests.Stage(), 26);
    // No beds for no residents is no home for everybody.
    CompleteBoot();
    quests.ReconcileProgress();
    EXPECT_EQ(quests.Stage(), 26);
}

TEST_F(QuestSystemTest, FamilyTasksFollowTheFamily)
{
    FamilySystem& family = Add<FamilySystem>(Game.Family);
    VantrethSaveData record;
    record.FamilyStage = FamilyLifeStage::Child;
    family.Configure(Game, record);
    StartAt(20);
    quests.ReconcileProgress();
    EXPECT_EQ(quests.Title(), "The Colony Endures");

    StartAt(38);
    quests.ReconcileProgress();
    EXPECT_EQ(quests.Stage(), 38);
    // The child has grown up: care that was missed can't be made up for.
    record.FamilyStage = FamilyLifeStage::Adult;
    family.Configure(Game, record);
    quests.ReconcileProgress();
    EXPECT_EQ(quests.Stage(), 39);
}

TEST_F(QuestSystemTest, FullStorageChangesTheTextAndNothingElse)
{
    EXPECT_TRUE(QuestSystem::ShouldOfferStorageRecovery(1, true, false, true));
    EXPECT_TRUE(QuestSystem::ShouldOfferStorageRecovery(5, true, true, false));
    EXPECT_FALSE(QuestSystem::ShouldOfferStorageRecovery(1, false, false, false));
    EXPECT_FALSE(QuestSystem::ShouldOfferStorageRecovery(2, true, false, false));
    EXPECT_EQ(QuestSystem::StorageRecoveryDescription(1),
              "Storage is full. Open the Stockpile below and upgrade it before cutting wood.");
}

TEST_F(QuestSystemTest, WhatAsksForTheFoundersBondTellsWhoKeepsOtherCompany)
{
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    SettlerAgent& rowan = AddResident("Rowan", {3, 0, 0});
    AddResident("Mira", {6, 0, 0});
    Add<ResidentRelationshipSystem>(Game.Relationships).Configure(Game, {});
    const auto toldIn = [this] {
        std::vector<int> tasks;
        for (int task = 0; task < QuestSystem::TotalCount(); ++task)
        {
            StartAt(task);
            if (quests.Description() != Quests()[static_cast<std::size_t>(task)].Description) tasks.push_back(task + 1);
        }
        return tasks;
    };
    EXPECT_EQ(toldIn(), std::vector<int>());
    rowan.SetSocialPartner("mira");
    EXPECT_EQ(toldIn(), std::vector({4, 5, 20, 21}));
    StartAt(3);
    EXPECT_EQ(quests.Description(), "Rowan now keeps Mira company, which doesn't count here. In Rowan's Jobs & More, "
                                    "tap that name until it says Ada.");

    FounderBond() = 60;
    EXPECT_EQ(toldIn(), std::vector({4, 5, 20})) << "they can become partners";
    FounderBond() = 0;
    ada.SetCaptured("AshVeil", 5);
    EXPECT_EQ(toldIn(), std::vector<int>()) << "nobody can choose who is away";
}

TEST_F(QuestSystemTest, TheEndOfTheStoryIsToldOnce)
{
    VantrethSaveData record;
    record.WellWaterLaborActions = 2;
    Add<ColonyHydrationSystem>(Game.Hydration).Configure(Game, record);
    StartAt(42);
    quests.ReconcileProgress();
    Play(0.5);
    EXPECT_EQ(Toast(), "Quest complete: Water Carried Home");
    Play(4);
    EXPECT_EQ(Toast(), "The First Light. The settlement has become a true frontier colony.");
    StartAt(43);
    quests.ReconcileProgress();
    Play(8);
    EXPECT_EQ(Toast(), "");
}

TEST_F(QuestSystemTest, TheStoryEnds)
{
    StartAt(900, -4);
    quests.ReconcileProgress();
    EXPECT_TRUE(quests.IsComplete());
    EXPECT_EQ(quests.CurrentNumber(), 43);
    EXPECT_EQ(quests.Title(), "The First Light");
    EXPECT_EQ(quests.Reward(), "Chapter complete");
    EXPECT_EQ(quests.Target(), 1);
    EXPECT_EQ(quests.Progress(), 0);
}
}
