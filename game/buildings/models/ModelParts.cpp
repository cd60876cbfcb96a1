#include "game/buildings/models/ModelParts.h"

#include "engine/math/Rotation.h"
#include "game/buildings/models/BuildingPatterns.h"

namespace Vantreth
{
namespace
{
const Engine::Texture* PictureOf(Cover cover)
{
    switch (cover)
    {
    case Cover::Plain: return nullptr;
    case Cover::Shingles: return &BuildingPatterns::Shingles();
    case Cover::Boards: return &BuildingPatterns::Boards();
    case Cover::Canvas: return &BuildingPatterns::Canvas();
    }
    return nullptr;
}
}

Engine::Material& MaterialOf(const Paint& paint)
{
    Engine::Material& material = VantrethPalette::Material(paint.Key, paint.Color);
    material.SetFloat("_VertexColorStrength", 1);
    material.SetTexture(PictureOf(paint.Cover));
    return material;
}

MeshRenderer& AddPart(SceneObject& parent, std::string_view name, Engine::Mesh& mesh, const Paint& paint,
                      const Vector3& position, const Vector3& scale, const Vector3& degrees)
{
    MeshRenderer& part = MeshRenderer::Create(name, &parent, mesh, MaterialOf(paint));
    part.Object().SetLocal(position, FromEuler(degrees), scale);
    return part;
}

MeshRenderer& AddSlope(SceneObject& parent, std::string_view name, const Paint& paint, const Vector3& position,
                       const Vector3& size, float pitch, float turn)
{
    return AddPart(parent, name, ModelMeshes::Slab(), paint, position, size, {0, turn, pitch});
}
}
