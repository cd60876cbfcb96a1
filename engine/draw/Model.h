#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/math/Rotation.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A tree of named nodes, some with a mesh in a material: a tool, a weapon, an animal. It is made by a function that was
// registered for its path in Assets<Model>, or read from a file.
namespace Engine
{
class SceneObject;
struct AnimationClip;
struct Avatar;

struct Model
{
    struct Node
    {
        std::string Name;
        // An earlier node; the model's root for -1.
        int Parent = -1;
        Vector3 Position{0, 0, 0};
        Quaternion Rotation{1, 0, 0, 0};
        Vector3 Scale{1, 1, 1};
        // Either the model's own, below, or something that outlives it.
        Engine::Mesh* Mesh = nullptr;
        Engine::Material* Material = nullptr;
    };
    std::vector<Node> Nodes;
    std::vector<std::unique_ptr<Mesh>> Meshes;
    std::vector<std::unique_ptr<Material>> Materials;
    // Movements that its nodes know, and who of them are a person's bones.
    std::vector<std::shared_ptr<const AnimationClip>> Clips;
    std::shared_ptr<const Engine::Avatar> Avatar;

    // The objects of the model below a new one, which lies in its parent without place, turn or scale of its own and
    // keeps the model for as long as it lives.
    static SceneObject& Create(std::shared_ptr<const Model> model, std::string_view name, SceneObject* parent);
};

// The model "Wildlife/Models/Deer" from its maker, else from an OBJ file in the asset folder; none if there is neither.
std::shared_ptr<Model> FindModel(const std::string& path);

// Groups become nodes; materials have the colours of the file's library. None when nothing can be read.
std::shared_ptr<Model> ReadModel(const std::string& file);
}
