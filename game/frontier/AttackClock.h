#pragma once

#include "engine/core/Time.h"
#include "game/Engine.h"

#include <algorithm>
#include <cstdint>
#include <utility>

namespace Vantreth
{
// The clock by which attacks come: seconds of UTC, but it stands still with the game. Otherwise whoever pauses would be
// attacked at the end of the pause. A device clock that is set back turns it back as little.
class AttackClock
{
public:
    std::int64_t Now() const { return static_cast<std::int64_t>(now); }
    // What the record keeps of a moment of this clock; 0 stays never.
    std::int64_t ToUtc(std::int64_t moment) const { return moment > 0 ? moment + Time::Utc() - Now() : 0; }

    // In every frame. Returns for how many seconds the player was away: the device slept, or the program did. 0 for
    // whoever was there.
    std::int64_t Follow()
    {
        const double passed = Time::Unscaled() - std::exchange(lastFrame, Time::Unscaled());
        const std::int64_t utc = Time::Utc(), passedUtc = utc - std::exchange(lastUtc, utc);
        if (!(Time::ScaledStep() > 0)) return 0;
        // Not every device counts its sleep as time of the program.
        const std::int64_t away = std::max(passedUtc, static_cast<std::int64_t>(passed));
        const bool wasAway = away > LongestFrameSeconds;
        now += wasAway ? static_cast<double>(away) : passed;
        return wasAway ? away : 0;
    }

private:
    static constexpr int LongestFrameSeconds = 10;

    std::int64_t lastUtc = Time::Utc();
    double lastFrame = Time::Unscaled();
    double now = static_cast<double>(lastUtc);
};
}
