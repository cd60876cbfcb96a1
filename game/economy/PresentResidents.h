#pragma once

#include "engine/math/Numbers.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"

// Whoever is neither on an expedition nor captured: the colony's averages, suppers and care count nobody else.
namespace Vantreth
{
// In the order of the colony's list.
template <class Act>
void ForEachPresent(const VantrethGame* game, Act act)
{
    if (!game) return;
    for (SettlerAgent* resident : game->Settlers())
        if (resident && !resident->IsOnExpedition()) act(*resident);
}

template <class Value>
float AverageOfPresent(const VantrethGame* game, float withoutAnybody, Value valueOf)
{
    double sum = 0;
    int count = 0;
    ForEachPresent(game, [&](const SettlerAgent& resident) {
        sum += valueOf(resident);
        ++count;
    });
    return count > 0 ? static_cast<float>(sum / count) : withoutAnybody;
}
}
