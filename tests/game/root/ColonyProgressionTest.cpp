/*
 * Puts rows of colony figures through the static stage calculation and compares each result with
 * the one stage that row must give, then checks that having no game at all counts as stage 0.
 */
#include "game/root/ColonyProgression.h"

#include <gtest/gtest.h>

using namespace Vantreth;

TEST(ColonyProgression, TheStageFollowsWhatStandsAndLives)
{
    using enum Lesson;
    constexpr int last = ColonyProgression::LastStage;
    struct Case
    {
        Lesson Current;
        int Buildings, Research, Radius, Residents, Stage;
    };
    // Before Over the lesson alone decides: Trust stays at 5 despite 40 buildings. After it, the
    // figure that has come furthest wins, so one building with radius 8 gives 18, not 8. Fewer
    // than no buildings count as none.
    constexpr Case cases[] = {
        {Welcome, 0, 0, 7, 2, 0}, {Trust, 40, 9, 20, 10, 5},                         // one for each lesson
        {Over, -3, 0, 7, 2, 8},   {Over, 2, 0, 7, 2, 8},     {Over, 3, 0, 7, 2, 10}, // by buildings
        {Over, 4, 0, 7, 2, 12},   {Over, 5, 0, 7, 2, 13},    {Over, 6, 0, 7, 2, 15}, //
        {Over, 7, 0, 7, 2, 18},   {Over, 8, 0, 7, 2, 18},    {Over, 9, 0, 7, 2, 28}, //
        {Over, 13, 0, 7, 2, 28},  {Over, 14, 0, 7, 2, last}, {Over, 1, 0, 8, 2, 18}, // or by land
        {Over, 0, 1, 7, 2, 18},   {Over, 0, 2, 7, 2, 18},    {Over, 0, 3, 7, 2, 28}, // by research
        {Over, 0, 5, 7, 2, last}, {Over, 0, 0, 7, 3, 28},                            // a third resident
    };
    for (const Case& c : cases)
        EXPECT_EQ(ColonyProgression::CalculateStage(c.Current, c.Buildings, c.Research, c.Radius, c.Residents), c.Stage)
            << c.Buildings << " buildings, " << c.Research << " research, " << c.Residents << " residents";
    EXPECT_EQ(ColonyProgression::CurrentStage(nullptr), 0);
}
