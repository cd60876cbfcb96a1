#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"

#include <memory>
#include <string_view>

// Shows a mesh in a material at its object's place.
namespace Engine
{
class MeshRenderer final : public Renderer
{
public:
    // A child object that shows a mesh: the usual way to build a model from parts.
    static MeshRenderer& Create(std::string_view name, SceneObject* parent, Engine::Mesh& mesh,
                                Engine::Material& material);

    Engine::Mesh* Mesh() const { return mesh; }
    void SetMesh(Engine::Mesh* value);
    // A mesh that nobody else needs goes with the renderer.
    void SetMesh(std::unique_ptr<Engine::Mesh> own);

    // Without one it shows in the error colour.
    Engine::Material* Material() const { return material; }
    void SetMaterial(Engine::Material* value);

    bool CastsShadows() const { return castsShadows; }
    bool ReceivesShadows() const { return receivesShadows; }
    void SetShadows(bool casts, bool receives);

    // A copy; set it again to change something and keep the rest.
    MaterialOverrides Overrides() const { return overrides ? *overrides : MaterialOverrides(); }
    void SetOverrides(const MaterialOverrides& value);
    void ClearOverrides() { SetOverrides({}); }
    // Changes only the colour.
    void SetColor(const Color& color);

    Engine::Bounds Bounds() const override;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override;
    void OnDestroyed() override;

private:
    friend class SceneInstances;

    void LookChanged();

    Handle<Engine::Mesh> mesh;
    Handle<Engine::Material> material;
    std::unique_ptr<MaterialOverrides> overrides;
    std::unique_ptr<Engine::Mesh> ownMesh;
    bool castsShadows = true;
    bool receivesShadows = true;
    bool hasMoved = true;
    bool hasNewLook = true;
};
}
