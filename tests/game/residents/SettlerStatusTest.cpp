/*
 * Checks what a resident tells about itself: the words for health, mood, tastes and activity, the
 * reasons for refusing orders, and the plan of the day. Most tests write values into the record or
 * the state and ask at once, without letting time pass, because these answers are worked out from
 * the current values when asked. Where several answers would fit, the expectations also fix which
 * one goes first. Captivity and expeditions matter throughout, since they decide what may be shown
 * or changed.
 */
#include "tests/game/residents/ResidentFixture.h"

namespace Vantreth
{
namespace
{
TEST_F(ResidentTest, WordsSayHowItFeels)
{
    SettlerAgent& ada = Settle("Ada");
    SettlerSaveData& record = ada.Record;
    // The rows sit close to the borders: 42 health is still serious and 42.5 is recovering; 34.9
    // severity is mild and 35 is not. At 42.5 health the fever is named rather than the injuries,
    // so illness goes first.
    const struct
    {
        float Health;
        float Severity;
        const char* Words;
    } conditions[] = {{100, 0, "Healthy"},         {42, 0, "Serious injuries"}, {42.5f, 0, "Recovering from injuries"},
                      {42.5f, 80, "Severe Fever"}, {70, 34.9f, "Mild Fever"},   {90, 35, "Sick - Fever"},
                      {20, 0, "Critical injuries"}};
    for (const auto& [health, severity, words] : conditions)
    {
        record.Health = health;
        // A severity of 0 stands for a row without illness.
        record.Illness = severity > 0 ? IllnessKind::Fever : IllnessKind::None;
        record.IllnessSeverity = severity;
        EXPECT_EQ(ada.HealthCondition(), words);
    }
    record.Illness = IllnessKind::None;

    // The 72.5 is shown as 72, not 73.
    record.Comfort = 82, record.SocialNeed = 72.5f, record.Safety = 17;
    EXPECT_EQ(ada.LifeQualitySummary(), "Comfort 82% At home  -  Social 72% Socially steady  -  Safety 17% Terrified");

    // Two reasons are given. Health still stands at 20 from the last row above, yet it is not
    // among them.
    EXPECT_EQ(ada.MoodReasonSummary(), "no shelter bed and feels unsafe");
    // Now cold, thirst, hunger and fear all apply, and cold takes the second place from fear.
    record.Warmth = record.Thirst = record.Hunger = 10;
    EXPECT_EQ(ada.MoodReasonSummary(), "no shelter bed and cold");
    // Goes through the fields by pointer, so that every value that may enter the mood is full.
    for (float* need : {&record.Happiness, &record.Health, &record.Hunger, &record.Thirst, &record.Energy,
                        &record.Warmth, &record.Trust, &record.Comfort, &record.SocialNeed, &record.Safety})
        *need = 100;
    EXPECT_FLOAT_EQ(ada.MoodScore(), 100);
    EXPECT_EQ(ada.MoodName(), "Inspired");
}

TEST_F(ResidentTest, ItsSeedGivesItsTastes)
{
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) { r.AppearanceSeed = 0; });
    EXPECT_EQ(ada.PreferenceSummary(), "Likes craft and invention  -  comfort food: mushroom broth");
    // Settles another resident with the given seed and asks Ada how well they would talk. Only the
    // seed differs between calls, so it alone decides the result.
    const auto with = [&](int seed) {
        return ada.ConversationCompatibility(&Settle("Other", [seed](SettlerSaveData& r) { r.AppearanceSeed = seed; }));
    };
    // The topics 1, 3 and 6.
    EXPECT_EQ(with(8), 1.35f);
    EXPECT_EQ(with(2), 1.08f);
    EXPECT_EQ(with(1), 0.94f);
}

TEST_F(ResidentTest, PassingActivitiesDoNotFlicker)
{
    SettlerAgent& ada = Settle("Ada");
    // A reference into the live state: assigning to it changes what she does at once.
    Activity& activity = StateOf(ada).CurrentActivity;
    // While she is paused she does not pick activities of her own, which would overwrite those set
    // here.
    StateOf(ada).Begin(ResidentPause::Kind::Talk, 1e9, {Doing::Talking, "Talking"});
    activity = {Doing::Chopping, "Chopping wood"};
    EXPECT_EQ(ada.PresentedActivity(), "Chopping wood");
    activity = {};
    // The empty activity is not shown yet; the last real one is held for a moment.
    EXPECT_EQ(ada.PresentedActivity(), "Chopping wood");
    Play(0.8);
    // After 0.8 seconds the old text still stands. Below, after 0.9 seconds, it has given way to
    // Waiting, so the hold ends between the two.
    EXPECT_EQ(ada.PresentedActivity(), "Chopping wood");
    activity = {Doing::Chopping, "Chopping wood"};
    EXPECT_EQ(ada.PresentedActivity(), "Chopping wood");
    activity = {};
    EXPECT_EQ(ada.PresentedActivity(), "Chopping wood") << "the time counts anew";
    Play(0.9);
    EXPECT_EQ(ada.PresentedActivity(), "Waiting");
    activity = {Doing::Mining, "Mining stone"};
    // A real activity is shown at once; only the change to an empty one is delayed.
    EXPECT_EQ(ada.PresentedActivity(), "Mining stone");
}

TEST_F(ResidentTest, WhoeverIsHurtOrAwayTakesNoOrders)
{
    // One below the 45 percent that hunting asks for, but enough for routine work.
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) { r.Health = 44; });
    EXPECT_TRUE(ada.CanAcceptRoutineWorkOrder());
    EXPECT_FALSE(ada.CanAcceptHuntOrder());
    EXPECT_EQ(ada.UnsafeWorkReason(true), "Ada needs care and at least 45% health before hunting.");
    ada.Record.Health = 25;
    EXPECT_FALSE(ada.CanAcceptRoutineWorkOrder());
    EXPECT_EQ(ada.WorkReadinessReason(), "Ada is too badly hurt for work and needs Rest in Bed or medical care.");

    ada.Record.CarriedResourceAmount = 3;
    // Her health is still 25, but the goods in her hands are named first.
    EXPECT_EQ(ada.WorkReadinessReason(), "Returning carried supplies to storage");
    ada.SetCaptured("IronDominion", 5);
    // Captivity in turn goes before the goods she still carries.
    EXPECT_EQ(ada.WorkReadinessReason(), "Captured by Iron Dominion");
    EXPECT_FALSE(ada.Object().IsActive());
    // Taken after the first capture, so that only the second could change it.
    const float safety = ada.Safety();
    // Somebody already captured cannot be captured again: neither safety nor the faction changes.
    ada.SetCaptured("AshVeil", 6);
    EXPECT_EQ(ada.Safety(), safety);
    EXPECT_EQ(ada.CapturedByFactionName(), "Iron Dominion");

    ada.ReleaseFromCapture({0.5f, 0, 0.5f}, "Iron Dominion");
    // She was taken with 25 and comes home with 38.
    EXPECT_EQ(ada.Health(), 38);
    EXPECT_TRUE(ada.Object().IsActive());
    EXPECT_EQ(ada.LatestMemoryTitle(), "Brought Home");
}

TEST_F(ResidentTest, APlanForWhoeverIsAwayWaitsForItsReturn)
{
    SettlerAgent &ada = Settle("Ada"), &rowan = Settle("Rowan");
    ada.SetOnExpedition(true);
    rowan.SetCaptured("AshVeil", 5);
    for (SettlerAgent* resident : {&ada, &rowan})
    {
        // Remembers the text that tells where the resident is. Setting a routine normally replaces
        // it with a notice, as the last test shows, which would hide the absence.
        const std::string where = resident->CurrentActivity();
        resident->ApplyRoutineTemplate(ResidentRoutineTemplate::NightWorker);
        EXPECT_EQ(resident->CurrentActivity(), where);
        resident->SetWorkFocus(SettlerWorkFocus::None);
        EXPECT_EQ(resident->CurrentActivity(), where);
        // The new plan is nevertheless accepted and marked as the resident's own.
        EXPECT_TRUE(resident->RoutineCustomized());
    }
}

TEST_F(ResidentTest, ADayHasEightBlocks)
{
    // A day runs from 0 to 1 and each block covers an eighth. 9 / 24 times 8 is 3. Times outside
    // wrap around: 1 is midnight again, and -0.1 is 0.9 of the day before, which gives 7.2 and so
    // block 7.
    for (const auto& [time, slot] : std::initializer_list<std::pair<float, int>>{
             {0, 0}, {0.999f, 7}, {1, 0}, {9 / 24.0f, 3}, {-0.1f, 7}, {0.25f, 2}})
        EXPECT_EQ(SettlerAgent::ScheduleSlotForTime(time), slot) << time;
    EXPECT_EQ(SettlerAgent::ScheduleSlotLabel(7), "21:00–00:00");

    SettlerAgent& ada = Settle("Ada");
    EXPECT_EQ(ada.CurrentScheduleSummary(), "06:00–09:00 · Work");
    // There is no block 12; the change lands in the last one, 7.
    ada.CycleScheduleBlock(12);
    EXPECT_EQ(ada.GetScheduleBlock(7), ResidentScheduleMode::Unrestricted);
    ada.CycleJobPriority(ResidentJobKind::Construction);
    // Cycling has gone round to 0, the lowest priority.
    EXPECT_EQ(ada.GetJobPriority(ResidentJobKind::Construction), 0);
    EXPECT_EQ(ada.Memories().size(), 1u) << "only the first change is remembered";
    ada.ApplyRoutineTemplate(ResidentRoutineTemplate::NightWorker);
    EXPECT_EQ(ada.CurrentActivity(), "Night worker routine set");
    // It is still the block from 06:00, which was work before the template and is sleep now.
    EXPECT_EQ(ada.CurrentScheduleMode(), ResidentScheduleMode::Sleep);
    EXPECT_EQ(ada.GetJobPriority(ResidentJobKind::Construction), 0);
}
}
}
