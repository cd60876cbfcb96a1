#include "engine/core/Component.h"

#include "engine/core/Scene.h"

namespace Engine
{
void Component::SetEnabled(bool value)
{
    if (enabled == value) return;
    enabled = value;
    Scene::Current().ApplyActive(*this);
}

void Component::SetUpdating(bool value)
{
    if (updating == value) return;
    updating = value;
    Scene::Current().RefreshLiveness(*this);
}

void Component::Destroy()
{
    if (destroyed) return;
    Scene& scene = Scene::Current();

    // It leaves the object's list at once, so that no search finds it; the way up to the object stays until removal.
    Component** link = &object->firstComponent;
    while (*link != this) link = &(*link)->nextOnObject;
    *link = nextOnObject;
    nextOnObject = nullptr;

    scene.Expire(*this);
    scene.doomedComponents.push_back(this);
}

RoutineHandle Component::StartRoutine(Routine routine)
{
    if (destroyed || !object->IsActive()) return {};
    hasRoutines = true;
    return Scene::Current().routines.Start(*this, std::move(routine));
}
}
