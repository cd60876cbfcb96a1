#pragma once

// What a settler of the store does better than others. Saves store the numbers.
namespace Vantreth
{
enum class StoreSettlerBonusKind : int
{
    Woodwork = 0,
    Mining = 1,
    Recovery = 2,
    Workshop = 3,
    FrontierDefense = 4
};
}
