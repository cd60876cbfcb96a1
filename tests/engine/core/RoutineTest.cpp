/*
 * Checks when routines go on, what stops them and that what they hold is freed. A Player writes
 * its steps into its own Log, and Guard objects on the routines' stacks write when they are
 * destroyed, so one list shows both order and release. The fixture moves the clock by hand and
 * runs single frames between the comparisons. The last test uses the same player to change an
 * event's subscribers while it is being raised.
 */
#include "engine/core/Application.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
struct Guard
{
    std::string Name;
    std::vector<std::string>* Log;
    // Writes through a pointer into the player's Log, so the player has to outlive the routine
    // that holds the guard.
    ~Guard() { Log->push_back(Name + " freed"); }
};

class Player : public Component
{
public:
    std::vector<std::string> Log;
    bool Ready = false;
    RoutineHandle Own;

    Routine Boot(std::string name)
    {
        Log.push_back(name + " 0");
        co_await NextFrame();
        Log.push_back(name + " 1");
        co_await Inner();
        Log.push_back(name + " 2");
        co_await RealSeconds(1);
        Log.push_back(name + " 3");
    }

    Routine Inner()
    {
        co_await Until([this] { return Ready; });
        Log.push_back("inner");
    }

    Routine LastWords()
    {
        // Holds for the Inner awaited below as well, which ends during the pause.
        co_await GoOnWhilePaused();
        co_await Inner();
        Log.push_back("said");
        co_await NextFrame();
        Log.push_back("awake");
    }

    Routine Waiting()
    {
        const Guard guard{"request", &Log};
        co_await Nested();
        Log.push_back("never");
    }

    Routine Nested()
    {
        const Guard guard{"answer", &Log};
        co_await Until([] { return false; });
    }

    Routine EndsItself()
    {
        const Guard guard{"self", &Log};
        co_await NextFrame();
        Object().Destroy();
        // Destroying the own object doesn't cut the step short; the routine runs on to its next
        // co_await and is not resumed from there.
        Log.push_back("finished the step");
        co_await NextFrame();
        Log.push_back("never");
    }

    Routine Fails()
    {
        co_await NextFrame();
        co_await FailsInside();
        Log.push_back("never");
    }

    Routine FailsInside()
    {
        co_await NextFrame();
        throw std::runtime_error("no answer");
    }
};

class RoutineTest : public testing::Test
{
protected:
    RoutineTest() : player(SceneObject::Create("player").Add<Player>()) { Time::Restart(&clock); }
    ~RoutineTest() override
    {
        Application::End();
        Time::Restart();
    }

    void Frame(double seconds = 0.02)
    {
        clock.Advance(seconds);
        Application::RunFrame();
    }

    ManualClock clock;
    Player& player;
};

using Lines = std::vector<std::string>;
}

TEST_F(RoutineTest, AnOuterRoutineGoesOnInTheStepInWhichTheInnerOneEnds)
{
    Time::SetScale(0);
    RoutineHandle boot = player.StartRoutine(player.Boot("a"));
    // The routine runs to its first co_await inside StartRoutine, before a frame has come.
    EXPECT_EQ(player.Log, Lines({"a 0"}));
    Frame();
    EXPECT_EQ(player.Log, Lines({"a 0", "a 1"}));
    player.Ready = true;
    Frame();
    EXPECT_EQ(player.Log, Lines({"a 0", "a 1", "inner", "a 2"}));
    // RealSeconds doesn't follow the scale, which is 0 here: two frames of 0.5 s complete the one
    // second.
    Frame(0.5);
    EXPECT_TRUE(boot.IsRunning());
    Frame(0.5);
    EXPECT_EQ(player.Log.back(), "a 3");
    EXPECT_FALSE(boot.IsRunning());
}

TEST_F(RoutineTest, OnlyARoutineThatAsksForItGoesOnWhilePaused)
{
    player.StartRoutine(player.Inner());
    player.StartRoutine(player.LastWords());
    Application::SetPaused(true);
    Frame();
    player.Ready = true;
    Frame();
    // This further frame shows that NextFrame doesn't end during the pause, even in the routine
    // that asked to go on: "awake" comes after the pause, following the "inner" of the plain
    // routine.
    Frame();
    EXPECT_EQ(player.Log, Lines({"inner", "said"}));
    Application::SetPaused(false);
    Frame();
    EXPECT_EQ(player.Log, Lines({"inner", "said", "inner", "awake"}));
}

TEST_F(RoutineTest, StoppingFreesWhatTheRoutineHoldsFromTheInside)
{
    RoutineHandle stopped = player.StartRoutine(player.Waiting());
    Frame();
    stopped.Stop();
    Frame();
    // The awaited routine is freed before the one that awaits it, as with nested calls, so a guard
    // inside may still use what the outer one holds.
    EXPECT_EQ(player.Log, Lines({"answer freed", "request freed"}));

    player.Log.clear();
    player.StartRoutine(player.Waiting());
    player.Object().SetActive(false);
    Frame();
    EXPECT_EQ(player.Log, Lines({"answer freed", "request freed"}));
    // An inactive object refuses routines. The body isn't even begun, since "refused 0" would make
    // a third line in the Log.
    EXPECT_FALSE(player.StartRoutine(player.Boot("refused")).IsRunning());
    EXPECT_EQ(player.Log.size(), 2u);
}

TEST_F(RoutineTest, ARoutineThatDestroysItsOwnTreeFinishesTheStepAndNeverResumes)
{
    // The player's own Log goes away with the player, so a second component of the same object
    // copies it out when it is destroyed. The guard's line must be in it by then, which means that
    // the routine is freed before that callback.
    std::vector<std::string> log;
    struct Reporter : Component
    {
        Player* Target = nullptr;
        std::vector<std::string>* Log = nullptr;
        void OnDestroyed() override { *Log = Target->Log; }
    };
    Reporter& reporter = player.Object().Add<Reporter>();
    reporter.Target = &player;
    reporter.Log = &log;
    player.StartRoutine(player.EndsItself());
    Frame();
    EXPECT_EQ(log, Lines({"finished the step", "self freed"}));
    Frame();
    EXPECT_EQ(Scene::ObjectCount(), 0);
}

TEST_F(RoutineTest, AFailureInsideEndsTheWholeRoutineWithOneLogLine)
{
    LogCapture log;
    RoutineHandle handle = player.StartRoutine(player.Fails());
    // The first frame enters FailsInside, the second makes it throw through both routines, and the
    // third shows that nothing follows.
    Frame();
    Frame();
    Frame();
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_TRUE(player.Log.empty());
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Contains("no answer"));
}

TEST_F(RoutineTest, EventHandlersMayComeGoAndDieWhileTheEventIsRaised)
{
    Event<int> changed;
    Player& other = SceneObject::Create("other").Add<Player>();
    // Declared before the first handler, which captures it by reference and reads it only when the
    // event is raised.
    Subscription second = 0;
    changed.Subscribe(player, [&](int value) {
        player.Log.push_back("first " + std::to_string(value));
        changed.Unsubscribe(second);
        other.Destroy();
        changed.Subscribe(player, [&](int) { player.Log.push_back("new"); });
    });
    second = changed.Subscribe(player, [&](int) { player.Log.push_back("second"); });
    changed.Subscribe(other, [&](int) { player.Log.push_back("other"); });

    changed.Raise(7);
    // What the first handler removes or destroys is no longer called in this round, and what it
    // adds is not called yet.
    EXPECT_EQ(player.Log, Lines({"first 7"}));
    player.Log.clear();
    changed.Raise(8);
    // One "new" from the round before; the one added in this round waits again.
    EXPECT_EQ(player.Log, Lines({"first 8", "new"}));
}
