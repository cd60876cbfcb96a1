#pragma once

#include "game/residents/SettlerWorkFocus.h"

#include <cstdint>
#include <string>
#include <string_view>

// What a resident does, and the sentence that tells it. Cards show the sentence; plate and figure follow the kind, by
// its row in game/appearance/DoingLooks.cpp. So a sentence may say whatever it likes.
namespace Vantreth
{
enum class Doing : std::uint8_t
{
    // ---- The sentence alone says it
    Other,
    // For something, or between two things: it stands only for a moment.
    Waiting,

    // ---- Nothing to do
    Ready,
    AwaitingOrder,
    OutOfWork,
    // It would work, but nobody needs what that yields.
    HavingPlenty,
    WaitingSeated,
    LackingRoom,
    LackingBed,

    // ---- Taking up a duty: see OnDuty
    WoodDuty,
    StoneDuty,
    FarmingDuty,
    IndustryDuty,
    CookingDuty,
    WaterDuty,

    // ---- Work
    Moving,
    Chopping,
    Mining,
    Building,
    Hauling,
    Farming,
    Crafting,
    Researching,
    Cooking,
    DrawingWater,
    Hunting,
    DressingGame,
    Fighting,

    // ---- Food and company
    Eating,
    // What it likes best.
    Relishing,
    Drinking,
    Talking,
    Chatting,
    Helping,
    Confiding,
    Celebrating,
    Arguing,
    Apologizing,
    Forgiving,

    // ---- Rest
    Resting,
    Recreation,
    // On its feet.
    Break,
    Recovering,
    NeedingCare,
    Sleeping,
};
constexpr int DoingCount = static_cast<int>(Doing::Sleeping) + 1;

// A sentence that somebody else keeps.
struct Saying
{
    Doing Is = Doing::Ready;
    std::string_view Text = "Waiting";
    bool IsOnTheWay = false;
};

struct Activity
{
    Doing Is = Doing::Ready;
    std::string Text = "Waiting";
    // It is not there yet.
    bool IsOnTheWay = false;

    // Writes over the old text. Whoever says the same in every frame takes no memory for it.
    void Become(const Saying& saying) { Is = saying.Is, Text = saying.Text, IsOnTheWay = saying.IsOnTheWay; }

    bool operator==(const Activity&) const = default;
};

// "Starting wood duty", and on the way "Returning to wood duty".
constexpr Doing OnDuty(SettlerWorkFocus duty)
{
    using enum Doing;
    constexpr Doing Duties[] = {Waiting, WoodDuty, StoneDuty, FarmingDuty, IndustryDuty, CookingDuty, WaterDuty};
    return Duties[IsKnownDuty(duty) ? static_cast<int>(duty) : 0];
}
}
