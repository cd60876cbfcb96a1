#pragma once

#include <array>
#include <functional>
#include <utility>
#include <vector>

// The program's frame: eleven steps, always in this order, whatever is built in. Input, interface, sound and drawing
// register what they do in a step; objects and routines have theirs from the start.
namespace Engine
{
enum class FrameStep
{
    // Events are read once; touches, mouse and keys are then fixed for the frame.
    PlatformInput,
    // The immediate GUI first, front to back, then the retained interface.
    UiEvents,
    Starts,
    Updates,
    Routines,
    Animators,
    AfterFrame,
    ScheduledUi,
    UiLayout,
    Removal,
    Drawing,
    Count
};

class Application
{
public:
    // Functions of one step run in the order in which they were added, after the step's own work.
    static void AddStep(FrameStep step, std::function<void()> work);

    // Told the end of every step, to measure how long each takes. None takes the watcher away.
    static void WatchSteps(std::function<void(FrameStep step)> newWatcher) { watcher = std::move(newWatcher); }

    // Each runs once per process: before the first picture, then before the first scene.
    static void BeforeFirstPicture(std::function<void()> hook);
    static void BeforeFirstScene(std::function<void()> hook);

    // Runs the start hooks at the first call. While the application is paused there is no frame: only the routines that
    // asked for it get their steps.
    static void RunFrame();

    // ---- Events of the platform, delivered between frames
    static void SetPaused(bool paused);
    static void SetFocused(bool focused);
    static void WarnLowMemory();
    static bool IsPaused() { return isPaused; }

    // Asks for the end; the loop that runs the frames looks at it.
    static void RequestQuit() { quitRequested = true; }
    static bool IsQuitRequested() { return quitRequested; }

    // The quit event, then everything is destroyed with its callbacks. Afterwards a new start can follow.
    //
    // In between, routines that go on while paused may come to their end: for three seconds at most, and only until
    // somebody asks for the end once more. Nothing else happens meanwhile, and no other event is delivered; the given
    // function reads the platform's.
    static void End(const std::function<void()>& readEvents = {});

    // ---- Memory
    // A cache that can be made anew says here how to trim it. What somebody holds is never touched.
    static void AddTrimmer(std::function<void()> trim);
    // Finished with the next frame's routine step; a routine waits for it with Until.
    static std::function<bool()> UnloadUnusedAssets();
    static void CollectGarbage();

private:
    static void FinishLastWork(const std::function<void()>& readEvents);

    static std::array<std::vector<std::function<void()>>, static_cast<std::size_t>(FrameStep::Count)> steps;
    static std::function<void(FrameStep)> watcher;
    static bool isPaused;
    static bool isFocused;
    static bool isEnding;
    static bool quitRequested;
};
}
