#include "game/look/VantrethVisualUtility.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"

namespace Vantreth
{
namespace
{
constexpr Color OnLand(0.035f, 0.065f, 0.05f, VantrethVisualUtility::SoftShadowOpacity);
// Snow throws the blue of the sky back into them.
constexpr Color OnSnow(0.1f, 0.17f, 0.3f, 0.28f);

// Never destroyed: shadows use it until the very end. None without the shader.
Material* SoftShadow()
{
    static Material* const material = [] {
        const Shader* shader = Shaders::Find("Vantreth/SoftShadow");
        return shader ? new Material("Vantreth Soft Contact Shadow", *shader, OnLand) : nullptr;
    }();
    return material;
}
}

SceneObject* VantrethVisualUtility::CreateSoftShadow(SceneObject* parent, const Vector3& position, const Vector2& size,
                                                     float height)
{
    Material* const material = SoftShadow();
    if (!parent || !material) return nullptr;

    MeshRenderer& shadow = MeshRenderer::Create("Soft Contact Shadow", parent, Mesh::Quad(), *material);
    shadow.SetShadows(false, false);
    shadow.Object().SetLocal(position, FromEuler(90, 0, 0), Vector3(size, height));
    return &shadow.Object();
}

void VantrethVisualUtility::LaySnow(float cover)
{
    if (Material* const material = SoftShadow()) material->SetMainColor(Blend(OnLand, OnSnow, cover));
}
}
