#include "game/look/VantrethVisualUtility.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Rotation.h"

namespace Vantreth
{
SceneObject* VantrethVisualUtility::CreateSoftShadow(SceneObject* parent, const Vector3& position, const Vector2& size,
                                                     float height)
{
    const Shader* shader = Shaders::Find("Vantreth/SoftShadow");
    if (!parent || !shader) return nullptr;

    // Never destroyed: shadows use it until the very end.
    static Material& material =
        *new Material("Vantreth Soft Contact Shadow", *shader, Color(0.035f, 0.065f, 0.05f, SoftShadowOpacity));
    MeshRenderer& shadow = MeshRenderer::Create("Soft Contact Shadow", parent, Mesh::Quad(), material);
    shadow.SetShadows(false, false);
    shadow.Object().SetLocal(position, FromEuler(90, 0, 0), Vector3(size, height));
    return &shadow.Object();
}
}
