#pragma once

// What a resident suffers from. Saves store the numbers.
namespace Vantreth
{
enum class IllnessKind : int
{
    None = 0,
    ExposureChill = 1,
    Fever = 2,
    WoundInfection = 3
};
}
