#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <string>

// Every benchmark says in its first lines what it must hold:
//
//     AtMost(state, 0.3ms);                                a round of its loop
//     AtMost(state, "allocations", allocations, 0);        anything else that it has counted
//
// tools/bench prints both beside what was measured and fails at twice a limit. Times are processor time.
using namespace std::chrono_literals;

inline constexpr const char* LimitMark = " at most";
// Counts as a time, in seconds.
inline constexpr const char* RoundTime = "round";

inline void AtMost(benchmark::State& state, std::chrono::duration<double> limit)
{
    state.counters[std::string(RoundTime) + LimitMark] = limit.count();
}

inline void AtMost(benchmark::State& state, const std::string& what, double measured, double limit)
{
    state.counters[what] = measured;
    state.counters[what + LimitMark] = limit;
}

// For work that grows with its data, such as 100 MB in a second.
inline std::chrono::duration<double> TimeFor(std::size_t bytes, double megabytesInASecond)
{
    return std::chrono::duration<double>(static_cast<double>(bytes) / (megabytesInASecond * 1e6));
}
