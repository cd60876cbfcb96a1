#pragma once

// What can be built. Saves store the numbers.
namespace Vantreth
{
enum class BuildingKind : int
{
    Shelter = 0,
    Stockpile = 1,
    Farm = 2,
    LumberCamp = 3,
    Quarry = 4,
    Workshop = 5,
    WoodenWall = 6,
    GuardTower = 7,
    SpikeTrap = 8,
    Kitchen = 9,
    Clinic = 10,
    Well = 11,
    Hearth = 12,
    Bedroll = 13,
    DiningTable = 14,
    WoodenGate = 15,
    ResearchTable = 16,
    ClanTownHall = 17
};

constexpr int BuildingKindCount = 18;
}
