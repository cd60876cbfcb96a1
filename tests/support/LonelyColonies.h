#pragma once

#include "tests/support/LonelyColony.h"

#include <optional>
#include <span>
#include <string>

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
// By the name of its row or, for a drawn one, its number. None has another name.
std::optional<LonelyColony> FindLonelyColony(const std::string& name);
}
