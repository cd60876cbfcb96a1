/*
 * Derives the colony stage from live counts, without storing it. CurrentStage collects the counts
 * from the game's systems and CalculateStage turns them into a stage.
 */
#include "game/root/ColonyProgression.h"

#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
int ColonyProgression::CurrentStage(const VantrethGame* game)
{
    if (!game) return 0;
    const BuildingSystem* buildings = game->Buildings;
    const ResearchSystem* research = game->Research;
    const WorldGrid* world = game->World;
    // A system that does not exist counts as 0, so this can be asked while the game is still being
    // built up.
    return CalculateStage(game->CurrentLesson(), buildings ? buildings->CompletedBuildingCount() : 0,
                          research ? research->CompletedCount() : 0, world ? world->UnlockRadius() : 0,
                          static_cast<int>(game->Settlers().size()));
}

int ColonyProgression::CalculateStage(Lesson lesson, int completedBuildings, int completedResearch, int unlockRadius,
                                      int residents)
{
    // While a lesson runs it alone decides; buildings, research and residents do not matter yet.
    if (lesson != Lesson::Over) return StageOf(lesson);

    const int buildings = std::max(0, completedBuildings);
    const int research = std::max(0, completedResearch);
    const bool isSmall = residents < 3;

    // The radius is tested before the buildings: two residents with 4 buildings and no research
    // are at FrontierPlanningStage, but at GrowingColonyStage once the radius reaches 8.
    if (isSmall && buildings <= 6 && research == 0)
    {
        if (unlockRadius >= 8) return GrowingColonyStage;
        if (buildings <= 2) return IndependentColonyStage;
        if (buildings == 3) return DevelopingColonyStage;
        if (buildings == 4) return FrontierPlanningStage;
        if (buildings == 5) return EstablishedColonyStage;
        return ResearchColonyStage;
    }
    if (isSmall && buildings <= 8 && research <= 2) return GrowingColonyStage;
    return research >= 5 || buildings >= 14 ? LastStage : RegionalColonyStage;
}
}
