#pragma once

#include "tests/drive/GameRun.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What playing one task was like. It outlives a restart of the game.
struct Chapter
{
    std::string Title;
    double Seconds = 0;
    std::int64_t SecondsAway = 0;
    int Acts = 0;

    std::string WaitsFor;
    double Waited = 0;
    std::string LongestWaitFor;
    double LongestWait = 0;

    // And how often.
    std::map<std::string, int> Refusals;
    // With the time of each. What nobody could read is marked.
    std::vector<std::string> Told;

    // So much time has passed; nothing to wait for means that there was something to do.
    void Pass(double seconds, const std::string& waitsFor);
    void Hear(const std::vector<Voice>& voices, double start);
    std::vector<std::string> Report() const;

    void Save(const std::string& file) const;
    // An empty one without a file.
    static Chapter Load(const std::string& file);
};
