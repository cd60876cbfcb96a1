#pragma once

// A resident's lasting duty. Saves store the numbers.
namespace Vantreth
{
enum class SettlerWorkFocus : int
{
    None = 0,
    Wood = 1,
    Stone = 2,
    Farming = 3,
    Industry = 4,
    Cooking = 5,
    Water = 6
};

constexpr bool IsKnownDuty(SettlerWorkFocus duty)
{
    return duty >= SettlerWorkFocus::None && duty <= SettlerWorkFocus::Water;
}

// As activities spell it.
constexpr const char* DutyName(SettlerWorkFocus duty)
{
    constexpr const char* Names[] = {"none", "wood", "stone", "farming", "industry", "cooking", "water"};
    return Names[IsKnownDuty(duty) ? static_cast<int>(duty) : 0];
}
}
