/*
 * Drives coroutines step by step on behalf of components. The list asks each run to step; a run
 * whose wait is over resumes its innermost suspended coroutine, which ends or names its next wait
 * through WaitFrame or WaitUntil before control comes back. Ended runs stay in the list until no
 * routine is on the stack.
 */
#include "engine/core/Routine.h"

#include "engine/core/Component.h"
#include "engine/core/Guarded.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace Engine
{
RoutineRun::RoutineRun(Component& owner, Routine routine)
    : owner(&owner), root(std::move(routine)), next(root.coroutine)
{
    root.coroutine.promise().run = this;
}

bool RoutineRun::BelongsTo(const Component& component) const { return owner.Get() == &component; }

void RoutineRun::Stop()
{
    stopped = true;
    Expire();
}

void RoutineRun::Step()
{
    // A wait begun in frame 7 ignores every further step of frame 7 and ends in frame 8 at the
    // earliest.
    if (running || IsOver() || waitingSinceFrame == Time::Frame()) return;
    if (condition)
    {
        bool isOver = false;
        const bool failed = !Guarded("A routine's condition", [&] { isOver = condition(); });
        if (failed) Stop();
        if (!isOver || stopped) return;
        // Cleared before the routine goes on, because that may set its next condition at once.
        condition = nullptr;
    }
    Resume();
}

void RoutineRun::Resume()
{
    running = true;
    next.resume();
    running = false;

    if (!root.coroutine.done()) return;
    // An inner routine's failure is rethrown in the one that awaits it; only what nobody caught on
    // the way arrives here.
    if (const std::exception_ptr failure = root.coroutine.promise().failure)
        Guarded("A routine", [&] { std::rethrow_exception(failure); });
    Expire();
}

void RoutineRun::WaitFrame(std::coroutine_handle<> at)
{
    next = at;
    waitingSinceFrame = Time::Frame();
}

void RoutineRun::WaitUntil(std::coroutine_handle<> at, std::function<bool()> newCondition)
{
    next = at;
    condition = std::move(newCondition);
    waitingSinceFrame = ~std::uint64_t(0);
}

Until RealSeconds(double seconds)
{
    const double due = Time::Real() + seconds;
    return Until([due] { return Time::Real() >= due; });
}

RoutineHandle RoutineList::Start(Component& owner, Routine routine)
{
    runs.push_back(std::make_unique<RoutineRun>(owner, std::move(routine)));
    RoutineRun& run = *runs.back();
    // Taken before the first piece runs: a routine that never waits may be freed before the
    // return.
    const RoutineHandle handle(run);
    ++depth;
    run.Resume();
    --depth;
    RemoveEnded();
    return handle;
}

void RoutineList::Step(bool isPaused)
{
    ++depth;
    // Runs started during the walk had their first piece in Start and are stepped from the next
    // walk on.
    const std::size_t count = runs.size();
    for (std::size_t i = 0; i < count; ++i)
        if (!isPaused || runs[i]->GoesOnWhilePaused) runs[i]->Step();
    --depth;
    RemoveEnded();
}

bool RoutineList::HasAnyWhilePaused() const
{
    return std::any_of(runs.begin(), runs.end(),
                       [](const auto& run) { return run->GoesOnWhilePaused && !run->IsOver(); });
}

// Must be called before the owner expires: BelongsTo compares through a handle, which then reads
// as none.
void RoutineList::StopAllOf(const Component& owner)
{
    for (const auto& run : runs)
        if (run->BelongsTo(owner)) run->Stop();
    RemoveEnded();
}

void RoutineList::Clear()
{
    for (const auto& run : runs) run->Stop();
    RemoveEnded();
}

void RoutineList::RemoveEnded()
{
    // A routine that ended itself or others is still on the stack.
    if (depth > 0) return;
    // What the ended ones held may end others or start new ones, so they die outside the list.
    std::vector<std::unique_ptr<RoutineRun>> ended;
    for (auto& run : runs)
        if (run->IsOver()) ended.push_back(std::move(run));
    if (!ended.empty()) std::erase(runs, nullptr);
}
}
