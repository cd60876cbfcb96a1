#include "game/economy/ResourceInventory.h"

#include "engine/math/Numbers.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
struct Cost
{
    ResourceKind Kind;
    int Amount;
};

std::array<Cost, 5> Costs(int wood, int stone, int food, int embers, int water)
{
    return {{{ResourceKind::Wood, wood},
             {ResourceKind::Stone, stone},
             {ResourceKind::Food, food},
             {ResourceKind::Embers, embers},
             {ResourceKind::Water, water}}};
}

bool IsKnown(ResourceKind kind) { return static_cast<unsigned>(kind) < ResourceKindCount; }
}

int ResourceInventory::Get(ResourceKind kind) const
{
    return IsKnown(kind) ? stock[static_cast<std::size_t>(kind)] : 0;
}

void ResourceInventory::Add(ResourceKind kind, int amount, bool notify)
{
    if (amount == 0) return;
    if (IsKnown(kind))
    {
        int& value = stock[static_cast<std::size_t>(kind)];
        const int old = value;
        value = std::max(0, CappedSum(old, amount));
        if (value != old) ResourceChanged.Raise(kind, value - old);
    }
    if (notify) Changed.Raise();
}

bool ResourceInventory::CanAfford(int wood, int stone, int food, int embers, int water) const
{
    return std::ranges::all_of(Costs(wood, stone, food, embers, water),
                               [this](const Cost& cost) { return Get(cost.Kind) >= cost.Amount; });
}

bool ResourceInventory::Spend(int wood, int stone, int food, int embers, int water)
{
    if (!CanAfford(wood, stone, food, embers, water)) return false;
    const std::array<Cost, 5> costs = Costs(wood, stone, food, embers, water);
    for (const Cost& cost : costs)
    {
        int& value = stock[static_cast<std::size_t>(cost.Kind)];
        value = CappedSum(value, -std::int64_t(cost.Amount));
    }
    for (const Cost& cost : costs)
        if (cost.Amount > 0) ResourceChanged.Raise(cost.Kind, -cost.Amount);
    Changed.Raise();
    return true;
}

int ResourceInventory::SpendUpTo(ResourceKind kind, int maximum)
{
    const int taken = std::min(Get(kind), std::max(0, maximum));
    if (taken > 0) Add(kind, -taken, true);
    return taken;
}

void ResourceInventory::Restore(int wood, int stone, int food, int ironOre, int iron, int embers, int water, int gold)
{
    stock = {wood, stone, food, ironOre, iron, embers, water, gold};
    for (int& value : stock) value = std::max(0, value);
    Changed.Raise();
}
}
