#pragma once

#include "engine/draw/Picture.h"

// The small drawings of the interface: flat facets on nothing, each with an outline of its own, so that they can be
// told apart at the size of a thumbnail.
namespace Pictures
{
// A sheaf of ripe ears.
Engine::Picture DrawHarvestSurge();
// A hammer before a cogwheel.
Engine::Picture DrawWorkshopMomentum();
// A shield with a star.
Engine::Picture DrawFrontierWard();
}
