/*
 * Hands the run over to LongPlay, which plays until the given number of tasks is done.
 */
#include "tests/drive/play/LongPlay.h"

#include "tests/drive/Commands.h"

namespace
{
Answer PlayOn(Play& play)
{
    const int count = play.Words.Whole();
    // The folder is optional; without it, the results go to "play".
    const std::string folder = play.Words.HasMore() ? play.Words.Text() : "play";
    Vantreth::LongPlay(play.Run, folder).PlayUntil(count);
    return {};
}

constexpr Command Rows[] = {
    {"play", "N [FOLDER]", "plays on until N tasks are done, and leaves a report and pictures in the folder", PlayOn},
};
const TablePart<Command> longPlay("The long play", Rows);
}
