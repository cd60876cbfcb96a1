#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "game/frontier/FrontierWalker.h"
#include "game/root/VantrethGame.h"
#include "game/society/VisitorAgent.h"
#include "game/society/VisitorSystem.h"
#include "game/society/visitors/RingWalk.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// Where a survivor comes from, and where it waits: always in sight of the colony.
namespace Vantreth
{
namespace
{
constexpr int FarthestGate = 4;
constexpr int FarthestArrival = 4;

bool IsFree(const WorldGrid& world, GridPosition grid)
{
    const WorldTile* tile = world.GetTile(grid);
    return tile && tile->IsWalkable() && !tile->Resource();
}
bool IsMeadow(const WorldGrid& world, GridPosition grid)
{
    const TerrainKind terrain = world.GetTile(grid)->Terrain();
    return terrain == TerrainKind::Grass || terrain == TerrainKind::Fertile;
}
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
                FindOnRing(middle, radius, corner, [&](GridPosition grid) { return IsFree(world, grid); }))
            return *tile;
    }
    return middle;
}

GridPosition VisitorSystem::FindVisibleArrivalTile() const
{
    const WorldGrid& world = *game->World;
    const GridPosition middle = ColonyCenterOf(world);
    // Free, but no meadow.
    std::optional<GridPosition> second;
    const auto isBest = [&](GridPosition grid) {
        if (!IsFree(world, grid)) return false;
        if (IsMeadow(world, grid)) return true;
        if (!second) second = grid;
        return false;
    };
    if (isBest(middle)) return middle;
    for (int radius = 1; radius <= FarthestArrival; ++radius)
        if (const auto tile = FindOnRing(middle, radius, ChosenPlace(appearanceSeed, 8), isBest)) return *tile;
    return second.value_or(middle);
}
}
