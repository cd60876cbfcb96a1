#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingPlacementPreview.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/root/VantrethGame.h"
#include "game/world/Heights.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cstdlib>

// What the player sees while a building follows the finger: exactly what letting go would do.
namespace Vantreth
{
namespace
{
constexpr float WallLineBreadth = 0.82f;
}

void BuildingSystem::HidePlacementPreview()
{
    activePlacementPreviewState = PlacementPreviewState::None;
    activePlacementPreviewNaturalCount = 0;
    if (placementPreview) placementPreview->Hide();
}

void BuildingSystem::ShowPlacementPreview(const Vector3& position, const Vector2& footprint, BuildingKind kind,
                                          int facing, PlacementPreviewState state, int naturalCount)
{
    activePlacementPreviewState = state;
    activePlacementPreviewNaturalCount = naturalCount;
    placementPreview->Show(position, footprint, state, kind, facing);
}

void BuildingSystem::UpdatePlacementPreview(WorldTile* requestedTile, const Vector3& requestedPoint)
{
    const PlacedBuilding* moving = movingBuilding;
    if ((!moving && !selectedBuilding) || !placementPreview) return HidePlacementPreview();

    const BuildingKind kind = moving ? moving->Kind() : *selectedBuilding;
    Site site = FindSite(kind, requestedTile, requestedPoint, moving);
    // Moving is free.
    activePlacementPreviewSegmentCount = 1;
    if (!moving && !CanAfford(kind)) site.State = PlacementPreviewState::Blocked;
    const bool clears = site.State == PlacementPreviewState::AutoClear;
    ShowPlacementPreview(site.Position, GetOrientedFootprint(kind, site.Facing), kind, site.Facing, site.State,
                         clears ? static_cast<int>(site.InTheWay.size()) : 0);
}

void BuildingSystem::UpdateWallLinePlacementPreview(WorldTile* startTile, WorldTile* endTile)
{
    constexpr BuildingKind kind = BuildingKind::WoodenWall;
    if (selectedBuilding != kind || movingBuilding || !startTile || !endTile || !placementPreview || !game->World)
        return HidePlacementPreview();

    PlacementPreviewState state = PlacementPreviewState::Clear;
    int naturalCount = 0, newSegments = 0;
    const WorldTile* last = startTile;
    const int most = PlacementRules::MaximumDragWallSegments;
    for (const GridPosition grid : PlacementRules::StraightWallLine(startTile->Grid(), endTile->Grid(), most))
    {
        WorldTile* tile = game->World->GetTile(grid);
        if (!tile)
        {
            state = PlacementPreviewState::Blocked;
            break;
        }
        last = tile;
        if (HasWallLineAt(grid)) continue;
        const Site site = CheckSite(kind, tile, tile->Object().Position(), nullptr);
        if (site.State == PlacementPreviewState::Blocked)
        {
            state = PlacementPreviewState::Blocked;
            break;
        }
        ++newSegments;
        naturalCount += static_cast<int>(site.InTheWay.size());
        if (!site.InTheWay.empty()) state = PlacementPreviewState::AutoClear;
    }
    activePlacementPreviewSegmentCount = newSegments;
    if (!CanAfford(kind, newSegments)) state = PlacementPreviewState::Blocked;

    // One bar from the first tile to the last one that was looked at.
    const Vector3 from = startTile->Object().Position(), to = last->Object().Position();
    const bool runsAlongX = startTile->Grid().Z == last->Grid().Z;
    const float length = std::max(std::abs(to.x - from.x), std::abs(to.z - from.z)) + WallLineBreadth;
    ShowPlacementPreview((from + to) * 0.5f + Vector3(0, Heights::Building, 0),
                         runsAlongX ? Vector2(length, WallLineBreadth) : Vector2(WallLineBreadth, length), kind,
                         runsAlongX ? 0 : 1, state, naturalCount);
}
}
