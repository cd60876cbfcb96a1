#include "game/residents/SettlerState.h"

#include "engine/core/Time.h"
#include "engine/text/EnumNames.h"

#include <utility>

// Where a resident goes and what it rests for: one way and one pause, so that nothing can be left over from another.
namespace Vantreth
{
// ---- The way

void ResidentWay::Begin(Purpose purpose)
{
    Before = purpose >= Purpose::Order ? Purpose::None : Walk();
    For = purpose;
    Next = 0;
}

void ResidentWay::End()
{
    Points.clear();
    Next = 0;
    For = Before = Purpose::None;
}

// ---- The order

void SettlerState::EndOrder()
{
    Order = {};
    RoutineWaitsUntil = NextJobCheck = 0;
}

void SettlerState::EndWalkOrder()
{
    if (Order.Is == ResidentOrder::Kind::Walk) EndOrder();
}

void SettlerState::StayHere()
{
    constexpr double StaySeconds = 60;
    NextMeetingTime = Time::Scaled() + StaySeconds;
}

// ---- The pause

bool ResidentPause::IsOn() const { return Until > Time::Scaled(); }

const ResidentPause::Effect& ResidentPause::MeaningOf(Kind kind)
{
    constexpr const char* Company = "In a social interaction";
    constexpr const char* Break = "Taking a needs or recreation break";
    static constexpr Effect Effects[] = {
        // SavesEnergy, Comforts, Cures, KeepsToItself
        {false, false, false, false, ""},
        {true, false, true, true, Company},
        {true, false, true, true, Company},
        {true, true, true, false, Break},
        {true, true, true, false, Break},
        {true, true, true, true, "Resting during the scheduled sleep block"},
        {false, true, true, true, "Recovering warmth before work"},
        {false, false, false, true, "Providing direct care for a young family member"},
    };
    static_assert(std::size(Effects) == static_cast<std::size_t>(Kind::Count));
    return RowOf(Effects, kind);
}

bool SettlerState::Rests(bool ResidentPause::Effect::*so) const
{
    return (Pause.IsOn() && Pause.Means().*so) || (Interrupted.IsOn() && Interrupted.Means().*so);
}

void SettlerState::Begin(ResidentPause::Kind kind, double seconds, Activity activity)
{
    CurrentActivity = activity;
    ResidentPause pause{kind, Time::Scaled() + seconds, std::move(activity)};
    // A child's care on a break is part of it, whichever began first.
    if (pause.IsBreak() && Pause.Is == ResidentPause::Kind::FamilyCare)
    {
        Interrupted = std::move(pause);
        return;
    }
    if (Pause.IsBreak() && !pause.IsBreak()) Interrupted = std::move(Pause);
    Pause = std::move(pause);
}

void SettlerState::EndPause()
{
    Pause = std::exchange(Interrupted, {});
    if (Pause.IsOn()) CurrentActivity = Pause.Says;
}

void SettlerState::EndBreak()
{
    if (Pause.IsBreak()) Pause = {};
    Interrupted = {};
}

void SettlerState::EndPauses() { Pause = Interrupted = {}; }
}
