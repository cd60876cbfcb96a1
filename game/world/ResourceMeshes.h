#pragma once

#include "engine/draw/Mesh.h"
#include "game/Engine.h"

#include <span>

// The seven surfaces that all trees and stones of the world are made of. Built at first use and kept for the whole run.
namespace Vantreth
{
struct ResourceMeshes
{
    static Engine::Mesh& TaperedTrunk();
    static Engine::Mesh& TaperedBranch();
    // The bare crown of a broadleaf tree, and the snow that lies on it.
    static Engine::Mesh& FineBranchCrown();
    static Engine::Mesh& WinterSnowTrace();
    static Engine::Mesh& BroadleafCanopy();
    static Engine::Mesh& ConiferCanopy();
    static Engine::Mesh& AngularStone();
    // The four corners of one of its sides, in the given ring from below.
    static std::span<const Vector3, 4> SideOfStone(int ring, int side);
};

// A branch from one point to another, made of the tapered branch.
Affine PlaceSegment(const Vector3& start, const Vector3& end, float width);
bool IsSegmentTooShort(const Vector3& start, const Vector3& end);
}
