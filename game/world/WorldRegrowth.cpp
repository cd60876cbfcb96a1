#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Random.h"
#include "game/buildings/BuildingSystem.h"
#include "game/root/VantrethGame.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>

// Every tree and stone that is used up owes the land a new one of its kind, which grows in the wild far from the town.
namespace Vantreth
{
namespace
{
constexpr double RetryDelay = 12;

bool Suits(ResourceKind kind, TerrainKind terrain)
{
    if (terrain == TerrainKind::Grass) return true;
    return kind == ResourceKind::Wood ? terrain == TerrainKind::Fertile || terrain == TerrainKind::Forest
                                      : terrain == TerrainKind::Rock || terrain == TerrainKind::Ruins;
}

// A saved centre may lie anywhere.
std::int64_t Distance(GridPosition a, GridPosition b)
{
    return std::max(std::abs(static_cast<std::int64_t>(a.X) - b.X), std::abs(static_cast<std::int64_t>(a.Z) - b.Z));
}
}

void WorldGrid::UpdateRegrowth()
{
    if (pendingWoodRegrowth == 0 && pendingStoneRegrowth == 0) return;
    const double now = Time::Scaled();
    if (now < nextRegrowthTime) return;

    const bool isWood = pendingWoodRegrowth > 0;
    if (!TryRespawnResource(isWood ? ResourceKind::Wood : ResourceKind::Stone))
    {
        nextRegrowthTime = now + RetryDelay;
        return;
    }
    --(isWood ? pendingWoodRegrowth : pendingStoneRegrowth);
    nextRegrowthTime = now + RegrowthDelay;

    game->Report(isWood ? "A new grove has taken root beyond the town boundary."
                        : "A new stone outcrop has surfaced in the wilderness.");
    game->RequestSave();
}

// Trees grow back before stones, so each waits for both.
bool WorldGrid::IsRecovering() const
{
    constexpr int MostOwed = 20;
    return std::max(pendingWoodRegrowth, pendingStoneRegrowth) >= MostOwed;
}

bool WorldGrid::TryRespawnResource(ResourceKind kind)
{
    const BuildingSystem* buildings = game->Buildings;
    const int protectedRadius =
        buildings ? std::max(baseRadius,
                             buildings->AutomaticRegrowthProtectionRadius(BaseCenter(), baseRadius, MaxUnlockRadius))
                  : baseRadius;

    std::vector<WorldTile*> candidates;
    for (int z = 1; z < DefaultSize - 1; ++z)
        for (int x = 1; x < DefaultSize - 1; ++x)
        {
            const GridPosition grid{x, z};
            if (map.Has(grid, TileMap::Locked | TileMap::ClosedToWorkers)) continue;
            if (Distance(grid, BaseCenter()) <= protectedRadius) continue;
            if (HasBuiltRoof(ToTileId(grid)) || roofPlans.Contains(ToTileId(grid))) continue;
            WorldTile* tile = tiles[ToTileId(grid)];
            if (!Suits(kind, tile->Terrain())) continue;
            if (buildings && buildings->WouldNaturalResourceOverlapAnyBuilding(tile->Object().Position(), kind))
                continue;
            candidates.push_back(tile);
        }
    if (candidates.empty()) return false;

    WorldTile& tile = *candidates[Random::Range(0, static_cast<int>(candidates.size()))];
    const int amount = Random::Range(14, 22);
    CreateResourceNode(ToTileId(tile.Grid()), kind, amount, tile, true).ApplySeasonVisuals(visualSeason);
    return true;
}
}
