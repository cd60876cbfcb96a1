/*
 * Turns the command line into Settings and Settings back into a command line. Read does the first
 * at the start of the program and makes a data folder if none was named. StartAnew does the
 * second: it writes the settings as options and replaces the running program with a fresh copy of
 * itself, whose Read takes them up again. The two must therefore agree on the name and form of
 * what they hand over.
 */
#include "tests/drive/Settings.h"

#include "app/Options.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

namespace
{
constexpr const char* Help = R"(Plays Vantreth without a person.

    vantreth-drive [options] [SCRIPT]

The commands, one a line, come from the file or from standard input; "help" lists them. The first one that fails ends
the run with exit code 1, and so does an error in the game's log.

  --data DIR        the private data folder, made if missing; otherwise a new one that is deleted at the end
  --service URL     the online service; otherwise one of its own, in the data folder
  --size WxH        the screen in pixels, 1280x720 if not given
  --safe L,T,R,B    what notches and bars cover at its sides, in pixels
  --step SECONDS    the length of every frame, 0.0166667 if not given
  --utc SECONDS     the date and time at the start, now if not given
  --random N        the seed of whatever is left to chance, 1 if not given
  --mouse           taps and drags with a mouse, not with a finger
  --no-graphics     draws nothing; otherwise just the frames that a script looks at are really drawn
  --by-hand         goes on after a command that failed, for somebody who plays along
  --scene NAME      one of the demonstrations "drawing", "interface" and "pages" in place of the game
)";

std::string NewFolder()
{
    const char* place = std::getenv("TMPDIR");
    // mkdtemp writes the final name over the six X in place, so it needs a string of its own that
    // can be changed.
    std::string name = std::string(place ? place : "/tmp") + "/vantreth-drive-XXXXXX";
    if (mkdtemp(name.data())) return name;
    std::perror("No data folder can be made");
    std::exit(2);
}
}

Settings Settings::Read(int count, char** texts)
{
    Settings settings;
    for (Options options(count, texts); options.Next();)
    {
        if (options.Is("--data")) settings.Data = options.Value();
        else if (options.Is("--service")) settings.Service = options.Value();
        else if (options.Is("--scene")) settings.Scene = options.Value();
        else if (options.Is("--size")) options.Size(settings.Width, settings.Height);
        else if (options.Is("--safe")) options.Insets(settings.Safe);
        else if (options.Is("--step")) settings.Step = options.Number(0.0001);
        else if (options.Is("--utc")) settings.Utc = static_cast<std::int64_t>(options.Number(0));
        else if (options.Is("--random")) settings.Random = static_cast<std::uint64_t>(options.Number(0));
        else if (options.Is("--no-graphics")) settings.HasGraphics = false;
        else if (options.Is("--mouse")) settings.HasMouse = true;
        else if (options.Is("--by-hand")) settings.IsByHand = true;
        else if (options.Is("--help"))
        {
            std::fputs(Help, stdout);
            // The data folder is made after the loop, so asking for help leaves none behind.
            std::exit(0);
        }
        // What StartAnew hands on.
        else if (options.Is("--started-anew")) settings.IsStartedAnew = true;
        else if (options.Is("--unfinished")) settings.Unfinished = options.Value();
        else if (options.Is("--script-descriptor")) settings.Script = std::atoi(options.Value().c_str());
        else if (options.Is("--service-process")) settings.ServiceProcess = std::atoi(options.Value().c_str());
        else if (options.Is("--temporary-data")) settings.IsDataTemporary = true;
        else if (options.Is("--allow")) settings.AllowedErrors.push_back(options.Value());
        else if (options.IsPlain() && settings.Script == 0)
        {
            // Opened without O_CLOEXEC, so that the descriptor outlives execv in StartAnew. A
            // second plain argument finds Script no longer 0 and is refused.
            settings.Script = open(options.Text(), O_RDONLY);
            if (settings.Script >= 0) continue;
            std::fprintf(stderr, "%s cannot be read: %s.\n", options.Text(), std::strerror(errno));
            std::exit(2);
        }
        else options.Refuse();
    }
    if (settings.Data.empty())
    {
        // The folder's name and the mark that it is temporary both go through a restart, so the
        // new program keeps the data and main still deletes it at the end.
        settings.Data = NewFolder();
        settings.IsDataTemporary = true;
    }
    return settings;
}

// A new field in Settings needs an option here and in Read, or it falls back to its default at a
// restart.
void Settings::StartAnew() const
{
    // To the last digit, so that the new game's frames are as long as before.
    const auto text = [](auto number) {
        // to_chars writes the shortest text that reads back as the same number, so 0.0166667 stays
        // as it is. A double takes at most 24 characters. No zero is added at the end, hence the
        // string is made from the two pointers.
        char digits[32];
        return std::string(digits, std::to_chars(digits, std::end(digits), number).ptr);
    };
    std::vector<std::string> texts = {"vantreth-drive", "--data", Data, "--size", text(Width) + "x" + text(Height)};
    const auto add = [&](const char* name, std::string value) {
        texts.push_back(name);
        texts.push_back(std::move(value));
    };
    if (!Service.empty()) add("--service", Service);
    if (!Scene.empty()) add("--scene", Scene);
    add("--safe", text(Safe[0]) + "," + text(Safe[1]) + "," + text(Safe[2]) + "," + text(Safe[3]));
    add("--step", text(Step));
    add("--utc", text(Utc));
    add("--random", text(Random));
    if (!HasGraphics) texts.push_back("--no-graphics");
    if (HasMouse) texts.push_back("--mouse");
    if (IsByHand) texts.push_back("--by-hand");
    // Makes main answer first for the command that asked for the restart, before it reads on in
    // the script.
    texts.push_back("--started-anew");
    if (!Unfinished.empty()) add("--unfinished", Unfinished);
    add("--script-descriptor", text(Script));
    add("--service-process", text(ServiceProcess));
    if (IsDataTemporary) texts.push_back("--temporary-data");
    for (const std::string& allowed : AllowedErrors) add("--allow", allowed);

    std::vector<char*> arguments;
    // These pointers lead into the strings in texts, so nothing may be added to texts from here
    // on: growing would move the strings. execv needs the null at the end.
    for (std::string& argument : texts) arguments.push_back(argument.data());
    arguments.push_back(nullptr);
    // Output still in the buffers would be lost, since execv replaces the whole memory.
    std::fflush(nullptr);
    if (Script > 3) close_range(3, static_cast<unsigned>(Script) - 1, 0);
    close_range(Script < 3 ? 3 : static_cast<unsigned>(Script) + 1, ~0u, 0);
    // Comes back just on failure. The process keeps its id, so whoever started the driver still
    // waits for the right one.
    execv("/proc/self/exe", arguments.data());
    std::perror("The game cannot be started again");
    // Unlike exit, this runs no exit handlers and no destructors of static objects.
    _exit(1);
}
