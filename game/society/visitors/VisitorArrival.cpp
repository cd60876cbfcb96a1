#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "game/frontier/FrontierWalker.h"
#include "game/root/VantrethGame.h"
#include "game/society/visitors/RingWalk.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

// Where a survivor comes from, and where it waits: always in sight of the colony.
namespace Vantreth
{
namespace
{
constexpr int FarthestGate = 4;
constexpr int FarthestArrival = 6;
}

void VisitorSystem::DestroyFigure()
{
    if (figure) figure->Object().Destroy();
    figure = nullptr;
}

void VisitorSystem::SpawnFigure()
{
    DestroyFigure();
    Vector3 start = WorldGrid::CenterWorld() + Vector3(4, 0, 0);
    Vector3 destination = WorldGrid::CenterWorld();
    if (const WorldGrid* world = game->World)
    {
        start = world->GetStandingPosition(FindGateTile());
        destination = world->GetStandingPosition(FindVisibleArrivalTile());
    }
    SceneObject& object = SceneObject::Create(visitorName, &Object());
    object.SetPosition(start);
    figure = &object.Add<VisitorAgent>();
    figure->Configure(*game, visitorName, appearanceSeed, destination, VisitorAgent::VisitorRole);
}

GridPosition VisitorSystem::FindGateTile() const
{
    const WorldGrid& world = *game->World;
    const GridPosition middle = ColonyCenterOf(world);
    const int wanted = world.HasBaseCenter() ? std::min(world.BaseRadius() + 1, FarthestGate) : FarthestGate;
    for (int radius = std::clamp(wanted, 3, std::max(world.UnlockRadius() - 1, 3)); radius >= 2; --radius)
    {
        const int corner = 2 * radius * ChosenPlace(appearanceSeed, 4);
        if (const auto tile =
                FindOnRing(middle, radius, corner, [&](GridPosition grid) { return IsFreeForStrangers(world, grid); }))
            return *tile;
    }
    return middle;
}

GridPosition VisitorSystem::FindVisibleArrivalTile() const
{
    return VisitorAgent::FindPlace(*game, false, ColonyCenterOf(*game->World), 0, FarthestArrival,
                                   ChosenPlace(appearanceSeed, 8));
}
}
