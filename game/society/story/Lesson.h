#pragma once

// What a new player is being shown, in this order. A saved colony holds it as its number.
namespace Vantreth
{
enum class Lesson : int
{
    Welcome,
    Introduction,
    Storage,
    Wood,
    Shelter,
    Trust,
    TimeControl,
    Tasks,
    // Also where nobody teaches.
    Over
};

// Until the lessons are over the colony's stage is the number of the current one.
constexpr int StageOf(Lesson lesson) { return static_cast<int>(lesson); }
}
