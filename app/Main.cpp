#include "app/DataFolder.h"
#include "app/Options.h"
#include "app/StartHooks.h"
#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "engine/draw/Display.h"
#include "engine/draw/Quality.h"
#include "engine/input/PlatformEvents.h"
#include "engine/input/Screen.h"
#include "engine/sound/Sound.h"
#include "game/online/VantrethOnlineSystem.h"

#include <SDL.h>

#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <thread>

using namespace Engine;

namespace
{
constexpr const char* Help = R"(Vantreth, a colony on a frontier.

  --window          in a window instead of the whole screen
  --size WxH        in a window or picture of this size, 1280x720 if not given
  --data DIR        where colonies and settings are kept
  --service URL     the online service to play with
  --silent          without sound
  --picture FILE    plays without a screen and leaves what is then to be seen in a PNG file
  --seconds N       how long it plays before the picture is taken, 12 if not given
  --no-graphics     plays without drawing anything, until it is ended
  --help            this text
)";

constexpr const char* NoDisplay = R"(
Vantreth needs a screen, and this machine offers none.
A picture of the game can be had all the same:

    ./play --picture vantreth.png
)";

struct Choice
{
    DisplayMode Mode = DisplayMode::Window;
    int Width = 1280;
    int Height = 720;
    std::string Data = Files::PlatformFolder("vantreth");
    std::string Service;
    bool IsWindowed = false;
    bool IsSilent = false;
    std::string Picture;
    double Seconds = 12;
};

Choice Read(int count, char** texts)
{
    Choice choice;
    bool asksForHelp = false;
    for (Options options(count, texts); options.Next();)
    {
        if (options.Is("--window")) choice.IsWindowed = true;
        else if (options.Is("--size"))
        {
            options.Size(choice.Width, choice.Height);
            choice.IsWindowed = true;
        }
        else if (options.Is("--data")) choice.Data = options.Value();
        else if (options.Is("--service")) choice.Service = options.Value();
        else if (options.Is("--silent")) choice.IsSilent = true;
        else if (options.Is("--seconds")) choice.Seconds = options.Number(0);
        else if (options.Is("--no-graphics")) choice.Mode = DisplayMode::None;
        else if (options.Is("--picture"))
        {
            choice.Picture = options.Value();
            choice.Mode = DisplayMode::Offscreen;
        }
        else if (options.Is("--help")) asksForHelp = true;
        else options.Refuse();
    }
    if (asksForHelp)
    {
        std::fputs(Help, stdout);
        std::exit(0);
    }
    return choice;
}

bool LeavePicture(const std::string& path)
{
    Application::RunFrame();
    const bool isSaved = Display::Read().Save(path);
    if (isSaved) std::printf("The picture is in %s.\n", path.c_str());
    else std::fprintf(stderr, "The picture could not be written to %s.\n", path.c_str());
    return isSaved;
}

// A closed terminal asks for the end like everybody else, unless the game was started with nohup. It may say so twice,
// and a second question would cut the last upload off.
void FollowTerminal()
{
    struct sigaction answer;
    sigaction(SIGHUP, nullptr, &answer);
    if (answer.sa_handler != SIG_DFL) return;
    std::signal(SIGHUP, [](int) {
        std::signal(SIGHUP, SIG_IGN);
        std::raise(SIGTERM);
    });
}

// What the game asks of the window and its device, whenever that changes.
void FollowQuality(bool isWindowed)
{
    static bool letsSleep = false, isFullScreen = false;
    if (letsSleep != Quality::LetsDeviceSleep)
    {
        letsSleep = Quality::LetsDeviceSleep;
        if (letsSleep) SDL_EnableScreenSaver();
        else SDL_DisableScreenSaver();
    }
    if (isWindowed || isFullScreen == Quality::IsFullScreen) return;
    isFullScreen = Quality::IsFullScreen;
    Display::SetFullScreen(isFullScreen);
}

// Frames come in even steps. One that took too long is not made up for.
void Run(const Choice& choice)
{
    using Clock = std::chrono::steady_clock;
    const double seconds = choice.Picture.empty() ? INFINITY : choice.Seconds;
    Clock::time_point next = Clock::now();
    while (!Application::IsQuitRequested() && Time::Real() < seconds)
    {
        PumpPlatformEvents();
        Application::RunFrame();
        // The platform's events set the pace meanwhile.
        if (Application::IsPaused()) continue;
        Display::Present();
        FollowQuality(choice.IsWindowed);
        Sound::Follow();
        next =
            std::max(next + std::chrono::nanoseconds(std::nano::den / std::max(Quality::FrameRate, 1)), Clock::now());
        std::this_thread::sleep_until(next);
    }
}
}

int main(int count, char** texts)
{
    const Choice choice = Read(count, texts);
    const bool leavesPicture = !choice.Picture.empty();
    // Whoever stops reading its messages, as with `less`, plays on. An ignored signal would stay so in the browser that
    // it opens; one that is answered does not.
    std::signal(SIGPIPE, [](int) {});
    OpenDataFolder(choice.Data);
    if (!Display::Open(choice.Mode, choice.Width, choice.Height, "Vantreth"))
    {
        if (choice.Mode == DisplayMode::Window) std::fputs(NoDisplay, stderr);
        return 1;
    }
    Display::DrawOnlyWhenRead(leavesPicture);
    // Also without a window the platform may ask for the end.
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    FollowTerminal();
    Screen::SetSize(Display::Width(), Display::Height());
    if (!choice.IsSilent && choice.Mode == DisplayMode::Window) Sound::Open();

    if (!choice.Service.empty()) Vantreth::VantrethOnlineSystem::UseService(choice.Service);
    AddStartHooks();
    Run(choice);
    const bool isWell = !leavesPicture || LeavePicture(choice.Picture);
    // The last save may still be on its way.
    if (SDL_Window* const window = Display::Window()) SDL_HideWindow(window);
    Sound::Close();
    Application::End(PumpPlatformEvents);
    Display::Close();
    return isWell ? 0 : 1;
}
