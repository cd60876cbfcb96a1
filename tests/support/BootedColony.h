#pragma once

#include "engine/core/Log.h"
#include "game/root/VantrethGame.h"
#include "tests/support/PlayedGame.h"
#include "tests/support/SavedColonies.h"

#include <functional>
#include <string>
#include <vector>

namespace Vantreth
{
// The real colony as its boot sets it up, without an account gate, opened as often as a test likes.
class BootedColony : public PlayedGame, public SavedColonies
{
public:
    explicit BootedColony(const std::filesystem::path& place = std::filesystem::temp_directory_path());

    // What the account's file holds, or a new colony.
    VantrethGame& Open();
    // As if the program had been ended and started again.
    VantrethGame& Reopen();

    // Whether these fields are kept: play changes them, the colony is saved and opened again, and each must be as it
    // was. The answer tells which are not, also those that play has left as they were. Empty when all is well:
    //
    //     EXPECT_EQ(Loses({"CaravanCycle", "CaravanReputation"}, [](VantrethGame& game) { … }), "");
    std::string Loses(const std::vector<std::string>& fields, const std::function<void(VantrethGame& game)>& change);

    LogCapture log;
};
}
