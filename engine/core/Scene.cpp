/*
 * Gives components their callbacks and removes them and their objects in two stages. Register
 * enters a component in the lists that its callbacks call for, ApplyActive tells it when its
 * switches change, and RefreshLiveness sets whether the frame's walks reach it. Destruction at
 * first only marks: Expire makes handles read as none, while the memory stays until RunRemoval has
 * made the last callbacks. Callbacks may create, switch or destroy components, which is why queues
 * are swapped out and handles checked again.
 */
#include "engine/core/Scene.h"

#include "engine/core/Guarded.h"

#include <algorithm>

namespace Engine
{
Scene& Scene::Current()
{
    // Never destroyed: the application clears it while everything that the callbacks need still stands.
    static Scene& scene = *new Scene;
    return scene;
}

Scene::Scene() : root("")
{
    root.activeInHierarchy = true;
    root.worldIsStale = false;
}

// ---- Components come and go

void Scene::Register(Component& component)
{
    component.sequence = nextSequence++;
    const std::uint32_t callbacks = component.callbacks;
    if (callbacks & Component::UpdateCallback) component.updateIndex = updates.Add(component);
    if (callbacks & Component::AfterFrameCallback)
    {
        // Asked once and kept: the index below is valid only in the list of this order.
        component.afterFrameOrder = component.AfterFrameOrder();
        component.afterFrameIndex = afterFrame[component.afterFrameOrder].Add(component);
    }
    if (callbacks & Component::AppCallback) appComponents.push_back(&component);
    if (callbacks & Component::GuiCallback) guiComponents.push_back(&component);

    const Handle<Component> handle(&component);
    Guarded("OnCreated", [&] { component.OnCreated(); });
    if (!handle) return;
    // Still alive although its object is destroyed: Expire did not reach this component when it
    // went through the object.
    if (component.object->destroyed) return component.Destroy();
    ApplyActive(component);
}

void Scene::ApplyActive(Component& component)
{
    const bool active = component.enabled && component.object->activeInHierarchy && !component.destroyed;
    // Disabling the component alone leaves its routines running; switching off its object ends
    // them.
    if (component.hasRoutines && !component.object->activeInHierarchy)
    {
        component.hasRoutines = false;
        routines.StopAllOf(component);
    }
    if (component.active == active) return;
    // Set before the callbacks, so that one that flips a switch again is compared with the new
    // state.
    component.active = active;
    if (active) QueueStart(component);
    RefreshLiveness(component);
    if (active && (component.callbacks & Component::EnabledCallback))
        Guarded("OnEnabled", [&] { component.OnEnabled(); });
    if (!active && (component.callbacks & Component::DisabledCallback))
        Guarded("OnDisabled", [&] { component.OnDisabled(); });
}

void Scene::RefreshLiveness(Component& component)
{
    if (component.updateIndex >= 0)
        updates.SetLive(component.updateIndex, component.active && component.started && component.updating);
    if (component.afterFrameIndex >= 0)
        afterFrame[component.afterFrameOrder].SetLive(component.afterFrameIndex, component.active);
}

void Scene::QueueStart(Component& component)
{
    // Components with only OnUpdate are queued too, since updates wait for started. One switched
    // off and on before its start is queued twice; Start ignores the second entry.
    if (!component.started && (component.callbacks & (Component::StartCallback | Component::UpdateCallback)))
        startQueue.emplace_back(&component);
}

void Scene::Start(Component& component)
{
    if (component.started) return;
    // Set first, so that an OnStart that throws, or switches the component off and on, is not
    // called again.
    component.started = true;
    RefreshLiveness(component);
    if (component.callbacks & Component::StartCallback) Guarded("OnStart", [&] { component.OnStart(); });
}

// ---- The frame

void Scene::RunStarts()
{
    std::vector<Handle<Component>> due;
    due.swap(startQueue);
    // The sort reads through the handles, so those that read as none must go before it.
    std::erase_if(due, [](const Handle<Component>& handle) { return !handle; });
    std::stable_sort(due.begin(), due.end(),
                     [](const Handle<Component>& a, const Handle<Component>& b) { return a->sequence < b->sequence; });
    // One that was switched off meanwhile is queued again when it comes back.
    for (const Handle<Component>& handle : due)
        if (Component* component = handle; component && component->active) Start(*component);
}

void Scene::RunUpdates()
{
    updates.Walk([](Component& component) { Guarded("OnUpdate", [&] { component.OnUpdate(); }); });
}

void Scene::RunAfterFrame()
{
    const std::uint64_t end = nextSequence;
    // An order that appears meanwhile holds only newer components.
    for (auto& [order, list] : afterFrame)
        list.Walk([&](Component& component) {
            // With nextSequence at 8 on entry, components up to 7 are called; one created during
            // the walk gets 8 or more and waits.
            if (component.sequence >= end) return;
            // One switched on after this frame's starts still gets OnStart before its first
            // OnAfterFrame.
            Start(component);
            if (component.active) Guarded("OnAfterFrame", [&] { component.OnAfterFrame(); });
        });
}

void Scene::TellApp(const std::function<void(Component&)>& call)
{
    // A destroyed component stays listed, perhaps still active, until its removal, but even a
    // fresh handle to it reads as none.
    std::vector<Handle<Component>> told(appComponents.begin(), appComponents.end());
    for (const Handle<Component>& handle : told)
        if (Component* component = handle; component && component->active)
            Guarded("An application event", [&] { call(*component); });
}

std::vector<Handle<Component>> Scene::GuiComponents() const
{
    std::vector<Handle<Component>> active;
    for (Component* component : guiComponents)
        if (component->active) active.emplace_back(component);
    return active;
}

// ---- Removal

void Scene::Doom(SceneObject& object)
{
    Expire(object);
    doomedObjects.push_back(&object);
}

void Scene::Expire(SceneObject& object)
{
    object.destroyed = true;
    object.HandleTarget::Expire();
    for (Component* component = object.firstComponent; component; component = component->nextOnObject)
        Expire(*component);
    for (SceneObject* child = object.firstChild; child; child = child->nextSibling) Expire(*child);
}

void Scene::Expire(Component& component)
{
    // Comes first, while handles to the component still let the list find its routines.
    if (component.hasRoutines) routines.StopAllOf(component);
    // The active flag keeps its old value here: ApplyActive in RunRemoval needs the difference to
    // call OnDisabled.
    component.destroyed = true;
    component.HandleTarget::Expire();
    if (component.updateIndex >= 0) updates.SetLive(component.updateIndex, false);
    if (component.afterFrameIndex >= 0) afterFrame[component.afterFrameOrder].SetLive(component.afterFrameIndex, false);
}

void Scene::Forget(Component& component)
{
    if (component.updateIndex >= 0) updates.Remove(component.updateIndex);
    if (component.afterFrameIndex >= 0) afterFrame[component.afterFrameOrder].Remove(component.afterFrameIndex);
    if (component.callbacks & Component::AppCallback) std::erase(appComponents, &component);
    if (component.callbacks & Component::GuiCallback) std::erase(guiComponents, &component);
}

void Scene::RunRemoval()
{
    if (doomedObjects.empty() && doomedComponents.empty()) return;

    // The callbacks may destroy more. Nothing is freed before all of them have run, since they may look at each other.
    std::vector<SceneObject*> objects;
    std::vector<Component*> components;
    std::size_t told = 0;
    while (!doomedObjects.empty() || !doomedComponents.empty())
    {
        components.insert(components.end(), doomedComponents.begin(), doomedComponents.end());
        doomedComponents.clear();
        std::vector<SceneObject*> open;
        open.swap(doomedObjects);
        while (!open.empty())
        {
            SceneObject* object = open.back();
            open.pop_back();
            objects.push_back(object);
            for (Component* component = object->firstComponent; component; component = component->nextOnObject)
                components.push_back(component);
            // Pushed last to first, so that the first child is taken next: an object A with
            // children B and C gives A, B, all below B, then C.
            for (SceneObject* child = object->lastChild; child; child = child->previousSibling) open.push_back(child);
        }

        const std::size_t end = components.size();
        for (std::size_t i = told; i < end; ++i) ApplyActive(*components[i]);
        // The whole round is disabled before its first OnDestroyed. With 3 told and 5 gathered,
        // this round tells those at index 3 and 4.
        for (; told < end; ++told) Guarded("OnDestroyed", [&] { components[told]->OnDestroyed(); });
    }

    for (Component* component : components)
    {
        Forget(*component);
        delete component;
    }
    for (SceneObject* object : objects) delete object;
    objectCount -= static_cast<int>(objects.size());

    // Closing the gaps moves components within the lists, so each one moved must learn its new
    // index.
    updates.CloseHoles([](Component& component, int index) { component.updateIndex = index; });
    for (auto& [order, list] : afterFrame)
        list.CloseHoles([](Component& component, int index) { component.afterFrameIndex = index; });
}

void Scene::Clear()
{
    // Callbacks may still build something; it goes in the next round.
    while (root.firstChild)
    {
        for (SceneObject* object : root.Children()) object->Destroy();
        RunRemoval();
    }
    // The loop is skipped when the root has no children, yet something may already be waiting for
    // removal.
    RunRemoval();
    routines.Clear();
    startQueue.clear();
}
}
