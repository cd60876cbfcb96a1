#include "game/society/story/BeginnerTutorialSystem.h"

#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct BeginnerTutorialTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});

    BeginnerTutorialTest() { CompleteBoot(); }
};
}

TEST_F(BeginnerTutorialTest, WhoeverIsAheadOfTheLessonsFindsThemDone)
{
    BeginnerTutorialSystem& lessons = Teach(Lesson::Welcome);
    AddBuilding(BuildingKind::Stockpile, {2, 0, 2});
    AddBuilding(BuildingKind::Shelter, {4, 0, 2});
    Game.WoodGatheredLifetime = 2;
    lessons.NotifyDirectCareAction(&ada);
    lessons.NotifyTimeControlUsed();
    lessons.NotifyTasksOpened();
    // Before the introduction a selection teaches nothing.
    lessons.NotifyResidentSelected(&ada);
    Play(1);
    EXPECT_EQ(Game.CurrentLesson(), Lesson::Welcome);

    lessons.AcceptWelcome();
    EXPECT_EQ(Game.CurrentLesson(), Lesson::Introduction);
    EXPECT_FALSE(lessons.ContinueResidentIntroduction());
    lessons.NotifyResidentSelected(&ada);
    EXPECT_EQ(lessons.ActionLabel(), "CONTINUE");
    Toast();
    EXPECT_TRUE(lessons.ContinueResidentIntroduction());
    EXPECT_TRUE(lessons.IsComplete());
    EXPECT_EQ(Toast(), BeginnerTutorialSystem::CompletionMessage);
}

TEST_F(BeginnerTutorialTest, LessonsFollowTheColony)
{
    BeginnerTutorialSystem& lessons = Teach(Lesson::Storage);
    Play(1);
    EXPECT_EQ(lessons.Title(), "Build Basic Storage");
    AddBuilding(BuildingKind::Stockpile, {2, 0, 2});
    Play(1);
    EXPECT_EQ(lessons.Title(), "Give a Direct Work Order");
    Game.WoodGatheredLifetime = 1;
    Play(1);
    EXPECT_EQ(lessons.Progress(), 1);
    EXPECT_EQ(lessons.Target(), 2);
    EXPECT_EQ(lessons.CurrentNumber(), 4);
}

TEST_F(BeginnerTutorialTest, ComesBackAsItWasSaved)
{
    struct Case
    {
        int Version, Saved, FinishedBuildings, Expected;
    };
    for (const auto& [version, saved, finished, expected] :
         {Case{185, 5, 2, 5}, Case{185, 5, 3, 8}, Case{185, 99, 0, 8}, Case{185, -3, 0, 0}, Case{145, 5, 2, 0},
          Case{145, 5, 3, 8}})
    {
        Game.Buildings = nullptr;
        for (int i = 0; i < finished; ++i) AddBuilding(BuildingKind::Farm, {2.0f * static_cast<float>(i), 0, 2});
        VantrethSaveData record;
        record.Version = version;
        record.TutorialStage = saved;
        BeginnerTutorialSystem& lessons = Add<BeginnerTutorialSystem>(Game.Tutorial);
        lessons.Configure(Game, record);
        EXPECT_EQ(lessons.Stage(), expected) << version << " " << saved << " " << finished;
    }

    Game.Buildings = nullptr;
    BeginnerTutorialSystem& lessons = Teach(Lesson::Introduction);
    lessons.NotifyResidentSelected(&ada);
    VantrethSaveData record;
    lessons.Capture(record);
    EXPECT_TRUE(record.TutorialResidentIntroductionAcknowledged);
    // The same flag means nothing in another lesson.
    record.TutorialStage = 2;
    lessons.Configure(Game, record);
    EXPECT_FALSE(lessons.ResidentIntroductionAcknowledged());
}
}
