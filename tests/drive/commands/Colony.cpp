#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveService.h"
#include "tests/drive/Commands.h"
#include "tests/drive/SignIn.h"

#include <sys/stat.h>

using namespace Engine;
using namespace Vantreth;

namespace
{
Answer EnterColony(Play& play)
{
    SignIn(play.Run, play.Hands, play.Words.Text());
    return {};
}

Answer Save(Play& play)
{
    VantrethGame& game = OpenColony();
    const std::string path = VantrethSaveService::SavePath();
    // Every save is a new file under the old name.
    const auto find = [&] {
        struct stat found = {};
        stat(path.c_str(), &found);
        return std::pair(found.st_ino, found.st_mtim.tv_sec * 1'000'000'000 + found.st_mtim.tv_nsec);
    };
    const auto before = find();
    game.RequestSave();
    if (play.Run.Until([&] { return find() != before; }, 30)) return {path, {}};
    Fail("nothing was written. " + VantrethSaveService::LastFailureReason());
}

constexpr Command Rows[] = {
    {"signin", "NAME", "carries an account through the start-up screens until the colony is open", EnterColony},
    {"save", "", "requests a save, waits for it and prints the file's path", Save},
};
const TablePart<Command> colony("Colony", Rows);
}
