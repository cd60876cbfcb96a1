#include "engine/core/Application.h"
#include "engine/input/Input.h"
#include "tests/drive/Commands.h"

using namespace Engine;

namespace
{
Answer TellApp(Play& play)
{
    const std::string event = play.Words.Text();
    if (event == "pause") Application::SetPaused(true);
    else if (event == "resume") Application::SetPaused(false);
    else if (event == "focus") Application::SetFocused(true);
    else if (event == "lowmemory") Application::WarnLowMemory();
    else if (event == "blur")
    {
        Input::ReleaseAll();
        Application::SetFocused(false);
    }
    else Fail("there is no such event");
    return {};
}

Answer SwitchService(Play& play)
{
    const std::string word = play.Words.Text();
    if (word != "stop" && word != "start") Fail("a service can stop or start");
    if (word == "stop" ? play.Run.StopService() : play.Run.StartService()) return {};
    Fail("the driver has no service to " + word);
}

Answer TurnScreen(Play& play)
{
    const int width = play.Words.Whole(), height = play.Words.Whole();
    if (width < 1 || height < 1) Fail("nothing can be seen on such a screen");
    float safe[4] = {0, 0, 0, 0};
    for (int side = 0; side < 4 && play.Words.HasMore(); ++side) safe[side] = static_cast<float>(play.Words.Number());
    play.Run.SetScreen(width, height, safe);
    play.Run.Frame();
    play.Run.Frame();
    return {};
}

Answer Restart(Play& play)
{
    play.Run.Restart(play.Words.HasMore() ? static_cast<std::int64_t>(play.Words.Seconds()) : 0);
}
Answer Kill(Play& play) { play.Run.Kill(); }

Answer Quit(Play& play)
{
    play.Run.End();
    return {{}, {}, true};
}

constexpr Command Rows[] = {
    {"app", "pause|resume|blur|focus|lowmemory", "an event of the platform", TellApp},
    {"screen", "WIDTH HEIGHT [L T R B]", "changes the screen's size and its insets, in pixels", TurnScreen},
    {"service", "stop|start", "ends the online service, or brings it back", SwitchService},
    {"restart", "[SECONDS]", "quits, lets so much time pass and starts again on the same data", Restart},
    {"kill", "", "ends the game without any event and starts it again", Kill},
    {"quit", "", "ends as the platform would", Quit},
};
const TablePart<Command> platform("Platform", Rows);
}
