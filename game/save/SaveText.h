#pragma once

#include <memory>
#include <string>
#include <string_view>

// A colony as the text of its file: indented JSON that carries the hash of its own compact form, taken while the hash
// field was empty. White space outside strings may change without harm; anything else breaks the hash. This must hold
// for every version to come: an earlier build knows by it that a colony is whole and only newer, whatever else is in
// it.
namespace Vantreth
{
struct VantrethSaveData;

// Earlier records say nothing of value about the size of their world.
constexpr int FirstVersionWithWorldSize = 185;

// Stamps the record with this build's version and marker and with the hash.
std::string WriteSaveText(VantrethSaveData& record);

struct SaveReading
{
    // None unless the text has passed every check. The colony then means what it would in today's version, in today's
    // world; only its version tells that it is older.
    std::shared_ptr<VantrethSaveData> Record;
    // Empty when it has.
    std::string Failure;
    // The text is whole, but only a later build understands it: it must not be overwritten.
    bool IsFromNewerBuild = false;
};

SaveReading ReadSaveText(std::string_view text);

// The steps of the reading. The first two give why the record is refused, or nothing.
std::string FindImplausible(const VantrethSaveData& record);
std::string MoveOntoTodaysWorld(VantrethSaveData& record);
void ApplyRulesForOldSaves(VantrethSaveData& record);
}
