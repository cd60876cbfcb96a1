#pragma once

#include "engine/core/Handle.h"
#include "game/Engine.h"

#include <vector>

namespace Vantreth
{
class PlacedBuilding;
class WorldGrid;

// Nobody would reach the middle of a large field or of a room full of beds, and whoever stands in a ring of beds could
// not leave it. People go around plots and beds, but step over those that keep them from any place.
void OpenPlotsAndBeds(const std::vector<Handle<PlacedBuilding>>& buildings, const WorldGrid& world);
}
