/*
 * Checks that file work runs on another thread in the order it was asked for, and that its result
 * or error comes back to whoever asked. A promise serves as a gate that holds the file thread, so
 * the test decides when work may end. The reader's Text shows what its routine has seen.
 */
#include "engine/data/FileCall.h"
#include "engine/core/SceneObject.h"
#include "tests/support/PlayedProgram.h"

#include <gtest/gtest.h>

#include <future>
#include <stdexcept>
#include <thread>

namespace Engine
{
namespace
{
struct Reader : Component
{
    Routine Read(std::function<std::string()> work)
    {
        Text = "waits";
        Text = co_await FileCall(work);
    }

    std::string Text;
};

struct FileCallTest : testing::Test, PlayedProgram
{
    Reader& reader = SceneObject::Create("Reader").Add<Reader>();
};
}

TEST_F(FileCallTest, WorkIsDoneInItsOrderAndAnswersInTheRoutineStep)
{
    // The closed gate would hold up a frame that waits for the file thread, so frames must not
    // wait here.
    WaitsForFiles = false;
    std::promise<void> gate;
    std::string order;
    FileCall first([&, opened = gate.get_future().share()] {
        opened.wait();
        order += "first ";
        return std::this_thread::get_id();
    });
    reader.StartRoutine(reader.Read([&] { return order += "second"; }));
    Frames(3);
    EXPECT_EQ(reader.Text, "waits");
    EXPECT_FALSE(first.IsOver());

    gate.set_value();
    FileThread::WaitForAll();
    EXPECT_EQ(reader.Text, "waits") << "nothing changes between two frames";
    Frame();
    EXPECT_EQ(reader.Text, "first second");
    EXPECT_NE(first.TakeOutcome(), std::this_thread::get_id());
}

TEST_F(FileCallTest, WorkReachesItsEndWhenNobodyWaitsAnyMore)
{
    WaitsForFiles = false;
    std::promise<void> gate;
    bool isDone = false;
    // share makes the future copyable, which std::function demands of a lambda it keeps.
    reader.StartRoutine(reader.Read([&, opened = gate.get_future().share()] {
        opened.wait();
        isDone = true;
        return std::string("done");
    }));
    reader.Object().Destroy();
    Frame();
    gate.set_value();
    // The work writes to a local variable, so the test must not return before it is done.
    FileThread::WaitForAll();
    EXPECT_TRUE(isDone);
}

TEST_F(FileCallTest, AnErrorComesBackToWhoeverAsked)
{
    const auto fail = []() -> int { throw std::runtime_error("The disk is full."); };
    EXPECT_THROW(FileCall(fail).TakeOutcome(), std::runtime_error);
    EXPECT_EQ(FileCall([] { return 5; }).TakeOutcome(), 5) << "the thread goes on";
}
}
