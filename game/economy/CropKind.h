#pragma once

// What a farm plot grows. Saves store the numbers.
namespace Vantreth
{
enum class CropKind : int
{
    RootVegetables = 0,
    Grain = 1,
    MedicinalHerbs = 2
};
}
