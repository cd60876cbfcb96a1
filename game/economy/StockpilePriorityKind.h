#pragma once

// Which stockpile is filled first. Saves store the numbers.
namespace Vantreth
{
enum class StockpilePriorityKind : int
{
    Low = 0,
    Normal = 1,
    High = 2,
    Critical = 3
};
}
