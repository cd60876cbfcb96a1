#pragma once

#include "tests/game/residents/LonelyColony.h"

#include <span>

namespace Vantreth
{
struct LonelyColonyRow
{
    const char* Name;
    // How long it is left alone.
    double Days;
    void (*Make)(LonelyColony& colony);
    // The rule that must be mended before it can pass. It is skipped until then.
    const char* Awaits = "";
};

// Two people on a meadow each, unless a row says otherwise.
std::span<const LonelyColonyRow> LonelyColonies();
}
