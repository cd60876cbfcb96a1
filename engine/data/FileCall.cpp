/*
 * Runs one background thread that works through a queue. Pieces run one at a time in the given
 * order, so two counters are enough: Start hands out the new value of given as the piece's number,
 * and the piece is over once done has reached it. The mutex guards the queue, the counters and the
 * ending flag, and one condition variable serves both the thread and those who wait for it.
 */
#include "engine/data/FileCall.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace Engine
{
namespace
{
class Worker
{
public:
    static Worker& Instance()
    {
        static Worker worker;
        return worker;
    }

    std::uint64_t Start(std::function<void()> work)
    {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(work));
        // Wakes all, because the thread and waiting callers share the condition and a single
        // wake-up could reach the wrong one.
        changed.notify_all();
        return ++given;
    }

    bool IsDone(std::uint64_t number)
    {
        const std::lock_guard lock(mutex);
        return done >= number;
    }

    void WaitFor(std::uint64_t number)
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [&] { return done >= number; });
    }

    void WaitForAll()
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [&] { return done == given; });
    }

private:
    Worker() : thread([this] { Run(); }) {}

    ~Worker()
    {
        {
            const std::lock_guard lock(mutex);
            isEnding = true;
            changed.notify_all();
        }
        thread.join();
    }

    void Run()
    {
        std::unique_lock lock(mutex);
        while (true)
        {
            changed.wait(lock, [&] { return isEnding || !waiting.empty(); });
            // Ends only with an empty queue, so work that was given before the end is still done.
            if (waiting.empty()) return;
            std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            work();
            // What it held goes here as well, and not in a frame.
            work = nullptr;
            lock.lock();
            ++done;
            changed.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    std::uint64_t given = 0;
    std::uint64_t done = 0;
    bool isEnding = false;
    // Declared last: the thread starts during construction and uses the members above, which have
    // to exist by then.
    std::thread thread;
};
}

std::uint64_t FileThread::Start(std::function<void()> work) { return Worker::Instance().Start(std::move(work)); }
bool FileThread::IsDone(std::uint64_t number) { return Worker::Instance().IsDone(number); }
void FileThread::WaitFor(std::uint64_t number) { Worker::Instance().WaitFor(number); }
void FileThread::WaitForAll() { Worker::Instance().WaitForAll(); }
}
