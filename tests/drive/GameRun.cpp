#include "tests/drive/GameRun.h"

#include "app/DataFolder.h"
#include "app/StartHooks.h"
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/data/Http.h"
#include "engine/data/Preferences.h"
#include "engine/data/WebPage.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "game/hud/panels/HudSettingsPage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/drive/LocalService.h"
#include "tests/support/DrawingScene.h"
#include "tests/support/GuiScene.h"
#include "tests/support/InterfaceScene.h"
#include "tests/support/Player.h"
#include "tests/support/ThreadSeconds.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <fstream>
#include <numeric>
#include <stdexcept>
#include <thread>
#include <unistd.h>

using namespace Engine;

namespace
{
// The service's clock need not be more exact than this.
constexpr int SecondsBetweenClocks = 30;
// A line that goes earlier has not been read.
constexpr double ReadingSeconds = 2;
// After that the game may give up on it.
constexpr std::chrono::seconds LongestAnswer(20);

constexpr const char* StepNames[] = {"input",     "touches",       "starts", "updates", "routines", "animators",
                                     "late work", "the interface", "layout", "removal", "drawing"};
static_assert(std::size(StepNames) == static_cast<std::size_t>(FrameStep::Count));

int MemoryMb()
{
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return static_cast<int>(resident * sysconf(_SC_PAGESIZE) >> 20);
}
}

GameRun::GameRun(Settings& settings)
    : PlayedProgram(settings.Utc < 0 ? std::time(nullptr) : settings.Utc), settings(settings)
{
    Step = settings.Step;
    SetLogListener([this](LogLevel level, const std::string& text) {
        if (level == LogLevel::Error) errors.push_back(text);
    });
    Random::Seed(settings.Random);
    OpenDataFolder(settings.Data);
    // A script would not let the time run again.
    if (!Preferences::Has(Vantreth::HudSettingsPage::CriticalPausePreference))
        Preferences::SetInteger(Vantreth::HudSettingsPage::CriticalPausePreference, 0);
    // A script has no browser; the game is told that the page is open.
    SetWebPageOpener([](const std::string&) { return true; });

    const DisplayMode mode = settings.HasGraphics ? DisplayMode::Offscreen : DisplayMode::None;
    if (!Display::Open(mode, settings.Width, settings.Height)) std::exit(1);
    Display::DrawOnlyWhenRead(true);
    SetScreen(settings.Width, settings.Height, settings.Safe);

    Application::WatchSteps([this](FrameStep step) {
        const double now = ThreadSeconds();
        frameSteps[static_cast<std::size_t>(step)] += now - markedCpu;
        markedCpu = now;
        markedTime = std::chrono::steady_clock::now();
    });
    if (settings.Scene.empty()) StartGame();
    else BuildScene();
}

GameRun::~GameRun()
{
    End();
    Application::WatchSteps({});
    SetLogListener({});
}

void GameRun::StartGame()
{
    StartLocalService(settings);
    SynchronizeService();
    Vantreth::VantrethOnlineSystem::UseService(settings.Service);
    AddStartHooks();
}

void GameRun::BuildScene()
{
    Application::BeforeFirstScene([this] {
        if (this->settings.Scene == "drawing") DrawingScene::Build();
        else if (this->settings.Scene == "interface") scene = std::make_shared<InterfaceScene>();
        else if (this->settings.Scene == "pages") SceneObject::Create("Pages").Add<GuiScene>();
        else LogError("There is no scene \"" + this->settings.Scene + "\".");
    });
}

void GameRun::SynchronizeService()
{
    SetServiceClock(settings, Clock.UtcSeconds());
    synchronizedUtc = Clock.UtcSeconds();
}

// ---- Frames

void GameRun::Frame()
{
    using RealClock = std::chrono::steady_clock;
    const RealClock::time_point start = RealClock::now();
    const double cpu = markedCpu = ThreadSeconds();
    Present();
    frameSteps = {};
    frameSteps[static_cast<std::size_t>(FrameStep::Drawing)] = ThreadSeconds() - markedCpu;
    markedCpu = ThreadSeconds();

    if (Clock.UtcSeconds() - synchronizedUtc >= SecondsBetweenClocks) SynchronizeService();
    RunFrame(Step);
    // The driver's own wait for files comes after the last step.
    const std::chrono::duration<double> steps = markedTime - start;
    costs.LongestWait = std::max(costs.LongestWait, steps.count() - (markedCpu - cpu));
    const double cost = ThreadSeconds() - cpu;
    costs.Frames.push_back(cost);
    std::ranges::transform(costs.Steps, frameSteps, costs.Steps.begin(), std::plus());
    if (cost > costs.Longest)
    {
        costs.Longest = cost;
        costs.LongestSteps = frameSteps;
        costs.LongestAt = Clock.RealSeconds() - statsSince;
    }
    ListenToVoices();

    // Time stands still while an answer is on its way: no time-out passes, and the same script always has the same end.
    while (HttpCall::CountUnderWay() > 0 && RealClock::now() - start < LongestAnswer)
        std::this_thread::sleep_for(std::chrono::microseconds(200));
}

bool GameRun::Until(const std::function<bool()>& condition, double seconds)
{
    return PlayedProgram::Until([&] { return condition() || !Fault().empty(); }, seconds) && condition();
}

// ---- Ends and new starts

void GameRun::End()
{
    if (hasEnded) return;
    hasEnded = true;
    scene.reset();
    PlayedProgram::End();
    Display::Close();
}

void GameRun::Restart(std::int64_t secondsAway, const std::string& unfinished)
{
    End();
    if (secondsAway > 0) Clock.SkipUtc(secondsAway);
    settings.Unfinished = unfinished;
    Kill();
}

void GameRun::Kill()
{
    // The new program knows nothing of this one's log.
    if (!Fault().empty()) throw std::runtime_error(Fault());
    settings.Utc = Clock.UtcSeconds();
    settings.StartAnew();
}

void GameRun::SkipUtc(std::int64_t seconds)
{
    Clock.SkipUtc(seconds);
    SynchronizeService();
}

bool GameRun::StopService()
{
    if (settings.ServiceProcess == 0) return false;
    EndLocalService(settings);
    return isServiceStopped = true;
}

bool GameRun::StartService()
{
    if (!std::exchange(isServiceStopped, false)) return false;
    const std::string port = settings.Service.substr(settings.Service.rfind(':') + 1);
    settings.Service.clear();
    StartLocalService(settings, port);
    SynchronizeService();
    return true;
}

void GameRun::SetScreen(int width, int height, const float (&safe)[4])
{
    settings.Width = width;
    settings.Height = height;
    std::ranges::copy(safe, settings.Safe);
    PlayedProgram::SetScreen(width, height, {safe[0], safe[1], safe[2], safe[3]});
}

// ---- Reports

std::string GameRun::Fault() const
{
    for (const std::string& error : errors)
    {
        const auto isNamed = [&](const std::string& part) { return error.find(part) != std::string::npos; };
        if (std::ranges::none_of(settings.AllowedErrors, isNamed)) return error;
    }
    return {};
}

void GameRun::ListenToVoices()
{
    const Vantreth::VantrethGame* game = Vantreth::VantrethGame::Instance();
    Vantreth::VantrethHud* hud = game ? game->Hud.Get() : nullptr;
    if (hud == listenedTo) return;
    listenedTo = hud;
    if (hud) hud->Said.Subscribe(*hud, [this](const std::string& line) { Hear(line); });
}

void GameRun::Hear(const std::string& line)
{
    const double now = Clock.RealSeconds();
    // Whoever taps on has read enough.
    const bool isAnswer = !Input::Touches().empty();
    for (Voice& voice : voices)
    {
        if (voice.IsGone || Player::Sees(voice.Text)) continue;
        voice.IsGone = true;
        voice.CouldBeRead = isAnswer || now - voice.At >= ReadingSeconds;
    }
    voices.push_back({line, now});
}

std::string GameRun::TakeStats()
{
    Costs taken = std::exchange(costs, {});
    statsSince = Clock.RealSeconds();
    std::vector<double>& frames = taken.Frames;
    std::ranges::sort(frames);
    const auto count = static_cast<double>(std::max<std::size_t>(frames.size(), 1));
    const double sum = std::accumulate(frames.begin(), frames.end(), 0.0);
    const double slow = frames.empty() ? 0 : frames[(frames.size() * 99 - 1) / 100];
    const auto milliseconds = [](double seconds) { return Decimals(seconds * 1000, 1); };
    const auto perFrame = [&](FrameStep first, FrameStep last) {
        const auto begin = taken.Steps.begin();
        return milliseconds(std::accumulate(begin + static_cast<int>(first), begin + static_cast<int>(last) + 1, 0.0) /
                            count);
    };
    const auto heaviest = std::ranges::max_element(taken.LongestSteps);
    return Fill("frames {0}, cpu {1} ms (99th {2}; updates {3}, layout {4}, drawing {5}), ",
                static_cast<int>(frames.size()), milliseconds(sum / count), milliseconds(slow),
                perFrame(FrameStep::Starts, FrameStep::AfterFrame), perFrame(FrameStep::UiLayout, FrameStep::UiLayout),
                perFrame(FrameStep::Drawing, FrameStep::Drawing)) +
           Fill("longest {0} ms after {1} s ({2} of it in {3}), ", milliseconds(taken.Longest),
                Decimals(taken.LongestAt, 1), milliseconds(*heaviest),
                StepNames[heaviest - taken.LongestSteps.begin()]) +
           Fill("longest wait {0} ms, ", milliseconds(taken.LongestWait)) +
           Fill("draw calls {0}, instances {1}, objects {2}, memory {3} MB", Display::Counts().Calls,
                Display::Counts().Instances, Scene::ObjectCount(), MemoryMb());
}
