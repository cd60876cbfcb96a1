/*
 * Pins down in which order and in which frame components hear their callbacks, and how time and
 * pausing act on them. Witness components write each callback as "object.callback" into the shared
 * list calls; Calls joins and empties it, so a comparison covers what happened since the last one.
 * Frame moves the manual clock, runs one frame and returns that text. A test can hand a witness an
 * action to run inside its update, to build, destroy or throw there. The last test stands apart
 * and looks at how malloc returns large blocks.
 */
#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <malloc.h>

using namespace Engine;

namespace
{
std::vector<std::string> calls;

std::string Calls()
{
    std::string text;
    for (const std::string& call : calls) text += (text.empty() ? "" : " ") + call;
    calls.clear();
    return text;
}

class Witness : public Component
{
public:
    void OnCreated() override { Say("created"); }
    void OnEnabled() override { Say("enabled"); }
    void OnDisabled() override { Say("disabled"); }
    void OnStart() override { Say("start"); }
    void OnUpdate() override
    {
        Say("update");
        // Act is emptied before it runs, so it runs once, even when it throws.
        if (Act) std::exchange(Act, nullptr)();
    }
    void OnAfterFrame() override { Say("after"); }
    void OnDestroyed() override { Say("destroyed"); }

    std::function<void()> Act;

private:
    void Say(const std::string& what) { calls.push_back(Object().Name() + "." + what); }
};

class LateWitness final : public Witness
{
public:
    // Higher than the order of a plain Witness, so this one hears the end of the frame later
    // though it was created earlier.
    int AfterFrameOrder() const override { return 200; }
};

class FrameTest : public testing::Test
{
protected:
    FrameTest() { Time::Restart(&clock); }
    ~FrameTest() override
    {
        // Ending the application makes witnesses write once more, so the list is emptied after it;
        // otherwise the next test would begin with foreign lines.
        Application::End();
        calls.clear();
        Time::Restart();
    }

    // The text also holds what was called between the last reading and this frame.
    std::string Frame(double seconds = 0.02)
    {
        clock.Advance(seconds);
        Application::RunFrame();
        return Calls();
    }

    ManualClock clock;
};
}

TEST_F(FrameTest, CallbacksComeInTheOrderOfCreationAndAfterFrameByItsOwnOrder)
{
    SceneObject::Create("label").Add<LateWitness>();
    SceneObject::Create("camera").Add<Witness>();
    EXPECT_EQ(Calls(), "label.created label.enabled camera.created camera.enabled");
    EXPECT_EQ(Frame(), "label.start camera.start label.update camera.update camera.after label.after");
    EXPECT_EQ(Frame(), "label.update camera.update camera.after label.after");
}

TEST_F(FrameTest, WhatIsBuiltDuringTheUpdatesShowsUpInTheSamePictureAndUpdatesInTheNextFrame)
{
    Witness& builder = SceneObject::Create("builder").Add<Witness>();
    SceneObject& sleeper = SceneObject::Create("sleeper");
    sleeper.SetActive(false);
    sleeper.Add<Witness>();
    EXPECT_EQ(Calls(), "builder.created builder.enabled sleeper.created");

    builder.Act = [&] {
        sleeper.SetActive(true);
        SceneObject::Create("new").Add<Witness>();
    };
    // Both newcomers miss the updates already under way, but get their start and their after-frame
    // call in this frame. The sleeper was created while its object was inactive, so it is enabled
    // only now.
    EXPECT_EQ(Frame(), "builder.start builder.update sleeper.enabled new.created new.enabled "
                       "builder.after sleeper.start sleeper.after new.start new.after");
    EXPECT_EQ(Frame(), "builder.update sleeper.update new.update builder.after sleeper.after new.after");
}

TEST_F(FrameTest, ADestroyedTreeIsGoneAtOnceAndToldAtTheEndOfTheFrame)
{
    Witness& hunter = SceneObject::Create("hunter").Add<Witness>();
    SceneObject& animal = SceneObject::Create("animal");
    Witness& heart = SceneObject::Create("heart", &animal).Add<Witness>();
    Frame();

    const Handle<SceneObject> animalHandle(&animal);
    const Handle<Witness> heartHandle(&heart);
    hunter.Act = [&] {
        animal.Destroy();
        EXPECT_FALSE(animalHandle);
        EXPECT_FALSE(heartHandle);
        // A handle made after the destruction is empty too, although the reference itself can
        // still be used until the end of the frame.
        EXPECT_FALSE(Handle<Witness>(&heart));
        EXPECT_EQ(Scene::Find("animal"), nullptr);
        // Whoever still stands on the stack of the destroyed one finishes safely.
        EXPECT_EQ(heart.Object().Parent()->Name(), "animal");
    };
    // The heart hears that it is disabled and destroyed only after the after-frame calls, and gets
    // no update in between.
    EXPECT_EQ(Frame(), "hunter.update hunter.after heart.disabled heart.destroyed");
    EXPECT_EQ(Frame(), "hunter.update hunter.after");
    EXPECT_EQ(Scene::ObjectCount(), 1);
}

TEST_F(FrameTest, SwitchesActOnlyWhenTheEffectiveStateChanges)
{
    SceneObject& house = SceneObject::Create("house");
    SceneObject& lamp = SceneObject::Create("lamp", &house);
    Witness& light = lamp.Add<Witness>();
    Frame();

    house.SetActive(false);
    // The lamp is already off through the house, so its own switch changes nothing yet. It does
    // keep the lamp dark when the house comes back, hence one message for three calls.
    lamp.SetActive(false);
    house.SetActive(true);
    EXPECT_EQ(Calls(), "lamp.disabled");
    lamp.SetActive(true);
    light.SetEnabled(false);
    light.SetEnabled(false);
    EXPECT_EQ(Calls(), "lamp.enabled lamp.disabled");
    EXPECT_EQ(Frame(), "");
    light.SetEnabled(true);
    // This takes away the update alone; the after-frame call still comes. There is no second start
    // either, since the component has had its own.
    light.SetUpdating(false);
    EXPECT_EQ(Frame(), "lamp.enabled lamp.after");

    // The component can't be found from here on, but it is told at the end of the next frame.
    light.Destroy();
    EXPECT_EQ(lamp.Get<Witness>(), nullptr);
    EXPECT_EQ(Frame(), "lamp.disabled lamp.destroyed");
}

TEST_F(FrameTest, AnExceptionEndsOnlyItsCallback)
{
    LogCapture log;
    Witness& first = SceneObject::Create("first").Add<Witness>();
    SceneObject::Create("second").Add<Witness>();
    first.Act = [] { throw std::runtime_error("no wood"); };
    // The first witness throws in its update; the second must still get its own in the same frame.
    EXPECT_NE(Frame().find("second.update"), std::string::npos);
    EXPECT_TRUE(log.Contains("no wood"));
}

TEST_F(FrameTest, ClocksFollowScaleAndCutHitches)
{
    Frame(0.05);
    Time::SetScale(2);
    // A new scale doesn't touch time already counted: 0.05 stays, and the next 0.05 counts double,
    // which gives 0.15.
    EXPECT_DOUBLE_EQ(Time::Scaled(), 0.05);
    Frame(0.05);
    EXPECT_NEAR(Time::Scaled(), 0.15, 1e-12);
    EXPECT_NEAR(Time::ScaledStep(), 0.1, 1e-12);

    // A frame of 3 s is cut to a step of 0.1, or 0.2 at double scale. The unscaled clock still
    // counts it whole: 0.05 + 0.05 + 3 = 3.1.
    Frame(3);
    EXPECT_NEAR(Time::ScaledStep(), 0.2, 1e-12);
    EXPECT_NEAR(Time::UnscaledStep(), 0.1, 1e-12);
    EXPECT_NEAR(Time::Unscaled(), 3.1, 1e-12);

    Time::SetScale(0);
    Frame(0.05);
    EXPECT_EQ(Time::ScaledStep(), 0);
    EXPECT_GT(Time::UnscaledStep(), 0);
}

TEST_F(FrameTest, APausedApplicationSavesInsideTheEventAndRunsNoFrames)
{
    struct Saver : Component
    {
        void OnPaused(bool paused) override { calls.push_back(paused ? "paused" : "resumed"); }
        void OnUpdate() override { calls.push_back("update"); }
        void OnQuit() override { calls.push_back("quit"); }
    };
    SceneObject::Create("root").Add<Saver>();
    Application::SetPaused(true);
    // Read before another frame runs, so the callback must have come inside SetPaused itself.
    EXPECT_EQ(Calls(), "paused");
    EXPECT_EQ(Frame(), "");
    Application::SetPaused(false);
    EXPECT_EQ(Frame(), "resumed update");
    Application::End();
    EXPECT_EQ(Calls(), "quit");
    EXPECT_EQ(Scene::ObjectCount(), 0);
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
// Each thread that has opened a picture would otherwise keep its room.
TEST(MemoryTest, ALargeBlockIsGivenBackThoughOneWasFreedBefore)
{
    constexpr std::size_t Picture = 25 << 20;
    // The volatile pointers keep the compiler from dropping a block that nobody uses.
    void* volatile first = std::malloc(Picture);
    std::free(first);
    // hblkhd counts the bytes that malloc has mapped directly from the system. By default glibc
    // raises its threshold for mapping once a mapped block is freed, and would then take the
    // second block from the heap, where this number doesn't grow.
    const std::size_t before = mallinfo2().hblkhd;
    void* volatile second = std::malloc(Picture);
    EXPECT_GE(mallinfo2().hblkhd, before + Picture);
    std::free(second);
}
#endif
