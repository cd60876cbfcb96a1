#pragma once

namespace Vantreth
{
class WorldGrid;
class WorldTile;

// The tile with most trees around it, itself one with a tree: where most stands in the way of the view.
WorldTile& DensestWood(const WorldGrid& world);
// A dry tile as far out as people walk.
WorldTile& FarthestShore(const WorldGrid& world);
}
