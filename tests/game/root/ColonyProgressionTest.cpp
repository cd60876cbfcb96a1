#include "game/root/ColonyProgression.h"

#include <gtest/gtest.h>

using namespace Vantreth;

TEST(ColonyProgression, TheStageFollowsWhatStandsAndLives)
{
    constexpr int last = ColonyProgression::LastStage;
    struct Case
    {
        bool TutorialComplete;
        int TutorialStage, Buildings, Research, Radius, Residents, Stage;
    };
    constexpr Case cases[] = {
        {false, -1, 0, 0, 7, 2, 0},  {false, 5, 40, 9, 20, 10, 5}, // the tutorial's own stages
        {true, 0, -3, 0, 7, 2, 8},   {true, 0, 2, 0, 7, 2, 8},     {true, 0, 3, 0, 7, 2, 10}, // by buildings
        {true, 0, 4, 0, 7, 2, 12},   {true, 0, 5, 0, 7, 2, 13},    {true, 0, 6, 0, 7, 2, 15}, //
        {true, 0, 7, 0, 7, 2, 18},   {true, 0, 8, 0, 7, 2, 18},    {true, 0, 9, 0, 7, 2, 28}, //
        {true, 0, 13, 0, 7, 2, 28},  {true, 0, 14, 0, 7, 2, last}, {true, 0, 1, 0, 8, 2, 18}, // or by land
        {true, 0, 0, 1, 7, 2, 18},   {true, 0, 0, 2, 7, 2, 18},    {true, 0, 0, 3, 7, 2, 28}, // by research
        {true, 0, 0, 5, 7, 2, last}, {true, 0, 0, 0, 7, 3, 28},                               // a third resident
    };
    for (const Case& c : cases)
        EXPECT_EQ(ColonyProgression::CalculateStage(c.TutorialComplete, c.TutorialStage, c.Buildings, c.Research,
                                                    c.Radius, c.Residents),
                  c.Stage)
            << c.Buildings << " buildings, " << c.Research << " research, " << c.Residents << " residents";
    EXPECT_EQ(ColonyProgression::CurrentStage(nullptr), 0);
}
