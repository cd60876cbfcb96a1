#pragma once

#include "engine/draw/Mesh.h"
#include "game/Engine.h"

#include <span>

// The surfaces that all trees and stones of the world are made of, but for bare crowns. Built at first use and kept for
// the whole run.
namespace Vantreth
{
struct ResourceMeshes
{
    static Engine::Mesh& TaperedTrunk();
    static Engine::Mesh& TaperedBranch();
    static Engine::Mesh& BroadleafCanopy();
    static Engine::Mesh& ConiferCanopy();
    static Engine::Mesh& AngularStone();
    // The four corners of one of its sides, in the given ring from below.
    static std::span<const Vector3, 4> SideOfStone(int ring, int side);
};
}
