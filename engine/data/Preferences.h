#pragma once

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

    // Replaces the file as a whole, so that a power cut leaves the old or the new values. False, with a warning in the
    // log, when that failed.
    static bool Flush();
};
}
