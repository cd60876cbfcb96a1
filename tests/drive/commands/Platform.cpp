/*
 * Gives the test driver commands for what happens around the game: platform events, screen
 * changes, slow files, a stopped service, restarts and the way back into a colony. A command takes
 * its words from play.Words in the order they were typed, and returns an Answer or ends in Fail.
 * The longest path is ComeBack, which wakes the application, signs in, passes the gate, closes
 * pages and then checks that time moves. Those steps depend on their order, since the gate and the
 * pages belong to an open colony.
 */
#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "tests/drive/Commands.h"
#include "tests/drive/play/ColonyPlayer.h"
#include "tests/support/SignIn.h"

#include <chrono>
#include <thread>

using namespace Engine;
using namespace Vantreth;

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
        // Input goes first, so that nothing held down stays held while the application is out of
        // focus.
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
    // Insets follow in the order left, top, right, bottom, and the ones left out stay 0: 800 600
    // 10 20 gives 10, 20, 0, 0.
    for (int side = 0; side < 4 && play.Words.HasMore(); ++side) safe[side] = static_cast<float>(play.Words.Number());
    play.Run.SetScreen(width, height, safe);
    play.Run.Frame();
    play.Run.Frame();
    return {};
}

Answer SlowDown(Play& play)
{
    const std::chrono::milliseconds pause(play.Words.Whole());
    // The pause is captured by copy, because the watcher is still called after this function has
    // returned. Changes other than a sync are not delayed.
    Files::SetWatcher([pause](Files::Change change, const std::string&, const std::string&) {
        if (change == Files::Change::Sync) std::this_thread::sleep_for(pause);
    });
    // What the game itself waits for shows in the stats.
    play.Run.WaitsForFiles = false;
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

// ---- Whatever has happened before, a player must be able to get back to a colony that lives

// A sign-in that waits for a browser holds the form until its code expires.
constexpr double PatienceWithBrowser = 330;

void OpenAnyColony(Play& play, const std::string& name)
{
    // A missing game counts as not open, just like one whose bootstrap is still going on.
    const auto isOpen = [] {
        const VantrethGame* game = VantrethGame::Instance();
        return game && game->BootstrapComplete();
    };
    if (!isOpen() && Player::CanPress("BACK TO SIGN IN"))
    {
        play.Hands.Press("BACK TO SIGN IN");
        play.Run.Frames(2);
    }
    // The wait ends when a colony is open or the form no longer shows that it is connecting. Its
    // result is not used, as SignIn follows in either case.
    play.Run.Until([&] { return isOpen() || !Player::Sees("CONNECTING..."); }, PatienceWithBrowser);
    SignIn(play.Run, play.Hands, name);
}

// The colony stands still without its service. Looking for it again is up to the player.
void PassGate(Play& play)
{
    const HudTimeControl& time = *OpenColony().Hud->Find<HudTimeControl>();
    // Three rounds of up to 20 seconds each, so a gate that stays shut fails after about a minute.
    for (int left = 3; left > 0 && time.IsAccountGateActive(); --left)
    {
        if (Player::CanPress("RECONNECT")) play.Hands.Press("RECONNECT");
        play.Run.Until([&] { return !time.IsAccountGateActive(); }, 20);
    }
    if (time.IsAccountGateActive()) Fail("the colony stays locked");
}

// A resident's new name can be left for later, a child's cannot.
void FinishNaming(Play& play)
{
    if (Player::Sees("ONE-TIME NAME CHANGE")) play.Hands.Press("CANCEL");
    if (!Player::Sees("A NEW GENERATION")) return;
    play.Hands.Press("NEW SUGGESTION");
    play.Run.Frames(2);
    play.Hands.Press("CONFIRM NAME");
}

void CloseEverything(Play& play)
{
    ColonyPlayer me(play.Run);
    me.ClearView();
    FinishNaming(play);
    me.ClearView();
    // A panel that is no page gives null in the cast and is passed over; a single page still open
    // is enough to fail.
    for (const auto& panel : OpenColony().Hud->Panels())
        if (const auto* page = dynamic_cast<const HudPage*>(panel.get()); page && page->IsOpen())
            Fail("page " + std::to_string(static_cast<int>(page->Kind())) + " cannot be closed");
}

Answer ComeBack(Play& play)
{
    Application::SetPaused(false);
    Application::SetFocused(true);
    play.Run.Play(1);
    OpenAnyColony(play, play.Words.Text());
    play.Run.Frames(2);
    PassGate(play);
    CloseEverything(play);

    // A critical alert may stop it once more.
    for (int left = 5; left > 0; --left)
    {
        if (Time::Scale() <= 0) play.Hands.Press("TIME\n");
        const double before = Time::Scaled();
        play.Run.Play(1);
        // More than half a second of game time must pass in a run of one second. From 100 to 101
        // the colony lives; if an alert stops it at 100.3, the next round presses TIME again.
        if (Time::Scaled() > before + 0.5) return {};
    }
    Fail("time stands still");
}

// The functions above have internal linkage, so other files reach a command only through its row
// here.
constexpr Command Rows[] = {
    {"app", "pause|resume|blur|focus|lowmemory", "an event of the platform", TellApp},
    {"screen", "WIDTH HEIGHT [L T R B]", "changes the screen's size and its insets, in pixels", TurnScreen},
    {"disk", "MILLISECONDS", "lets each sync take so long, and frames go on meanwhile", SlowDown},
    {"service", "stop|start", "ends the online service, or brings it back", SwitchService},
    {"back", "NAME", "comes back to the living colony: signs in, closes every page and lets the time run", ComeBack},
    {"restart", "[SECONDS]", "quits, lets so much time pass and starts again on the same data", Restart},
    {"kill", "", "ends the game without any event and starts it again", Kill},
    {"quit", "", "ends as the platform would", Quit},
};
const TablePart<Command> platform("Platform", Rows);
}
