#pragma once

#include "engine/data/Files.h"

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>
#include <unistd.h>

// Takes the folder for this program alone, since two would write over each other's colony. Ends with a sentence when it
// can't be written to or another program has it, and has changed nothing there.
inline void OpenDataFolder(const std::string& path)
{
    const auto end = [](const std::string& sentence) {
        std::fprintf(stderr, "%s\n", sentence.c_str());
        std::exit(1);
    };
    try
    {
        Engine::Files::SetFolder(path);
    }
    catch (const Engine::FileError& error)
    {
        end(error.what());
    }
    if (access(path.c_str(), W_OK | X_OK) != 0)
        end("Could not write to the folder " + path + ": " + std::strerror(errno) + '.');
    if (!Engine::Files::LockFolder()) end("Vantreth is already running with this data folder.");
}
