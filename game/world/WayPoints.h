#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <span>

namespace Vantreth
{
class WorldGrid;

// Ways lead between trees and rocks, too, and so over tiles on which one stands. This moves the points of a way, one on
// each of its tiles, from the middle to beside whatever stands there. They never leave their tiles, and the last one
// stays. Where neither side has room, the way stays as it is.
void PassBesideObstacles(const WorldGrid& world, const Vector3& start, std::span<const GridPosition> tiles,
                         std::span<Vector3> points);
}
