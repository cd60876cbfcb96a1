/*
 * Tells SceneInstances when a mesh renderer has to be looked at again. Setters return early when
 * nothing differs; otherwise they store the value, set hasNewLook or hasMoved and queue the slot.
 * OnCreated obtains that slot and OnDestroyed gives it back, while isQueued avoids a second entry.
 */
#include "engine/draw/MeshRenderer.h"

#include "engine/draw/SceneInstances.h"

namespace Engine
{
void Renderer::Queue()
{
    isQueued = true;
    SceneInstances::Current().Queue(slot);
}

MeshRenderer& MeshRenderer::Create(std::string_view name, SceneObject* parent, Engine::Mesh& mesh,
                                   Engine::Material& material)
{
    MeshRenderer& renderer = SceneObject::Create(name, parent).Add<MeshRenderer>();
    // Set directly, without LookChanged: both change flags start as true.
    renderer.mesh = &mesh;
    renderer.material = &material;
    return renderer;
}

void MeshRenderer::LookChanged()
{
    hasNewLook = true;
    if (!isQueued) Queue();
}

void MeshRenderer::SetMesh(Engine::Mesh* value)
{
    if (mesh.Get() == value) return;
    mesh = value;
    // Another mesh changes Bounds() even when the object stands still.
    hasMoved = true;
    LookChanged();
}

void MeshRenderer::SetMesh(std::unique_ptr<Engine::Mesh> own)
{
    // Holds the old mesh until the function ends, so it is still alive while the handle is
    // compared and switched.
    const std::unique_ptr<Engine::Mesh> earlier = std::move(ownMesh);
    ownMesh = std::move(own);
    SetMesh(ownMesh.get());
}

void MeshRenderer::SetMaterial(Engine::Material* value)
{
    if (material.Get() == value) return;
    material = value;
    LookChanged();
}

void MeshRenderer::SetShadows(bool casts, bool receives)
{
    if (castsShadows == casts && receivesShadows == receives) return;
    castsShadows = casts;
    receivesShadows = receives;
    LookChanged();
}

void MeshRenderer::SetOverrides(const MaterialOverrides& value)
{
    if (value == Overrides()) return;
    if (value.IsEmpty()) overrides.reset();
    else if (overrides) *overrides = value;
    else overrides = std::make_unique<MaterialOverrides>(value);
    LookChanged();
}

void MeshRenderer::SetColor(const Color& color)
{
    // Starts from the present overrides, so that the others survive.
    MaterialOverrides changed = Overrides();
    changed.SetColor("_Color", color);
    SetOverrides(changed);
}

Bounds MeshRenderer::Bounds() const
{
    const Engine::Mesh* shown = mesh;
    return shown ? shown->Bounds().In(Object().World()) : Engine::Bounds::Around(Object().World().Position, Vector3(0));
}

void MeshRenderer::OnCreated()
{
    slot = SceneInstances::Current().Add(*this);
    Queue();
}

void MeshRenderer::OnEnabled()
{
    if (!isQueued) Queue();
}

void MeshRenderer::OnDisabled()
{
    if (!isQueued) Queue();
}

void MeshRenderer::OnMoved()
{
    hasMoved = true;
    // When not drawn, only the flag is kept; OnEnabled queues the renderer later.
    if (!isQueued && IsDrawn()) Queue();
}

void MeshRenderer::OnDestroyed() { SceneInstances::Current().Remove(slot); }
}
