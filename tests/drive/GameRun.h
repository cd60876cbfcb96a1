#pragma once

#include "engine/core/Application.h"
#include "engine/core/Component.h"
#include "tests/drive/Settings.h"
#include "tests/support/PlayedProgram.h"

#include <array>
#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// What the game has told the player, and when.
struct Voice
{
    std::string Text;
    double At;
    // Other lines have come since. One that has taken its place too early has kept everybody from reading it.
    bool IsGone = false;
    bool CouldBeRead = true;
};

// The running game between two commands: the shipped program's code, watched, with the driver's own service.
class GameRun final : public Engine::PlayedProgram
{
public:
    explicit GameRun(Settings& settings);
    ~GameRun() override;

    // Waits for each answer, so that it takes as many frames on every machine.
    void Frame() override;
    // An error in the log ends it, too.
    bool Until(const std::function<bool()>& condition, double seconds) override;

    void End() override;
    // None of them returns; the script goes on in the new game, first with a command that was not finished, if any.
    [[noreturn]] void Restart(std::int64_t secondsAway = 0, const std::string& unfinished = "");
    [[noreturn]] void Kill();

    void SkipUtc(std::int64_t seconds);
    // The driver's own service, at the same address as before. False when there is none, or nothing to do.
    bool StopService();
    bool StartService();
    // As if the player turned the device or pulled at the window.
    void SetScreen(int width, int height, const float (&safe)[4]);
    void AllowError(const std::string& part) { settings.AllowedErrors.push_back(part); }
    // The first error in the log that was not allowed; empty if there is none.
    std::string Fault() const;

    // What the game has told since the last call of TakeVoices, oldest first.
    const std::vector<Voice>& Voices() const { return voices; }
    std::vector<Voice> TakeVoices() { return std::exchange(voices, {}); }
    // Of all frames since the last call, in one line.
    std::string TakeStats();

    const Settings& Chosen() const { return settings; }

private:
    void StartGame();
    void BuildScene();
    void ListenToVoices();
    void Hear(const std::string& line);
    void SynchronizeService();

    // In seconds, one for each step of the frame.
    using StepCosts = std::array<double, static_cast<std::size_t>(Engine::FrameStep::Count)>;
    struct Costs
    {
        std::vector<double> Frames;
        StepCosts Steps{};
        // Of the longest frame, and when it came.
        StepCosts LongestSteps{};
        double Longest = 0;
        double LongestAt = 0;
        // In which the processor did nothing for a frame, such as for the disk.
        double LongestWait = 0;
    };

    Settings& settings;
    std::shared_ptr<void> scene;
    std::vector<std::string> errors;
    std::vector<Voice> voices;
    Engine::Handle<Engine::Component> listenedTo;
    std::int64_t synchronizedUtc = 0;
    bool isServiceStopped = false;
    Costs costs;
    StepCosts frameSteps{};
    double statsSince = 0;
    double markedCpu = 0;
    std::chrono::steady_clock::time_point markedTime;
    bool hasEnded = false;
};
