#pragma once

// How good the last meal was. Saves store the numbers.
namespace Vantreth
{
enum class MealQualityKind : int
{
    FieldRation = 0,
    Simple = 1,
    Prepared = 2,
    Comforting = 3,
    Feast = 4
};
}
