#pragma once

#include <limits>

// The colony stage decides when building categories, panels, threats and store features unlock. It is computed on
// demand from what stands and lives in the colony, never from optional tasks.
namespace Vantreth
{
class VantrethGame;

class ColonyProgression
{
public:
    // 0 to 7 are the stages of the beginner tutorial; beyond the last named one lies LastStage.
    static constexpr int IndependentColonyStage = 8;
    static constexpr int DevelopingColonyStage = 10;
    static constexpr int FrontierPlanningStage = 12;
    static constexpr int EstablishedColonyStage = 13;
    static constexpr int ResearchColonyStage = 15;
    static constexpr int GrowingColonyStage = 18;
    static constexpr int RegionalColonyStage = 28;
    static constexpr int LastStage = std::numeric_limits<int>::max();

    static int CurrentStage(const VantrethGame* game);
    static int CalculateStage(bool tutorialComplete, int tutorialStage, int completedBuildings, int completedResearch,
                              int unlockRadius, int residents);
};
}
