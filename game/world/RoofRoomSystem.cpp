#include "game/world/RoofRoomSystem.h"

#include "engine/core/Time.h"
#include "game/buildings/BuildingSystem.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr double AnalysisInterval = 1.5;
constexpr int SupportDistance = 2;
constexpr std::size_t SmallestRoom = 4;
constexpr GridPosition CardinalOffsets[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

GridPosition Step(GridPosition tile, GridPosition offset) { return {tile.X + offset.X, tile.Z + offset.Z}; }
}

void RoofRoomSystem::Configure(VantrethGame& owner)
{
    game = &owner;
    Invalidate();
    EnsureAnalysis();
}

void RoofRoomSystem::Invalidate()
{
    nextAnalysisTime = 0;
    analysisDirty = true;
}

void RoofRoomSystem::OnUpdate()
{
    if (game) EnsureAnalysis();
}

void RoofRoomSystem::EnsureAnalysis()
{
    if (analysisDirty || Time::Unscaled() >= nextAnalysisTime) Analyze();
}

void RoofRoomSystem::Analyze()
{
    analysisDirty = false;
    nextAnalysisTime = Time::Unscaled() + AnalysisInterval;
    supportedRoofIds.clear();
    enclosedRoofIds.clear();
    enclosedRoomSizes.clear();
    if (!game || !game->World || !game->Buildings) return;

    const BuildingSystem& buildings = *game->Buildings;
    std::unordered_set<GridPosition> roofs;
    for (const int id : game->World->RoofZoneIds())
    {
        const GridPosition tile = WorldGrid::FromTileId(id);
        roofs.insert(tile);
        if (buildings.HasRoofSupportNear(tile, SupportDistance)) supportedRoofIds.insert(id);
    }
    FindRooms(std::move(roofs), [&](GridPosition tile) { return buildings.IsRoomBoundaryAt(tile); });
    game->World->RefreshRoofVisualStatuses();
}

void RoofRoomSystem::FindRooms(std::unordered_set<GridPosition> remaining,
                               const std::function<bool(GridPosition)>& isBoundary)
{
    while (!remaining.empty())
    {
        std::vector<GridPosition> region{*remaining.begin()};
        remaining.erase(remaining.begin());
        for (std::size_t next = 0; next < region.size(); ++next)
            for (const GridPosition offset : CardinalOffsets)
                if (const GridPosition neighbour = Step(region[next], offset); remaining.erase(neighbour) > 0)
                    region.push_back(neighbour);

        if (!IsFullyEnclosed({region.begin(), region.end()}, isBoundary)) continue;
        enclosedRoomSizes.push_back(static_cast<int>(region.size()));
        for (const GridPosition tile : region)
        {
            supportedRoofIds.insert(WorldGrid::ToTileId(tile));
            enclosedRoofIds.insert(WorldGrid::ToTileId(tile));
        }
    }
}

bool RoofRoomSystem::IsFullyEnclosed(const std::unordered_set<GridPosition>& roofTiles,
                                     const std::function<bool(GridPosition)>& isBoundary)
{
    if (roofTiles.size() < SmallestRoom || !isBoundary) return false;
    return std::ranges::all_of(roofTiles, [&](GridPosition tile) {
        return std::ranges::all_of(CardinalOffsets, [&](GridPosition offset) {
            const GridPosition neighbour = Step(tile, offset);
            return roofTiles.contains(neighbour) || isBoundary(neighbour);
        });
    });
}

RoofCoverageKind RoofRoomSystem::CoverageAt(const Vector3& position)
{
    if (!game || !game->World) return RoofCoverageKind::None;
    EnsureAnalysis();
    if (!game->World->IsRoofedAt(position)) return RoofCoverageKind::None;
    const int id = WorldGrid::ToTileId(WorldGrid::WorldToGrid(position));
    if (enclosedRoofIds.contains(id)) return RoofCoverageKind::Enclosed;
    return supportedRoofIds.contains(id) ? RoofCoverageKind::Supported : RoofCoverageKind::Open;
}

float RoofRoomSystem::ColdExposureMultiplierAt(const Vector3& position)
{
    constexpr float factors[] = {1, 0.52f, 0.28f, 0.12f};
    return factors[static_cast<int>(CoverageAt(position))];
}

int RoofRoomSystem::EnclosedRoomCount()
{
    EnsureAnalysis();
    return static_cast<int>(enclosedRoomSizes.size());
}
}
