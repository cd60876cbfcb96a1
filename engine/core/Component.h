#pragma once

#include "engine/core/Handle.h"
#include "engine/core/Routine.h"

#include <cstdint>
#include <type_traits>
#include <typeinfo>

// A behaviour or an effect that is attached to a scene object and lives as long as it, unless it is destroyed alone.
// The object owns it; it is made with SceneObject::Add.
//
// The frame calls only the callbacks that a class overrides. They must be public, since Add looks for them.
namespace Engine
{
class SceneObject;

class Component : public HandleTarget
{
public:
    Component() = default;
    virtual ~Component() = default;

    SceneObject& Object() const { return *object; }

    // The own switch, and whether the callbacks and the effect are on at this moment.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActive() const { return active && !destroyed; }

    // Switches the per-frame update alone; the place in the order is kept.
    void SetUpdating(bool value);

    // Removes this component alone. The callbacks and the memory go with the frame's removal step.
    void Destroy();

    // Runs at once up to its first wait. Refused on an inactive object: the handle then reads as ended.
    RoutineHandle StartRoutine(Routine routine);

    // Inside the add call; then enabled, if the object is active.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    // Once in a lifetime, before the first update.
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    // After all updates, by AfterFrameOrder and then by creation: camera 0, bodies of figures 100, labels 200.
    virtual void OnAfterFrame() {}
    virtual int AfterFrameOrder() const { return 0; }
    // Once for each input event and once for drawing.
    virtual void OnGui() {}
    virtual void OnPaused(bool) {}
    virtual void OnFocused(bool) {}
    virtual void OnQuit() {}
    virtual void OnLowMemory() {}
    virtual void OnDestroyed() {}

    // For the engine's own components: the object's place in the world has changed and has not been read since. Must
    // not change the tree.
    virtual void OnMoved() {}

private:
    friend class SceneObject;
    friend class Scene;
    friend class CallbackList;

    enum Callback : std::uint32_t
    {
        EnabledCallback = 1 << 0,
        DisabledCallback = 1 << 1,
        StartCallback = 1 << 2,
        UpdateCallback = 1 << 3,
        AfterFrameCallback = 1 << 4,
        GuiCallback = 1 << 5,
        AppCallback = 1 << 6,
        MovedCallback = 1 << 7,
    };

    template <class T>
    static constexpr std::uint32_t CallbacksOf();

    SceneObject* object = nullptr;
    Component* nextOnObject = nullptr;
    std::uint64_t sequence = 0;
    std::uint32_t callbacks = 0;
    int updateIndex = -1;
    int afterFrameIndex = -1;
    int afterFrameOrder = 0;
    bool enabled = true;
    bool active = false;
    bool updating = true;
    bool started = false;
    bool destroyed = false;
    bool hasRoutines = false;
};

template <class T>
constexpr std::uint32_t Component::CallbacksOf()
{
    // An inherited callback keeps this class in its type.
    const auto plain = [](auto own) { return std::is_same_v<decltype(own), void (Component::*)()>; };
    const auto flagged = [](auto own) { return std::is_same_v<decltype(own), void (Component::*)(bool)>; };
    std::uint32_t mask = 0;
    if (!plain(&T::OnEnabled)) mask |= EnabledCallback;
    if (!plain(&T::OnDisabled)) mask |= DisabledCallback;
    if (!plain(&T::OnStart)) mask |= StartCallback;
    if (!plain(&T::OnUpdate)) mask |= UpdateCallback;
    if (!plain(&T::OnAfterFrame)) mask |= AfterFrameCallback;
    if (!plain(&T::OnGui)) mask |= GuiCallback;
    if (!plain(&T::OnQuit) || !plain(&T::OnLowMemory) || !flagged(&T::OnPaused) || !flagged(&T::OnFocused))
        mask |= AppCallback;
    if (!plain(&T::OnMoved)) mask |= MovedCallback;
    return mask;
}

// The component as a T, or none. Final classes need no search through their bases.
template <class T>
T* ComponentAs(Component* component)
{
    if constexpr (std::is_same_v<T, Component>) return component;
    else if constexpr (std::is_final_v<T>)
        return typeid(*component) == typeid(T) ? static_cast<T*>(component) : nullptr;
    else return dynamic_cast<T*>(component);
}
}
