#pragma once

// A resident's day: eight blocks of three hours, and how gladly it does each kind of work. Saves store the numbers.
namespace Vantreth
{
enum class ResidentScheduleMode : int
{
    Unrestricted = 0,
    Work = 1,
    Recreation = 2,
    Sleep = 3
};

enum class ResidentJobKind : int
{
    Construction = 0,
    Hauling = 1,
    Farming = 2,
    Wood = 3,
    Stone = 4,
    Hunting = 5,
    Crafting = 6,
    Cooking = 7,
    Water = 8
};

enum class ResidentPriorityLevel : int
{
    Off = 0,
    Low = 1,
    Normal = 2,
    High = 3
};

enum class ResidentRoutineTemplate : int
{
    Balanced = 0,
    EarlyWorker = 1,
    NightWorker = 2,
    Flexible = 3
};

constexpr int ScheduleSlotCount = 8;
constexpr int JobPriorityCount = 9;
}
