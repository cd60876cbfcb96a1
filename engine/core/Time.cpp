/*
 * Derives the clocks of game time and real time from one source. BeginFrame moves the per-frame
 * values on together, while Real and Utc ask the source at each call.
 */
#include "engine/core/Time.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace Engine
{
namespace
{
class SystemClock : public ClockSource
{
public:
    double RealSeconds() const override
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    }

    std::int64_t UtcSeconds() const override
    {
        using namespace std::chrono;
        return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
    }
};

const SystemClock systemClock;
}

const ClockSource* Time::source = &systemClock;
// Needs systemClock, which is constructed first because it is defined earlier in this file.
double Time::start = systemClock.RealSeconds();
double Time::scaled = 0;
double Time::scaledStep = 0;
double Time::unscaled = 0;
double Time::unscaledStep = 0;
float Time::scale = 1;
std::uint64_t Time::frame = 0;

std::int64_t ManualClock::UtcSeconds() const { return startUtc + static_cast<std::int64_t>(std::floor(now)); }

double Time::Real() { return source->RealSeconds() - start; }

std::int64_t Time::Utc() { return source->UtcSeconds(); }

void Time::Restart(const ClockSource* newSource)
{
    source = newSource ? newSource : &systemClock;
    start = source->RealSeconds();
    scaled = scaledStep = unscaled = unscaledStep = 0;
    scale = 1;
    frame = 0;
}

void Time::BeginFrame()
{
    const double now = Real();
    // A hitch of 0.5 s gives a step of 0.1, while unscaled below still takes the full time, so the
    // other 0.4 s are not made up in later frames.
    unscaledStep = std::clamp(now - unscaled, 0.0, LongestStep);
    unscaled = now;
    scaledStep = unscaledStep * scale;
    scaled += scaledStep;
    ++frame;
}
}
