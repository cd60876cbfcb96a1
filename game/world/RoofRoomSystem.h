#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <functional>
#include <unordered_set>
#include <vector>

// How well the built roofs shelter, and which of them close a room. Answers are never older than 1.5 seconds, and fresh
// after each change that was reported.
namespace Vantreth
{
class VantrethGame;

enum class RoofCoverageKind : int
{
    // No built roof.
    None = 0,
    Open = 1,
    // A building stands near enough to carry it.
    Supported = 2,
    // Part of a room.
    Enclosed = 3
};

class RoofRoomSystem : public Component
{
public:
    void Configure(VantrethGame& owner);

    // A roof or a wall has changed.
    void Invalidate();

    RoofCoverageKind CoverageAt(const Vector3& position);
    // 1 in the open, less the better the cover.
    float ColdExposureMultiplierAt(const Vector3& position);
    bool IsRainShelteredAt(const Vector3& position) { return CoverageAt(position) != RoofCoverageKind::None; }
    bool IsEnclosedAt(const Vector3& position) { return CoverageAt(position) == RoofCoverageKind::Enclosed; }

    int EnclosedRoomCount();

    // At least four tiles, and every neighbour outside is a wall. A single gap opens the room.
    static bool IsFullyEnclosed(const std::unordered_set<GridPosition>& roofTiles,
                                const std::function<bool(GridPosition)>& isBoundary);

    void OnUpdate() override;

private:
    void EnsureAnalysis();
    void Analyze();
    void FindRooms(std::unordered_set<GridPosition> remaining, const std::function<bool(GridPosition)>& isBoundary);

    Handle<VantrethGame> game;
    std::unordered_set<int> supportedRoofIds;
    std::unordered_set<int> enclosedRoofIds;
    std::vector<int> enclosedRoomSizes;
    bool analysisDirty = true;
    double nextAnalysisTime = 0;
};
}
