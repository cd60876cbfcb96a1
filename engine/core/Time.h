#pragma once

#include <cstdint>

// All clocks of the program. They read one replaceable source: the system's for play, a manual one for tests and runs
// that go faster than real time. Everything but Real() and Utc() is fixed for the whole frame.
namespace Engine
{
class ClockSource
{
public:
    virtual ~ClockSource() = default;
    virtual double RealSeconds() const = 0;
    virtual std::int64_t UtcSeconds() const = 0;
};

// Stands still unless it is told to go on. UTC follows the same seconds.
class ManualClock : public ClockSource
{
public:
    explicit ManualClock(std::int64_t utc = 1'700'000'000) : startUtc(utc) {}

    void Advance(double seconds) { now += seconds; }
    // The device slept: UTC has gone on, the program has not.
    void SkipUtc(std::int64_t seconds) { startUtc += seconds; }

    double RealSeconds() const override { return now; }
    std::int64_t UtcSeconds() const override;

private:
    double now = 0;
    std::int64_t startUtc;
};

class Time
{
public:
    // Game time: grows by the frame's step times the scale and stands still during a pause.
    static double Scaled() { return scaled; }
    static double ScaledStep() { return scaledStep; }

    // Real time at the start of the frame, uncut; its step is cut to LongestStep, so that a hitch jumps nothing.
    static double Unscaled() { return unscaled; }
    static double UnscaledStep() { return unscaledStep; }

    // Counts from the next frame's step.
    static float Scale() { return scale; }
    static void SetScale(float value) { scale = value > 0 ? value : 0; }

    // Read live, not per frame.
    static double Real();
    static std::int64_t Utc();

    static std::uint64_t Frame() { return frame; }

    static constexpr double LongestStep = 0.1;

    // The source must outlive its use; none gives the system's clock back. All clocks start anew at 0.
    static void Restart(const ClockSource* source = nullptr);
    static void BeginFrame();

private:
    static const ClockSource* source;
    static double start;
    static double scaled, scaledStep, unscaled, unscaledStep;
    static float scale;
    static std::uint64_t frame;
};
}
