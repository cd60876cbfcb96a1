#include "game/appearance/tools/PropAttachment.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/draw/TextureAssets.h"
#include "engine/math/Numbers.h"
#include "game/look/OptionalModel.h"

#include <cmath>
#include <memory>

namespace Vantreth
{
namespace
{
constexpr float WorkToolGrip = 0.22f;

Material* WorkToolMaterial()
{
    static const std::shared_ptr<Texture> picture = FindTexture("Settlers/Tools/FantasyProps/T_Trim_Props_BaseColor");
    if (!picture) return nullptr;
    // Never destroyed: tools use it until the very end.
    static Material& material = []() -> Material& {
        Material& made = *new Material("ImportedWorkTools_PropsAtlas");
        made.SetTexture(picture.get());
        made.SetFloat("_Smoothness", 0.24f);
        return made;
    }();
    return &material;
}
}

Bounds CalculateLocalRendererBounds(const SceneObject& relativeTo, const SceneObject& visual)
{
    // Each mesh's own box goes straight into the target's space; by way of the world it would grow with every turn.
    const Affine toTarget = relativeTo.World().Inverse();
    Bounds bounds;
    for (const MeshRenderer* renderer : visual.GetAll<MeshRenderer>(true))
        if (renderer->Mesh()) bounds.Include(renderer->Mesh()->Bounds().In(toTarget * renderer->Object().World()));
    return bounds;
}

namespace
{
// Where the hand closes around it. An axe's blade and a bow's string lie on one side only, so the middle of the whole
// would leave the handle beside the hand.
Vector3 GripPoint(const SceneObject& toolRoot, const SceneObject& visual, const Bounds& placed, float gripFraction)
{
    const float height = placed.Greatest.y - placed.Least.y;
    const float grip = Blend(placed.Least.y, placed.Greatest.y, gripFraction);
    const Affine toTarget = toolRoot.World().Inverse();
    Bounds handle;
    for (const MeshRenderer* renderer : visual.GetAll<MeshRenderer>(true))
    {
        if (!renderer->Mesh()) continue;
        const Affine placement = toTarget * renderer->Object().World();
        for (const Vector3& corner : renderer->Mesh()->Positions())
        {
            const Vector3 point = placement.Point(corner);
            if (std::abs(point.y - grip) <= 0.08f * height) handle.Include(point);
        }
    }
    const Vector3 middle = handle.IsEmpty() ? placed.Center() : handle.Center();
    return {middle.x, grip, middle.z};
}
}

bool AttachImportedProp(SceneObject& toolRoot, const std::string& resourcePath, std::string_view visualName,
                        float targetLength, float gripFraction, Material* overrideMaterial)
{
    RegisterToolModels();
    const std::shared_ptr<Model> model = FindOptionalModel(resourcePath);
    if (!model) return false;

    SceneObject& visual = Model::Create(model, visualName, &toolRoot);
    if (overrideMaterial)
        for (MeshRenderer* renderer : visual.GetAll<MeshRenderer>(true)) renderer->SetMaterial(overrideMaterial);

    const auto measure = [&] { return CalculateLocalRendererBounds(toolRoot, visual); };
    const Vector3 size = measure().Extents();
    if (size.x > size.y && size.x >= size.z) visual.SetLocalRotation(FromEuler(0, 0, 90));
    else if (size.z > size.y && size.z > size.x) visual.SetLocalRotation(FromEuler(-90, 0, 0));

    const float height = 2 * measure().Extents().y;
    if (height > 0.001f) visual.SetLocalScale(Vector3(targetLength / height));

    const Bounds placed = measure();
    if (placed.IsEmpty()) return true;
    visual.SetLocalPosition(-GripPoint(toolRoot, visual, placed, gripFraction));
    return true;
}

bool AttachImportedEquipmentProp(SceneObject& propRoot, const std::string& resourcePath, std::string_view visualName,
                                 float targetLength, float gripFraction)
{
    return AttachImportedProp(propRoot, resourcePath, visualName, targetLength, gripFraction);
}

bool AttachImportedWorkTool(SceneObject& toolRoot, const std::string& resourcePath, std::string_view visualName,
                            float targetLength)
{
    return AttachImportedProp(toolRoot, resourcePath, visualName, targetLength, WorkToolGrip, WorkToolMaterial());
}
}
