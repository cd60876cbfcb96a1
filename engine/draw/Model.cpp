/*
 * Builds scene objects from a model's nodes and finds models by path. Create walks the nodes in
 * order, so a parent's object exists before its children ask for it.
 */
#include "engine/draw/Model.h"

#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"

#include <utility>

namespace Engine
{
namespace
{
// Renderers only borrow meshes and materials; this component on the root keeps their owner alive.
class ModelKeeper final : public Component
{
public:
    std::shared_ptr<const Model> Kept;
};
}

SceneObject& Model::Create(std::shared_ptr<const Model> model, std::string_view name, SceneObject* parent)
{
    SceneObject& root = SceneObject::Create(name, parent);
    std::vector<SceneObject*> objects;
    for (const Node& node : model->Nodes)
    {
        // A parent that is not an earlier node, such as 5 for node 2, falls back to the root.
        const bool isBelow = node.Parent >= 0 && node.Parent < static_cast<int>(objects.size());
        SceneObject& object =
            SceneObject::Create(node.Name, isBelow ? objects[static_cast<std::size_t>(node.Parent)] : &root);
        object.SetLocal(node.Position, node.Rotation, node.Scale);
        objects.push_back(&object);
        if (!node.Mesh) continue;
        MeshRenderer& renderer = object.Add<MeshRenderer>();
        renderer.SetMesh(node.Mesh);
        renderer.SetMaterial(node.Material);
    }
    root.Add<ModelKeeper>().Kept = std::move(model);
    return root;
}

std::shared_ptr<Model> FindModel(const std::string& path)
{
    // Registers the OBJ reader once, at the first call.
    static const bool readsFiles = (Assets<Model>::ReadFiles({"obj"}, ReadModel), true);
    return readsFiles ? Assets<Model>::Find(path) : nullptr;
}
}
