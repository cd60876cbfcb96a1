#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"

#include <memory>
#include <vector>

// A colony of the largest size that the game reaches: 30,000 objects with 16,000 drawn renderers on 20 meshes and 165
// materials, and 30 residents and 75 animals that all move in every frame.
namespace Engine
{
struct SyntheticColony
{
    SyntheticColony();
    ~SyntheticColony();

    SceneObject& Root;
    Engine::Camera* Camera = nullptr;
    std::vector<MeshRenderer*> Static;

private:
    void AddThings();
    void AddFigures(int count, int objects, int drawn, int pivots);
    Material& AnyMaterial(int number) { return *materials[static_cast<std::size_t>(number) % materials.size()]; }
    Mesh& AnyMesh(int number) { return *meshes[static_cast<std::size_t>(number) % meshes.size()]; }

    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<std::unique_ptr<Material>> materials;
};
}
