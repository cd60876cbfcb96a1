#pragma once

#include "engine/core/Routine.h"

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

namespace Engine
{
// The one thread for files, beside the main thread. It starts with its first work, does one piece after the other in
// the order in which they were given, and finishes all of them before the program ends.
class FileThread
{
public:
    // Tells the work's number. It must not raise errors.
    static std::uint64_t Start(std::function<void()> work);
    static bool IsDone(std::uint64_t number);
    static void WaitFor(std::uint64_t number);
    // For all that was given so far.
    static void WaitForAll();
};

// A piece of work for that thread. It starts at once and reaches its end whatever becomes of this object; its outcome
// comes back in the routine step.
//
//     const auto read = [path] { return Files::ReadText(path); };
//     const std::string text = co_await FileCall(read);
//
// The work has copies of all that it needs: the main thread goes on meanwhile. An error that it raises is raised again
// where its outcome is taken.
template <class Result>
class FileCall
{
public:
    template <class Work>
    explicit FileCall(Work work) : ending(std::make_shared<Ending>())
    {
        number = FileThread::Start([ending = ending, work = std::move(work)]() mutable {
            try
            {
                ending->Outcome = work();
            }
            catch (...)
            {
                ending->Failure = std::current_exception();
            }
        });
    }

    bool IsOver() const { return FileThread::IsDone(number); }
    // Once. Waits for it if need be.
    Result TakeOutcome()
    {
        FileThread::WaitFor(number);
        if (ending->Failure) std::rethrow_exception(ending->Failure);
        return std::move(*ending->Outcome);
    }

    // ---- For co_await
    bool await_ready() const { return false; }
    void await_suspend(Routine::Coroutine at)
    {
        at.promise().run->WaitUntil(at, [this] { return IsOver(); });
    }
    Result await_resume() { return TakeOutcome(); }

private:
    struct Ending
    {
        std::optional<Result> Outcome;
        std::exception_ptr Failure;
    };

    // Shared with the thread, which writes it until the work is done.
    std::shared_ptr<Ending> ending;
    std::uint64_t number;
};

template <class Work>
FileCall(Work) -> FileCall<std::invoke_result_t<Work&>>;
}
