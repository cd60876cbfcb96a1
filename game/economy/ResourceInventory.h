#pragma once

#include "engine/core/Event.h"
#include "game/Engine.h"
#include "game/economy/ResourceKind.h"

#include <array>

// The colony's stock of each resource kind, never below 0. The root owns the one of its colony. Changed asks for a
// save; ResourceChanged tells the signed difference of one kind, from which the stockpiles follow.
namespace Vantreth
{
class ResourceInventory
{
public:
    int Get(ResourceKind kind) const;

    // The result is clamped to 0..the largest integer. Of two changes in one action only the second notifies.
    void Add(ResourceKind kind, int amount, bool notify);

    // All or nothing. Iron ore, iron and gold are never part of it.
    bool Spend(int wood, int stone, int food, int embers, int water);
    bool CanAfford(int wood, int stone, int food, int embers, int water) const;

    // Takes what is there, up to the maximum, and returns it.
    int SpendUpTo(ResourceKind kind, int maximum);

    void Restore(int wood, int stone, int food, int ironOre, int iron, int embers, int water, int gold);

    Event<> Changed;
    Event<ResourceKind, int> ResourceChanged;

private:
    std::array<int, ResourceKindCount> stock{8, 8, 12, 0, 0, 25, 18, 5};
};
}
