#include "tests/drive/Commands.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/text/Text.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveService.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/drive/SignIn.h"

#include <cmath>
#include <cstdlib>
#include <stdexcept>
#include <sys/stat.h>

using namespace Engine;
using namespace Vantreth;

namespace
{
[[noreturn]] void Fail(const std::string& why) { throw std::runtime_error(why); }

// The words after the command's own, read one after the other.
class Arguments
{
public:
    explicit Arguments(const std::vector<std::string>& words) : words(words) {}

    bool HasMore() const { return next < words.size(); }
    const std::string& Text()
    {
        if (!HasMore()) Fail("a value is missing");
        return words[next++];
    }
    double Number()
    {
        const std::string& text = Text();
        char* end = nullptr;
        const double number = std::strtod(text.c_str(), &end);
        if (text.empty() || *end || !std::isfinite(number)) Fail("\"" + text + "\" is no number");
        return number;
    }
    double Seconds()
    {
        const double seconds = Number();
        if (seconds < 0) Fail("time does not run backwards");
        return seconds;
    }
    int Whole() { return static_cast<int>(Number()); }
    Player::Point Point()
    {
        const double x = Number(), y = Number();
        return {static_cast<float>(x), static_cast<float>(y)};
    }

private:
    const std::vector<std::string>& words;
    std::size_t next = 1;
};

struct Play
{
    GameRun& Run;
    Player Hands;
    Arguments Words;
};

// ---- Time

Answer Frames(Play& play)
{
    for (int left = play.Words.Whole(); left > 0; --left) play.Run.Frame();
    return {};
}

Answer RunOn(Play& play)
{
    play.Run.Run(play.Words.Seconds());
    return {};
}

Answer Until(Play& play)
{
    const std::string part = play.Words.Text();
    if (!play.Run.Until([&] { return Player::Sees(part); }, play.Words.Seconds())) Fail("it did not appear in time");
    return {};
}

Answer SkipUtc(Play& play)
{
    play.Run.SkipUtc(static_cast<std::int64_t>(play.Words.Seconds()));
    play.Run.Frame();
    return {};
}

// ---- Hands

Answer Tap(Play& play)
{
    play.Hands.Tap(play.Words.Point());
    return {};
}

Answer Double(Play& play)
{
    const Player::Point point = play.Words.Point();
    play.Hands.Tap(point);
    play.Hands.Tap(point);
    return {};
}

Answer Hold(Play& play)
{
    const Player::Point point = play.Words.Point();
    play.Hands.Hold(point, play.Words.Seconds());
    return {};
}

Answer Press(Play& play)
{
    const std::string caption = play.Words.Text();
    play.Hands.Press(caption, play.Words.HasMore() ? play.Words.Whole() : 1);
    return {};
}

Answer Drag(Play& play)
{
    const Player::Point from = play.Words.Point(), to = play.Words.Point();
    play.Hands.Drag(from, to, play.Words.Seconds());
    return {};
}

Answer Pinch(Play& play)
{
    const double factor = play.Words.Number();
    if (factor <= 0) Fail("the factor must be above 0");
    play.Hands.Pinch(factor, play.Words.Seconds());
    return {};
}

Answer Wheel(Play& play)
{
    const double notches = play.Words.Number();
    play.Hands.Wheel(notches, play.Words.Point());
    return {};
}

Answer PressKey(Play& play)
{
    const Key key = KeyByName(play.Words.Text());
    if (key == Key::None) Fail("there is no such key");
    play.Hands.PressKey(key);
    return {};
}

Answer Type(Play& play)
{
    play.Hands.Type(play.Words.Text());
    return {};
}

// ---- The world

const VantrethGame& OpenColony()
{
    const VantrethGame* game = VantrethGame::Instance();
    if (!game || !game->BootstrapComplete()) Fail("no colony is open");
    return *game;
}

void TapPlace(Play& play, const Vector3& place)
{
    const std::optional<Player::Point> point = Player::Sight(place);
    if (!point) Fail("it cannot be touched from here");
    play.Hands.Tap(*point);
}

Answer TapTile(Play& play)
{
    const VantrethGame& game = OpenColony();
    const int x = play.Words.Whole(), z = play.Words.Whole();
    const WorldTile* tile = game.World->GetTile({x, z});
    if (!tile) Fail("the map has no such tile");
    TapPlace(play, tile->Object().Position());
    return {};
}

Answer TapResident(Play& play)
{
    const std::string name = play.Words.Text();
    for (const Handle<SettlerAgent>& resident : OpenColony().Settlers())
    {
        if (!resident || resident->DisplayName != name) continue;
        TapPlace(play, resident->InteractionPresentationWorldPosition());
        return {};
    }
    Fail("nobody of that name lives here");
}

Answer TapObject(Play& play)
{
    const std::string name = play.Words.Text();
    // Of many the first in reach. The beginning of a name is enough where none is just so: trees are numbered.
    const SceneObject* whole = Scene::Find(name);
    std::vector<const SceneObject*> objects;
    // A group has no component of its own.
    if (whole && whole->IsActive()) objects.push_back(whole);
    for (const Component* component : Scene::All<Component>())
    {
        const SceneObject& object = component->Object();
        if (whole ? object.Name() == name : object.Name().starts_with(name)) objects.push_back(&object);
    }
    for (const SceneObject* object : objects)
    {
        const std::optional<Player::Point> point = Player::Sight(object->Position());
        if (!point) continue;
        play.Hands.Tap(*point);
        return {};
    }
    Fail(objects.empty() ? "there is no such object" : "it cannot be touched from here");
}

// ---- What is said

// Its line feeds would break the row in two.
std::string Row(const std::string& text) { return Replace(text, "\n", "\\n"); }

Answer ListTexts(Play&)
{
    Answer answer;
    for (const VisibleText& text : Player::Texts())
    {
        if (text.Text.empty()) continue;
        std::string row;
        for (const float number : {text.Box.X, text.Box.Y, text.Box.Width, text.Box.Height})
            row += std::to_string(std::lround(number)) + " ";
        answer.Rows.push_back(row + (text.IsEnabled ? "yes " : "no ") + Row(text.Text));
    }
    return answer;
}

Answer Expect(Play& play)
{
    if (!Player::Sees(play.Words.Text())) Fail("no visible text says so");
    return {};
}

Answer Absent(Play& play)
{
    if (Player::Sees(play.Words.Text())) Fail("a visible text says so");
    return {};
}

Answer Toasts(Play& play)
{
    Answer answer;
    for (const std::string& line : play.Run.TakeVoices()) answer.Rows.push_back(Row(line));
    return answer;
}

Answer Shot(Play& play)
{
    const std::string file = play.Words.Text();
    if (!play.Run.Chosen().HasGraphics) Fail("nothing is drawn in this run");
    if (!Display::Read().Save(file)) Fail("the file cannot be written");
    return {};
}

Answer Allow(Play& play)
{
    play.Run.AllowError(play.Words.Text());
    return {};
}

// ---- The platform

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

Answer Save(Play& play)
{
    if (!VantrethGame::Instance()) Fail("no colony is open");
    const std::string path = VantrethSaveService::SavePath();
    // Every save is a new file under the old name.
    const auto find = [&] {
        struct stat found = {};
        stat(path.c_str(), &found);
        return std::pair(found.st_ino, found.st_mtim.tv_sec * 1'000'000'000 + found.st_mtim.tv_nsec);
    };
    const auto before = find();
    OpenColony();
    VantrethGame::Instance()->RequestSave();
    if (play.Run.Until([&] { return find() != before; }, 30)) return {path, {}};
    Fail("nothing was written. " + VantrethSaveService::LastFailureReason());
}

Answer Restart(Play& play) { play.Run.Restart(); }
Answer Kill(Play& play) { play.Run.Kill(); }
Answer Stats(Play& play) { return {play.Run.TakeStats(), {}}; }

Answer Quit(Play& play)
{
    play.Run.End();
    return {{}, {}, true};
}

Answer EnterColony(Play& play)
{
    SignIn(play.Run, play.Hands, play.Words.Text());
    return {};
}

Answer ListCommands(Play& play);

struct Command
{
    const char* Name;
    const char* Values;
    const char* Does;
    Answer (*Act)(Play& play);
};
constexpr Command Commands[] = {
    {"frames", "N", "plays N frames", Frames},
    {"run", "SECONDS", "plays for so long", RunOn},
    {"until", "\"TEXT\" SECONDS", "plays until a visible text contains TEXT", Until},
    {"signin", "NAME", "carries an account through the start-up screens until the colony is open", EnterColony},
    {"tap", "X Y", "touches the screen, in pixels from the top left corner", Tap},
    {"double", "X Y", "touches it twice", Double},
    {"hold", "X Y SECONDS", "touches it for so long", Hold},
    {"press", "\"TEXT\" [N]", "taps the N-th control whose caption contains TEXT", Press},
    {"tile", "X Z", "taps a tile of the map", TapTile},
    {"resident", "\"NAME\"", "taps a resident", TapResident},
    {"object", "\"NAME\"", "taps an object of the scene whose name is or begins like this", TapObject},
    {"drag", "X1 Y1 X2 Y2 SECONDS", "draws a finger over the screen", Drag},
    {"pinch", "FACTOR SECONDS", "moves two fingers apart, or together below 1", Pinch},
    {"wheel", "NOTCHES X Y", "turns the mouse's wheel there", Wheel},
    {"key", "NAME", "presses a key", PressKey},
    {"type", "\"TEXT\"", "types into the field that has the focus", Type},
    {"texts", "", "lists every visible text: left, top, width, height, enabled, text", ListTexts},
    {"expect", "\"TEXT\"", "fails unless a visible text contains TEXT", Expect},
    {"absent", "\"TEXT\"", "fails if one does", Absent},
    {"toasts", "", "lists what the game has told since the last call", Toasts},
    {"shot", "FILE.png", "saves the picture", Shot},
    {"allow", "\"TEXT\"", "an error in the log that contains TEXT is no failure", Allow},
    {"app", "pause|resume|blur|focus|lowmemory", "an event of the platform", TellApp},
    {"screen", "WIDTH HEIGHT [L T R B]", "changes the screen's size and its insets, in pixels", TurnScreen},
    {"service", "stop|start", "ends the online service, or brings it back", SwitchService},
    {"utc", "SECONDS", "sets the clock forward, as if the device had slept", SkipUtc},
    {"save", "", "requests a save, waits for it and prints the file's path", Save},
    {"restart", "", "quits and starts again on the same data", Restart},
    {"kill", "", "ends the game without any event and starts it again", Kill},
    {"stats", "", "what the frames since the last call have cost, but for the pixels", Stats},
    {"quit", "", "ends as the platform would", Quit},
    {"help", "", "lists the commands", ListCommands},
};

Answer ListCommands(Play&)
{
    Answer answer;
    for (const Command& command : Commands)
    {
        std::string usage = std::string(command.Name) + " " + command.Values;
        usage.resize(std::max<std::size_t>(usage.size() + 1, 42), ' ');
        answer.Rows.push_back(usage + command.Does);
    }
    return answer;
}
}

Answer CarryOut(GameRun& run, const std::vector<std::string>& words)
{
    for (const Command& command : Commands)
    {
        if (words.at(0) != command.Name) continue;
        Play play{run, Player(run), Arguments(words)};
        return command.Act(play);
    }
    Fail("there is no command \"" + words.at(0) + "\"");
}
