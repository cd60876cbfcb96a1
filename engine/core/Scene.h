#pragma once

#include "engine/core/CallbackList.h"
#include "engine/core/SceneObject.h"

#include <functional>
#include <map>

// The one scene: owns all objects and gives their components the callbacks of each frame. The application drives it;
// the game reaches it only through objects, components and the searches here.
namespace Engine
{
class Scene
{
public:
    static Scene& Current();

    // Depth first over the whole scene; destroyed ones never count.
    template <class T>
    static T* First(bool includeInactive = false)
    {
        const std::vector<T*> all = All<T>(includeInactive);
        return all.empty() ? nullptr : all.front();
    }

    template <class T>
    static std::vector<T*> All(bool includeInactive = false)
    {
        std::vector<T*> all;
        for (const SceneObject* object = Current().root.firstChild; object; object = object->nextSibling)
            object->Collect<T>(all, includeInactive);
        return all;
    }

    // The first top-level object of this name, or one below it.
    static SceneObject* Find(std::string_view exactName) { return Current().root.Find(exactName); }
    static int ObjectCount() { return Current().objectCount; }

    // ---- The frame's steps
    void RunStarts();
    void RunUpdates();
    void RunRoutines() { routines.Step(); }
    void RunRoutinesWhilePaused() { routines.Step(true); }
    bool HasRoutinesWhilePaused() const { return routines.HasAnyWhilePaused(); }
    void RunAfterFrame();
    void RunRemoval();

    // Calls every active component that has callbacks for the application's events, in order of creation.
    void TellApp(const std::function<void(Component&)>& call);

    // Components with a callback for the immediate GUI that are active, in order of creation.
    std::vector<Handle<Component>> GuiComponents() const;

    // Destroys everything, with all callbacks.
    void Clear();

private:
    friend class SceneObject;
    friend class Component;

    Scene();

    void Register(Component& component);
    void RefreshLiveness(Component& component);
    // The component's switches have changed: tells it and brings all lists up to date.
    void ApplyActive(Component& component);
    void QueueStart(Component& component);
    void Start(Component& component);
    void Doom(SceneObject& object);
    void Expire(SceneObject& object);
    void Expire(Component& component);
    void Forget(Component& component);

    SceneObject root;
    RoutineList routines;
    CallbackList updates;
    std::map<int, CallbackList> afterFrame;
    std::vector<Component*> appComponents;
    std::vector<Component*> guiComponents;
    std::vector<Handle<Component>> startQueue;
    std::vector<SceneObject*> doomedObjects;
    std::vector<Component*> doomedComponents;
    std::uint64_t nextSequence = 1;
    int nextInstanceId = 1;
    int objectCount = 0;
};
}
