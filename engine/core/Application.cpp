/*
 * Drives the program frame by frame: in each step the scene's own work comes first, then the added
 * functions in order, then the watcher. A pause replaces the whole frame with the routines that
 * run while paused. Platform events reach components as callbacks, except while the last routines
 * finish. End sends the quit event, waits for those routines, clears the scene and resets the
 * flags for another start.
 */
#include "engine/core/Application.h"

#include "engine/core/Guarded.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <chrono>
#include <malloc.h>
#include <thread>

namespace Engine
{
namespace
{
std::vector<std::function<void()>> pictureHooks;
std::vector<std::function<void()>> sceneHooks;
std::vector<std::function<void()>> trimmers;

// Whatever is larger than this goes back to the system at once, and so does a free end of that size. By itself the
// allocator takes the largest block ever freed as its measure, and each thread that has opened a picture keeps the
// room.
constexpr int LargeBlock = 4 << 20;
// The initialiser is there for its two calls, not its value. mallopt returns 0 on failure, and
// then the second call is skipped.
[[maybe_unused]] const bool givesLargeBlocksBack =
    mallopt(M_MMAP_THRESHOLD, LargeBlock) != 0 && mallopt(M_TRIM_THRESHOLD, LargeBlock) != 0;

void RunOnce(std::vector<std::function<void()>>& hooks)
{
    std::vector<std::function<void()>> due;
    // Emptied before the hooks run, so none runs twice, and one that is added meanwhile waits for
    // the next call without disturbing this loop.
    due.swap(hooks);
    for (const auto& hook : due) Guarded("A start hook", hook);
}

void RunOwnWork(FrameStep step)
{
    Scene& scene = Scene::Current();
    switch (step)
    {
    case FrameStep::Starts: return scene.RunStarts();
    case FrameStep::Updates: return scene.RunUpdates();
    case FrameStep::Routines: return scene.RunRoutines();
    case FrameStep::AfterFrame: return scene.RunAfterFrame();
    case FrameStep::Removal: return scene.RunRemoval();
    default: return;
    }
}
}

std::array<std::vector<std::function<void()>>, static_cast<std::size_t>(FrameStep::Count)> Application::steps;
std::function<void(FrameStep)> Application::watcher;
bool Application::isPaused = false;
bool Application::isFocused = true;
bool Application::isEnding = false;
bool Application::quitRequested = false;

void Application::AddStep(FrameStep step, std::function<void()> work)
{
    steps[static_cast<std::size_t>(step)].push_back(std::move(work));
}

void Application::BeforeFirstPicture(std::function<void()> hook) { pictureHooks.push_back(std::move(hook)); }
void Application::BeforeFirstScene(std::function<void()> hook) { sceneHooks.push_back(std::move(hook)); }

void Application::RunFrame()
{
    // Returns before the start hooks, so these wait for the first frame that isn't paused.
    if (isPaused) return Scene::Current().RunRoutinesWhilePaused();
    RunOnce(pictureHooks);
    RunOnce(sceneHooks);
    Time::BeginFrame();
    for (std::size_t step = 0; step < steps.size(); ++step)
    {
        RunOwnWork(static_cast<FrameStep>(step));
        // A function may add work to other steps but not to the running one: push_back could move
        // the list being walked.
        for (const auto& work : steps[step]) Guarded("A step of the frame", work);
        if (watcher) watcher(static_cast<FrameStep>(step));
    }
}

void Application::SetPaused(bool paused)
{
    // While ending, isPaused is held true by FinishLastWork, and a resume event must not clear it.
    if (isPaused == paused || isEnding) return;
    isPaused = paused;
    Scene::Current().TellApp([paused](Component& component) { component.OnPaused(paused); });
}

void Application::SetFocused(bool focused)
{
    if (isFocused == focused || isEnding) return;
    isFocused = focused;
    Scene::Current().TellApp([focused](Component& component) { component.OnFocused(focused); });
}

void Application::WarnLowMemory()
{
    if (isEnding) return;
    Scene::Current().TellApp([](Component& component) { component.OnLowMemory(); });
}

void Application::FinishLastWork(const std::function<void()>& readEvents)
{
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end = Clock::now() + std::chrono::seconds(3);
    // Set directly, so no component hears OnPaused.
    isEnding = isPaused = true;
    // Forgets the request that led here, which would otherwise stop the loop at once. A new one,
    // made while readEvents runs, still cuts the wait short.
    quitRequested = false;
    while (Scene::Current().HasRoutinesWhilePaused() && !quitRequested && Clock::now() < end)
    {
        if (readEvents) readEvents();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Scene::Current().RunRoutinesWhilePaused();
    }
    // isPaused stays true until End has cleared the scene.
    isEnding = false;
}

void Application::End(const std::function<void()>& readEvents)
{
    Scene::Current().TellApp([](Component& component) { component.OnQuit(); });
    FinishLastWork(readEvents);
    Scene::Current().Clear();
    isPaused = false;
    isFocused = true;
    quitRequested = false;
}

void Application::AddTrimmer(std::function<void()> trim) { trimmers.push_back(std::move(trim)); }

std::function<bool()> Application::UnloadUnusedAssets()
{
    // The work is done before returning, so the condition is true whenever it is asked.
    CollectGarbage();
    return [] { return true; };
}

void Application::CollectGarbage()
{
    for (const auto& trim : trimmers) Guarded("Trimming a cache", trim);
    // After the trimmers, so that the memory they freed can go back to the system too.
    malloc_trim(0);
}
}
