#pragma once

// What a visitor at the gate is good at. Saves store the numbers.
namespace Vantreth
{
enum class VisitorSpecialty : int
{
    Forester = 0,
    Stonewise = 1,
    TrailRunner = 2,
    Kindhearted = 3,
    Hardy = 4,
    Survivor = 5
};
}
