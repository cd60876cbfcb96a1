/*
 * Builds the palisade between a wooden wall and its neighbours. After Configure,
 * RefreshConnections compares neighbours, gates and facing with what it last showed and, if
 * anything differs, aligns the shadow and replaces all posts and beams. Sides are directions in
 * the world, which AddBranch turns into the wall's own space.
 */
#include "game/buildings/WoodenWallConnectionVisual.h"

#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/models/ModelParts.h"
#include "game/world/WorldTile.h"

#include <cmath>

namespace Vantreth
{
namespace
{
struct Side
{
    int Bit;
    GridPosition Offset;
    // Of two neighbours only one sets the post on their common edge.
    bool SetsBoundaryPost;
};
constexpr Side Sides[] = {{BuildingSystem::WallEastBit, {1, 0}, true},
                          {BuildingSystem::WallWestBit, {-1, 0}, false},
                          {BuildingSystem::WallNorthBit, {0, 1}, true},
                          {BuildingSystem::WallSouthBit, {0, -1}, false}};
// A number beyond the four sides; in AddBranch it only influences which posts are the taller,
// warmer ones.
constexpr int OutwardBranch = 4;

constexpr Paint Timber{"ConnectedPalisadeTimber", Hex("A87C54")};
constexpr Paint WarmTimber{"ConnectedPalisadeTimberWarm", Hex("B7875C")};
constexpr Paint Brace{"ConnectedPalisadeBrace", Hex("6F4D35")};

constexpr float PostThickness = 0.16f;

Vector3 DirectionOf(const Side& side)
{
    return {static_cast<float>(side.Offset.X), 0, static_cast<float>(side.Offset.Z)};
}
}

void WoodenWallConnectionVisual::Configure(BuildingSystem& system, PlacedBuilding& wall)
{
    owner = &system;
    building = &wall;
}

void WoodenWallConnectionVisual::RefreshConnections()
{
    // An inactive wall returns before anything is remembered, so the next call while it is active
    // still builds what changed meanwhile.
    if (!owner || !building || !building->Tile || !Object().IsActive()) return;
    const GridPosition tile = building->Tile->Grid();
    const int mask = owner->WallConnectionMask(tile);
    const int facing = building->FacingQuarterTurns();
    int gates = 0;
    for (const Side& side : Sides)
        if (owner->HasGateAt({tile.X + side.Offset.X, tile.Z + side.Offset.Z})) gates |= side.Bit;
    // Gates are compared apart from the mask, since they alone decide about a boundary post.
    // Facing counts because the parts hang from the wall and would turn along with it.
    if (mask == shownMask && gates == shownGates && facing == shownFacing) return;
    shownMask = mask;
    shownGates = gates;
    shownFacing = facing;

    AlignShadow(mask, facing);
    if (connections) connections->Destroy();
    connections = &SceneObject::Create("Cardinal Wall Connections", &Object());
    // A wall without neighbours runs along its own facing, with a post at both ends.
    if (mask == 0)
    {
        const Vector3 right = building->Object().Right();
        AddBranch(right, 0, true);
        AddBranch(-right, 1, true);
        return;
    }
    // With east alone in the mask, the east branch is joined by one to the west that closes the
    // line with its own post. Clearing the lowest bit leaves zero just for a single neighbour, as
    // an empty mask has returned above.
    for (int i = 0; i < 4; ++i)
        // A gate has its own post there.
        if (mask & Sides[i].Bit)
            AddBranch(DirectionOf(Sides[i]), i, Sides[i].SetsBoundaryPost && !(gates & Sides[i].Bit));
    // The last piece of a line is a whole one, too.
    if ((mask & (mask - 1)) == 0)
        for (const Side& side : Sides)
            if (mask == side.Bit) AddBranch(-DirectionOf(side), OutwardBranch, true);
}

// The contact shadow lies along the line, whatever the wall's own facing; below corners and junctions it is round.
void WoodenWallConnectionVisual::AlignShadow(int mask, int facing)
{
    SceneObject* shadow = Object().Child("Soft Contact Shadow");
    if (!shadow) return;
    const bool runsAlongX = mask & (BuildingSystem::WallEastBit | BuildingSystem::WallWestBit);
    const bool runsAlongZ = mask & (BuildingSystem::WallNorthBit | BuildingSystem::WallSouthBit);
    // An odd facing has already turned the wall by a quarter, so there a line along x needs the
    // shadow turned and one along z does not. Without neighbours it stays along the wall.
    const bool isCorner = runsAlongX && runsAlongZ, isTurned = facing % 2 == 0 ? runsAlongZ : runsAlongX;
    constexpr float length = 1.5f, width = 0.6f, round = 1;
    shadow->SetLocal(shadow->LocalPosition(), FromEuler(90, isTurned && !isCorner ? 90.0f : 0.0f, 0),
                     isCorner ? Vector3(round, round, 1) : Vector3(length, width, 1));
}

void WoodenWallConnectionVisual::AddBranch(const Vector3& direction, int number, bool hasBoundaryPost)
{
    const Vector3 way = Normalized(Object().DirectionToLocal(direction));
    // Taken from the world direction, so that crossing beams get different heights whatever the
    // facing, and their top faces do not coincide.
    const bool runsAlongX = std::abs(direction.x) > 0.5f;
    // The angle about y that brings the x axis onto the way: for a way along +z it is -90.
    const float turn = glm::degrees(std::atan2(-way.z, way.x));
    // The third post stands on the tile's edge. Without it the branch has two, and the edge is
    // left to the neighbour or the gate.
    constexpr float places[] = {0.17f, 0.34f, 0.5f};
    for (int i = 0; i < (hasBoundaryPost ? 3 : 2); ++i)
    {
        // Neighbouring posts alternate: branch 0 has tops at 0.87, 0.82 and 0.87, branch 1 the
        // reverse.
        const int parity = (i + number + 1) % 2;
        const float top = 0.82f + 0.05f * static_cast<float>(parity), half = top / 2;
        AddPart(*connections, i == 2 ? "Seam Closing Boundary Post" : "Connected Palisade Post", ModelMeshes::Stake(),
                parity == 0 ? Timber : WarmTimber, way * places[i] + Vector3(0, half, 0),
                {PostThickness, half, PostThickness}, {0, turn + 22.5f * static_cast<float>(parity), 0});
    }
    // A beam that the posts stand in, seen from both sides; where two lines cross, one lies a little higher.
    AddPart(*connections, "Continuous Wall Brace", Mesh::Cube(), Brace,
            way * 0.25f + Vector3(0, runsAlongX ? 0.4f : 0.41f, 0), {0.5f, 0.07f, PostThickness + 0.02f}, {0, turn, 0});
}
}
