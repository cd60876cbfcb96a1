#include "tests/drive/Commands.h"
#include "tests/drive/LocalService.h"
#include "tests/drive/Script.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <utility>

// Plays the real game from a script. Tests, measurements and people who want to see something all use it.
namespace
{
// False after a failure.
bool Answers(GameRun& run, const std::string& line, bool& ends)
{
    try
    {
        const Answer answer = CarryOut(run, SplitWords(line));
        if (!run.Fault().empty()) throw std::runtime_error("");
        std::printf(answer.Text.empty() ? "ok\n" : "ok %s\n", answer.Text.c_str());
        for (const std::string& row : answer.Rows) std::printf("%s\n", row.c_str());
        ends = answer.Ends;
    }
    catch (const std::exception& failure)
    {
        const std::string why = run.Fault().empty() ? failure.what() : "the game's log has an error: " + run.Fault();
        std::printf("failed: %s\n", why.c_str());
        std::fprintf(stderr, "failed: %s: %s\n", line.c_str(), why.c_str());
        std::fflush(stdout);
        return false;
    }
    std::fflush(stdout);
    return true;
}

bool PlayScript(Settings& settings)
{
    GameRun run(settings);
    // There is something to be seen from the start.
    run.Frame();
    bool isWell = true, ends = false;
    // Whoever asked for the new start still waits for the answer.
    if (settings.IsStartedAnew)
        isWell = Answers(run, settings.Unfinished.empty() ? "frames 0" : std::exchange(settings.Unfinished, ""), ends);
    while (isWell && !ends)
    {
        const std::optional<std::string> line = NextCommand(settings.Script);
        if (!line) break;
        isWell = Answers(run, *line, ends) || (settings.IsByHand && run.Fault().empty());
    }
    run.End();
    if (isWell && !run.Fault().empty())
    {
        std::printf("failed: the game's log has an error: %s\n", run.Fault().c_str());
        isWell = false;
    }
    return isWell;
}
}

int main(int count, char** texts)
{
    Settings settings = Settings::Read(count, texts);
    bool isWell = false;
    try
    {
        isWell = PlayScript(settings);
    }
    catch (const std::exception& failure)
    {
        std::printf("failed: %s\n", failure.what());
    }
    EndLocalService(settings);
    if (settings.IsDataTemporary) std::filesystem::remove_all(settings.Data);
    return isWell ? 0 : 1;
}
