#pragma once

// Saves store the number; one from a damaged or newer file may be none of these.
namespace Vantreth
{
enum class SeasonKind : int
{
    Spring = 0,
    Summer = 1,
    Autumn = 2,
    Winter = 3
};

constexpr bool IsKnown(SeasonKind season) { return season >= SeasonKind::Spring && season <= SeasonKind::Winter; }
}
