#pragma once

#include "engine/data/FileCall.h"

#include <string>
#include <string_view>

// Small values that outlast the program, by dotted key ("vantreth.audio.effects" style), kept in one file of the
// private data folder. Changes count at once and reach the disk with Flush.
namespace Engine
{
class Preferences
{
public:
    static bool Has(std::string_view key);
    // A value of the other kind reads as the default.
    static int GetInteger(std::string_view key, int otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});

    static void SetInteger(std::string_view key, int value);
    static void SetText(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);

    // Hands the values over to be stored as they are now. The file is replaced as a whole, so that a power cut leaves
    // the old or the new ones. Who relies on it waits for the outcome: false, with a warning in the log, when it
    // failed.
    static FileCall<bool> Flush();
};
}
