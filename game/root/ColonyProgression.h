#pragma once

#include "game/society/story/Lesson.h"

#include <limits>

// The colony stage decides when building categories, panels, threats and store features unlock. It is computed on
// demand from what stands and lives in the colony, never from optional tasks.
namespace Vantreth
{
class VantrethGame;

class ColonyProgression
{
public:
    // Below these are the lessons; beyond the last named one lies LastStage.
    static constexpr int IndependentColonyStage = StageOf(Lesson::Over);
    static constexpr int DevelopingColonyStage = 10;
    static constexpr int FrontierPlanningStage = 12;
    static constexpr int EstablishedColonyStage = 13;
    static constexpr int ResearchColonyStage = 15;
    static constexpr int GrowingColonyStage = 18;
    static constexpr int RegionalColonyStage = 28;
    static constexpr int LastStage = std::numeric_limits<int>::max();

    static int CurrentStage(const VantrethGame* game);
    static int CalculateStage(Lesson lesson, int completedBuildings, int completedResearch, int unlockRadius,
                              int residents);
};
}
