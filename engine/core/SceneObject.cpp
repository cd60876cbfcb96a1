/*
 * Keeps the tree of the scene: objects are made, moved to another parent, switched on and off,
 * searched and taken out here. Siblings form a doubly linked list that Link and Unlink edit as a
 * pair. activeInHierarchy is a cached result of the own switch and the parent's state, so after a
 * change of switch or parent ApplyActive refreshes the subtree and then passes the touched
 * components to the scene.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/Scene.h"

namespace Engine
{
SceneObject& SceneObject::Create(std::string_view name, SceneObject* parent)
{
    Scene& scene = Scene::Current();
    SceneObject& object = *new SceneObject(name);
    object.instanceId = scene.nextInstanceId++;
    ++scene.objectCount;
    // Linked below the root at least, because Unlink and RefreshActive read parent without a test
    // for null.
    object.Link(parent ? parent : &scene.root);
    object.activeInHierarchy = object.parent->activeInHierarchy;
    // What is born under a destroyed parent goes with it.
    if (object.parent->destroyed) object.Destroy();
    return object;
}

void SceneObject::Destroy()
{
    // Once unlinked, both sibling pointers are null; a second Unlink would then write null into
    // the parent's firstChild and lastChild and lose all its other children.
    if (destroyed) return;
    Unlink();
    Scene::Current().Doom(*this);
}

void SceneObject::Attach(std::unique_ptr<Component> component, std::uint32_t callbacks)
{
    Component& added = *component.release();
    added.object = this;
    added.callbacks = callbacks;
    Component** link = &firstComponent;
    while (*link) link = &(*link)->nextOnObject;
    *link = &added;
    if (callbacks & Component::MovedCallback) tellsMoves = true;
    Scene::Current().Register(added);
}

// ---- Switches

void SceneObject::SetActive(bool value)
{
    if (activeSelf == value) return;
    activeSelf = value;
    ApplyActive();
}

void SceneObject::ApplyActive()
{
    // First all switches, then the callbacks: these may look at, change or destroy any part of the tree.
    std::vector<Handle<Component>> changed;
    RefreshActive(changed);
    for (const Handle<Component>& handle : changed)
        if (Component* component = handle) Scene::Current().ApplyActive(*component);
}

void SceneObject::RefreshActive(std::vector<Handle<Component>>& changed)
{
    const bool value = activeSelf && parent->activeInHierarchy && !destroyed;
    // Children depend on this value and their own state alone, so an unchanged value ends the
    // walk: an object switched on under an inactive parent stays at false and no component is
    // told.
    if (activeInHierarchy == value) return;
    activeInHierarchy = value;
    for (Component* component = firstComponent; component; component = component->nextOnObject)
        changed.emplace_back(component);
    for (SceneObject* child = firstChild; child; child = child->nextSibling) child->RefreshActive(changed);
}

// ---- The tree

void SceneObject::Link(SceneObject* newParent)
{
    parent = newParent;
    previousSibling = parent->lastChild;
    nextSibling = nullptr;
    (previousSibling ? previousSibling->nextSibling : parent->firstChild) = this;
    parent->lastChild = this;
}

// Leaves the parent's list but still knows the parent, so that a destroyed object keeps its place in the world until
// its memory goes.
void SceneObject::Unlink()
{
    (previousSibling ? previousSibling->nextSibling : parent->firstChild) = nextSibling;
    (nextSibling ? nextSibling->previousSibling : parent->lastChild) = previousSibling;
    previousSibling = nextSibling = nullptr;
}

void SceneObject::SetParent(SceneObject* newParent)
{
    SceneObject* target = newParent ? newParent : &Scene::Current().root;
    if (destroyed || target == parent) return;
    // If the way up from the target meets this object, the target is the object itself or lies
    // below it; linking would close a loop, so the call does nothing.
    for (const SceneObject* above = target; above; above = above->parent)
        if (above == this) return;

    Unlink();
    Link(target);
    MarkMoved();
    if (target->destroyed) return Destroy();
    ApplyActive();
}

std::vector<SceneObject*> SceneObject::Children() const
{
    std::vector<SceneObject*> children;
    for (SceneObject* child = firstChild; child; child = child->nextSibling) children.push_back(child);
    return children;
}

int SceneObject::ChildCount() const
{
    int count = 0;
    for (const SceneObject* child = firstChild; child; child = child->nextSibling) ++count;
    return count;
}

SceneObject* SceneObject::Child(std::string_view exactName) const
{
    for (SceneObject* child = firstChild; child; child = child->nextSibling)
        if (child->Name() == exactName) return child;
    return nullptr;
}

SceneObject* SceneObject::Find(std::string_view exactName) const
{
    // Depth first, without this object itself: with children A and B, a match anywhere below A is
    // returned before B is tested.
    return FindBelow([&](const SceneObject& object) { return object.Name() == exactName; });
}

SceneObject* SceneObject::FindIgnoringCase(std::string_view exactName) const
{
    const Engine::Name wanted(exactName);
    return FindBelow([&](const SceneObject& object) { return object.LowerName() == wanted.Lower(); });
}

SceneObject* SceneObject::FindContaining(std::string_view lowerCasePart) const
{
    // The part must come in lower case, as it is compared unchanged with the lowered name.
    return FindBelow(
        [&](const SceneObject& object) { return object.LowerName().find(lowerCasePart) != std::string::npos; });
}
}
