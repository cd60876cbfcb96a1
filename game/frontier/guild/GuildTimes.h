#pragma once

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "game/Engine.h"

#include <algorithm>
#include <cstdint>

// The hours that the guild keeps, in seconds of UTC.
namespace Vantreth::GuildTimes
{
constexpr std::int64_t AidRefreshSeconds = 300;
constexpr std::int64_t AidRequestCooldownSeconds = 240;
constexpr std::int64_t RallySeconds = 900;
constexpr std::int64_t RallyStrikeCooldownSeconds = 45;
constexpr std::int64_t MobilizationSeconds = 720;

// Never below 0.
inline std::int64_t SecondsUntil(std::int64_t unix)
{
    return std::max<std::int64_t>(0, CappedTimeDifference(unix, Time::Utc()));
}

// Whatever comes every so many seconds is never further away than that, even where the clock was set back.
inline void KeepWithin(std::int64_t period, std::int64_t& unix) { unix = std::min(unix, Time::Utc() + period); }

// How many periods have begun since one has ended; at least 1.
inline std::int64_t PeriodsSince(std::int64_t end, std::int64_t length) { return (Time::Utc() - end) / length + 1; }

// After the longest absence a cycle still grows by no more than this.
constexpr std::int64_t MostMissedPeriods = 1000;
}
