#pragma once

#include "engine/data/Files.h"

#include <cstdio>
#include <cstdlib>

// Takes the folder for this program alone, since two would write over each other's colony. Ends with a sentence when
// another one has it, and has changed nothing there.
inline void OpenDataFolder(const std::string& path)
{
    Engine::Files::SetFolder(path);
    if (Engine::Files::LockFolder()) return;
    std::fputs("Vantreth is already running with this data folder.\n", stderr);
    std::exit(1);
}
