#pragma once

#include "game/Engine.h"
#include "tests/support/Player.h"
#include "tests/support/PrivateFolder.h"

// A game in a private folder that is still empty, with nobody signed in, and the one who plays it.
namespace Vantreth
{
struct PlayedGame : PlayedProgram, Player
{
    explicit PlayedGame(std::int64_t utc = 1'700'000'000,
                        const std::filesystem::path& place = std::filesystem::temp_directory_path())
        : PlayedProgram(utc), Player(static_cast<PlayedProgram&>(*this)), Folder(place)
    {}
    // It saves at its end.
    ~PlayedGame() override { End(); }

    PrivateFolder Folder;
};
}
