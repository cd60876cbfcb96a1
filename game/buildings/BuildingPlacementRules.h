#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/world/GridPosition.h"

#include <string>
#include <vector>

// The rules of placing that ask nothing of the colony. A building stands freely within its anchor tile; what counts is
// the ground that it covers.
namespace Vantreth::PlacementRules
{
// The farthest that a building's centre lies from that of its anchor tile, along x and along z.
constexpr float MaximumSubTileOffset = 0.49f;
// How many tiles around a site that cannot be used another one is looked for.
constexpr int SmartPlacementRadius = 10;
constexpr int MaximumDragWallSegments = 20;
constexpr int MaximumSiteClearingSalvage = 4;

// A position on the tile's ground as near to the point as a building may stand.
Vector3 ResolvePosition(const Vector3& tileCenter, const Vector3& point);
// Walls, gates and what needs a roof always stand in the middle of their tile.
Vector3 ResolvePosition(BuildingKind kind, const Vector3& tileCenter, const Vector3& point);

// Footprints that only touch do not overlap.
bool FootprintsOverlap(BuildingKind firstKind, const Vector3& firstPosition, int firstFacing, BuildingKind secondKind,
                       const Vector3& secondPosition, int secondFacing);
bool OverlapsNaturalResource(BuildingKind kind, const Vector3& position, int facing, const Vector3& resourcePosition,
                             bool isStone);

// From the start along the longer axis.
std::vector<GridPosition> StraightWallLine(GridPosition start, GridPosition end, int maximumSegments);

// "5 wood", "4 stone" or "5 wood and 4 stone".
std::string MaterialsText(int wood, int stone);
// Where there is none people gather only what one costs.
constexpr const char* StockpileFirst = "Build a Stockpile first, or nobody can gather much.";
// What clearing away a tree or a stone recovers.
int SiteClearingSalvage(int remaining);
std::string NaturalSiteClearingSummary(int clearedCount, int recoveredWood, int recoveredStone);
}
