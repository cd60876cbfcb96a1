#include "engine/core/Application.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/pick/Collider.h"
#include "engine/sound/SoundSource.h"

#include <gtest/gtest.h>

using namespace Engine;

// What a sign-out does: a routine of a child destroys the whole tree in which it runs, and something outside the tree
// builds it anew. Run with the sanitizers, this finds every reference that outlives what it refers to.
namespace
{
class Colony;

struct Tally
{
    int Created = 0;
    int Destroyed = 0;
    int StepsAfterTheEnd = 0;
    Event<int> Noise;
};
Tally* tally = nullptr;

class Resident : public Component
{
public:
    void OnCreated() override
    {
        ++tally->Created;
        tally->Noise.Subscribe(*this, &Resident::Hear);
        StartRoutine(Wander(Object().Name() + ", who wanders about until the very end"));
    }
    void OnUpdate() override { Object().TurnAboutVertical(3); }
    void OnAfterFrame() override { heard += friendOfMine ? friendOfMine->heard : 0; }
    void OnDestroyed() override
    {
        ++tally->Destroyed;
        // Others of the tree may still be looked at, since nothing is freed yet.
        if (Object().Parent()) heard += Object().Parent()->ChildCount();
    }

    Handle<Resident> friendOfMine;

private:
    void Hear(int volume) { heard += volume; }
    Routine Step() { co_await NextFrame(); }
    Routine Wander(std::string name)
    {
        while (!name.empty())
        {
            co_await Step();
            Object().SetLocalPosition(Vector3(static_cast<float>(name.size()), 0, 0));
        }
    }

    int heard = 0;
};

class Reset : public Component
{
public:
    void OnCreated() override { StartRoutine(BuildAnew()); }

private:
    Routine BuildAnew();
};

class Colony : public Component
{
public:
    void OnCreated() override
    {
        Resident* last = nullptr;
        for (int house = 0; house < 5; ++house)
        {
            SceneObject& home = SceneObject::Create("House", &Object());
            home.Add<BoxCollider>();
            home.Add<SoundSource>();
            for (int i = 0; i < 4; ++i)
            {
                Resident& resident = SceneObject::Create("Resident", &home).Add<Resident>();
                resident.friendOfMine = last;
                last = &resident;
            }
        }
        last->StartRoutine(SignOut(*last));
    }

    static Routine SignOut(Resident& leaver)
    {
        co_await NextFrame();
        co_await DestroyEverything(leaver);
        // The tree is gone, the step that destroyed it ends as usual; after it nothing more may run.
        tally->Noise.Raise(1);
        leaver.Object().SetLocalPosition(Vector3(1));
        co_await NextFrame();
        ++tally->StepsAfterTheEnd;
    }

    static Routine DestroyEverything(Resident& leaver)
    {
        SceneObject* root = &leaver.Object();
        while (root->Parent()) root = root->Parent();
        SceneObject::Create("Reset").Add<Reset>();
        root->Destroy();
        EXPECT_EQ(Scene::First<Resident>(true), nullptr);
        EXPECT_FALSE(CastRay({Vector3(0, 50, 0), Vector3(0, -1, 0)}, 150));
        co_return;
    }
};

Routine Reset::BuildAnew()
{
    co_await NextFrame();
    SceneObject::Create("Colony").Add<Colony>();
    Object().Destroy();
}
}

TEST(RebuildTest, ARoutineCanDestroyTheTreeInWhichItRunsAndItIsBuiltAnew)
{
    Tally own;
    tally = &own;
    LogCapture log;
    SceneObject::Create("Colony").Add<Colony>();
    for (int frame = 0; frame < 60; ++frame)
    {
        Application::RunFrame();
        own.Noise.Raise(frame);
        CastRay({Vector3(0, 50, 0), Vector3(0, -1, 0)}, 150);
        // One colony at most, whole or not there at all.
        EXPECT_TRUE(Scene::All<Resident>(true).size() % 20 == 0);
    }
    Application::End();

    EXPECT_GT(own.Created, 20 * 15);
    EXPECT_EQ(own.Created, own.Destroyed);
    EXPECT_EQ(own.StepsAfterTheEnd, 0);
    EXPECT_EQ(Scene::ObjectCount(), 0);
    EXPECT_TRUE(log.Lines().empty());
    tally = nullptr;
}
