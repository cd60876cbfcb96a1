#pragma once

#include <cstdint>
#include <string>
#include <vector>

// How the driver was started. Everything that a new start of the game must know is here, since a restart is a real one:
// the program takes its own place.
struct Settings
{
    std::string Data;
    std::string Service;
    std::string Scene;
    int Width = 1280;
    int Height = 720;
    float Safe[4] = {0, 0, 0, 0};
    double Step = 0.0166667;
    // Negative for now.
    std::int64_t Utc = -1;
    std::uint64_t Random = 1;
    bool HasGraphics = true;
    // In place of a finger.
    bool HasMouse = false;
    // Goes on after a command that failed.
    bool IsByHand = false;

    // Where the script is read from; stays open over a restart, with its place in the file.
    int Script = 0;
    bool IsStartedAnew = false;
    // The command that asked for the new start and goes on in it.
    std::string Unfinished;
    bool IsDataTemporary = false;
    // The driver's own service, 0 without one.
    int ServiceProcess = 0;
    std::vector<std::string> AllowedErrors;

    static Settings Read(int count, char** texts);
    // Never returns. Nothing of the running program gets a last word.
    [[noreturn]] void StartAnew() const;
};
