#pragma once

#include "game/residents/SettlerState.h"

// How a resident gets about: the way that it follows, turning, and keeping its distance from others. Made where it is
// needed and kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class ResourceNode;
class SettlerAgent;
class VantrethGame;
class WorldTile;
struct GridPosition;

struct SettlerWalk
{
    explicit SettlerWalk(SettlerAgent& resident);

    // Drops everything and goes there. False where it stands already, and where no way leads.
    bool TryWalkTo(const WorldTile& tile, ResidentWay::Purpose purpose);
    // The same on a way that is known already. False if that is empty.
    bool TryFollow(std::vector<Vector3> way, ResidentWay::Purpose purpose);
    // Replaces the way. Whether it leads there, or the resident stands there already.
    bool TakeWayTo(GridPosition goal, ResidentWay::Purpose purpose = ResidentWay::Purpose::Work);
    // Its work, or whatever waits at the end.
    void MoveAlongPath(Doing doing, std::string_view text);
    // Turns to its work. Whether it looks there by now.
    bool FaceResource(const ResourceNode& node);
    // Turns a little further to what it works on.
    void TurnTo(const Vector3& place);
    void ApplyResidentSeparation();
    void ConformToTerrainSurface();

    SettlerAgent& resident;
    SettlerState& state;
    VantrethGame& game;
};
}
