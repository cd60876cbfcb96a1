#pragma once

// What the founders' child takes along from its young years, each need 0..100.
namespace Vantreth
{
struct Upbringing
{
    float Development = 0;
    float Nutrition = 0;
    float Comfort = 0;
    float Learning = 0;
    float FamilyBond = 0;
    int CareActions = 0;
};
}
