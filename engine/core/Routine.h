#pragma once

#include "engine/core/Handle.h"

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Resumable routines. A component starts one with StartRoutine; it ends by itself, by Stop, when its component is
// destroyed or when its object is switched off. Whoever ends it from inside still finishes the current step.
//
//     Routine Greeter::Greet(std::string name)
//     {
//         co_await RealSeconds(2);
//         co_await Until([this] { return isReady; });
//         co_await SayHello(name);        // an inner routine: goes on in the same step in which that one ends
//     }
//
// Arguments are taken by value, and a routine is never started from a temporary lambda that captures: the captures die
// with the lambda. A co_await stands alone in its statement, without temporary records: GCC 12 frees those twice.
namespace Engine
{
class Component;
class RoutineRun;

class [[nodiscard]] Routine
{
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : coroutine(std::exchange(other.coroutine, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(coroutine, other.coroutine);
        return *this;
    }
    ~Routine()
    {
        if (coroutine) coroutine.destroy();
    }

    struct InnerAwaiter;
    InnerAwaiter operator co_await() &&;

private:
    friend class RoutineRun;
    explicit Routine(Coroutine coroutine) : coroutine(coroutine) {}

    Coroutine coroutine;
};

// One started routine with all its inner ones. The routine list owns it until it has ended.
class RoutineRun final : public HandleTarget
{
public:
    RoutineRun(Component& owner, Routine routine);

    bool IsOver() const { return stopped || root.coroutine.done(); }
    bool BelongsTo(const Component& component) const;
    void Stop();

    // Goes on if its wait is over. The frame's number keeps "wait a frame" from ending within the same frame.
    void Step();
    bool GoesOnWhilePaused = false;
    void Resume();

    // ---- For the awaiters
    void WaitFrame(std::coroutine_handle<> at);
    void WaitUntil(std::coroutine_handle<> at, std::function<bool()> condition);

private:
    Handle<Component> owner;
    Routine root;
    std::coroutine_handle<> next;
    std::function<bool()> condition;
    std::uint64_t waitingSinceFrame = 0;
    bool running = false;
    bool stopped = false;
};

class RoutineHandle
{
public:
    RoutineHandle() = default;
    explicit RoutineHandle(RoutineRun& run) : run(&run) {}

    bool IsRunning() const { return run.Get() != nullptr; }
    void Stop()
    {
        if (RoutineRun* target = run) target->Stop();
        run = nullptr;
    }

private:
    Handle<RoutineRun> run;
};

struct Routine::promise_type
{
    RoutineRun* run = nullptr;
    std::coroutine_handle<> continuation;
    std::exception_ptr failure;

    struct FinalAwaiter
    {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Coroutine ended) noexcept
        {
            const std::coroutine_handle<> outer = ended.promise().continuation;
            return outer ? outer : std::noop_coroutine();
        }
        void await_resume() noexcept {}
    };

    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    FinalAwaiter final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }
};

struct Routine::InnerAwaiter
{
    Routine inner;

    bool await_ready() { return false; }
    std::coroutine_handle<> await_suspend(Coroutine outer)
    {
        inner.coroutine.promise().run = outer.promise().run;
        inner.coroutine.promise().continuation = outer;
        return inner.coroutine;
    }
    void await_resume()
    {
        if (inner.coroutine.promise().failure) std::rethrow_exception(inner.coroutine.promise().failure);
    }
};

inline Routine::InnerAwaiter Routine::operator co_await() && { return {std::move(*this)}; }

// Goes on in the next frame.
struct NextFrame
{
    bool await_ready() { return false; }
    void await_suspend(Routine::Coroutine at) { at.promise().run->WaitFrame(at); }
    void await_resume() {}
};

// Looked at in every routine step: the answer of a request, the end of an operation, any condition.
struct Until
{
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}

    bool await_ready() { return false; }
    void await_suspend(Routine::Coroutine at) { at.promise().run->WaitUntil(at, std::move(condition)); }
    void await_resume() {}

    std::function<bool()> condition;
};

// Continues at once. From here on the routine also gets its steps while the application is paused and no frames run:
// for what has to reach its end before the device sleeps.
struct GoOnWhilePaused
{
    bool await_ready() { return false; }
    bool await_suspend(Routine::Coroutine at)
    {
        at.promise().run->GoesOnWhilePaused = true;
        return false;
    }
    void await_resume() {}
};

// The first step at which that much real time has passed, whatever the time scale.
Until RealSeconds(double seconds);

// Owns all runs and gives each its step, in the order in which they were started.
class RoutineList
{
public:
    RoutineHandle Start(Component& owner, Routine routine);
    void Step(bool isPaused = false);
    // There is one that goes on while the application is paused.
    bool HasAnyWhilePaused() const;
    void StopAllOf(const Component& owner);
    void Clear();

private:
    void RemoveEnded();

    std::vector<std::unique_ptr<RoutineRun>> runs;
    int depth = 0;
};
}
